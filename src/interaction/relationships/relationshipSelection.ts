/*
 * Decides whether the pointer is on a relationship, and draws the outlines of the selected ones
 * and of the one under the pointer. The hit tester and the composer take their width from the same
 * function, so the outline widens with the band that reacts to the pointer. The composer yields an
 * outline for each relationship, followed by its title, and merges these parts into one result.
 */
import { pathForRect } from '../../basics/geometry/path'
import { isPointOnPath } from '../../basics/geometry/pathIntersections'
import { isPointInside } from '../../basics/geometry/rect'
import { isRelationshipUnselectable } from '../../editing/context/lockedObjects'
import { relationshipIdOfPointerTarget } from '../../editing/context/pointerTargets'
import { selectedRelationshipsOf } from '../../editing/context/selections'
import type { RelationshipFigure } from '../../layout/figures/relationshipFigure'
import { absoluteBoundsOfFigure, absoluteTitleBoundsOf } from '../../layout/queries/figureBounds'
import { placeView } from '../../layout/queries/placedView'
import type { ShapeView } from '../../toolkit/view/viewRecord'
import { dragSessionOf } from '../handling/dragGesture'
import type { HitTester } from '../handling/hitTesting'
import { mergeSupportingViews, type SupportingViewComposer, type SupportingViews } from '../handling/supportingViews'
import { objectsToOutline, outlineColorFor } from '../supportingViews/outlines'

/** How near to the line the pointer must come, and how wide the line's outline is. */
function bandWidthOf({ viewAttributes }: RelationshipFigure): number {
  // A line of width 2 gives 3 * 2 = 6 and is raised to 8, so thin lines stay easy to hit; one of
  // width 4 gets 12.
  return Math.max(8, 3 * viewAttributes.connectionLineWidth)
}

/** The place of a title counts while the title shows: an untitled relationship shows one only while it is selected. */
export function makeHitTesterForRelationship(): HitTester {
  return {
    testOthers({ input, point, sheetFigure }) {
      const isHit = (id: string) => {
        const figure = sheetFigure.relationshipFigureByRelationshipId.get(id)
        if (!figure || figure.viewAttributes.isOutOfScope) return false
        // A point outside the figure's bounds is a miss at once, and neither the title nor the
        // path is looked at.
        if (!isPointInside(point, absoluteBoundsOfFigure(figure))) return false
        const showsTitle =
          !figure.viewAttributes.prefersHiddenTitle || selectedRelationshipsOf(input.selection).includes(id)
        if (showsTitle && isPointInside(point, absoluteTitleBoundsOf(figure))) return true
        return isPointOnPath(point, figure.route.path, bandWidthOf(figure))
      }
      // Where relationships overlap, the last of the visible ones wins. The spread makes a copy,
      // because `reverse` would otherwise turn round the order kept in the sheet figure.
      const id = [...sheetFigure.visibleRelationships].reverse().find(isHit)
      return id === undefined ? null : { kind: 'relationship', id }
    },
  }
}

export function relationshipOutlineViewId(relationshipId: string): string {
  return `relationship-outline:${relationshipId}`
}

export function makeSupportingViewComposerForSelectedRelationships(): SupportingViewComposer {
  return ({ sheetFigure, selection, pointerTarget, editSession, isFocused = false, lockedObjects }) => {
    // While one of its control points is dragged, a relationship has no outline here, even if it
    // is selected.
    const draggedId = dragSessionOf(editSession, 'relationship-control-point')?.sourceRelationshipId
    const outlined = objectsToOutline(selectedRelationshipsOf(selection), relationshipIdOfPointerTarget(pointerTarget))
    const parts = outlined.flatMap(({ id, isPreselected }) => {
      const figure = sheetFigure?.relationshipFigureByRelationshipId.get(id)
      // A lock suppresses only the fainter outline under the pointer; a locked relationship that
      // is selected keeps its own.
      if (!figure || id === draggedId || (isPreselected && isRelationshipUnselectable(id, lockedObjects))) return []
      const outline: ShapeView = {
        id: relationshipOutlineViewId(id),
        type: 'shape',
        path: figure.route.path,
        fillColor: null,
        strokeColor: outlineColorFor(isFocused),
        opacity: isPreselected ? 0.5 : 0.75,
        lineWidth: bandWidthOf(figure),
        lineCap: 'round',
      }
      // During text editing the title is neither repeated nor is the line clipped.
      return [{ views: [outline] }, editSession?.kind === 'text-edit' ? {} : titleAboveOutline(figure)]
    })
    return mergeSupportingViews(parts)
  }
}

/** The title once more, with the line cut away beneath it. */
function titleAboveOutline(figure: RelationshipFigure): Partial<SupportingViews> {
  const { id, type, x, y, width, height } = figure.connection.connectionContentView
  // Two rectangles form one path: the size of the content view with its corner at the negated
  // position, so that a view at (10, -5) starts at (-10, 5), and the title's bounds.
  const clipPath = [...pathForRect({ x: -x, y: -y, width, height }), ...pathForRect(absoluteTitleBoundsOf(figure))]
  // The patch carries the id and type of the connection's own content view, so it alters that view
  // instead of adding another.
  return { views: [placeView(figure.title.titleView, figure.anchorPoint)], patches: [{ id, type, clipPath }] }
}
