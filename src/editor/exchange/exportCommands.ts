/*
 * Turns the shown sheet into a file or a picture and hands the result to the host as an event. A
 * command picks an exporter by its kind, the exporter fetches the current sheet or its figure and
 * loads the writer, and the answer goes out as text or, for bytes, as base64. A failure on the way
 * is sent under the same event name with an err in place of the data.
 */
import type { SheetView } from '../../document/views/sheetView'
import type { PictureRequest } from '../../io/export/pictures/sheetPicture'
import { readBlobAsDataURL } from '../../toolkit/bridge/rasterising'
import type { CommandHandlers } from '../commands/commandTable'
import type { SendEvent } from '../hostEvents'
import { requireEditor } from '../pageState'
import { pageExportHost } from './pageExportHost'

/**
 * Follows the keys of the table, so a new exporter there is a new kind at once.
 */
export type ExportKind = keyof typeof exporters

/**
 * Asks at each call, since the editor changes with the document and the sheet with the user.
 */
const currentSheet = () => requireEditor().getCurrentSheetStateValue().sheet

/**
 * Shared by the exporter in the table and by PrepareMarkdown; the module is loaded once and then
 * reused.
 */
const loadMarkdownWriter = () => import('../../io/markdown/exportMarkdown')
const loadImageWriter = () => import('../../io/export/pictures/exportImage')

/** Each answers the file's text or bytes, and loads its writer on first use. */
const exporters = {
  /** The host writes archives itself. */
  Korva: async () => '',
  Markdown: sheetExporter('Markdown', async sheet => (await loadMarkdownWriter()).exportMarkdown(sheet)),
  OPML: sheetExporter('OPML document', async sheet => (await import('../../io/export/opml')).exportOPML(sheet)),
  Word: sheetExporter('Word document', async sheet =>
    (await import('../../io/export/word/exportWord')).exportWord(sheet, pageExportHost()),
  ),
  Excel: sheetExporter('Excel document', async sheet =>
    (await import('../../io/export/excel/exportExcel')).exportXlsx(sheet),
  ),
  Pdf: pictureExporter(async request => (await import('../../io/export/pictures/exportPdf')).exportPdf(request)),
  Jpeg: pictureExporter(async request => (await loadImageWriter()).exportJPEG(request)),
  Png: pictureExporter(async request => (await loadImageWriter()).exportPNG(request)),
}

/**
 * The prefix tells the host which format failed, as in "Failed to export Markdown: ..." before the
 * writer's own message. The sheet is fetched outside the catch, so an error from there arrives
 * without a prefix.
 */
function sheetExporter(format: string, write: (sheet: SheetView) => Promise<string | Uint8Array<ArrayBuffer>>) {
  return () =>
    write(currentSheet()).catch(error => {
      throw new Error(`Failed to export ${format}: ${messageOf(error)}`)
    })
}

/**
 * The figure is awaited before the writer is called, so the picture has its contents by the time
 * the module for its format loads.
 */
function pictureExporter(write: (request: PictureRequest) => Promise<Uint8Array<ArrayBuffer>>) {
  return async (withWatermark: boolean) =>
    write({ figure: await requireEditor().getCurrentSheetFigureForExport(), withWatermark, host: pageExportHost() })
}

export function makeExportCommands(send: SendEvent): Pick<CommandHandlers, 'PrepareExport' | 'PrepareMarkdown'> {
  return {
    async PrepareExport({ kind, withWatermark = false }) {
      try {
        // Looks at own keys only, so an inherited name such as "toString" runs nothing.
        const file = Object.hasOwn(exporters, kind) ? await exporters[kind](withWatermark) : undefined
        send('OnExportPrepared', { kind, data: file instanceof Uint8Array ? await base64Of(file) : file })
      } catch (error) {
        send('OnExportPrepared', { err: messageOf(error) })
      }
    },

    async PrepareMarkdown() {
      try {
        // Taken before the writer loads, so name and text come from the same sheet even if another
        // one is shown meanwhile.
        const sheet = currentSheet()
        const md = (await loadMarkdownWriter()).exportMarkdown(sheet)
        // Only a missing title becomes "Map"; an empty one is sent as it is.
        send('OnMarkdownPrepared', { name: sheet.rootTopic.title ?? 'Map', md })
      } catch (error) {
        send('OnMarkdownPrepared', { err: messageOf(error) })
      }
    },
  }
}

/** By the browser's own reader: a script takes seconds for a large picture. */
async function base64Of(file: Uint8Array<ArrayBuffer>): Promise<string> {
  const url = await readBlobAsDataURL(new Blob([file]))
  // Cuts off the head of the data URL. The bytes 1, 2, 3 end in ";base64,AQID", and "AQID" is what
  // remains.
  return url.slice(url.indexOf(',') + 1)
}

/** Never empty: the host tells a failure by it. */
const messageOf = (error: unknown) => (error instanceof Error && error.message) || String(error)
