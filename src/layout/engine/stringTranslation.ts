/*
 * Offers a translate function at once and puts a loaded translator behind it later. A refresh
 * starts the load, translate uses the latest translator accepted, and the store learns which
 * language's texts are out of date.
 */
import { defaultStringTranslatorFactory, type StringTranslator } from '../../toolkit/async/translator'
import type { CachedLoaderContext } from './cachedLoader'
import type { InstrumentSources } from './instruments'

export interface StringTranslation {
  /** Leaves texts as they are until the first translator has been loaded. */
  readonly translate: StringTranslator
  /** Loads the translator of a language unless it is there already; texts change when it arrives. */
  readonly refresh: (options: { readonly language?: string }) => void
}

const KIND = 'loadedStringTranslator'
const DEFAULT_LANGUAGE = 'en-US'

export function makeStringTranslatorLoader(
  factory: InstrumentSources['stringTranslatorFactory'] = defaultStringTranslatorFactory,
  { store, startTask }: CachedLoaderContext,
): StringTranslation {
  let current: { readonly language: string; readonly translator: StringTranslator } | null = null
  let loadingLanguage: string | null = null

  return {
    translate(text, values) {
      if (!current) {
        store.track(KIND, '')
        return text
      }
      store.track(KIND, current.language)
      return current.translator(text, values)
    },

    refresh({ language = DEFAULT_LANGUAGE }) {
      if (language === loadingLanguage) return
      if (language === current?.language) {
        // Going back to the current language gives up the load under way: its translator is
        // ignored on arrival.
        loadingLanguage = null
        return
      }
      loadingLanguage = language
      const finishTask = startTask()
      void factory({ language }).then(translator => {
        // After refreshes for 'de' and then 'fr', a late 'de' translator fails this test and is
        // dropped.
        if (language === loadingLanguage) {
          // Must be the key that translate tracked until now, or texts made before the swap would
          // not be invalidated.
          const former = current?.language ?? ''
          current = { language, translator }
          loadingLanguage = null
          store.invalidate(KIND, former)
        }
        finishTask()
      })
    },
  }
}
