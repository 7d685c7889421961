import type { Rgba } from '../toolkit/color/rgba'
import { type Insets, zeroInsets } from '../toolkit/geometry/insets'
import { publisher } from '../toolkit/streams/streams'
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

/** Where each sheet stood when it was left, also in earlier documents; the last one left at the end. */
export const $sheetPositions = publisher<readonly SheetPosition[]>([])

/** Whether the host shows its search, and so wants to know all texts. */
export const $isSearching = publisher(false)
