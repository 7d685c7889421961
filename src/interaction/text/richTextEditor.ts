import { hasChanges } from '../../basics/equality'
import { applySpanAttributes, normalizeTextSpans } from '../../toolkit/text/spanNormalizing'
import {
  isBackwardTextRange,
  isCollapsedTextRange,
  orderedTextRange,
  type TextLocation,
  type TextRange,
  textSpansInRange,
} from '../../toolkit/text/textRange'
import {
  normalizeLineBreaks,
  normalizeSpanLineBreaks,
  type TextAttributes,
  type TextSpan,
  textAttributesOf,
} from '../../toolkit/text/textSpan'
import { type DeletionUnit, pointAfterDeletionUnit, positionOfLocation } from './deletionUnits'
import { makeTextHistory } from './textHistory'
import {
  caretAt,
  type EditedText,
  endOfSpans,
  inverseOfOperation,
  requireSpan,
  spanAttributesOf,
  type TextOperation,
  textAfterOperation,
  transformRangeThroughOperation,
} from './textOperations'

export type RichTextEditorState = EditedText & {
  readonly range: TextRange | null
  /** What the next typed text gets; null without a range. */
  readonly typingAttributes: TextAttributes | null
}

/**
 * A title while it is edited: its runs, the selection, and a history of its own. Every edit leaves the runs normalized,
 * and all that happens in one turn is one step of undo.
 */
export interface RichTextEditor {
  editorState(): RichTextEditorState
  /** Replaces the whole state, past the history, and tells the listener at once. */
  updateEditorState(state: Partial<Omit<RichTextEditorState, 'typingAttributes'>>): void
  /** The same for what applies where the text has no attributes of its own; all else stays. */
  setDefaultAttributes(attributes: TextAttributes): void
  clearUndoRedoStacks(): void
  /** Another place drops the typing attributes that were chosen at the caret. */
  setSelection(range: TextRange | null): void
  /** Replaces the range, by default the selection; without one, the text is appended. */
  insertText(text: string, range?: TextRange | null): void
  insertTextSpans(spans: readonly TextSpan[], range?: TextRange | null): void
  /** Deletes the range, by default the selection. At a caret that is one unit behind it, or with `reverse` before it. */
  deleteText(options?: DeletionOptions): void
  /** Takes the runs of a range to another place of the text; a place inside the range changes nothing. */
  moveText(from: TextRange, to: TextLocation): void
  /** Lays what `attributesFor` answers over the selected runs; at a caret, over the typing attributes. */
  addAttributes(attributesFor: (current: TextAttributes) => TextAttributes): void
  /** False when there is nothing to take back. */
  undo(): boolean
  redo(): boolean
}

export interface DeletionOptions {
  readonly at?: TextRange
  readonly unit?: DeletionUnit
  readonly reverse?: boolean
}

/** The listener hears of all operations of a turn once, in a microtask. */
export function makeRichTextEditor(onChange?: (state: RichTextEditorState) => void): RichTextEditor {
  let text: EditedText = { textSpans: [{ text: '' }], defaultAttributes: null }
  let range: TextRange | null = null
  /** Chosen at a caret, for the next typed text. */
  let chosenAttributes: TextAttributes | null = null
  let hasUntoldChanges = false
  const history = makeTextHistory()

  const editorState = (): RichTextEditorState => ({ ...text, range, typingAttributes: typingAttributes() })
  const spanAt = (index: number) => requireSpan(text.textSpans, index)

  function typingAttributes(): TextAttributes | null {
    if (!range) return null
    const [start] = orderedTextRange(text.textSpans, range)
    return textAttributesOf({ ...text.defaultAttributes, ...spanAt(start.index), ...chosenAttributes })
  }

  function noteChange(): void {
    if (hasUntoldChanges) return
    hasUntoldChanges = true
    queueMicrotask(() => {
      hasUntoldChanges = false
      onChange?.(editorState())
    })
  }

  function select(newRange: TextRange | null): void {
    if (!hasChanges(range, newRange)) return
    range = newRange
    chosenAttributes = null
    noteChange()
  }

  /** Between the end of one run and the start of the next there is no text to select. */
  function withoutEmptySelection(selected: TextRange): TextRange {
    const [start, end] = orderedTextRange(text.textSpans, selected)
    return isCollapsedTextRange({ anchor: start, focus: end }) ? caretAt(start) : selected
  }

  const placesOf = (selected: TextRange | null) =>
    selected && [selected.anchor, selected.focus].map(end => positionOfLocation(text.textSpans, end))

  function apply(operation: TextOperation): readonly TextSpan[] {
    history.record(operation, range, hasUntoldChanges)
    replay(operation)
    return text.textSpans
  }

  function replay(operation: TextOperation): void {
    const before = text.textSpans
    text = textAfterOperation(text, operation)
    range &&= withoutEmptySelection(transformRangeThroughOperation(before, range, operation))
    noteChange()
  }

  /** Makes room at a range, by default the selection, and answers where the new text goes. */
  function clearForInsertion(at: TextRange | null | undefined): TextLocation {
    const replaced = at ?? range ?? caretAt(endOfSpans(text.textSpans))
    const [start, end] = orderedTextRange(text.textSpans, replaced)
    if (isCollapsedTextRange(replaced)) return start
    removeBetween(start, end)
    select(caretAt(start))
    return start
  }

  function removeBetween(start: TextLocation, end: TextLocation): void {
    if (start.index === end.index) {
      removeText(start.index, start.offset, end.offset)
      return
    }
    removeText(start.index, start.offset)
    // The first run stays, if only for its looks: when all text goes, the next looks as the text began.
    const isEndWhole = end.offset === spanAt(end.index).text.length
    if (!isEndWhole) removeText(end.index, 0, end.offset)
    for (let index = isEndWhole ? end.index : end.index - 1; index > start.index; index--) removeTextSpan(index)
  }

  function removeText(index: number, from: number, to?: number): void {
    const removed = spanAt(index).text.slice(from, to)
    if (removed !== '') apply({ type: 'remove_text', index, offset: from, text: removed })
  }

  const removeTextSpan = (index: number) => apply({ type: 'remove_text_span', index, textSpan: spanAt(index) })

  function mergeTextSpan(index: number): readonly TextSpan[] {
    const offset = spanAt(index - 1).text.length
    return apply({ type: 'merge_text_span', index, offset, attributes: spanAttributesOf(spanAt(index)) })
  }

  /** Answers the index of the first span behind the location, which from then on lies between two spans. */
  function splitAt({ index, offset }: TextLocation): number {
    const span = spanAt(index)
    if (offset === span.text.length) return index + 1
    if (offset === 0) return index
    apply({ type: 'split_text_span', index, offset, attributes: spanAttributesOf(span) })
    return index + 1
  }

  function insertSpansAt(location: TextLocation, spans: readonly TextSpan[]): void {
    let index = splitAt(location)
    for (const textSpan of normalizeSpanLineBreaks(spans)) {
      apply({ type: 'insert_text_span', index, textSpan })
      placeCaretBehind(index++)
    }
  }

  const placeCaretBehind = (index: number) => select(caretAt({ index, offset: spanAt(index).text.length }))

  function normalize(): void {
    const hoisted = normalizeTextSpans(text.textSpans, text.defaultAttributes ?? {}, { mergeTextSpan, removeTextSpan })
    const { defaultAttributes } = hoisted
    // A run that repeated a default would keep it when the style of the whole title changes.
    const textSpans = applySpanAttributes(hoisted.textSpans, defaultAttributes, own => own)
    if (hasChanges(textSpans, text.textSpans) || hasChanges(defaultAttributes, text.defaultAttributes ?? {})) {
      apply({ type: 'set_state', state: text, newState: { textSpans, defaultAttributes } })
    }
  }

  return {
    editorState,
    setSelection(newRange) {
      const isSamePlace = !hasChanges(placesOf(range), placesOf(newRange))
      const chosen = chosenAttributes
      select(newRange && withoutEmptySelection(newRange))
      if (isSamePlace) chosenAttributes = chosen
    },
    clearUndoRedoStacks: history.clear,
    updateEditorState(state) {
      text = {
        textSpans: normalizeSpanLineBreaks(state.textSpans?.length ? state.textSpans : [{ text: '' }]),
        defaultAttributes: state.defaultAttributes ?? null,
      }
      range = state.range ?? null
      chosenAttributes = null
      onChange?.(editorState())
    },
    setDefaultAttributes(defaultAttributes) {
      text = { ...text, defaultAttributes }
      onChange?.(editorState())
    },
    insertText(inserted, at) {
      const location = clearForInsertion(at)
      const attributes = typingAttributes()
      if (attributes) insertSpansAt(location, [{ ...attributes, text: inserted }])
      else apply({ type: 'insert_text', ...location, text: normalizeLineBreaks(inserted) })
      normalize()
    },
    insertTextSpans(spans, at) {
      insertSpansAt(clearForInsertion(at), spans)
      normalize()
    },
    deleteText({ at = range, unit = 'character', reverse = false } = {}) {
      if (!at) return
      const { textSpans } = text
      const focus = isCollapsedTextRange(at) ? pointAfterDeletionUnit(textSpans, at.anchor, unit, reverse) : at.focus
      removeBetween(...orderedTextRange(textSpans, { ...at, focus }))
      normalize()
    },
    moveText(from, to) {
      const moved = textSpansInRange(text.textSpans, from) ?? []
      const [start, end] = orderedTextRange(text.textSpans, from)
      // What lies further back changes first, so that the other places stay where they are.
      if (isBackwardTextRange({ anchor: start, focus: to })) {
        removeBetween(start, end)
        insertSpansAt(to, moved)
      } else if (isBackwardTextRange({ anchor: to, focus: end })) {
        insertSpansAt(to, moved)
        removeBetween(start, end)
      } else return
      normalize()
    },
    addAttributes(attributesFor) {
      if (!range) return
      if (isCollapsedTextRange(range)) {
        chosenAttributes = { ...chosenAttributes, ...attributesFor(typingAttributes() ?? {}) }
        onChange?.(editorState())
        return
      }
      const [start, end] = orderedTextRange(text.textSpans, range)
      // The end goes first, so that the start stays where it is. It is counted from behind for the same reason.
      const firstBehind = splitAt(end)
      const countBehind = text.textSpans.length - firstBehind
      for (let index = splitAt(start); index < text.textSpans.length - countBehind; index++) {
        const attributes = spanAttributesOf(spanAt(index))
        const changed = { ...attributes, ...attributesFor(textAttributesOf(attributes)) }
        const { requiresCanvasMeasurement } = attributes
        const newAttributes = {
          ...textAttributesOf(changed),
          ...(requiresCanvasMeasurement && { requiresCanvasMeasurement }),
        }
        apply({ type: 'set_text_span', index, attributes, newAttributes })
      }
      normalize()
    },
    // Neither normalizes: the runs must be exactly those that the neighboring steps were recorded on.
    undo() {
      const entry = history.undo()
      if (!entry) return false
      for (const operation of [...entry.operations].reverse()) replay(inverseOfOperation(operation))
      if (entry.selectionBefore) select(entry.selectionBefore)
      return true
    },
    redo() {
      const entry = history.redo()
      if (!entry) return false
      if (entry.selectionBefore) select(entry.selectionBefore)
      for (const operation of entry.operations) {
        replay(operation)
        if (operation.type === 'insert_text_span') placeCaretBehind(operation.index)
      }
      return true
    },
  }
}
