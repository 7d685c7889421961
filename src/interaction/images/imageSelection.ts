/*
 * Decides when a topic's picture can be hit, and outlines the pictures that are selected or under
 * the pointer. The composer joins the selection with the pointer target, draws one outline for
 * each picture, and asks for the last selected one to be revealed. Outlines and resize handles
 * both take their bounds from `shownImageBoundsOf`, which keeps them together during a resize.
 */
import { compactMap } from '../../basics/existence'
import { isPointInside, type Rect } from '../../basics/geometry/rect'
import type { EditSession } from '../../editing/context/editContext'
import { isTopicLocked } from '../../editing/context/lockedObjects'
import { imageTopicIdOfPointerTarget } from '../../editing/context/pointerTargets'
import { plainTopicsOf, selectedImagesOf } from '../../editing/context/selections'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { absoluteBoundsOfTopicImage } from '../../layout/queries/figureBounds'
import { dragSessionOf } from '../handling/dragGesture'
import { type HitTester, makeHitTesterForUnlockedTopics } from '../handling/hitTesting'
import type { SupportingViewComposer } from '../handling/supportingViews'
import { makePictureOutlineFactory, objectsToOutline } from '../supportingViews/outlines'

/** A picture is hit only once its topic, or any picture, is selected. */
export function makeHitTesterForTopicImage(): HitTester {
  return makeHitTesterForUnlockedTopics(({ input: { selection }, point, topicFigure }) => {
    const { topicId } = topicFigure
    const bounds = absoluteBoundsOfTopicImage(topicFigure)
    if (!bounds || !isPointInside(point, bounds)) return null
    // Otherwise null, so that the pointer can still reach the topic itself through another tester.
    return selection?.kind === 'images' || plainTopicsOf(selection)?.includes(topicId)
      ? { kind: 'image', topicId }
      : null
  })
}

export function imageOutlineViewId(topicId: string): string {
  return `topic-image-outline:${topicId}`
}

export function makeSupportingViewComposerForSelectedImages(): SupportingViewComposer {
  return ({ sheetFigure, selection, pointerTarget, editSession, zoomScale, isFocused, lockedObjects }) => {
    const selectedIds = selectedImagesOf(selection)
    const images = objectsToOutline(selectedIds, imageTopicIdOfPointerTarget(pointerTarget))
    const views = compactMap(images, ({ id, isPreselected }) => {
      const figure = sheetFigure?.topicFigureByTopicId.get(id)
      const bounds = figure && shownImageBoundsOf(figure, editSession)
      // A lock hides only the outline of a picture under the pointer; one that is already selected
      // keeps its outline.
      if (!bounds || (isPreselected && isTopicLocked(id, lockedObjects))) return null
      return makePictureOutlineFactory(isPreselected, zoomScale)(imageOutlineViewId(id), bounds, isFocused)
    })
    const last = selection?.noReveal ? undefined : sheetFigure?.topicFigureByTopicId.get(selectedIds.at(-1) ?? '')
    // The laid-out bounds, not those of a running resize, so the rect to reveal doesn't follow the
    // drag.
    const lastBounds = last && absoluteBoundsOfTopicImage(last)
    // The id depends on the topic alone, so the same picture isn't revealed again each time this
    // is composed.
    return { views, rectToReveal: lastBounds ? { ...lastBounds, id: `image:${last.topicId}` } : null }
  }
}

/** While the picture is being resized, the bounds that it would get. */
export function shownImageBoundsOf(figure: TopicFigure, editSession: EditSession | null): Rect | null {
  // Only the picture being resized takes its bounds from the session; others keep the laid-out
  // ones.
  const session = dragSessionOf(editSession, 'image-resize-handle')
  return session?.sourceTopicId === figure.topicId ? session.newImageBounds : absoluteBoundsOfTopicImage(figure)
}
