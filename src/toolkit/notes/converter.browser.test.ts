/*
 * Checks the way from stored notes to HTML, to the latest form and to legacy paragraphs and back.
 * The helpers at the top build records with one form each, and the cases spread them together to
 * see which form is read first. Exact strings and objects are compared, so an additional key or
 * wrapper element fails a case.
 */
import { expect, test, vi } from 'vitest'
import { notesDataToHTML, notesDataToLatestFormat, plainTextToNotesData } from './converter'
import { HTMLtoKorva8, Korva8ToHTML } from './legacyNotes'
import type { LegacyNoteParagraph, NotesData } from './notesData'

/**
 * Null entries are allowed, because stored paragraphs may contain them.
 */
const legacy = (...paragraphs: (LegacyNoteParagraph | null)[]) => ({ html: { content: { paragraphs } } })
const plain = { content: '1 <b and c> 2\n&' }
const plainHTML = '1 &lt;b and c&gt; 2<br>&amp;'

test.each<[string, NotesData, string]>([
  ['the current form, even an empty one', { realHTML: { content: '' }, plain }, ''],
  [
    'a delta before the legacy form',
    { ops: { ops: [{ insert: 'a', attributes: { bold: true } }, { insert: '\n' }] }, ...legacy({ text: 'b' }) },
    '<div><strong>a</strong></div>',
  ],
  ['plain text as text', { plain }, plainHTML],
  ['legacy paragraphs after an empty entry', legacy({ text: '' }, null, { text: '<b>' }), '<br><span>&lt;b&gt;</span>'],
  [
    'legacy links, pictures and listed styles',
    legacy({
      spans: [{ spans: [{ image: 'zuq:a.png' }, null], href: 'https://a.org' }],
      style: { properties: { 'fo:color': 'red', 'fo:position': 'fixed' } },
    }),
    '<div style="color: red;"><a href="https://a.org"><img src="zuq:a.png"></a></div>',
  ],
  ['no script link', legacy({ spans: [{ text: 'a' }], href: 'javascript:b' }), '<a><span>a</span></a>'],
])('reads %s', (_name, data, html) => {
  // In the case with two forms the delta's "a" is expected and the legacy "b" is not, which pins
  // the order of reading.
  expect(notesDataToHTML(data)).toBe(html)
})

test('data without any form is an empty note with a warning, and no legacy note', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  expect(notesDataToHTML()).toBe('')
  // Absent data is logged as an empty object, hence the "{}" on the last line of the message.
  expect(warn).toHaveBeenCalledWith('Failed to load content, missing fallback plain text attribute in notes data. \n{}')
  warn.mockRestore()
  expect(() => Korva8ToHTML({ plain })).toThrow('[NotesData] not found in data')
})

test('the latest form has both texts', () => {
  expect(plainTextToNotesData(plain.content)).toEqual({ realHTML: { content: plainHTML }, plain })
  // Nothing is put between blocks here, unlike in the finder's text, where each paragraph would
  // end with a line feed.
  expect(notesDataToLatestFormat({ realHTML: { content: '<p>a</p><p>b</p>' } }).plain.content).toBe('ab')
})

test('HTML becomes legacy paragraphs', () => {
  const style = { properties: { 'fo:color': 'red' } }
  const html = '<p>a</p><br><!--c--><p style="color: red; top: 0">b<i>c</i><a href="x">d</a></p><p><img></p>'
  // The top-level line break and the comment leave no paragraph. In the second one "b" is a bare
  // text node and gets no style, "c" comes from an element and takes that of the paragraph, and
  // the link stays as it is. The last paragraph has one child, so the picture stands in its place.
  expect(HTMLtoKorva8(html)).toEqual({
    plain: { content: 'abcd' },
    ...legacy(
      { text: 'a' },
      { style, spans: [{ text: 'b' }, { text: 'c', style }, { href: 'x', spans: [{ text: 'd' }] }] },
      { image: '' },
    ),
  })
})
