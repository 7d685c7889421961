import type { Size } from '../../basics/geometry/size'
import { makeKeyedLoader } from '../../toolkit/async/loaders'
import { plainSpanTextOf } from '../../toolkit/text/textSpan'
import type { TextView } from '../../toolkit/view/viewRecord'
import type { CachedLoaderContext } from './cachedLoader'
import type { FontFace, InstrumentSources } from './instruments'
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
  { measureText, loadFont }: Pick<InstrumentSources, 'measureText' | 'loadFont'>,
): (view: TextView, estimate?: Size) => Size {
  const loadFace = loadFont && makeKeyedLoader(loadFont, faceKeyOf)
  /** Families, weight and style that need no loading any more. */
  const readyFonts = new Set<string>()
  // The keys hold numbers of styles, which must be the same for all who keep their sizes in this store.
  const keys = store.track(KIND_OF_KEYS, '')
  keys.value ??= makeTextMeasurementKeys()
  const keyOf = keys.value as ReturnType<typeof makeTextMeasurementKeys>

  const loadFontsOf = (view: TextView, tasks: SharedTasks, onLoad: () => void): void => {
    if (!loadFace) return
    const styled = plainSpanTextOf(view.content) === null ? [view, ...view.content] : [view]
    for (const { fontFamily = view.fontFamily ?? [], fontWeight, fontItalic } of styled) {
      const weight = fontWeight ?? view.fontWeight ?? 400
      const italic = fontItalic ?? view.fontItalic ?? false
      const key = `${fontFamily.join()}::${weight}::${italic}`
      if (readyFonts.has(key)) continue
      let countOfMissing = fontFamily.length
      for (const family of fontFamily) {
        const finishTask = tasks.start(startTask)
        loadFace({ family, weight, italic })(() => {
          countOfMissing -= 1
          if (countOfMissing === 0) readyFonts.add(key)
          onLoad()
          finishTask()
        })
      }
    }
  }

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
      loadFontsOf(view, tasks, () => {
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

function faceKeyOf({ family, weight, italic }: FontFace): string {
  return `${family}::${weight}::${italic}`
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
