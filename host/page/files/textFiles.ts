/** The text of a file that doesn't name its encoding. Old Windows programs write letters that are no UTF-8. */
export function textOfFile(bytes: Uint8Array): string {
  const [first, second] = bytes
  if (first === 0xff && second === 0xfe) return new TextDecoder('utf-16le').decode(bytes)
  if (first === 0xfe && second === 0xff) return new TextDecoder('utf-16be').decode(bytes)
  const text = new TextDecoder().decode(bytes)
  const countOf = (letter: RegExp) => text.match(letter)?.length ?? 0
  // UTF-8 may have a broken letter, as where the file was cut off. In another encoding hardly any letter is whole.
  const isUtf8 = countOf(/\ufffd/g) <= countOf(/[^\p{ASCII}\ufffd]/gu)
  return isUtf8 ? text : new TextDecoder('windows-1252').decode(bytes)
}

/**
 * Notes show levels by indentation alone, and Markdown only those of items. So where a line without a sign has deeper ones
 * below, each becomes an item. Prose that is broken into lines indents its paragraphs, and these stay whole.
 */
export function markdownOfNotes(text: string): string {
  const isOutline = DEEPER_LINE.test(text) && !SIGN_OF_DOCUMENT.test(text) && !BROKEN_LINE.test(text)
  return isOutline ? text.replace(/^[ \t]*(?![-*+][ \t])(?=\S)/gm, '$&- ') : text
}

const DEEPER_LINE = /^([ \t]*)(?!([-*+]|\d+[.)])[ \t])\S.*\r?\n([ \t]*\r?\n)*\1[ \t]+\S/m
/** Of headings, quotes, tables, code, formulas and tags. */
const SIGN_OF_DOCUMENT = /^[ \t]*(#{1,6}[ \t]|[>|<]|[-=`~]{3}|\${2})/m
/** A long one, whose sentence goes on in the next, which is no deeper. */
const BROKEN_LINE = /^([ \t]*)\S.{59,}\r?\n(?!\1[ \t])[ \t]*\p{Ll}/mu
