/*
 * Checks how a topic's labels are broken into rows, cut and counted, and how their group relates
 * to the bounds of the node. The tests build a whole main topic through `figureWith` and read the
 * placed views from its node. Horizontal places are compared relative to the node's left edge, so
 * they don't depend on where the topic stands.
 */
import { expect, it } from 'vitest'
import { bottomOf, rightOf } from '../../../basics/geometry/rect'
import type { TopicPatch } from '../../../document/repository/patches'
import type { LayoutExtensions } from '../../../layout/extensions/layoutExtensions'
import { mainTopicWith, outlineOf } from '../drawnTopics.fixture'

// A label is 14 wider than its text, of which each character takes 10, and 25 high. The content is 100 wide and so is
// the node, without its paddings.
const withoutPaddings: LayoutExtensions = {
  topicExtensions: {
    viewAttributes: {
      nodeBasePaddings: () => ({ left: 0, top: 0, right: 0, bottom: 0 }),
      nodeBorderLineWidth: () => 0,
    },
  },
}

/**
 * Ten letters of 10 each make the node 100 wide, and that is the row width behind the expected
 * places.
 */
const figureWith = (labels: readonly string[], ...extensions: LayoutExtensions[]) => {
  const attributes: Partial<TopicPatch> = { title: 'tenletters', labels }
  return mainTopicWith(attributes, ...extensions, withoutPaddings)
}

// An expected row reads `text x,width`. The text of `a` gets at least 20, hence 34 and not 24;
// `bbb` follows at 34 + 2 = 36. `c` at 66 ends exactly at 100 and still fits.
it.each<[name: string, labels: readonly string[], rows: readonly string[]]>([
  ['short ones side by side', ['a', 'bbb'], ['a 0,34', 'bbb 36,44']],
  ['in rows as wide as the node', ['aaaaa', 'bbbbb', 'c'], ['aaaaa 0,64', 'bbbbb 0,64', 'c 66,34']],
  ['cut where it is wider than the node', ['a', 'bbbbbbbbbbbb'], ['a 0,34', 'bbbbbbbbbbbb 0,100']],
  [
    'counted in the last row',
    ['aaaaa', 'bbbbb', 'c', 'ddddd', 'eeeee'],
    ['aaaaa 0,64', 'bbbbb 0,64', 'c 66,34', 'ddddd 0,64', '1+ 66,34'],
  ],
  [
    'counted in place of a label that leaves no room',
    ['aaaaa', 'bbbbb', 'ccccccc', 'ddddd'],
    ['aaaaa 0,64', 'bbbbb 0,64', '2+ 0,34'],
  ],
  [
    'counted up to 99',
    Array.from({ length: 150 }, (_, index) => `${index}`.padStart(5, 'x')),
    ['xxxx0 0,64', 'xxxx1 0,64', '99+ 0,44'],
  ],
])('labels are drawn %s', (_name, labels, rows) => {
  const { nodeView, labelGroup, nodeOuterViews } = figureWith(labels).node
  const placeOf = (text: string, view: { readonly x?: number; readonly width?: number }) =>
    `${text} ${view.x! - nodeView.x},${view.width}`
  const { visibleLabels, labelViews, ellipsisView } = labelGroup!
  const drawn = visibleLabels.map(label => placeOf(label, labelViews.get(label)!))
  if (ellipsisView) {
    // With 150 labels and two of them visible, 148 are left, which is shown as 99+.
    const count = Math.min(99, labels.length - visibleLabels.length)
    drawn.push(placeOf(`${count}+`, ellipsisView))
    expect(JSON.stringify(ellipsisView)).toContain(`"text":"${count}+"`)
  }
  expect(drawn).toEqual(rows)
  expect(nodeOuterViews).toHaveLength(rows.length)
})

it('labels stand below the node and count as part of it', () => {
  const { nodeView, labelGroup, nodeOuterBounds } = figureWith(['a', 'bbbbbbbbb', 'c']).node
  expect(labelGroup!.bounds.y).toBe(bottomOf(nodeView) + 4)
  // The middle label fills a row alone, so there are three rows with two gaps of 2.
  expect(labelGroup!.bounds.height).toBe(3 * 25 + 2 * 2)
  expect(bottomOf(nodeOuterBounds)).toBe(bottomOf(labelGroup!.bounds))
  expect(outlineOf(labelGroup!.labelViews.get('a')!)).toBe('label:a(label-background:a label-border:a label-text:a)')
})

it('a node that includes its labels grows around them', () => {
  const { nodeView, labelGroup, nodeOuterBounds, nodeShape } = figureWith(['a', 'b'], {
    topicExtensions: { viewAttributes: { includesLabelGroupInNode: () => true } },
  }).node
  // The 29 is the gap of 4 and one row of 25. Both labels together take 34 + 2 + 34 = 70, so the
  // node needn't widen.
  expect(nodeShape.paddings).toMatchObject({ right: 0, bottom: 29 })
  expect(labelGroup!.bounds).toMatchObject({ x: nodeView.x, y: nodeView.y + 24 })
  expect(rightOf(nodeOuterBounds)).toBe(rightOf(nodeView))
  expect(bottomOf(nodeOuterBounds)).toBe(bottomOf(nodeView))
})
