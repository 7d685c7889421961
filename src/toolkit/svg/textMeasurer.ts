import { hasChanges } from '../../document/equality'
import type { CallbackPromise } from '../async/callbackPromise'
import { makeBatcher, microtaskDebouncer } from '../async/loaders'
import { isNearlyEqual } from '../basics/numbers'
import type { Size } from '../geometry/size'
import { normalizeLineBreaks, spansForMeasuring } from '../text/textSpan'
import type { TextView } from '../view/viewRecord'
import { SVGNamespace } from './elements'
import { renderRichTextSpans } from './richTextSpans'
import { createTextViewElement, textHolderOf, updateTextElementStyle } from './textView'

export type TextMeasurer = (view: TextView) => CallbackPromise<Size>
export type SyncTextMeasurer = (view: TextView) => Size

type Request = { readonly view: TextView; readonly callback: (size: Size) => void }

/** Runs a flush later; see `makeBatcher`. */
type Debounce = (flush: () => void) => void

/** The width that texts without a maximum width are laid out in. */
const unboundedWidth = '1073741824'
/** In which all texts are laid out to begin with. */
const FIRST_ALIGNMENT = 'left'
const hiddenStyle =
  'display: block; position: absolute; overflow: hidden; visibility: hidden; opacity: 0; pointer-events: none;'

/** Measures text views in batches: all requests of one run of code are laid out together right after it. */
export function makeTextMeasurerForSVG(
  element: Element,
  { debounce = microtaskDebouncer() }: { readonly debounce?: Debounce } = {},
): TextMeasurer {
  const measure = makeBatchMeasurer(element)
  const request = makeBatcher<Request>(
    requests => {
      const sizes = measure(requests.map(({ view }) => view))
      requests.forEach(({ callback }, index) => {
        callback(sizes[index]!)
      })
    },
    { debounce },
  )
  return view => callback => request({ view, callback })
}

/** Measures a text view at once. Each call makes the page lay out anew: many texts are better measured in a batch. */
export function makeSyncTextMeasurerForSVG(element: Element): SyncTextMeasurer {
  const measure = makeBatchMeasurer(element)
  return view => measure([view])[0]!
}

function makeBatchMeasurer(element: Element): (views: readonly TextView[]) => readonly Size[] {
  const document = element.ownerDocument
  if (!document) throw new Error('Element has no owner document.')
  const textScaleOf = textScalingProbeFor(element, document)
  return views => {
    const scale = textScaleOf()
    const isScaled = scale > 0 && !isNearlyEqual(scale, 1)
    const sizes = measureTogether(views, document)
    return isScaled ? sizes.map(({ width, height }) => ({ width: width / scale, height: height / scale })) : sizes
  }
}

interface LaidOutText {
  readonly view: TextView
  readonly element: Element
  readonly container: HTMLElement
  readonly holder: HTMLElement
}

function measureTogether(views: readonly TextView[], document: Document): readonly Size[] {
  const svg = createHiddenSVG(document, '0')
  const layOutText = makeTextBuilder(document)
  const texts = views.map(view => layOutText(view))
  svg.append(...texts.map(({ element }) => element))
  document.body.append(svg)
  try {
    return readSizes(texts)
  } finally {
    svg.remove()
  }
}

function createHiddenSVG(document: Document, size: string): SVGSVGElement {
  const svg = document.createElementNS(SVGNamespace, 'svg')
  svg.setAttribute('width', size)
  svg.setAttribute('height', size)
  svg.style.cssText = hiddenStyle
  return svg
}

/**
 * Makes the elements of texts. Most texts of a map are written like many others: their elements are copies, in which
 * only the text differs. These take a fraction of the time to make, and to lay out.
 */
function makeTextBuilder(document: Document): (view: TextView) => LaidOutText {
  const models: LaidOutText[] = []
  return view => {
    const text = plainTextOf(view)
    if (text === null) return makeText(view, document)
    let model = models.find(each => isWrittenAlike(each.view, view))
    if (!model) {
      model = makeText({ ...view, content: [{ text: '-' }] }, document)
      models.unshift(model)
      if (models.length > MOST_MODELS) models.pop()
    }
    const element = model.element.cloneNode(true) as SVGForeignObjectElement
    const container = element.firstElementChild as HTMLDivElement
    const holder = textHolderOf(container)
    const span = holder.firstElementChild as HTMLSpanElement
    span.textContent = normalizeLineBreaks(text)
    return { view, element, container, holder }
  }
}

const MOST_MODELS = 12

function makeText(view: TextView, document: Document): LaidOutText {
  const element = createTextViewElement(document)
  element.setAttribute('x', '0')
  element.setAttribute('y', '0')
  element.setAttribute('width', view.maxWidth && view.maxWidth > 0 ? String(view.maxWidth) : unboundedWidth)
  const container = element.firstElementChild as HTMLDivElement
  const holder = textHolderOf(container)
  updateTextElementStyle(container, view, null)
  container.style.textAlign = FIRST_ALIGNMENT
  renderRichTextSpans(holder, spansForMeasuring(view.content), document, view)
  return { view, element, container, holder }
}

/** The text of a view whose words have no style of their own. */
function plainTextOf({ content }: TextView): string | null {
  const [span, ...others] = spansForMeasuring(content)
  if (!span || others.length > 0 || span.text === '') return null
  for (const name in span) if (name !== 'text' && Reflect.get(span, name) !== undefined) return null
  return span.text
}

/** Whether two views differ in nothing but their texts and what has no size, such as their colors. */
function isWrittenAlike(a: TextView, b: TextView): boolean {
  return (
    a.fontSize === b.fontSize &&
    a.fontWeight === b.fontWeight &&
    a.fontItalic === b.fontItalic &&
    a.maxWidth === b.maxWidth &&
    a.width === b.width &&
    a.lineHeight === b.lineHeight &&
    a.letterSpacing === b.letterSpacing &&
    a.lineWrap === b.lineWrap &&
    a.clampedLines === b.clampedLines &&
    a.fontVariantNumeric === b.fontVariantNumeric &&
    a.textDecoration === b.textDecoration &&
    !hasChanges(a.fontFamily, b.fontFamily)
  )
}

/**
 * Every reading after a change makes the page lay out again, so all texts change together and are read together: the
 * number of layouts stays the same for any number of texts.
 */
function readSizes(texts: readonly LaidOutText[]): readonly Size[] {
  const sizes = texts.map(() => ({ width: 0, height: 0 }))
  let indexes = [...texts.keys()]
  // Blanks at the ends of lines and the direction of the text count differently by alignment.
  for (const alignment of [FIRST_ALIGNMENT, 'center', 'right']) {
    if (alignment !== FIRST_ALIGNMENT) {
      for (const index of indexes) texts[index]!.container.style.textAlign = alignment
    }
    for (const index of indexes) {
      const { view, container, holder } = texts[index]!
      const size = sizes[index]!
      const box = holder.getBoundingClientRect()
      size.width = Math.max(size.width, box.width, holder.scrollWidth)
      // A clamped text goes on below its container, unseen.
      const textHeight = view.clampedLines ? 0 : Math.max(box.height, holder.scrollHeight)
      size.height = Math.max(size.height, container.getBoundingClientRect().height, textHeight)
    }
    if (alignment === FIRST_ALIGNMENT) indexes = indexes.filter(index => dependsOnAlignment(texts[index]!))
  }
  return texts.map(({ view }, index) => {
    const { width, height } = sizes[index]!
    return { width: Math.ceil(width), height: view.clampedLines ? height : Math.ceil(height) }
  })
}

const startsOrEndsBlank = /^\s|\s$/
const writtenToTheLeft =
  /[\u0590-\u08ff\u200e\u200f\u202a-\u202e\u2066-\u2069\ufb1d-\ufdff\ufe70-\ufeff]|[\ud802\ud803\ud83a\ud83b]/

/** Most texts are a few words in one line, which is as wide at either side. */
function dependsOnAlignment({ holder }: LaidOutText): boolean {
  const text = holder.textContent ?? ''
  return startsOrEndsBlank.test(text) || writtenToTheLeft.test(text) || holder.getClientRects().length > 1
}

type ProbedElement = Element & { textScalingProvider?: () => number }

/**
 * By how much the page enlarges texts, as some web views do on the user's wish. Found on first use and kept with the
 * element; an element that comes with an answer of its own keeps it.
 */
function textScalingProbeFor(element: Element, document: Document): () => number {
  const probed: ProbedElement = element
  if (probed.textScalingProvider) return probed.textScalingProvider
  let scale: number | null = null
  const probe = () => {
    scale ??= probeTextScale(document)
    return scale
  }
  probed.textScalingProvider = probe
  return probe
}

const probeSize = 100

function probeTextScale(document: Document): number {
  const svg = createHiddenSVG(document, String(probeSize))
  const box = document.createElementNS(SVGNamespace, 'foreignObject')
  box.setAttribute('width', String(probeSize))
  box.setAttribute('height', String(probeSize))
  box.style.overflow = 'visible'
  svg.append(box)
  document.body.append(svg)
  const { width } = box.getBoundingClientRect()
  svg.remove()
  return width / probeSize
}
