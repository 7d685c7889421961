import type { Size } from '../../../basics/geometry/size'

export interface PackedRow {
  /** The indexes of its images. */
  readonly row: readonly number[]
  /** What brings the row to the desired width. */
  readonly scale: number
}

/** Breaks images of one height into the rows that together differ least from a desired width. */
export class ImageRowPacker {
  private readonly count: number
  private readonly widthsBefore: number[] = [0]
  /** By start and by count, from 0 to one more than there are images. */
  private readonly costs: Float64Array

  constructor(
    widthArray: readonly number[],
    private readonly gap: number,
    private readonly desiredRowWidth: number,
  ) {
    this.count = widthArray.length
    for (const [index, width] of widthArray.entries()) this.widthsBefore.push((this.widthsBefore[index] ?? 0) + width)
    this.costs = new Float64Array(this.count * (this.count + 2))
    // From the end, so that what a cost is made of is known already.
    for (let start = this.count - 1; start >= 0; start--) {
      for (let count = this.count - start + 1; count >= 1; count--) {
        const penalty = this.penalty(start, count)
        const isLastRow = start + count >= this.count
        this.costs[this.slot(start, count)] = isLastRow
          ? penalty
          : Math.min(this.cost(start, count + 1), penalty + this.cost(start + count, 1))
      }
    }
  }

  toGrid(): PackedRow[] {
    const ends = this.producePacking()
    if (ends.at(-1) !== this.count - 1) ends.push(this.count - 1)
    return ends.map((end, index) => {
      const start = (ends[index - 1] ?? -1) + 1
      const row = Array.from({ length: end - start + 1 }, (_, offset) => start + offset)
      return { row, scale: this.computeRowScale(start, row.length) }
    })
  }

  /** The indexes that end a row. At equal cost a row takes one more image. */
  producePacking(): number[] {
    const ends: number[] = []
    for (let start = 0, count = 1; start + count <= this.count; count++) {
      if (this.cost(start, count + 1) <= this.cost(start, count)) continue
      ends.push(start + count - 1)
      start += count
      count = 0
    }
    return ends
  }

  /** The least penalty for all images from `start` on, when their first row holds at least `count`. */
  cost(start: number, count: number): number {
    return this.costs[this.slot(start, count)] ?? 0
  }

  penalty(start: number, count: number): number {
    return Math.abs(this.difference(start, count))
  }

  difference(start: number, count: number): number {
    return this.desiredRowWidth - this.rowWidth(start, count)
  }

  rowWidth(start: number, count: number): number {
    return this.partialSum(start, count) + (count - 1) * this.gap
  }

  /** Gaps are not scaled. */
  computeRowScale(start: number, count: number): number {
    return (this.desiredRowWidth - (count - 1) * this.gap) / this.partialSum(start, count)
  }

  partialSum(start: number, count: number): number {
    return (this.widthsBefore[Math.min(start + count, this.count)] ?? 0) - (this.widthsBefore[start] ?? 0)
  }

  private slot(start: number, count: number): number {
    return start * (this.count + 2) + count
  }
}

export interface PackingOptions {
  readonly maxWidth: number
  readonly maxHeight: number
  readonly subtopicsSpacing: number
}

export interface ImagePacking {
  readonly packing: readonly PackedRow[]
  /** Before the rows are scaled. */
  readonly commonHeight: number
  readonly contentHeight: number
}

/** The tallest grid of full rows that fits; when none does, the lowest one, shrunk. */
export function packImagesIntoRows(sizes: readonly Size[], options: PackingOptions): ImagePacking {
  const { maxWidth, maxHeight, subtopicsSpacing: gap } = options
  const ratios = sizes.map(({ width, height }) => width / height)
  const candidates: ImagePacking[] = []
  let ratioOfFirstRow = 0
  for (const [gapCount, ratio] of ratios.entries()) {
    ratioOfFirstRow += ratio
    // The height at which the images so far fill one row, for as long as their gaps leave room for them.
    const commonHeight = (maxWidth - gap * gapCount) / ratioOfFirstRow
    if (commonHeight <= 0) break
    const widths = ratios.map(each => each * commonHeight)
    const packing = new ImageRowPacker(widths, gap, maxWidth).toGrid()
    if (packing.some(({ scale }) => scale <= 0)) continue
    const contentHeight = packing.reduce((sum, { scale }) => sum + commonHeight * scale + gap, -gap)
    candidates.push({ packing, commonHeight, contentHeight })
  }
  candidates.sort((a, b) => b.contentHeight - a.contentHeight)

  const chosen = candidates.find(({ contentHeight }) => contentHeight <= maxHeight) ?? candidates.at(-1)
  if (!chosen) return { packing: [], commonHeight: 0, contentHeight: 0 }
  if (chosen.contentHeight <= maxHeight) return chosen
  const gaps = gap * (chosen.packing.length - 1)
  const shrinking = Math.max(0, maxHeight - gaps) / (chosen.contentHeight - gaps)
  const packing = chosen.packing.map(({ row, scale }) => ({ row, scale: scale * shrinking }))
  return { ...chosen, packing, contentHeight: maxHeight }
}
