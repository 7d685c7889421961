/*
 * Times two side pages, the note editor and the equation editor, each loaded in a frame of its
 * own. `openPage` gives the page a `Native` object that swallows messages; the row for a key
 * replaces it to learn when the content is sent. Rows about opening take a fresh page for each
 * run, the others keep one page and bring it back to a known state or feed it new input.
 */
import type { EquationPage } from '../../src/pages/equation/equationEditor'
import type { NotePage } from '../../src/pages/note/notePage'
import type { Notes } from '../../src/pages/note/notesLibrary'
import { openFrame, painted, pause } from '../frames'
import { medianTime, type Row } from '../row'

type SideWindow = Window & EquationPage & { readonly NOTE: NotePage; readonly Notes: typeof Notes }

async function openPage(name: 'note' | 'equation'): Promise<SideWindow> {
  const page = (await openFrame(`./side/${name}.html`)).contentWindow as SideWindow
  return Object.assign(page, { Native: { toNative: () => {} } })
}

const lineOf = (index: number) =>
  `<div>Line ${index} of a long note, with a <strong>word</strong> that stands out</div>`
const longHTML = Array.from({ length: 1000 }, (_, index) => lineOf(index)).join('')
const longNote = JSON.stringify({ realHTML: { content: longHTML } })

async function openFirstPreview(): Promise<SideWindow> {
  const page = await openPage('equation')
  page.resetEquation('x^2')
  // Polls until the drawn equation is in the page, so whatever has to load before the first
  // preview is part of the time.
  while (!page.document.querySelector('#previewer svg')) await pause(2)
  return page
}

const inFreshPages = { runs: 5, warmUps: 0 }

export default [
  {
    name: 'showing a note of 1,000 lines in a fresh page',
    goal: 150,
    measure: () =>
      medianTime(
        () => openPage('note'),
        page => {
          page.NOTE.reset(longNote)
          return painted(page)
        },
        inFreshPages,
      ),
  },
  {
    name: 'a key in that note, until its content is sent',
    goal: 16,
    async measure() {
      const page = await openPage('note')
      page.NOTE.reset(longNote)
      // `execCommand` inserts at the page's selection, so the editor needs the focus before the
      // first key.
      page.NOTE.focus()
      const typeKey = () =>
        new Promise(resolve => {
          // Replaced for each key, before the text is inserted, so that the message resolves this
          // key's promise and not an earlier one. Messages without `NoteContent` are ignored.
          Object.assign(page, { Native: { toNative: (text: string) => text.includes('NoteContent') && resolve(null) } })
          page.document.execCommand('insertText', false, 'a')
        })
      // The paint before each key lets the previous one be drawn first. The note grows by one
      // letter per key.
      return medianTime(() => painted(page), typeKey)
    },
  },
  {
    name: 'replacing 1,000 matches in that note',
    goal: 100,
    async measure() {
      const page = await openPage('note')
      const editor = new page.Notes.Editor({ container: page.document.body })
      // Puts the text back before each run, because after a replacement no match is left. Each of
      // the 1,000 lines contains `word` once.
      return medianTime(
        () => editor.setHTML(longHTML),
        () => editor.replace('word', 'phrase'),
      )
    },
  },
  {
    name: 'the first preview of an equation, from loading the page',
    goal: 600,
    measure: () => medianTime(() => null, openFirstPreview, inFreshPages),
  },
  {
    name: 'each further preview',
    goal: 25,
    async measure() {
      const page = await openFirstPreview()
      // The run number is part of the formula, so no two previews show the same equation.
      return medianTime(run => `\\sum_{n=${run}}^\\infty \\frac{1}{n^2} = \\frac{\\pi^2}{6}`, page.resetEquation)
    },
  },
] satisfies readonly Row[]
