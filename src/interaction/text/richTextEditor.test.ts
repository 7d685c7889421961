/*
 * Checks the editor through a small notation: a sketch becomes an editor, edits run on it, and the
 * result is written as a sketch again or compared as state. Undo is tested along with nearly
 * everything, since each edit has to be reversible exactly. Steps of history depend on turns of
 * the microtask queue, so tests that need separate steps wait between edits, while edits without a
 * wait fall into one step.
 */
import { expect, test, vi } from 'vitest'
import { seededRandom } from '../../../samples/generated'
import type { TextRange } from '../../toolkit/text/textRange'
import { plainTextOf, type TextSpan } from '../../toolkit/text/textSpan'
import { positionOfLocation } from './deletionUnits'
import { makeRichTextEditor, type RichTextEditor } from './richTextEditor'

// A text in one line: "/" separates runs, a run that begins with "*" is bold, and "|" marks the ends of the selection.

function editorOf(sketch: string): RichTextEditor {
  const ends: TextRange['anchor'][] = []
  const textSpans = sketch.split('/').map((run, index): TextSpan => {
    // The star goes before the offsets are counted, so it takes up no place in the text.
    const pieces = run.replace('*', '').split('|')
    // Each mark lies behind all pieces before it: "he|ll|o" gives the offsets 2 and 4.
    for (let count = 1; count < pieces.length; count++)
      ends.push({ index, offset: pieces.slice(0, count).join('').length })
    return { text: pieces.join(''), ...(run.startsWith('*') && { fontWeight: 700 }) }
  })
  // A single mark is a caret, with both ends at the same place; without marks there is no range.
  const [anchor, focus = anchor] = ends
  const editor = makeRichTextEditor()
  // This goes past the history, so the sketched state is where undo ends.
  editor.updateEditorState({
    textSpans,
    range: anchor && focus && { anchor, focus },
    defaultAttributes: { fontWeight: 400 },
  })
  return editor
}

function sketchOf(editor: RichTextEditor): string {
  const { textSpans, range, defaultAttributes } = editor.editorState()
  // Places are counted over the whole text, and the set makes one mark of the two ends of a caret.
  const ends = new Set(range ? [range.anchor, range.focus].map(end => positionOfLocation(textSpans, end)) : [])
  let position = 0
  // Deleting the place as it is written prevents a second mark at the start of the next run. A
  // mark on a border therefore shows at the end of the earlier run, whichever run the range names.
  const mark = () => (ends.delete(position) ? '|' : '')
  // A run without a weight is judged by the default, so bold shows the same whether it sits on the
  // run or on the whole title.
  return textSpans
    .map(({ text, fontWeight = defaultAttributes?.fontWeight }) => {
      let written = (fontWeight === 700 ? '*' : '') + mark()
      // Split by code units, because offsets count these too; the halves of an emoji join again in
      // the result.
      for (const unit of text.split('')) {
        position++
        written += unit + mark()
      }
      return written
    })
    .join('/')
}

/**
 * Awaiting this lets the microtask that the editor queued earlier run first, which ends its turn.
 */
const nextTurn = () => Promise.resolve()
const bold = (editor: RichTextEditor) => editor.addAttributes(() => ({ fontWeight: 700 }))
const backspace = (editor: RichTextEditor) => editor.deleteText({ reverse: true })
/**
 * Needs a sketch with a selection, which is what gets moved.
 */
const moveTo = (index: number, offset: number) => (editor: RichTextEditor) =>
  editor.moveText(editor.editorState().range!, { index, offset })

// Rows hold the sketch before, the edit and the sketch after. Where the target lies inside the
// moved range, as in "a|bcd|" moved to offset 3, nothing is recorded and undo has nothing to take
// back.
test.each<[string, (editor: RichTextEditor) => void, string]>([
  ['he|llo', editor => editor.insertText('X'), 'heX|llo'],
  ['hello', editor => editor.insertText('\r\nX'), 'hello\nX'],
  ['a/*b|', editor => editor.insertText('X'), 'a/*bX|'],
  ['a|b/*cd/e|f', editor => editor.insertText('X'), 'aX|f'],
  ['a|d', editor => editor.insertTextSpans([{ text: 'b', fontWeight: 700 }, { text: 'c' }]), 'a/*b/c|d'],
  ['he|ll|o', bold, 'he|/*ll|/o'],
  ['|hello|', bold, '*|hello|'],
  ['a/*b|/c', backspace, 'a|c'],
  ['a/*|b', backspace, '*|b'],
  ['|a', backspace, '|a'],
  ['a👍🏽|', backspace, 'a|'],
  ['🇩🇪🇫🇷|', backspace, '🇩🇪|'],
  ['|👨‍👩‍👧b', editor => editor.deleteText(), '|b'],
  ["say don't, |now", editor => editor.deleteText({ unit: 'word', reverse: true }), 'say |now'],
  ['a| b/*c d', editor => editor.deleteText({ unit: 'word' }), 'a|/* d'],
  [
    'Hel|lo /*Wo|rld',
    editor => {
      editor.deleteText()
      backspace(editor)
    },
    'He|/*rld',
  ],
  ['|ab/*cd|', editor => editor.deleteText(), '|'],
  ['|ab|/*cd', moveTo(1, 1), '*c/ab|/*d'],
  ['a/*b|cd|', moveTo(0, 0), '*cd|/a/*b'],
  ['a|bcd|', moveTo(0, 3), 'a|bcd|'],
  ['a\nb|c', editor => editor.deleteText({ unit: 'line', reverse: true }), 'a\n|c'],
  ['a\n|c', editor => editor.deleteText({ unit: 'line', reverse: true }), 'a|c'],
])('%j, edited (%#), and undone', (before, edit, after) => {
  const editor = editorOf(before)
  const first = editor.editorState()
  edit(editor)
  expect(sketchOf(editor)).toBe(after)
  editor.undo()
  // Compares the whole state, including range and typing attributes, which a sketch would not show
  // in full.
  expect(editor.editorState()).toEqual(first)
})

test('what is chosen at a caret holds for the next text, until the caret moves', () => {
  const editor = editorOf('ab|')
  bold(editor)
  editor.insertText('c')
  expect(editor.editorState().textSpans).toEqual([{ text: 'ab' }, { text: 'c', fontWeight: 700 }])

  const moved = editorOf('ab|')
  bold(moved)
  // Moving to another place drops the chosen bold, so the "c" joins the plain run.
  moved.setSelection({ anchor: { index: 0, offset: 1 }, focus: { index: 0, offset: 1 } })
  moved.insertText('c')
  expect(sketchOf(moved)).toBe('ac|b')
})

test('each key is a step, deleting backwards is one, and a hundred are kept', async () => {
  const editor = editorOf('|')
  // Gives each edit a turn of its own, so that they aren't gathered into one step.
  const press = async (edit: () => void, times: number) => {
    for (let count = 0; count < times; count++) await nextTurn().then(edit)
    await nextTurn()
  }
  await press(() => editor.insertText('x'), 150)
  await press(() => backspace(editor), 3)
  // The three deletions left 147 characters; one undo brings all three back.
  await press(editor.undo, 1)
  expect(plainTextOf(editor.editorState().textSpans)).toHaveLength(150)
  // Of the hundred steps kept, one was the deletion, so 99 insertions can be undone: 150 - 99 =
  // 51. Further calls do nothing.
  await press(editor.undo, 200)
  expect(plainTextOf(editor.editorState().textSpans)).toHaveLength(51)
  await press(() => editor.insertText('y'), 1)
  // Typing after an undo discards what could be redone, so this changes nothing.
  await press(editor.redo, 1)
  expect(sketchOf(editor)).toBe(`${'x'.repeat(51)}y|`)
})

test('the listener hears of a turn once', async () => {
  const listener = vi.fn()
  const editor = makeRichTextEditor(listener)
  editor.insertText('a')
  editor.insertText('b')
  await nextTurn()
  expect(listener.mock.calls.map(([{ textSpans }]) => textSpans)).toEqual([[{ text: 'ab' }]])
})

test('random edits, all undone, give the first runs again, and all redone the last', async () => {
  // The fixed seed makes a failing round repeatable.
  const anyNumber = seededRandom(1)
  const random = (count: number) => Math.floor(anyNumber() * count)
  for (let round = 0; round < 200; round++) {
    // Runs as files may have them: neighbors that look alike.
    const editor = editorOf('on|e/ two/*th\nree/ 👍🏽')
    // The selection is left out: only runs and defaults are compared.
    const runs = () => [editor.editorState().textSpans, editor.editorState().defaultAttributes]
    const somewhere = () => {
      const { textSpans } = editor.editorState()
      const index = random(textSpans.length)
      // The extra 1 makes the end of a run a possible place too.
      return { index, offset: random((textSpans[index]?.text.length ?? 0) + 1) }
    }
    const edits = [
      () => editor.insertText(['', 'x', 'y z'][random(3)] ?? ''),
      () =>
        editor.insertTextSpans([
          { text: 'i', fontItalic: true },
          { text: 'w', fontWeight: 400 },
        ]),
      () => editor.deleteText({ unit: (['character', 'word', 'line'] as const)[random(3)], reverse: random(2) === 0 }),
      () => editor.addAttributes(() => ({ fontWeight: [400, 700, undefined][random(3)] })),
      () => editor.moveText({ anchor: somewhere(), focus: somewhere() }, somewhere()),
      () => editor.setSelection({ anchor: somewhere(), focus: somewhere() }),
      () => editor.setSelection({ anchor: somewhere(), focus: somewhere() }),
      editor.undo,
    ]
    const first = runs()
    for (let step = 0; step < 40; step++) await nextTurn().then(edits[random(edits.length)])
    // A last edit discards anything still open to redo after a random undo, so that redoing
    // everything ends exactly here.
    editor.insertText('end')
    const last = runs()
    // Runs 41 times, enough for 40 random edits and the last one, and well within the hundred
    // steps that are kept.
    for (let step = 0; step <= 40; step++) editor.undo()
    expect(runs()).toEqual(first)
    for (let step = 0; step <= 40; step++) editor.redo()
    expect(runs()).toEqual(last)
  }
})
