import type { Mark, MarkType, Node } from 'prosemirror-model'
import { linesOf } from './lines'
import { type OffsetRange, touchesLine } from './offsets'
import { isTextStyle, markTypes, type TextStyle } from './schema'

/** A run of one line whose characters have the same marks. */
export interface Piece {
  readonly start: number
  readonly end: number
  readonly marks: readonly Mark[]
}

/** Those that have a character in the range, whole. */
export function piecesIn(doc: Node, range: OffsetRange = [0, Infinity]): Piece[] {
  const pieces: Piece[] = []
  for (const line of linesOf(doc)) {
    if (!touchesLine(range, line)) continue
    line.node.forEach(({ nodeSize, marks }, distance) => {
      const start = line.offset + distance
      const end = start + nodeSize
      if (Math.max(start, range[0]) < Math.min(end, range[1])) pieces.push({ start, end, marks })
    })
  }
  return pieces
}

/** The styles that any of the range's pieces or lines has. Of lists in lists, the innermost counts. */
export function stylesIn(doc: Node, range: OffsetRange): TextStyle[] {
  const ofPieces = piecesIn(doc, range).flatMap(({ marks }) => marks.map(mark => mark.type.name))
  const ofLines = linesOf(doc).flatMap(line => (touchesLine(range, line) && line.lists.at(-1)?.style) || [])
  return [...new Set([...ofPieces, ...ofLines])].filter(isTextStyle)
}

/** The unbroken run of text with that mark in which the offset lies, or at whose edge. */
export function markRangeAt(doc: Node, type: MarkType, offset: number): OffsetRange | null {
  let run: OffsetRange | null = null
  for (const { start, end, marks } of piecesIn(doc)) {
    if (!type.isInSet(marks)) continue
    if (run && run[1] === start) run = [run[0], end]
    else if (start <= offset) run = [start, end]
  }
  return run && offset <= run[1] ? run : null
}

export function linkTargetOf({ marks }: Piece): string | null {
  return markTypes.href.isInSet(marks)?.attrs.href ?? null
}
