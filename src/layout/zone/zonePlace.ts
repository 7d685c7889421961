/*
 * Finds the rectangle that a zone's content takes up, and from it the outer bounds with the
 * border. With auto-fit on, the rectangle comes from the branches of the associated topics plus
 * the relationships among them, so their figures must be in the sheet figure. Otherwise the stored
 * position and size decide. Either way the result is at least the minimum size.
 */
import { compactMap } from '../../basics/existence'
import { inset, insetsOf } from '../../basics/geometry/insets'
import { zeroPoint } from '../../basics/geometry/point'
import { boundsOfRects, type Rect } from '../../basics/geometry/rect'
import type { Size } from '../../basics/geometry/size'
import type { ZoneContext } from '../figures/elementContexts'
import type { ZoneNodeContent } from '../figures/zoneFigure'
import { absoluteBranchBoundsOf, borderOuterBounds } from '../queries/figureBounds'
import { boundsOfRelationshipViews } from '../queries/relationshipBounds'
import { topicFiguresIn } from '../queries/topicFigures'

export const MINIMUM_ZONE_SIZE: Size = { width: 20, height: 20 }
const MARGIN_AROUND_CONTENT = 20

/** Where the zone lies on the sheet: where the user put it, or around its topics. */
export function computeZoneBodyMetrics(context: ZoneContext): Pick<ZoneNodeContent, 'bodyMetrics' | 'contentMetrics'> {
  const { modelAttributes, viewAttributes } = context.zoneFigure
  const position = modelAttributes.position ?? zeroPoint
  // Auto-fit with nothing to surround keeps the stored position but ignores the stored size.
  const { x, y, width, height } = viewAttributes.isZoneAutoFitContent
    ? (rectAroundTopics(context) ?? { ...position, ...MINIMUM_ZONE_SIZE })
    : { ...position, ...(modelAttributes.size ?? MINIMUM_ZONE_SIZE) }
  // Growing to the minimum leaves x and y alone, so a stored 12 by 50 becomes 20 by 50, widened to
  // the right.
  const contentMetrics: Rect = {
    x,
    y,
    width: Math.max(width, MINIMUM_ZONE_SIZE.width),
    height: Math.max(height, MINIMUM_ZONE_SIZE.height),
  }
  return { contentMetrics, bodyMetrics: borderOuterBounds(contentMetrics, context.zoneFigure) }
}

function rectAroundTopics(context: ZoneContext): Rect | null {
  const { topicFigureByTopicId } = context.sheetFigure
  const branches = compactMap(context.zoneFigure.modelAttributes.associatedTopics, id => {
    const figure = topicFigureByTopicId.get(id)
    return figure && absoluteBranchBoundsOf(figure)
  })
  const bounds = boundsOfRects(branches, relationshipsAmongTopics(context))
  // Negative insets enlarge: bounds of 100 by 40 at (0, 0) become 140 by 80 at (-20, -20).
  return bounds && inset(bounds, insetsOf(-MARGIN_AROUND_CONTENT))
}

function relationshipsAmongTopics({ sheetFigure, zoneFigure }: ZoneContext): readonly Rect[] {
  const { visibleRelationships, relationshipFigureByRelationshipId } = sheetFigure
  const { associatedTopics } = zoneFigure.modelAttributes
  if (visibleRelationships.length === 0 || associatedTopics.length === 0) return []
  const endIds = new Set<string>()
  // A relationship can also end at a boundary, so the ids of visible boundaries join those of the
  // topics.
  for (const { topicId, viewAttributes } of topicFiguresIn(sheetFigure, { scopeTopics: associatedTopics })) {
    endIds.add(topicId)
    for (const id of viewAttributes.visibleBoundaries) endIds.add(id)
  }
  return compactMap(visibleRelationships, id => {
    const figure = relationshipFigureByRelationshipId.get(id)
    if (!figure) return null
    const { sourceId, targetId } = figure.modelAttributes
    // Both ends have to be inside. A relationship that leads out of the zone doesn't stretch it.
    return endIds.has(sourceId) && endIds.has(targetId) ? boundsOfRelationshipViews(figure) : null
  })
}
