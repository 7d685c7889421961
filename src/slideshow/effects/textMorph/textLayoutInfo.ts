import { bottomOf, isRectInside, type Rect, rightOf } from '../../../basics/geometry/rect'
import { isolatingMark } from '../../../slides/text/cssText'
import { lineStartOf } from '../../../toolkit/text/direction'
import { TextAlignment } from '../../../toolkit/text/textEnums'
import { type IndexRange, indexRange, rangesOfIndexes } from './indexRange'

/** One side of a morph, laid out in the page. */
export interface TextEndpoint {
  readonly textEl: Element
  /** Outside it no text is visible. */
  readonly clipRect: Rect
  /** Its top left corner is the origin of all positions. */
  readonly rootEl: Element
  /** Of the text's box, with those of its groups. */
  readonly opacity: number
}

/** Computed styles of the element that holds a text node, and the direction in which its line is read. */
export interface TextNodeStyle {
  readonly direction: 'ltr' | 'rtl'
  readonly background: string
  readonly color: string
  readonly font: string
  readonly opacity: string
  readonly writingMode: string
  readonly letterSpacing: string
  readonly textShadow: string
}

export interface TextNodeInfo {
  readonly contentRange: IndexRange
  readonly style: TextNodeStyle
}

/** Where each character of a text stands. It stays true when the measured elements are gone. */
export interface TextLayoutInfo {
  readonly content: string
  /** One for each UTF-16 unit; both halves of a surrogate pair have the whole character's. */
  readonly charRects: readonly Rect[]
  /** The characters before which a unit is cut: at new lines, new nodes and the edges of the visible. */
  readonly unitBreakIndices: ReadonlySet<number>
  readonly nodeInfos: readonly TextNodeInfo[]
  readonly nonVisibleRanges: readonly IndexRange[]
  /** Characters that the edge of the clip rectangle runs through. */
  readonly clippedRanges: readonly IndexRange[]
  /** From the first to the last character that shows whole; null without any. */
  readonly visibleRange: IndexRange | null
  readonly clipRect: Rect
  readonly opacity: number
}

export function measureTextLayout({ textEl, clipRect, rootEl, opacity }: TextEndpoint): TextLayoutInfo {
  const { content, charRects, nodeInfos, lineBreaks } = measureCharacters(textEl, rootEl.getBoundingClientRect())
  const ranges = computeValidRanges(charRects, clipRect)
  const { nonVisibleRanges, clippedRanges, visibleRange } = ranges
  const endedRanges = [...nodeInfos.map(node => node.contentRange), ...nonVisibleRanges, ...clippedRanges, visibleRange]
  const unitBreakIndices = new Set([
    ...lineBreaks,
    ...nodeInfos.flatMap(node => findWrapIndices(node, charRects)),
    ...endedRanges.flatMap(range => (range ? [range.end + 1] : [])),
  ])
  unitBreakIndices.delete(0)
  return { content, charRects, unitBreakIndices, nodeInfos, ...ranges, clipRect, opacity }
}

function measureCharacters(textEl: Element, origin: DOMRect) {
  let content = ''
  const charRects: Rect[] = []
  const nodeInfos: TextNodeInfo[] = []
  const lineBreaks: number[] = []
  const range = document.createRange()

  const handleText = (node: Text, holder: Element) => {
    const start = content.length
    let offset = 0
    for (const character of node.data) {
      range.setStart(node, offset)
      offset += character.length
      range.setEnd(node, offset)
      // A piece of the line is given its direction by its style.
      if (isolatingMark.test(character)) continue
      content += character
      const { x, y, width, height } =
        [...range.getClientRects()].find(rect => rect.width > 0 && rect.height > 0) ?? range.getBoundingClientRect()
      const rect = { x: x - origin.x, y: y - origin.y, width, height }
      for (let half = 0; half < character.length; half++) charRects.push(rect)
    }
    if (content.length === start) return
    const direction = lineStartOf(node.data) === TextAlignment.Right ? 'rtl' : 'ltr'
    const contentRange = indexRange(start, content.length - 1)
    nodeInfos.push({ contentRange, style: { ...textNodeStyleOf(holder), direction } })
  }
  const handleElement = (element: Element) => {
    for (const child of element.childNodes) {
      if (child instanceof Text) handleText(child, element)
      else if (child instanceof HTMLBRElement) lineBreaks.push(content.length)
      else if (child instanceof Element) handleElement(child)
    }
  }
  textEl.normalize()
  handleElement(textEl)
  return { content, charRects, nodeInfos, lineBreaks }
}

function textNodeStyleOf(element: Element): Omit<TextNodeStyle, 'direction'> {
  const style = getComputedStyle(element)
  const { backgroundColor, color, opacity, writingMode, letterSpacing, textShadow } = style
  // Not every browser computes the shorthand.
  const font = `${style.fontStyle} ${style.fontWeight} ${style.fontSize} ${style.fontFamily}`
  return { background: backgroundColor, color, font, opacity, writingMode, letterSpacing, textShadow }
}

/** A character's rectangle is larger than its ink: this share of each side may be cut off unnoticed. */
const INKLESS_MARGIN = 0.12

function computeValidRanges(charRects: readonly Rect[], clip: Rect) {
  const nonVisible: number[] = []
  const clipped: number[] = []
  const visible: number[] = []
  charRects.forEach((rect, index) => {
    const isOutside =
      bottomOf(rect) <= clip.y || rect.y >= bottomOf(clip) || rightOf(rect) <= clip.x || rect.x >= rightOf(clip)
    const [dx, dy] = [rect.width * INKLESS_MARGIN, rect.height * INKLESS_MARGIN]
    const ink = { x: rect.x + dx, y: rect.y + dy, width: rect.width - 2 * dx, height: rect.height - 2 * dy }
    if (isOutside) nonVisible.push(index)
    else if (isRectInside(clip, ink)) visible.push(index)
    else clipped.push(index)
  })
  return {
    nonVisibleRanges: rangesOfIndexes(nonVisible),
    clippedRanges: rangesOfIndexes(clipped),
    visibleRange: visible.length > 0 ? indexRange(visible[0]!, visible.at(-1)!) : null,
  }
}

/** The characters of a node that don't stand beside the one before: at a new line or column, or another direction. */
function findWrapIndices({ contentRange, style }: TextNodeInfo, charRects: readonly Rect[]): number[] {
  const [position, extent] = style.writingMode.startsWith('vertical')
    ? (['x', 'width'] as const)
    : (['y', 'height'] as const)
  const indices: number[] = []
  for (let index = contentRange.start + 1; index <= contentRange.end; index++) {
    const [previous, rect] = [charRects[index - 1]!, charRects[index]!]
    const isWrapped = Math.abs(rect[position] - previous[position]) > previous[extent] / 2
    if (isWrapped || areApart(previous, rect)) indices.push(index)
  }
  return indices
}

function areApart(a: Rect, b: Rect): boolean {
  return Math.max(a.x, b.x) - Math.min(rightOf(a), rightOf(b)) > 1
}
