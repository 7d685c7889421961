import type { SingleTopicMoveOptions } from '../../document/repository/moves/topicMove'
import type { SheetView } from '../../document/views/sheetView'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import type { ExecutorFactory } from '../context/executor'
import { hasBranchesLocked } from '../context/lockedBranches'
import { plainTopicsOf } from '../context/selections'
import { topicOf } from '../context/sheetChanges'
import { adjustInsertedChildTopics, adjustRemovedChildTopics } from './insertedTopics'

/** A move as the host's outline asks for it, all by topic ids. The first of `src`, `dest` and `toFloating` counts. */
export interface TopicMove {
  /** Becomes the last child of the selected topic. */
  readonly src?: string | null
  /** Takes the selected topic as a child. */
  readonly dest?: string | null
  readonly toFloating?: boolean
  readonly after?: string | null
  /** Among the floating topics only. */
  readonly before?: string | null
}

/** Moves the one selected topic, or another one below it. */
export const makeExecutorForMovingTopic: ExecutorFactory<void, TopicMove> = (context, options) => {
  const [selectedId, ...others] = plainTopicsOf(context.selection) ?? []
  if (selectedId === undefined || others.length > 0 || !topicOf(context.sheet, selectedId)) return null
  const movedId = options.src || selectedId
  const destination = destinationOf(options, selectedId, context.sheet)
  if (!destination || !topicOf(context.sheet, movedId)?.asMovable(destination)) return null
  if (hasBranchesLocked([movedId], options)) return null
  return () => ({ ...context, sheet: movedTo(destination, context.sheet, movedId, options.sheetFigure) })
}

function movedTo(
  destination: SingleTopicMoveOptions,
  before: SheetView,
  id: string,
  sheetFigure: SheetFigure | null | undefined,
): SheetView {
  const moved = topicOf(adjustRemovedChildTopics(before, [id], sheetFigure), id)
    ?.asMovable(destination)
    ?.move()
  if (!moved) return before
  const { parentTopic, ownerSheet } = moved
  if (destination.as === 'detached' || !parentTopic) return ownerSheet
  const placement = destination.after && { after: destination.after.id }
  return adjustInsertedChildTopics(ownerSheet, parentTopic.id, [id], sheetFigure, placement)
}

function destinationOf(move: TopicMove, selectedId: string, sheet: SheetView): SingleTopicMoveOptions | null {
  const selector = (id: string | null | undefined) => (id ? { id } : undefined)
  const after = selector(move.after)
  if (move.src) return { parent: { id: selectedId } }
  if (move.dest) return { parent: { id: move.dest }, after }
  return move.toFloating
    ? { parent: { id: sheet.rootTopic.id }, as: 'detached', after, before: selector(move.before) }
    : null
}
