import type { Insets } from './insets'
import type { Point } from './point'
import type { Rect } from './rect'

/**
 * Carries geometry between the sheet and a canonical frame in which a layout grows downwards, so that one rule serves
 * every direction. The t half maps into the canonical frame, the r half back; all six keep the other fields.
 */
export interface Transposer {
  readonly tPoint: <T extends Point>(point: T) => T
  readonly tRect: <T extends Rect>(rect: T) => T
  readonly tInsets: <T extends Insets>(insets: T) => T
  readonly rPoint: <T extends Point>(point: T) => T
  readonly rRect: <T extends Rect>(rect: T) => T
  readonly rInsets: <T extends Insets>(insets: T) => T
}

/** One direction of a transposer. */
interface Mapping {
  readonly point: <T extends Point>(point: T) => T
  readonly rect: <T extends Rect>(rect: T) => T
  readonly insets: <T extends Insets>(insets: T) => T
}

function transposerOf(into: Mapping, back: Mapping = into): Transposer {
  return Object.freeze({
    tPoint: into.point,
    tRect: into.rect,
    tInsets: into.insets,
    rPoint: back.point,
    rRect: back.rect,
    rInsets: back.insets,
  })
}

export const identityTransposer: Transposer = transposerOf({
  point: p => p,
  rect: r => r,
  insets: i => i,
})

export const mirroringXTransposer: Transposer = transposerOf({
  point: p => ({ ...p, x: -p.x }),
  rect: r => ({ ...r, x: -r.x - r.width }),
  insets: i => ({ ...i, left: i.right, right: i.left }),
})

export const mirroringYTransposer: Transposer = transposerOf({
  point: p => ({ ...p, y: -p.y }),
  rect: r => ({ ...r, y: -r.y - r.height }),
  insets: i => ({ ...i, top: i.bottom, bottom: i.top }),
})

export const swappingXYTransposer: Transposer = transposerOf({
  point: p => ({ ...p, x: p.y, y: p.x }),
  rect: r => ({ ...r, x: r.y, y: r.x, width: r.height, height: r.width }),
  insets: i => ({ ...i, left: i.top, top: i.left, right: i.bottom, bottom: i.right }),
})

export const halfTurnTransposer: Transposer = transposerOf({
  point: p => ({ ...p, x: -p.x, y: -p.y }),
  rect: r => ({ ...r, x: -r.x - r.width, y: -r.y - r.height }),
  insets: i => ({ ...i, left: i.right, top: i.bottom, right: i.left, bottom: i.top }),
})

/** What grows to the right in the sheet grows downwards in the canonical frame. */
export const quarterTurnTransposer: Transposer = transposerOf(
  {
    point: p => ({ ...p, x: -p.y, y: p.x }),
    rect: r => ({ ...r, x: -r.y - r.height, y: r.x, width: r.height, height: r.width }),
    insets: i => ({ ...i, left: i.bottom, top: i.left, right: i.top, bottom: i.right }),
  },
  {
    point: p => ({ ...p, x: p.y, y: -p.x }),
    rect: r => ({ ...r, x: r.y, y: -r.x - r.width, width: r.height, height: r.width }),
    insets: i => ({ ...i, left: i.top, top: i.right, right: i.bottom, bottom: i.left }),
  },
)

/** What grows to the left in the sheet grows downwards in the canonical frame. */
export const reverseQuarterTurnTransposer: Transposer = reverseTransposer(quarterTurnTransposer)

export function reverseTransposer(transposer: Transposer): Transposer {
  const { tPoint, tRect, tInsets, rPoint, rRect, rInsets } = transposer
  return { tPoint: rPoint, tRect: rRect, tInsets: rInsets, rPoint: tPoint, rRect: tRect, rInsets: tInsets }
}

/** Goes through the transposers in turn on the way in, and in the opposite order on the way back. */
export function composeTransposers(...transposers: readonly Transposer[]): Transposer {
  return {
    tPoint: point => transposers.reduce((p, transposer) => transposer.tPoint(p), point),
    tRect: rect => transposers.reduce((r, transposer) => transposer.tRect(r), rect),
    tInsets: insets => transposers.reduce((i, transposer) => transposer.tInsets(i), insets),
    rPoint: point => transposers.reduceRight((p, transposer) => transposer.rPoint(p), point),
    rRect: rect => transposers.reduceRight((r, transposer) => transposer.rRect(r), rect),
    rInsets: insets => transposers.reduceRight((i, transposer) => transposer.rInsets(i), insets),
  }
}
