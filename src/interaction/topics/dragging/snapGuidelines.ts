/*
 * Draws the guidelines that show what a dragged topic or zone has snapped to. For each snap target
 * the axis is read from its offset, and a line with two cross marks is computed in a frame where
 * it runs horizontally. The result is mapped back to sheet coordinates and made into a shape. A
 * map keyed by frame keeps at most one line for each axis, and the first target that yields a line
 * wins.
 */
import { type Path, pathForRect } from '../../../basics/geometry/path'
import { intersectionsOfPathWithLine } from '../../../basics/geometry/pathIntersections'
import { nearestPointTo, type Point, translate } from '../../../basics/geometry/point'
import { centerOf, intersectionOfRects, type Rect } from '../../../basics/geometry/rect'
import { identityTransposer, swappingXYTransposer, type Transposer } from '../../../basics/geometry/transposer'
import type { Vector } from '../../../basics/geometry/vector'
import { isNearlyEqual } from '../../../basics/numbers'
import type { SnapCandidate } from '../../../editing/context/dragDropSession'
import { rgba } from '../../../toolkit/color/rgba'
import type { ShapeView } from '../../../toolkit/view/viewRecord'
import { scaleFactorForReversedZooming } from '../../../toolkit/viewport/viewportMetrics'
import { dragSessionOf } from '../../handling/dragGesture'
import type { SupportingViewComposer } from '../../handling/supportingViews'
import type { GuidelineOptions } from './snapping'

/** The lengths but `endExtension` are in pixels of the screen. */
const GuidelineViewMetrics = { endExtension: 10, markHalfSize: 2, lineWidth: 0.7, color: rgba(255, 0, 0, 0.7) }

/** Shows with what the dragged topics have lined up: at most one line on each axis. */
export function makeSupportingViewComposerForTopicSnapTargets({
  extraLengthForEndOfGuideline = GuidelineViewMetrics.endExtension,
}: GuidelineOptions = {}): SupportingViewComposer {
  return ({ editSession, zoomScale = 1 }) => {
    const { snapTargets, snapOffset } = dragSessionOf(editSession, 'topic') ?? dragSessionOf(editSession, 'zone') ?? {}
    if (!snapTargets || !snapOffset) return {}
    const views = new Map<Transposer, ShapeView>()
    for (const candidate of snapTargets) {
      const { x, y } = candidate.snapOffset
      // An offset without an x part, such as (0, 4), has moved the source vertically to line up on
      // a horizontal line, which needs no swap. One with an x part is treated as a vertical line
      // with x and y swapped.
      const frame = x === 0 ? identityTransposer : swappingXYTransposer
      if ((x === 0 && y === 0) || views.has(frame)) continue
      const guideline = guidelineFor(candidate, snapOffset, frame, extraLengthForEndOfGuideline)
      // A candidate without a guideline leaves its frame unclaimed, so a later one on the same
      // axis can still fill it.
      if (guideline) views.set(frame, guidelineView(candidate, guideline, scaleFactorForReversedZooming(zoomScale)))
    }
    return { views: [...views.values()] }
  }
}

/**
 * The points are in sheet coordinates, already mapped back from the frame.
 */
interface Guideline {
  readonly start: Point
  readonly end: Point
  readonly marks: readonly Point[]
}

/**
 * In the frame the line is horizontal. It runs along both objects, and is marked where they face each other.
 *
 *     ──┬────────x───────x────────┬──
 *       │ source │       │ target │
 */
function guidelineFor(
  candidate: SnapCandidate,
  snapOffset: Vector,
  { tPoint, tRect, rPoint }: Transposer,
  extension: number,
): Guideline | null {
  // The session's offset brings the source to where it is shown after snapping, so the marks fit
  // the snapped position and not that of the pointer.
  const source = tRect(translate(candidate.sourceBounds, snapOffset))
  const target = tRect(candidate.targetBounds)
  const from = tPoint(translate(candidate.sourcePoint, candidate.snapOffset))
  // The line can cross an outline more than once. The crossing nearest to the other object's
  // centre is taken, which is the side that faces it.
  const markOn = (rect: Rect, other: Rect) =>
    nearestPointTo(
      centerOf(other),
      intersectionsOfPathWithLine(pathForRect(rect), from, tPoint(candidate.targetPoint), 0.1),
    )
  const sourceMark = markOn(source, target)
  const targetMark = markOn(target, source)
  if (!sourceMark || !targetMark) return null

  const marks = [rPoint(sourceMark), rPoint(targetMark)]
  const sourceX = centerOf(source).x
  const targetX = centerOf(target).x
  // With the centres in one place along the line neither object comes first, so the line extends
  // equally both ways by half the wider one. Widths of 100 and 60 with an extension of 10 give a
  // reach of 60.
  if (isNearlyEqual(sourceX, targetX)) {
    const reach = Math.max(source.width, target.width) / 2 + extension
    const { y } = sourceMark
    return { start: rPoint({ x: sourceX - reach, y }), end: rPoint({ x: sourceX + reach, y }), marks }
  }
  const overlap = intersectionOfRects(source, target)
  // Decides whether the line goes from source to target rightwards. If the marks have changed
  // places, the objects may overlap, and then an overlap of no negative size counts as running
  // right.
  const runsRight = sourceMark.x <= targetMark.x ? sourceX <= targetX : overlap.width >= 0 && overlap.height >= 0
  const sign = runsRight ? 1 : -1
  // Each end passes the far edge by the extension. With the source from 0 to 100, the target from
  // 200 to 260 and an extension of 10, the marks are at 100 and 200, and the line runs from 100 -
  // 110 = -10 to 200 + 70 = 270.
  return {
    start: rPoint(translate(sourceMark, -sign * (source.width + extension))),
    end: rPoint(translate(targetMark, sign * (target.width + extension))),
    marks,
  }
}

function guidelineView(
  { targetType, targetId }: SnapCandidate,
  { start, end, marks }: Guideline,
  scale: number,
): ShapeView {
  // Scaled like the line width, so that marks and line look the same at every zoom. At scale 2 a
  // mark reaches 4 units from its centre.
  const size = GuidelineViewMetrics.markHalfSize * scale
  const crossAt = (mark: Point): Path => [
    { moveTo: translate(mark, -size, -size) },
    { lineTo: translate(mark, size, size) },
    { moveTo: translate(mark, -size, size) },
    { lineTo: translate(mark, size, -size) },
  ]
  // The end points are part of the id, so a line that moves counts as a different view, even for
  // the same target.
  return {
    id: ['topic-snap-guideline', targetType, targetId, start.x, start.y, end.x, end.y].join(':'),
    type: 'shape',
    path: [{ moveTo: start }, { lineTo: end }, ...marks.flatMap(crossAt)],
    strokeColor: GuidelineViewMetrics.color,
    lineWidth: GuidelineViewMetrics.lineWidth * scale,
  }
}
