import { math } from 'micromark-extension-math'
import type { Extension } from './syntaxTree'

type Construct = Extract<NonNullable<NonNullable<Extension['flow']>[0]>, { readonly tokenize: unknown }>

/** Without a blank inside of the signs or a digit after them: "$5 or $6" are prices. */
const FORMULA = /(\$+)[^\s$]([^$]*[^\s$])?\1(?![\d$])/uy
/** Between lines of nothing but dollar signs, and without words: "$$" also tells how dear a place is. */
export const FORMULA_BLOCK = /\$\$+[ \t]*\n(?![^\\$]*\p{L}{2}\s+\p{L}{2})[^$]*(?:\$[^$]+)*\n[ \t>]*\$\$+[ \t]*$/muy

/** Formulas whose dollar signs are surely meant as such. */
export function strictFormulas(text: string): Extension {
  const { flow, text: inline } = math()
  // By the code of "$".
  return { flow: { 36: strict(flow?.[36], FORMULA_BLOCK, text) }, text: { 36: strict(inline?.[36], FORMULA, text) } }
}

/** The constructs where the pattern matches the text. They have no name, as those of the library may be off by name. */
export function strict(constructs: Construct | Construct[] = [], pattern: RegExp, text: string): Construct[] {
  return [constructs].flat().map(({ name: _, ...construct }) => ({
    ...construct,
    tokenize(effects, ok, nok) {
      pattern.lastIndex = this.now().offset
      return pattern.test(text) ? construct.tokenize.call(this, effects, ok, nok) : nok
    },
  }))
}
