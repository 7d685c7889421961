import { isCollapsedTextRange, type TextRange, textSpansInRange } from '../../../toolkit/text/textRange'
import { plainTextOf } from '../../../toolkit/text/textSpan'
import { isDOMSelectionInSpanText } from '../../text/textInputElement'
import type { Composition, TextInputManager } from '../../text/textInputManager'

/**
 * One run of an input method. While it lasts the browser edits the element by itself and the editor stays as it was;
 * at its end the result is typed into the editor.
 */
export interface RunningComposition {
  /** To be told of each "beforeinput". */
  compose(text: string | null): void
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
  let composedText: string | null = null
  let hasInput = false

  /** The web view selects what it is about to replace, such as a word or a letter that gets an accent. */
  function adoptSelection(canBeCaret: boolean): void {
    const selected = selectedRangeOf(textInputManager)
    if (!selected || (isCollapsedTextRange(selected) && !canBeCaret)) return
    editor.setSelection(selected)
    startRange = selected
  }

  adoptSelection(!keepsSelection)

  return {
    compose(text) {
      if (!hasInput) adoptSelection(false)
      hasInput = true
      composedText = text
    },
    preview: () => (composedText ? { text: composedText, startRange } : null),
    end(text = composedText ?? '') {
      if (!hasInput) return false
      editor.insertText(text, startRange)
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
