import type { Box } from '../../../slides/records/box'
import type { View } from '../view'
import type { BoxView } from './boxView'

export type BoxViewMaker = (superview: View, box: Box) => BoxView

/**
 * The updated views of the boxes, their elements in the same order in the container. A view is kept for the box of
 * its id; new views are connected when the parent is.
 */
export function reconcileBoxViews(
  parent: View,
  container: Element,
  views: readonly BoxView[],
  boxes: readonly Box[],
  makeBoxView: BoxViewMaker,
): BoxView[] {
  const unclaimed = new Map(views.map(view => [view.box.id, view]))
  const keptViews = boxes.map(({ id, contentType }) => {
    const view = unclaimed.get(id)
    return view?.box.contentType === contentType && unclaimed.delete(id) ? view : null
  })
  const kept = new Set(keptViews)
  for (const view of views) {
    if (kept.has(view)) continue
    view.disconnect()
    view.el.remove()
  }

  let place = container.firstChild
  return boxes.map((box, index) => {
    const view = keptViews[index] ?? makeBoxView(parent, box)
    const isNew = view !== keptViews[index]
    const isInPlace = view.el === place
    if (isInPlace) place = view.el.nextSibling
    else container.insertBefore(view.el, place)
    view.box = box
    view.update()
    if (isNew && parent.connected) view.connect()
    if (!isNew && !isInPlace) view.didEnterDocument()
    return view
  })
}
