import type { Size } from '../../basics/geometry/size'
import type { CallbackPromise } from '../../toolkit/async/callbackPromise'
import type { StringTranslator } from '../../toolkit/async/translator'
import type { Rgba } from '../../toolkit/color/rgba'
import type { ImageView, TextView } from '../../toolkit/view/viewRecord'
import type { InfoItemType } from '../../toolkit/vocabulary/topicContent/infoItems'
import type { ReusabilityHelper } from '../store/reusability'
import { type CachedLoaderContext, makeCachedLoader } from './cachedLoader'
import { makeCachedTextMeasurer } from './cachedTextMeasurer'
import { makeFontLoading } from './fontLoading'
import type { LayoutInput } from './layoutInput'
import type { StartTask } from './sharedTasks'
import { makeStringTranslatorLoader } from './stringTranslation'

/** Stands in for every image that is still loading. */
export const LOADING_INDICATOR_IMAGE = 'korva-internal:/image/loading-indicator.svg'

/** Stands in for the size of every image that is still being measured. */
export const SIZE_OF_UNMEASURED_IMAGE: Size = { width: 0, height: 0 }

export interface FontFace {
  readonly family: string
  readonly weight: number
  readonly italic: boolean
}

export interface EquationImageOptions {
  readonly baseFontSize?: number
  readonly textColor?: Rgba
  readonly backgroundColor?: Rgba
}

export interface TaskImageOptions {
  readonly frontColor?: Rgba | string | null
  readonly backColor?: Rgba | string | null
  readonly progress?: number | null
  readonly priority?: string | number | null
}

export interface MarkerAsset {
  readonly name: string | null
  readonly imageSource: string
}

/** The glyph of an info button and the font family list that holds it. */
export interface InfoButtonAsset {
  readonly text: string
  readonly fontFamily: string
}

/**
 * What the host lends to the layout. Loaders call back once, at once when they know the answer; one that calls back
 * later makes the engine lay the sheet out again.
 */
export interface InstrumentSources {
  readonly measureText: (view: TextView) => CallbackPromise<Size>
  /** Answers now what `measureText` still owes an answer to: texts are measured fastest together. */
  readonly finishMeasuring?: () => void
  readonly measureImage?: (view: ImageView) => CallbackPromise<Size>
  /** Calls back when text in this face can be measured. */
  readonly loadFont?: (face: FontFace) => CallbackPromise<unknown>
  /** Answers a source that can be displayed, or null when the image can't be had. */
  readonly loadImage?: (source: string) => CallbackPromise<string | null>
  readonly loadMathJaxImage?: (text: string, options: EquationImageOptions) => CallbackPromise<string | null>
  readonly loadTaskImage?: (id: string, options: TaskImageOptions) => CallbackPromise<string | null>
  readonly loadInfoButton?: (type: InfoItemType) => CallbackPromise<InfoButtonAsset | null>
  readonly loadMarkerAsset?: (markerId: string) => CallbackPromise<MarkerAsset | null>
  readonly compareMarkers?: (a: string, b: string) => number
  /** Milliseconds of a clock that never goes back. */
  readonly performanceNow?: () => number
  /** Runs the callback after the current synchronous work. */
  readonly defer?: (callback: () => void) => void
  /** Runs the callback after so many milliseconds. Without it, nothing is waited for. */
  readonly runLater?: (callback: () => void, delay: number) => void
  readonly handleError?: (error: unknown) => void
  readonly stringTranslatorFactory?: (options: { readonly language: string }) => Promise<StringTranslator>
  readonly numberingTextTranslator?: (pattern: string, index: number) => string | null
}

/**
 * The measurers and loaders as layout code sees them: each answers at once, with an estimate or a placeholder while
 * the true answer is on its way. Whoever asks within a computation is computed again when the answer arrives.
 */
export interface LayoutInstruments {
  /** `SIZE_OF_UNMEASURED_IMAGE` until the image is known; another empty size for one that can't be measured. */
  readonly measureImage: (view: ImageView) => Size
  readonly sourceForImage: (source: string) => string | null
  readonly sourceForMathJaxImage: (text: string, options?: EquationImageOptions) => string | null
  readonly sourceForTaskImage: (id: string, options?: TaskImageOptions) => string | null
  readonly assetForInfoButton: (type: InfoItemType) => InfoButtonAsset | null
  readonly assetForMarker: (markerId: string) => MarkerAsset | null
  /** The estimate stands until the view has been measured for the first time. */
  readonly measureText: (view: TextView, estimate?: Size) => Size
  /**
   * Whether a font of the text is on its way and most likely there in a moment, so that it pays to wait with measuring:
   * it ends a pending task when it arrives, or when that takes too long.
   */
  readonly isFontExpectedFor: (view: TextView) => boolean
  /** Has the host measure now what it would measure after the run. Answers whether some estimate got its true size. */
  readonly finishMeasuring: () => boolean
  readonly $T: StringTranslator
  readonly compareMarkers: (a: string, b: string) => number
  readonly numberingTextTranslator: (pattern: string, index: number) => string | null
  readonly performanceNow: () => number
  readonly defer: (callback: () => void) => void
  /** Hands an error to the host and answers the fallback; without an error handler the error goes on. */
  readonly guard: <Result>(action: () => Result, fallback: Result) => Result
  readonly startTask: StartTask
  readonly pendingTasks: () => number
  /** Ends a run. */
  readonly flush: () => void
  readonly refresh: (input: LayoutInput) => void
  readonly refreshStringTranslator: (options: { readonly language?: string }) => void
  readonly refreshMarkerAssetLoader: () => null
}

/**
 * Caches what the sources answer in the store. `onTaskDone` is called whenever a load or measurement that these
 * instruments started has ended.
 */
export function resolveLayoutInstruments(
  sources: InstrumentSources,
  store: Pick<ReusabilityHelper, 'track' | 'invalidate'>,
  onTaskDone: () => void,
): LayoutInstruments {
  let countOfPendingTasks = 0
  const startTask: StartTask = () => {
    countOfPendingTasks += 1
    let isDone = false
    return () => {
      if (isDone) return
      isDone = true
      countOfPendingTasks -= 1
      onTaskDone()
    }
  }
  const context: CachedLoaderContext = { store, startTask }
  const fonts = makeFontLoading(startTask, sources)
  const translation = makeStringTranslatorLoader(sources.stringTranslatorFactory, context)
  const { handleError } = sources

  return {
    measureImage: makeCachedLoader(context, {
      kind: 'imageMeasurement',
      keyOf: view => view.src,
      placeholder: SIZE_OF_UNMEASURED_IMAGE,
      loader: sources.measureImage,
    }),
    sourceForImage: makeCachedLoader(context, {
      kind: 'loadedImage',
      keyOf: source => source,
      placeholder: LOADING_INDICATOR_IMAGE,
      loader: sources.loadImage,
    }),
    sourceForMathJaxImage: makeCachedLoader(context, {
      kind: 'loadedMathJaxImage',
      keyOf: (text: string, { baseFontSize, textColor, backgroundColor }: EquationImageOptions = {}) =>
        [text, baseFontSize ?? '', colorKeyOf(textColor), colorKeyOf(backgroundColor)].join('|'),
      placeholder: LOADING_INDICATOR_IMAGE,
      loader: sources.loadMathJaxImage && ((text, options = {}) => sources.loadMathJaxImage!(text, options)),
    }),
    sourceForTaskImage: makeCachedLoader(context, {
      kind: 'loadedTaskImage',
      keyOf: (id: string, { frontColor, backColor, progress, priority }: TaskImageOptions = {}) =>
        [id, colorKeyOf(frontColor), colorKeyOf(backColor), progress ?? '', priority ?? ''].join('|'),
      placeholder: LOADING_INDICATOR_IMAGE,
      loader: sources.loadTaskImage && ((id, options = {}) => sources.loadTaskImage!(id, options)),
    }),
    assetForInfoButton: makeCachedLoader(context, {
      kind: 'loadedInfoButtonAsset',
      keyOf: type => type,
      placeholder: null,
      loader: sources.loadInfoButton,
    }),
    assetForMarker: makeCachedLoader(context, {
      kind: 'loadedMarkerAsset',
      keyOf: markerId => markerId,
      placeholder: null,
      loader: sources.loadMarkerAsset,
    }),
    measureText: makeCachedTextMeasurer(context, sources.measureText, fonts),
    isFontExpectedFor: fonts.isExpectedFor,
    finishMeasuring: () => {
      const countBefore = countOfPendingTasks
      sources.finishMeasuring?.()
      return countOfPendingTasks < countBefore
    },
    $T: translation.translate,
    compareMarkers: sources.compareMarkers ?? (() => 0),
    numberingTextTranslator: sources.numberingTextTranslator ?? (() => null),
    performanceNow: sources.performanceNow ?? Date.now,
    // A browser's own function refuses to be called as a member of another object.
    defer: sources.defer ?? (callback => queueMicrotask(callback)),
    guard: (action, fallback) => {
      if (!handleError) return action()
      try {
        return action()
      } catch (error) {
        handleError(error)
        return fallback
      }
    },
    startTask,
    pendingTasks: () => countOfPendingTasks,
    flush: () => {},
    refresh: ({ language }) => translation.refresh({ language }),
    refreshStringTranslator: translation.refresh,
    refreshMarkerAssetLoader: () => null,
  }
}

function colorKeyOf(color: Rgba | string | null | undefined): string {
  if (!color) return ''
  return typeof color === 'string' ? color : [color.r, color.g, color.b, color.a].join(',')
}
