import type { Rect } from '../../basics/geometry/rect'

/** Where a view of the shown sheet is in the viewport, in whole pixels; null when it isn't in the page. */
export function rectOfShownView(viewId: string): Rect | null {
  const element = document.querySelector(`.sheet.active [data-view-id="${CSS.escape(viewId)}"]`)
  return element && window.getCrumbRect(element)
}
