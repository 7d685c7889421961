import type { Box, BoxId } from './box'
import { mapBoxes } from './boxTree'
import type { ContentFeature, Slide } from './slide'
import type { SlideAlias } from './slideAlias'
import {
  type AdditionalEnteringState,
  type BoxState,
  mergeSlideStates,
  type SlideState,
  type StageAnimation,
} from './slideState'

/**
 * A slide in the hands of its layout. Its fields are replaced and what they hold is never changed, so a draft is a
 * shallow copy and shares all else with its template.
 */
export type SlideDraft = { -readonly [Field in keyof Slide]: Slide[Field] }

export function appendSlideAliases(slide: SlideDraft, ...aliases: readonly SlideAlias[]): void {
  slide.aliases = [...(slide.aliases ?? []), ...aliases]
}

export function appendEnteringAnimations(slide: SlideDraft, animations: readonly StageAnimation[]): void {
  slide.enteringAnimations = [...(slide.enteringAnimations ?? []), ...animations]
}

export function appendLeavingAnimations(slide: SlideDraft, animations: readonly StageAnimation[]): void {
  slide.leavingAnimations = [...(slide.leavingAnimations ?? []), ...animations]
}

export function appendAdditionalEnteringStates(slide: SlideDraft, entries: readonly AdditionalEnteringState[]): void {
  slide.additionalEnteringStates = [...(slide.additionalEnteringStates ?? []), ...entries]
}

export function appendContentFeatures(slide: SlideDraft, ...features: readonly ContentFeature[]): void {
  slide.contentFeatures = [...(slide.contentFeatures ?? []), ...features]
}

export function addMultistepBox(slide: SlideDraft, boxId: BoxId): void {
  slide.multistepBoxes = [...(slide.multistepBoxes ?? []), boxId]
}

export function setEnteringStates(slide: SlideDraft, state: SlideState): void {
  slide.enteringStates = state
}

export function mergeEnteringBoxState(slide: SlideDraft, ...boxes: readonly BoxState[]): void {
  slide.enteringStates = mergeSlideStates(slide.enteringStates, { boxes })
}

export function mergePresenterPerspectiveBoxState(slide: SlideDraft, ...boxes: readonly BoxState[]): void {
  slide.presenterPerspectiveStates = mergeSlideStates(slide.presenterPerspectiveStates, { boxes })
}

export function mergeRevertedPresenterPerspectiveBoxState(slide: SlideDraft, ...boxes: readonly BoxState[]): void {
  slide.revertedPresenterPerspectiveStates = mergeSlideStates(slide.revertedPresenterPerspectiveStates, { boxes })
}

/** Hides boxes that the talk has not reached; the presenter sees them faintly. Ids without a box are skipped. */
export function markBoxPending(slide: SlideDraft, ...boxIds: readonly BoxId[]): void {
  const wanted = new Set(boxIds)
  const found = new Set<BoxId>()
  slide.boxes = mapBoxes(slide.boxes, box => {
    if (!wanted.has(box.id)) return box
    found.add(box.id)
    return { ...box, opacity: 0, roles: box.roles.includes('pending') ? box.roles : [...box.roles, 'pending'] }
  })
  const marked = boxIds.filter(id => found.has(id))
  if (marked.length === 0) return
  const opacity = slide.opacityForPendingSubtopicsUnderPresenterPerspectiveMode ?? 0.5
  mergePresenterPerspectiveBoxState(slide, ...marked.map(id => ({ id, opacity })))
  mergeRevertedPresenterPerspectiveBoxState(slide, ...marked.map(id => ({ id, opacity: 0 })))
}

/** What a presentational slide changes in a box of its template. */
export interface BoxChange {
  readonly opacity?: number
  readonly fillColor?: string
  readonly strokeColor?: string
  readonly scrollOffset?: number
}

/** Changes any number of boxes in one pass. Ids without a box are skipped. */
export function changeBoxes(slide: SlideDraft, changes: Iterable<readonly [BoxId, BoxChange]>): void {
  const changeById = new Map(changes)
  if (changeById.size === 0) return
  slide.boxes = mapBoxes(slide.boxes, (box): Box => {
    const change = changeById.get(box.id)
    return change ? { ...box, ...change } : box
  })
}
