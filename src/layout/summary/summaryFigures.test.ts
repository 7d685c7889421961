/*
 * Lays out small sheets with a fixed brace and checks where summary topics, braces and siblings
 * end up. The extensions of layoutTowards stand in for a real structure and brace, so the expected
 * distances follow from BRACE_WIDTH and the node sizes. nodeRectOf brings nodes into common
 * coordinates, which makes rects from different branches comparable. The last test skips the
 * layout and calls resolveSummaryOverlaps with plain rects.
 */
import { expect, test } from 'vitest'
import { requireValue } from '../../basics/existence'
import { translate } from '../../basics/geometry/point'
import { bottomOf, centerOf, leftOf, type Rect, rectOf, rightOf, topOf } from '../../basics/geometry/rect'
import type { SummaryBuilder } from '../../document/commands/builders/topicBuilder'
import { documentOf, sheet, sheetOf, summary, topic } from '../../document/commands/testDocument.fixture'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import type { LayoutExtensions } from '../extensions/layoutExtensions'
import type { SheetFigure } from '../figures/sheetFigure'
import { transposerForSide } from '../queries/growthDirections'
import { makeTestLayout } from '../sheet/layoutOnce.fixture'
import { resolveSummaryOverlaps, type SiblingRect } from './summaryOverlaps'

const BRACE_WIDTH = 30

/** Children on one side of their parent, and braces of a fixed width whose tip is in the middle. */
function layoutTowards(side: LinearGrowthDirection): readonly LayoutExtensions[] {
  // Siblings follow each other across the side on which they stand: to the right for up and down,
  // otherwise downwards.
  const isVertical = side === 'up' || side === 'down'
  const frame = transposerForSide(side)
  return [
    {
      topicExtensions: {
        // Both maps must have an entry for each visible child, because the summary layout reads
        // its side and range direction from them.
        layoutFactors({ topicFigure }, next) {
          const children = topicFigure.viewAttributes.visibleChildrenTopics
          return {
            ...next(),
            passiveGrowthDirectionForChildTopicById: new Map(children.map(id => [id, side])),
            rangeGrowthDirectionForChildTopicById: new Map(children.map(id => [id, isVertical ? 'right' : 'down'])),
          }
        },
        branch(_context, next) {
          // The offsets come from the next step and are then turned towards the side, so that they
          // agree with the directions given above.
          const branch = next()
          const offsets = Array.from(
            branch.offsetForChildTopicById,
            ([id, offset]) => [id, frame.rPoint(offset)] as const,
          )
          return { ...branch, offsetForChildTopicById: new Map(offsets) }
        },
      },
      summaryExtensions: {
        // The shape is worked out as if the children stood on the right, and then turned back.
        // Content at 0, 0 with a size of 100 by 40 puts the tip at 130, 20.
        bodyShape({ content }) {
          const { x, y, width, height } = frame.tRect(content.contentBounds)
          const tip = { x: x + width + BRACE_WIDTH, y: y + height / 2 }
          return {
            bounds: frame.rRect({ x: x + width, y, width: BRACE_WIDTH, height }),
            topicRefPoint: frame.rPoint(tip),
            path: [{ moveTo: frame.rPoint({ x: x + width, y }) }, { lineTo: frame.rPoint(tip) }],
          }
        },
      },
    },
  ]
}

/**
 * A node view is placed within its own topic; adding the anchor point makes it comparable with
 * nodes of other topics.
 */
function nodeRectOf({ topicFigureByTopicId }: SheetFigure, id: string): Rect {
  const figure = topicFigureByTopicId.get(id)
  if (!figure) throw new Error(`No topic ${id}`)
  return translate(rectOf(figure.node.nodeView), figure.anchorPoint)
}

test.each([
  { side: 'right', x: 1, y: 0 },
  { side: 'left', x: -1, y: 0 },
  { side: 'down', x: 0, y: 1 },
  { side: 'up', x: 0, y: -1 },
] as const)('a summary topic stands at the tip of its brace, $side of the children', ({ side, x, y }) => {
  // The range 0 to 1 includes both ends, so a and b are covered and c is not. The centre of the
  // content therefore differs from that of all children.
  const root = topic('root', topic('a'), topic('b'), topic('c')).summaries([summary(topic('s'), 0, 1)])
  const figure = makeTestLayout(layoutTowards(side)).layOut({ sheet: sheetOf(documentOf(sheet('sheet', root))) })
  const summaryFigure = figure.summaryFigureBySummaryTopicId.get('s')
  const content = centerOf(summaryFigure?.content.contentBounds ?? nodeRectOf(figure, 'root'))
  const node = nodeRectOf(figure, 's')
  // Two equal halves: the children's boxes are as large as that of the summary topic.
  const distance = (x === 0 ? node.height : node.width) + BRACE_WIDTH
  // Half the content, the brace and half the node add up to the distance. On the other axis the
  // factor is 0, so the two centres must be level.
  expect(centerOf(node).x - content.x).toBeCloseTo(x * distance)
  expect(centerOf(node).y - content.y).toBeCloseTo(y * distance)
})

test.each(['right', 'left'] as const)('an outer brace is no farther away than the longest child, %s', side => {
  const root = topic('root', topic('a'), topic('a topic with a really long title'))
  // The inner summary covers just the short child, so its brace and topic have room beside the
  // long title.
  root.summaries([summary(topic('inner'), 0, 0), summary(topic('outer'), 0, 1)])
  const figure = makeTestLayout(layoutTowards(side)).layOut({ sheet: sheetOf(documentOf(sheet('sheet', root))) })
  const outer = requireValue(figure.summaryFigureBySummaryTopicId.get('outer'))
  const { tRect } = transposerForSide(side)
  // In turned coordinates outwards is to the right for both sides. Equal edges mean that the outer
  // brace got no margin for the inner summary.
  expect(leftOf(tRect(outer.body.bodyView))).toBeCloseTo(rightOf(tRect(outer.content.contentBounds)))
})

const leaves = (prefix: string) => ['1', '2', '3', '4', '5', '6'].map(number => topic(`${prefix}${number}`))
/** Higher than the children that it stands for. */
const tall = (id: string) => topic(id, ...leaves(id))
/**
 * The smallest gap that the nodes must keep on at least one axis.
 */
const SPACING = 20

// The ranges are indexes into the six leaves and the branch after them. In the second case both
// summaries cover child3; in the last, the summary of child6 is next to a branch that reaches two
// levels further out.
test.each([
  { name: 'side by side', summaries: [summary(tall('s'), 0, 1), summary(tall('t'), 2, 3)] },
  { name: 'with a common child', summaries: [summary(tall('s'), 0, 2), summary(tall('t'), 2, 4)] },
  { name: 'one around the other', summaries: [summary(topic('s'), 1, 2), summary(topic('t'), 0, 4)] },
  { name: 'beside a branch without summary', summaries: [summary(tall('s'), 5, 5)] },
])('summary topics stay clear of each other and of other children: $name', ({ summaries }) => {
  const branch = topic('branch', topic('sub', topic('subsub')))
  const root = topic('root', ...leaves('child'), branch).summaries(summaries)
  const figure = makeTestLayout(layoutTowards('right')).layOut({ sheet: sheetOf(documentOf(sheet('sheet', root))) })
  const rects = Array.from(figure.topicFigureByTopicId.keys(), id => nodeRectOf(figure, id))
  for (const [index, a] of rects.entries()) {
    for (const b of rects.slice(index + 1)) {
      // A gap is negative where two rects overlap on that axis: 0 to 50 and 30 to 80 give -20.
      // Such a pair must be parted on the other axis, hence the larger of both gaps counts.
      const gapX = Math.max(leftOf(b) - rightOf(a), leftOf(a) - rightOf(b))
      const gapY = Math.max(topOf(b) - bottomOf(a), topOf(a) - bottomOf(b))
      // The small allowance absorbs rounding in the sums of offsets.
      expect(Math.max(gapX, gapY)).toBeGreaterThanOrEqual(SPACING - 0.001)
    }
  }
})

test('a summary around others that made room for themselves pushes no sibling further', () => {
  const placesWith = (...outer: readonly SummaryBuilder[]) => {
    const root = topic('root', ...leaves('child')).summaries([
      summary(tall('s'), 0, 0),
      summary(tall('t'), 1, 1),
      ...outer,
    ])
    const figure = makeTestLayout(layoutTowards('right')).layOut({ sheet: sheetOf(documentOf(sheet('sheet', root))) })
    // The summaries cover child1 and child2, so a push shows in the places of the children after
    // them.
    return ['child3', 'child4', 'child5', 'child6'].map(id => nodeRectOf(figure, id).y)
  }
  expect(placesWith(summary(topic('outer'), 0, 1))).toEqual(placesWith())
})

test('siblings stay where they are when not even all corrections would part their summaries', () => {
  const sibling = (topicIndex: number): SiblingRect => ({
    x: 0,
    y: topicIndex * 30,
    width: 50,
    height: 20,
    topicIndex,
    topicId: `${topicIndex}`,
    rangeGrowthDirection: 'down',
    passiveGrowthDirection: 'right',
    marginTop: 0,
    marginBottom: 0,
    accumulatedMarginTop: 0,
  })
  const siblings = [0, 1, 2].map(sibling)
  // Each summary is 100 high and centred on its sibling: the first runs from -10 to 90 around a
  // middle of 40, the second from 20 to 120 around 70. They overlap by 70.
  const summaries = [1, 2].map(index => ({
    x: 80,
    y: index * 30 - 40,
    width: 50,
    height: 100,
    rangeStart: index,
    rangeEnd: index,
  }))
  const marginsWith = (passes: number) =>
    resolveSummaryOverlaps('coordinate', summaries, siblings, passes, 10).map(({ marginTop }) => marginTop)
  // With too few passes the margins stay at 0 instead of keeping a half-finished correction.
  expect(marginsWith(10)).toEqual([0, 0, 0])
  // The first summary topic begins at -10 and must begin at 30; the second one at 60, and must at 140.
  expect(marginsWith(100)).toEqual([0, 40, 80])
})
