import type { Rect } from '../../src/basics/geometry/rect'
import type { Size } from '../../src/basics/geometry/size'

/** Pictures by their names, side by side or below each other. */
export type Arrangement =
  string | { readonly row: readonly Arrangement[] } | { readonly column: readonly Arrangement[] }

export interface PageMeasures {
  readonly width: number
  readonly gap: number
  /** What a picture has below it. */
  readonly captionHeight: number
}

/** The height that pictures take when they are as wide as asked: slope * width + offset. */
interface Proportion {
  readonly slope: number
  readonly offset: number
}

/** Scales the pictures so that every row and column ends flush, and answers where each one lies, without its caption. */
export function arrangePictures(
  arrangement: Arrangement,
  sizes: ReadonlyMap<string, Size>,
  { width, gap, captionHeight }: PageMeasures,
): ReadonlyMap<string, Rect> {
  const places = new Map<string, Rect>()
  place(arrangement, 0, 0, width)
  return places

  function proportionOf(part: Arrangement): Proportion {
    if (typeof part === 'string') {
      const size = sizes.get(part)
      if (!size) throw new Error(`No picture of ${part}`)
      return { slope: size.height / size.width, offset: captionHeight }
    }
    if ('column' in part) {
      const parts = part.column.map(proportionOf)
      return {
        slope: sumOf(parts, ({ slope }) => slope),
        offset: sumOf(parts, ({ offset }) => offset) + gap * (parts.length - 1),
      }
    }
    // All have the same height h, so their widths are (h - offset) / slope, and with the gaps these make up the row.
    const parts = part.row.map(proportionOf)
    const slope = 1 / sumOf(parts, each => 1 / each.slope)
    const gaps = gap * (parts.length - 1)
    return { slope, offset: slope * (sumOf(parts, each => each.offset / each.slope) - gaps) }
  }

  function place(part: Arrangement, x: number, y: number, partWidth: number): void {
    const { slope, offset } = proportionOf(part)
    const height = slope * partWidth + offset
    if (typeof part === 'string') {
      places.set(part, { x, y, width: partWidth, height: height - captionHeight })
    } else if ('column' in part) {
      let top = y
      for (const each of part.column) {
        const proportion = proportionOf(each)
        place(each, x, top, partWidth)
        top += proportion.slope * partWidth + proportion.offset + gap
      }
    } else {
      let left = x
      for (const each of part.row) {
        const proportion = proportionOf(each)
        const eachWidth = (height - proportion.offset) / proportion.slope
        place(each, left, y, eachWidth)
        left += eachWidth + gap
      }
    }
  }
}

function sumOf<Item>(items: readonly Item[], numberOf: (item: Item) => number): number {
  return items.reduce((sum, item) => sum + numberOf(item), 0)
}
