/*
 * Finds the comment badge under the pointer and turns taps into opening, selecting or starting a
 * thread. The hit tester yields a custom target of kind 'comment', and the request handlers read
 * it back from the context's pointer target, so hit testing has to run before them. Inserting
 * answers 'tap' and opening answers 'singleTap'; a flag in the pointer target keeps one click from
 * doing both. Writing and showing threads is left to the action handler.
 */
import { type Point, translate } from '../../basics/geometry/point'
import { isPointInside, rectCenteredAt } from '../../basics/geometry/rect'
import { vectorFor } from '../../basics/geometry/vector'
import type { EditContext, PointerTarget } from '../../editing/context/editContext'
import type { ExecutorFactory } from '../../editing/context/executor'
import type { HitTester } from '../../interaction/handling/hitTesting'
import type { RequestHandler, RequestHandlingOptions } from '../../interaction/handling/requestHandler'
import { topicNodesIntersectingWithRect } from '../../layout/queries/topicsInRect'
import { centerOfBadge } from './badges'
import type { RenderCommentThread } from './shownThreads'

/** What the page does about comments when a gesture asks for it. */
export interface CollaborativeActionHandler {
  /**
   * The id has to come back at once, since the next context's pointer target is built from it.
   */
  handleInsertCommentThreadAction(action: {
    readonly kind: 'insert-comment-thread'
    readonly parentTopicId: string | undefined
    /**
     * Relative to the parent topic's anchor point if that topic has a figure, otherwise the
     * unchanged content position.
     */
    readonly position: Point
  }): { readonly commentThreadId: string }
  /** For whoever opens a drag of a badge, at its end. */
  handleMoveCommentThreadAction(action: unknown): void
  handleOpenCommentThreadAction(action: { readonly kind: 'open-comment-thread'; readonly threadId: string }): void
}

export type CommentOptions = RequestHandlingOptions & { readonly commentThreads?: readonly RenderCommentThread[] }

/** In content coordinates: it doesn't follow the zoom, as the badge does. */
const HIT_SIZE = { width: 40, height: 30 }

export function makeHitTesterForComment(): HitTester {
  return {
    testOthers({ point, sheetFigure, options }) {
      const { commentThreads = [] }: CommentOptions = options
      // Where hit areas overlap, the thread earlier in the list wins. A thread for which no centre
      // is found can't be hit.
      const hit = commentThreads.find(thread => {
        const center = centerOfBadge(thread, sheetFigure)
        return center && isPointInside(point, rectCenteredAt(center, HIT_SIZE))
      })
      return hit ? { kind: 'custom', customKind: 'comment', data: { commentThreadId: hit.id } } : null
    },
  }
}

export function makeRequestHandlerForOpeningCommentBySingleTapping(
  handler: CollaborativeActionHandler,
): RequestHandler {
  return (request, context, { sheetFigure }) => {
    const target = commentOf(context.pointerTarget)
    // Right after an insertion the edit session is already null, so only `justInserted` stops the
    // 'singleTap' of that same click from opening the new thread.
    if (request.kind === 'singleTap' && sheetFigure && !context.editSession && target && !target.justInserted) {
      handler.handleOpenCommentThreadAction({ kind: 'open-comment-thread', threadId: target.threadId })
    }
    return context
  }
}

export function makeRequestHandlerForSelectingCommentsWhenReaching(): RequestHandler {
  // Reaching a place without a badge clears the selection with null, whereas missing
  // `commentThreads` leaves the context as it was.
  return (request, context, { commentThreads }: CommentOptions) =>
    request.kind === 'reach' && commentThreads
      ? { ...context, selectedCommentThreadId: commentOf(context.pointerTarget)?.threadId ?? null }
      : context
}

export function makeRequestHandlerForInsertingCommentsBySingleTapping(
  collaborativeActionHandler: CollaborativeActionHandler,
): RequestHandler {
  return (request, context, options) => {
    if (request.kind !== 'tap') return context
    const { zoomScale = 1 } = options
    // The pointer is at the bubble's tip, 10 from the left of its box and 26 from the top.
    const fromTip = { x: (HIT_SIZE.width / 2 - 10) / zoomScale, y: (HIT_SIZE.height / 2 - 26) / zoomScale }
    const position = translate({ x: request.x, y: request.y }, fromTip)
    return makeExecutorForInsertingComment(context, { ...options, position, collaborativeActionHandler })?.() ?? context
  }
}

/** Starts a thread on the topic at the position, or on the sheet where there is none. */
const makeExecutorForInsertingComment: ExecutorFactory<
  void,
  { readonly position: Point; readonly collaborativeActionHandler: CollaborativeActionHandler }
> = (context, { sheetFigure, position, collaborativeActionHandler }) => {
  const { editSession } = context
  // Null makes the calling handler return its context unchanged, so a tap outside comment creation
  // inserts nothing.
  if (!sheetFigure || editSession?.kind !== 'custom' || editSession.customKind !== 'comment-creation') return null
  return (): EditContext => {
    // The small square starts at the position with its corner. Of several topics it meets, the
    // first one returned becomes the parent.
    const [parentTopicId] = topicNodesIntersectingWithRect({ ...position, width: 3, height: 3 }, sheetFigure)
    const parent = parentTopicId === undefined ? undefined : sheetFigure.topicFigureByTopicId.get(parentTopicId)
    const { commentThreadId } = collaborativeActionHandler.handleInsertCommentThreadAction({
      kind: 'insert-comment-thread',
      parentTopicId,
      position: parent ? vectorFor(position, parent.anchorPoint) : position,
    })
    const data = { commentThreadId, justInserted: true }
    return {
      ...context,
      editSession: null,
      selection: null,
      pointerTarget: { kind: 'custom', customKind: 'comment', data },
    }
  }
}

function commentOf(target: PointerTarget | null): { readonly threadId: string; readonly justInserted: boolean } | null {
  if (target?.kind !== 'custom' || target.customKind !== 'comment') return null
  // The data of a custom target is unchecked, so an id that isn't a string counts as no comment.
  // Targets from the hit tester carry no `justInserted` and read as false.
  const { commentThreadId, justInserted } = target.data
  return typeof commentThreadId === 'string' ? { threadId: commentThreadId, justInserted: justInserted === true } : null
}
