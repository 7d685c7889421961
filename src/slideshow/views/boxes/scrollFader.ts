import type { GroupBox } from '../../../slides/records/box'
import { scrollExtentOf } from '../../deck/groupScrolling'

/**
 * The CSS mask that fades a group's content out towards the edges that hide more of it; empty when the content fits.
 * `start` is where the visible part begins in the masked element.
 */
export function scrollFaderMask(group: GroupBox, scrollOffset: number, start: number): string {
  const extent = scrollExtentOf(group)
  if (!extent) return ''
  const isVertical = extent.axis === 'y'
  const size = group.scrollFaderSize ?? 0
  const alphaAtEdge = (hiddenLength: number) =>
    size > 0 && hiddenLength > 0 ? (0.6 * Math.max(size - hiddenLength, 0)) / size : 1
  const first = alphaAtEdge(scrollOffset)
  const last = alphaAtEdge(extent.content - extent.viewport - scrollOffset)

  const end = start + extent.viewport
  const inset = isVertical ? (group.bottomScrollFaderOffset ?? 0) : 0
  const stop = (alpha: number, position: number) => `rgba(0,0,0,${alpha}) ${position}px`
  const opaque = [`black ${start + size}px`, `black ${end - size}px`]
  const stops =
    isVertical && group.scrollFaderType === 'twoStops'
      ? [
          stop(first, start + 0.0729 * size),
          stop(first + 0.8 * (1 - first), start + 0.8095 * size),
          ...opaque,
          stop(last + 0.8 * (1 - last), end - inset - 0.8095 * (size - inset)),
          stop(last, end - inset - 0.0729 * (size - inset)),
        ]
      : [stop(first, start), ...opaque, stop(last, end - inset)]
  return `linear-gradient(${isVertical ? 'to bottom' : 'to right'}, ${stops.join(', ')})`
}
