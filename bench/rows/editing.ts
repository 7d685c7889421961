/*
 * Times whole editing commands on a sheet of 5,000 topics, from making the executor to the changed
 * sheet. Each row gives timeOfCommand a sheet, the selected topics and a function that makes an
 * executor and runs it at once. The layout that the options need is made once, while every run
 * gets a document of its own.
 */
import { createRepositoryFromPatch } from '../../src/document/repository/transaction'
import { Document } from '../../src/document/views/document'
import type { SheetView } from '../../src/document/views/sheetView'
import type { EditContext } from '../../src/editing/context/editContext'
import type { ExecutorOptions } from '../../src/editing/context/executor'
import { updateTopics } from '../../src/editing/context/sheetChanges'
import { makeExecutorForDeletingSelectedObjects } from '../../src/editing/deleteSelection'
import {
  makeExecutorForChangingColorTheme,
  makeExecutorForChangingSkeletonTheme,
} from '../../src/editing/styles/themes'
import { makeExecutorForInsertingSubtopic } from '../../src/editing/topics/insertion'
import { executorOptionsFor } from '../../src/editor/actions/runOperations'
import { getColorThemeDataById, getSkeletonThemeDataById } from '../../src/themes/builtinThemes'
import { NEW_FILE_DEFAULT_COLOR_THEME_ID, NEW_FILE_DEFAULT_SKELETON_THEME_ID } from '../../src/themes/defaultThemes'
import { MapStructureClass } from '../../src/toolkit/vocabulary/structureClasses'
import { generatedDocument, sheetOf } from '../maps'
import { medianTime, type Row } from '../row'
import { makeLayout } from '../sheetLayouts'

const COUNT = 5000

/**
 * Numbers the ids from first on: topicIds(3, 2) gives topic-2, topic-3 and topic-4.
 */
const topicIds = (count: number, first = 1) => Array.from({ length: count }, (_, index) => `topic-${first + index}`)
const plainSheet = async () => sheetOf(await generatedDocument(COUNT))

/** Every topic has something that either kind of theme takes away. */
async function styledSheet(): Promise<SheetView> {
  return updateTopics(await plainSheet(), topicIds(COUNT), { fontSize: '20pt', fillColor: '#FF0000FF' })
}

/**
 * One root, topic-1, with 4,999 children from topic-2 to topic-5000. The row that deletes them
 * selects the same range, so the root is not in the selection.
 */
function sheetOfSiblings(): SheetView {
  const children = topicIds(COUNT - 1, 2).map(id => ({ id, title: id }))
  const rootTopic = { id: 'topic-1', structureClass: MapStructureClass.MapUnbalanced, children }
  return sheetOf(new Document(createRepositoryFromPatch({ sheets: [{ id: 'sheet', rootTopic }] })))
}

function timeOfCommand(
  sheet: SheetView,
  topics: readonly string[],
  command: (context: EditContext, options: ExecutorOptions) => EditContext | undefined,
): Promise<number> {
  // Laid out before the runs, so the layout is not in the measured time. The options fit every
  // run, because each document is made from the repository of this same sheet.
  const options = executorOptionsFor({ sheetFigure: makeLayout().layOut(sheet) })
  return medianTime(
    // A document remembers what it was asked: each run gets one that hasn't been asked anything.
    () => sheetOf(new Document(sheet.ownerDocument.internalRepository)),
    fresh => {
      const selection = { kind: 'topics', topics } as const
      const after = command({ sheet: fresh, selection, pointerTarget: null, editSession: null }, options)
      // A command that isn't available gives undefined, and one without effect keeps the revision.
      // Both would look very fast, so they end the row with an error.
      if (!after || after.sheet.revisionId === sheet.revisionId) throw new Error('The command has changed nothing')
    },
  )
}

const rows: readonly Row[] = [
  {
    name: '5000 styled topics: a color theme',
    goal: 80,
    // The theme is looked up and the sheet styled before the timing starts. Nothing is selected,
    // so the command has to change the sheet without the help of a selection.
    measure: async () => {
      const theme = getColorThemeDataById(NEW_FILE_DEFAULT_COLOR_THEME_ID)!
      return timeOfCommand(await styledSheet(), [], (...given) =>
        makeExecutorForChangingColorTheme(...given)?.({ theme }),
      )
    },
  },
  {
    name: '5000 styled topics: a skeleton',
    goal: 80,
    measure: async () => {
      const theme = getSkeletonThemeDataById(NEW_FILE_DEFAULT_SKELETON_THEME_ID)!
      return timeOfCommand(await styledSheet(), [], (...given) =>
        makeExecutorForChangingSkeletonTheme(...given)?.({ theme }),
      )
    },
  },
  {
    name: '5000 topics: AddSubTopic on 1000 of them',
    goal: 150,
    // The selection runs from topic-1 to topic-1000, so the central topic gets a subtopic as well.
    measure: async () =>
      timeOfCommand(await plainSheet(), topicIds(1000), (...given) => makeExecutorForInsertingSubtopic(...given)?.()),
  },
  {
    name: 'deleting 4999 selected siblings',
    goal: 150,
    // Making the executor is timed together with the deletion, so the cost of examining a large
    // selection counts too.
    measure: () =>
      timeOfCommand(sheetOfSiblings(), topicIds(COUNT - 1, 2), (...given) =>
        makeExecutorForDeletingSelectedObjects(...given)?.(),
      ),
  },
]
export default rows
