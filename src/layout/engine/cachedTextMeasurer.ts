import type { Size } from '../../basics/geometry/size'
import { plainSpanTextOf } from '../../toolkit/text/textSpan'
import type { TextView } from '../../toolkit/view/viewRecord'
import type { CachedLoaderContext } from './cachedLoader'
import type { FontLoading } from './fontLoading'
import type { InstrumentSources } from './instruments'
import { SharedTasks } from './sharedTasks'

interface TextMeasurement {
  /** The estimate until the first measurement has ended. */
  metrics: Size
  needsLoadingFonts: boolean
  /** False once a font has arrived that the metrics were taken without. */
  fontsValid: boolean
  readonly tasks: SharedTasks
}

const KIND = 'textMeasurement'
const KIND_OF_KEYS = 'textMeasurementKeys'
const DEFAULT_ESTIMATE: Size = { width: 84, height: 20 }

/** Measures a text once, and again when its fonts have been loaded; answers what is known at once. */
export function makeCachedTextMeasurer(
  { store, startTask }: CachedLoaderContext,
  measureText: InstrumentSources['measureText'],
  fonts: Pick<FontLoading, 'load'>,
): (view: TextView, estimate?: Size) => Size {
  // The keys hold numbers of styles, which must be the same for all who keep their sizes in this store.
  const keys = store.track(KIND_OF_KEYS, '')
  keys.value ??= makeTextMeasurementKeys()
  const keyOf = keys.value as ReturnType<typeof makeTextMeasurementKeys>

  return (view, estimate = DEFAULT_ESTIMATE) => {
    const key = keyOf(view)
    const entry = store.track(KIND, key, { whileRead: true })
    // Entries of this kind are written here alone.
    const known = entry.value as TextMeasurement | undefined
    if (known?.fontsValid) {
      known.tasks.waitIn(startTask)
      return known.metrics
    }

    const tasks = known?.tasks ?? new SharedTasks()
    const measurement = known ?? { metrics: estimate, needsLoadingFonts: true, fontsValid: true, tasks }
    entry.value = measurement
    measurement.fontsValid = true
    let hasReturned = false
    if (measurement.needsLoadingFonts) {
      measurement.needsLoadingFonts = false
      fonts.load(view, tasks, () => {
        if (!hasReturned) return
        measurement.fontsValid = false
        store.invalidate(KIND, key)
      })
    }

    const finishTask = tasks.start(startTask)
    try {
      measureText(view)(metrics => {
        measurement.metrics = metrics
        if (hasReturned) store.invalidate(KIND, key)
        finishTask()
      })
    } catch (error) {
      measurement.fontsValid = false
      store.invalidate(KIND, key)
      finishTask()
      throw error
    }
    hasReturned = true
    return measurement.metrics
  }
}

/** What, beside its content, decides how large a text is. */
const STYLE_MEMBERS = [
  'fontFamily',
  'fontWeight',
  'fontItalic',
  'fontSize',
  'letterSpacing',
  'lineHeight',
  'textAlignment',
  'textDecoration',
  'maxWidth',
  'clampedLines',
  'lineWrap',
  'fontVariantNumeric',
] as const

/** Texts that follow each other are mostly of one style, which is then looked up once: keys hold only its number. */
export function makeTextMeasurementKeys(): (view: TextView) => string {
  const styles = new Map<string, number>()
  let lastView: TextView | null = null
  let style = 0
  return view => {
    const former = lastView
    if (former === null || STYLE_MEMBERS.some(name => view[name] !== former[name])) {
      const members = JSON.stringify(STYLE_MEMBERS.map(name => view[name]))
      style = styles.get(members) ?? styles.size
      styles.set(members, style)
      lastView = view
    }
    const text = plainSpanTextOf(view.content)
    return text === null ? `${style}${JSON.stringify(view.content)}` : `${style}"${text}`
  }
}
