/*
 * Draws the beginning of a topic's notes as text on a tinted cell, at least 200 wide and otherwise
 * as wide as the content above it. The text is measured first, then stacked, then framed; null
 * from an earlier step passes through the later ones.
 */
import { insetsOf } from '../../../basics/geometry/insets'
import type { TopicModelAttributes } from '../../../layout/figures/topicFigure'
import { lineStartOf } from '../../../toolkit/text/direction'
import { NotesDisplay } from '../../../toolkit/vocabulary/topicContent/infoItems'
import { type StackView, stackViewsVertically } from '../stacking'
import { type CellOptions, LEAST_CELL_WIDTH, makeSubContentCellView } from './cell'
import { makeSubContentTextView, type TextLineOptions } from './textLine'

const PADDINGS = insetsOf(12, 8)
const PADDINGS_AT_SIDES = PADDINGS.left + PADDINGS.right
const MAXIMUM_LINES = 5

export interface SubContentOptions extends Pick<TextLineOptions, 'layoutInstruments'> {
  readonly viewAttributes: TextLineOptions['viewAttributes'] & CellOptions['viewAttributes']
  /** The width of what stands above. */
  readonly siblingContentWidth: number
}

/** The beginning of the notes, for topics that show them as text. */
export function makeTopicNotesBlockView(
  topicId: string,
  { notes, notesDisplay }: Pick<TopicModelAttributes, 'notes' | 'notesDisplay'>,
  { viewAttributes, layoutInstruments, siblingContentWidth }: SubContentOptions,
): StackView | null {
  // Text of nothing but white space gets past this check; trimmed, it is empty, and the text view,
  // the stack and the cell all become null.
  if (notesDisplay !== NotesDisplay.Block || !notes?.text) return null
  // Content 300 wide leaves 300 - 24 = 276 for the text; content narrower than 200 leaves 176.
  const textWidth = Math.max(siblingContentWidth, LEAST_CELL_WIDTH) - PADDINGS_AT_SIDES
  const shownText = notes.text.trim()
  const textAlignment = lineStartOf(shownText)
  const text = makeSubContentTextView(topicId, shownText, {
    viewIdKey: 'topic-notes',
    textAlignment,
    maxWidth: textWidth,
    minWidth: LEAST_CELL_WIDTH - PADDINGS_AT_SIDES,
    maxLines: MAXIMUM_LINES,
    viewAttributes,
    layoutInstruments,
  })
  // Without the preferred width the stack would shrink to a short text, and right-aligned notes
  // would stand at the left padding.
  const content = stackViewsVertically([{ view: text }], { align: textAlignment, preferredWidth: textWidth })
  const cell = makeSubContentCellView(content, textWidth + PADDINGS_AT_SIDES, {
    cellPaddings: PADDINGS,
    viewAttributes,
  })
  // The fixed id is how the notes are found again in the drawn node. The minimum is set anew
  // because the one of the cell grows with the measured text.
  return cell && { ...cell, id: idOfTopicNotes(topicId), minimumWidth: LEAST_CELL_WIDTH }
}

export const idOfTopicNotes = (topicId: string): string => `topic-notes:${topicId}`
