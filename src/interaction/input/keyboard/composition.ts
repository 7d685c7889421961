import {
  isCollapsedTextRange,
  orderedTextRange,
  type TextRange,
  textSpansInRange,
} from '../../../toolkit/text/textRange'
import { plainTextOf, type TextSpan } from '../../../toolkit/text/textSpan'
import { isDOMSelectionInSpanText } from '../../text/textInputElement'
import type { Composition, TextInputManager } from '../../text/textInputManager'
import { caretAt } from '../../text/textOperations'

/**
 * One run of an input method. While it lasts the browser edits the element by itself and the editor stays as it was;
 * at its end the result is typed into the editor.
 */
export interface RunningComposition {
  /** To be told of each "beforeinput". */
  compose(text: string | null): void
  /** To be told before another format is chosen, which holds for what is composed from then on. */
  settleFormat(): void
  /** Null until something has been composed. */
  preview(): Composition | null
  /**
   * Types the text, by default what has been composed so far. Answers whether the editor has changed: a composition
   * without any "beforeinput" leaves it alone.
   */
  end(text?: string): boolean
}

/** With `keepsSelection` the editor's range wins over a caret that the web view has placed. */
export function startComposition(textInputManager: TextInputManager, keepsSelection: boolean): RunningComposition {
  const { editor } = textInputManager
  let startRange = editor.editorState().range
  /** Null before the first "beforeinput". */
  let composedText: string | null = null
  /** What had been composed when another format was chosen. */
  let settled: readonly TextSpan[] = []

  /** The web view selects what it is about to replace, such as a word or a letter that gets an accent. */
  function adoptSelection(canBeCaret: boolean): void {
    const selected = selectedRangeOf(textInputManager)
    if (!selected || (isCollapsedTextRange(selected) && !canBeCaret)) return
    editor.setSelection(selected)
    startRange = selected
  }

  function spansOf(text: string): readonly TextSpan[] {
    const settledText = plainTextOf(settled)
    // A word that has been corrected since has one look.
    if (!text.startsWith(settledText)) return [{ ...settled[0], text }]
    return [...settled, { ...editor.editorState().typingAttributes, text: text.slice(settledText.length) }]
  }

  adoptSelection(!keepsSelection)

  return {
    compose(text) {
      if (composedText === null) adoptSelection(false)
      composedText = text ?? ''
    },
    settleFormat() {
      if (!composedText) return
      settled = spansOf(composedText)
      // What will be replaced gets no format.
      if (startRange) editor.setSelection(caretAt(orderedTextRange(editor.editorState().textSpans, startRange)[0]))
    },
    preview: () => (composedText ? { textSpans: spansOf(composedText), startRange } : null),
    end(text = composedText ?? '') {
      if (composedText === null) return false
      const { typingAttributes } = editor.editorState()
      editor.insertTextSpans(spansOf(text), startRange)
      // The caret has moved on, and has lost the format that was chosen there.
      if (settled.length > 0) editor.addAttributes(() => typingAttributes ?? {})
      return true
    },
  }
}

/** The selection of the page; null where the element differs from the editor, by text that is composed already. */
function selectedRangeOf({ container, editor, rangeOfDOMSelection }: TextInputManager): TextRange | null {
  const range = isDOMSelectionInSpanText(container) ? rangeOfDOMSelection() : null
  if (!range) return null
  const selectedText = plainTextOf(textSpansInRange(editor.editorState().textSpans, range) ?? [])
  return container.ownerDocument.getSelection()?.getRangeAt(0).toString() === selectedText ? range : null
}
