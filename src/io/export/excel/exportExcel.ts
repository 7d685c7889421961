import writeXlsxFile, { type Cell, type Feature } from 'write-excel-file/universal'
import { SheetView } from '../../../document/views/sheetView'
import { withoutControlCharacters } from '../../../toolkit/svg/xmlText'
import type { ExportTarget } from '../exportTarget'
import { isMatrix, matrixCellsOf } from './matrixCells'
import { branchOf, type PlacedCell, placeBranches } from './treeCells'

/** The bytes of a workbook with one worksheet: a table for a sheet that is a matrix, else a tree of merged cells. */
export async function exportXlsx(target: ExportTarget): Promise<Uint8Array> {
  const sheet = worksheetNameOf(target.title ?? '')
  const workbook = writeXlsxFile(rowsOf(cellsOf(target)), { sheet }, { features: [authorship] })
  return new Uint8Array(await (await workbook.toBlob()).arrayBuffer())
}

export function cellsOf(target: ExportTarget): readonly PlacedCell[] {
  if (target instanceof SheetView && isMatrix(target.rootTopic)) return matrixCellsOf(target.rootTopic)
  const cells: PlacedCell[] = []
  placeBranches([branchOf(target instanceof SheetView ? target.rootTopic : target)], 1, 1, cells)
  return cells
}

const LONGEST_WORKSHEET_NAME = 31

/** Spreadsheet programs refuse a file whose worksheet has any other name. */
export function worksheetNameOf(title: string): string {
  const name = withoutControlCharacters(title)
    .replace(/[*?:\\/[\]]/g, ' ')
    .slice(0, LONGEST_WORKSHEET_NAME)
    // With the first half of a character that was cut in two.
    .replace(/^'+|'*\p{Surrogate}?$/gu, '')
  return name || 'Sheet'
}

/** The writer wants every cell that a merged one covers to be there, and empty. */
function rowsOf(cells: readonly PlacedCell[]): Cell[][] {
  const rowCount = cells.reduce((count, { row, height }) => Math.max(count, row + height - 1), 0)
  const rows = Array.from({ length: rowCount }, (): Cell[] => [])
  for (const { row, column, height, width, text } of cells) {
    const coveredRows = rows.slice(row - 1, row - 1 + height)
    for (const covered of coveredRows) while (covered.length < column - 1 + width) covered.push(null)
    coveredRows[0]?.splice(column - 1, 1, {
      ...(text !== undefined && { value: cellValueOf(text), type: String, align: 'center', alignVertical: 'center' }),
      ...(height > 1 && { rowSpan: height }),
      ...(width > 1 && { columnSpan: width }),
    })
  }
  return rows
}

/** The writer keeps texts as keys of a plain object, where "constructor" exists already. It strips the "\0" again. */
function cellValueOf(text: string): string {
  const value = withoutControlCharacters(text)
  return value in {} ? `${value}\0` : value
}

const PROPERTIES_PATH = 'docProps/core.xml'
const PACKAGE_SCHEMAS = 'http://schemas.openxmlformats.org/package/2006'

/** Names the system as the workbook's author, which the writer has no option for. */
const authorship: Feature<Blob> = {
  files: {
    transform: {
      '[Content_Types].xml': {
        insert: () =>
          `<Override PartName="/${PROPERTIES_PATH}" ` +
          'ContentType="application/vnd.openxmlformats-package.core-properties+xml"/>',
      },
      '_rels/.rels': {
        insert: () =>
          `<Relationship Id="rId-properties" Target="${PROPERTIES_PATH}" ` +
          `Type="${PACKAGE_SCHEMAS}/relationships/metadata/core-properties"/>`,
      },
    },
    write: {
      files: () => ({
        [PROPERTIES_PATH]:
          '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>' +
          `<cp:coreProperties xmlns:cp="${PACKAGE_SCHEMAS}/metadata/core-properties" ` +
          'xmlns:dc="http://purl.org/dc/elements/1.1/">' +
          '<dc:creator>Korva</dc:creator><cp:lastModifiedBy>Korva</cp:lastModifiedBy></cp:coreProperties>',
      }),
    },
  },
}
