import type { TitleSpan } from '../repository/elements'

/** A piece of a title with every text style key; null where the piece follows the style of the whole title. */
export interface CompleteTitleSpan {
  readonly text: string
  readonly fontFamily: string | null
  readonly fontSize: string | null
  readonly fontWeight: string | null
  readonly fontStyle: string | null
  readonly textDecoration: string | null
  readonly textColor: string | null
  readonly textBackgroundColor: string | null
  readonly textAlign: string | null
  readonly textTransform: string | null
}

const noSpans: readonly CompleteTitleSpan[] = []

export function completeTitleSpans(spans: readonly TitleSpan[] | null | undefined): readonly CompleteTitleSpan[] {
  if (!spans || spans.length === 0) return noSpans
  return spans
    .filter(span => span.text !== '')
    .map(span => ({
      // A span may carry more than the style keys; it keeps that.
      ...span,
      fontFamily: span.fontFamily ?? null,
      fontSize: span.fontSize ?? null,
      fontWeight: span.fontWeight ?? null,
      fontStyle: span.fontStyle ?? null,
      textDecoration: span.textDecoration ?? null,
      textColor: span.textColor ?? null,
      textBackgroundColor: span.textBackgroundColor ?? null,
      textAlign: span.textAlign ?? null,
      textTransform: span.textTransform ?? null,
    }))
}
