import { hasChanges } from '../../basics/equality'
import type { Size } from '../../basics/geometry/size'
import { isNearlyEqual } from '../../basics/numbers'
import type { CallbackPromise } from '../async/callbackPromise'
import { makeBatcher, microtaskDebouncer } from '../async/loaders'
import { drawnSpansOf, textPiecesOf } from '../text/drawnText'
import { normalizeLineBreaks, plainSpanTextOf, plainTextOf, spansForMeasuring } from '../text/textSpan'
import type { TextView } from '../view/viewRecord'
import { SVGNamespace } from './elements'
import { renderRichTextSpans } from './richTextSpans'
import { createTextViewElement, textHolderOf, updateTextElementStyle } from './textView'

export type TextMeasurer = (view: TextView) => CallbackPromise<Size>
export type SyncTextMeasurer = (view: TextView) => Size

interface Request {
  readonly view: TextView
  readonly callback: (size: Size) => void
}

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
  readonly text: string
  readonly container: HTMLElement
  readonly holder: HTMLElement
}

function measureTogether(views: readonly TextView[], document: Document): readonly Size[] {
  const svg = createHiddenSVG(document, '0')
  const texts = views.map(makeTextBuilder(svg, document))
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

/** Texts that are written alike, one over the other in one frame: further down, browsers tell heights less exactly. */
interface Pile {
  readonly view: TextView
  readonly frame: Element
  /** The container of an empty text. */
  readonly model: HTMLElement
}

const MOST_OPEN_PILES = 12

/**
 * Makes the elements of texts. Most texts of a map are written like many others: their elements are copies, in which
 * only the text differs, and share a frame. These take a fraction of the time to make, and to lay out.
 */
function makeTextBuilder(svg: Element, document: Document): (view: TextView) => LaidOutText {
  const piles: Pile[] = []
  return view => {
    const spans = spansForMeasuring(drawnSpansOf(view.content))
    const text = view.clampedLines ? null : plainSpanTextOf(spans)
    if (!text) {
      const { container } = addFrame(svg, view, document)
      const holder = textHolderOf(container)
      renderRichTextSpans(holder, spans, document, view)
      return { view, text: plainTextOf(spans), container, holder }
    }
    let pile = piles.find(each => isWrittenAlike(each.view, view))
    if (!pile) {
      const { frame, container: model } = addFrame(svg, view, document)
      model.remove()
      model.style.position = 'absolute'
      model.style.inset = '0 0 auto'
      pile = { view, frame, model }
      piles.unshift(pile)
      if (piles.length > MOST_OPEN_PILES) piles.pop()
    }
    const container = pile.frame.appendChild(pile.model.cloneNode(true) as HTMLElement)
    const holder = container.firstChild as HTMLElement
    holder.append(...textPiecesOf(normalizeLineBreaks(text)))
    return { view, text, container, holder }
  }
}

function addFrame(svg: Element, view: TextView, document: Document): { frame: Element; container: HTMLElement } {
  const frame = svg.appendChild(createTextViewElement(document))
  frame.setAttribute('x', '0')
  frame.setAttribute('y', '0')
  frame.setAttribute('width', view.maxWidth && view.maxWidth > 0 ? String(view.maxWidth) : unboundedWidth)
  const container = frame.firstElementChild as HTMLDivElement
  updateTextElementStyle(container, view, null)
  container.style.textAlign = FIRST_ALIGNMENT
  return { frame, container }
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
    a.fontVariantNumeric === b.fontVariantNumeric &&
    !hasChanges(a.fontFamily, b.fontFamily)
  )
}

/**
 * Every reading after a change makes the page lay out again, so all texts change together and are read together: the
 * number of layouts stays the same for any number of texts.
 */
function readSizes(texts: readonly LaidOutText[]): readonly Size[] {
  const sizes = texts.map(sizeOfPlainLine)
  const others = texts.flatMap((text, index) => (sizes[index] ? [] : [{ ...text, index, width: 0, height: 0 }]))
  // Blanks at the ends of lines and the direction of the text count differently by alignment.
  for (const alignment of [FIRST_ALIGNMENT, 'center', 'right']) {
    for (const { container } of others) container.style.textAlign = alignment
    for (const text of others) {
      const { view, container, holder } = text
      const box = holder.getBoundingClientRect()
      text.width = Math.max(text.width, box.width, holder.scrollWidth)
      // A clamped text goes on below its container, unseen.
      const textHeight = view.clampedLines ? 0 : Math.max(box.height, holder.scrollHeight)
      text.height = Math.max(text.height, container.getBoundingClientRect().height, textHeight)
    }
  }
  for (const { view, index, width, height } of others) sizes[index] = roundedSize(view, width, height)
  return sizes as readonly Size[]
}

const startsOrEndsBlank = /^\s|\s$/
const writtenToTheLeft =
  /[\u0590-\u08ff\u200e\u200f\u202a-\u202e\u2066-\u2069\ufb1d-\ufdff\ufe70-\ufeff]|[\ud802\ud803\ud83a\ud83b]/

/** Most texts are a few words in one line, which is as wide at either side. Null for all others. */
function sizeOfPlainLine({ view, text, container, holder }: LaidOutText): Size | null {
  if (view.clampedLines || startsOrEndsBlank.test(text) || writtenToTheLeft.test(text)) return null
  const lines = holder.getClientRects()
  const line = lines.length === 1 ? lines[0] : undefined
  return line ? roundedSize(view, line.width, Math.max(line.height, container.getBoundingClientRect().height)) : null
}

function roundedSize({ clampedLines }: TextView, width: number, height: number): Size {
  return { width: Math.ceil(width), height: clampedLines ? height : Math.ceil(height) }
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
