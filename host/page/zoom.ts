import type { Host } from './host'
import { button, place } from './shell/elements'
import { keepFocus } from './shell/menus'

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
  keepFocus(place('zoom-tools'))

  function show(): void {
    percent.textContent = `${Math.round((zoomBySheetId.get(sheetId()) ?? 1) * 100)} %`
  }
  editor.on('SheetFigurePending', ({ pending }) => {
    if (pending || new URLSearchParams(location.search).has('actualSize')) return
    fitMap()
    if ((editor.last('UpdateZoomScale')?.scale ?? 1) > 1) editor.send('ZoomInit')
  })
  editor.on('InitSheets', () => zoomBySheetId.clear())
  editor.on('UpdateSheetId', show)
  editor.on('UpdateZoomScale', ({ scale }) => {
    zoomBySheetId.set(sheetId(), scale)
    show()
  })
}
