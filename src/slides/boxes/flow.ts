import { type Insets, zeroInsets } from '../../basics/geometry/insets'
import type { Size } from '../../basics/geometry/size'
import type { Box, TextAlignment } from '../records/box'
import { centerVertically, moveTo } from './boxMakers'

export type FlowAlignment = 'start' | 'center' | 'end'

export interface FlowOptions {
  readonly direction?: 'row' | 'column'
  readonly paddings?: Insets
  /** Where rows wrap. */
  readonly maxWidth?: number
  /** Where columns wrap. */
  readonly maxHeight?: number
  /** The one at index i lies between boxes i and i + 1. */
  readonly spacings?: readonly number[]
  readonly wrap?: 'nowrap' | 'wrap'
  /** Of a line within the longest one. */
  readonly justifyContent?: FlowAlignment
  /** Of a box across its line. */
  readonly alignItems?: FlowAlignment
  readonly lineSpacing?: number
}

/** The placed boxes, and the size of all with the paddings. */
export interface Flow<Placed extends Box> extends Size {
  readonly boxes: readonly Placed[]
}

const SHARE_OF_FREE_ROOM = { start: 0, center: 0.5, end: 1 }
const FLOW_ALIGNMENTS = { leading: 'start', center: 'center', trailing: 'end' } as const

export function flowAlignmentOf(alignment: TextAlignment): FlowAlignment {
  return FLOW_ALIGNMENTS[alignment]
}

interface Line<Placed> {
  readonly items: { readonly box: Placed; readonly start: number }[]
  length: number
  thickness: number
}

/** Places boxes one after another, in rows or in columns. */
export function flowBoxes<Placed extends Box>(boxes: readonly Placed[], options: FlowOptions = {}): Flow<Placed> {
  const { paddings = zeroInsets, spacings = [], justifyContent = 'start', alignItems = 'start' } = options
  const isRow = options.direction !== 'column'
  const [along, across] = isRow ? (['width', 'height'] as const) : (['height', 'width'] as const)
  const padded = { width: paddings.left + paddings.right, height: paddings.top + paddings.bottom }
  const limit = (options.wrap === 'wrap' && (isRow ? options.maxWidth : options.maxHeight)) || Infinity

  const lines: Line<Placed>[] = []
  for (const [index, box] of boxes.entries()) {
    let line = lines.at(-1)
    let start = (line?.length ?? 0) + (spacings[index - 1] ?? 0)
    if (!line || start + box.bounds[along] + padded[along] > limit) {
      line = { items: [], length: 0, thickness: 0 }
      lines.push(line)
      start = 0
    }
    line.items.push({ box, start })
    line.length = start + box.bounds[along]
    line.thickness = Math.max(line.thickness, box.bounds[across])
  }

  const longest = Math.max(0, ...lines.map(line => line.length))
  const placed: Placed[] = []
  let depth = 0
  for (const [index, { items, length, thickness }] of lines.entries()) {
    if (index > 0) depth += options.lineSpacing ?? 0
    for (const { box, start } of items) {
      const a = start + (longest - length) * SHARE_OF_FREE_ROOM[justifyContent]
      const b = depth + (thickness - box.bounds[across]) * SHARE_OF_FREE_ROOM[alignItems]
      placed.push(moveTo(box, paddings.left + (isRow ? a : b), paddings.top + (isRow ? b : a)))
    }
    depth += thickness
  }
  return {
    boxes: placed,
    width: padded.width + (isRow ? longest : depth),
    height: padded.height + (isRow ? depth : longest),
  }
}

/** Two boxes side by side, together in the middle of the area, and each halfway down it. */
export function centeredRow<Left extends Box, Right extends Box>(
  left: Left,
  gap: number,
  right: Right,
  area: Size,
): [Left, Right] {
  const x = (area.width - (left.bounds.width + gap + right.bounds.width)) / 2
  return [centerVertically(left, x, area), centerVertically(right, x + left.bounds.width + gap, area)]
}
