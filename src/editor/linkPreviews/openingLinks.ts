/*
 * Opens a topic's link from the map, by a double tap on its card or a tap on its open button, and
 * tells the host to follow it. Each handler takes a context and answers one: the same object if it
 * did nothing, a changed copy if it acted. A double tap that opened a link is also remembered by
 * its request object, for code that sees the same request later.
 */
import { pointOf } from '../../basics/geometry/point'
import { isPointInside } from '../../basics/geometry/rect'
import type { EditRequest } from '../../editing/context/editRequest'
import {
  boundsOfSelectableCard,
  makeRequestHandlerForOpeningTopicMapLinkPreviewBySingleTappingOpenButton,
  type OnOpenTopicLinkPreview,
} from '../../interaction/contents/linkCards'
import {
  type HitTest,
  makeExtendedHitTester,
  makeHitTesterForUnlockedTopics,
} from '../../interaction/handling/hitTesting'
import type { RequestHandler } from '../../interaction/handling/requestHandler'
import { makeHitTesterForTopicNode } from '../../interaction/selection/topicSelection'
import { requireEditor } from '../pageState'

export const onOpenTopicLinkPreview: OnOpenTopicLinkPreview = ({ topicId, href }) => {
  const { getCurrentSheetState, send } = requireEditor()
  // Without a figure for the sheet or the topic the preview info is null, and the href is sent all
  // the same.
  const figure = getCurrentSheetState().$sheetFigure.value?.topicFigureByTopicId.get(topicId)
  send('OnGotoHyperlink', { data: { href, linkPreviewInfo: figure?.modelAttributes.linkPreviewInfo ?? null } })
}

/**
 * Looked up by identity, so a copy of the request isn't found. Being weak, the set doesn't keep
 * old requests in memory.
 */
const openingDoubleTaps = new WeakSet<EditRequest>()

/** Such a double tap doesn't fit the map as well. */
export const didDoubleTapOpenTopicLinkPreview = (request: EditRequest): boolean => openingDoubleTaps.has(request)

/** Takes the pointer target away, so that the same double tap doesn't open the topic's title. */
export function makeRequestHandlerForOpeningTopicLinkPreviewByDoubleTappingCard(
  open: OnOpenTopicLinkPreview,
): RequestHandler {
  const hitTestTopicLinkPreviewCard = makeCardHitTest()
  return (request, input, options) => {
    const { editSession, pointerTarget } = input
    const { sheetFigure, zoomScale = 1 } = options
    if (request.kind !== 'doubleTap' || editSession || !sheetFigure) return input
    // A target of another kind keeps the tap for itself; with no target the card test below
    // decides alone.
    if (pointerTarget && pointerTarget.kind !== 'topic') return input
    const { pointerType } = request
    const point = pointOf(request)
    const card = hitTestTopicLinkPreviewCard({ input, point, pointerType, sheetFigure, zoomScale, options })
    // The hit may be a topic node instead of a card. A card must also belong to the targeted
    // topic: with `a` as the target, a hit on the card of `b` changes nothing.
    if (card?.kind !== 'link-preview' || (pointerTarget && pointerTarget.id !== card.topicId)) return input
    const href = sheetFigure.topicFigureByTopicId.get(card.topicId)?.modelAttributes.href
    if (!href) return input
    openingDoubleTaps.add(request)
    open({ topicId: card.topicId, href })
    return { ...input, pointerTarget: null }
  }
}

/** Nodes are tested too: a topic that lies over a card hides it. */
function makeCardHitTest(): HitTest {
  const cardTester = makeHitTesterForUnlockedTopics(({ point, topicFigure }) => {
    const bounds = boundsOfSelectableCard(topicFigure)
    return bounds && isPointInside(point, bounds) ? { kind: 'link-preview', topicId: topicFigure.topicId } : null
  })
  return makeExtendedHitTester([cardTester, makeHitTesterForTopicNode()])
}

export function makeRequestHandlerForOpeningTopicMapLinkPreviewByTappingOpenButtonWithoutSelecting(
  open: OnOpenTopicLinkPreview,
): RequestHandler {
  const handler = makeRequestHandlerForOpeningTopicMapLinkPreviewBySingleTappingOpenButton(open)
  return (request, context, options) => {
    const answer = handler(request, context, options)
    // The same object back means that the tap wasn't handled, and it is passed on uncopied so that
    // callers can compare in the same way. Otherwise only the selection is put back to what it was
    // before the tap.
    return answer === context ? context : { ...answer, selection: context.selection }
  }
}
