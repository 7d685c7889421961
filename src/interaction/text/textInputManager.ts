import { hasChanges } from '../../basics/equality'
import type { Point } from '../../basics/geometry/point'
import type { Rect } from '../../basics/geometry/rect'
import { type Size, zeroSize } from '../../basics/geometry/size'
import { updateTextElementStyle } from '../../toolkit/svg/textView'
import { drawnSpansOf } from '../../toolkit/text/drawnText'
import type { TextLocation, TextRange } from '../../toolkit/text/textRange'
import {
  contentOrEmptySpan,
  normalizeSpanLineBreaks,
  plainTextOf,
  TEXT_ATTRIBUTE_KEYS,
  type TextAttributes,
  type TextSpan,
  textAttributesOf,
} from '../../toolkit/text/textSpan'
import { emptyViewportMetrics, type ViewportMetrics } from '../../toolkit/viewport/viewportMetrics'
import { makeRichTextEditor, type RichTextEditor } from './richTextEditor'
import {
  makeTextInputElement,
  parkTextInput,
  positionTextInputOverView,
  rectOfLetterAtCaret,
  renderEditorStateIntoElement,
  selectInElement,
  textLocationAtPoint,
  textRangeFromDOMSelection,
} from './textInputElement'
import type { TextInputView } from './textInputView'
import { caretAt, endOfSpans, startOfText } from './textOperations'

/** The events of the text input's container. */
export const TextInputEventType = {
  Activate: 'activateTextInput',
  Deactivate: 'deactivateTextInput',
  /** What is typed next is about to get another format. */
  BeforeFormat: 'customBeforeFormat',
  /** The text was changed by something else than the keyboard, and is to be drawn. */
  Input: 'customInput',
  Focus: 'customFocus',
  Blur: 'customBlur',
  Change: 'CustomChange',
} as const

/**
 * Titles are drawn as SVG, but only an editable element gets a caret, input methods and the soft keyboard. Each viewport
 * has one, which lies exactly over the edited title.
 */
export interface TextInputManager {
  readonly container: HTMLElement
  /** To be put into the page beside the container. */
  readonly style: HTMLStyleElement
  readonly editor: RichTextEditor
  updateForMetricsChange(metrics: ViewportMetrics): void
  /** Null parks the element. Edits begin and end only through this. */
  render(view: TextInputView | null): void
  isActive(): boolean
  hasInputTarget(): boolean
  includes(node: Node): boolean
  /** With a composition, as if its text had been typed. */
  currentText(composition?: Composition | null): CurrentText
  /** The selection of the page; null unless it lies in the element. */
  rangeOfDOMSelection(): TextRange | null
  /** The letter at the caret, in content coordinates; null where there is none. */
  areaAtCaret(): Rect | null
  /** Where a text lands that is dropped at a point of the window; null outside the element. */
  locationAtPoint(point: Point): TextLocation | null
  /** The editor hears of a moved caret a turn late; a quick next key must not go to the old place. */
  syncSelectionFromDOM(): void
  // Edits from outside the keyboard. Only an open title takes them; they show, and are reported, at once.
  insertText(text: string): void
  insertTextSpans(spans: readonly TextSpan[]): void
  deleteText(): void
  applyTextAttributes(attributesFor: (current: TextAttributes) => TextAttributes): void
  focus(): void
  /** Draws the element from the editor. */
  updateElement(): void
  setReadonly(isReadonly: boolean): void
}

/** What an input method has composed so far, and what that will replace. */
export interface Composition {
  readonly textSpans: readonly TextSpan[]
  readonly startRange: TextRange | null
}

export interface CurrentText {
  readonly text: string
  readonly textSpans: readonly TextSpan[]
  readonly defaultAttributes: TextAttributes
  readonly selection: TextRange | null
}

/** The listener hears after every change what the next typed text would look like; nothing, outside an edit. */
export function makeTextInputManager(
  document: Document,
  onTypingAttributes: (attributes: TextAttributes) => void,
): TextInputManager {
  const marker = `data-vk-text-input-${Math.floor(Math.random() * 10000)}`
  const container = makeTextInputElement(document, marker)
  const style = document.createElement('style')
  style.textContent = `textarea[${marker}] { scrollbar-width: none } textarea[${marker}]::-webkit-scrollbar { display: none }`
  const dispatch = (type: string) => container.dispatchEvent(new Event(type))
  const editor = makeRichTextEditor(({ typingAttributes }) => {
    // The format panel would take those of an input that only waits for the style of whatever is selected.
    onTypingAttributes((isActive() && typingAttributes) || {})
    dispatch(TextInputEventType.Change)
  })

  let view: TextInputView | null = null
  let styledView: TextInputView | null = null
  let metrics = emptyViewportMetrics()
  let isReadonly = false
  const isActive = () => view?.active === true
  const hasFocus = () => document.activeElement === container
  function rangeOfDOMSelection(): TextRange | null {
    const { textSpans, range } = editor.editorState()
    return textRangeFromDOMSelection(container, textSpans, range)
  }

  function place(): void {
    const lastSize: Size = styledView ?? zeroSize
    if (view) positionTextInputOverView(container, view, metrics)
    else parkTextInput(container, lastSize, metrics)
  }

  function updateElement(): void {
    const state = editor.editorState()
    renderEditorStateIntoElement(container, state, view?.derivedTextColors)
    // An input that only waits must not take the focus, which a selection inside it would.
    if (isActive() || hasFocus()) selectInElement(container, state.range)
  }

  /** Hosts find by the attribute what takes the keys, also a title that stays open while the map may only be read. */
  function updateEditability(): void {
    // In this order the element can always have the focus, and keeps it: the arrow keys work once the map can be edited.
    if (isReadonly) {
      container.tabIndex = -1
      if (isActive()) container.setAttribute('contenteditable', 'false')
      else container.removeAttribute('contenteditable')
    } else {
      container.setAttribute('contenteditable', 'true')
      container.removeAttribute('tabindex')
    }
  }

  /** Nothing of the history of the edit before reaches the new text. */
  function restart(textSpans: readonly TextSpan[], range: TextRange): void {
    editor.clearUndoRedoStacks()
    editor.updateEditorState({ textSpans, range, defaultAttributes: view && defaultAttributesOf(view) })
    updateElement()
  }

  function activate(edited: TextInputView): void {
    const showsPlaceholder = edited.titleUnedited === true && !isReadonly
    const spans = normalizeSpanLineBreaks(
      showsPlaceholder ? [{ text: edited.placeholder ?? '' }] : contentOrEmptySpan(edited),
    )
    const end = endOfSpans(spans)
    restart(spans, { anchor: showsPlaceholder ? startOfText : end, focus: end })
    dispatch(TextInputEventType.Activate)
  }

  function deactivate(): void {
    restart([{ text: '' }], caretAt(startOfText))
    dispatch(TextInputEventType.Deactivate)
  }

  /** Until its end, what an input method composes is only in the element: drawn anew, it would be lost. */
  const hasComposedText = () => container.textContent !== plainTextOf(drawnSpansOf(editor.editorState().textSpans))

  /** The title may get another look while the input lies over it. What the edit itself has changed stays. */
  function followStyle(edited: TextInputView, previous: TextInputView): void {
    const [before, after] = [defaultAttributesOf(previous), defaultAttributesOf(edited)]
    const own = editor.editorState().defaultAttributes ?? {}
    const changed = TEXT_ATTRIBUTE_KEYS.filter(
      key => hasChanges(before[key], after[key]) && !hasChanges(before[key], own[key]),
    )
    if (changed.length > 0) {
      editor.setDefaultAttributes(
        textAttributesOf({ ...own, ...Object.fromEntries(changed.map(key => [key, after[key]])) }),
      )
    }
    const looksDifferent = changed.length > 0 || hasChanges(edited.derivedTextColors, previous.derivedTextColors)
    if (looksDifferent && !hasComposedText()) updateElement()
  }

  function editFromOutside(edit: () => void): void {
    if (isReadonly || !isActive()) return
    edit()
    dispatch(TextInputEventType.Input)
  }

  return {
    container,
    style,
    editor,
    isActive,
    updateElement,
    rangeOfDOMSelection,
    locationAtPoint: point => textLocationAtPoint(container, editor.editorState().textSpans, point),
    areaAtCaret() {
      const letter = rectOfLetterAtCaret(container)
      if (!letter || !view) return null
      const { left, top } = container.getBoundingClientRect()
      const { zoomScale } = metrics
      return {
        x: view.x + (letter.x - left) / zoomScale,
        y: view.y + (letter.y - top) / zoomScale,
        width: letter.width / zoomScale,
        height: letter.height / zoomScale,
      }
    },
    hasInputTarget: () => view !== null,
    includes: node => node === container || node.parentNode === container,
    updateForMetricsChange(newMetrics) {
      metrics = newMetrics
      place()
    },
    render(next) {
      const previous = view
      view = next
      if (isReadonly) updateEditability()
      if (next) {
        container.toggleAttribute('readonly', next.readonly === true)
        updateTextElementStyle(container, next, styledView)
        styledView = next
      }
      place()
      container.style.opacity = isActive() ? '1' : '0'
      container.style.pointerEvents = isActive() ? 'auto' : 'none'
      const isReopened = previous?.readonly === true && next?.readonly !== true
      const isSameView = next?.id === previous?.id && next?.active === previous?.active && !isReopened
      // Also while it waits: what its first key carries along becomes the title's own style.
      if (next && previous && isSameView) followStyle(next, previous)
      else if (next?.active) activate(next)
      else if (!isSameView) deactivate()
    },
    currentText(composition) {
      let state = editor.editorState()
      if (composition) {
        const scratch = makeRichTextEditor()
        scratch.updateEditorState(state)
        scratch.insertTextSpans(composition.textSpans, composition.startRange)
        state = scratch.editorState()
      }
      const { textSpans, range: selection } = state
      return { text: plainTextOf(textSpans), textSpans, defaultAttributes: state.defaultAttributes ?? {}, selection }
    },
    syncSelectionFromDOM() {
      const range = rangeOfDOMSelection()
      if (range || !document.getSelection()) editor.setSelection(range)
    },
    insertText: text => editFromOutside(() => editor.insertText(text)),
    insertTextSpans: spans => editFromOutside(() => editor.insertTextSpans(spans)),
    deleteText: () => editFromOutside(() => editor.deleteText()),
    applyTextAttributes: attributesFor =>
      editFromOutside(() => {
        dispatch(TextInputEventType.BeforeFormat)
        editor.addAttributes(attributesFor)
      }),
    focus() {
      if (hasFocus()) return
      container.focus({ preventScroll: !isActive() })
      if (isActive()) updateElement()
    },
    setReadonly(flag) {
      isReadonly = flag
      updateEditability()
    },
  }
}

function defaultAttributesOf(view: TextInputView): TextAttributes {
  const { textColor, textBackgroundColor } = view
  return textAttributesOf({
    ...view,
    textColor: textColor ?? undefined,
    textBackgroundColor: textBackgroundColor ?? undefined,
  })
}
