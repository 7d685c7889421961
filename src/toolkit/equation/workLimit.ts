import { ColumnParser } from '@mathjax/src/js/input/tex/ColumnParser.js'
import { MapHandler } from '@mathjax/src/js/input/tex/MapHandler.js'
import type ParseOptions from '@mathjax/src/js/input/tex/ParseOptions.js'
import TexParser from '@mathjax/src/js/input/tex/TexParser.js'
import { Macro } from '@mathjax/src/js/input/tex/Token.js'
import { AbstractParseMap } from '@mathjax/src/js/input/tex/TokenMap.js'

/** Or rows. */
const MOST_COLUMNS = 1000
/** Characters and macros, with those that macros stand for. */
const MOST_SIGNS = 20_000

/**
 * A few letters can ask for millions of columns, or for as much text, which the typesetter would make piece by piece. The
 * counts are checked where it reads them: macros can hide them from a look at the text.
 */
export function limitWork(): void {
  const { GetArgument, parse } = TexParser.prototype
  TexParser.prototype.GetArgument = function (name, noneOK) {
    const argument = GetArgument.call(this, name, noneOK)
    // These count pairs of columns.
    if (/^\\begin\{x*align(?:ed)?at\*?\}$/.test(name)) requireFew(2 * Number(argument))
    return argument
  }

  const signs = new WeakMap<ParseOptions, number>()
  TexParser.prototype.parse = function (kind, input) {
    const count = (signs.get(this.configuration) ?? 0) + 1
    if (count > MOST_SIGNS) throw new Error(`A formula may have ${MOST_SIGNS} signs`)
    signs.set(this.configuration, count)
    return parse.call(this, kind, input)
  }

  const { repeat, process } = ColumnParser.prototype
  ColumnParser.prototype.repeat = function (state) {
    requireFew(state.j + Number.parseInt(this.getBraces({ ...state }), 10))
    repeat.call(this, state)
  }
  ColumnParser.prototype.process = function (parser, template, array) {
    process.call(this, parser, template, array)
    requireFew(String(array.arraydef.columnalign).split(' ').length)
  }

  limitMatrices()
}

/** The text of a whole matrix is made at once. */
function limitMatrices(): void {
  const macros = MapHandler.getMap('Physics-matrix-macros')
  if (!(macros instanceof AbstractParseMap)) return
  const argumentCounts = { identitymatrix: 1, imat: 1, xmatrix: 3, xmat: 3 }
  for (const [name, count] of Object.entries(argumentCounts)) {
    const { func }: Macro = macros.lookup(name)
    const makeMatrix: typeof func = (parser, token, ...rest) => {
      const start = parser.i
      parser.GetStar()
      const [rows, columns] = Array.from({ length: count }, () =>
        Number.parseInt(parser.GetArgument(String(token)), 10),
      ).slice(-2)
      requireFew(Math.max(rows ?? 0, columns ?? 0))
      parser.i = start
      return func(parser, token, ...rest)
    }
    macros.add(name, new Macro(name, makeMatrix))
  }
}

function requireFew(columns: number): void {
  if (columns > MOST_COLUMNS) throw new Error(`A formula may have ${MOST_COLUMNS} columns`)
}
