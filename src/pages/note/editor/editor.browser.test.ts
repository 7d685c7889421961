/*
 * Runs the editor in a real browser, mostly from HTML and a selection to the saved HTML and the
 * offsets that come out. Each test builds its own editor in a new element of the page, and the
 * body is emptied after each one, so no editor's elements reach the next test. Where layout,
 * events or pictures matter, the tests look at the rendered elements as well, and compare them
 * with what the note saves.
 */
import { afterEach, expect, test, vi } from 'vitest'
import type { OffsetRange } from '../document/offsets'
import { Editor } from './editor'

afterEach(() => document.body.replaceChildren())

/**
 * The HTML goes in before the range, because the offsets count characters of the loaded text.
 */
function editorWith(html: string, range: OffsetRange = [0, 0]): Editor {
  const editor = new Editor({ container: document.body.appendChild(document.createElement('div')) })
  editor.setHTML(html)
  editor.setSelectedRange(range)
  return editor
}

/**
 * An empty note has null for its data, which becomes the empty text here.
 */
const htmlOf = (editor: Editor) => editor.getNoteData()?.realHTML.content ?? ''

// In the first row the text has line breaks at 1, 3, 5 and 7. The cursor at 4 lies between those
// at 3 and 5, so only these two are cut and "c" becomes a line of its own. A cut break turns into
// the end of a line, which also counts as one character, so each row expects its range unchanged.
test.each<[string, OffsetRange, string, string]>([
  ['a<br>b<br>c<br>d<br>e', [4, 4], 'bullet', '<div>a<br>b</div><ul><li>c</li></ul><div>d<br>e</div>'],
  ['<p>a</p><p>b</p><p>c</p>', [0, 4], 'number', '<ol><li>a</li><li>b</li></ol><div>c</div>'],
  ['<ul><li>a</li></ul>b<ul><li>c</li></ul>', [2, 2], 'bullet', '<ul><li>a</li><li>b</li><li>c</li></ul>'],
  ['<ul><li>a</li><li>b</li></ul>', [2, 3], 'number', '<ul><li>a</li></ul><ol><li>b</li></ol>'],
  ['<ol><li>a<ul><li>b</li></ul></li></ol>', [0, 0], 'number', '<div>a</div><ol><li>b</li></ol>'],
  ['a<b>b</b>', [0, 2], 'bold', '<div>ab</div>'],
])('in %s at %j, toggles %s', (html, range, style, expected) => {
  const editor = editorWith(html, range)
  editor.toggleSelectionStyle(style)
  expect([htmlOf(editor), editor.getSelectedRange()]).toEqual([expected, range])
})

test.each([
  ['a.org', 'http://a.org'],
  ['a.org/?u=http://b.org', 'a.org/?u=http://b.org'],
  ['mailto:a@b.org', 'mailto:a@b.org'],
  ['javascript://%0aalert(1)', null],
])('entering the link %s at a cursor inserts it, leading to %s', (href, target) => {
  const editor = editorWith('')
  editor.setLink(href)
  expect([editor.getNoteData()?.plain.content, editor.getLink()]).toEqual([`${href}\n`, target])
})

// The link covers 1 to 4. A cursor at 2 is inside and grows to the whole link, one at 4 is at the
// edge and stays, and 2 to 5 reaches beyond the link, so it has no single target either.
test.each<[OffsetRange, OffsetRange, string | null]>([
  [[2, 2], [1, 4], 'x'],
  [[4, 4], [4, 4], null],
  [[2, 5], [2, 5], null],
])('fits the selection %j to a link', (range, fitted, target) => {
  const editor = editorWith('a<a href="x">bcd</a>e', range)
  editor.autoFitLinkSelectedRange()
  expect([editor.getSelectedRange(), editor.getSingleWholeLink()]).toEqual([fitted, target])
})

test('each line and each list begins on the side of its own direction, of which the note keeps nothing', () => {
  const html = '<div>שלום a.</div><div>b</div><ul><li>שלום</li><li>c.</li></ul><ol><li>d</li></ol>'
  const editor = editorWith('')
  editor.setHTML(html)
  // Measures the text and not its element, because a block can fill the whole width whichever side
  // its text begins on.
  const isOnTheRight = (line: Element) => {
    const text = document.createRange()
    text.selectNodeContents(line)
    return text.getClientRects()[0]!.left > innerWidth / 2
  }
  // Lines inside list items are div elements too, which makes five: two plain lines and three
  // items.
  const lines = editor.container.querySelectorAll('.notes-editor div')
  expect(Array.from(lines, isOnTheRight)).toEqual([true, false, true, true, false])
  expect(htmlOf(editor)).toBe(html)
})

// Undo must take back the italic alone, although the replacement came after it: loading adds no
// step of its own, so "2" stays. That undone italic is what can still be redone once the undo list
// is emptied.
test('replacing keeps the history, and each of its lists can be emptied alone', () => {
  const editor = editorWith('one two', [0, 3])
  editor.setSelectionStyle('bold')
  editor.setSelectionStyle('italic')
  expect(editor.replace('two', '2').replacedText).toBe('one 2\n')
  editor.undo()
  expect(htmlOf(editor)).toBe('<div><strong>one</strong> 2</div>')
  expect(editor.getStyleRange('bold', 1)).toEqual([0, 3])
  editor.cleanUndo()
  expect([editor.canUndo(), editor.canRedo()]).toEqual([false, true])
  editor.setSelectionStyle('code')
  editor.setSelectionStyle('strike')
  editor.undo()
  editor.cleanRedo()
  expect([editor.canUndo(), editor.canRedo()]).toEqual([true, false])
})

test('what is pasted while an input method composes comes in as text, and the browser puts in nothing itself', () => {
  const editor = editorWith('a', [1, 1])
  const clipboardData = new DataTransfer()
  clipboardData.setData('text/plain', 'b')
  clipboardData.setData('text/html', '<iframe src="about:blank"></iframe>b')
  // Without "cancelable", defaultPrevented would stay false whatever the editor did.
  const paste = new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true })
  const text = editor.container.querySelector('.notes-editor')
  for (const event of [new CompositionEvent('compositionstart'), paste]) text?.dispatchEvent(event)
  expect([htmlOf(editor), paste.defaultPrevented]).toEqual(['<div>ab</div>', true])
})

test('an endless row of tabs is laid out in pieces, and stays whole in the note', () => {
  const html = `<div>a${'\t'.repeat(1000)}b</div>`
  const editor = editorWith(html)
  const pieces = Array.from(editor.container.querySelectorAll('.notes-editor span'), piece => piece.textContent.length)
  // Nine is the fewest pieces for 1000 tabs at 120 each, as eight would hold only 960.
  expect([pieces.length, Math.max(...pieces)]).toEqual([9, 120])
  expect(htmlOf(editor)).toBe(html)
})

test('refuses an unknown style', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  // Every plain object inherits "constructor", so a lookup that is not limited to own properties
  // would accept it as a style.
  editorWith('a', [0, 1]).setSelectionStyle('constructor')
  expect(warn).toHaveBeenCalledWith('Style Not Found: constructor')
  warn.mockRestore()
})

test('a picture that would freeze the page is kept, but not shown', async () => {
  const sourceOf = (content: string) =>
    `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg">${content}</svg>`)}`
  // Each group refers ten times to the one below it, so sixty short elements unfold to 10^6
  // references at the sixth level.
  const copies = [1, 2, 3, 4, 5, 6].map(level => `<g id="l${level}">${`<use href="#l${level - 1}"/>`.repeat(10)}</g>`)
  const [harmless, endless] = [sourceOf('<path/>'), sourceOf(copies.join(''))]
  const html = `<div>a<img src="${endless}">b<img src="${harmless}">c</div>`
  const editor = editorWith(html)
  const pictures = [...editor.container.querySelectorAll('img')]
  // The sources are polled because they may be filled in later. The elements were collected once,
  // so a replaced element would go unnoticed here.
  await expect.poll(() => pictures.map(({ src }) => src)).toEqual(['', harmless])
  expect(htmlOf(editor)).toBe(html)
})
