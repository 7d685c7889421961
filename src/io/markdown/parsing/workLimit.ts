import { MOST_NEW_TOPICS } from '../../../document/commands/builders/topicBuilder'
import type { Extension } from './syntaxTree'

type Construct = Extract<NonNullable<NonNullable<Extension['document']>[0]>, { readonly tokenize: unknown }>
type Context = ThisParameterType<Construct['tokenize']>

/** About a second's work of the parser. Texts that people write take a hundredth of it. */
const MOST_WORK = 1e9
/** Columns that the signs of quotes and lists take before the text of a line: more than a hundred levels. */
const WIDEST_NESTING = 300
/** Of moving one event, against comparing a character. */
const COST_OF_EVENT = 50
/** Of reading a sign that may belong to a rule. */
const COST_OF_SIGN = 1000

/** The parser reads them all before it knows whether they begin lists, one in the other, or a rule. */
const SIGNS_OF_RULE = /[-*_ \t]*/y

export class TooMuchWorkError extends Error {}

/**
 * Ends the parsing of a text that would hold up the page. Some of the parser's steps go through all that it has read of
 * a paragraph, or of the text: each sign in a paragraph and each line that only goes on with a quote. Texts full of these
 * take minutes.
 */
export function limitWork(text: string): Extension {
  let work = 0
  let isWatched = false
  function spend(amount: number): void {
    work += amount
    if (work > MOST_WORK) throw new TooMuchWorkError()
  }

  /** Counts what is written to the paragraphs of the text, or to its lines. */
  function watch(parser: Context['parser'], kind: 'flow' | 'text', costOf: (context: Context) => CostOfWriting): void {
    const make = parser[kind]
    let countOfTopics = 0
    parser[kind] = from => {
      // For each item of a list there is a flow, and for each paragraph, heading or cell a text.
      countOfTopics += 1
      if (countOfTopics > MOST_NEW_TOPICS) throw new TooMuchWorkError()
      const context = make(from)
      const { write } = context
      const cost = costOf(context)
      context.write = chunks => {
        spend(cost(chunks))
        return write(chunks)
      }
      return context
    }
  }

  /** Never matches. It is tried wherever a quote or a list may begin. */
  const watcher: Construct = {
    tokenize(_, __, nok) {
      const { column, offset } = this.now()
      if (column > WIDEST_NESTING) throw new TooMuchWorkError()
      SIGNS_OF_RULE.lastIndex = offset
      spend((SIGNS_OF_RULE.exec(text)?.[0].length ?? 0) * COST_OF_SIGN)
      if (!isWatched) {
        isWatched = true
        watch(this.parser, 'text', costOfText)
        watch(this.parser, 'flow', costOfLines)
      }
      return nok
    },
  }
  const signs = [...'>*+-0123456789'].map(sign => [sign.charCodeAt(0), watcher] as const)
  return { document: { null: watcher, ...Object.fromEntries(signs) } }
}

type CostOfWriting = (chunks: Parameters<Context['write']>[0]) => number

/** Each sign may be compared with all that is around it. */
function costOfText(): CostOfWriting {
  let [length, signs] = [0, 0]
  return chunks => {
    const before = length * signs
    for (const chunk of chunks) {
      if (typeof chunk !== 'string') continue
      length += chunk.length
      signs += chunk.match(/[!$&*<@[\]\\_`~]/g)?.length ?? 0
    }
    return length * signs - before
  }
}

/** A line that only goes on with a quote makes the parser copy all that it has read. */
function costOfLines(context: Context): CostOfWriting {
  return () => (context.parser.lazy[context.now().line] ? context.events.length * COST_OF_EVENT : 0)
}
