import { isPointNear, type Point, pointOf } from '../../basics/geometry/point'
import { type Vector, vectorFor } from '../../basics/geometry/vector'
import type { DragDropSession } from '../../editing/context/dragDropSession'
import type { EditContext, EditSession, PointerTarget } from '../../editing/context/editContext'
import { isPointerTargetLocked } from '../../editing/context/lockedObjects'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import type { RequestHandler, RequestHandlingOptions } from './requestHandler'

type DragSource = DragDropSession['source']

export type DragSessionOf<Source extends DragSource> = Extract<DragDropSession, { readonly source: Source }>

/** The session, if it is a drag of that source. */
export function dragSessionOf<Source extends DragSource>(
  session: EditSession | null,
  source: Source,
): DragSessionOf<Source> | null {
  return session?.kind === 'drag-drop' && session.source === source ? (session as DragSessionOf<Source>) : null
}

interface DragWay {
  readonly startPoint: Point
  readonly currentPoint: Point
}

/** How every drag begins. */
export function dragStartedAt(point: Point): DragWay & { readonly kind: 'drag-drop' } {
  return { kind: 'drag-drop', startPoint: pointOf(point), currentPoint: pointOf(point) }
}

export function dragOffsetOf({ startPoint, currentPoint }: DragWay): Vector {
  return vectorFor(currentPoint, startPoint)
}

/** What one request of a drag has to go by. */
export type DragStep = RequestHandlingOptions & {
  readonly context: EditContext
  readonly sheetFigure: SheetFigure
  readonly point: Point
}

type Session<Source extends DragSource> = DragSessionOf<Source> & DragWay

/** What is particular about dragging one sort of handle or object. */
export interface DragGesture<Source extends DragSource> {
  readonly source: Source
  /** The session that starts on an unlocked target; null for a target that isn't this gesture's. */
  lift(target: PointerTarget, step: DragStep): Session<Source> | null
  /** Is given the session with its new `currentPoint`. Null ends it. */
  drag(session: Session<Source>, step: DragStep): Session<Source> | null
  /** For when the pointer has left the viewport. */
  dragOut?(session: Session<Source>): Session<Source>
  /** What changes. Null, or the sheet as it was, ends the session without a change. */
  drop(session: Session<Source>, step: DragStep): (Pick<EditContext, 'sheet'> & Partial<EditContext>) | null
}

/**
 * The course of a drag: lifted, dragged, and then dropped or cancelled. After a drop that changed the sheet the session
 * stays, committed, so that its preview shows until the layout has caught up.
 */
export function makeDragRequestHandler<Source extends DragSource>(gesture: DragGesture<Source>): RequestHandler {
  return (request, context, options) => {
    const { sheetFigure } = options
    const { editSession, pointerTarget } = context
    const withSession = (session: EditSession | null): EditContext => ({ ...context, editSession: session })

    if (!editSession) {
      if (request.kind !== 'lift' || !sheetFigure || !pointerTarget) return context
      if (isPointerTargetLocked(pointerTarget, options.lockedObjects)) return context
      const started = gesture.lift(pointerTarget, { ...options, context, sheetFigure, point: pointOf(request) })
      return started ? withSession(started) : context
    }

    const session = dragSessionOf(editSession, gesture.source) as Session<Source> | null
    if (!session || session.committed) return context
    if (request.kind === 'tap' || request.kind === 'dragEnd') return withSession(null)
    if (request.kind === 'dragOut') return gesture.dragOut ? withSession(gesture.dragOut(session)) : context
    if (!sheetFigure || (request.kind !== 'lift' && request.kind !== 'drag' && request.kind !== 'drop')) return context

    const step: DragStep = { ...options, context, sheetFigure, point: pointOf(request) }
    if (request.kind !== 'drop') return withSession(gesture.drag({ ...session, currentPoint: step.point }, step))
    // A finger lifts a handle by touching it, and never hits its very middle.
    const wasOnlyTouched = request.pointerType !== 'mouse' && isPointNear(session.currentPoint, session.startPoint)
    const change = wasOnlyTouched ? null : gesture.drop(session, step)
    if (!change || change.sheet.revisionId === context.sheet.revisionId) return withSession(null)
    return { ...context, editSession: { ...session, committed: true }, ...change }
  }
}

/**
 * For the end of a chain that may take over in the middle of a drag which it doesn't know. The drag ends with the
 * pointer, without a change: left alone, it would keep its preview and be carried on by the next one.
 */
export function makeRequestHandlerForEndingForeignDrags(): RequestHandler {
  return ({ kind }, context) =>
    (kind === 'drop' || kind === 'dragEnd') && isRunningDrag(context.editSession)
      ? { ...context, editSession: null }
      : context
}

export function isRunningDrag(session: EditSession | null): boolean {
  return session?.kind === 'drag-drop' && !session.committed
}
