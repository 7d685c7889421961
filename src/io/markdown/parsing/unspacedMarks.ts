import { attention } from 'micromark-core-commonmark'
import type { Extension } from './syntaxTree'

/**
 * Stars beside punctuation mark text only next to a blank. Chinese and Japanese, for example, have no blanks between
 * words: there letters do as well, as in `**注意：**内容`.
 */
export const unspacedMarks: Extension = {
  // By the code of "*".
  text: {
    42: {
      ...attention,
      tokenize(effects, ok, nok) {
        const before = charOf(this.previous)
        const end: typeof ok = code => {
          const token = this.events.at(-1)?.[1]
          const after = charOf(code)
          if (token && UNSPACED.test(before + after)) {
            token._close ||= PUNCTUATION.test(before) && /\S/.test(after)
            token._open ||= PUNCTUATION.test(after) && /\S/.test(before)
          }
          return ok(code)
        }
        return attention.tokenize.call(this, effects, end, nok)
      },
    },
  },
}

/** Letters without capitals, and the wide signs that stand among them. */
const UNSPACED = /[\p{Lo}\u3001-\u303f\uff01-\uff65]/u
const PUNCTUATION = /[\p{P}\p{S}]/u

/** Line ends have negative codes. */
const charOf = (code: number | null) => (code === null || code < 0 ? '' : String.fromCharCode(code))
