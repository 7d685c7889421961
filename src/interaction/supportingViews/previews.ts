import { concatTransforms, scalingOf, translationOf } from '../../basics/geometry/affineTransform'
import type { Point } from '../../basics/geometry/point'
import type { ViewPatch, ViewRecord } from '../../toolkit/view/viewRecord'
import { mapViewTree } from '../../toolkit/view/viewTree'

// Copies of the map's own views that are drawn above it, and changes to the views that they stand in for.

export function dragPreviewViewId(viewId: string): string {
  return `drag-preview:${viewId}`
}

const dragPreviews = new WeakMap<ViewRecord, ViewRecord>()

/** Always the same copy of a view, so that nothing inside of it is drawn anew while it moves. */
export function dragPreviewOf(view: ViewRecord): ViewRecord {
  const preview = dragPreviews.get(view) ?? copyOfView(view, dragPreviewViewId)
  dragPreviews.set(view, preview)
  return preview
}

/** A copy at that position that has grown a little around its centre. */
export function magnifiedCopyOf(view: ViewRecord, idPrefix: string, { x, y }: Point): ViewRecord {
  const center = { x: (view.width ?? 0) / 2, y: (view.height ?? 0) / 2 }
  const transform = concatTransforms(translationOf(-center.x, -center.y), scalingOf(1.2), translationOf(center))
  return { ...copyOfView(view, id => idPrefix + id), x, y, transform }
}

function copyOfView(view: ViewRecord, idOfCopy: (id: string) => string): ViewRecord {
  return mapViewTree(view, each => ({ ...each, id: idOfCopy(each.id) }))
}

export function opacityPatchOf({ id, type }: ViewRecord, opacity: number): ViewPatch {
  return { id, type, opacity }
}
