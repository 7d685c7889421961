import type { Rect } from '../../../basics/geometry/rect'
import type { SlideState } from '../../../slides/records/slideState'

/** In the presenter's perspective the speaker sees more than the audience: a cursor, and what is still to come. */
export type PresentationMode = 'presentation' | 'presenterPerspective'

/** What one presentation view lays over the slide state that all presenters share. */
export interface PresentationState extends SlideState {
  /** "presentation" when absent. */
  readonly mode?: PresentationMode
  readonly showCursor?: boolean
  readonly hitRegions?: readonly HitRegion[]
}

export type StateChange = (state: PresentationState) => PresentationState

/** Marks what a tap acts on, in slide units. */
export interface HitRegion extends Rect {
  readonly opacity: number
}
