const HEADING_OR_FENCE = /^(#+ .*\n|```[\s\S]*?\n```.*\n?)/m
/** Of further fences, formulas, tables, pictures, HTML and underlined headings. */
const SIGN_OF_BLOCK = /^[ \t]*(```|~~~|\$\$|\||!\[|<[!/a-z])|^[^-*+\d\s].*\n[-=]{3}[-=|: ]*$/im
const RULE = /^[-*_]{3,}\s*$/

/**
 * The Markdown text with each list below the line that heads it. People write notes line by line: they neither indent a
 * list below its head nor leave a line empty after it, where Markdown takes the next head for more of the last item.
 */
export function withListsBelowHeads(text: string): string {
  const areNotes = !HEADING_OR_FENCE.test(text) && !SIGN_OF_BLOCK.test(text)
  const parts = areNotes ? [withPlainSigns(text)] : text.split(HEADING_OR_FENCE)
  return parts.map(part => (haveHeads(part) ? withLevelsOfSigns(part, areNotes) : part)).join('')
}

/** In notes a backslash belongs to a path or formula, as in "C:\_old\*.*", and ">" to an answered message. */
const withPlainSigns = (notes: string) =>
  notes.replace(/`[^`\n]*`|\\[!-/:-@[-`{-~]|^>/gm, found =>
    found.startsWith('`') ? found : found.replace(/./g, '\\$&'),
  )

/** The sign of an item, the same for all numbers and for all bullets such as "-"; "" for other text. */
function signOf(line: string): string {
  const [, sign = ''] = /^\s*([-*+]+|\d+[.)])[ \t]+\S/.exec(line) ?? []
  return sign.replace(/\d+./, '1').replace(/[*+]/g, '-')
}

/** Lists below lines of text, or below items of another kind. Text that only comes later may go on with an item. */
function haveHeads(part: string): boolean {
  const [first, ...others] = (part.match(/^\S.*$/gm) ?? []).map(signOf)
  const areKnown = first === '' || !others.includes('')
  return areKnown && others.some(sign => sign !== first) && !SIGN_OF_BLOCK.test(part) && !/^>/m.test(part)
}

/**
 * Among the lines at the margin, those with a sign that is new are a level deeper, unless they are a list apart from the
 * one above. All text becomes items: each line of notes. In other texts paragraphs do, and all lists are of one kind.
 */
function withLevelsOfSigns(part: string, areNotes: boolean): string {
  const width = part.split('\n').reduce((widest, { length }) => Math.max(widest, length), 0)
  const signs: string[] = []
  let previous = ''
  return part.replace(/^.*$/gm, line => {
    const sign = areNotes ? signOf(line) : signOf(line) && '-'
    const isApart = previous.trim() === ''
    // Mails and PDF files break lines where the next word has no room.
    const isFull = previous.length > 50 && previous.length + 1 + line.search(/\s|$/) > width
    const goesOn = !sign && !isApart && (isFull || (!areNotes && signs.at(-1) === ''))
    const isInner = goesOn || RULE.test(line)
    previous = line
    if (/^\S/.test(line) && !isInner) {
      const level = signs.indexOf(sign)
      if (level >= 0) signs.length = level + 1
      else if (isApart && signs.at(-1)) signs[signs.length - 1] = sign
      else signs.push(sign)
    }
    if (line.trim() === '') return line
    const indent = '    '.repeat(Math.max(signs.length - 1, 0))
    if (sign.startsWith('--')) return indent + line.replace(/[-*+]+/, '-')
    const isHead = !sign && !signs.at(-1) && !isInner
    return indent + (isHead ? line.replace(/^\s*/, '$&- ') : line)
  })
}
