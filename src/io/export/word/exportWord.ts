import type { SheetView } from '../../../document/views/sheetView'
import type { ExportHost } from '../exportHost'
import { exportDocxV2AsBlob } from './documentBuilder'
import { makeWordImageResolver } from './imageResolver'

/** The bytes of a Word document of the sheet, with its markers and pictures. */
export async function exportWord(sheet: SheetView, host: ExportHost): Promise<Uint8Array<ArrayBuffer>> {
  const file = await exportDocxV2AsBlob([sheet], makeWordImageResolver(host), host.shownEquationSize)
  return new Uint8Array(await file.arrayBuffer())
}
