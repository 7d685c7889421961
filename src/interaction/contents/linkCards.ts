/*
 * Makes link previews and video buttons on topics respond to the pointer, and draws their
 * outlines. One predicate decides whether a figure has a selectable card; the card's hit test, its
 * outline and the hit test of the map's open button all depend on it. Hit testers produce targets
 * with a kind and a topic id, tap handlers match those kinds and pass the link or video from the
 * topic's model to the host. The video button does not use the predicate and needs just its view.
 */
import { compactMap } from '../../basics/existence'
import { insetsOf } from '../../basics/geometry/insets'
import { isPointInside, type Rect } from '../../basics/geometry/rect'
import { topicEmbedViewCornerRadius } from '../../drawing/node/linkPreview/embed'
import { isTopicLocked } from '../../editing/context/lockedObjects'
import { isSelectionKindOf, makePreselectedTopicsCollector } from '../../editing/context/selections'
import type { TopicFigure, TopicModelAttributes } from '../../layout/figures/topicFigure'
import {
  absoluteBoundsOfTopicLinkPreview,
  absoluteBoundsOfTopicMapLinkPreviewOpenButton,
} from '../../layout/queries/figureBounds'
import { isEmbedLinkPreviewInfo } from '../../toolkit/vocabulary/topicContent/linkPreview'
import { isNormalLink } from '../../toolkit/vocabulary/topicContent/links'
import { type HitTester, makeHitTesterForUnlockedTopics } from '../handling/hitTesting'
import type { RequestHandler } from '../handling/requestHandler'
import type { SupportingViewComposer } from '../handling/supportingViews'
import { linkPreviewTopicIdOfPointerTarget } from '../selection/selectionExtensions'
import { buttonOutlineView } from '../supportingViews/controlButtons'
import { makePictureOutlineFactory } from '../supportingViews/outlines'
import { makeHitTesterForNodePart, makeRequestHandlerForTappingNodePart } from './nodeParts'

// The card of a web link, the button that opens a linked map, and the one that plays a web video.

export function isTopicFigureSelectableLinkPreview({ modelAttributes, viewAttributes }: TopicFigure): boolean {
  const { linkPreviewInfo } = viewAttributes
  // All three must hold: the href is a normal link, preview info is there, and it is not an embed.
  // Loosening one of them changes hit testing and outlines together.
  return isNormalLink(modelAttributes.href) && !!linkPreviewInfo && !isEmbedLinkPreviewInfo(linkPreviewInfo)
}

export function boundsOfSelectableCard(figure: TopicFigure | undefined): Rect | null {
  // A missing figure and an unselectable card both give null, so callers need a single check.
  return figure && isTopicFigureSelectableLinkPreview(figure) ? absoluteBoundsOfTopicLinkPreview(figure) : null
}

/** A card is hit only once its topic, or any card, is selected. */
export function makeHitTesterForTopicLinkPreview(): HitTester {
  return makeHitTesterForUnlockedTopics(({ input, point, topicFigure }) => {
    const { topicId } = topicFigure
    const bounds = boundsOfSelectableCard(topicFigure)
    // The bounds come first, as null means there is no card to hit. The selection is asked last,
    // for this very topic.
    const isHit = bounds && isPointInside(point, bounds) && isSelectionKindOf(input.selection, 'link-previews', topicId)
    return isHit ? { kind: 'link-preview', topicId } : null
  })
}

export function makeSupportingViewComposerForLinkPreviewOutlines(): SupportingViewComposer {
  const cardsToOutline = makePreselectedTopicsCollector('link-previews', linkPreviewTopicIdOfPointerTarget)
  return ({ sheetFigure, selection, pointerTarget, zoomScale, isFocused, lockedObjects }) => {
    const boundsOf = (topicId: string) => boundsOfSelectableCard(sheetFigure?.topicFigureByTopicId.get(topicId))
    const views = compactMap(cardsToOutline(selection, pointerTarget), ({ topicId, isPreselected }) => {
      const bounds = boundsOf(topicId)
      // A lock suppresses just the outline of a preselected card; one that is really selected
      // keeps its outline on a locked topic too.
      if (!bounds || (isPreselected && isTopicLocked(topicId, lockedObjects))) return null
      // The radius never exceeds half of the shorter side: a card of 100 by 12 gets 6 at most,
      // however large the usual radius is.
      const cornerRadius = Math.min(topicEmbedViewCornerRadius, bounds.width / 2, bounds.height / 2)
      const makeOutline = makePictureOutlineFactory(isPreselected, zoomScale)
      return makeOutline(`link-preview-outline:${topicId}`, bounds, isFocused, cornerRadius)
    })
    // The last card of the selection is the one to reveal. An empty selection gives undefined
    // here, and noReveal turns revealing off while the outlines stay.
    const lastId = selection?.kind === 'link-previews' && !selection.noReveal ? selection.topics.at(-1) : undefined
    const lastBounds = lastId === undefined ? null : boundsOf(lastId)
    // If the last card has no bounds, rectToReveal is null. Otherwise the id names the topic, so
    // rectangles of different cards can be told apart.
    return { views, rectToReveal: lastBounds && { ...lastBounds, id: `link-preview:${lastId}` } }
  }
}

export function makeHitTesterForTopicMapLinkPreviewOpenButton(): HitTester {
  return makeHitTesterForNodePart({
    viewOf: figure =>
      isTopicFigureSelectableLinkPreview(figure) ? figure.nodeContent.mapLinkPreviewOpenButtonView : null,
    // A finger may miss the button by 8 on each side, so one 20 wide takes touches across 36.
    // Other pointers must hit the button itself.
    touchExpansionOf: () => insetsOf(8),
    targetOf: ({ topicId }) => ({ kind: 'map-link-preview-open-button', topicId }),
  })
}

export type OnOpenTopicLinkPreview = (link: { readonly topicId: string; readonly href: string }) => void

export function makeRequestHandlerForOpeningTopicMapLinkPreviewBySingleTappingOpenButton(
  onOpenTopicLinkPreview: OnOpenTopicLinkPreview,
): RequestHandler {
  return makeRequestHandlerForTappingNodePart({
    targets: ['map-link-preview-open-button'],
    taps: ['singleTap', 'doubleTap'],
    selectsOnReach: true,
    // Reaching the button has already selected the topic alone, through selectsOnReach. The href
    // is read from the figure at the time of the tap, and without one the host hears nothing.
    onTap({ topicId }, { modelAttributes: { href } }) {
      if (href) onOpenTopicLinkPreview({ topicId, href })
    },
  })
}

export function makeSupportingViewComposerForMapLinkPreviewOpenButtonOutline(): SupportingViewComposer {
  return ({ sheetFigure, pointerTarget, zoomScale }) => {
    if (pointerTarget?.kind !== 'map-link-preview-open-button') return {}
    const figure = sheetFigure?.topicFigureByTopicId.get(pointerTarget.topicId)
    const bounds = figure && absoluteBoundsOfTopicMapLinkPreviewOpenButton(figure)
    const id = `topic-map-link-preview-open-button-outline:${pointerTarget.topicId}`
    // The pointer cursor comes with the outline: if the figure or the button's bounds cannot be
    // found, neither is shown.
    return bounds ? { views: [buttonOutlineView(id, bounds, zoomScale)], cursor: 'pointer' } : {}
  }
}

export function makeHitTesterForTopicWebVideoPlayButton(): HitTester {
  return makeHitTesterForNodePart({
    // With no touch expansion given, a finger has to land on the button's own bounds.
    viewOf: ({ nodeContent }) => nodeContent.webVideoPlayButtonView,
    targetOf: ({ topicId }) => ({ kind: 'web-video-play-button', topicId }),
  })
}

export type OnOpenTopicWebVideo = (video: {
  readonly topicId: string
  readonly webVideo: NonNullable<TopicModelAttributes['webVideo']>
}) => void

export function makeRequestHandlerForOpeningTopicWebVideoBySingleTapping(
  onOpenTopicWebVideo: OnOpenTopicWebVideo,
): RequestHandler {
  return makeRequestHandlerForTappingNodePart({
    targets: ['web-video-play-button'],
    taps: ['singleTap'],
    // The callback's type promises a video, so a topic whose model has none is skipped here.
    onTap({ topicId }, { modelAttributes: { webVideo } }) {
      if (webVideo) onOpenTopicWebVideo({ topicId, webVideo })
    },
  })
}
