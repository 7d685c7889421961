import { px } from '../styles/classNames'

/** The side of the anchor on which the panel lies, and the edge along that side at which the two line up. */
export type Placement =
  `${'left' | 'right'}-${'top' | 'center' | 'bottom'}` | `${'top' | 'bottom'}-${'left' | 'center' | 'right'}`

export interface PopoverStyle {
  readonly top: string
  readonly left: string
  readonly transform?: string
}

type Box = Pick<DOMRect, 'left' | 'top' | 'width' | 'height'>

/** How far along the anchor, and along the panel, the point lies at which they line up. */
const shares: Readonly<Record<string, number>> = { left: 0, top: 0, center: 0.5, right: 1, bottom: 1 }

/** Where the panel stands in its layer. Both boxes are in client pixels; the offset is the gap to the anchor. */
export function calculatePopoverStyle(anchor: Box, placement: Placement, offset: number, layer: Box): PopoverStyle {
  const [side, align = ''] = placement.split('-')
  const share = shares[align] ?? 0
  const isBefore = side === 'left' || side === 'top'
  const across = (start: number, length: number) =>
    isBefore ? { at: start - offset, back: 1 } : { at: start + length + offset, back: 0 }
  const along = (start: number, length: number) => ({ at: start + share * length, back: share })

  const isBeside = side === 'left' || side === 'right'
  const x = (isBeside ? across : along)(anchor.left - layer.left, anchor.width)
  const y = (isBeside ? along : across)(anchor.top - layer.top, anchor.height)
  const transform = translation(-100 * x.back, -100 * y.back)
  return { top: px(y.at), left: px(x.at), ...(transform && { transform }) }
}

function translation(x: number, y: number): string {
  if (x && y) return `translate(${x}%, ${y}%)`
  if (x) return `translateX(${x}%)`
  return y ? `translateY(${y}%)` : ''
}
