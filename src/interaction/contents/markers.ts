/*
 * Finds the marker under the pointer, reports a single tap on it and shows an enlarged copy while
 * it is pointed at. The target carries the topic's id and the marker's id, and the preview uses
 * both to look up the same view that the hit test measured.
 */
import { isPointInside } from '../../basics/geometry/rect'
import { type HitTester, makeHitTesterForUnlockedTopics } from '../handling/hitTesting'
import type { RequestHandler } from '../handling/requestHandler'
import type { SupportingViewComposer } from '../handling/supportingViews'
import { absoluteBoundsOfNodePart, magnifyNodePart, makeRequestHandlerForTappingNodePart } from './nodeParts'

/** Markers overlap: the one on top wins. */
export function makeHitTesterForTopicMarker(): HitTester {
  return makeHitTesterForUnlockedTopics(({ point, topicFigure }) => {
    // reverse works in place, so the figure's array is copied first to keep its order. Of two
    // overlapping markers at positions 0 and 1, the one at 1 is tested first and wins.
    const marker = [...topicFigure.viewAttributes.sortedMarkers].reverse().find(({ id }) => {
      const view = topicFigure.nodeContent.markerViews.get(id)
      return view && isPointInside(point, absoluteBoundsOfNodePart(topicFigure, view))
    })
    return marker ? { kind: 'marker', id: marker.id, topicId: topicFigure.topicId } : null
  })
}

export type OnStartEditingTopicMarker = (marker: { readonly topicId: string; readonly markerId: string }) => void

export function makeRequestHandlerForStartingEditingTopicMarkerBySingleTapping(
  onStartEditingTopicMarker: OnStartEditingTopicMarker,
): RequestHandler {
  return makeRequestHandlerForTappingNodePart({
    targets: ['marker'],
    taps: ['singleTap'],
    onTap: ({ topicId, id }) => onStartEditingTopicMarker({ topicId, markerId: id }),
  })
}

export function makeSupportingViewComposerForMarkerPreview(): SupportingViewComposer {
  return ({ sheetFigure, pointerTarget }) => {
    if (pointerTarget?.kind !== 'marker') return {}
    const figure = sheetFigure?.topicFigureByTopicId.get(pointerTarget.topicId)
    // The figure or the view may be missing for this target; magnifyNodePart then returns an empty
    // result.
    return magnifyNodePart(figure, figure?.nodeContent.markerViews.get(pointerTarget.id), 'topic-marker-preview:')
  }
}
