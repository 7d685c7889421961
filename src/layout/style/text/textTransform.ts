import { TextTransform } from '../../../toolkit/text/textEnums'
import { plainTextOf } from '../../../toolkit/text/textSpan'

export function applyTextTransform(text: string, transform: TextTransform): string {
  switch (transform) {
    case TextTransform.Uppercase:
      return text.toUpperCase()
    case TextTransform.Lowercase:
      return text.toLowerCase()
    case TextTransform.Capitalize:
      return capitalizeWords(text)
    case TextTransform.Manual:
      return text
  }
}

// A word runs up to the next white space, so "semi-detached" counts as one.
const WORDS = /[a-z0-9_àâäçéèêëîïôûùüÿñæœ]\S*/gi

/** Every word with a capital first letter and the rest in small letters. */
export function capitalizeWords(text: string): string {
  return text.replace(WORDS, word => word.charAt(0).toUpperCase() + word.slice(1).toLowerCase())
}

/**
 * Transforms a title as one text, because words run across spans, and gives each span its part of the result.
 */
export function transformTextSpans<Span extends { readonly text: string }>(
  spans: readonly Span[],
  transform: TextTransform,
): readonly Span[] {
  if (transform === TextTransform.Manual) return spans
  const text = plainTextOf(spans)
  const transformed = applyTextTransform(text, transform)
  // Letters can multiply ("ß" becomes "SS"), so a span ends where its transformed prefix does.
  let end = 0
  let start = 0
  return spans.map(span => {
    end += span.text.length
    const transformedEnd =
      end === text.length ? transformed.length : applyTextTransform(text.slice(0, end), transform).length
    const part = transformed.slice(start, transformedEnd)
    start = transformedEnd
    return part === span.text ? span : { ...span, text: part }
  })
}
