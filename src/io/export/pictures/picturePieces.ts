import { inset, insetsOf } from '../../../basics/geometry/insets'
import { controlBoundsOfPath } from '../../../basics/geometry/pathWalk'
import type { Point } from '../../../basics/geometry/point'
import { boundsOfRects, doRectsIntersect, type Rect, zeroRect } from '../../../basics/geometry/rect'
import { BACKGROUND_VIEW_ID } from '../../../layout/composition/exportContent'
import type { PlacedGroupView } from '../../../layout/figures/topicNode'
import type { GroupView, ViewRecord } from '../../../toolkit/view/viewRecord'

/** A browser reads so many views in a fraction of a second. */
const VIEWS_IN_PIECE = 800

/** By so much shadows, line ends and letters of usual sizes reach beyond what their views tell, in view units. */
const OVERHANG = 200

export interface PicturePiece {
  readonly view: GroupView
  /** Within the picture: around it is the plain background alone. */
  readonly contents: Rect
}

/**
 * The picture once for each of some equal parts of it, with those views alone that may show there: rows from the top, and in each
 * row the pieces from the left.
 */
export function piecesOfPicture(picture: PlacedGroupView): readonly (readonly PicturePiece[])[] {
  const { width, height } = picture
  const whole: Rect = { x: 0, y: 0, width, height }
  const views = picture.subviews.map(view => ({ view, reach: reachOf(view, picture, whole) }))
  return divided(height, views).map(([y, rowHeight]) => {
    const row: Rect = { x: 0, y, width, height: rowHeight }
    const viewsInRow = viewsWithin(row, views)
    return divided(width, viewsInRow).map(([x, pieceWidth]) => {
      const shown = viewsWithin({ ...row, x, width: pieceWidth }, viewsInRow)
      const contents = boundsOfRects(shown.map(({ view, reach }) => (view.id === BACKGROUND_VIEW_ID ? null : reach)))
      return { view: { ...picture, subviews: shown.map(({ view }) => view) }, contents: contents ?? zeroRect }
    })
  })
}

interface ReachingView {
  readonly view: ViewRecord
  readonly reach: Rect | null
}

const viewsWithin = (area: Rect, views: readonly ReachingView[]) =>
  views.filter(({ reach }) => reach && doRectsIntersect(reach, area))

/** Equal parts of the length for so many views. */
function divided(length: number, { length: viewCount }: readonly ReachingView[]): [start: number, length: number][] {
  const count = Math.max(1, Math.round(viewCount / VIEWS_IN_PIECE))
  return Array.from({ length: count }, (_, index) => [(length * index) / count, length / count])
}

/** Where a view may show, in the coordinates of the picture; null for one that shows nothing. */
function reachOf(view: ViewRecord, parent: Point, whole: Rect): Rect | null {
  if (view.transform) return whole
  const x = parent.x + (view.x ?? 0)
  const y = parent.y + (view.y ?? 0)
  if (view.type === 'group') return boundsOfRects(view.subviews.map(subview => reachOf(subview, { x, y }, whole)))
  if (view.type === 'shape') {
    const bounds = controlBoundsOfPath(view.path)
    // The corners of a line reach out further than its sides.
    return bounds && grown({ ...bounds, x: x + bounds.x, y: y + bounds.y }, 2 * (view.lineWidth ?? 0))
  }
  const { width, height } = view
  // No letter is much higher than its text.
  return width === undefined || height === undefined ? whole : grown({ x, y, width, height }, height)
}

const grown = (rect: Rect, ownOverhang: number) => inset(rect, insetsOf(-OVERHANG - ownOverhang))
