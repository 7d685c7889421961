/*
 * Makes the info icon and the visible notes of a topic react to taps, and outlines the icon while
 * it is the pointer's target. The parts are tied together by the kind of the target: a hit tester
 * reports 'info-button' or 'notes', and the tap handler and the outline look for that same word.
 * Opening anything is left to the callbacks.
 */
import { absoluteBoundsOfTopicInfoButton } from '../../layout/queries/figureBounds'
import type { InfoItemType } from '../../toolkit/vocabulary/topicContent/infoItems'
import type { HitTester } from '../handling/hitTesting'
import type { RequestHandler } from '../handling/requestHandler'
import type { SupportingViewComposer } from '../handling/supportingViews'
import { buttonOutlineView } from '../supportingViews/controlButtons'
import { makeHitTesterForNodePart, makeRequestHandlerForTappingNodePart } from './nodeParts'

// The icon of a topic that has notes, a link or an attachment; and the notes where they show inside the topic.

export function makeHitTesterForTopicInfoButton(): HitTester {
  return makeHitTesterForNodePart({
    viewOf: ({ nodeContent }) => nodeContent.infoButtonView,
    // The icon reacts to touches somewhat beyond its edge. The notes below give no such expansion.
    touchExpansionOf: ({ nodeContent }) => nodeContent.infoButtonViewTouchHitRegionExpansion,
    targetOf: ({ topicId }) => ({ kind: 'info-button', topicId }),
  })
}

export interface TopicInfo {
  readonly topicId: string
  readonly infoItemType: InfoItemType
}

export function makeRequestHandlerForOpeningTopicInfoBySingleTapping(
  onOpenTopicInfo: (info: TopicInfo) => void,
): RequestHandler {
  return makeRequestHandlerForTappingNodePart({
    targets: ['info-button'],
    taps: ['singleTap'],
    selectsOnReach: true,
    onTap({ topicId }, { extendedAttributes: { infoItemType } }) {
      // The type comes with the hit and tells what the icon stands for. Without one there is
      // nothing to open, and the callback isn't called.
      if (infoItemType) onOpenTopicInfo({ topicId, infoItemType })
    },
  })
}

/**
 * One id for each topic, so the outline keeps its identity between compositions: topic "a1" gives
 * "topic-info-button-outline:a1".
 */
export function identifierOfTopicInfoButtonOutlineView(topicId: string): string {
  return `topic-info-button-outline:${topicId}`
}

export function makeSupportingViewComposerForInfoButtonOutline(): SupportingViewComposer {
  return ({ sheetFigure, pointerTarget, zoomScale }) => {
    const figure = pointerTarget?.kind === 'info-button' && sheetFigure?.topicFigureByTopicId.get(pointerTarget.topicId)
    // Covers another target, a missing sheet figure and a topic without a figure. No outline is
    // drawn in these cases.
    if (!figure) return {}
    const id = identifierOfTopicInfoButtonOutlineView(figure.topicId)
    // The views lie over the sheet and not inside the topic, so the bounds have to be absolute.
    return { views: [buttonOutlineView(id, absoluteBoundsOfTopicInfoButton(figure), zoomScale)] }
  }
}

export function makeHitTesterForTopicNotes(): HitTester {
  return makeHitTesterForNodePart({
    viewOf: ({ nodeContent }) => nodeContent.notesView,
    targetOf: ({ topicId }) => ({ kind: 'notes', topicId }),
  })
}

export function makeRequestHandlerForOpeningTopicNotesEditorBySingleTapping(
  onStartEditingTopicNotes: (topic: { readonly topicId: string }) => void,
): RequestHandler {
  // A double tap opens the editor too, unlike the icon, which answers to single taps.
  return makeRequestHandlerForTappingNodePart({
    targets: ['notes'],
    taps: ['singleTap', 'doubleTap'],
    onTap: ({ topicId }) => onStartEditingTopicNotes({ topicId }),
  })
}
