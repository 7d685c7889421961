const SIGNS = [
  // Emphasis, code, formulas, tables, links and tags, anywhere.
  /[*_~`$|[<@]|:\/\/|www\./i,
  // Headings, quotes, lists and rules.
  /^[ \t]*(?:[#>+=:•・◦▪‣–\uf0a7\uf0b7-]|\d+[.)])/m,
  // A block of code: an indented line that doesn't go on with a paragraph.
  /(?:^|(?:^|\r\n|\n|\r(?!\n))[ \t]*(?:\r\n|\n|\r(?!\n)))(?: {4}| {0,3}\t)/,
]

/**
 * False only for a text in which the importer would find nothing. Most pasted texts are such, and needn't wait for it to
 * be loaded and to read them, which takes seconds for a long one.
 */
export function mayBeMarkdown(text: string): boolean {
  return SIGNS.some(sign => sign.test(text))
}
