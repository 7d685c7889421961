import type { EditRequest } from '../../../editing/context/editRequest'
import { latinKeyOf } from '../../../toolkit/text/latinKeys'
import { isCollapsedTextRange } from '../../../toolkit/text/textRange'
import { plainTextOf } from '../../../toolkit/text/textSpan'
import { positionOfLocation } from '../../text/deletionUnits'
import type { TextInputManager } from '../../text/textInputManager'
import type { ModifierMemory } from './modifierMemory'

export interface TextInputKeyOptions {
  /** Enter breaks the line with Control, in place of Meta. */
  readonly translatesCtrlEnterAsInsertingLineBreak?: boolean
  /** Control with Z and Y undo and redo, in place of Meta with Z and Shift+Z. */
  readonly translatesCtrlZAsUndo?: boolean
  /** Enter alone breaks the line, and doesn't finish the edit. */
  readonly shouldTranslateEnterAsInsertingLineBreak?: boolean | (() => boolean)
}

/** What the readers of a text input's events share. */
export interface Typing {
  readonly textInputManager: TextInputManager
  readonly modifiers: ModifierMemory
  readonly options: TextInputKeyOptions
  emit(request: EditRequest): void
}

/** The keys without a request would only scroll the page. */
const CANVAS_KEYS = new Map<string, EditRequest | null>([
  ['ArrowUp', { kind: 'moveUp' }],
  ['ArrowDown', { kind: 'moveDown' }],
  ['ArrowLeft', { kind: 'moveLeft' }],
  ['ArrowRight', { kind: 'moveRight' }],
  ['Escape', { kind: 'cancel' }],
  [' ', null],
  ['PageUp', null],
  ['PageDown', null],
  ['Home', null],
  ['End', null],
])

export function interpretCanvasKeyDown(event: KeyboardEvent, emit: (request: EditRequest) => void): void {
  const request = CANVAS_KEYS.get(event.key)
  if (request === undefined) return
  event.preventDefault()
  if (request) emit(request)
}

/** The keys that make no "beforeinput", or the wrong one. Not for the keys of an input method. */
export function interpretTextInputKeyDown(event: KeyboardEvent, typing: Typing): void {
  const { textInputManager, emit, options } = typing
  const isEnter = event.key === 'Enter' && !event.altKey
  // A line break over a title that is only selected would take that title's place.
  if (isEnter && textInputManager.isActive() && breaksLine(event, typing)) {
    event.preventDefault()
    textInputManager.syncSelectionFromDOM()
    textInputManager.insertText('\n')
  } else if (isEnter || event.key === 'Tab' || event.key === 'Escape') {
    event.preventDefault()
    if (textInputManager.isActive()) emit({ kind: event.key === 'Escape' ? 'cancel' : 'finish' })
  } else if (textInputManager.isActive()) {
    const historyStep = historyStepOf(event, options)
    if (leavesTextByWord(event, textInputManager)) event.preventDefault()
    // With nothing to take back in the title, the key is left to the host.
    if (!historyStep || !textInputManager.container.isContentEditable || !textInputManager.editor[historyStep]()) return
    event.preventDefault()
    showAndReportText(typing)
  }
}

export function showAndReportText({ textInputManager, emit }: Typing): void {
  textInputManager.updateElement()
  emit({ kind: 'input', ...textInputManager.currentText() })
}

export function doesEnterBreakLine({ shouldTranslateEnterAsInsertingLineBreak: breaks }: TextInputKeyOptions): boolean {
  return typeof breaks === 'function' ? breaks() : breaks === true
}

function breaksLine(event: KeyboardEvent, { modifiers, options }: Typing): boolean {
  const isBareSoftKey = event.code === '' && !event.shiftKey && !event.ctrlKey && !event.metaKey
  const { shiftKey, ctrlKey, metaKey } = isBareSoftKey ? modifiers.read() : event
  return (
    doesEnterBreakLine(options) || shiftKey || (options.translatesCtrlEnterAsInsertingLineBreak ? ctrlKey : metaKey)
  )
}

function historyStepOf(event: KeyboardEvent, { translatesCtrlZAsUndo }: TextInputKeyOptions): 'undo' | 'redo' | null {
  const key = latinKeyOf(event).toLowerCase()
  if (event.altKey) return null
  if (!translatesCtrlZAsUndo) return event.metaKey && key === 'z' ? (event.shiftKey ? 'redo' : 'undo') : null
  if (!event.ctrlKey || event.shiftKey) return null
  return key === 'z' ? 'undo' : key === 'y' ? 'redo' : null
}

/** A jump by a word to the left from the text's left end takes the caret out of the input in some web views. */
function leavesTextByWord(event: KeyboardEvent, textInputManager: TextInputManager): boolean {
  const isWordChord = /^mac/i.test(navigator.platform) ? event.altKey : event.ctrlKey
  if (event.key !== 'ArrowLeft' || !isWordChord || event.metaKey || event.shiftKey) return false
  const { textSpans, selection } = textInputManager.currentText()
  const range = textInputManager.rangeOfDOMSelection() ?? selection
  if (!range || !isCollapsedTextRange(range)) return false
  const isRightToLeft = getComputedStyle(textInputManager.container).direction === 'rtl'
  return positionOfLocation(textSpans, range.focus) === (isRightToLeft ? plainTextOf(textSpans).length : 0)
}
