import { makeElement, makeMeasuringContainer } from '../../views/elements'
import { contains, type IndexRange } from './indexRange'
import type { TextLayoutInfo, TextNodeStyle } from './textLayoutInfo'

/** How a piece of text within one line looks on one of the two slides. */
export interface MorphUnitState {
  readonly range: IndexRange
  readonly style: TextNodeStyle
  readonly x: number
  readonly y: number
  readonly lineHeight: number
  /** How far the font moves the first character for the one before it, which the piece alone lacks. */
  readonly kerning: number
}

/** A state for each range that is there. */
export function computeUnitStates(
  info: TextLayoutInfo,
  ranges: readonly (IndexRange | undefined)[],
): (MorphUnitState | undefined)[] {
  const kernings = computeKerning(
    info,
    ranges.flatMap(range => range?.start ?? []),
  )
  return ranges.map(range => {
    if (!range) return undefined
    const rects = info.charRects.slice(range.start, range.end + 1)
    return {
      range,
      style: styleAt(info, range.start),
      x: Math.min(...rects.map(rect => rect.x)),
      y: rects[0]!.y,
      lineHeight: Math.max(...rects.map(rect => rect.height)),
      kerning: kernings.get(range.start) ?? 0,
    }
  })
}

function styleAt({ nodeInfos }: TextLayoutInfo, index: number): TextNodeStyle {
  return nodeInfos.find(({ contentRange }) => contains(contentRange, index))!.style
}

/** By the index of the character. All probes are measured together, so that the page is laid out only twice. */
function computeKerning(info: TextLayoutInfo, starts: readonly number[]): ReadonlyMap<number, number> {
  const probed = starts.filter(start => start > 0 && !info.unitBreakIndices.has(start))
  if (probed.length === 0) return new Map()
  const container = makeMeasuringContainer()
  container.style.whiteSpace = 'nowrap'
  const probes = probed.map(start => {
    const { font, writingMode } = styleAt(info, start)
    const before = [...info.content.slice(Math.max(start - 2, 0), start)].at(-1) ?? ''
    const text = new Text(before + String.fromCodePoint(info.content.codePointAt(start) ?? 0))
    const element = makeElement('div', { font, writingMode }, text)
    container.append(element)
    const range = document.createRange()
    range.setStart(text, before.length)
    range.setEnd(text, text.length)
    return { element, range }
  })
  document.body.append(container)
  const measureWidths = () => probes.map(({ range }) => range.getBoundingClientRect().width)
  const kerned = measureWidths()
  for (const { element } of probes) element.style.fontKerning = 'none'
  const plain = measureWidths()
  container.remove()
  return new Map(probed.map((start, i) => [start, kerned[i]! - plain[i]!]))
}
