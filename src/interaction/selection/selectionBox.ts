/*
 * Runs the drag that selects topics with a box, and draws the box. A lift stores a session with
 * the start point and the selection of that moment; every drag then computes the selection afresh
 * and moves the session's current point. A drop or the end of the drag removes just the session,
 * so the last computed selection stays. The composer reads the same session for the two corners of
 * the box.
 */
import { inset, insetsOf } from '../../basics/geometry/insets'
import { pathForRect } from '../../basics/geometry/path'
import { type Point, pointOf } from '../../basics/geometry/point'
import { boundsOfPoints } from '../../basics/geometry/rect'
import { unique } from '../../basics/lists'
import type { DragDropSession } from '../../editing/context/dragDropSession'
import type { EditContext, EditSession } from '../../editing/context/editContext'
import type { PointerRequest } from '../../editing/context/editRequest'
import { isTopicUnselectable } from '../../editing/context/lockedObjects'
import { selectedTopicsFrom } from '../../editing/context/selections'
import { topicNodesIntersectingWithRect } from '../../layout/queries/topicsInRect'
import type { ShapeView } from '../../toolkit/view/viewRecord'
import { scaleFactorForReversedZooming } from '../../toolkit/viewport/viewportMetrics'
import { dragSessionOf, dragStartedAt } from '../handling/dragGesture'
import type { RequestHandler, RequestHandlingOptions } from '../handling/requestHandler'
import type { SupportingViewComposer } from '../handling/supportingViews'
import { SelectionOutlineColor } from '../supportingViews/outlines'
import { toggleMembers } from './selectionExtensions'

/**
 * Picks the box sessions by the field that they have in common, whatever their source.
 */
type SelectionBoxSession = Extract<DragDropSession, { readonly originalSelection: unknown }>

export interface SelectionBoxOptions {
  /** Selected topics inside the box leave the selection, and the others stay. */
  readonly preferToggleSelection?: boolean
}

/** A drag over the empty map selects the topics that its box touches; one inside a zone, only those of the zone. */
export function makeRequestHandlerForSelectingMultipleTopicsByDraggingSelectionBox({
  preferToggleSelection = false,
}: SelectionBoxOptions = {}): RequestHandler {
  return (request, context, options) => {
    // A lift that another handler has already answered with a session is left to it.
    if (request.kind === 'lift') return context.editSession ? context : startBoxOnMap(context, request)
    const session = selectionBoxSessionOf(context.editSession)
    if (!session) return context
    if (request.kind === 'drop' || request.kind === 'dragEnd') return { ...context, editSession: null }
    if (request.kind !== 'drag') return context
    // The box reaches to the request's point, because the session still holds the point of the
    // previous drag.
    const topics = topicsSelectedBySelectionBox(context, request, { ...options, preferToggleSelection })
    // `noReveal` keeps the map from scrolling to the topics while the box grows. A box that
    // selects nothing clears the selection.
    return {
      ...context,
      editSession: { ...session, currentPoint: pointOf(request) },
      selection: topics.length > 0 ? { kind: 'topics', topics, noReveal: true } : null,
    }
  }
}

/** The empty cells of a matrix count as empty map. The handler above takes the box from there. */
export function makeRequestHandlerForStartingBoxedTopicSelectionInMatrixes(): RequestHandler {
  // Clearing the pointer target makes the start look like one on empty map, so the session gets
  // the source `none`.
  return (request, context) =>
    request.kind === 'lift' && !context.editSession && context.pointerTarget?.kind === 'matrix-cell'
      ? startBoxOnMap({ ...context, pointerTarget: null }, request)
      : context
}

function startBoxOnMap(context: EditContext, point: Point): EditContext {
  const { pointerTarget, selection } = context
  // Kept for toggling, which must start from this selection on every drag: measured against the
  // current one, a topic inside the box would flip with each movement.
  const box = { ...dragStartedAt(point), originalSelection: selection }
  if (!pointerTarget) return { ...context, editSession: { ...box, source: 'none' } }
  // Other targets start no box, nor does a zone's body while zones are selected.
  if (pointerTarget.kind !== 'zone-body' || selection?.kind === 'zones') return context
  const editSession: EditSession = { ...box, source: 'topic-box-selection-within-zone', zoneId: pointerTarget.id }
  return { ...context, pointerTarget: null, editSession }
}

function selectionBoxSessionOf(session: EditSession | null): SelectionBoxSession | null {
  return dragSessionOf(session, 'none') ?? dragSessionOf(session, 'topic-box-selection-within-zone')
}

/** With Control or Shift, what the box has once touched stays selected. */
export function topicsSelectedBySelectionBox(
  { editSession, selection }: EditContext,
  request: PointerRequest,
  { sheetFigure, lockedObjects, preferToggleSelection }: RequestHandlingOptions & SelectionBoxOptions,
): readonly string[] {
  const session = selectionBoxSessionOf(editSession)
  if (!session) return []
  // A box begun on the empty map has no zone, and its topics aren't restricted.
  const zone = session.source === 'none' ? undefined : sheetFigure?.zoneFigureByZoneId.get(session.zoneId)
  const box = boundsOfPoints(session.startPoint, request)
  const hits = sheetFigure
    ? topicNodesIntersectingWithRect(box, sheetFigure, zone?.modelAttributes.associatedTopics)
    : []
  // The current selection already holds what earlier drags have hit. With Shift, a box that
  // touched a and b and then shrinks to b still yields both.
  const kept = request.ctrl || request.shift ? selectedTopicsFrom(selection) : []
  // Toggling turns an original selection of [a, b] and hits of [b, c] into [a, c]; the modifier
  // keys play no part in it.
  const topics = preferToggleSelection
    ? toggleMembers(selectedTopicsFrom(session.originalSelection), hits)
    : unique([...kept, ...hits])
  // The locks are applied last, so they also remove topics that were kept or selected before the
  // drag.
  return topics.filter(id => !isTopicUnselectable(id, lockedObjects))
}

export function makeSupportingViewComposerForSelectionBox(): SupportingViewComposer {
  return ({ editSession, zoomScale = 1 }) => {
    const session = selectionBoxSessionOf(editSession)
    const lineWidth = scaleFactorForReversedZooming(zoomScale)
    return session ? { views: [makeSelectionBoxView(session.startPoint, session.currentPoint, lineWidth)] } : {}
  }
}

export const SelectionBoxViewId = 'multi-selection-box'

export function makeSelectionBoxView(startPoint: Point, currentPoint: Point, lineWidth: number): ShapeView {
  const box = boundsOfPoints(startPoint, currentPoint)
  // The frame is larger than the box by one line width on each side, which leaves room for the
  // stroke, and the path starts that much further in to make up for it. With a line width of 2, a
  // box at x 100 that is 50 wide gets a frame at 98 that is 54 wide, and its path starts at 2,
  // which is 100 again.
  return {
    id: SelectionBoxViewId,
    type: 'shape',
    path: pathForRect({ ...box, x: lineWidth, y: lineWidth }),
    fillColor: { ...SelectionOutlineColor, a: 0.1 },
    strokeColor: { ...SelectionOutlineColor, a: 0.5 },
    lineWidth,
    lineCap: 'square',
    ...inset(box, insetsOf(-lineWidth)),
  }
}
