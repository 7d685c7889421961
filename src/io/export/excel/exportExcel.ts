import writeXlsxFile, { type Cell, type Feature } from 'write-excel-file/universal'
import { getCellAddress } from 'write-excel-file/utility'
import { SheetView } from '../../../document/views/sheetView'
import { withoutControlCharacters } from '../../../toolkit/svg/xmlText'
import type { ExportTarget } from '../exportTarget'
import { isMatrix, matrixCellsOf } from './matrixCells'
import { branchOf, type PlacedCell, placeBranches } from './treeCells'

/** The bytes of a workbook with one worksheet: a table for a sheet that is a matrix, else a tree of merged cells. */
export async function exportXlsx(target: ExportTarget): Promise<Uint8Array<ArrayBuffer>> {
  const sheet = worksheetNameOf(target.title ?? '')
  const cells = cellsOf(target)
  const workbook = writeXlsxFile(rowsOf(cells), { sheet }, { features: [mergingOf(cells), authorship] })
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
  // A name that Excel keeps for itself.
  return /^history$/i.test(name) ? `${name}_` : name || 'Sheet'
}

function rowsOf(cells: readonly PlacedCell[]): Cell[][] {
  const rowCount = cells.reduce((count, { row, height }) => Math.max(count, row + height - 1), 0)
  const rows = Array.from({ length: rowCount }, (): Cell[] => [])
  for (const { row, column, text } of cells) {
    if (text === undefined) continue
    const line = rows[row - 1]!
    while (line.length < column) line.push(null)
    line[column - 1] = { value: cellValueOf(text), type: String, align: 'center', alignVertical: 'center' }
  }
  return rows
}

/** Told of the spans, the writer would write out every cell that they cover: in a tree, most of the file. */
function mergingOf(cells: readonly PlacedCell[]): Feature<Blob> {
  const merges = cells
    .filter(({ height, width }) => height > 1 || width > 1)
    .sort((a, b) => a.row - b.row || a.column - b.column)
    .map(cell => `<mergeCell ref="${rangeOf(cell)}"/>`)
  const markup = merges.length > 0 ? `<mergeCells count="${merges.length}">${merges.join('')}</mergeCells>` : ''
  const transform = (xml: string) => xml.replace('</sheetData>', end => end + markup)
  return { files: { transform: { 'xl/worksheets/sheet{id}.xml': { transform } } } }
}

const rangeOf = ({ row, column, height, width }: PlacedCell): string =>
  `${getCellAddress(row - 1, column - 1)}:${getCellAddress(row + height - 2, column + width - 2)}`

/** The most characters that a cell can hold. */
const LONGEST_CELL_TEXT = 32_767

/** The writer keeps texts as keys of a plain object, where "constructor" exists already. It strips the "\0" again. */
function cellValueOf(text: string): string {
  const value = withoutControlCharacters(text.slice(0, LONGEST_CELL_TEXT))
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
