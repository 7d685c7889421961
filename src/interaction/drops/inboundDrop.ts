import { pointOf } from '../../basics/geometry/point'
import type { SheetView } from '../../document/views/sheetView'
import type { ClipboardItem } from '../../editing/context/clipboardItem'
import type { EditContext } from '../../editing/context/editContext'
import type { ItemsRequest } from '../../editing/context/editRequest'
import { isTopicLocked } from '../../editing/context/lockedObjects'
import { topicIdOfPointerTarget } from '../../editing/context/pointerTargets'
import { plainTopicsOf } from '../../editing/context/selections'
import { topicOf } from '../../editing/context/sheetChanges'
import { interrupted } from '../../editing/titles/inPlaceEditing'
import { addChildTopics, canHaveFloatingTopics, sheetPositionOf } from '../../editing/topics/insertedTopics'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { absoluteBoundsOfTopicNode } from '../../layout/queries/figureBounds'
import { scaleFactorForReversedZooming } from '../../toolkit/viewport/viewportMetrics'
import { isSameDocumentRevision } from '../../toolkit/vocabulary/topicTraversal'
import { type DragSessionOf, dragSessionOf } from '../handling/dragGesture'
import { makeExtendedHitTester } from '../handling/hitTesting'
import type { RequestHandler, RequestHandlingOptions } from '../handling/requestHandler'
import type { SupportingViewComposer } from '../handling/supportingViews'
import { makeHitTesterForTopicNode } from '../selection/topicSelection'
import {
  applyPreselectionEffect,
  makeOutlineViewFactory,
  topicOutlineViewConfigurations,
} from '../supportingViews/outlines'
import { dropIndicatorViewsForDrop } from '../topics/dragging/dropPreview'
import { dropTargetAtPoint } from '../topics/dragging/dropSearch'
import { dropItemsOnTopic, topicsFromDropItems } from './droppedItems'

type ExternalItemsDragSession = DragSessionOf<'external-items'>
type OptionsWithFigure = RequestHandlingOptions & { readonly sheetFigure: SheetFigure }

/** Items from outside the page land on a topic, between topics, or floating: wherever the last drag has shown. */
export function makeRequestHandlerForInboundDrop(): RequestHandler {
  const hitTest = makeExtendedHitTester([makeHitTesterForTopicNode()])

  function aim(request: ItemsRequest, context: EditContext, options: OptionsWithFigure): ExternalItemsDragSession {
    const { sheetFigure, zoomScale = 1 } = options
    const point = pointOf(request)
    const hit = hitTest({ input: context, point, pointerType: request.pointerType, sheetFigure, zoomScale, options })
    const figure = hit?.kind === 'topic' ? sheetFigure.topicFigureByTopicId.get(hit.id) : undefined
    const target = figure?.viewAttributes.canHaveChildrenTopics
      ? { targetTopic: figure.topicId, targetDrop: null }
      : { targetTopic: null, targetDrop: dropTargetAtPoint(point, sheetFigure, [], null) }
    return { kind: 'drag-drop', source: 'external-items', currentPoint: point, ...target }
  }

  return (request, context, options) => {
    const { sheetFigure } = options
    const session = dragSessionOf(context.editSession, 'external-items')
    if (request.kind === 'drag' && 'items' in request && sheetFigure) {
      const editSession = aim(request, context, { ...options, sheetFigure })
      const running = context.editSession
      if (running && !session && running.kind !== 'text-edit') {
        return 'currentPoint' in running
          ? { ...context, editSession: { ...running, currentPoint: editSession.currentPoint } }
          : context
      }
      return { ...(session ? context : interrupted(context, options)), editSession }
    }
    if (!session) return context
    if (request.kind === 'dragOut' || request.kind === 'dragEnd') return { ...context, editSession: null }
    if (request.kind !== 'drop') return context
    const items = 'items' in request ? request.items : []
    const sheet = sheetFigure && dropItems(items, session, context.sheet, { ...options, sheetFigure })
    return sheet && !isSameDocumentRevision(sheet, context.sheet)
      ? { ...context, sheet, editSession: { ...session, committed: true } }
      : { ...context, editSession: null }
  }
}

function dropItems(
  items: readonly ClipboardItem[],
  { targetTopic, targetDrop, currentPoint }: ExternalItemsDragSession,
  sheet: SheetView,
  { sheetFigure, lockedObjects }: OptionsWithFigure,
): SheetView | null {
  if (targetTopic !== null) {
    const topic = isTopicLocked(targetTopic, lockedObjects) ? null : topicOf(sheet, targetTopic)
    return topic && dropItemsOnTopic(items, topic, sheetFigure)
  }
  const topics = topicsFromDropItems(items)
  if (topics.length === 0) return null
  if (!targetDrop) {
    if (!canHaveFloatingTopics(sheetFigure)) return null
    for (const topic of topics) topic.attrs({ position: sheetPositionOf(currentPoint, sheetFigure) })
    return sheet.rootTopic.asMutable().addDetachedChildren(topics).commit().ownerSheet
  }
  const { parentTopicId, insertionIndex: at, attributeChanges = {} } = targetDrop
  for (const topic of topics) topic.attrs(attributeChanges)
  const parent = topicOf(sheet, parentTopicId)
  return parent && addChildTopics(parent, topics, sheetFigure, { at, insertPoint: currentPoint })
}

/** A pale outline around the topic that would take the items, or the sign of the place between topics. */
export function makeSupportingViewComposerForInboundDrop(): SupportingViewComposer {
  return input => {
    const session = dragSessionOf(input.editSession, 'external-items')
    if (!session) return {}
    if (session.targetDrop) return { views: dropIndicatorViewsForDrop(input, session.targetDrop) }
    const figure = input.sheetFigure?.topicFigureByTopicId.get(session.targetTopic ?? '')
    // A topic has one outline at most.
    const isOutlined = (id: string) =>
      plainTopicsOf(input.selection)?.includes(id) || topicIdOfPointerTarget(input.pointerTarget) === id
    if (!figure || isOutlined(figure.topicId)) return {}
    const scale = scaleFactorForReversedZooming(input.zoomScale ?? 1)
    const outlineOf = makeOutlineViewFactory(topicOutlineViewConfigurations(), scale)
    return {
      views: [applyPreselectionEffect(outlineOf(`topic-outline:${figure.topicId}`, absoluteBoundsOfTopicNode(figure)))],
    }
  }
}
