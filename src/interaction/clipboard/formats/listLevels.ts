/** What stands apart from the lists above and below it. */
const BLOCKS = [
  /(?:#+ |[|>]|!\[|<[!/a-z]).*\n?/, // a heading, a picture, or a line of a table, quote or HTML
  /```[\s\S]*?\n```.*\n?/,
  /~~~[\s\S]*?\n~~~.*\n?/,
  /\$\$[\s\S]*?\n\$\$.*\n?/,
  /[^-*+\d\s].*\n-{3}[-: ]*\|[-|: ]*$(?:\n.*\|.*)*/, // a table without outer "|"
  /[^-*+\d\s].*\n[-=]{3}[-= ]*$/, // an underlined heading
  /\n(?:\[[^\]\n]+\]: .*\n?)+/, // addresses of links
]
const BLOCK = new RegExp(`^(${BLOCKS.map(({ source }) => source).join('|')})`, 'im')
/** What people write in Markdown alone, also within items. */
const SIGN_OF_MARKDOWN = /^[ \t]*(#+ |```|~~~|\$\$|\||!\[|<[!/a-z])|^[^-*+\d\s].*\n[-=]{3}[-=|: ]*$/im
const RULE = /^[-*_]{3,}\s*$/

/**
 * The Markdown text with each list below the line that heads it. People write notes line by line: they neither indent a
 * list below its head nor leave a line empty after it, where Markdown takes the next head for more of the last item.
 */
export function withListsBelowHeads(text: string): string {
  const areNotes = !SIGN_OF_MARKDOWN.test(text)
  const parts = (areNotes ? withPlainSigns(text) : text).split(BLOCK)
  const isLevelled = (part: string, index: number) =>
    index % 2 === 0 && (areNotes || part.split('\n').some(line => signOf(line) !== ''))
  return parts.map((part, index) => (isLevelled(part, index) ? withLevelsOfSigns(part, areNotes) : part)).join('')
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

/**
 * Among the lines at the margin, those with a sign that is new are a level deeper, unless they are a list apart from the
 * one above, or go on with its numbers. All text becomes items: each line of notes. In other texts paragraphs do, and all
 * lists are of one kind.
 */
function withLevelsOfSigns(part: string, areNotes: boolean): string {
  const width = part.split('\n').reduce((widest, { length }) => Math.max(widest, length), 0)
  // Below a number, Markdown wants more than the two blanks that many people type for a level. Code keeps its own.
  const wider = /^ +(```|~~~)/m.test(part) ? '$&  ' : '$&$&'
  /** Of the item or head that the line stands in, the outermost first. */
  const signs: string[] = []
  let previous = ''
  return part.replace(/^.*$/gm, line => {
    const sign = areNotes ? signOf(line) : signOf(line) && '-'
    const isApart = previous.trim() === ''
    // Mails and PDF files break lines where the next word has no room.
    const isFull = previous.length > 50 && previous.length + 1 + line.search(/\s|$/) > width
    // Below a list without a head, text is more of the last item.
    const isMore = !signs.includes('') || (!areNotes && signs.at(-1) === '')
    const isInner = (!sign && !isApart && (isFull || isMore)) || RULE.test(line)
    previous = line
    if (line.trim() === '') return line
    const isAtMargin = /^\S/.test(line)
    if (isAtMargin && !isInner) {
      const level = signs.indexOf(sign)
      const isBeside = signs.length > 0 && ((isApart && signs.at(-1) !== '') || /^([2-9]|\d\d)/.test(line))
      if (level >= 0) signs.length = level + 1
      else if (isBeside) signs[signs.length - 1] = sign
      else signs.push(sign)
    }
    const indented = '    '.repeat(Math.max(signs.length - 1, 0)) + line.replace(/^ +/, wider)
    if (sign.startsWith('--')) return indented.replace(/[-*+]+/, '-')
    const isHead = !sign && !signs.at(-1) && !isInner && (areNotes || isAtMargin)
    return isHead ? indented.replace(/^\s*/, '$&- ') : indented
  })
}
