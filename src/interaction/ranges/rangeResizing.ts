/*
 * Implements the resizing of ranges by their two handles, for boundaries and summaries alike. A
 * RangeKind supplies what differs, and the hit tester, the request handler and the composer are
 * built around it. A hit yields a target that the kind can turn back into an id and an
 * orientation; lifting makes a session from it, dragging renews the bounds in that session, and
 * dropping turns the pointer's position into a new start or end of the range. The sheet stays
 * untouched until the drop.
 */
import type { Point } from '../../basics/geometry/point'
import type { Rect } from '../../basics/geometry/rect'
import type { Size } from '../../basics/geometry/size'
import type { SheetView } from '../../document/views/sheetView'
import type { EditSession, PointerTarget, Selection } from '../../editing/context/editContext'
import type { LockedObject } from '../../editing/context/lockedObjects'
import type { BoundaryFigure } from '../../layout/figures/boundaryFigure'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import type { SummaryFigure } from '../../layout/figures/summaryFigure'
import { scaleFactorForReversedZooming } from '../../toolkit/viewport/viewportMetrics'
import { type DragSessionOf, type DragStep, dragStartedAt, makeDragRequestHandler } from '../handling/dragGesture'
import type { HitTester } from '../handling/hitTesting'
import type { RequestHandler } from '../handling/requestHandler'
import { resizeCursorForDirection } from '../handling/resizeDirections'
import type { SupportingViewComposer } from '../handling/supportingViews'
import {
  defaultHandleViewConfiguration,
  handleHitBounds,
  isPointOnHandle,
  makeHandleViewFactory,
} from '../supportingViews/handles'
import {
  defaultOutlineViewConfiguration,
  outlineRectForBounds,
  scaledOutlineViewConfiguration,
} from '../supportingViews/outlines'
import {
  RANGE_HANDLES,
  type RangeChange,
  type RangeHandle,
  rangeChangeForResizeHandleDrop,
  rangeHandlePosition,
  resizedRangeBounds,
  type ShownRange,
} from './rangeGeometry'

type RangeSource = 'boundary-resize-handle' | 'summary-resize-handle'

/** A handle that is being dragged, and the bounds that its range would get. */
export interface RangeResize {
  /**
   * The id of the boundary or of the summary topic, as it appears in the selection.
   */
  readonly id: string
  readonly orientation: RangeHandle
  readonly bounds: Rect
}

/** All in which the ranges of boundaries and of summaries differ. */
export interface RangeKind {
  readonly source: RangeSource
  /**
   * May include ids that aren't ranges at all; resizableRangeOf sorts them out by returning null.
   */
  selectedIdsOf(selection: Selection | null): readonly string[]
  /** Null for what has no figure or can't be resized. */
  resizableRangeOf(id: string, sheetFigure: SheetFigure): ShownRange | null
  isLocked(id: string, lockedObjects: readonly LockedObject[] | undefined): boolean
  /**
   * Has to be undone by handleOfTarget: what this puts into a target, that one must read back.
   */
  targetOfHandle(id: string, orientation: RangeHandle): PointerTarget
  handleOfTarget(target: PointerTarget | null): { readonly id: string; readonly orientation: string } | null
  /**
   * Has to be undone by resizeOf. The argument way holds either the start of a drag or the whole
   * running session, so the values of the resize must override what it carries.
   */
  sessionOf(way: ReturnType<typeof dragStartedAt>, resize: RangeResize): DragSessionOf<RangeSource>
  resizeOf(session: EditSession | null): RangeResize | null
  /**
   * Undefined when the change can't be made, which cancels the drop.
   */
  move(sheet: SheetView, id: string, change: RangeChange): SheetView | undefined
  /** Whether a handle under the pointer has its cursor while another session runs. */
  readonly keepsCursorInOtherSessions: boolean
}

export function makeHitTesterForRangeHandles(kind: RangeKind, handleSize?: Size): HitTester {
  return {
    testOthers({ input, point, sheetFigure, zoomScale, options }) {
      for (const [id, range] of resizableRanges(kind, input.selection, sheetFigure, options.lockedObjects)) {
        const hitBounds = handleHitBounds(zoomScale, handleSize)
        // The start handle is asked first, so it wins where a small range makes both overlap.
        const handle = RANGE_HANDLES.find(each => isPointOnHandle(point, positionOf(range, each, zoomScale), hitBounds))
        if (handle) return kind.targetOfHandle(id, handle)
      }
      return null
    },
  }
}

export function makeRequestHandlerForResizingRanges(kind: RangeKind): RequestHandler {
  // Used for lifting and for each step of dragging. Null when the range has no figure or can't be
  // resized.
  function sessionAt(way: ReturnType<typeof dragStartedAt>, id: string, orientation: RangeHandle, step: DragStep) {
    // The bounds are reckoned from the range as laid out and not from those in the session, so
    // steps don't add up and moving the pointer back restores the earlier bounds.
    const range = kind.resizableRangeOf(id, step.sheetFigure)
    const bounds = range && resizedRangeBounds(range, orientation, step.point, step.sheetFigure)
    return bounds && kind.sessionOf(way, { id, orientation, bounds })
  }

  return makeDragRequestHandler({
    source: kind.source,
    lift(target, step) {
      const handle = kind.handleOfTarget(target)
      // The kind gives the orientation as a plain string; anything but 'start' is taken for the
      // end.
      return (
        handle &&
        sessionAt(dragStartedAt(step.point), handle.id, handle.orientation === 'start' ? 'start' : 'end', step)
      )
    },
    drag(session, step) {
      const resize = kind.resizeOf(session)
      // The session goes in as way, which preserves what was recorded when the drag started.
      return resize && sessionAt(session, resize.id, resize.orientation, step)
    },
    drop(session, { context, point, sheetFigure }) {
      const resize = kind.resizeOf(session)
      const range = resize && kind.resizableRangeOf(resize.id, sheetFigure)
      // The pointer decides, not the bounds in the session. For children 1 to 3 and the end
      // handle, a pointer that has reached the anchor of child 2 but not that of child 3 gives a
      // rangeEnd of 2.
      const change = range && rangeChangeForResizeHandleDrop(range, resize.orientation, point, sheetFigure)
      const sheet = change && kind.move(context.sheet, resize.id, change)
      // Null if the range stays the same or the move fails, so that no sheet is handed on without
      // a change.
      return sheet ? { sheet } : null
    },
  })
}

export function makeSupportingViewComposerForRangeHandles(
  kind: RangeKind,
  handleViewSize?: Size,
): SupportingViewComposer {
  const configuration = defaultHandleViewConfiguration(handleViewSize)
  return ({ sheetFigure, selection, pointerTarget, editSession, zoomScale = 1, isFocused, lockedObjects }) => {
    if (!sheetFigure) return {}
    const ranges = resizableRanges(kind, selection, sheetFigure, lockedObjects)
    if (ranges.size === 0) return {}
    const makeHandle = makeHandleViewFactory(configuration, scaleFactorForReversedZooming(zoomScale))
    const views = [...ranges].flatMap(([id, range]) => {
      // The handles of the range in hand follow the dragged bounds; the others stay at their
      // laid-out place.
      const shown = { ...range, bounds: boundsIfBeingResized(kind, id, editSession) ?? range.bounds }
      return RANGE_HANDLES.map(handle =>
        makeHandle(`${kind.source}-${handle}:${id}`, positionOf(shown, handle, zoomScale), isFocused),
      )
    })
    // While a session runs, what lies under the pointer counts only for kinds that ask for it.
    const pointed = !editSession || kind.keepsCursorInOtherSessions ? kind.handleOfTarget(pointerTarget) : null
    // The handle being dragged goes before the one pointed at, as the pointer may pass over others
    // on its way. Only ranges that show handles can set the cursor.
    const rangeInHand = ranges.get((kind.resizeOf(editSession) ?? pointed)?.id ?? '')
    return { views, cursor: rangeInHand && resizeCursorForDirection(rangeInHand.growthDirection) }
  }
}

/**
 * For outlines as well as handles, so that both show the same bounds during a drag. Null for every
 * id but the one being resized.
 */
export function boundsIfBeingResized(kind: RangeKind, id: string, editSession: EditSession | null): Rect | null {
  const resize = kind.resizeOf(editSession)
  return resize?.id === id ? resize.bounds : null
}

/** By id, in the order of the selection. */
function resizableRanges(
  kind: RangeKind,
  selection: Selection | null,
  sheetFigure: SheetFigure,
  lockedObjects: readonly LockedObject[] | undefined,
): ReadonlyMap<string, ShownRange> {
  // The hit tester and the composer share this choice, so a handle can be grabbed just where one
  // is shown: locked and unresizable ranges are missing from both.
  const ranges = new Map<string, ShownRange>()
  for (const id of kind.selectedIdsOf(selection)) {
    const range = kind.resizableRangeOf(id, sheetFigure)
    if (range && !kind.isLocked(id, lockedObjects)) ranges.set(id, range)
  }
  return ranges
}

function positionOf({ bounds, growthDirection }: ShownRange, handle: RangeHandle, zoomScale: number): Point {
  // Handles sit on the outline and not on the bounds themselves. The outline is scaled for the
  // zoom, so the same zoom scale must be used for drawing and for hit testing.
  const outline = scaledOutlineViewConfiguration(
    defaultOutlineViewConfiguration(),
    scaleFactorForReversedZooming(zoomScale),
  )
  return rangeHandlePosition(outlineRectForBounds(bounds, outline), growthDirection, handle)
}

/** Null when the parent has no figure. */
export function shownRangeOf(
  { modelAttributes, content }: BoundaryFigure | SummaryFigure,
  bounds: Rect,
  sheetFigure: SheetFigure,
): ShownRange | null {
  // Both ends are inclusive indexes among the visible children of the parent: 1 and 3 span three
  // topics.
  const { parentTopicId, rangeStart, rangeEnd } = modelAttributes
  const parent = sheetFigure.topicFigureByTopicId.get(parentTopicId)
  return parent ? { parent, rangeStart, rangeEnd, growthDirection: content.rangeGrowthDirection, bounds } : null
}
