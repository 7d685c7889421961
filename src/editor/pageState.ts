import { type Insets, zeroInsets } from '../basics/geometry/insets'
import type { LockedObject } from '../editing/context/lockedObjects'
import type { Rgba } from '../toolkit/color/rgba'
import { publisher, pusher } from '../toolkit/streams/streams'
import type { EditorCore } from './editorCore'
import type { SheetPosition } from './hostEvents'

// What belongs to the page and not to the document that it shows. Everything else in the editor builds on this file.

let shownEditor: EditorCore | null = null

/** The editor of the shown document; null until the first one is there. */
export const currentEditor = (): EditorCore | null => shownEditor

/** For what makes sense only while a document is shown. */
export function requireEditor(): EditorCore {
  if (!shownEditor) throw new Error('No document is shown')
  return shownEditor
}

export function setCurrentEditor(editor: EditorCore): void {
  shownEditor = editor
}

/** What the host's own interface covers of the page, in CSS pixels. */
export const $viewportInsets = publisher<Insets>(zeroInsets)

/** Whether Enter breaks the line of a title instead of ending its editing. */
export const $shouldTranslateEnterAsInsertingLineBreak = publisher(false)

/** Whether a dragged topic shows how it lines up with others. */
export const $shouldShowGuideline = publisher(false)

/** The color behind the sheets; null when the host never said it. Read whenever a layout input is built. */
export const $appBackgroundColor = publisher<Rgba | null>(null)

/** What the host changes continuously, such as "slider" while one is dragged: all of it becomes one undo step. */
export const $contiguousEditSession = publisher<string | null>(null)

/** Tells of each command that has edited the shown sheet, its selection or a title there. */
export const $sheetCommand = pusher()

/** Where each sheet stood when it was left, also in earlier documents; the last one left at the end. */
export const $sheetPositions = publisher<readonly SheetPosition[]>([])

/** Whether the host shows its search, and so wants to know all texts. */
export const $isSearching = publisher(false)

/** Whether the person may change the map. Commands run all the same: the host asks the list of disabled actions. */
export const $editable = publisher(true)

/** Whether a tap adds to the selection instead of replacing it. */
export const $isMultiSelectMode = publisher(false)

/** The same while the host hasn't entered that mode yet: taps are still reported as ordinary ones. */
export const $isPreparingMultiSelectMode = publisher(false)

/** What collaborators are working on. */
export const $lockedObjects = publisher<readonly LockedObject[]>([])

/** The to-do whose box the running tap has ticked: that tap opens no menu. */
export const $pendingTopicTask = publisher<{ readonly topicId: string; readonly checked: boolean } | null>(null)

/** Set when a command has opened a title: the host is to show its keyboard as soon as the text input is ready. */
export const $isSoftInputWanted = publisher(false)

/** Whether the host shows the sheet as an outline. */
export const $outlineVisible = publisher(false)

/** To be called when something outside the shown sheet has changed which actions apply. */
export function emitDisabledActionsUpdate(): void {
  shownEditor?.getCurrentSheetState().$disabledActionsSignal.next()
}
