import type { Box, BoxId, GroupBox } from '../../records/box'
import { findBoxById, requireBox } from '../../records/boxTree'
import { changeBoxes, type SlideDraft } from '../../records/slideDraft'

/** How much further than to the target's start a group scrolls; negative, so that the target stands inside it. */
export type OffsetRule = (group: GroupBox, target: Box) => number

export const centerTarget: OffsetRule = (group, target) => (target.bounds.height - group.bounds.height) / 2

export function scrollsDown(group: GroupBox): boolean {
  return group.contentHeight > group.bounds.height
}

export function canScroll(group: GroupBox): boolean {
  return scrollsDown(group) || group.contentWidth > group.bounds.width
}

/** Scrolls a group until one of its children stands where the rule puts it, as far as the group can scroll. */
export function scrollGroupToBox(slide: SlideDraft, groupId: BoxId, targetId: BoxId, offsetRule: OffsetRule): void {
  const group = requireBox(findBoxById(slide.boxes, groupId, 'group'))
  const target = findBoxById(group.children, targetId)
  if (!target) return
  const adjustment = offsetRule(group, target)
  const scrollOffset = scrollsDown(group)
    ? clampScrollOffset(target.bounds.y, group.bounds.height, group.contentHeight, adjustment)
    : clampScrollOffset(target.bounds.x, group.bounds.width, group.contentWidth, adjustment)
  changeBoxes(slide, [[groupId, { scrollOffset }]])
}

/** Within the content, and never past the target's start: of a target that is too long, the beginning shows. */
export function clampScrollOffset(
  position: number,
  viewportLength: number,
  contentLength: number,
  adjustment: number,
): number {
  return Math.max(0, Math.min(contentLength - viewportLength, position, position + adjustment))
}
