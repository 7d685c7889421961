/*
 * Surrounds placed topic branches, relationships, zones and the legend with one rectangle. The
 * layout asks for it as the last step of a run, once offsets and outlines are known. An id without
 * a figure adds nothing.
 */
import { compactMap } from '../../basics/existence'
import { boundsOfRects, type Rect, zeroRect } from '../../basics/geometry/rect'
import type { RunContext } from '../figures/runContext'
import { absoluteBoundsOfFigure, absoluteBoundsOfZone, absoluteBranchBoundsOf } from '../queries/figureBounds'

/** Around everything that the sheet shows. */
export function computeSheetBounds({ sheetFigure }: RunContext): Rect {
  const { rootTopics, scopeTopicId } = sheetFigure.modelAttributes
  // The scope topic may lie deep in a branch. The set keeps it from being measured twice when it
  // is a root topic too: roots root and a with scope a give two ids.
  const topicIds = new Set(scopeTopicId === null ? rootTopics : [...rootTopics, scopeTopicId])
  return (
    boundsOfRects(
      compactMap([...topicIds], id => {
        const figure = sheetFigure.topicFigureByTopicId.get(id)
        return figure && !figure.viewAttributes.isOutOfScope ? absoluteBranchBoundsOf(figure) : null
      }),
      compactMap(sheetFigure.visibleRelationships, id => {
        const figure = sheetFigure.relationshipFigureByRelationshipId.get(id)
        return figure && !figure.viewAttributes.isOutOfScope ? absoluteBoundsOfFigure(figure) : null
      }),
      compactMap(sheetFigure.visibleZones, id => {
        const figure = sheetFigure.zoneFigureByZoneId.get(id)
        return figure ? absoluteBoundsOfZone(figure) : null
      }),
      sheetFigure.legendFigure?.legendView,
    ) ?? zeroRect
  )
}
