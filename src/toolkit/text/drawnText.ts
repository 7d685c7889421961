import type { TextSpan } from './textSpan'

// Very long texts and words hold up the page: this says what to write into it in their place.

/** Far more than anybody reads in a map. A browser takes minutes for the lines of much longer texts. */
const MOST_DRAWN_CHARACTERS = 10_000

/** What is measured and drawn of a text: all, unless it is so long that it would hold up the page. */
export function drawnTextOf(text: string, room = MOST_DRAWN_CHARACTERS): string {
  // Half a character can't be written into a file.
  return text.length > room ? `${text.slice(0, room).replace(/[\ud800-\udbff]$/, '')}…` : text
}

/** The same for spans. */
export function drawnSpansOf(spans: readonly TextSpan[]): readonly TextSpan[] {
  let room = MOST_DRAWN_CHARACTERS
  for (const [index, span] of spans.entries()) {
    if (span.text.length > room) return [...spans.slice(0, index), { ...span, text: drawnTextOf(span.text, room) }]
    room -= span.text.length
  }
  return spans
}

/**
 * Up to a letter or digit. Some browsers draw each node by itself, so no sign of several letters is torn if that can be
 * helped: neither by a letter that goes with the one before it, as in "لا", "ทำ" and Korean typed in parts, nor behind a
 * mark that joins two, as in "क्ष".
 */
const pieceOfWord =
  /\S{99,119}?[\p{Alphabetic}\p{N}](?=[\p{L}\p{N}])(?![\u0622-\u0627\u0e33\u0eb3\u1160-\u11ff])|\S{120}(?=\p{L})|\t{120}/gu

/**
 * What to write into text nodes of their own, side by side: long texts with endless words in pieces, which look like one.
 * Where letters are joined, or moved closer to each other, browsers shape the rest of a word in its node anew for each
 * line, which takes them seconds. So they do with endless rows of tabs.
 */
export function textPiecesOf(text: string): readonly string[] {
  // Thousands of short texts are written at once.
  if (text.length < 1000) return [text]
  // Web addresses stay whole: where a font draws two letters as one sign, as many do "fi" and some "ex", the second would
  // be missing if a line and a piece begin with it.
  const endlessWord = text.length < 2000 ? /[^\s\p{ASCII}]{300}/u : /\S{300}|\t{300}/
  if (!endlessWord.test(text)) return [text]
  const pieces: string[] = []
  let start = 0
  for (const { 0: piece, index } of text.matchAll(pieceOfWord)) {
    const end = index + piece.length
    pieces.push(text.slice(start, end))
    start = end
  }
  return [...pieces, text.slice(start)]
}
