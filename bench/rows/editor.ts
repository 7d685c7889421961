import { generateContent } from '../../samples/generated'
import { DefaultMetadata } from '../../src/document/content/documentTexts'
import { ExtensionProviders } from '../../src/document/vocabulary/extensionIds'
import { computeDisabledActions } from '../../src/editor/actions/disabledActions'
import type { EditorCore } from '../../src/editor/editorCore'
import { setCurrentEditor } from '../../src/editor/pageState'
import { openFrame, painted, pause } from '../frames'
import { withTitle } from '../maps'
import type { PageTools } from '../page'
import { median, medianTime, type Row, TOPIC_COUNTS } from '../row'

export interface EditorWindow extends Window {
  Native?: { readonly toNative: (envelope: string) => void }
}

/** The page as it is built for hosts. */
export async function openEditorPage(): Promise<EditorWindow> {
  return (await openFrame('./editor.html?lang=en')).contentWindow as EditorWindow
}

export function editorOf(page: EditorWindow): EditorCore {
  const editor = page.crumb
  if (!editor) throw new Error('The editor shows no map')
  return editor
}

const figureOf = (page: EditorWindow) => page.crumb?.getCurrentSheetState().$sheetFigure.value ?? null

function init(page: EditorWindow, content: string): void {
  page.toReedchime('Init', { sheets: content, metadata: DefaultMetadata, isCreating: false })
}

/** From the command until every topic in the window is on the screen, in its own font. */
export async function timeOfOpening(page: EditorWindow, content: string, open = init): Promise<number> {
  const former = page.crumb
  const drawing = new Promise<void>(resolve => {
    page.Native = {
      toNative(envelope) {
        const { name, param } = JSON.parse(envelope)
        if (name === 'SheetFigurePending' && !JSON.parse(param).pending) resolve()
      },
    }
  })
  const start = performance.now()
  open(page, content)
  await drawing
  do await painted(page)
  while (page.crumb === former || figureOf(page)?.pendingTasks !== 0)
  return performance.now() - start
}

/** The first map after the page has loaded, when none of its code has run before. */
async function timeOfFirstOpening(content: string): Promise<number> {
  const times: number[] = []
  for (let run = 0; run < 5; run++) times.push(await timeOfOpening(await openEditorPage(), content))
  return median(times)
}

async function timeOfNextOpening(content: string): Promise<number> {
  const page = await openEditorPage()
  const times: number[] = []
  for (let run = 0; run < 9; run++) {
    times.push(await timeOfOpening(page, content))
    await pause(300)
  }
  return median(times.slice(2))
}

/** What the browser alone takes to parse and draw the SVG that the editor made of the map. */
async function timeOfBareBrowser(content: string): Promise<number> {
  const page = await openEditorPage()
  await timeOfOpening(page, content)
  const drawing = page.document.querySelector('.sheet svg')?.parentElement
  if (!drawing) throw new Error('The editor has drawn nothing')
  const text = drawing.outerHTML
  const times: number[] = []
  for (let run = 0; run < 7; run++) {
    const { body } = page.document
    body.replaceChildren()
    await painted(page)
    const start = performance.now()
    body.innerHTML = text
    await painted(page)
    times.push(performance.now() - start)
  }
  return median(times)
}

/** How long a change keeps the browser's main thread busy until it is drawn. Waiting for the next frame doesn't count. */
export async function busyTimeOf(
  content: string,
  change: (page: EditorWindow, run: number) => void,
  prepare?: (page: EditorWindow) => void,
): Promise<number> {
  const page = await openEditorPage()
  await timeOfOpening(page, content)
  const { mainThreadTime } = window as unknown as PageTools
  const times: number[] = []
  for (let run = 0; run < 25; run++) {
    prepare?.(page)
    // What follows an edit after a while, such as sending the document to the host, is over by then.
    await pause(400)
    const before = await mainThreadTime()
    change(page, run)
    await pause(20)
    await painted(page)
    times.push((await mainThreadTime()) - before)
  }
  return median(times.slice(10))
}

/** All that a changed title causes, the push to the host included, while the code is still cold. */
async function busyTimeOfFirstTitles(content: string): Promise<number> {
  const { mainThreadTime } = window as unknown as PageTools
  const times: number[] = []
  for (let pageCount = 0; pageCount < 3; pageCount++) {
    const page = await openEditorPage()
    await timeOfOpening(page, content)
    // The host's reading of the document is not the editor's time.
    page.Native = { toNative() {} }
    await pause(1000)
    for (let run = 0; run < 5; run++) {
      const before = await mainThreadTime()
      typeLetter(page, run)
      await pause(300)
      times.push((await mainThreadTime()) - before)
    }
  }
  return median(times)
}

function typeLetter(page: EditorWindow, run: number): void {
  const { $doc } = editorOf(page)
  $doc.next(withTitle($doc.value, 'topic-5', `typed ${'letter by letter '.repeat(2).slice(0, run + 1)}`))
}

function turnWheel(page: EditorWindow, run: number): void {
  const init = { deltaY: run % 2 ? 40 : -40, clientX: 600, clientY: 400, bubbles: true, cancelable: true }
  page.document.querySelector('.sheet')?.dispatchEvent(new WheelEvent('wheel', init))
}

function undoOrRedo(page: EditorWindow, run: number): void {
  if (run === 0) typeLetter(page, run)
  else page.toReedchime(run % 2 ? 'Undo' : 'Redo')
}

const selectTopic = (page: EditorWindow) => page.toReedchime('SelectTopic', { id: 'topic-5' })
const addSubtopic = (page: EditorWindow) => page.toReedchime('AddSubTopic')

async function timeOfDisabledList(select: (page: EditorWindow) => void): Promise<number> {
  const page = await openEditorPage()
  await timeOfOpening(page, JSON.stringify(generateContent(5000)))
  select(page)
  // The list is made by this page's copy of the code, which asks the editor what can be undone.
  setCurrentEditor(editorOf(page))
  // The browser's clock is too coarse for a single list.
  const atATime = 10
  const time = await medianTime(editorOf(page).getCurrentSheetStateValue, value => {
    for (let each = 0; each < atATime; each++) computeDisabledActions(value)
  })
  return time / atATime
}

/** A large map with relationships from its first topics to its last ones. */
function contentWithLongLines(style: object | undefined): string {
  const [sheet] = generateContent(10_000)
  const relationships = Array.from({ length: 50 }, (_, index) => ({
    id: `line-${index}`,
    class: 'relationship',
    end1Id: `topic-${10 + index}`,
    end2Id: `topic-${9999 - 97 * index}`,
    style,
  }))
  return JSON.stringify([{ ...sheet, relationships }])
}

/** The browser dashes and fills lines outside of the main thread, and holds up the frames that follow. */
async function timeUntilShown(content: string, change: (page: EditorWindow) => void): Promise<number> {
  const page = await openEditorPage()
  await timeOfOpening(page, content)
  return medianTime(
    async () => {
      selectTopic(page)
      await pause(1000)
    },
    async () => {
      change(page)
      for (let frame = 0; frame < 4; frame++) await painted(page)
    },
    { runs: 7, warmUps: 2 },
  )
}

async function costOfDashes(): Promise<number> {
  const solid = { id: 'solid', properties: { 'line-pattern': 'solid' } }
  const timeOfSolidLines = await timeUntilShown(contentWithLongLines(solid), addSubtopic)
  return (await timeUntilShown(contentWithLongLines(undefined), addSubtopic)) / timeOfSolidLines
}

/** A large map with a link on every tenth topic, of which a few are embedded pages. */
function contentWithLinks(): string {
  const embed = { provider: ExtensionProviders.LinkPreview, content: { mode: 'embed' } }
  return JSON.stringify(generateContent(5000), (_, value) => {
    const number = value?.class === 'topic' ? Number(value.id.slice('topic-'.length)) : 1
    if (number % 10 !== 0) return value
    return { ...value, href: `https://example.org/${number}`, ...(number % 500 === 0 && { extensions: [embed] }) }
  })
}

const OPENING_GOALS: Readonly<Record<number, number>> = { 1000: 200 }
const EDIT_GOALS: Readonly<Record<number, number>> = { 1000: 16, 5000: 25 }
const FIRST_EDIT_GOALS: Readonly<Record<number, number>> = { 1000: 16, 5000: 30 }

const rows: readonly Row[] = TOPIC_COUNTS.flatMap((count): readonly Row[] => {
  const content = JSON.stringify(generateContent(count))
  const goal = EDIT_GOALS[count]
  return [
    {
      name: `${count} topics: from Init to the first complete drawing`,
      goal: OPENING_GOALS[count],
      measure: () => timeOfNextOpening(content),
    },
    { name: `${count} topics: the same, in a page that has just loaded`, measure: () => timeOfFirstOpening(content) },
    { name: `${count} topics: the bare browser draws that SVG text`, measure: () => timeOfBareBrowser(content) },
    { name: `${count} topics: busy with a changed title`, goal, measure: () => busyTimeOf(content, typeLetter) },
    {
      name: `${count} topics: busy in the 300 ms after each of a page's first five titles`,
      goal: FIRST_EDIT_GOALS[count],
      measure: () => busyTimeOfFirstTitles(content),
    },
    { name: `${count} topics: busy with a turn of the wheel`, goal: 8, measure: () => busyTimeOf(content, turnWheel) },
    {
      name: `${count} topics: busy with AddSubTopic`,
      goal,
      measure: () => busyTimeOf(content, addSubtopic, selectTopic),
    },
    { name: `${count} topics: busy with undo`, goal, measure: () => busyTimeOf(content, undoOrRedo) },
  ]
})

export default [
  ...rows,
  {
    name: '5000 topics with 500 links and 10 embeds: busy with a changed title',
    goal: EDIT_GOALS[5000],
    measure: () => busyTimeOf(contentWithLinks(), typeLetter),
  },
  {
    name: '10,000 topics with 50 long relationships: a new subtopic is shown, in times what it takes with solid lines',
    unit: '×',
    goal: 2,
    measure: costOfDashes,
  },
  {
    name: '5000 topics: the disabled actions, with one topic selected',
    goal: 1,
    measure: () => timeOfDisabledList(selectTopic),
  },
  {
    name: '5000 topics: the disabled actions, with all selected',
    goal: 20,
    measure: () => timeOfDisabledList(page => page.toReedchime('SelectAll')),
  },
] satisfies readonly Row[]
