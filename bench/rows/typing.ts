/*
 * Times what a person waits for in the editor: a key, a new topic's input, copying, pasting and
 * dropping a file. Each measurement opens an editor page with a generated map and drives it by the
 * commands that a host sends. The end of the work is seen from outside, by the focus, by a message
 * to the host or by a new figure of the sheet. Listeners must therefore be in place before the
 * command goes out.
 */
import { generateContent } from '../../samples/generated'
import { updateTopics } from '../../src/editing/context/sheetChanges'
import { painted, pause } from '../frames'
import { medianTime, type Row } from '../row'
import { type EditorWindow, editorOf, openEditorPage, timeOfOpening } from './editor'

const COUNT = 5000
const FEW_RUNS = { runs: 3, warmUps: 1 }

async function openMap(count: number, selectedId: string): Promise<EditorWindow> {
  const page = await openEditorPage()
  // The time that this answers is not used here; the map only has to be open before a topic can be
  // selected.
  await timeOfOpening(page, JSON.stringify(generateContent(count)))
  page.toReedchime('SelectTopic', { id: selectedId })
  await pause(500)
  return page
}

function nextEvent(page: EditorWindow, name: string): Promise<void> {
  return new Promise(resolve => {
    // This replaces the page's former receiver, so only one event can be awaited at a time. The
    // comparison relies on `name` being the first key of the envelope.
    page.Native = {
      toNative(envelope) {
        // Reading a large payload is the host's work.
        if (envelope.startsWith(`{"name":"${name}"`)) resolve()
      },
    }
  })
}

async function timeOfKey(letters: number, runs: number): Promise<number> {
  const page = await openMap(COUNT, 'topic-5')
  const { $sheet, $sheetFigure } = editorOf(page).getCurrentSheetState()
  // The piece has 10 letters, so both rows get 40 letters per run: 40 / 1 / 10 and 2000 / 50 / 10
  // are both 4. Other numbers should divide as evenly, since `repeat` drops a fraction.
  const text = 'abcd efgh '.repeat(letters / runs / 10)
  // Neighbouring runs differ in weight, so that they are really separate runs. Their texts
  // together must equal the plain `title` set below.
  const attributedTitle = Array.from({ length: runs }, (_, index) => ({ text, fontWeight: index % 2 ? '700' : '400' }))
  $sheet.next(updateTopics($sheet.value, ['topic-5'], { title: text.repeat(runs), attributedTitle }))
  await pause(1000)
  page.toReedchime('StartEditingTitle')
  await pause(500)
  const figure = $sheetFigure.value
  const input = page.document.activeElement
  // `dispatchEvent` answers false only if a listener cancels the event, and that needs
  // `cancelable`. The check below takes a cancelled event as a sign that the editor has handled
  // the key.
  const key = { inputType: 'insertText', data: 'x', cancelable: true }
  const time = await medianTime(
    () => painted(page),
    async () => {
      if (input?.dispatchEvent(new InputEvent('beforeinput', key))) throw new Error('No title is being edited')
      // What follows a key is a chain of microtasks. The end of the turn would count the browser's drawing too.
      for (let step = 0; step < 100; step++) await null
    },
    { runs: 15, warmUps: 10 },
  )
  // A key should touch only the title being edited. A new figure would mean that the times include
  // a layout of the whole map.
  if ($sheetFigure.value !== figure) throw new Error('The sheet was laid out before the commit')
  return time
}

async function timeUntilTyping(): Promise<number> {
  const page = await openMap(COUNT, 'topic-5')
  return medianTime(
    async () => {
      // Ends the edit of the run before and goes back to the same topic, so that every run adds
      // its subtopic there.
      page.toReedchime('FinishEditingTitle')
      page.toReedchime('SelectTopic', { id: 'topic-5' })
      await pause(500)
    },
    () =>
      new Promise(resolve => {
        // `focusin` bubbles up to the window, unlike `focus`. The listener comes first because the
        // focus may move while the command is still running.
        page.addEventListener('focusin', resolve, { once: true })
        page.toReedchime('AddSubTopic')
      }),
  )
}

async function timeOfCopy(): Promise<number> {
  const page = await openMap(COUNT, 'topic-1')
  return medianTime(
    () => pause(200),
    () => {
      const copied = nextEvent(page, 'UpdateClipboard')
      page.toReedchime('Copy')
      return copied
    },
    FEW_RUNS,
  )
}

/** Until the pasted topics are on the screen. `fill` is given a page with a large map, and puts something on its clipboard. */
function timeOfPaste(fill: (page: EditorWindow) => void): Promise<number> {
  return medianTime(
    async () => {
      // Each run has a page of its own, since a paste changes the map. The clipboard is filled
      // from the large map and has to outlast the opening of the small one, which keeps the
      // target's own layout cheap.
      const page = await openMap(COUNT, 'topic-1')
      fill(page)
      await timeOfOpening(page, JSON.stringify(generateContent(10)))
      page.toReedchime('SelectTopic', { id: 'topic-1' })
      page.Native = {
        toNative(envelope) {
          // `param` is JSON within JSON and is parsed on its own. The answer carries the id of the
          // request, so that the page can tell which import has finished.
          const { name, param } = JSON.parse(envelope)
          if (name === 'ImportResources') page.toReedchime('ImportResourcesFinished', { id: JSON.parse(param).id })
        },
      }
      await pause(300)
      return page
    },
    async page => {
      const { $sheetFigure } = editorOf(page).getCurrentSheetState()
      // Kept to recognise the first figure after the paste. The loop goes on until there is
      // another one with no pending tasks; a missing figure counts as unfinished.
      const before = $sheetFigure.value
      page.toReedchime('Paste')
      do await painted(page)
      while ($sheetFigure.value === before || $sheetFigure.value?.pendingTasks !== 0)
    },
    { runs: 3, warmUps: 0 },
  )
}

async function timeOfDrop(): Promise<number> {
  const page = await openMap(300, 'topic-1')
  const dataTransfer = new DataTransfer()
  dataTransfer.items.add(new File([new Uint8Array(20_000_000).fill(77)], 'large.pdf'))
  return medianTime(
    () => pause(200),
    () => {
      const asked = nextEvent(page, 'ImportResources')
      // The work ends when the request for the import goes out, with whatever the page does to the
      // file until then.
      for (const type of ['dragenter', 'drop']) page.dispatchEvent(new DragEvent(type, { dataTransfer }))
      return asked
    },
    FEW_RUNS,
  )
}

/**
 * Indents by 0, 1, 2 and 3 tabs in turn, which gives 1,250 groups of four lines, each line one
 * step deeper than the one before.
 */
const indentedLines = Array.from({ length: COUNT }, (_, index) => `${'\t'.repeat(index % 4)}Line ${index}`).join('\n')

const rows: readonly Row[] = [
  { name: `${COUNT} topics: a key in a title of 40 letters`, goal: 3, measure: () => timeOfKey(40, 1) },
  { name: `${COUNT} topics: a key in 2000 letters in 50 runs`, goal: 8, measure: () => timeOfKey(2000, 50) },
  { name: `${COUNT} topics: from AddSubTopic to a focused input`, goal: 50, measure: timeUntilTyping },
  { name: `copying ${COUNT} topics`, goal: 300, measure: timeOfCopy },
  { name: `pasting ${COUNT} topics`, goal: 1000, measure: () => timeOfPaste(page => page.toReedchime('Copy')) },
  {
    name: `pasting ${COUNT} indented lines`,
    goal: 2000,
    measure: () => timeOfPaste(page => page.toReedchime('SyncClipboard', { plainText: indentedLines })),
  },
  { name: 'a dropped file of 20 MB reaches the host', goal: 1000, measure: timeOfDrop },
]
export default rows
