/*
 * Resizes selected pictures by handles on their outlines. `handlesOfSelectedImages` places the
 * handles for both the hit tester and the composer, so what is drawn is also what can be gripped.
 * A hit names a topic and an orientation, from which the drag handler works out new bounds at
 * every step and keeps them in the session for the preview, outline and handles. The sheet is
 * changed only by the drop. Each step starts from the laid-out bounds and not from the step
 * before, so changes don't pile up.
 */
import type { Point } from '../../basics/geometry/point'
import type { Rect } from '../../basics/geometry/rect'
import type { Size } from '../../basics/geometry/size'
import { vectorFor } from '../../basics/geometry/vector'
import { clamp } from '../../basics/numbers'
import { isImageShown } from '../../editing/content/images'
import { isTopicLocked } from '../../editing/context/lockedObjects'
import { updateTopics } from '../../editing/context/sheetChanges'
import { absoluteBoundsOfTopicImage } from '../../layout/queries/figureBounds'
import { scaleFactorForReversedZooming } from '../../toolkit/viewport/viewportMetrics'
import { type DragStep, dragSessionOf, dragStartedAt, makeDragRequestHandler } from '../handling/dragGesture'
import type { HitTester } from '../handling/hitTesting'
import type { RequestHandler } from '../handling/requestHandler'
import {
  cornerPointOfRectFor,
  type ResizeDirection,
  resizeAnchorForCornerDirection,
  resizeAnchorForSideDirection,
  resizeCursorForDirection,
} from '../handling/resizeDirections'
import type { ComposerInput, SupportingViewComposer } from '../handling/supportingViews'
import {
  defaultHandleViewConfiguration,
  handleHitBounds,
  isPointOnHandle,
  makeHandleViewFactory,
} from '../supportingViews/handles'
import {
  imageOutlineViewConfiguration,
  outlineRectForBounds,
  scaledOutlineViewConfiguration,
} from '../supportingViews/outlines'
import { dragPreviewOf } from '../supportingViews/previews'
import { shownImageBoundsOf } from './imageSelection'

/** Of each side, in content units. */
const ImageSizeLimits = { minimum: 20, maximum: 1920 }

/**
 * The order matters where handles of a small picture overlap: the hit test takes the first one
 * that fits.
 */
const CORNERS: readonly ResizeDirection[] = ['down-left', 'up-left', 'up-right', 'down-right']
const CORNERS_AND_SIDES: readonly ResizeDirection[] = [
  'down-left',
  'left',
  'up-left',
  'up',
  'up-right',
  'right',
  'down-right',
  'down',
]

interface ImageHandle {
  readonly topicId: string
  readonly orientation: ResizeDirection
  readonly position: Point
}

/** The handles on the outlines of the selected pictures. A picture whose ratio is locked has them only at its corners. */
function handlesOfSelectedImages({
  sheetFigure,
  selection,
  editSession,
  zoomScale = 1,
}: Pick<ComposerInput, 'sheetFigure' | 'selection' | 'editSession' | 'zoomScale'>): readonly ImageHandle[] {
  if (selection?.kind !== 'images') return []
  // Handles sit on the outline, not on the picture's edge, and the outline depends on the zoom.
  // Hit testing and drawing must therefore pass the same zoom scale, or the handles are gripped
  // beside where they show.
  const outline = scaledOutlineViewConfiguration(
    imageOutlineViewConfiguration(),
    scaleFactorForReversedZooming(zoomScale),
  )
  return selection.topics.flatMap(topicId => {
    const figure = sheetFigure?.topicFigureByTopicId.get(topicId)
    // Topics without a figure and pictures that aren't shown get no handles. With a resize session
    // the bounds come from that session, so the handles move along with the drag.
    const bounds = figure && isImageShown(figure) && shownImageBoundsOf(figure, editSession)
    if (!bounds) return []
    const rect = outlineRectForBounds(bounds, outline)
    const orientations = figure.viewAttributes.isImageRatioLocked ? CORNERS : CORNERS_AND_SIDES
    return orientations.map(orientation => ({
      topicId,
      orientation,
      position: cornerPointOfRectFor(orientation, rect),
    }))
  })
}

export function makeHitTesterForTopicImageResizeHandle(handleSize?: Size): HitTester {
  return {
    testOthers({ input: { selection }, point, sheetFigure, zoomScale, options }) {
      const hitBounds = handleHitBounds(zoomScale, handleSize)
      // No session is passed, so handles are looked for on the laid-out picture.
      const handle = handlesOfSelectedImages({ sheetFigure, selection, editSession: null, zoomScale }).find(
        ({ topicId, position }) =>
          isPointOnHandle(point, position, hitBounds) && !isTopicLocked(topicId, options.lockedObjects),
      )
      if (!handle) return null
      const { topicId, orientation } = handle
      return { kind: 'image-resize-handle', topicId, orientation, quickLiftingEnabled: true }
    },
  }
}

export function makeRequestHandlerForResizingSelectedTopicImageByDraggingResizeHandles(): RequestHandler {
  // Shared by lift, drag and drop, so all three agree on the size for a given point. Null if the
  // topic or its picture is gone, or if the orientation isn't a known direction.
  function boundsAt(topicId: string, orientation: string, { point, sheetFigure }: DragStep) {
    const figure = sheetFigure.topicFigureByTopicId.get(topicId)
    const oldBounds = figure && absoluteBoundsOfTopicImage(figure)
    const direction = directionOf(orientation)
    if (!oldBounds || !direction) return null
    return {
      oldBounds,
      newBounds: resizedImageBounds(oldBounds, direction, point, figure.viewAttributes.isImageRatioLocked),
    }
  }

  return makeDragRequestHandler({
    source: 'image-resize-handle',
    lift(target, step) {
      if (target.kind !== 'image-resize-handle') return null
      const { topicId: sourceTopicId, orientation } = target
      // The corner or side goes to the pointer right at the lift, even if the handle was gripped
      // off its center.
      const newImageBounds = boundsAt(sourceTopicId, orientation, step)?.newBounds
      if (!newImageBounds) return null
      return { ...dragStartedAt(step.point), source: 'image-resize-handle', sourceTopicId, orientation, newImageBounds }
    },
    drag(session, step) {
      const bounds = boundsAt(session.sourceTopicId, session.orientation, step)
      return bounds && { ...session, newImageBounds: bounds.newBounds }
    },
    // The bounds are worked out anew from the point of the drop; those in the session serve the
    // display only.
    drop({ sourceTopicId, orientation }, step) {
      const bounds = boundsAt(sourceTopicId, orientation, step)
      if (!bounds) return null
      const { oldBounds, newBounds } = bounds
      // Only a side that changed is written; spreading false adds nothing. Pulling the right side
      // of a 100 by 50 picture to 140 gives just `imageWidth: 140` and leaves the stored height
      // alone. The new position isn't stored either.
      const sizeChange = {
        ...(newBounds.width !== oldBounds.width && { imageWidth: newBounds.width }),
        ...(newBounds.height !== oldBounds.height && { imageHeight: newBounds.height }),
      }
      return { sheet: updateTopics(step.context.sheet, [sourceTopicId], sizeChange) }
    },
  })
}

/**
 * Targets and sessions carry the orientation as a plain string. Looking it up narrows the type and
 * gives undefined for anything else.
 */
function directionOf(orientation: string): ResizeDirection | undefined {
  return CORNERS_AND_SIDES.find(direction => direction === orientation)
}

/** The bounds with one corner or side at the pointer, and the opposite one where it was. */
export function resizedImageBounds(
  bounds: Rect,
  direction: ResizeDirection,
  pointer: Point,
  isRatioLocked: boolean,
): Rect {
  const cornerFrame = resizeAnchorForCornerDirection(direction)
  // A direction has either a corner frame or a side frame. A side with a locked ratio gets none,
  // and the bounds come back unchanged.
  const frame = cornerFrame ?? (isRatioLocked ? null : resizeAnchorForSideDirection(direction))
  if (!frame) return bounds
  const rect = frame.tRect(bounds)
  // The pointer's distance from the corner, turned into the frame, where growing is always
  // positive. Take 'up-left' on a rect at 100, 100 of 200 by 100, with the pointer at 80, 90: the
  // distance -20, -10 becomes 20, 10, the size 220 by 110, and turned back the rect starts at 80,
  // 90 while its lower right corner stays at 300, 200.
  const offset = frame.tPoint(vectorFor(pointer, cornerPointOfRectFor(direction, bounds)))
  const limited = (length: number) => clamp(length, ImageSizeLimits.minimum, ImageSizeLimits.maximum)
  // A side moves only the frame's height, so the width is kept. For 'left' and 'right' the frame
  // swaps the axes, and its height is the picture's width.
  const width = cornerFrame ? limited(rect.width + offset.x) : rect.width
  // With a locked ratio only the x distance counts and the height follows: 200 by 100 widened to
  // 300 becomes 300 by 150.
  const height = isRatioLocked ? (width * rect.height) / rect.width : limited(rect.height + offset.y)
  return frame.rRect({ ...rect, width, height })
}

export function makeSupportingViewComposerForImageResizeHandles(handleViewSize?: Size): SupportingViewComposer {
  const configuration = defaultHandleViewConfiguration(handleViewSize)
  return input => {
    const { selection, editSession, zoomScale = 1, isFocused, lockedObjects } = input
    // Handles disappear during every edit session but their own, so they aren't in the way of
    // other gestures.
    if (selection?.kind !== 'images' || (editSession && !dragSessionOf(editSession, 'image-resize-handle'))) return {}
    const makeHandle = makeHandleViewFactory(configuration, scaleFactorForReversedZooming(zoomScale))
    const views = handlesOfSelectedImages(input)
      .filter(({ topicId }) => !isTopicLocked(topicId, lockedObjects))
      .map(({ topicId, orientation, position }) =>
        makeHandle(`topic-image-resize-handle-${orientation}:${topicId}`, position, isFocused),
      )
    return { views }
  }
}

/** The cursor of a handle and, while that is dragged, a pale picture of the new size. */
export function makeSupportingViewComposerForImageResizePreview(): SupportingViewComposer {
  const cursorFor = (orientation: string) => {
    const direction = directionOf(orientation)
    return direction && resizeCursorForDirection(direction)
  }
  return ({ sheetFigure, selection, pointerTarget, editSession }) => {
    if (selection?.kind !== 'images') return {}
    // The hovered handle sets the cursor only while no session runs. During a resize the session's
    // orientation does, as the pointer may have left the handle once a size limit is reached.
    if (!editSession && pointerTarget?.kind === 'image-resize-handle')
      return { cursor: cursorFor(pointerTarget.orientation) }
    const session = dragSessionOf(editSession, 'image-resize-handle')
    const imageView = session && sheetFigure?.topicFigureByTopicId.get(session.sourceTopicId)?.nodeContent.imageView
    if (!imageView) return {}
    // The new bounds are spread after the preview and replace its position and size, which
    // stretches the picture as the drop would.
    return {
      views: [{ ...dragPreviewOf(imageView), ...session.newImageBounds, opacity: 0.5 }],
      cursor: cursorFor(session.orientation),
    }
  }
}
