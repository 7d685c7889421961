/*
 * Checks the placing of fold buttons and the grouping of branch lines on sketched topics, without
 * a full layout. The node measures 100 by 40 around the origin, so its edges lie at 50 and 20 and
 * expected values can be worked out by hand. Button metrics are computed from one sketch and
 * handed to a second one as part of its branch, because the button groups read them from there.
 */
import { describe, expect, it } from 'vitest'
import type { TopicExtensions } from '../../layout/extensions/layoutExtensions'
import type { SupplementariesContext } from '../../layout/figures/topicContext'
import { type SketchedParent, sketchedContext } from '../placement/sketchedBranch.fixture'
import { computeConnectionGroup } from './connectionGroups'
import {
  computeFoldButtonMetrics,
  makeFoldButtonGroup,
  makeUnfoldButtonGroup,
  unfoldCountTextView,
} from './foldButtons'

const NO_CHILDREN = { size: [100, 40], direction: 'left', children: [] } as const

describe('the fold button', () => {
  const isFoldable = { isFoldButtonVisible: true }
  const isFolded = { isUnfoldButtonVisible: true }

  // Both offsets lie 12 past the edge: -50 becomes -62 on the left, and 20 becomes 32 below. The
  // radius is that of the button shown, 6 for folding and 8 for unfolding.
  it.each([
    ['left', isFoldable, { x: -62, y: 0 }, 6],
    ['down', isFolded, { x: 0, y: 32 }, 8],
  ] as const)('of a topic that grows %s lies past its edge', (direction, viewAttributes, offset, radius) => {
    const metrics = computeFoldButtonMetrics(sketchedContext({ ...NO_CHILDREN, direction, viewAttributes }))
    expect(metrics?.offset).toEqual(offset)
    expect(metrics?.bounds).toEqual({
      x: offset.x - radius,
      y: offset.y - radius,
      width: 2 * radius,
      height: 2 * radius,
    })
  })

  it('can be hit from the edge of the node on', () => {
    const foldButtonMetrics = computeFoldButtonMetrics(sketchedContext({ ...NO_CHILDREN, viewAttributes: isFoldable }))
    const group = makeFoldButtonGroup(
      sketchedContext({ ...NO_CHILDREN, viewAttributes: isFoldable, branch: { foldButtonMetrics } }),
    )
    // The reach is 1.5 times the radius of 6, hence 9. The area runs from -62 - 9 = -71 to the
    // edge at -50, which makes it 21 wide, and from -9 to 9 in height.
    expect(group?.foldButtonHitArea).toEqual({ x: -71, y: -9, width: 21, height: 18 })
    expect(group?.foldButtonConnectionEndPoint).toEqual({ x: -62, y: 0 })
  })

  it.each([
    [99, '99', 10, 300],
    [100, '···', 12, 500],
  ])('tells of %d hidden topics: %s', (count, text, fontSize, fontWeight) => {
    const context = sketchedContext(NO_CHILDREN)
    // The count of the stats includes the topic itself, hence the added one: 100 counted topics
    // are shown as 99 hidden ones.
    const stats = { ...context.topicFigure.stats, aggregatedCountOfTopics: count + 1 }
    const view = unfoldCountTextView({ ...context, topicFigure: { ...context.topicFigure, stats } }, { x: 8, y: 8 })
    // A text centred at (8, 8) that begins at (3, 2) measures 10 by 12 in the fixture, in both
    // rows.
    expect(view).toMatchObject({ content: [{ text }], fontSize, fontWeight, x: 3, y: 2 })
  })
})

describe('branch lines', () => {
  const parent: SketchedParent = {
    size: [100, 40],
    direction: 'right',
    branchBounds: { x: -50, y: -40, width: 200, height: 80 },
    children: [
      { id: 'a', size: [40, 20], side: 'right' },
      { id: 'b', size: [40, 20], side: 'right' },
    ],
    branch: {
      offsetForChildTopicById: new Map([
        ['a', { x: 96, y: -14 }],
        ['b', { x: 96, y: 14 }],
      ]),
    },
  }
  // The unfold button group is made first and put into the supplementaries, since
  // computeConnectionGroup takes the end points of the button's line from there.
  const groupOf = (sketch: SketchedParent, topicExtensions: TopicExtensions = {}) => {
    const context = sketchedContext(sketch)
    const unfoldButtonGroup = makeUnfoldButtonGroup(context)
    const supplementaries = { ...context.topicFigure.supplementaries, unfoldButtonGroup }
    const extended: SupplementariesContext = { ...context, supplementaries, extensions: { topicExtensions } }
    return computeConnectionGroup(extended)
  }

  it('go to every child, in its color, each followed by its arrows', () => {
    const arrow = () => ({ kind: 'fill', path: [] }) as const
    const group = groupOf(parent, {
      connectionTargetArrow: arrow,
      // The number -14 occurs in the path to 'a' alone, so the line to 'b' is null. Its arrow has
      // to vanish with it, although the arrow rule answers for both.
      connectionLine: ({ connectionPath }, next) => (JSON.stringify(connectionPath).includes('-14') ? next() : null),
    })
    expect(group?.connectionContentView).toMatchObject({
      x: 50,
      y: 40,
      subviews: [
        {
          id: 'topic-connection:parent:a',
          path: [{ moveTo: { x: 0, y: 0 } }, { lineTo: { x: 96, y: -14 } }],
          strokeColor: { r: 255 },
          lineWidth: 2,
        },
        { id: 'topic-connection-arrow-end:parent:a', fillColor: { r: 255 } },
      ],
    })
    // The shape of 'b' is still reported, even though nothing is drawn for it.
    expect([...(group?.connectionShapeForChildTopicById.keys() ?? [])]).toEqual(['a', 'b'])
    expect(group?.connectionContentView.clipPath).toBeUndefined()
    expect(groupOf(parent, { connectionLine: () => null })).toBeNull()
  })

  it('are cut out of the node of a map, where they begin in its middle', () => {
    const clipPath = groupOf({ ...parent, direction: 'radial' })?.connectionContentView.clipPath
    // Picks the first corner of each subpath and skips commands that are not objects. Two corners
    // mean two outlines: the bounds of the branch, beginning at (-50, -40), and the node inside
    // them, beginning at (-50, -20).
    const corners = clipPath?.flatMap(command =>
      typeof command === 'object' && 'moveTo' in command ? [command.moveTo] : [],
    )
    expect(corners).toEqual([
      { x: -50, y: -40 },
      { x: -50, y: -20 },
    ])
  })

  // There are no children here, so the group exists solely because of the flag for the button's
  // line. That line runs from the edge of the node to the centre of the button and has the
  // parent's color.
  it('lead to the button that stands for the children of a folded topic', () => {
    const viewAttributes = { isUnfoldButtonVisible: true, isConnectionLineVisibleForUnfoldButton: true }
    const foldButtonMetrics = computeFoldButtonMetrics(sketchedContext({ ...NO_CHILDREN, viewAttributes }))
    const group = groupOf({ ...NO_CHILDREN, viewAttributes, branch: { foldButtonMetrics } })
    expect(group?.connectionContentView.subviews).toMatchObject([
      {
        id: 'topic-connection-for-unfold-button:parent',
        path: [{ moveTo: { x: -50, y: 0 } }, { lineTo: { x: -62, y: 0 } }],
        strokeColor: { r: 0 },
      },
    ])
  })
})
