/*
 * Tests the placing of callouts at two scales. The first test calls calloutOffsetForTopic on a
 * sketched topic with one child and compares exact offsets. The second lays out whole sheets and
 * asks only that no two nodes overlap, since the exact places there depend on measured text.
 */
import { expect, it } from 'vitest'
import { doRectsIntersect, rectOf } from '../../basics/geometry/rect'
import type { TopicBuilder } from '../../document/commands/builders/topicBuilder'
import { topic } from '../../document/commands/testDocument.fixture'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import { absoluteBoundsOfTopicNode } from '../../layout/queries/figureBounds'
import { LogicChartStructureClass, TimelineStructureClass } from '../../toolkit/vocabulary/structureClasses'
import { layOutTopics, sheetWith } from '../layOutTopics.fixture'
import { calloutOffsetForTopic } from './calloutPlacement'
import { type SketchedTopic, sketchedContext } from './sketchedBranch.fixture'

const small: SketchedTopic = { id: 'callout', size: [40, 20] }
/**
 * Wider than the topic's 100, so it can't be centered without sticking out on both sides.
 */
const wide: SketchedTopic = { id: 'callout', size: [160, 20] }

// Offsets are those of centers. The small callout ends at -35 + 10 = -25, which is 5 above the
// topic's top edge at -20. The wide one starts at 30 - 80 = -50, level with the topic, and so
// reaches over the child. The one put at y 15 would cover the topic down to 20, and moves to 35 to
// leave the same gap of 5.
it.each<[string, SketchedTopic, { x: number; y: number }]>([
  ['above its topic', small, { x: 0, y: -35 }],
  ['from the start of its topic when it is wider, above the children too', wide, { x: 30, y: -55 }],
  ['where the user has put it', { ...small, position: { x: 30, y: 200 } }, { x: 30, y: 200 }],
  ['below what the user has put it on', { ...small, position: { x: 0, y: 15 } }, { x: 0, y: 35 }],
  [
    'where the user has put it, however wide its labels are',
    { ...small, position: { x: 30, y: 200 }, branchBounds: { x: -50, y: -10, width: 100, height: 30 } },
    { x: 30, y: 200 },
  ],
])('a callout stands %s', (_name, callout, place) => {
  const child: SketchedTopic = { id: 'child', size: [40, 20] }
  const context = sketchedContext({ size: [100, 40], direction: 'right', children: [child], callout })
  // The child spans 76 to 116 across and has its top at -40. The wide callout reaches 110 and must
  // end at -45; the small one stops at 20 and can ignore the child.
  const offsets = new Map([['child', { x: 96, y: -30 }]])
  const offset = calloutOffsetForTopic(context, offsets, { secondaryGrowthDirection: 'down' })
  expect(offset).toEqual(place)
})

it.each<[string, () => TopicBuilder, string]>([
  [
    'the callout of a child',
    () => topic('root', topic('parent', topic('child').callout(topic('near'))).callout(topic('a rather wide callout'))),
    LogicChartStructureClass.Right,
  ],
  [
    'the subtopics of its neighbors on a timeline',
    () => topic('root', topic('a', topic('a really long subtopic')), topic('b').callout(topic('high'))),
    TimelineStructureClass.Horizontal,
  ],
])('a callout that nobody has put anywhere covers neither topics nor %s', (_name, makeRoot, structureClass) => {
  // Makes the callout named high 40 tall, whatever its text measures, so that it has more to
  // clear. It changes nothing in the sheet that has no such topic.
  const highCallout: LayoutExtensions = {
    topicExtensions: {
      node: ({ topicId }, next) => {
        const node = next()
        const rect = { ...rectOf(node.nodeView), y: -20, height: 40 }
        // The view and the outer bounds get the same rectangle, so that they don't disagree about
        // the node's size.
        return topicId === 'high' ? { ...node, nodeView: { ...node.nodeView, ...rect }, nodeOuterBounds: rect } : node
      },
    },
  }
  const figures = layOutTopics(sheetWith(makeRoot().attrs({ structureClass })), highCallout)
  const nodes = Array.from(figures.values(), absoluteBoundsOfTopicNode)
  // Each pair is compared once, and no node with itself, which would count as an overlap.
  const pairs = nodes.flatMap((node, index) => nodes.slice(index + 1).map(other => doRectsIntersect(node, other)))
  expect(pairs).not.toContain(true)
})
