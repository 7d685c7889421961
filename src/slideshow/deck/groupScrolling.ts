import { clamp } from '../../basics/numbers'
import type { GroupBox } from '../../slides/records/box'
import { findBoxById } from '../../slides/records/boxTree'
import type { TransitionRequest } from '../../slides/records/requests'
import type { Slide } from '../../slides/records/slide'
import type { BoxState, SlideState } from '../../slides/records/slideState'

/** The one direction in which a group scrolls, with its lengths along it. */
export interface ScrollExtent {
  readonly axis: 'x' | 'y'
  readonly viewport: number
  readonly content: number
}

/** Null when the content fits. A group that overflows both ways scrolls vertically. */
export function scrollExtentOf({ bounds, contentWidth, contentHeight }: GroupBox): ScrollExtent | null {
  // Texts are measured up to whole units: a fraction of one hides nothing, and must not fade the edge.
  if (contentHeight >= bounds.height + 1) return { axis: 'y', viewport: bounds.height, content: contentHeight }
  return contentWidth >= bounds.width + 1 ? { axis: 'x', viewport: bounds.width, content: contentWidth } : null
}

/** The step of scrolling that takes the request in place of another slide; null when nothing can scroll that way. */
export function computeInSlideScrollState(
  { kind }: TransitionRequest,
  slide: Slide,
  state: SlideState,
): SlideState | null {
  if (kind !== 'forward' && kind !== 'backward') return null
  for (const id of slide.multistepBoxes ?? []) {
    const group = findBoxById(slide.boxes, id, 'group')
    const groupState = state.boxes?.find(box => box.id === id) ?? null
    const step = group && computeMultistepScroll(group, groupState, kind === 'forward' ? 1 : -1)
    if (step) return { boxes: [step] }
  }
  return null
}

const PAGE_SHARE = 0.8

/** One page further or back; null when the group is at that end. */
export function computeMultistepScroll(group: GroupBox, state: BoxState | null, direction: 1 | -1): BoxState | null {
  const extent = scrollExtentOf(group)
  if (!extent) return null
  const current = Math.round(state?.scrollOffset ?? group.scrollOffset ?? 0)
  const page = group.scrollPageLength ?? PAGE_SHARE * extent.viewport
  const end = Math.round(extent.content - extent.viewport)
  const scrollOffset = clamp(Math.round(current + direction * page), 0, end)
  return scrollOffset === current ? null : { id: group.id, scrollOffset }
}
