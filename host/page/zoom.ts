import { centerOf, doRectsIntersect, rectCenteredAt } from '../../src/basics/geometry/rect'
import type { EditorConnection } from './connection'
import type { Host } from './host'
import { shownSheetOf } from './input/titleEditing'
import { selectedTopicIds } from './selection'
import { button, place } from './shell/elements'

/** Pictures and equations come after the first drawing, and make a map larger. In milliseconds. */
const timesToFitAgain = [300, 800, 1500, 3000]

/** The zoom below the map. A sheet first shows whole, but not enlarged, unless the host's address says `actualSize`. */
export function offerZoom({ editor }: Host): void {
  /** The page reports a zoom when it changes, and not when people come back to a sheet. */
  const zoomBySheetId = new Map<string, number>()
  const sheetId = () => editor.last('UpdateSheetId')?.id ?? ''
  const fitMap = () => editor.frame.contentWindow?.dispatchEvent(new Event('fitMapToViewport'))
  const percent = button('100 %', () => editor.send('ZoomInit'), { id: 'zoom', title: 'Original size' })
  place('zoom-tools').append(
    button('−', () => editor.send('ZoomOut'), { ariaLabel: 'Zoom out' }),
    percent,
    button('+', () => editor.send('ZoomIn'), { ariaLabel: 'Zoom in' }),
    button('Fit', fitMap),
  )

  /** The middle of a map that is too large even at the smallest zoom may be blank: one topic far away is enough. */
  function leaveBlankMiddle(): void {
    const sheet = shownSheetOf(editor)
    // The page leaves room for a whole window on each side of the map.
    const isTooLarge =
      sheet && (sheet.scrollWidth > 3 * sheet.clientWidth || sheet.scrollHeight > 3 * sheet.clientHeight)
    if (!isTooLarge) return
    const view = sheet.getBoundingClientRect()
    const middle = rectCenteredAt(centerOf(view), { width: view.width / 2, height: view.height / 2 })
    const topics = [...sheet.querySelectorAll('[data-view-id^="topic-node:"]')]
    if (!topics.some(topic => doRectsIntersect(topic.getBoundingClientRect(), middle))) editor.send('FocusCenter')
  }

  function show(): void {
    percent.textContent = `${Math.round((zoomBySheetId.get(sheetId()) ?? 1) * 100)} %`
  }

  let fitted = ''
  let fittings: ReturnType<typeof setTimeout>[] = []
  const leaveAsItIs = () => fittings.splice(0).forEach(clearTimeout)
  function fitWhole(): void {
    // The page brings a topic that is selected into view, as by a link or in the outline.
    if (selectedTopicIds(editor).length > 0 || drawnSizeOf(editor) === fitted) return
    fitMap()
    if ((editor.last('UpdateZoomScale')?.scale ?? 1) > 1) editor.send('ZoomInit')
    fitted = drawnSizeOf(editor)
  }
  editor.on('SheetFigurePending', ({ pending }) => {
    leaveAsItIs()
    fitted = ''
    if (pending || new URLSearchParams(location.search).has('actualSize')) return
    fitWhole()
    fittings = timesToFitAgain.map(time => setTimeout(fitWhole, time))
  })
  // From the first touch on the view is the person's own.
  editor.beforeScripts(page => {
    for (const type of ['pointerdown', 'wheel', 'keydown']) page.addEventListener(type, leaveAsItIs, true)
    // The page fits the map after this, and draws only what is near; a double tap asks for it, too.
    page.addEventListener('fitMapToViewport', () => setTimeout(leaveBlankMiddle))
  })
  place('zoom-tools').addEventListener('click', leaveAsItIs, true)
  editor.on('InitSheets', () => zoomBySheetId.clear())
  editor.on('UpdateSheetId', () => {
    // What is still to be fitted is the sheet that was left.
    leaveAsItIs()
    show()
  })
  editor.on('UpdateZoomScale', ({ isZooming, scale }) => {
    // The end of zooming is told later, when another sheet may be shown.
    if (!isZooming) return
    zoomBySheetId.set(sheetId(), scale)
    show()
  })
}

/** Width and height of the drawn map in the window. */
function drawnSizeOf(editor: EditorConnection): string {
  const drawing = shownSheetOf(editor)?.querySelector('svg > g')?.getBoundingClientRect()
  return drawing ? `${Math.round(drawing.width)} ${Math.round(drawing.height)}` : ''
}
