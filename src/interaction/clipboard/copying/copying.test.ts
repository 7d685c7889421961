/*
 * Checks copying and cutting by what other programs would get and by what a paste makes of the
 * result. Maps are written as sketches, in which a star marks what is selected, so the selection
 * after a cut or a paste is compared along with the topics. A copy that isn't possible shows as
 * null.
 */
import { expect, test } from 'vitest'
import type { EditContext } from '../../../editing/context/editContext'
import { contextOf, sketchOf } from '../../../editing/context/sketch.fixture'
import { copyFrom, pasteInto } from '../clipboard.fixture'
import { makeExecutorForCopyingSelectedObjects } from './copying'
import { makeExecutorForCuttingSelectedObjects } from './cutting'

/**
 * The fragment id differs from copy to copy, so it is replaced before comparing. Without the `g`
 * flag only the first match in each text goes.
 */
const textsOf = (copy: ReturnType<typeof copyFrom>) =>
  copy?.items.map(({ content }) => content?.replace(/\d+-\d+/, 'ID'))

// The unselected `b` is left out, so `a` and `c` follow each other. The title with `<1>` stays as
// typed in the plain text and is escaped in the list.
test('other programs get a branch as indented lines and as a nested list', () => {
  const copy = copyFrom(
    contextOf('root(a*(a1(a2)) b c*)', { a1: { title: '<1> & "2"', imageSource: 'zuq:resources/p.png' } }),
  )
  expect(textsOf(copy)).toEqual([
    'a\r\n\t<1> & "2"\r\n\t\ta2\r\nc',
    '<div korva-vk-document-fragment-id="ID"><ul><li><p>a</p><ul><li><p>&lt;1&gt; & "2"</p><ul><li><p>a2</p></li></ul></li></ul></li>' +
      '<li><p>c</p></li></ul></div>',
  ])
  // The path is reported without the `zuq:` in front of it.
  expect(copy?.resources).toEqual(['resources/p.png'])
})

// In the first case `a1` is selected along with its parent and still appears once, below it. In
// the last, the selected root rules out the whole cut, including `a`.
test.each([
  ['root(a*(a1*) b)', 'root(b*)', 'a\r\n\ta1'],
  ['root(a(!note*))', 'root(a*)', 'note'],
  ['root(~f ~g) <y:f>* <z:g>*', 'root', 'y\r\nz'],
  ['root*(a*)', undefined, undefined],
])('cutting in %s', (before, after, text) => {
  const cut = copyFrom(before, makeExecutorForCuttingSelectedObjects)
  expect([cut ? sketchOf(cut.after) : undefined, cut?.items[0]?.content]).toEqual([after, text])
})

// In the last case `below` is selected as well. That makes two topics, so the summary is pasted as
// an ordinary child. The relationship `b>c` comes along because both its ends do; `b>x` is
// dropped, as `x` stays behind.
test.each([
  ['from(x {0-0}sum*(below))', 'root(a {0-0}sum*(below))'],
  ['from(x {0-0}sum*(b c [])) b>c', 'root(a {0-0}sum*(b c [])) b>c'],
  ['from(x(!note*(b c))) b>c b>x', 'root(a*(!note(b c))) b>c'],
  ['from(x {0-0}sum*(below*))', 'root(a(sum*(below)))'],
])('a summary or callout is pasted as one, and whole, only if it was cut alone: %s', async (source, after) => {
  expect(sketchOf(await pasteInto('root(a*)', copyFrom(source, makeExecutorForCuttingSelectedObjects)))).toBe(after)
})

test('a branch that holds a locked topic stays where it is', () => {
  // The lock is on a child that isn't selected itself, and still the branch above it can't be
  // copied.
  const lockedObjects = [{ kind: 'topic', id: 'a1' } as const]
  expect(copyFrom('root(a*(a1))', makeExecutorForCopyingSelectedObjects, { lockedObjects })).toBeNull()
})

test('text from a title has the styles of its runs over those of its topic, and no name ends its style', () => {
  // The selection runs backwards, from behind the `<` in the second run to a place in the run
  // `from`. With 0 it covers `b<`, across two runs with different styles; with 1 both ends meet
  // and nothing is selected.
  const editing = (from: number): EditContext => ({
    ...contextOf('root(a*)', { a: { fontSize: '12pt' } }),
    editSession: {
      kind: 'text-edit',
      source: 'topic-title',
      topicId: 'a',
      text: 'ab<d',
      attributedText: [
        { text: 'ab', textColor: '#FF000080' },
        { text: '<d', fontFamily: 'x\\; top: 0' },
      ],
      selection: { anchor: { index: 1, offset: 1 }, focus: { index: from, offset: 1 } },
    },
  })
  // Non-breaking spaces are turned into plain ones, so that the expected styles can be written
  // readably.
  expect(textsOf(copyFrom(editing(0)))?.map(text => text?.replaceAll('&nbsp;', ' '))).toEqual([
    'b<',
    '<div korva-vk-rich-text-fragment-id="ID"><span style="font-size: 12px; color: #ff000080">b</span>' +
      '<span style="font-family: &quot;x\\\\; top: 0&quot;; font-size: 12px">&lt;</span></div>',
  ])
  expect(copyFrom(editing(1))).toBeNull()
})

test("a sheet's own markers travel with their topics", async () => {
  const plain = contextOf('root(a*(a1))', { a1: { markers: ['mine'] } })
  // The quotes in the name show that a marker survives being written into an attribute of the
  // HTML.
  const marker = { id: 'mine', name: 'My "marker"', resource: 'zuq:resources/m.png' }
  const source = { ...plain, sheet: plain.sheet.asMutable().ensureCustomMarker('group', marker).commit() }
  // This loader only puts `data:` before the resource, and the function that saves it below cuts
  // `data:zuq:` off again, which leaves `resources/m.png`. The marker found in the other sheet
  // must equal the one that was copied.
  const copy = copyFrom(source, undefined, { loadCustomMarkerResourceDataUrl: resource => `data:${resource}` })
  const { sheet } = await pasteInto('other*', {
    ...copy,
    saveResourceFromDataUrl: async url => url.slice('data:zuq:'.length),
  })
  expect(sheet.customMarkerGroups).toEqual([{ id: 'group', markers: [marker] }])
})
