// The host prints the web view itself. For that a picture of the sheet is put into the page, where the print styles of
// page.css show it alone.

import type { Size } from '../../basics/geometry/size'
import type { CommandHandlers } from '../commands/commandTable'
import type { SendEvent } from '../hostEvents'
import { requireEditor } from '../pageState'
import { loadPrintWatermark } from './pageExportHost'

export function makePrintCommands(send: SendEvent): Pick<CommandHandlers, 'PreparePrinting' | 'ClearPrinting'> {
  /** Printing hides the sheet, which then forgets where it stood. */
  let memo: { readonly sheet: Element; readonly left: number; readonly top: number } | null = null

  /** A thumbnail shows the first sheet, whichever is active. */
  async function placePicture(isThumbnail: boolean, withWatermark: boolean): Promise<Size> {
    const editor = requireEditor()
    const figure = await (isThumbnail ? editor.getFirstSheetFigureAsync() : editor.getCurrentSheetFigureForExport())
    if (!figure) throw new Error('No sheet figure found')
    const sheet = document.querySelector('.sheet.active')
    if (sheet) memo = { sheet, left: sheet.scrollLeft, top: sheet.scrollTop }

    const { printPictureOf } = await import('../../io/export/pictures/printPicture')
    const { svg, size } = await printPictureOf(figure, isThumbnail, withWatermark ? loadPrintWatermark : undefined)
    const container = Object.assign(document.createElement('div'), { className: 'printing' })
    container.append(svg)
    document.body.prepend(container)
    return size
  }

  return {
    async PreparePrinting(request) {
      try {
        send('OnPrintPrepared', await placePicture(request.kind === 'Korva', Boolean(request.withWatermark)))
      } catch (error) {
        console.error('Failed to prepare printing', error)
        send('OnPrintPrepareFailed', {})
      }
    },

    ClearPrinting() {
      document.querySelector('.printing')?.remove()
      memo?.sheet.scrollTo(memo.left, memo.top)
    },
  }
}
