import type { Options } from 'mdast-util-from-markdown'
import { math } from 'micromark-extension-math'

type Extension = NonNullable<Options['extensions']>[number]
type Construct = Extract<NonNullable<NonNullable<Extension['flow']>[0]>, { readonly tokenize: unknown }>

const DOLLAR = 36
/** The parser's codes for a tab, for what fills it up, and for a blank. */
const BLANKS: readonly (number | null)[] = [-2, -1, 32]
const isEndOfLine = (code: number | null) => code === null || code < -2

/** Dollar signs, and nothing else on their line. */
const fence: Construct = {
  partial: true,
  tokenize(effects, ok, nok) {
    effects.enter('mathFlowFence')
    return function next(code) {
      if (code === DOLLAR || BLANKS.includes(code)) {
        effects.consume(code)
        return next
      }
      effects.exit('mathFlowFence')
      return isEndOfLine(code) ? ok(code) : nok(code)
    }
  },
}

/**
 * Formulas, whose blocks lie between lines of dollar signs. To the library "$$x" begins a block too, which drops the "x"
 * and takes all that follows along, as "x$$" doesn't end it: people write both, and "$$$ Sushi".
 */
export function formulas(): Extension {
  const { flow, text } = math()
  const block = flow?.[DOLLAR]
  if (!block || Array.isArray(block)) throw new Error('The library has no blocks of formulas')
  const fencedBlock: Construct = {
    ...block,
    tokenize(effects, ok, nok) {
      return effects.check(fence, block.tokenize.call(this, effects, ok, nok), nok)
    },
  }
  return { flow: { [DOLLAR]: fencedBlock }, text }
}
