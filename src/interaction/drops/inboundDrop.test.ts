/*
 * Drops items on small sketched sheets in the steps of a real drag: a drag request sets the
 * session, `dropPlaceOf` keeps it with the sheet and figure of that moment, and `dropItems`
 * applies the items, possibly to a later sheet. The tests check what lands on a topic, between
 * topics or on the blank map, what happens when the target or its siblings have changed meanwhile,
 * and when the sheet must stay the same object.
 */
import { expect, test } from 'vitest'
import { type Point, translate } from '../../basics/geometry/point'
import { centerOf } from '../../basics/geometry/rect'
import type { ClipboardItem } from '../../editing/context/clipboardItem'
import type { EditContext } from '../../editing/context/editContext'
import type { LockedObject } from '../../editing/context/lockedObjects'
import { topicOf } from '../../editing/context/sheetChanges'
import { contextOf, figureOf, optionsFor, sketchOf } from '../../editing/context/sketch.fixture'
import { fileItem, linksItem } from '../clipboard/clipboard.fixture'
import { htmlItem, plainTextItem } from '../clipboard/formats/clipboardItems'
import { dropItems, dropPlaceOf, makeRequestHandlerForInboundDrop } from './inboundDrop'

const handle = makeRequestHandlerForInboundDrop()

/** At a point, or on the topic of that id. The sheet may have changed by the time when the items are there. */
function drop(
  context: EditContext,
  at: string | Point,
  items: ClipboardItem[],
  { lockedObjects, later = context }: { lockedObjects?: LockedObject[]; later?: EditContext } = {},
): EditContext {
  const options = optionsFor(context)
  const { x, y } = typeof at === 'string' ? options.sheetFigure.topicFigureByTopicId.get(at)!.anchorPoint : at
  const request = { kind: 'drag', pointerType: 'touch', x, y, ctrl: false, shift: false, alt: false, items } as const
  // The figure comes from the options, the sheet and the new session from the handled context.
  // Without that session the place would be null.
  const place = dropPlaceOf({ ...options, ...handle(request, context, options) })!
  // `dropItems` answers null when nothing lands. The later sheet is then handed on as the very
  // same object, on which the last test relies.
  return {
    ...later,
    sheet: dropItems(items, place, later.sheet, { ...optionsFor(later), lockedObjects }) ?? later.sheet,
  }
}

const picture = fileItem('p.png', 'image/png')
const pdf = fileItem('d.pdf', 'application/pdf')
const link = linksItem('https://new.example\r\n')

// Each row gives the attributes of topic a, the items, and what a must match afterwards;
// properties that aren't named aren't compared. Some rows carry a second kind to prove the order:
// a picture wins over a link, and a link over a text, so the title stays a.
test.each<[string, object, ClipboardItem[], object]>([
  [
    'a picture',
    { imageWidth: 9 },
    [picture, link],
    { imageSource: 'zuq:resources/p.png', imageWidth: null, children: [] },
  ],
  [
    'a picture and another file',
    {},
    [pdf, picture],
    { imageSource: null, children: [{ title: 'd.pdf' }, { imageSource: 'zuq:resources/p.png' }] },
  ],
  ['two pictures', {}, [picture, picture], { imageSource: null, children: [{ title: null }, { title: null }] }],
  ['a file', {}, [pdf, link], { href: null, children: [{ title: 'd.pdf', href: 'zuq:resources/d.pdf' }] }],
  ['a link', { href: 'https://old.example' }, [link, plainTextItem('T')], { title: 'a', href: 'https://new.example' }],
  [
    'a link beside an attachment',
    { href: 'zuq:a' },
    [link],
    { href: 'zuq:a', children: [{ href: 'https://new.example' }] },
  ],
  ['a text', { titleUnedited: true }, [plainTextItem('T')], { title: 'T', titleUnedited: null }],
  ['a cell', {}, [plainTextItem('T\r\n'), htmlItem('<td>T')], { title: 'T' }],
  [
    'two texts',
    {},
    [plainTextItem('A\n\tB'), plainTextItem('C')],
    { children: [{ children: [{ title: 'B' }] }, { title: 'C' }] },
  ],
])('%s on a topic', (_, attributes, items, expected) => {
  const { sheet } = drop(contextOf('root(a)', { a: attributes }), 'a', items)
  expect(topicOf(sheet, 'a')).toMatchObject(expected)
})

test('on the blank map the items float', () => {
  const { sheet } = drop(contextOf('root(a)'), { x: -900, y: 900 }, [link])
  expect(sheet.rootTopic.detachedChildren).toMatchObject([
    { title: 'https://new.example', position: { x: -900, y: 900 } },
  ])
})

test('between topics they land where the indicator showed, also on the side of a map that is the fuller one', () => {
  const before = contextOf('root(a b c)', { root: { structureClass: 'org.korva.ui.map.unbalanced' } })
  const root = figureOf(before).topicFigureByTopicId.get('root')!
  for (const { region } of root.supplementaries.dropTargets) {
    // Regions are relative to the anchor of their topic, while a request has a point of the sheet.
    const point = translate(centerOf(region), root.anchorPoint)
    const after = drop(before, point, [pdf])
    const added = after.sheet.rootTopic.children.find(({ title }) => title === 'd.pdf')
    if (added)
      expect(Math.sign(figureOf(after).topicFigureByTopicId.get(added.id)!.anchorPoint.x)).toBe(Math.sign(point.x))
  }
  // The check above is skipped when the file isn't among the root's children, so at least one must
  // have run.
  expect.hasAssertions()
})

test.each([
  ['root(x a b c)', 'root(x a b d.pdf c)'],
  ['root(c a)', 'root(d.pdf c a)'],
  ['root(a b)', 'root(a b d.pdf)'],
])('what was dropped between b and c finds its place in %s, too', (later, expected) => {
  const before = contextOf('root(a b c)')
  const { anchorPoint, supplementaries } = figureOf(before).topicFigureByTopicId.get('root')!
  // Index 2 is the place before c. In the later sheets c is at 3, at 0, or gone, so the file goes
  // to 3, to 0, or to the end.
  const { region } = supplementaries.dropTargets.find(({ drop }) => drop.insertionIndex === 2)!
  const at = translate(centerOf(region), anchorPoint)
  expect(sketchOf(drop(before, at, [pdf], { later: contextOf(later) }))).toBe(expected)
})

test.each([
  ['floats', 'org.korva.ui.map', 'root(b ~p.png)'],
  ['joins a board', 'org.korva.ui.grid.brainstorming.root', 'root(b p.png)'],
])('what was dropped on a topic that is gone %s', (_, structureClass, expected) => {
  // The place names a, which the later sheet lacks. The picture then becomes a topic titled with
  // its file name: floating on a map, a child of the root on a board.
  const [before, later] = ['root(a b)', 'root(b)'].map(sketch => contextOf(sketch, { root: { structureClass } }))
  expect(sketchOf(drop(before!, 'a', [picture], { later: later! }))).toBe(expected)
})

test.each<[string, string | Point, ClipboardItem[]]>([
  ['a locked topic', 'a', [pdf]],
  ['no items', 'root', []],
  ['a list of comments', { x: -900, y: 900 }, [linksItem('# nothing')]],
])('a drop with %s changes nothing', (_, at, items) => {
  const before = contextOf('root(a)')
  // `toBe` asks for the same sheet, not an equal one. Topic a is locked in every row, but only the
  // first drops on it.
  expect(drop(before, at, items, { lockedObjects: [{ kind: 'topic', id: 'a' }] }).sheet).toBe(before.sheet)
})
