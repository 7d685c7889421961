/*
 * Describes edits of a text made of attributed spans as operations that can be applied, undone and
 * followed. textAfterOperation builds a new text and leaves the given one as it was, and
 * inverseOfOperation yields the operation that takes a change back. Selections are moved
 * separately: transformRangeThroughOperation needs the spans from before the change, so whoever
 * keeps a selection must move it with the old spans at hand.
 */
import {
  isBackwardTextRange,
  isCollapsedTextRange,
  type TextLocation,
  type TextRange,
} from '../../toolkit/text/textRange'
import type { TextAttributes, TextSpan } from '../../toolkit/text/textSpan'

/** All that a span has beside its text. */
export type SpanAttributes = Omit<TextSpan, 'text'>

export interface EditedText {
  /** Never empty. */
  readonly textSpans: readonly TextSpan[]
  readonly defaultAttributes: TextAttributes | null
}

/** One small change of an edited text. Each carries what it takes to undo it. */
export type TextOperation =
  | (TextLocation & { readonly type: 'insert_text' | 'remove_text'; readonly text: string })
  | { readonly type: 'insert_text_span' | 'remove_text_span'; readonly index: number; readonly textSpan: TextSpan }
  | (TextLocation & {
      /**
       * A split cuts the span at the index in two; a merge appends it to the one before, whose length is the offset.
       * The first part keeps its attributes.
       */
      readonly type: 'split_text_span' | 'merge_text_span'
      /** Of the second part. */
      readonly attributes: SpanAttributes
    })
  | {
      readonly type: 'set_text_span'
      readonly index: number
      /**
       * Those before the change. Applying doesn't read them, but the inverse swaps them in.
       */
      readonly attributes: SpanAttributes
      readonly newAttributes: SpanAttributes
    }
  | { readonly type: 'set_state'; readonly state: EditedText; readonly newState: EditedText }

/** Fails for an operation on a span that doesn't exist. */
export function textAfterOperation(text: EditedText, operation: TextOperation): EditedText {
  if (operation.type === 'set_state') return operation.newState
  const { textSpans } = text
  const { index } = operation
  const replace = (start: number, count: number, ...spans: TextSpan[]): EditedText => ({
    ...text,
    textSpans: [...textSpans.slice(0, start), ...spans, ...textSpans.slice(start + count)],
  })
  // Handled before the span is required: an index equal to the number of spans appends, and no
  // span exists there yet.
  if (operation.type === 'insert_text_span') return replace(index, 0, operation.textSpan)
  const span = requireSpan(textSpans, index)
  switch (operation.type) {
    case 'insert_text': {
      const { offset } = operation
      return replace(index, 1, { ...span, text: span.text.slice(0, offset) + operation.text + span.text.slice(offset) })
    }
    case 'remove_text': {
      const rest = span.text.slice(operation.offset + operation.text.length)
      return replace(index, 1, { ...span, text: span.text.slice(0, operation.offset) + rest })
    }
    case 'remove_text_span':
      return replace(index, 1)
    case 'split_text_span': {
      // The second part takes its attributes from the operation, not from the cut span. So undoing
      // a merge gives the appended span its own look back.
      const second = { ...operation.attributes, text: span.text.slice(operation.offset) }
      return replace(index, 1, { ...span, text: span.text.slice(0, operation.offset) }, second)
    }
    case 'merge_text_span': {
      // Merging the first span fails here, as none lies before it. The offset isn't read, yet the
      // inverse needs it: "ab" and "cd" merged at index 1 with offset 2 are split again at index 0
      // after two letters.
      const previous = requireSpan(textSpans, index - 1)
      return replace(index - 1, 2, { ...previous, text: previous.text + span.text })
    }
    case 'set_text_span':
      return replace(index, 1, { ...operation.newAttributes, text: span.text })
  }
}

export function requireSpan(spans: readonly TextSpan[], index: number): TextSpan {
  const span = spans[index]
  if (!span) throw new Error(`The text has no span ${index}`)
  return span
}

export function spanAttributesOf({ text: _, ...attributes }: TextSpan): SpanAttributes {
  return attributes
}

/**
 * To undo a series, apply the inverses from last to first, because an index refers to the spans as
 * its own operation found or left them.
 */
export function inverseOfOperation(operation: TextOperation): TextOperation {
  switch (operation.type) {
    case 'insert_text':
      return { ...operation, type: 'remove_text' }
    case 'remove_text':
      return { ...operation, type: 'insert_text' }
    case 'insert_text_span':
      return { ...operation, type: 'remove_text_span' }
    case 'remove_text_span':
      return { ...operation, type: 'insert_text_span' }
    case 'split_text_span':
      return { ...operation, type: 'merge_text_span', index: operation.index + 1 }
    case 'merge_text_span':
      return { ...operation, type: 'split_text_span', index: operation.index - 1 }
    case 'set_text_span':
      return { ...operation, attributes: operation.newAttributes, newAttributes: operation.attributes }
    case 'set_state':
      return { ...operation, state: operation.newState, newState: operation.state }
  }
}

/** Whether a location goes along with what is inserted or split off right at it, or stays in front of it. */
export type Affinity = 'forward' | 'backward'

/** Text that is inserted at either edge of a selection stays outside it. `spans` are those before the operation. */
export function transformRangeThroughOperation(
  spans: readonly TextSpan[],
  range: TextRange,
  operation: TextOperation,
): TextRange {
  // If the location's span is removed, it falls back to the end of the span before, or to the
  // start of the text if there is none.
  const move = (location: TextLocation, affinity: Affinity): TextLocation =>
    transformLocationThroughOperation(location, operation, affinity) ?? endOfSpans(spans.slice(0, location.index))
  // In a forward range the anchor is the left edge and moves past an insertion there, while the
  // focus stays in front of one at the right edge. A backward range swaps the two. A caret's focus
  // goes forward, behind what is typed at it.
  const isBackward = isBackwardTextRange(range)
  return {
    anchor: move(range.anchor, isBackward ? 'backward' : 'forward'),
    focus: move(range.focus, isBackward || isCollapsedTextRange(range) ? 'forward' : 'backward'),
  }
}

/** Null when the operation removes the location's span. */
export function transformLocationThroughOperation(
  location: TextLocation,
  operation: TextOperation,
  affinity: Affinity = 'forward',
): TextLocation | null {
  // Changes in later spans can't move a location, and a replaced state leaves it untouched.
  if (operation.type === 'set_state' || operation.index > location.index) return location
  const { index, offset } = location
  const isOwnSpan = operation.index === index
  const isPassedAt = (place: number) => place < offset || (place === offset && affinity === 'forward')
  switch (operation.type) {
    case 'insert_text':
      return isOwnSpan && isPassedAt(operation.offset) ? { index, offset: offset + operation.text.length } : location
    case 'remove_text':
      if (!isOwnSpan || operation.offset > offset) return location
      // With three letters removed at offset 1, offset 5 becomes 2, and offset 3, inside the
      // removed part, is held at 1.
      return { index, offset: Math.max(operation.offset, offset - operation.text.length) }
    case 'insert_text_span':
      // A span inserted at the location's own index pushes it on, whatever the affinity.
      return { index: index + 1, offset }
    case 'remove_text_span':
      return isOwnSpan ? null : { index: index - 1, offset }
    case 'split_text_span':
      if (!isOwnSpan) return { index: index + 1, offset }
      // Splitting at 2 takes offset 5 to offset 3 of the next span. Offset 2 becomes 0 there, or
      // stays at the end of the first part if the affinity is backward.
      return isPassedAt(operation.offset) ? { index: index + 1, offset: offset - operation.offset } : location
    case 'merge_text_span':
      return { index: index - 1, offset: isOwnSpan ? offset + operation.offset : offset }
    case 'set_text_span':
      return location
  }
}

export const startOfText: TextLocation = { index: 0, offset: 0 }

export function endOfSpans(spans: readonly TextSpan[]): TextLocation {
  const last = spans.at(-1)
  return last ? { index: spans.length - 1, offset: last.text.length } : startOfText
}

export function caretAt(location: TextLocation): TextRange {
  return { anchor: location, focus: location }
}
