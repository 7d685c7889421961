/*
 * Chooses which TeX commands formulas may use and makes the parser that reads them. Importing a
 * configuration module registers it with MathJax, and the package list then switches it on for an
 * input. One part edits tables that belong to the library and are shared by all inputs, so it runs
 * once, before the first input is made. The other part runs for each formula and cleans up what
 * its input leaves in the shared registry of numberings.
 */
import { TEXCLASS } from '@mathjax/src/js/core/MmlTree/MmlNode.js'
import { RANGES } from '@mathjax/src/js/core/MmlTree/OperatorDictionary.js'
import '@mathjax/src/js/input/tex/action/ActionConfiguration.js'
import '@mathjax/src/js/input/tex/ams/AmsConfiguration.js'
import '@mathjax/src/js/input/tex/amscd/AmsCdConfiguration.js'
import '@mathjax/src/js/input/tex/base/BaseConfiguration.js'
import '@mathjax/src/js/input/tex/bbox/BboxConfiguration.js'
import '@mathjax/src/js/input/tex/boldsymbol/BoldsymbolConfiguration.js'
import '@mathjax/src/js/input/tex/braket/BraketConfiguration.js'
import '@mathjax/src/js/input/tex/bussproofs/BussproofsConfiguration.js'
import '@mathjax/src/js/input/tex/cancel/CancelConfiguration.js'
import '@mathjax/src/js/input/tex/cases/CasesConfiguration.js'
import '@mathjax/src/js/input/tex/centernot/CenternotConfiguration.js'
import '@mathjax/src/js/input/tex/color/ColorConfiguration.js'
import '@mathjax/src/js/input/tex/colortbl/ColortblConfiguration.js'
import '@mathjax/src/js/input/tex/configmacros/ConfigMacrosConfiguration.js'
import '@mathjax/src/js/input/tex/empheq/EmpheqConfiguration.js'
import '@mathjax/src/js/input/tex/enclose/EncloseConfiguration.js'
import '@mathjax/src/js/input/tex/extpfeil/ExtpfeilConfiguration.js'
import '@mathjax/src/js/input/tex/gensymb/GensymbConfiguration.js'
import { HandlerType } from '@mathjax/src/js/input/tex/HandlerTypes.js'
import '@mathjax/src/js/input/tex/html/HtmlConfiguration.js'
import { MapHandler } from '@mathjax/src/js/input/tex/MapHandler.js'
import '@mathjax/src/js/input/tex/mathtools/MathtoolsConfiguration.js'
import '@mathjax/src/js/input/tex/mhchem/MhchemConfiguration.js'
import '@mathjax/src/js/input/tex/newcommand/NewcommandConfiguration.js'
import '@mathjax/src/js/input/tex/noerrors/NoErrorsConfiguration.js'
import '@mathjax/src/js/input/tex/noundefined/NoUndefinedConfiguration.js'
import '@mathjax/src/js/input/tex/physics/PhysicsConfiguration.js'
import '@mathjax/src/js/input/tex/setoptions/SetOptionsConfiguration.js'
import { NoTags, TagsFactory } from '@mathjax/src/js/input/tex/Tags.js'
import { AbstractParseMap } from '@mathjax/src/js/input/tex/TokenMap.js'
import '@mathjax/src/js/input/tex/tagformat/TagFormatConfiguration.js'
import '@mathjax/src/js/input/tex/textcomp/TextcompConfiguration.js'
import { TextBaseConfiguration } from '@mathjax/src/js/input/tex/textmacros/TextMacrosConfiguration.js'
import { TextParser } from '@mathjax/src/js/input/tex/textmacros/TextParser.js'
import '@mathjax/src/js/input/tex/unicode/UnicodeConfiguration.js'
import '@mathjax/src/js/input/tex/upgreek/UpgreekConfiguration.js'
import '@mathjax/src/js/input/tex/verb/VerbConfiguration.js'

import type { LiteElement } from '@mathjax/src/js/adaptors/lite/Element.js'
import { TeX } from '@mathjax/src/js/input/tex.js'

/**
 * Each name needs the import of its configuration above, so add or remove the two together.
 */
export const TEX_PACKAGES: readonly string[] = [
  'base',
  'action',
  'ams',
  'amscd',
  'bbox',
  'boldsymbol',
  'braket',
  'bussproofs',
  'cancel',
  'cases',
  'centernot',
  'color',
  'colortbl',
  'empheq',
  'enclose',
  'extpfeil',
  'gensymb',
  'html',
  'mathtools',
  'mhchem',
  'newcommand',
  'noerrors',
  'noundefined',
  'upgreek',
  'unicode',
  'verb',
  'configmacros',
  'tagformat',
  'textcomp',
  'textmacros',
  'physics',
  'setoptions',
]

/** Makes the typesetter read what people write in maps: full-width letters, `\div`, and plain text inside `\text`. */
export function adjustTeXInput(): void {
  // The three ranges follow each other without a gap. The full-width letter U+FF21 falls into the
  // middle one, whose "normal" variant makes it upright instead of italic.
  replaceRange(0xfe70, [
    [0xfe70, 0xfeff, TEXCLASS.ORD, 'mi'],
    [0xff00, 0xffee, TEXCLASS.ORD, 'mi', 'normal'],
    [0xffef, 0x100ff, TEXCLASS.ORD, 'mi'],
  ])
  // The physics package makes this macro the divergence; without its entry, the division sign is
  // found again.
  removeTokens('Physics-vector-macros', ['div'])
  // Without these entries the signs are ordinary characters in text mode, so \text{a_b^c & #1 50%}
  // shows them as typed.
  removeTokens('text-special', ['^', '_', '&', '#', '%'])
  // Text mode refuses macros of math mode; here they are tried.
  TextBaseConfiguration.fallback[HandlerType.MACRO] = (parser, name) => {
    // The surrounding math parser looks the macro up in its own tables, but the text parser is
    // handed over as the one to work on, so \text{a \alpha} gets its letter in place.
    if (parser instanceof TextParser) parser.texParser.parse(HandlerType.MACRO, [parser, String(name)])
  }
}

/** An input that knows nothing but the packages. */
export function makeTeXInput(): TeX<LiteElement, unknown, unknown> {
  const { add } = TagsFactory
  const numberingNames: string[] = []
  // Passes every registration on and only notes the names that end in a hyphen and digits, which
  // mark numberings made for a single input.
  TagsFactory.add = (name, numbering) => {
    if (/-\d+$/.test(name)) numberingNames.push(name)
    add(name, numbering)
  }
  try {
    return new TeX({ packages: [...TEX_PACKAGES] })
  } finally {
    // Runs even if the constructor throws. Otherwise the next call would wrap this wrapper, and
    // the chain would grow with each formula.
    TagsFactory.add = add
    // Each input registers equation numberings of its own, for good, and they hold on to it: without another class in
    // their place, every formula would stay in memory.
    for (const name of numberingNames) add(name, NoTags)
  }
}

function replaceRange(start: number, ranges: typeof RANGES): void {
  // The first new range has the same start as the old one, so a second run would find it and
  // insert the others again: call this once per range. If no range starts there, the table stays
  // as it is.
  const index = RANGES.findIndex(range => range[0] === start)
  if (index >= 0) RANGES.splice(index, 1, ...ranges)
}

function removeTokens(mapName: string, tokens: readonly string[]): void {
  const map = MapHandler.getMap(mapName)
  // The check also covers a map that isn't found, which is passed over without an error.
  if (map instanceof AbstractParseMap) for (const token of tokens) map.remove(token)
}
