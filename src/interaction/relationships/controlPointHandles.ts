/*
 * Composes the views that appear on top of selected relationships: handles, the thin lines leading
 * to control points, and the highlight of an end being reconnected. A relationship at rest shows
 * handles placed by its laid-out figure. For the one being dragged, a preview figure is computed
 * first, and both its handles and the patches to its drawn line come from that preview, so they
 * move together. The parts of the single relationships are merged at the end.
 */
import { compactMap } from '../../basics/existence'
import type { Point } from '../../basics/geometry/point'
import type { Size } from '../../basics/geometry/size'
import { isRelationshipLocked } from '../../editing/context/lockedObjects'
import type { RelationshipFigure } from '../../layout/figures/relationshipFigure'
import type { RelationshipControlPointKind } from '../../layout/figures/relationshipRoute'
import { white } from '../../toolkit/color/rgba'
import type { ShapeView, ViewRecord } from '../../toolkit/view/viewRecord'
import { scaleFactorForReversedZooming } from '../../toolkit/viewport/viewportMetrics'
import { dragSessionOf } from '../handling/dragGesture'
import { mergeSupportingViews, type SupportingViewComposer, type SupportingViews } from '../handling/supportingViews'
import {
  defaultHandleViewConfiguration,
  type HandleViewConfiguration,
  makeHandleViewFactory,
} from '../supportingViews/handles'
import { layoutContextOf } from '../supportingViews/layoutContext'
import { makeDefaultOutlineFactory, outlineColorFor } from '../supportingViews/outlines'
import { reconnectTargetBounds, relationshipDragPreviewPatches, relationshipFigureForDrag } from './dragPreview'
import { type ControlPointDrag, RELATIONSHIP_ENDS } from './rerouting'

type HandleLook = 'rect' | 'oval' | 'invertedOval'

/** The handles of the selected relationships and, while one of them is dragged, the line as it would be. */
export function makeSupportingViewComposerForRelationshipControlPoints(
  handleViewSize: Size = { width: 6, height: 6 },
): SupportingViewComposer {
  // The looks are derived once per composer and shared by its calls. The inverted oval swaps fill
  // and border colors, which sets points that would add a bend apart from existing bends.
  const rect = defaultHandleViewConfiguration(handleViewSize)
  const oval: HandleViewConfiguration = { ...rect, shapeType: 'oval' }
  const looks = { rect, oval, invertedOval: { ...oval, borderColor: oval.fillColor, fillColor: oval.borderColor } }

  return input => {
    const { sheetFigure, selection, pointerTarget, editSession, zoomScale = 1, isFocused = true, lockedObjects } = input
    if (!sheetFigure || selection?.kind !== 'relationships') return {}
    const scale = scaleFactorForReversedZooming(zoomScale)
    const session = dragSessionOf(editSession, 'relationship-control-point')
    // False while an edit session is going on or something else is pointed at. It then equals no
    // id, so no grab cursor is shown.
    const pointedId =
      !editSession && pointerTarget?.kind === 'relationship-control-point' && pointerTarget.relationshipId

    const handlesOf = (figure: RelationshipFigure, drag: ControlPointDrag | null): readonly ViewRecord[] => [
      ...handleLinesOf(figure, scale, isFocused),
      ...shownHandlesOf(figure, drag, editSession?.kind === 'drag-drop').map(({ look, kind, index, position }) =>
        makeHandleViewFactory(looks[look], scale)(
          relationshipControlPointViewId(kind, figure.relationshipId, index),
          position,
          isFocused,
        ),
      ),
    ]

    const parts = compactMap(selection.relationships, (id): Partial<SupportingViews> | null => {
      const figure = sheetFigure.relationshipFigureByRelationshipId.get(id)
      if (!figure || isRelationshipLocked(id, lockedObjects)) return null
      // Falsy for relationships other than the dragged one, and also when there is no layout
      // context. Both cases fall back to the plain handles below.
      const layout = session?.sourceRelationshipId === id && layoutContextOf(input)
      if (!layout) return { views: handlesOf(figure, null), cursor: pointedId === id ? 'grab' : null }
      const preview = relationshipFigureForDrag(layout, sheetFigure, figure, session)
      const bounds = reconnectTargetBounds(session, sheetFigure)
      const highlight = bounds ? [makeDefaultOutlineFactory(zoomScale)(RECONNECT_HIGHLIGHT_ID, bounds, isFocused)] : []
      return {
        views: [...highlight, ...handlesOf(preview, session)],
        patches: relationshipDragPreviewPatches(preview),
        cursor: 'grabbing',
      }
    })
    return mergeSupportingViews(parts)
  }
}

const RECONNECT_HIGHLIGHT_ID = 'relationship-reconnect-target-highlight'

/**
 * The index is appended only when it isn't 0, so a kind that occurs once and the first of a list
 * have the same form. For relationship `r1`, virtual point 0 gives
 * `relationship-control-point:virtual-control-point:r1`, and point 2 gives the same with `:2` at
 * the end.
 */
export function relationshipControlPointViewId(
  kind: RelationshipControlPointKind,
  relationshipId: string,
  index = 0,
): string {
  return `relationship-control-point:${kind}:${relationshipId}${index === 0 ? '' : `:${index}`}`
}

/** From each end to its control point. */
function handleLinesOf(
  { relationshipId, route, viewAttributes }: RelationshipFigure,
  lineWidth: number,
  isFocused: boolean,
): readonly ShapeView[] {
  // A line with flexible points is shaped by its bends and has no control points to connect to its
  // ends.
  if (viewAttributes.prefersHiddenHandleLines || route.flexibleControlPoints) return []
  // The order of the entries in `RELATIONSHIP_ENDS` sets the number in the view id, so changing it
  // would swap the ids of the two lines.
  return compactMap(Object.values(RELATIONSHIP_ENDS), (end, index): ShapeView | null => {
    const controlPoint = route[end.controlPoint]
    if (!controlPoint) return null
    return {
      id: `relationship-control-handle-line:line-${index + 1}:${relationshipId}`,
      type: 'shape',
      path: [{ moveTo: route[end.point] }, { lineTo: controlPoint }],
      fillColor: white(),
      strokeColor: outlineColorFor(isFocused),
      lineWidth,
    }
  })
}

interface ShownHandle {
  readonly look: HandleLook
  readonly kind: RelationshipControlPointKind
  readonly index: number
  readonly position: Point
}

/** Handles that would be in the way of a drag go while it lasts. */
function shownHandlesOf(
  { route, viewAttributes }: RelationshipFigure,
  drag: ControlPointDrag | null,
  isAnythingDragged: boolean,
): readonly ShownHandle[] {
  // Keeps the index of each position, which goes into the view id and is compared with the dragged
  // index below. Missing positions yield no handle.
  const handles = (
    look: HandleLook,
    kind: RelationshipControlPointKind,
    positions: readonly (Point | null | undefined)[],
  ) => compactMap(positions, (position, index) => position && { look, kind, index, position })
  const ends = [
    ...handles('oval', 'source-point', [route.sourcePoint]),
    ...handles('oval', 'target-point', [route.targetPoint]),
  ]
  if (!route.flexibleControlPoints) {
    return [
      ...ends,
      ...handles('rect', 'control-point-1', [route.controlPoint1]),
      ...handles('rect', 'control-point-2', [route.controlPoint2]),
    ]
  }
  // Where segments are dragged, the bends get no handles, in line with the hit testing, and the
  // points between them take the plain oval look.
  const dragsSegments = viewAttributes.controlPointBehavior === 'line'
  const bends = dragsSegments ? [] : handles('oval', 'flexible-control-point', route.flexibleControlPoints)
  const between = isAnythingDragged ? [] : (route.virtualControlPoints ?? [])
  return [
    ...ends,
    ...bends.filter(({ index }) => !drag || index === drag.sourceControlPointIdx),
    ...handles(dragsSegments ? 'oval' : 'invertedOval', 'virtual-control-point', between),
  ]
}
