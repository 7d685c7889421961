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
import { makeRequestHandlerForInboundDrop } from './inboundDrop'

const handle = makeRequestHandlerForInboundDrop()

/** At a point, or on the topic of that id. */
function drop(context: EditContext, at: string | Point, items: ClipboardItem[], lockedObjects?: LockedObject[]) {
  const options = { ...optionsFor(context), lockedObjects }
  const { x, y } = typeof at === 'string' ? options.sheetFigure.topicFigureByTopicId.get(at)!.anchorPoint : at
  const request = { pointerType: 'touch', x, y, ctrl: false, shift: false, alt: false, items } as const
  return handle({ ...request, kind: 'drop' }, handle({ ...request, kind: 'drag' }, context, options), options)
}

const picture = fileItem('p.png', 'image/png')
const pdf = fileItem('d.pdf', 'application/pdf')
const link = linksItem('https://new.example\r\n')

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
  const { sheet, editSession } = drop(contextOf('root(a)', { a: attributes }), 'a', items)
  expect(topicOf(sheet, 'a')).toMatchObject(expected)
  expect(editSession).toMatchObject({ committed: true })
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
    const point = translate(centerOf(region), root.anchorPoint)
    const after = drop(before, point, [pdf])
    const added = after.sheet.rootTopic.children.find(({ title }) => title === 'd.pdf')
    if (added)
      expect(Math.sign(figureOf(after).topicFigureByTopicId.get(added.id)!.anchorPoint.x)).toBe(Math.sign(point.x))
  }
  expect.hasAssertions()
})

test.each<[string, string | Point, ClipboardItem[]]>([
  ['a locked topic', 'a', [pdf]],
  ['no items', 'root', []],
  ['a list of comments', { x: -900, y: 900 }, [linksItem('# nothing')]],
])('a drop with %s ends its session', (_, at, items) => {
  const after = drop(contextOf('root(a)'), at, items, [{ kind: 'topic', id: 'a' }])
  expect([sketchOf(after), after.editSession]).toEqual(['root(a)', null])
})
