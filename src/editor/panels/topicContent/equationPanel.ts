/*
 * Serves the host's equation editing: it reports the equation text of the selected topics, turns
 * TeX into a PNG for the host to store, and writes the submitted equation into a property. The
 * picture goes out through UpdateEquationFallback and comes back as a resource path in
 * SubmitEquation. The sheet stays untouched until that last step, except that an empty text clears
 * the equation at once.
 */
import { computeEquationForSelectedTopics } from '../../../editing/properties/computers/topicContents'
import { pngFromSVGString } from '../../../toolkit/bridge/rasterising'
import { makeFallbackSVG } from '../../../toolkit/equation/fallbackSVG'
import { makeEquationSVG } from '../../../toolkit/equation/typesetter'
import { loadTypesetter } from '../../../toolkit/equation/typesetterLoading'
import type { CommandHandlers } from '../../commands/commandTable'
import type { SendEvent } from '../../hostEvents'
import { getViewerTranslator } from '../../providers/viewerTranslator'
import type { SheetStateValue } from '../../sheets/sheetState'
import { currentProperty, mutateProperty, propertyIn } from '../currentProperty'

type EquationCommands = Pick<CommandHandlers, 'ToggleEquation' | 'FetchEquationFallback' | 'SubmitEquation'>

/** An equation is saved in two steps: the host fetches its picture and stores it, then submits both. */
export const makeEquationCommands = (send: SendEvent): EquationCommands => ({
  ToggleEquation({ visible }) {
    if (visible) send('UpdateEquation', { text: currentProperty(computeEquationForSelectedTopics)?.value?.text ?? '' })
  },
  FetchEquationFallback({ text }) {
    // Without a mutator the equation can't be changed, so no picture is rendered for it.
    if (!currentProperty(computeEquationForSelectedTopics)?.mutate) return
    // Empty text means removal: the property becomes null here, and no UpdateEquationFallback
    // follows.
    if (text === '') return void mutateProperty(computeEquationForSelectedTopics, null)
    pictureOfEquation(text).then(
      fallbackPNG => send('UpdateEquationFallback', { text, fallbackPNG }),
      error => console.error('error occurs in toReedchime FetchEquationFallback', error),
    )
  },
  SubmitEquation(equation) {
    // Null and undefined pass this check and remove the equation. Anything else needs a string
    // text and a non-empty path, so a half-made equation throws before the sheet is touched.
    if (equation && (typeof equation.text !== 'string' || !equation.fallbackImageResourcePath)) {
      throw new Error('An equation needs its text and the resource path of its picture')
    }
    mutateProperty(computeEquationForSelectedTopics, equation ?? null)
  },
})

/** Whether the picture of an equation is selected. */
export function hasEquation(value: SheetStateValue): boolean {
  // An equation whose text is empty counts as none.
  return value.selection?.kind === 'images' && Boolean(propertyIn(value, computeEquationForSelectedTopics)?.value?.text)
}

/** For programs that can't typeset: a PNG in Base64. */
async function pictureOfEquation(tex: string): Promise<string> {
  // The typesetter must be loaded before makeEquationSVG is called. TeX for which that gives null
  // gets the fallback drawing, so a PNG is made either way.
  await loadTypesetter()
  const svg = makeEquationSVG(tex) ?? makeFallbackSVG(getViewerTranslator())
  return pngFromSVGString(svg, { padding: 20, withBackground: true })
}
