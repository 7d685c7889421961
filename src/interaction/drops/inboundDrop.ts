/*
 * Follows items dragged in from outside the page until they are part of the sheet. The request
 * handler keeps an `external-items` session in the context, with the topic or the place between
 * topics under the pointer, and the view composer draws from that session. A drop request clears
 * the session, so `dropPlaceOf` has to be asked before; it keeps the session with the sheet and
 * figure of that moment. `dropItems` can therefore run later, against a newer sheet, and looks the
 * targets up there by their ids.
 */
import { pointOf } from '../../basics/geometry/point'
import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import type { ClipboardItem } from '../../editing/context/clipboardItem'
import type { EditContext } from '../../editing/context/editContext'
import type { ItemsRequest } from '../../editing/context/editRequest'
import type { ExecutorOptions } from '../../editing/context/executor'
import { isTopicLocked } from '../../editing/context/lockedObjects'
import { topicIdOfPointerTarget } from '../../editing/context/pointerTargets'
import { plainTopicsOf } from '../../editing/context/selections'
import { topicOf } from '../../editing/context/sheetChanges'
import { interrupted } from '../../editing/titles/inPlaceEditing'
import { addChildTopics, canHaveFloatingTopics, sheetPositionOf } from '../../editing/topics/insertedTopics'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { absoluteBoundsOfTopicNode } from '../../layout/queries/figureBounds'
import { scaleFactorForReversedZooming } from '../../toolkit/viewport/viewportMetrics'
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

/** Shows where items from outside the page would land: on a topic, between topics, or floating. */
export function makeRequestHandlerForInboundDrop(): RequestHandler {
  const hitTest = makeExtendedHitTester([makeHitTesterForTopicNode()])

  // At most one of the two targets is set. A topic that was hit takes the items only when it can
  // have children. Otherwise a place between topics is searched at the same point, and when none
  // is found both are null, which stands for floating.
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
      // Any other session but a text edit is kept: it follows the pointer if it has a
      // `currentPoint`, and the items get no session of their own.
      if (running && !session && running.kind !== 'text-edit') {
        return 'currentPoint' in running
          ? { ...context, editSession: { ...running, currentPoint: editSession.currentPoint } }
          : context
      }
      // Only the first move, which may meet a text edit, goes through `interrupted`; later moves
      // just replace their own session.
      return { ...(session ? context : interrupted(context, options)), editSession }
    }
    const isOver = request.kind === 'drop' || request.kind === 'dragOut' || request.kind === 'dragEnd'
    // A drop only clears the session here; it is `dropItems` that changes the sheet.
    return session && isOver ? { ...context, editSession: null } : context
  }
}

/** Where a drag was let go: what it showed, and on what. */
export interface DropPlace {
  readonly session: ExternalItemsDragSession
  /**
   * Its order of siblings gives the insertion index a meaning once the sheet has changed.
   */
  readonly sheet: SheetView
  readonly sheetFigure: SheetFigure
}

/** Null while nothing from outside is dragged over the sheet. */
export function dropPlaceOf({
  sheet,
  sheetFigure,
  editSession,
}: EditContext & Pick<ExecutorOptions, 'sheetFigure'>): DropPlace | null {
  const session = dragSessionOf(editSession, 'external-items')
  return session && sheetFigure ? { session, sheet, sheetFigure } : null
}

/**
 * The sheet may have changed since the drag was let go. What has lost its target floats where it was let go. Null when
 * nothing lands.
 */
export function dropItems(
  items: readonly ClipboardItem[],
  { session: { targetTopic, targetDrop, currentPoint }, ...former }: DropPlace,
  sheet: SheetView,
  options: ExecutorOptions,
): SheetView | null {
  const sheetFigure = options.sheetFigure ?? former.sheetFigure
  // Null for a drop beside the topics, and also when the target has gone since.
  const target = targetTopic === null ? null : topicOf(sheet, targetTopic)
  // The locks are those of now. A locked target refuses the items; they don't float instead.
  if (target && isTopicLocked(target.id, options.lockedObjects)) return null
  if (target) return dropItemsOnTopic(items, target, sheetFigure)
  const topics = topicsFromDropItems(items)
  if (topics.length === 0) return null
  const parent = targetDrop && topicOf(sheet, targetDrop.parentTopicId)
  if (parent) {
    for (const topic of topics) topic.attrs(targetDrop.attributeChanges ?? {})
    // The index counts the children in the former sheet, so it is translated to those of this one.
    const at = indexSince(topicOf(former.sheet, parent.id), targetDrop.insertionIndex, parent)
    return addChildTopics(parent, topics, sheetFigure, { at, insertPoint: currentPoint })
  }
  // The point was measured on the former figure, so that figure converts it, even when a newer one
  // is given.
  if (canHaveFloatingTopics(former.sheetFigure)) {
    for (const topic of topics) topic.attrs({ position: sheetPositionOf(currentPoint, former.sheetFigure) })
    return sheet.rootTopic.asMutable().addDetachedChildren(topics).commit().ownerSheet
  }
  // On a board nothing floats.
  return targetTopic || targetDrop ? addChildTopics(sheet.rootTopic, topics, sheetFigure) : null
}

/** The place before the first of the siblings behind it that is still there. */
function indexSince(former: TopicView | null, index: number, parent: TopicView): number {
  // With former children a, b, c and index 2, only c is behind the place. If the children are now
  // x, a, b, c, the answer is 3; if c is gone it is their number, so the topics go to the end. The
  // same holds when the former sheet had no such parent.
  const ids = parent.children.map(({ id }) => id)
  const next = former?.children.slice(index).find(({ id }) => ids.includes(id))
  return next ? ids.indexOf(next.id) : ids.length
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
    // A topic without a figure can't be outlined, and one that is selected or is the pointer
    // target is left out.
    if (!figure || isOutlined(figure.topicId)) return {}
    const scale = scaleFactorForReversedZooming(input.zoomScale ?? 1)
    const outlineOf = makeOutlineViewFactory(topicOutlineViewConfigurations(), scale)
    return {
      views: [applyPreselectionEffect(outlineOf(`topic-outline:${figure.topicId}`, absoluteBoundsOfTopicNode(figure)))],
    }
  }
}
