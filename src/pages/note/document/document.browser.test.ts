/*
 * Checks the note document in a browser, first with fixed HTML samples, then with generated notes.
 * The generated ones must survive saving and loading, map text offsets to positions and back, and
 * be replaceable by one another.
 */
import type { Node } from 'prosemirror-model'
import { EditorState } from 'prosemirror-state'
import { expect, test } from 'vitest'
import { seededRandom } from '../../../../samples/generated'
import { parseCleanNote } from '../../../toolkit/notes/cleaner'
import { documentOf, type List } from './lines'
import { documentTextOf, offsetAt, positionAt } from './offsets'
import { readNote } from './readHTML'
import { replaceDocument } from './replaceDocument'
import { markTypes, nodeTypes, noteSchema } from './schema'
import { writeNote } from './writeHTML'

const read = (html: string) => readNote(parseCleanNote(html))

// Each row pairs loaded HTML with what saving it again gives. The last shows that a note of one
// blank line is saved as an empty string.
test.each([
  [
    '<h1>a</h1>\n<p>\n  b\n  <i>c</i>\n</p> <blockquote>d</blockquote>',
    '<div>a</div><div>b <em>c</em></div><div>d</div>',
  ],
  ['<table><tr><td>a</td><td>b</td></tr></table><pre>c\n  d</pre>', '<div>a</div><div>b</div><div>c<br>  d</div>'],
  ['<div>a<br></div><br><div><div>b</div>c</div>', '<div>a</div><div><br></div><div>b</div><div>c</div>'],
  [
    '<ol start="4"><li><p>a</p><p>b</p><ul><li>c</li></ul></li><li></li></ol>',
    '<ol start="4"><li>a<br>b<ul><li>c</li></ul></li><li><br></li></ol>',
  ],
  ['<ul><ul><li>a</li><li>b</li></ul></ul>', '<ul><li>a</li><li>b</li></ul>'],
  [
    '<b style="font-weight: normal">a<span style="font-weight: 700; color: red">b</span></b><a href="c"><s>c</s></a>',
    '<div>a<strong>b</strong><del><a href="c">c</a></del></div>',
  ],
  ['<div><br></div>', ''],
])('loads %s', (html, saved) => {
  expect(writeNote(read(html))).toBe(saved)
})

function generatedNotes(count: number): Node[] {
  // The fixed seed gives the same notes on each run, so a failure can be repeated.
  const random = seededRandom(1)
  const below = (limit: number) => Math.floor(random() * limit)
  const some = <T>(most: number, make: () => T) => Array.from({ length: below(most + 1) }, make)
  const texts = ['a', ' ', '  b ', '\u00a0', '\t', '<&">', '😀中']
  const inline = () => {
    // Each mark is set one time in five. ProseMirror ignores attributes a type doesn't declare, so
    // all types can get the `href`.
    const marks = Object.values(markTypes).flatMap(type =>
      below(5) ? [] : type.create({ href: 'https://a.org/?b&c' }),
    )
    // Two of the nine indexes lie past the end of the texts and give a line break or a picture
    // instead.
    const text = texts[below(texts.length + 2)]
    const leaf = below(2) ? nodeTypes.lineBreak.create() : nodeTypes.picture.create({ src: 'zuq:resources/a.png' })
    return (text ? noteSchema.text(text) : leaf).mark(marks)
  }
  return Array.from({ length: count }, () => {
    let lists: readonly List[] = []
    const line = () => {
      const opened = some<List>(1, () => ({ style: below(2) ? 'bullet' : 'number', start: below(3) }))
      // Keeping the outer records themselves, not copies, is what makes neighbouring lines share a
      // list in `documentOf`.
      lists = [...lists.slice(0, below(4)), ...opened]
      return { node: nodeTypes.line.create(null, some(4, inline)), lists }
    }
    return documentOf(some(7, line))
  })
}

const notes = generatedNotes(300)

test('saving and loading changes nothing', () => {
  for (const note of notes) expect(read(writeNote(note)).toJSON()).toEqual(note.toJSON())
})

test('an offset leads to its character and back', () => {
  for (const note of notes) {
    const text = documentTextOf(note)
    const positions = Array.from({ length: text.length }, (_, offset) => positionAt(note, offset))
    expect(positions.map(position => offsetAt(note, position))).toEqual([...positions.keys()])
    // At a line's end there is no character to read, only the node's edge, and that stands for the
    // line feed.
    expect(positions.map(position => note.textBetween(position, position + 1) || '\n').join('')).toBe(text)
  }
})

test('any note can be turned into any other', () => {
  // Without an initial value the first note is the starting document, so 300 notes make 299
  // replacements.
  notes.reduce((doc, next) => {
    expect(replaceDocument(EditorState.create({ doc }).tr, next).doc.toJSON()).toEqual(next.toJSON())
    return next
  })
})
