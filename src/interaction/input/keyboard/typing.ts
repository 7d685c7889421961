import { isKeyOfInputMethod } from '../../../toolkit/text/inputMethodKeys'
import { isCollapsedTextRange, orderedTextRange, textSpansInRange } from '../../../toolkit/text/textRange'
import { plainTextOf } from '../../../toolkit/text/textSpan'
import { plainTextOfHTML } from '../../clipboard/formats/htmlText'
import { pastedText } from '../../clipboard/formats/pastedText'
import type { DeletionOptions, RichTextEditorState } from '../../text/richTextEditor'
import { TextInputEventType } from '../../text/textInputManager'
import { caretAt, endOfSpans, startOfText } from '../../text/textOperations'
import type { InterpreterContext } from '../eventInterpretation'
import { type RunningComposition, startComposition } from './composition'
import { makeDraggedTextMover } from './draggedText'
import { doesEnterBreakLine, interpretTextInputKeyDown, showAndReportText, type Typing } from './keyMaps'

/**
 * Keeps the editor in step with the person. The element never edits itself, except under an input method: each of its
 * edits is cancelled, made in the editor, and drawn from there. Answers the stops.
 */
export function interpretTyping(context: InterpreterContext, typing: Typing): (() => void)[] {
  const { observeEvents } = context
  const { textInputManager, emit } = typing
  const { container, editor, isActive } = textInputManager
  const { Activate, Deactivate, BeforeFormat, Input, Blur } = TextInputEventType
  const draggedText = makeDraggedTextMover(context, typing)
  let composition: RunningComposition | null = null
  /** The edit began with a selection, and nothing has been typed over it yet. */
  let hasFreshSelection = false
  /** The next title may be opened without a closing of this one. */
  let isTitleOpen = false

  const reportText = () => emit({ kind: 'input', ...textInputManager.currentText(composition?.preview()) })

  /** A key that has started no edit, as on a locked topic, must not turn up in the next one that is started. */
  function forgetUnusedText(): void {
    if (isActive() || composition) return
    editor.updateEditorState({ range: caretAt(startOfText), defaultAttributes: editor.editorState().defaultAttributes })
    textInputManager.updateElement()
  }

  /** Answers whether the editor has changed. */
  function endComposition(text?: string): boolean {
    const ended = composition
    composition = null
    return ended?.end(text) ?? false
  }

  return [
    ...followTextSelection(context, typing, () => composition !== null),
    ...draggedText.stops,
    observeEvents(container, [Activate], () => {
      // The browser tells no end of what was composed in the title before.
      if (isTitleOpen) composition = null
      isTitleOpen = true
      const { range } = editor.editorState()
      hasFreshSelection = range !== null && !isCollapsedTextRange(range)
    }),
    observeEvents(
      container,
      [Deactivate, 'blur', Blur],
      ({ type }) => {
        // A page in a frame that takes the focus ends the composition without a word.
        if (type === 'blur' && isActive() && endComposition()) reportText()
        composition = null
        if (type === Deactivate) hasFreshSelection = isTitleOpen = false
      },
      // Ahead of the move of the focus, at which the browser ends a composition that no edit is left to take.
      { capture: true },
    ),
    observeEvents(container, ['keydown'], event => {
      if (isKeyOfInputMethod(event)) return
      // The browser has ended the composition without a word.
      if (endComposition()) showAndReportText(typing)
      interpretTextInputKeyDown(event, typing)
    }),
    observeEvents(container, ['beforeinput'], event => {
      // The browser's own styles and history know nothing of the editor's. They would also end a composition unheard.
      if (/^(format|history)/.test(event.inputType)) {
        event.preventDefault()
        return
      }
      hasFreshSelection = false
      // An edit by a key that the input method has left alone: the browser goes on behind the composed text, and sends
      // no end of the composition.
      const isOutsideOfComposition = !event.isComposing && !event.inputType.includes('Composition')
      if (isOutsideOfComposition && endComposition()) textInputManager.updateElement()
      if (!composition) {
        if (!draggedText.interpretInput(event)) interpretInput(event, typing)
        if (!isActive()) context.schedule(forgetUnusedText)
        return
      }
      // The edit begins now: an input that is drawn anew with composed text in it would lose the composition.
      if (!isActive()) reportText()
      composition?.compose(event.data)
    }),
    observeEvents(container, [BeforeFormat], () => {
      if (composition) composition.settleFormat()
      else textInputManager.syncSelectionFromDOM()
    }),
    observeEvents(container, ['input', Input], ({ type }) => {
      hasFreshSelection = false
      // Drawn anew, the element would lose what is composed, and the input method would not hear of it.
      if (type === Input && !composition) textInputManager.updateElement()
      // What the browser still reports of an edit that has ended would start a new one, with no text.
      if (composition || isActive()) reportText()
    }),
    observeEvents(container, ['compositionstart'], () => {
      composition = startComposition(textInputManager, hasFreshSelection)
      hasFreshSelection = false
    }),
    observeEvents(container, ['compositionend'], ({ data }) => {
      if (endComposition(data ?? '')) showAndReportText(typing)
      if (!isActive()) context.schedule(forgetUnusedText)
    }),
  ]
}

const DELETIONS = new Map<string, DeletionOptions>([
  ['deleteByComposition', {}],
  ['deleteByCut', {}],
  ['deleteContent', {}],
  ['deleteContentForward', {}],
  ['deleteContentBackward', { reverse: true }],
  ['deleteWordForward', { unit: 'word' }],
  ['deleteWordBackward', { unit: 'word', reverse: true }],
  ['deleteSoftLineForward', { unit: 'line' }],
  ['deleteHardLineForward', { unit: 'line' }],
  ['deleteSoftLineBackward', { unit: 'line', reverse: true }],
  ['deleteHardLineBackward', { unit: 'line', reverse: true }],
])

const TRANSFERS = ['insertFromDrop', 'insertFromPaste', 'insertFromYank', 'insertReplacementText']

function interpretInput(event: InputEvent, typing: Typing): void {
  const { textInputManager, emit, options } = typing
  const { editor } = textInputManager
  const { inputType, data, dataTransfer } = event
  event.preventDefault()
  textInputManager.syncSelectionFromDOM()
  // A letter in the waiting input is what starts an edit.
  if (!textInputManager.isActive() && inputType !== 'insertText') return
  const deletion = DELETIONS.get(inputType)
  if (deletion) editor.deleteText(deletion)
  else if (inputType === 'insertLineBreak' || inputType === 'insertParagraph') {
    if (!doesEnterBreakLine(options)) {
      emit({ kind: 'finish' })
      return
    }
    editor.insertText('\n')
  } else if (dataTransfer && TRANSFERS.includes(inputType)) {
    const ending = isInFrontOfWord(editor.editorState()) ? '\n' : ''
    const html = dataTransfer.getData('text/html')
    // Some programs copy HTML alone.
    const text = pastedText(dataTransfer.getData('text/plain'), html, ending) || plainTextOfHTML(html)
    if (text === '') return
    editor.insertText(text)
  } else editor.insertText(data ?? '')
  showAndReportText(typing)
}

function isInFrontOfWord({ textSpans, range }: RichTextEditorState): boolean {
  const end = range && orderedTextRange(textSpans, range)[1]
  const behind = end && textSpansInRange(textSpans, { anchor: end, focus: endOfSpans(textSpans) })
  return /^\S/.test(plainTextOf(behind ?? ''))
}

const CARET_KEYS = /^(Arrow|Home$|End$)/

/** The caret is moved by the browser; the editor follows. */
function followTextSelection(
  { observeEvents, schedule }: InterpreterContext,
  { textInputManager, emit }: Typing,
  isComposing: () => boolean,
): (() => void)[] {
  const { container, editor, isActive } = textInputManager
  const page = container.ownerDocument
  const isFollowing = () => isActive() && !isComposing()
  let pressedPointerId: number | null = null

  function followSelection(): void {
    if (!isFollowing()) return
    textInputManager.syncSelectionFromDOM()
    const { range } = editor.editorState()
    if (range) emit({ kind: 'selectionChange', selection: range })
  }

  function press({ pointerId }: PointerEvent): void {
    if (!isActive()) return
    pressedPointerId = pointerId
    emit({ kind: 'textSelectionChangePointerDown' })
  }

  function release({ type, pointerId }: PointerEvent): void {
    if (pointerId !== pressedPointerId) return
    pressedPointerId = null
    if (type === 'pointercancel') {
      emit({ kind: 'textSelectionChangePointerUp', canceled: true })
      return
    }
    const selection = isActive() ? textInputManager.rangeOfDOMSelection() : null
    if (isActive()) editor.setSelection(selection)
    emit({ kind: 'textSelectionChangePointerUp', selection })
  }

  return [
    // A turn later the selection has settled.
    observeEvents(page, ['selectionchange'], () => isFollowing() && schedule(followSelection)),
    // Timers may wait behind the keys of a quick typist.
    observeEvents(container, ['keyup'], ({ key }) => CARET_KEYS.test(key) && followSelection()),
    observeEvents(container, ['pointerdown'], press, { capture: true }),
    observeEvents(page, ['pointerup', 'pointercancel'], release, { capture: true }),
  ]
}
