/*
 * Feeds internal, unknown and extreme values, as a stored document may hold them, into a complete
 * layout and checks that a usable map still comes out. The tests go through `layOut`, which builds
 * a repository with one sheet around a root topic and lays it out with the default extensions.
 * What a test passes in replaces the plain values given there.
 */
import { expect, test } from 'vitest'
import type { SheetPatch, TopicPatch } from '../document/repository/patches'
import { createRepositoryFromPatch } from '../document/repository/transaction'
import { makeTestLayout, sheetOf } from '../layout/sheet/layoutOnce.fixture'
import { resolvedPromise } from '../toolkit/async/callbackPromise'
import { InternalBranchConnectionClass, InternalTopicShapeClass } from '../toolkit/vocabulary/shapeIds'
import { makeDefaultLayoutExtensions } from './defaultLayoutExtensions'

const extensions = makeDefaultLayoutExtensions()
const children = [{ id: 'a', title: 'a', children: [{ id: 'a1', title: 'a1' }] }]

function layOut(root: Omit<TopicPatch, 'id'>, sheet: Omit<SheetPatch, 'id'> = {}) {
  // `root` is spread last, so that a test can replace the title and the children too.
  const rootTopic = { id: 'root', title: 'root', children, ...root }
  const repository = createRepositoryFromPatch({ sheets: [{ id: 'sheet', rootTopic, ...sheet }] })
  // Pictures are measured as 10 by 10, so a huge size can come only from what the topic itself
  // stores.
  const sources = { loadImage: resolvedPromise, measureImage: () => resolvedPromise({ width: 10, height: 10 }) }
  return makeTestLayout([extensions], sources).layOut({ sheet: sheetOf(repository) })
}

test.each(Object.values(InternalBranchConnectionClass))('a stored line class %s counts as not set', lineClass => {
  // The theme names a line class of its own, so that it shows when the stored one is passed over:
  // the topic then gets the straight line of the theme.
  const themeStyles = { centralTopic: { lineClass: 'org.korva.branchConnection.straight' } }
  const root = layOut({ lineClass }, { themeStyles }).topicFigureByTopicId.get('root')
  expect(root?.viewAttributes.connectionShapeClass).toBe('org.korva.branchConnection.straight')
})

test('a summary whose stored shape is unknown is drawn as a curly brace', () => {
  const summaryWith = (shapeClass: string) => {
    // The two summaries compared below differ in their shape class alone, so equal bodies mean
    // that the unknown class is drawn as the curly one.
    const summaries = [{ id: 'summary', rangeStart: 0, rangeEnd: 0, topic: { id: 'sum' }, shapeClass }]
    return layOut({ summaries }).summaryFigureBySummaryTopicId.get('sum')?.body
  }
  expect(summaryWith('org.korva.summaryShape.of-tomorrow')).toEqual(summaryWith('org.korva.summaryShape.curly'))
})

/**
 * A boundary around a topic whose picture is stored as 99,999 wide and high, with scallops,
 * hand-drawn dashes and a fill pattern, all of which depend on the length or area of the outline.
 */
const hugeFrame = (fillPattern: string): Omit<TopicPatch, 'id'> => ({
  children: [{ id: 'a', imageSource: 'picture.png', imageWidth: 99_999, imageHeight: 99_999 }],
  boundaries: [
    {
      id: 'frame',
      rangeType: 'children',
      rangeStart: 0,
      rangeEnd: 0,
      shapeClass: 'org.korva.boundaryShape.scallops',
      linePattern: 'handdrawn-dash',
      fillPattern,
    },
  ],
})

test.each<[string, Omit<TopicPatch, 'id'>]>([
  ...Object.values(InternalTopicShapeClass).map((shapeClass): [string, object] => [shapeClass, { shapeClass }]),
  ['a huge hatched outline', hugeFrame('hachure-thin')],
  ['a huge outline filled by hand', hugeFrame('solid-hand-drawn')],
  [
    'a huge line between cells',
    {
      structureClass: 'org.korva.ui.grid',
      extensions: {
        'org.korva.ui.extended-style': { content: { 'grid-cell-border-line-width': '1e308' }, resources: [] },
      },
    },
  ],
])('a map with %s is laid out within sight', (_, root) => {
  const { bounds } = layOut(root)
  // Adding up the position and the size catches a map that is too large as well as one that lies
  // far off. `NaN` in any of the four fails too, as it is not less than the limit.
  expect(Math.abs(bounds.x) + Math.abs(bounds.y) + bounds.width + bounds.height).toBeLessThan(1_000_000)
})

test('a branch of thousands of levels is drawn as far down as the call stack allows', () => {
  let branch: TopicPatch = { id: 'last' }
  // Built from the inside out with a loop, so that making the patch needs no recursion:
  // `level3000` holds `last`, and `level2` ends up as the child of the root topic.
  for (let level = 3000; level > 1; level--) branch = { id: `level${level}`, children: [branch] }
  const { topicFigureByTopicId } = layOut({ children: [branch] })
  // Level 900 is well short of the full depth, as the call stack decides how far down the drawing
  // gets. What matters is that the layout returns and doesn't throw.
  expect(topicFigureByTopicId.has('level900')).toBe(true)
})
