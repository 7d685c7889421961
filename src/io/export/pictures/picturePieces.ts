import { controlBoundsOfPath } from '../../../basics/geometry/pathWalk'
import type { GroupView, ViewRecord } from '../../../toolkit/view/viewRecord'

/** A browser reads so many views in a fraction of a second. */
const VIEWS_IN_PIECE = 800

/** Shadows, line ends and letters reach beyond what their views tell, in view units. */
const OVERHANG = 200

/** The picture once for each of some equal heights of it, from the top: with those views alone that may show there. */
export function piecesOfPicture(picture: GroupView & { readonly height: number }): readonly GroupView[] {
  const count = Math.max(1, Math.ceil(picture.subviews.length / VIEWS_IN_PIECE))
  if (count === 1) return [picture]
  const reaches = picture.subviews.map(view => verticalReachOf(view, picture.y ?? 0))
  const height = picture.height / count
  return Array.from({ length: count }, (_, index) => {
    const top = index * height - OVERHANG
    const bottom = (index + 1) * height + OVERHANG
    const subviews = picture.subviews.filter((_, view) => reaches[view]!.top <= bottom && reaches[view]!.bottom >= top)
    return { ...picture, subviews }
  })
}

interface VerticalReach {
  readonly top: number
  readonly bottom: number
}

const ANYWHERE: VerticalReach = { top: Number.NEGATIVE_INFINITY, bottom: Number.POSITIVE_INFINITY }

/** Within the coordinates in which the view's parent begins at `parentTop`. */
function verticalReachOf(view: ViewRecord, parentTop: number): VerticalReach {
  if (view.transform) return ANYWHERE
  const top = parentTop + (view.y ?? 0)
  if (view.type === 'group') {
    const reaches = view.subviews.map(subview => verticalReachOf(subview, top))
    return {
      top: Math.min(...reaches.map(reach => reach.top)),
      bottom: Math.max(...reaches.map(reach => reach.bottom)),
    }
  }
  const bounds = view.type === 'shape' ? controlBoundsOfPath(view.path) : { y: 0, height: view.height }
  return bounds?.height === undefined ? ANYWHERE : { top: top + bounds.y, bottom: top + bounds.y + bounds.height }
}
