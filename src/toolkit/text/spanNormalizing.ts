import { isStructurallyEqual } from '../../basics/equality'
import { TEXT_ATTRIBUTE_KEYS, type TextAttributes, type TextSpan, textAttributesOf } from './textSpan'

/** Spans over the attributes that apply where a span has none of its own. */
export interface AttributedText {
  readonly textSpans: readonly TextSpan[]
  readonly defaultAttributes: TextAttributes
}

/** How normalizing changes the list; an editor passes its own steps, so that its selection follows. */
export interface SpanEditing {
  /** Appends the text of the span at the index to the span before it, which keeps its attributes. */
  readonly mergeTextSpan?: (index: number) => readonly TextSpan[]
  readonly removeTextSpan?: (index: number) => readonly TextSpan[]
}

/** Joins neighbors that look the same, drops empty spans, and moves shared attributes to the defaults. */
export function normalizeTextSpans(
  spans: readonly TextSpan[],
  defaultAttributes: TextAttributes,
  editing: SpanEditing = {},
): AttributedText {
  return hoistDefaultTextAttributes(joinedSpans(spans, defaultAttributes, editing), defaultAttributes)
}

function joinedSpans(
  spans: readonly TextSpan[],
  defaultAttributes: TextAttributes,
  { mergeTextSpan, removeTextSpan }: SpanEditing = {},
): readonly TextSpan[] {
  let current = spans
  let index = 1
  while (index < current.length) {
    const previous = current[index - 1]!
    const span = current[index]!
    if (haveSameAttributes(previous, span, defaultAttributes)) {
      current = mergeTextSpan?.(index) ?? withMergedSpan(current, index)
    } else if (previous.text === '') {
      current = removeTextSpan?.(index - 1) ?? withoutSpan(current, index - 1)
    } else if (span.text === '') {
      current = removeTextSpan?.(index) ?? withoutSpan(current, index)
    } else index++
  }
  return current
}

function withMergedSpan(spans: readonly TextSpan[], index: number): readonly TextSpan[] {
  const previous = spans[index - 1]!
  return [
    ...spans.slice(0, index - 1),
    { ...previous, text: previous.text + spans[index]!.text },
    ...spans.slice(index + 1),
  ]
}

function haveSameAttributes(a: TextAttributes, b: TextAttributes, defaults: TextAttributes): boolean {
  return TEXT_ATTRIBUTE_KEYS.every(key => isStructurallyEqual(a[key] ?? defaults[key], b[key] ?? defaults[key]))
}

/** Makes every attribute that all spans share a default, and takes from the spans what equals the defaults. */
export function hoistDefaultTextAttributes(
  spans: readonly TextSpan[],
  defaultAttributes: TextAttributes,
): AttributedText {
  const first = spans[0]
  if (first === undefined) return { textSpans: spans, defaultAttributes }
  const attributes = textAttributesOf(first)
  const shared = without(attributes, key => !spans.every(span => isStructurallyEqual(span[key], first[key])))
  const defaults = { ...defaultAttributes, ...shared }
  // An attribute that the first span leaves to the defaults stays as it is in all spans.
  const textSpans = spans.map(span =>
    without(span, key => first[key] !== undefined && isStructurallyEqual(span[key], defaults[key])),
  )
  return { textSpans, defaultAttributes: defaults }
}

/**
 * Gives every span the attributes, and on top what `attributesFor` makes of its previous ones; a key that is present
 * but undefined clears the attribute. The spans come back normalized over `attributes`, which the caller stores with
 * the element. Attributes that the spans share stay in them unless they equal those: nobody else keeps them.
 */
export function applySpanAttributes(
  spans: readonly TextSpan[],
  attributes: TextAttributes,
  attributesFor: (previous: TextAttributes) => TextAttributes,
): readonly TextSpan[] {
  const changed = spans.map(span => ({ ...span, ...attributes, ...attributesFor(textAttributesOf(span)) }))
  return joinedSpans(changed, attributes).map(span =>
    without(span, key => isStructurallyEqual(span[key], attributes[key])),
  )
}

/** The record without the attributes for which the test holds; the record itself when none is dropped. */
function without<T extends TextAttributes>(record: T, isDropped: (key: keyof TextAttributes) => boolean): T {
  const dropped = TEXT_ATTRIBUTE_KEYS.filter(key => key in record && isDropped(key))
  if (dropped.length === 0) return record
  const rest = { ...record }
  for (const key of dropped) delete rest[key]
  return rest
}

const withoutSpan = (spans: readonly TextSpan[], index: number) => spans.filter((_, at) => at !== index)
