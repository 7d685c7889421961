import type { AffineTransform } from '../../basics/geometry/affineTransform'
import { type Path, type PathCommand, transformPath } from '../../basics/geometry/path'
import { bottomLeftOf, bottomRightOf, type Rect, topLeftOf, topRightOf } from '../../basics/geometry/rect'

/** Draws one piece of an edge that runs to the right from (x, 0); outside of the shape is above it. */
type EdgePiece = (x: number, length: number) => readonly PathCommand[]

export const scallop: EdgePiece = (x, length) => [
  { cubicTo: { x: x + length, y: 0 }, cp1: { x: x + length / 4, y: -5 }, cp2: { x: x + (length * 3) / 4, y: -5 } },
]

export const wave: EdgePiece = (x, length) => [
  { quadTo: { x: x + length / 2, y: 0 }, cp: { x: x + length / 4, y: -2.5 } },
  { quadTo: { x: x + length, y: 0 }, cp: { x: x + (length * 3) / 4, y: 2.5 } },
]

export const sag: EdgePiece = (x, length) => [{ quadTo: { x: x + length, y: 0 }, cp: { x: x + length / 2, y: 5 } }]

/** Pieces are as near to this length as fits the edge, and not shorter unless the whole edge is. */
const PIECE_LENGTH = 40

// Exact quarter turns, clockwise on screen.
const turns = {
  none: { a: 1, b: 0, c: 0, d: 1 },
  quarter: { a: 0, b: 1, c: -1, d: 0 },
  half: { a: -1, b: 0, c: 0, d: -1 },
  threeQuarters: { a: 0, b: -1, c: 1, d: 0 },
} satisfies Record<string, Omit<AffineTransform, 'tx' | 'ty'>>

/** The rect with edges made of pieces, clockwise from its top-left corner. */
export function pathWithEdgesOf(piece: EdgePiece, rect: Rect): Path {
  const sides = [
    { corner: topLeftOf(rect), turn: turns.none, length: rect.width },
    { corner: topRightOf(rect), turn: turns.quarter, length: rect.height },
    { corner: bottomRightOf(rect), turn: turns.half, length: rect.width },
    { corner: bottomLeftOf(rect), turn: turns.threeQuarters, length: rect.height },
  ]
  return [
    { moveTo: topLeftOf(rect) },
    ...sides.flatMap(({ corner, turn, length }) =>
      transformPath(edgeOf(piece, length), { ...turn, tx: corner.x, ty: corner.y }),
    ),
    'close',
  ]
}

function edgeOf(piece: EdgePiece, length: number): Path {
  const count = Math.max(1, Math.floor(length / PIECE_LENGTH))
  const pieceLength = length / count
  return Array.from({ length: count }, (_, index) => piece(index * pieceLength, pieceLength)).flat()
}
