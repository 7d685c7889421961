/*
 * Lets the labels of a topic be hit, tapped and highlighted. The hit tester turns a point into a
 * target that holds the topic's id and the label, with null as a label value of its own. The tap
 * handler reacts to that target by its kind and hands its callback no topic. The highlight
 * composer reads the same target to rebuild the id of the border view it patches.
 */
import { translate } from '../../basics/geometry/point'
import { isPointInside } from '../../basics/geometry/rect'
import { absoluteBoundsOfTopicLabel } from '../../layout/queries/figureBounds'
import { rgbToHsl } from '../../toolkit/color/colorMath'
import { rgba, white } from '../../toolkit/color/rgba'
import { type HitTester, makeHitTesterForUnlockedTopics } from '../handling/hitTesting'
import type { RequestHandler } from '../handling/requestHandler'
import type { SupportingViewComposer } from '../handling/supportingViews'
import { makeRequestHandlerForTappingNodePart } from './nodeParts'

export function makeHitTesterForTopicLabel(): HitTester {
  return makeHitTesterForUnlockedTopics(({ point, topicFigure }) => {
    const { labelGroup } = topicFigure.node
    if (!labelGroup || !isPointInside(point, translate(labelGroup.bounds, topicFigure.anchorPoint))) return null
    // null is tried last, as a candidate measured without a label. find gives undefined when
    // nothing matched, so a hit on null and a miss stay apart; a truthiness check below would
    // merge them.
    const label = [...labelGroup.visibleLabels, null].find(each => {
      const bounds = absoluteBoundsOfTopicLabel(topicFigure, each ?? undefined)
      return bounds && isPointInside(point, bounds)
    })
    return label === undefined ? null : { kind: 'label', topicId: topicFigure.topicId, label }
  })
}

export function makeRequestHandlerForStartingEditingTopicLabelsBySingleTapping(
  onStartEditingTopicLabel: () => void,
): RequestHandler {
  return makeRequestHandlerForTappingNodePart({
    targets: ['label'],
    taps: ['singleTap', 'doubleTap'],
    onTap: () => onStartEditingTopicLabel(),
  })
}

/** Strengthens the border of the label under the pointer. */
export function makeSupportingViewComposerForLabelHighlight(): SupportingViewComposer {
  return ({ sheetFigure, pointerTarget }) => {
    if (pointerTarget?.kind !== 'label') return {}
    const { topicId, label } = pointerTarget
    const id = label === null ? `topic-label-ellipsis-border:${topicId}` : `topic-label-border:${topicId}:${label}`
    const background = sheetFigure?.viewAttributes.mapBlendedBackgroundColor
    // Without a background the map counts as light. A lightness of 49 gives a white border, 50
    // already the translucent black one.
    const isDark = !!background && rgbToHsl(background).l < 50
    return { patches: [{ id, type: 'shape', strokeColor: isDark ? white() : rgba(0, 0, 0, 0.3) }] }
  }
}
