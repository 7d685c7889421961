import { ColumnParser } from '@mathjax/src/js/input/tex/ColumnParser.js'
import TexParser from '@mathjax/src/js/input/tex/TexParser.js'

const MOST_COLUMNS = 1000

/**
 * A few letters can ask for millions of columns, which the typesetter would make one by one. The counts are checked
 * where it reads them: macros can hide them from a look at the text.
 */
export function limitColumns(): void {
  const { GetArgument } = TexParser.prototype
  TexParser.prototype.GetArgument = function (name, noneOK) {
    const argument = GetArgument.call(this, name, noneOK)
    // These count pairs of columns.
    if (/^\\begin\{x*align(?:ed)?at\*?\}$/.test(name)) requireFew(2 * Number(argument))
    return argument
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
}

function requireFew(columns: number): void {
  if (columns > MOST_COLUMNS) throw new Error(`A formula may have ${MOST_COLUMNS} columns`)
}
