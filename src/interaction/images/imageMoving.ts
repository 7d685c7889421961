/*
 * Runs the drag of a topic's picture and draws what shows meanwhile. The session's `possibleDrop`
 * carries the state: a topic with a side, 'detached', 'forbidden' or null. Lifting and dragging
 * work it out from the pointer, and the drop carries it out on the sheet. Two composers read the
 * same session, one for the pale picture that follows the pointer and one for the regions of the
 * target topic. Finding a region and drawing it both use `imagePlacementRegionsOf`, so the
 * highlighted region is the one that counts at the drop.
 */
import { clockwiseQuarterOvalTo, mapPathPoints, type Path, pathForRect } from '../../basics/geometry/path'
import { type Point, pointOf, translate } from '../../basics/geometry/point'
import { isPointInside, type Rect } from '../../basics/geometry/rect'
import { RectSide } from '../../basics/geometry/rectSide'
import { isImageShown } from '../../editing/content/images'
import type { ImageDrop } from '../../editing/context/dragDropSession'
import { isTopicLocked, type LockedObject } from '../../editing/context/lockedObjects'
import { topicOf } from '../../editing/context/sheetChanges'
import { detachImage, moveImageToTopic } from '../../editing/dragging/imageDrops'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import {
  absoluteBoundsOfTopicImage,
  absoluteBoundsOfTopicNode,
  absoluteBranchBoundsOf,
} from '../../layout/queries/figureBounds'
import { transposerForSide } from '../../layout/queries/growthDirections'
import { topicFiguresIn } from '../../layout/queries/topicFigures'
import type { ShapeView } from '../../toolkit/view/viewRecord'
import { scaleFactorForReversedZooming } from '../../toolkit/viewport/viewportMetrics'
import {
  type DragSessionOf,
  dragOffsetOf,
  dragSessionOf,
  dragStartedAt,
  makeDragRequestHandler,
} from '../handling/dragGesture'
import type { RequestHandler } from '../handling/requestHandler'
import type { SupportingViewComposer } from '../handling/supportingViews'
import { SelectionOutlineColor } from '../supportingViews/outlines'
import { dragPreviewOf } from '../supportingViews/previews'

/** A picture is dragged to another side of its topic, onto another topic, or off to stand by itself. */
export function makeRequestHandlerForMovingTopicImageByDragging(): RequestHandler {
  return makeDragRequestHandler({
    source: 'image',
    lift(target, { point, sheetFigure, lockedObjects }) {
      // A target of another kind gives false and an unknown topic undefined; both end the lift
      // below.
      const figure = target.kind === 'image' && sheetFigure.topicFigureByTopicId.get(target.topicId)
      if (!figure) return null
      // When `isImageShown` says no, the session still starts, but as 'forbidden', and
      // `withPossibleDrop` holds it there to the end. A point outside all regions leaves null here
      // and not 'detached', so merely lifting a picture never marks it for detaching.
      const possibleDrop = isImageShown(figure) ? topicImageDropTarget(point, sheetFigure, lockedObjects) : 'forbidden'
      return { ...dragStartedAt(point), source: 'image', sourceTopicId: figure.topicId, possibleDrop }
    },
    // Missing every region means that the picture is to stand by itself. Locked topics offer no
    // regions, so over one of them the result is also 'detached', unless another topic has a
    // region at that point.
    drag: (session, { point, sheetFigure, lockedObjects }) =>
      withPossibleDrop(session, topicImageDropTarget(point, sheetFigure, lockedObjects) ?? 'detached'),
    // Null makes a drop outside the viewport change nothing; the next drag step inside sets a new
    // target.
    dragOut: session => withPossibleDrop(session, null),
    drop({ sourceTopicId, possibleDrop, currentPoint }, { context, sheetFigure }) {
      // The topic is read from the sheet only if the figure still has it. One that vanished during
      // the drag makes the drop answer null.
      const source = sheetFigure.topicFigureByTopicId.has(sourceTopicId) ? topicOf(context.sheet, sourceTopicId) : null
      if (!source || !possibleDrop || possibleDrop === 'forbidden') return null
      const { sheet, topicId } =
        possibleDrop === 'detached'
          ? detachImage(source, currentPoint)
          : moveImageToTopic(source, possibleDrop.targetTopicId, possibleDrop.targetImagePlacement)
      // The id comes from the edit and not from the session, because the picture may belong to
      // another topic now. Selection and pointer target both follow it there.
      return { sheet, selection: { kind: 'images', topics: [topicId] }, pointerTarget: { kind: 'image', topicId } }
    },
  })
}

/** What is forbidden stays so, also after the pointer has left the viewport. */
function withPossibleDrop(session: DragSessionOf<'image'>, possibleDrop: ImageDrop | null): DragSessionOf<'image'> {
  return session.possibleDrop === 'forbidden' ? session : { ...session, possibleDrop }
}

/**
 * The first topic of the walk that has a region around the point, or null. The type leaves out the
 * string values of a drop, since 'detached' and 'forbidden' are for the caller to decide.
 */
export function topicImageDropTarget(
  point: Point,
  sheetFigure: SheetFigure,
  lockedObjects?: readonly LockedObject[],
): Exclude<ImageDrop, string> | null {
  const prune = (figure: TopicFigure) => !isPointInside(point, absoluteBranchBoundsOf(figure))
  for (const figure of topicFiguresIn(sheetFigure, { prune })) {
    // Passes over this topic only. Its subtopics are still visited, as pruning looks at nothing
    // but the branch bounds.
    if (figure.viewAttributes.isOutOfScope || isTopicLocked(figure.topicId, lockedObjects)) continue
    const found = imagePlacementRegionsOf(figure).find(({ region }) => isPointInside(point, region))
    if (found) return { targetTopicId: figure.topicId, targetImagePlacement: found.placement }
  }
  return null
}

/**
 *     ┌──────┬────────────┬───────┐
 *     │      │    top     │       │
 *     │ left ├────────────┤ right │
 *     │      │   bottom   │       │
 *     └──────┴────────────┴───────┘
 */
export function imagePlacementRegionsOf(
  figure: TopicFigure,
): readonly { readonly placement: RectSide; readonly region: Rect }[] {
  // The four regions fill the node without a gap. For a node at 100, 50 that is 200 wide and 60
  // high, left covers x from 100 to 150 and right from 250 to 300, both at full height; top and
  // bottom share x from 150 to 250 and meet at y = 80.
  const { x, y, width, height } = absoluteBoundsOfTopicNode(figure)
  const quarter = width / 4
  const middle = { x: x + quarter, width: width / 2, height: height / 2 }
  return [
    { placement: RectSide.Left, region: { x, y, width: quarter, height } },
    { placement: RectSide.Top, region: { ...middle, y } },
    { placement: RectSide.Bottom, region: { ...middle, y: y + height / 2 } },
    { placement: RectSide.Right, region: { x: x + 3 * quarter, y, width: quarter, height } },
  ]
}

export function makeSupportingViewComposerForMovingTopicImage(): SupportingViewComposer {
  return ({ sheetFigure, editSession }) => {
    const session = dragSessionOf(editSession, 'image')
    if (!sheetFigure || !session) return {}
    // A forbidden drag shows only the cursor; no picture follows the pointer.
    if (session.possibleDrop === 'forbidden') return { cursor: 'no-drop' }
    const figure = sheetFigure.topicFigureByTopicId.get(session.sourceTopicId)
    const view = figure?.nodeContent.imageGroupView
    const bounds = figure && absoluteBoundsOfTopicImage(figure)
    if (!view || !bounds) return { cursor: 'grabbing' }
    // The place is the picture's laid-out corner moved by the way dragged so far, so the pointer
    // keeps its grip on the same spot. It and the opacity are spread after the preview in order to
    // override what that brings.
    const preview = { ...dragPreviewOf(view), ...translate(pointOf(bounds), dragOffsetOf(session)), opacity: 0.5 }
    return { views: [preview], cursor: 'grabbing' }
  }
}

/** Shows the four places that the topic under a dragged picture has for it. */
export function makeSupportingViewComposerForImageDropIndicator(): SupportingViewComposer {
  return ({ sheetFigure, editSession, zoomScale = 1 }) => {
    const drop = dragSessionOf(editSession, 'image')?.possibleDrop
    // Null and the string values name no topic, so there are no regions to show.
    if (!drop || typeof drop === 'string') return {}
    const figure = sheetFigure?.topicFigureByTopicId.get(drop.targetTopicId)
    if (!figure) return {}
    // The placement is part of the id, since one topic gets four of these views at once. The line
    // width is scaled against the zoom, and the region that a drop would use is filled more
    // strongly than the rest.
    const views = imagePlacementRegionsOf(figure).map(
      ({ placement, region }): ShapeView => ({
        id: `image-drop-indicator:${figure.topicId}:${placement}`,
        type: 'shape',
        path: pathOfRegion(placement, region),
        strokeColor: SelectionOutlineColor,
        lineWidth: 2 * scaleFactorForReversedZooming(zoomScale),
        fillColor: { ...SelectionOutlineColor, a: placement === drop.targetImagePlacement ? 0.5 : 0.15 },
      }),
    )
    return { views }
  }
}

/**
 * In content units and not scaled against the zoom, so the rounding grows and shrinks with the
 * topic.
 */
const CORNER_RADIUS = 4

/** The regions at the sides are round at their outer corners. */
function pathOfRegion(placement: RectSide, region: Rect): Path {
  if (placement === RectSide.Top || placement === RectSide.Bottom) return pathForRect(region)
  // The path is written once, for a frame in which the outer side is on the right. `tRect` takes
  // the region into that frame and `rPoint` takes the finished points back.
  const { tRect, rPoint } = transposerForSide(placement)
  const { x: left, y: top, width, height } = tRect(region)
  const right = left + width
  const bottom = top + height
  // In the frame, a region from 0, 0 to 50, 60 runs along the top to 46, 0, curves to 50, 4, goes
  // down to 50, 56, curves to 46, 60 and returns along the bottom. The second arc runs back to the
  // left, hence its negative x radius.
  return mapPathPoints(rPoint)([
    { moveTo: { x: left, y: top } },
    { lineTo: { x: right - CORNER_RADIUS, y: top } },
    ...clockwiseQuarterOvalTo({ x: right, y: top + CORNER_RADIUS }, CORNER_RADIUS, CORNER_RADIUS),
    { lineTo: { x: right, y: bottom - CORNER_RADIUS } },
    ...clockwiseQuarterOvalTo({ x: right - CORNER_RADIUS, y: bottom }, -CORNER_RADIUS, CORNER_RADIUS),
    { lineTo: { x: left, y: bottom } },
    'close',
  ])
}
