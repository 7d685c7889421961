import type { InstrumentSources } from '../../../layout/engine/instruments'
import { microtaskDebouncer } from '../../../toolkit/async/loaders'
import { makeTextMeasurerForSVG } from '../../../toolkit/svg/textMeasurer'

/** Texts are measured as the element shows them, together and right after the running work, or sooner if asked to. */
export function makeTextMeasuring(
  element: Element,
): Required<Pick<InstrumentSources, 'measureText' | 'finishMeasuring'>> {
  let measureQueuedTexts = () => {}
  const debounce = microtaskDebouncer()
  return {
    measureText: makeTextMeasurerForSVG(element, {
      debounce(measure) {
        measureQueuedTexts = measure
        debounce(measure)
      },
    }),
    finishMeasuring: () => measureQueuedTexts(),
  }
}
