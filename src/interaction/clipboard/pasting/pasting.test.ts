/*
 * Runs whole pastes and compares the resulting map with what is expected, mostly as a one-line
 * sketch. In a sketch, parentheses hold children, a star marks what is selected, `~` a floating
 * topic and `!` a callout, while `[0-1]` is a boundary and `{0-1}` a summary over those siblings,
 * and angle brackets hold a zone with its topics. Since stars are compared too, a sketch also
 * checks what is selected after the paste. What a sketch doesn't show, such as positions, links or
 * picture widths, is read from the sheet itself.
 */
import { expect, test, vi } from 'vitest'
import * as build from '../../../document/commands/testDocument.fixture'
import {
  readUnbalancedRightCount,
  UNBALANCED_MAP_EXTENSION,
  unbalancedMapExtensionFor,
} from '../../../document/views/unbalancedMap'
import type { EditContext } from '../../../editing/context/editContext'
import { topicOf, updateTopics } from '../../../editing/context/sheetChanges'
import { contextOf, figureOf, sketchOf } from '../../../editing/context/sketch.fixture'
import { makeExecutorForFinishingInPlaceEditing } from '../../../editing/titles/inPlaceEditing'
import {
  GridStructureClass,
  LogicChartStructureClass,
  MapStructureClass,
} from '../../../toolkit/vocabulary/structureClasses'
import { copyFrom, fileItem, linksItem, pasteInto } from '../clipboard.fixture'
import { htmlItem, plainTextItem } from '../formats/clipboardItems'
import type { MarkdownReport } from './pasteStrategy'

const text = (content: string) => ({ items: [plainTextItem(content)] })
const withImagesSelected = (context: EditContext, ...topics: string[]): EditContext => ({
  ...context,
  selection: { kind: 'images', topics },
})

// Ranges move with their topics: the boundary `[0-1]` around x and y becomes `[1-2]`, because a1
// already stands before them. A copied summary spans the selected topics instead, with one summary
// for each run of neighbours: a and b give `{0-1}`, and d, cut off by the unselected c, gives
// `{3-3}`. Where that range already has a summary, the copy becomes a child of the topic. A
// selected callout takes nothing, while a copied callout replaces the one its target has.
test.each([
  ['from(x*(x1) y* [0-1]) x>y', 'root(a+*(a1))', 'root(a(a1 x*(x1) y* [1-2])) x>y'],
  ['from(x*)', 'root(a* b*(!note*))', 'root(a(x*) b(x* !note))'],
  ['from(x*(x1))', 'root', 'root(~x*(x1))'],
  ['from(x*)', 'root(~f) <z:f>*', 'root(~f ~x*) <z:f,x>'],
  ['from(x(!note*))', 'root(a* b*)', 'root(a*(!note) b*(!note))'],
  ['from(x(!note*))', 'root(a*(!old) b(!other*))', 'root(a*(!note) b(!other*))'],
  ['from(x {0-0}sum*)', 'root(a* b* c d*)', 'root(a b c d {0-1}sum* {3-3}sum*)'],
  ['from(x {0-0}sum*)', 'root(a* {0-0}old)', 'root(a(sum*) {0-0}old)'],
  ['from(~x([]) ~y) x>y <one:x>* <two:y>*', 'root', 'root(~x([]) ~y) x>y <one:x>* <two:y>*'],
])('a copy from %s pasted into %s', async (source, before, after) => {
  expect(sketchOf(await pasteInto(before, copyFrom(source)))).toBe(after)
})

test('a large text goes into one of many selected topics, as the page could not hold all copies', async () => {
  const targets = Array.from({ length: 300 }, (_, index) => `t${index}*`).join(' ')
  const lines = (count: number) => text('x\n'.repeat(count))
  // The pattern counts targets that have an opening parenthesis, and so children. Two lines for
  // 300 targets make 600, which is within `MOST_NEW_TOPICS`; 400 lines would make 120,000, so
  // `addPastedTopics` stops after the first target.
  const countOfCopies = async (lineCount: number) =>
    sketchOf(await pasteInto(`root(${targets})`, lines(lineCount))).match(/t\d+\(/g)?.length
  expect([await countOfCopies(2), await countOfCopies(400)]).toEqual([300, 1])
})

test('a text of more lines than the page can show as topics becomes the title of one, below one of the selected', async () => {
  const lines = ['first', ...Array.from({ length: 100_000 }, () => '\tx')]
  const { sheet } = await pasteInto('root(a* b*)', text(lines.join('\r\n')))
  // Children of both a and b are gathered, so a second copy of the long title would show up here
  // and fail the comparison.
  const pasted = sheet.rootTopic.children.flatMap(({ children }) => children.map(({ title }) => title))
  expect(pasted).toEqual([lines.join('\n')])
})

// Once `\r\n` occurs, it alone parts the lines, and a bare `\n` stays inside a title, as `\v` does
// in any case. Quotes mean nothing, so a quoted line break still makes two topics. Depth goes by
// comparison with the lines above and not by the number of tabs: B, three tabs in, is still a
// direct child of A. Blank text adds nothing and leaves the selection alone.
test.each([
  ['A\r\n\tB\r\n\t\tC\r\nD', 'root(A*(B(C)) D*)'],
  ['A\n\t\t\tB\n  C\n\n \n    D\n E', 'root(A*(B C(D)) _E*)'],
  ['\tA\rB', 'root(A* B*)'],
  ['two\nlines\r\nB', 'root(two\nlines* B*)'],
  ['two\vlines\nB', 'root(two\nlines* B*)'],
  ['"two\nlines"\nB\n', 'root("two* lines"* B*)'],
  [' \n', 'root*'],
])('the text %j', async (content, after) => {
  expect(sketchOf(await pasteInto('root*', text(content)))).toBe(after)
})

// Each row gives the map, the stored number, the pasted text and the number expected afterwards;
// the first also names a structure, which has no such number. With two topics on the right and six
// pasted, eight are shared out as four and four. With branches of different sizes, a and the large
// first branch balance the three small ones, which gives 2.
test.each([
  ['is forgotten by a chart', 'root*(a b c d)', 2, '1', null, LogicChartStructureClass.Right],
  ['grows by one topic, as when it is typed', 'root*(a)', 1, '1', 2],
  ['lets a list stand on both sides', 'root*(a b)', 2, '1\n2\n3\n4\n5\n6', 4],
  ['does so with a boundary, too', 'root*(a b [0-1])', 1, '1\n2\n3\n4\n5\n6', 4],
  ['goes by how large the branches are', 'root*(a)', 1, '1\n\t1.1\n\t1.2\n\t1.3\n2\n3\n4', 2],
  ['stays while topics stand on the left', 'root*(a b c d)', 2, '1\n2\n3\n4\n5\n6', 2],
  ['is noted as the map shows it', 'root*(a b c d)', null, '1\n2', 2],
])('the number of topics on the right %s', async (_, sketch, stored, pasted, count, structureClass?: string) => {
  // A stored number of null leaves the extension out altogether, so that row starts from a map
  // that has never noted one.
  const root = {
    structureClass: structureClass ?? MapStructureClass.MapUnbalanced,
    ...(stored !== null && {
      extensions: { [UNBALANCED_MAP_EXTENSION]: { ...unbalancedMapExtensionFor(stored), resources: [] } },
    }),
  }
  const { sheet } = await pasteInto(contextOf(sketch, { root }), text(pasted))
  expect(readUnbalancedRightCount(sheet.rootTopic)).toBe(count)
})

test('a text may be indented deeper than the call stack goes', async () => {
  const lines = Array.from({ length: 6000 }, (_, depth) => `${'\t'.repeat(depth)}t`)
  const { sheet } = await pasteInto('root*', text(lines.join('\n')))
  let depth = 0
  // Depth is counted in a loop along the first children, as a recursive walk could itself run out
  // of stack at 6000 levels.
  for (let topic = sheet.rootTopic.children[0]; topic; topic = topic.children[0]) depth++
  expect(depth).toBe(lines.length)
})

test.each([
  ['topics', 'from(x*)'],
  ['zones', 'from(~x) <one:x>*'],
])('an old copy of %s gives way to what is on the clipboard now', async (_, source) => {
  // The order of the spreads matters: the new text replaces the copied `items`, while `content`
  // stays that of the older copy.
  expect(sketchOf(await pasteInto('root', { ...copyFrom(source), ...text('newer') }))).toBe('root(~newer*)')
})

test('zones are known by their text whatever its line endings, and keep their topics in place', async () => {
  // Here the text matches the titles of the copied zones, so the older `content` still counts as
  // current and zones are pasted instead of text.
  const { sheet } = await pasteInto('root', { ...copyFrom('from(~x ~y) <one:x>* <two:y>*'), ...text('one\ntwo') })
  expect([sheet.zones[0]?.position, sheet.rootTopic.detachedChildren[0]?.position]).toEqual([
    { x: 500, y: 600 },
    { x: 700, y: 700 },
  ])
})

test('floating topics start at the point', async () => {
  const { sheet } = await pasteInto('root', text('A\nB'))
  // Neither topic has a position, so they start out at 0,0 and 20,20, and both are then moved by
  // 500,600.
  expect(sheet.rootTopic.detachedChildren.map(({ position }) => position)).toEqual([
    { x: 500, y: 600 },
    { x: 520, y: 620 },
  ])
})

// The indent of B is lost where there is a column to go to: the last one if the root is selected,
// else the selected column or the one that holds the selected note. Without any column, A becomes
// one and B its note.
test.each([
  ['root*(a(a1) b)', 'root(a(a1) b(A* B*))'],
  ['root(a(a1*) b)', 'root(a(a1 A* B*) b)'],
  ['root(a*(a1) b)', 'root(a(a1 A* B*) b)'],
  ['root', 'root(A*(B*))'],
])('on the brainstorming board %s all lines are notes', async (before, after) => {
  const board = contextOf(before, { root: { structureClass: GridStructureClass.TopTitleBrainstorming } })
  expect(sketchOf(await pasteInto(board, text('A\n\tB')))).toBe(after)
})

// The first sheet's topics go below the target and the second sheet joins the workbook, which
// makes two. A placeholder root is dropped, and its children are pasted in its stead. If the text
// isn't Markdown, or the import fails, it is pasted as plain text and no sheet is added.
test.each<[Partial<MarkdownReport> | 'failure', string, number]>([
  [{}, 'root(M*(m1))', 2],
  [{ isRootTopicPlaceholder: true }, 'root(m1*)', 2],
  [{ isInputNonMarkdown: true }, 'root(text*)', 1],
  ['failure', 'root(text*)', 1],
])('Markdown with the report %j', async (report, after, countOfSheets) => {
  const result = await pasteInto('root*', {
    ...text('text'),
    async importMarkdown(_, onReport) {
      if (report === 'failure') throw new Error('Unreadable')
      onReport({ isInputNonMarkdown: false, isRootTopicPlaceholder: false, ...report })
      const first = build.sheet('first', build.topic('M').children([build.topic('m1')]))
      return build.documentOf(first, build.sheet('second', build.topic('N')))
    },
  })
  expect([sketchOf(result), result.sheet.ownerDocument.sheets.length]).toEqual([after, countOfSheets])
})

test("one picture replaces the target's, and several files become children", async () => {
  const importResources = vi.fn(async () => {})
  const before = contextOf('root(a*)', { a: { imageSource: 'zuq:resources/old.png', imageWidth: 9 } })
  const picture = fileItem('p.png', 'image/png')
  const one = await pasteInto(before, { items: [picture] })
  // The old width of 9 belonged to the old picture, so it goes as well. No children means that the
  // picture went onto the topic itself.
  expect(topicOf(one.sheet, 'a')).toMatchObject({ imageSource: 'zuq:resources/p.png', imageWidth: null, children: [] })
  const several = await pasteInto(before, { items: [picture, fileItem('d.pdf', 'application/pdf')], importResources })
  expect(
    topicOf(several.sheet, 'a')?.children.map(({ title, href, imageSource }) => [title, href, imageSource]),
  ).toEqual([
    [null, null, 'zuq:resources/p.png'],
    ['d.pdf', 'zuq:resources/d.pdf', null],
  ])
  // The mock was handed to the second paste alone, and that one asks for both files in a single
  // call.
  expect(importResources.mock.calls).toEqual([[['resources/p.png', 'resources/d.pdf']]])
})

test('selected pictures take a copied one with its size, and text as their title', async () => {
  const source = contextOf('from(x)', { x: { imageSource: 'zuq:resources/x.PNG', imageWidth: 30 } })
  const figure = figureOf(source)
  const topic = figure.topicFigureByTopicId.get('x')!
  const loaded = { isImageTrusted: true, isImageLoadingInProgress: false, hasImageLoadingFailed: false }
  const topicFigureByTopicId = new Map([['x', { ...topic, viewAttributes: { ...topic.viewAttributes, ...loaded } }]])
  // A picture can't be copied until its figure says that it has loaded. The sketch's figure
  // doesn't, so the next copy gets one with those flags set.
  expect(copyFrom(withImagesSelected(source, 'x'))).toBeNull()
  const copy = copyFrom(withImagesSelected(source, 'x'), undefined, {
    sheetFigure: { ...figure, topicFigureByTopicId },
  })
  expect(copy?.items.at(-1)).toEqual(fileItem('x.PNG', 'image/png'))
  const before = withImagesSelected(contextOf('root(a)', { a: { imageSource: 'zuq:resources/a.png' } }), 'a')
  // Unlike a plain image file, a picture copied from a map brings its width along.
  expect(topicOf((await pasteInto(before, copy)).sheet, 'a')).toMatchObject({
    imageSource: 'zuq:resources/x.PNG',
    imageWidth: 30,
  })
  expect(topicOf((await pasteInto(before, text('T'))).sheet, 'a')?.title).toBe('T')
  const board = contextOf('root(column(note*))', { root: { structureClass: GridStructureClass.TopTitleBrainstorming } })
  const { sheet } = await pasteInto(board, copy)
  expect(topicOf(sheet, 'note')).toMatchObject({ imageSource: 'zuq:resources/x.PNG', imageWidth: 30 })
})

test('a link leaves an attachment alone, and takes the card of the link before away', async () => {
  const plain = contextOf('root(a* b*)', { a: { href: 'zuq:resources/d.pdf' }, b: { href: 'https://old.example' } })
  const card = { 'org.korva.ui.linkPreview': { content: { url: 'https://old.example' }, resources: [] } }
  const before = { ...plain, sheet: updateTopics(plain.sheet, ['b'], { extensions: card }) }
  // Lines that start with `#` are comments in a URI list, so the link is the first entry.
  const { sheet } = await pasteInto(before, { items: [linksItem('# note\r\nhttps://new.example\r\n')] })
  expect(sheet.rootTopic.children.map(topic => [topic.href, topic.extensionProviders])).toEqual([
    ['zuq:resources/d.pdf', []],
    ['https://new.example', []],
  ])
})

test('a marker joins those of the target', async () => {
  const before = contextOf('root*', { root: { markers: ['star'] } })
  const { sheet } = await pasteInto(before, { items: [htmlItem('<div korva-vk-marker-id="flag"></div>')] })
  expect(sheet.rootTopic.markers).toEqual(['star', 'flag'])
})

test("a cell's text opens a boundary's title, and is that title after the commit", async () => {
  const cell = { items: [plainTextItem('T\r\n'), htmlItem('<table><td>T</table>')] }
  const opened = await pasteInto('root(a b [0-0]* [1-1]*)', cell)
  // The paste just opens the title for editing, and the sheet gets it when the edit is finished.
  // Both boundaries are selected, but one edit has one title, so the second stays without.
  const committed = makeExecutorForFinishingInPlaceEditing(opened, {})?.()
  expect(committed?.sheet.rootTopic.boundaries.map(({ title }) => title === 'T')).toEqual([true, false])
})

test('a running edit is committed first, unless the paste can type into it', async () => {
  const editSession = { kind: 'text-edit', source: 'topic-title', topicId: 'a', text: 'typed', edited: true } as const
  const editing = { ...contextOf('root(a*)'), editSession }
  expect(sketchOf(await pasteInto(editing, text('T')))).toBe('root(typed(T*))')
  const insertText = vi.fn()
  // The very same context comes back, so the edit goes on. The text is typed and the picture
  // beside it is passed over.
  expect(await pasteInto(editing, { items: [fileItem('p.png', 'image/png'), plainTextItem('T')], insertText })).toBe(
    editing,
  )
  expect(insertText.mock.calls).toEqual([[[{ text: 'T' }]]])
})
