import { hasChanges } from '../../../document/equality'
import { isCollapsedTextRange, type TextRange, textSpansInRange } from '../../../toolkit/text/textRange'
import { plainTextOf } from '../../../toolkit/text/textSpan'
import { isDOMSelectionInSpanText } from '../../text/textInputElement'
import type { Composition, TextInputManager } from '../../text/textInputManager'

/**
 * One run of an input method. While it lasts the browser edits the element by itself and the editor stays as it was;
 * at its end the result is typed into the editor.
 */
export type RunningComposition = {
  /** To be told of each "compositionupdate". */
  update(text: string): void
  /** To be told of each "beforeinput". */
  compose(text: string | null): void
  /** Null until something has been composed. */
  preview(): Composition | null
  /** Answers whether the editor has changed: a composition without any "beforeinput" leaves it alone. */
  end(text: string): boolean
}

/** With `keepsSelection` the editor's range wins over a caret that the web view has placed. */
export function startComposition(textInputManager: TextInputManager, keepsSelection: boolean): RunningComposition {
  const { editor, container } = textInputManager
  let startRange = editor.editorState().range
  let composedText: string | null = null
  let updatedText = ''
  let hasInput = false
  /** What the web view has selected: a word that is composed anew, if the composed text turns out to be that word. */
  let pendingRange: TextRange | null = null

  const selectedRange = () => (isDOMSelectionInSpanText(container) ? textInputManager.rangeOfDOMSelection() : null)

  function adopt(range: TextRange): void {
    editor.setSelection(range)
    startRange = range
    pendingRange = null
  }

  function tryPendingRange(): void {
    if (!pendingRange) return
    const selectedText = plainTextOf(textSpansInRange(editor.editorState().textSpans, pendingRange) ?? [])
    if (selectedText.normalize('NFC') === updatedText.normalize('NFC')) adopt(pendingRange)
  }

  const first = selectedRange()
  if (first && !isCollapsedTextRange(first) && hasChanges(first, startRange)) pendingRange = first
  else if (first && !(keepsSelection && isCollapsedTextRange(first))) adopt(first)

  return {
    update(text) {
      updatedText = text
      if (hasInput) tryPendingRange()
    },
    compose(text) {
      if (!hasInput) {
        const selected = selectedRange()
        if (selected && !isCollapsedTextRange(selected)) pendingRange = selected
        tryPendingRange()
      }
      hasInput = true
      composedText = text
    },
    preview: () => (composedText ? { text: composedText, startRange } : null),
    end(text) {
      if (!hasInput) return false
      editor.insertText(text, startRange)
      return true
    },
  }
}
