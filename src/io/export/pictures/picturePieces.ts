import { inset, insetsOf } from '../../../basics/geometry/insets'
import { controlBoundsOfPath } from '../../../basics/geometry/pathWalk'
import type { Point } from '../../../basics/geometry/point'
import { boundsOfRects, type Rect, zeroRect } from '../../../basics/geometry/rect'
import { BACKGROUND_VIEW_ID } from '../../../layout/composition/exportContent'
import type { PlacedGroupView } from '../../../layout/figures/topicNode'
import type { GroupView, ViewRecord } from '../../../toolkit/view/viewRecord'

/** A browser reads so many views in a fraction of a second. */
const VIEWS_IN_PIECE = 800

/** Shadows, line ends and letters reach beyond what their views tell, in view units. */
const OVERHANG = 200

export interface PicturePiece {
  readonly view: GroupView
  /** Within the picture: around it is the plain background alone. */
  readonly contents: Rect
}

/** The picture once for each of some equal heights of it, from the top: with those views alone that may show there. */
export function piecesOfPicture(picture: PlacedGroupView): readonly PicturePiece[] {
  const whole: Rect = { x: 0, y: 0, width: picture.width, height: picture.height }
  const views = picture.subviews.map(view => ({ view, reach: reachOf(view, picture, whole) }))
  const count = Math.max(1, Math.ceil(views.length / VIEWS_IN_PIECE))
  const height = picture.height / count
  return Array.from({ length: count }, (_, index) => {
    const top = index * height
    const shown = views.filter(({ reach }) => reach && reach.y <= top + height && reach.y + reach.height >= top)
    const contents = boundsOfRects(shown.map(({ view, reach }) => (view.id === BACKGROUND_VIEW_ID ? null : reach)))
    return {
      view: { ...picture, subviews: shown.map(({ view }) => view) },
      contents: contents ?? zeroRect,
    }
  })
}

/** Where a view may show, in the coordinates of the picture; null for one that shows nothing. */
function reachOf(view: ViewRecord, parent: Point, whole: Rect): Rect | null {
  if (view.transform) return whole
  const x = parent.x + (view.x ?? 0)
  const y = parent.y + (view.y ?? 0)
  if (view.type === 'group') return boundsOfRects(view.subviews.map(subview => reachOf(subview, { x, y }, whole)))
  if (view.type === 'shape') {
    const bounds = controlBoundsOfPath(view.path)
    return bounds && inset({ ...bounds, x: x + bounds.x, y: y + bounds.y }, insetsOf(-OVERHANG))
  }
  const { width, height } = view
  return width === undefined || height === undefined ? whole : inset({ x, y, width, height }, insetsOf(-OVERHANG))
}
