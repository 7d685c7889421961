/*
 * Breaks a topic's labels into rows under its node and returns them as one placed group. Tags are
 * sized first and placed second: the loop takes a tag's size, chooses the row by it, and only then
 * lays the tag out at the running x and y. Labels left over when the rows are used up become a
 * count, which can push out labels of the last row. The finished group can be shifted as a whole
 * without a new layout.
 */
import { type Point, translate } from '../../../basics/geometry/point'
import { bottomOf, boundsOfRects, leftOf, type Rect, rectOf, rightOf } from '../../../basics/geometry/rect'
import type { Vector } from '../../../basics/geometry/vector'
import type { TopicContext } from '../../../layout/figures/topicContext'
import type { PlacedGroupView, TopicLabelGroup } from '../../../layout/figures/topicNode'
import { makeTopicLabelViewFactory } from './labelTag'

const LARGEST_COUNT = 99

interface PlacedLabel {
  readonly label: string
  readonly view: PlacedGroupView
}

/**
 * The topic's labels in rows below the bounds, no wider than these; null for none. Those that have no room are counted
 * at the end:
 *
 *     (urgent) (garden)
 *     (tools and seeds)
 *     (spring) (3+)
 */
export function layoutTopicLabelGroup(
  { topicId, topicFigure: { viewAttributes }, instruments, outdatedSheetFigureRef }: TopicContext,
  nodeBounds: Rect,
): TopicLabelGroup | null {
  const { renderableLabels, labelMaxRows, horizontalSpacingBetweenLabelViews: spacing } = viewAttributes
  if (renderableLabels.length === 0) return null
  // The earlier figure, if there is one, gives the tag factory the sizes that texts had before.
  const previousFigure = outdatedSheetFigureRef.current?.topicFigureByTopicId.get(topicId)
  const makeTag = makeTopicLabelViewFactory(
    topicId,
    viewAttributes,
    instruments.measureText,
    nodeBounds.width,
    previousFigure?.node.labelGroup ?? null,
  )

  const left = leftOf(nodeBounds)
  const right = rightOf(nodeBounds)
  let x = left
  let y = bottomOf(nodeBounds) + viewAttributes.verticalSpacingBetweenNodeAndLabelGroup
  let countOfRows = 1
  let rowHeight = 0
  const placed: PlacedLabel[] = []
  for (const label of renderableLabels) {
    const { size, layout } = makeTag(label, false)
    // The first label of a row stays there even if it is too wide, so no row is left empty. One
    // that ends exactly at the right edge still fits.
    if (x > left && x + size.width > right) {
      // A limit of 0 or less means no limit. Leaving the loop, rather than trying shorter labels
      // further on, keeps the visible labels an unbroken start of the list.
      if (labelMaxRows > 0 && countOfRows >= labelMaxRows) break
      countOfRows += 1
      x = left
      y += rowHeight + viewAttributes.verticalSpacingBetweenLabelRows
      rowHeight = 0
    }
    placed.push({ label, view: layout({ x, y }) })
    x += size.width + spacing
    rowHeight = Math.max(rowHeight, size.height)
  }

  let ellipsisView: PlacedGroupView | null = null
  if (placed.length < renderableLabels.length) {
    // The count is read from `placed` at the time of the call, so a label has to be taken out
    // before this is called again.
    const layoutEllipsisAt = (origin: Point): PlacedGroupView => {
      const count = Math.min(LARGEST_COUNT, renderableLabels.length - placed.length)
      return makeTag(`${count}+`, true).layout(origin)
    }
    ellipsisView = layoutEllipsisAt({ x, y })
    // The count takes the place of labels until it has room in their row.
    while (ellipsisView.x > left && rightOf(ellipsisView) > right) {
      const last = placed.at(-1)
      if (last?.view.y !== ellipsisView.y) break
      placed.pop()
      // The count takes over the origin of the removed label. In a row of 100, a count 34 wide at
      // 86 would end at 120; without the label before it, it starts at 0 and fits.
      ellipsisView = layoutEllipsisAt(last.view)
    }
  }
  return groupOfLabels(placed, ellipsisView)
}

function groupOfLabels(placed: readonly PlacedLabel[], ellipsisView: PlacedGroupView | null): TopicLabelGroup | null {
  const bounds = boundsOfRects(
    placed.map(({ view }) => rectOf(view)),
    ellipsisView && rectOf(ellipsisView),
  )
  return (
    bounds && {
      visibleLabels: placed.map(({ label }) => label),
      labelViews: new Map(placed.map(({ label, view }) => [label, view])),
      ellipsisView,
      bounds,
    }
  )
}

/** The same labels elsewhere. */
export function labelGroupAt(
  { visibleLabels, labelViews, ellipsisView, bounds }: TopicLabelGroup,
  offset: Vector,
): TopicLabelGroup {
  // The order of labels doesn't depend on their place and is shared, while the map is built anew
  // so that the given group stays as it was.
  return {
    visibleLabels,
    labelViews: new Map(Array.from(labelViews, ([label, view]) => [label, translate(view, offset)])),
    ellipsisView: ellipsisView && translate(ellipsisView, offset),
    bounds: translate(bounds, offset),
  }
}
