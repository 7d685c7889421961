/*
 * Supplies the point to centre on when a selection asks for it. The kind of the selection decides
 * which list and which figures are consulted, and the centre of the found figure's bounds becomes
 * the result.
 */
import { centerOf, type Rect } from '../../basics/geometry/rect'
import type { Selection } from '../../editing/context/editContext'
import { selectedTopicsFrom } from '../../editing/context/selections'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { absoluteBoundsOfFigure, absoluteBoundsOfTopicNode } from '../../layout/queries/figureBounds'
import type { SupportingViewComposer } from '../handling/supportingViews'

/** Puts the first selected object into the middle of the viewport, if the selection asks for that. */
export function makeSupportingViewComposerForCenteringOnSelection(): SupportingViewComposer {
  return ({ sheetFigure, selection }) => {
    const first = sheetFigure && selection?.centerOn ? firstSelectedObject(selection, sheetFigure) : null
    if (!first) return {}
    // The id joins the request and the object, as in `r1-t7`, so a new request for the same object
    // has a different id.
    return { pointToCenterOn: { ...centerOf(first.bounds), id: `${selection?.revealRequestId ?? ''}-${first.id}` } }
  }
}

function firstSelectedObject(
  selection: Selection,
  { topicFigureByTopicId, boundaryFigureByBoundaryId, relationshipFigureByRelationshipId }: SheetFigure,
): { readonly id: string; readonly bounds: Rect } | null {
  const firstOf = <Figure>(
    [id = '']: readonly string[],
    figures: ReadonlyMap<string, Figure>,
    boundsOf: (figure: Figure) => Rect,
  ) => {
    // Only the first id is tried: if it has no figure the answer is null, and later ones aren't
    // considered.
    const figure = figures.get(id)
    return figure ? { id, bounds: boundsOf(figure) } : null
  }
  switch (selection.kind) {
    case 'boundaries':
      return firstOf(selection.boundaries, boundaryFigureByBoundaryId, absoluteBoundsOfFigure)
    case 'relationships':
      return firstOf(selection.relationships, relationshipFigureByRelationshipId, absoluteBoundsOfFigure)
    case 'matrix-heads':
      // Selected heads are centred by the node of their whole matrix; which heads they are makes
      // no difference.
      return firstOf([selection.matrixTopicId], topicFigureByTopicId, absoluteBoundsOfTopicNode)
    default:
      return firstOf(selectedTopicsFrom(selection), topicFigureByTopicId, absoluteBoundsOfTopicNode)
  }
}
