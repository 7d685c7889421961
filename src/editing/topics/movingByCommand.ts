import type { SingleTopicMoveOptions } from '../../document/repository/moves/topicMove'
import type { SheetView } from '../../document/views/sheetView'
import type { ExecutorFactory } from '../context/executor'
import { hasBranchesLocked } from '../context/lockedBranches'
import { plainTopicsOf } from '../context/selections'
import { topicOf } from '../context/sheetChanges'

/** A move as the host's outline asks for it, all by topic ids. The first of `src`, `dest` and `toFloating` counts. */
export type TopicMove = {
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
  const mover = destination && topicOf(context.sheet, movedId)?.asMovable(destination)
  if (!mover || hasBranchesLocked([movedId], options)) return null
  return () => ({ ...context, sheet: mover.move().ownerSheet })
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
