/*
 * Gathers what the layout engine needs from the page: measurements, fonts, images, markers, timing
 * and translations. One factory builds the whole record, binding the measuring to one element and
 * the markers to the manager's `getSheets`. Equations are typeset through a runner that takes
 * turns with the page, and each one also restarts the time limit on pending loads.
 */
import { makeDefaultNumberingTextTranslator } from '../../../document/vocabulary/numberingText'
import type { InstrumentSources } from '../../../layout/engine/instruments'
import { nextTick } from '../../../toolkit/async/runners'
import { makeEquationImageLoader } from '../../../toolkit/equation/imageLoader'
import { makePirokFontLoader } from '../../fonts/fontProvider'
import { makeImageMeasurer } from '../../providers/imageMeasuring'
import { makeResourceProvider } from '../../providers/imageSources'
import { makeInfoButtonProvider } from '../../providers/infoButtons'
import { makeMarkerComparer, makeMarkerProvider } from '../../providers/markers'
import { makeTaskImageLoader } from '../../providers/taskImageLoader'
import { getViewerTranslator } from '../../providers/viewerTranslator'
import type { SheetManager } from '../../sheets/sheetManager'
import { typesetInTurn } from './formulaTurns'
import { makeTextMeasuring } from './textMeasuring'

/** What the page lends to the layout of a sheet. Texts and images are measured as the given element shows them. */
export function makeInstrumentSources(
  element: Element,
  { getSheets }: Pick<SheetManager, 'getSheets'>,
): InstrumentSources {
  return {
    ...makeTextMeasuring(element),
    measureImage: makeImageMeasurer(element),
    loadFont: makePirokFontLoader(),
    loadImage: makeResourceProvider(),
    loadInfoButton: makeInfoButtonProvider(),
    loadMathJaxImage: makeEquationImageLoader(window, { runner: typesetInTurn }),
    loadTaskImage: makeTaskImageLoader(),
    loadMarkerAsset: makeMarkerProvider(getSheets),
    compareMarkers: makeMarkerComparer(getSheets),
    // Wrapped in an arrow, as `performance.now` throws when it is called apart from its object.
    performanceNow: () => performance.now(),
    defer: nextTick,
    // The timer's id is dropped, so the layout has no way to cancel such a callback.
    runLater: (callback, delay) => void setTimeout(callback, delay),
    // Asks for the translator at each call; `async` turns a failure into a rejected promise.
    stringTranslatorFactory: async () => getViewerTranslator(),
    numberingTextTranslator: makeDefaultNumberingTextTranslator(),
  }
}
