import type { Node } from 'prosemirror-model'
import { type EditorState, TextSelection } from 'prosemirror-state'
import { clamp } from '../../../basics/numbers'
import { linesOf, type PlacedLine } from './lines'

// The editor's callers count characters of the document text. The library's positions also count the edges of nodes.

/** From a start up to an end, in characters of the document text. */
export type OffsetRange = readonly [start: number, end: number]

/** Every line ends with a line feed. A line break is one too, and a picture is one character. */
export function documentTextOf(doc: Node): string {
  return `${doc.textBetween(0, doc.content.size, '\n')}\n`
}

/** An offset outside the text counts as its nearest end. */
export function positionAt(doc: Node, offset: number): number {
  const line = lastLine(doc, each => each.offset <= offset)
  return line.position + within(line, offset - line.offset)
}

/** A position between lines counts as the end of the line before it. */
export function offsetAt(doc: Node, position: number): number {
  const line = lastLine(doc, each => each.position <= position)
  return line.offset + within(line, position - line.position)
}

export function selectedRangeOf({ doc, selection }: Pick<EditorState, 'doc' | 'selection'>): OffsetRange {
  return [offsetAt(doc, selection.from), offsetAt(doc, selection.to)]
}

export function selectionOf(doc: Node, [start, end]: OffsetRange): TextSelection {
  return TextSelection.create(doc, positionAt(doc, start), positionAt(doc, end))
}

/** Whether the range has some of the line. One that only ends at the line's start has none. */
export function touchesLine([start, end]: OffsetRange, { offset, node }: PlacedLine): boolean {
  return start <= offset + node.content.size && (offset < end || offset === start)
}

function lastLine(doc: Node, isReached: (line: PlacedLine) => boolean): PlacedLine {
  return linesOf(doc).reduce((last, line) => (isReached(line) ? line : last))
}

const within = (line: PlacedLine, distance: number) => clamp(distance, 0, line.node.content.size)
