import { codeFenced, setextUnderline } from 'micromark-core-commonmark'
import { math } from 'micromark-extension-math'
import type { Extension } from './syntaxTree'

type Construct = typeof codeFenced

const UNDERLINE = /[-=]{3}/y
/** Without a blank inside of the signs or a digit after them: "$5 or $6" are prices. */
const FORMULA = /(\$+)[^\s$]([^$]*[^\s$])?\1(?![\d$])/y
/** Dollar signs with a line to themselves, and no words below: "$$" also tells how dear a place is. */
const FORMULA_BLOCK = /\$+[ \t]*\n(?![^\\$]*\p{L}{2}\s+\p{L}{2})/uy

/**
 * Signs that ordinary text holds by accident count only where they are surely Markdown: those of formulas, of fences, which
 * people leave open, and of underlined headings, as "-" and "--" stand for nothing in a column of numbers.
 */
export function strictSigns(text: string): Extension {
  const closedFences = closedFencesIn(text)
  const isClosed = (offset: number) => closedFences.has(text.lastIndexOf('\n', offset - 1) + 1)
  const begins = (pattern: RegExp) => (offset: number) => {
    pattern.lastIndex = offset
    return pattern.test(text)
  }
  const { flow, text: inline } = math()
  const block = strict(flow?.[36], offset => isClosed(offset) && begins(FORMULA_BLOCK)(offset))
  const underline = strict(setextUnderline, begins(UNDERLINE))
  const code = strict(codeFenced, isClosed)
  return {
    disable: { null: ['codeIndented', 'codeFenced', 'setextUnderline'] },
    // By the codes of "$", "-", "=", "`" and "~".
    flow: { 36: block, 45: underline, 61: underline, 96: code, 126: code },
    text: { 36: strict(inline?.[36], begins(FORMULA)) },
  }
}

/** The constructs under no name, as those of the library are off by name. */
function strict(constructs: Construct | Construct[] = [], isMeantAt: (offset: number) => boolean): Construct[] {
  return [constructs].flat().map(({ name: _, ...construct }) => ({
    ...construct,
    tokenize(effects, ok, nok) {
      return isMeantAt(this.now().offset) ? construct.tokenize.call(this, effects, ok, nok) : nok
    },
  }))
}

/**
 * Where the lines begin that open a fence which a line of its own closes. One that closes at the end of a line of text, as
 * chat programs write it, is none.
 */
function closedFencesIn(text: string): ReadonlySet<number> {
  const closed = new Set<number>()
  const isNextAlone: Record<string, boolean> = {}
  for (const { 0: line, 1: fence = '', index } of [...text.matchAll(/^.*(```|~~~|\$\$).*$/gm)].reverse()) {
    if (isNextAlone[fence]) closed.add(index)
    if (line.trimEnd().endsWith(fence)) isNextAlone[fence] = /^[\s>]*([`~$])\1*\s*$/.test(line)
  }
  return closed
}
