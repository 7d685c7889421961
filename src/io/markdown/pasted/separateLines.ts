import { list } from 'micromark-core-commonmark'
import type { Extension } from '../parsing/syntaxTree'

/**
 * People leave no empty line between a list and the text or the steps below it, where Markdown takes these for more of the
 * last item. In notes, each line of text stands for itself.
 */
export function separateLines(text: string): Extension {
  const lines = text.split('\n')
  const wrapped = wrappedLinesOf(lines)
  const counting = countingLinesOf(lines)
  // Right below a line of text, Markdown begins no list but with "1.".
  const furtherStep: typeof list = {
    ...list,
    tokenize(effects, ok, nok) {
      if (!this.interrupt || !counting.has(this.now().line)) return nok
      return list.tokenize.call(Object.assign(Object.create(this), { interrupt: false }), effects, ok, nok)
    },
  }
  return {
    document: Object.fromEntries([...'123456789'].map(digit => [digit.charCodeAt(0), furtherStep])),
    flow: {
      null: {
        tokenize(_, ok, nok) {
          const { line, column } = this.now()
          const [, before] = this.events.at(-1) ?? []
          const isInItem = (before?.type === 'linePrefix' ? before.start.column : column) > 1
          const isSeparate = this.parser.lazy[line] ? column === 1 : !isInItem
          return this.interrupt && isSeparate && !wrapped.has(line) ? ok : nok
        },
      },
    },
  }
}

/** The numbers of the lines that go on with the one above: mails and PDF files break lines where the next word has no room. */
function wrappedLinesOf(lines: readonly string[]): ReadonlySet<number> {
  const width = lines.reduce((widest, { length }) => Math.max(widest, length), 0)
  const wrapped = new Set<number>()
  for (const [index, line] of lines.entries()) {
    const room = width - (lines[index - 1]?.length ?? 0)
    if (room < width - 50 && room <= line.search(/\s|$/)) wrapped.add(index + 1)
  }
  return wrapped
}

/** The numbers of the lines that go on counting. */
function countingLinesOf(lines: readonly string[]): ReadonlySet<number> {
  const counting = new Set<number>()
  const lastSteps = new Map<string, number>()
  for (const [index, line] of lines.entries()) {
    const [, indentation = '', digits] = /^([ \t]*)(\d{1,9})[.)][ \t]/.exec(line) ?? []
    if (!digits) continue
    const step = Number(digits)
    if (step - 1 === lastSteps.get(indentation)) counting.add(index + 1)
    lastSteps.set(indentation, step)
  }
  return counting
}
