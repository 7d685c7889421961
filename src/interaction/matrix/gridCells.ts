/*
 * Finds the grid cell under the pointer and outlines the cells that are selected or pointed at.
 * The hit tester names a cell by its topic, and the composer reads such a target back from
 * pointerTarget. Both get their bounds from gridCellBoundsOf, so the area that can be hit is the
 * one that is outlined.
 */
import { compactMap } from '../../basics/existence'
import { isPointInside, type Rect } from '../../basics/geometry/rect'
import { isTopicUnselectable } from '../../editing/context/lockedObjects'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { absoluteGridCellBoundsOfTopic } from '../../structures/grid/gridTopics'
import type { HitTester } from '../handling/hitTesting'
import type { SupportingViewComposer } from '../handling/supportingViews'
import { applyPreselectionEffect, makeDefaultOutlineFactory, objectsToOutline } from '../supportingViews/outlines'

/** In sheet coordinates; null for a topic that is no child of a grid, or a sticky note. */
function gridCellBoundsOf(figure: TopicFigure | undefined, sheetFigure: SheetFigure): Rect | null {
  if (!figure || figure.viewAttributes.isOutOfScope) return null
  const bounds = absoluteGridCellBoundsOfTopic(figure, sheetFigure)
  // Bounds without width stand for no cell; as null they leave callers a single case to check.
  return bounds.width > 0 ? bounds : null
}

export function makeHitTesterForGridCell(): HitTester {
  return {
    testTopic({ point, sheetFigure, topicFigure }) {
      const bounds = gridCellBoundsOf(topicFigure, sheetFigure)
      return bounds && isPointInside(point, bounds) ? { kind: 'grid-cell', topicId: topicFigure.topicId } : null
    },
  }
}

export function makeSupportingViewComposerForSelectedGridCell(): SupportingViewComposer {
  return ({ sheetFigure, selection, pointerTarget, zoomScale, isFocused, lockedObjects }) => {
    if (!sheetFigure) return {}
    // A target of another kind counts as no pointed cell, while the selected ones are still
    // outlined.
    const pointedId = pointerTarget?.kind === 'grid-cell' ? pointerTarget.topicId : null
    const cells = objectsToOutline(selection?.kind === 'grid-cells' ? selection.topics : [], pointedId)
    const views = compactMap(cells, ({ id, isPreselected }) => {
      const bounds = gridCellBoundsOf(sheetFigure.topicFigureByTopicId.get(id), sheetFigure)
      // A lock holds back the outline of a preselected cell, but not that of a selected one.
      if (!bounds || (isPreselected && isTopicUnselectable(id, lockedObjects))) return null
      const outline = makeDefaultOutlineFactory(zoomScale)(`grid-cell-outline:${id}`, bounds, isFocused)
      return applyPreselectionEffect(outline, isPreselected)
    })
    return { views }
  }
}
