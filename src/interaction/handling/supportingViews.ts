import { doesExist } from '../../basics/existence'
import type { Point } from '../../basics/geometry/point'
import type { Rect } from '../../basics/geometry/rect'
import type { EditSession, PointerTarget, Selection } from '../../editing/context/editContext'
import type { LockedObject } from '../../editing/context/lockedObjects'
import type { LayoutInstruments } from '../../layout/engine/instruments'
import type { LayoutInput } from '../../layout/engine/layoutInput'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import type { ViewPatch, ViewRecord } from '../../toolkit/view/viewRecord'
import type { DraggingMode } from '../input/eventInterpretation'
import type { TextInputView } from '../text/textInputView'

/** Says what shows over the map for one gesture or one kind of selection. It answers only the fields that it has. */
export type SupportingViewComposer = (input: ComposerInput) => Partial<SupportingViews>

export interface ComposerInput {
  readonly sheetFigure: SheetFigure | null
  readonly selection: Selection | null
  readonly pointerTarget: PointerTarget | null
  readonly editSession: EditSession | null
  /** 1 when absent. */
  readonly zoomScale?: number
  readonly isFocused?: boolean
  readonly lockedObjects?: readonly LockedObject[]
  readonly layoutInput?: LayoutInput
  readonly layoutInstruments?: LayoutInstruments
  readonly layoutExtensions?: LayoutExtensions
  readonly isZooming?: boolean
  /** Factors by which the whole map, and single topics, are faded. */
  readonly globalOpacity?: number
  readonly viewOpacityForTopicById?: ReadonlyMap<string, number>
}

/** All in content coordinates. */
export interface SupportingViews {
  /** Drawn over the map. */
  readonly views: readonly ViewRecord[]
  /** Hide, fade or recolor the map's own views. */
  readonly patches: readonly ViewPatch[]
  /** The topic whose title is being edited, as it looks with what has been typed. */
  readonly editingTopicFigure: TopicFigure | null
  readonly cursor: string | null
  readonly textInputView: TextInputView | null
  /** A new id asks again. */
  readonly rectToReveal: (Rect & { readonly id: string }) | null
  readonly pointToCenterOn: (Point & { readonly id: string }) | null
  readonly draggingMode: DraggingMode | null
}

export function chainSupportingViewComposers(
  composers: readonly SupportingViewComposer[],
): (input: ComposerInput) => SupportingViews {
  return input => mergeSupportingViews(composers.map(compose => compose(input)))
}

/** Views and patches add up; of everything else the first counts. */
export function mergeSupportingViews(parts: readonly Partial<SupportingViews>[]): SupportingViews {
  const first = <Key extends keyof SupportingViews>(key: Key) => parts.map(part => part[key]).find(doesExist) ?? null
  return {
    views: parts.flatMap(({ views }) => views ?? []),
    patches: parts.flatMap(({ patches }) => patches ?? []),
    editingTopicFigure: first('editingTopicFigure'),
    cursor: first('cursor'),
    textInputView: first('textInputView'),
    rectToReveal: first('rectToReveal'),
    pointToCenterOn: first('pointToCenterOn'),
    draggingMode: first('draggingMode'),
  }
}
