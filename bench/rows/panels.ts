/*
 * Times what panels add to selecting and editing in a large map: the format panel, the quick-style
 * panel and the outline. Most of it works without an editor page: `laidOutMap` supplies a sheet
 * with its figure, the panels subscribe to a sheet state, and `send` stands in for the host by
 * writing each event as JSON. Only the slider row opens a real editor and measures how busy the
 * page is.
 */
import { generateContent } from '../../samples/generated'
import { Document } from '../../src/document/views/document'
import type { Selection } from '../../src/editing/context/editContext'
import { propertiesRegistration } from '../../src/editing/properties/propertiesRegistration'
import { executorOptionsFor } from '../../src/editor/actions/runOperations'
import type { SendEvent } from '../../src/editor/hostEvents'
import { $isShowingFormatPanel, reportFormatPanel } from '../../src/editor/panels/formatPanel'
import { getOutlineModel } from '../../src/editor/panels/outlineModel'
import { quickStyleCommands, subscribeQuickStyle } from '../../src/editor/panels/quickStylePanel'
import { makeSheetManager } from '../../src/editor/sheets/sheetManager'
import { generatedDocument, sheetOf, withTitle } from '../maps'
import { medianTime, type Row } from '../row'
import { makeLayout, withFontsLoaded } from '../sheetLayouts'
import { busyTimeOf, type EditorWindow } from './editor'

const COUNT = 5000

const selectionOf = (...topics: string[]): Selection => ({ kind: 'topics', topics })
const allTopics = () => selectionOf(...Array.from({ length: COUNT }, (_, index) => `topic-${index + 1}`))

/** The bridge's share: an event is written twice, as its payload and inside its envelope. */
const send: SendEvent = (name, payload) => void JSON.stringify({ name, param: JSON.stringify(payload) })

async function laidOutMap() {
  const sheet = sheetOf(await generatedDocument(COUNT))
  const layout = makeLayout()
  // Awaited before `layOut`, whose figure is taken as it stands and isn't laid out again once
  // fonts arrive.
  await withFontsLoaded(layout, sheet)
  return { sheet, sheetFigure: layout.layOut(sheet), tools: layout.tools }
}

/** In a sheet that nothing but the panels follows. */
async function timeOfSelecting(selectionAt: (run: number) => Selection, isShowing: boolean): Promise<number> {
  const { sheet, sheetFigure, tools } = await laidOutMap()
  const sheetManager = makeSheetManager(sheet.ownerDocument)
  sheetManager.setActiveSheet(sheet.id)
  const state = sheetManager.getOrCreateState(sheet.id)
  // The figure is in place before the panels subscribe, so that they find a laid-out sheet from
  // the start.
  state.$sheetFigure.next(sheetFigure)
  // Both switches belong to their modules, not to this sheet, and outlive the measurement. Each
  // call sets both, so the order of the rows makes no difference.
  $isShowingFormatPanel.next(isShowing)
  quickStyleCommands.ToggleQuickStyle({ isShowing })
  const panels = reportFormatPanel(state, sheetManager, send)
  // Added to the first subscription, so that the single `unsubscribe` below ends both panels
  // before their sheet manager is disposed of.
  panels.add(subscribeQuickStyle(state, () => true, tools, send))
  // `next` calls its subscribers before it returns, so the time holds what the panels do at once
  // in answer to a selection.
  const time = await medianTime(selectionAt, selection => state.$selection.next(selection), { runs: 15, warmUps: 10 })
  panels.unsubscribe()
  sheetManager.dispose()
  return time
}

/**
 * Run 0 selects `topic-2`, run 1 `topic-3`: a new topic for each run number, so that a panel can't
 * answer from what it found for the last one.
 */
const oneTopic = (run: number) => selectionOf(`topic-${2 + run}`)

async function timeOfFontSize(): Promise<number> {
  const { sheet, sheetFigure } = await laidOutMap()
  const selection = allTopics()
  return medianTime(
    // A document remembers what it was asked: each run gets one that hasn't been asked anything.
    () => sheetOf(new Document(sheet.ownerDocument.internalRepository)),
    fresh => {
      const context = { sheet: fresh, selection, pointerTarget: null, editSession: null }
      const property = propertiesRegistration
        .get('topicFontSize')
        ?.compute(context, executorOptionsFor({ sheetFigure }))
      // A property that is missing or can't be changed leaves the context as it was. Its sheet
      // then still has the revision of the original, as both come from the same repository, and
      // the check below throws instead of reporting a time for doing nothing.
      const after = property?.mutate?.(31) ?? context
      if (after.sheet.revisionId === sheet.revisionId) throw new Error('The font size has not changed')
    },
  )
}

async function timeOfOutline(): Promise<number> {
  const map = await generatedDocument(COUNT)
  // Each run edits the original map, not the result of the run before, and the title contains the
  // run number, so every sheet is a new one with exactly one change.
  return medianTime(
    run => sheetOf(withTitle(map, 'topic-5', `edit ${run}`)),
    sheet => send('UpdateOutlineModel', getOutlineModel(sheet, null)),
  )
}

/**
 * The order matters: the slider changes the selected topic, so the selection has to exist before
 * contiguous editing starts. Nothing here ends that editing, so all later steps belong to the same
 * hold of the slider.
 */
function holdSlider(page: EditorWindow): void {
  page.toReedchime('ToggleFormatPanel', { isShowing: true })
  page.toReedchime('SelectTopic', { id: 'topic-5' })
  page.toReedchime('StartContiguousEditing', { type: 'slider' })
}

/**
 * The value grows with the run, 15 and then 16, so that no step sets the size that is already
 * there.
 */
const moveSlider = (page: EditorWindow, run: number) =>
  page.toReedchime('ChangeNumberProperty', { key: 'topicFontSize', value: 15 + run })

const rows: readonly Row[] = [
  {
    name: '5000 topics: the share of hidden panels in selecting one',
    goal: 1,
    measure: () => timeOfSelecting(oneTopic, false),
  },
  {
    name: '5000 topics: the same with the format and quick-style panels shown',
    goal: 8,
    measure: () => timeOfSelecting(oneTopic, true),
  },
  { name: '5000 topics: their share in selecting all', goal: 100, measure: () => timeOfSelecting(allTopics, true) },
  { name: '5000 topics: a font size for all, without the layout', goal: 150, measure: timeOfFontSize },
  { name: '5000 topics: the outline after an edit', goal: 40, measure: timeOfOutline },
  {
    name: '1000 topics: busy with a step of a slider, the format panel shown',
    goal: 24,
    measure: () => busyTimeOf(JSON.stringify(generateContent(1000)), moveSlider, holdSlider),
  },
]
export default rows
