/** Of fences, formulas, tables and underlined headings: what lies around them isn't read line by line. */
const SIGN_OF_BLOCK = /^[ \t]*(```|~~~|\$\$|\|)|^[^-*+\d\s].*\n[-=]{3}/m
const HEADING = /^(#+ .*\n)/m
const RULE = /^[-*_]{3,}\s*$/

/**
 * The Markdown text with each list below the line that heads it. People write notes line by line: they neither indent a
 * list below its head nor leave a line empty after it, where Markdown takes the next head for more of the last item.
 */
export function withListsBelowHeads(text: string): string {
  if (SIGN_OF_BLOCK.test(text)) return text
  const parts = text.split(HEADING)
  return parts.map(part => (haveHeads(part) ? withLevelsOfSigns(part) : part)).join('')
}

/** The sign of an item, the same for all numbers; "" for other text. */
const signOf = (line: string) => /^\s*([-*+]|\d+[.)])[ \t]+\S/.exec(line)?.[1]?.replace(/\d+/, '1') ?? ''

/** Lists below lines of text, or below items of another kind. Text that only comes later may go on with an item. */
function haveHeads(notes: string): boolean {
  const [first, ...others] = (notes.match(/^\S.*$/gm) ?? []).map(signOf)
  return others.some(sign => sign !== first) && (first === '' || !others.includes(''))
}

/** Among the lines at the margin, those with a sign that is new are a level deeper. All text becomes items. */
function withLevelsOfSigns(notes: string): string {
  const signs: string[] = []
  return notes.replace(/^.+$/gm, line => {
    const sign = signOf(line)
    const isRule = RULE.test(line)
    if (/^\S/.test(line) && !isRule) {
      const level = signs.indexOf(sign)
      if (level < 0) signs.push(sign)
      else signs.length = level + 1
    }
    const isHead = !sign && !signs.at(-1) && !isRule
    const item = isHead ? line.replace(/^\s*(?=(>?))/, (indent, quote) => `${indent}- ${quote && '\\'}`) : line
    return '    '.repeat(Math.max(signs.length - 1, 0)) + item
  })
}
