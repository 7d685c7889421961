import { makeKeyedLoader } from '../../toolkit/async/loaders'
import { plainSpanTextOf } from '../../toolkit/text/textSpan'
import type { TextView } from '../../toolkit/view/viewRecord'
import type { InstrumentSources } from './instruments'
import { SharedTasks, type StartTask } from './sharedTasks'

export interface FontLoading {
  /** Loads what the text lacks. `onLoad` is called for each face of it, at once for those that are there already. */
  readonly load: (view: TextView, tasks: SharedTasks, onLoad: () => void) => void
  /** Whether the text lacks a font that will most likely be there in a moment. A task is pending for just as long. */
  readonly isExpectedFor: (view: TextView) => boolean
}

/** Families in one weight and slant, the first of which that has a letter draws it. */
interface Font {
  readonly key: string
  readonly families: readonly string[]
  readonly weight: number
  readonly italic: boolean
}

/** In milliseconds. Nearly all fonts are files of the host, which take a fraction of it. */
const PATIENCE = 200

export function makeFontLoading(
  startTask: StartTask,
  { loadFont, runLater }: Pick<InstrumentSources, 'loadFont' | 'runLater'>,
): FontLoading {
  if (!loadFont) return { load() {}, isExpectedFor: () => false }
  const loadFace = makeKeyedLoader(loadFont, ({ family, weight, italic }) => `${family}::${weight}::${italic}`)
  /** The keys of fonts that need no loading any more. */
  const readyFonts = new Set<string>()
  const expectedFonts = new Set<string>()
  const onceExpectedFonts = new Set<string>()

  const loadFaces = ({ key, families, ...style }: Font, tasks: SharedTasks, onLoad: () => void): void => {
    let countOfMissing = families.length
    for (const family of families) {
      const finishTask = tasks.start(startTask)
      loadFace({ family, ...style })(() => {
        countOfMissing -= 1
        if (countOfMissing === 0) readyFonts.add(key)
        onLoad()
        finishTask()
      })
    }
  }

  const expect = (font: Font): void => {
    const { key } = font
    onceExpectedFonts.add(key)
    expectedFonts.add(key)
    const finishTask = startTask()
    const endExpecting = (): void => {
      expectedFonts.delete(key)
      finishTask()
    }
    runLater?.(endExpecting, PATIENCE)
    loadFaces(font, new SharedTasks(), () => {
      if (readyFonts.has(key)) endExpecting()
    })
  }

  return {
    load(view, tasks, onLoad) {
      for (const font of fontsOf(view)) if (!readyFonts.has(font.key)) loadFaces(font, tasks, onLoad)
    },
    isExpectedFor(view) {
      if (!runLater) return false
      const fonts = fontsOf(view)
      for (const font of fonts) if (!readyFonts.has(font.key) && !onceExpectedFonts.has(font.key)) expect(font)
      return fonts.some(({ key }) => expectedFonts.has(key))
    },
  }
}

/** Those of the text and of its single words. */
function fontsOf(view: TextView): readonly Font[] {
  const styled = plainSpanTextOf(view.content) === null ? [view, ...view.content] : [view]
  return styled.map(({ fontFamily: families = view.fontFamily ?? [], fontWeight, fontItalic }) => {
    const weight = fontWeight ?? view.fontWeight ?? 400
    const italic = fontItalic ?? view.fontItalic ?? false
    return { key: `${families.join()}::${weight}::${italic}`, families, weight, italic }
  })
}
