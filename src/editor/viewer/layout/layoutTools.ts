import type { Observable } from 'rxjs'
import {
  type InstrumentSources,
  type LayoutInstruments,
  resolveLayoutInstruments,
} from '../../../layout/engine/instruments'
import type { LayoutExtensions } from '../../../layout/extensions/layoutExtensions'
import type { ReusabilityHelper } from '../../../layout/store/reusability'
import { pusher } from '../../../toolkit/streams/streams'
import { makeTextMeasuring } from './textMeasuring'

/** What gestures and previews need to lay out single things between the runs of the layout. */
export interface LayoutTools {
  readonly layoutExtensions: LayoutExtensions
  readonly layoutInstruments: LayoutInstruments
}

/**
 * The tools know what the sheet's layout has loaded and measured. For anything else they answer a placeholder at first;
 * `$loadEnded` says when it is worth asking again, except to who has the texts measured at once. Texts are measured as
 * the element shows them.
 */
export function makeLayoutTools(
  sources: InstrumentSources,
  element: Element,
  layoutExtensions: LayoutExtensions,
  store: ReusabilityHelper,
): { readonly tools: LayoutTools; readonly $loadEnded: Observable<void> } {
  const $loadEnded = pusher()
  const { measureText, finishMeasuring } = makeTextMeasuring(element)
  let isAwaited = false
  const ownSources: InstrumentSources = {
    ...sources,
    measureText,
    finishMeasuring() {
      isAwaited = true
      try {
        finishMeasuring()
      } finally {
        isAwaited = false
      }
    },
  }
  const layoutInstruments = resolveLayoutInstruments(ownSources, store, () => {
    if (!isAwaited) $loadEnded.next()
  })
  return { tools: { layoutExtensions, layoutInstruments }, $loadEnded }
}
