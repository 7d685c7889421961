/*
 * Plays a drop caught by the host as a series of drag events, which the page's drop interpreter
 * can take like the browser's own. For a file that is a resource already, the item is laid aside
 * in a variable of the module, and the parser takes it from there. The id of the drop is tied to
 * the DataTransfer, so that later log lines can name it.
 */
import type { ClipboardItem } from '../../editing/context/clipboardItem'
import { makeDropInterpreter, nameOfError } from '../../interaction/drops/dropInterpreter'
import { makeDefaultDataParsers } from '../../interaction/drops/itemParsers'
import { makeNativeFileParser, PRELOADED_MIME_PREFIX } from '../../interaction/drops/nativeFileParser'
import type { EventInterpreter } from '../../interaction/input/eventInterpretation'
import type { CommandPayloads } from '../commands/commandTable'
import type { SheetState } from '../sheets/sheetState'
import { landDrop } from './dropLanding'
import { logExternalDrop } from './dropLog'
import { importDragClipResource } from './resourceImport'

// Drops that the host has caught are played to the page as the browser's own would be.

const dropIds = new WeakMap<DataTransfer, string>()
/**
 * Holds one item at a time: a further native drop overwrites one that hasn't been taken.
 */
let preloadedItem: ClipboardItem | null = null

export function makeDropInterpreterOfPage(state: SheetState, isActiveSheet: () => boolean): EventInterpreter {
  return makeDropInterpreter({
    parsers: [makeNativeFileParser({ importDragClipResource, consumePreloadedItem }), ...makeDefaultDataParsers()],
    isActiveSheet,
    onDrop: loading => landDrop(state, loading),
    log: (dataTransfer, stage, detail) => logExternalDrop(dataTransfer && dropIds.get(dataTransfer), stage, detail),
  })
}

/**
 * Empties the place as it reads it, so that an item can't be used for a second drop.
 */
function consumePreloadedItem(): ClipboardItem | null {
  const item = preloadedItem
  preloadedItem = null
  return item
}

/** The file is among the document's resources already: an empty one travels in its place. */
export function replayNativeDrop({ x, y, item, dropId }: CommandPayloads['NativeExternalDrop']): void {
  const log = (stage: string, detail?: string) => logExternalDrop(dropId, stage, detail)
  try {
    log('jsReceived', `dataTransfer=${typeof DataTransfer} dragEvent=${typeof DragEvent}`)
    const { name, resourcePath, mimeType } = item
    // Has to be set before the events go out, because dispatchEvent runs the listeners before it
    // returns.
    preloadedItem = { kind: 'file', name, resourcePath, mimeType }
    const dataTransfer = dataTransferOf([new File([], name, { type: PRELOADED_MIME_PREFIX + mimeType })])
    if (dropId) dropIds.set(dataTransfer, dropId)
    // A point outside the viewport has no element, so the body stands in.
    const target = document.elementFromPoint(x, y) ?? document.body
    const isEditable = target instanceof HTMLElement && target.isContentEditable
    log('jsTarget', `tag=${target.tagName} editable=${isEditable} items=${dataTransfer.items.length}`)
    const settings = { bubbles: true, cancelable: true, clientX: x, clientY: y, dataTransfer }
    for (const type of ['dragenter', 'dragover', 'drop']) target.dispatchEvent(new DragEvent(type, settings))
    log('jsEventsDispatched')
    // Sent to the window in a later task, after the listeners of the drop have run.
    setTimeout(() => window.dispatchEvent(new DragEvent('dragend', settings)))
  } catch (error) {
    log('jsFailed', `error=${nameOfError(error)}`)
    throw error
  }
}

/**
 * Only the names of the files are known here, so each file has its own name as content. The event
 * goes straight to the window, not to the element under the pointer.
 */
export function replayDragEvent({ type, files = [], mimeType, ...settings }: CommandPayloads['OnDragEvent']): void {
  const dataTransfer = dataTransferOf(files.map(name => new File([name], name, { type: mimeType })))
  window.dispatchEvent(new DragEvent(type, { ...settings, dataTransfer }))
}

function dataTransferOf(files: readonly File[]): DataTransfer {
  const dataTransfer = new DataTransfer()
  for (const file of files) dataTransfer.items.add(file)
  return dataTransfer
}
