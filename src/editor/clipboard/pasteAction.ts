import type { ClipboardItem } from '../../editing/context/clipboardItem'
import { type EditContext, isCommitted } from '../../editing/context/editContext'
import type { ExecutorOptions } from '../../editing/context/executor'
import { interrupted } from '../../editing/titles/inPlaceEditing'
import { getPlainTextContent } from '../../interaction/clipboard/formats/clipboardItems'
import type { PasteContext } from '../../interaction/clipboard/pasting/pasteStrategy'
import { makeExecutorForPasting } from '../../interaction/clipboard/pasting/pasting'
import { type Action, executorOptionsFor, takeOverEdit } from '../actions/runOperations'
import type { EditorCore } from '../editorCore'
import { documentFromMarkdown } from '../exchange/markdownImport'
import { currentEditor, requireEditor } from '../pageState'
import { getSheetStateValue, replaceSheet } from '../sheets/sheetState'
import { mayBeMarkdown } from './markdownSigns'
import { pageClipboard } from './pageClipboard'
import { importExternalPasteResources, importLocalPasteResource } from './resourceImport'

/** Ends a running edit at once. What is pasted follows when the host has brought its files. */
export const makeCrumbExecutorForPasting: Action = (context, options) => {
  const { cachedItems, hasExternalResources } = pageClipboard()
  if (cachedItems.length === 0 && !hasExternalResources) return null
  const editor = requireEditor()
  if (!makeExecutorForPasting(context, { ...options, location: editor.floatingPoint })) return null
  return () => {
    const start = interrupted(context, options)
    awaited.add(start)
    paste(editor, start, options)
      .catch(error => console.error('Error when pasting', error))
      .finally(() => awaited.delete(start))
    return start
  }
}

/** What each paste that is still on its way started from. */
const awaited = new Set<EditContext>()

/** Who undoes right after a paste means that, even if it hasn't arrived, and not the step before it. */
export const makeExecutorForDroppingAwaitedPaste: Action = ({ sheet, editSession }) => {
  const start = [...awaited].at(-1)
  // Every step since, also one in another sheet, has brought a new view of this one.
  if (!start || editSession || start.sheet !== sheet) return null
  return () => void awaited.delete(start)
}

/**
 * Much may happen until the clipboard is read. If the sheet has changed meanwhile, the paste is made again on the sheet
 * as it is by then, at the same targets, even if a colleague has taken them in hand. Who is typing a title by then goes
 * on with it. If another sheet or document shows, the paste is dropped.
 */
async function paste(editor: EditorCore, start: EditContext, { lockedObjects }: ExecutorOptions): Promise<void> {
  const { selection: targets } = start
  const state = editor.getCurrentSheetState()
  const location = editor.floatingPoint
  const isStillWanted = () => awaited.has(start) && currentEditor() === editor && editor.isActiveSheet(state.id)
  const pasteContext = await preparePasteContext(isStillWanted)
  while (isStillWanted()) {
    const before = getSheetStateValue(state)
    const options = { ...executorOptionsFor(before), location, lockedObjects }
    const result = await makeExecutorForPasting(
      { ...before, selection: targets, editSession: null },
      options,
    )?.(pasteContext)
    if (!result || !isStillWanted()) return
    const now = getSheetStateValue(state)
    if (now.sheet !== before.sheet) continue
    if (now.editSession && !isCommitted(now.editSession)) replaceSheet(state, result.sheet)
    else takeOverEdit(state, now, result.selection === targets ? { ...result, selection: now.selection } : result)
    return
  }
}

/** However often the paste is made, the host is asked for each file once; for a copy without files, once too. */
async function preparePasteContext(isStillWanted: () => boolean): Promise<PasteContext> {
  const { fragment, cachedItems, hasExternalResources } = pageClipboard()
  const askedPaths = new Set<string>()
  let hasAsked = false
  const items = hasExternalResources
    ? (await importExternalPasteResources()).map((file): ClipboardItem => ({ ...file, kind: 'file' }))
    : cachedItems
  return {
    items,
    content: fragment,
    importMarkdown: mayBeMarkdown(getPlainTextContent(items) ?? '')
      ? (text, onReport) => documentFromMarkdown(text, { onReport, isPasted: true })
      : undefined,
    async importResources(paths) {
      const newPaths = paths.filter(path => !askedPaths.has(path))
      if (hasAsked && newPaths.length === 0) return
      hasAsked = true
      for (const path of newPaths) askedPaths.add(path)
      if (!hasExternalResources && isStillWanted()) await importLocalPasteResource(newPaths)
    },
  }
}
