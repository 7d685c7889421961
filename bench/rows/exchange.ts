/*
 * Times the import and export of documents: Markdown and a legacy archive on the way in, and
 * Markdown, OPML, Excel, Word, PNG and PDF on the way out. Inputs are synthetic and come from
 * index-driven text builders or generated documents. `timeOf` serves work that needs no fresh
 * input, while `medianTime` is called directly where its first function must supply one. The
 * picture rows report a ratio instead of a time: a whole export divided by the encoding step that
 * it contains.
 */
import { attached, legacyArchiveOf, legacyContentOf, legacyStylesOf } from '../../samples/legacyArchive'
import type { Rect } from '../../src/basics/geometry/rect'
import type { SheetView } from '../../src/document/views/sheetView'
import { loadPrintWatermark } from '../../src/editor/exchange/pageExportHost'
import { pageFontProvider } from '../../src/editor/fonts/fontProvider'
import { KorvaBuilder } from '../../src/io/archive/builder'
import { KORVA_PATH_STYLES } from '../../src/io/archive/vocabulary/entryNames'
import { exportXlsx } from '../../src/io/export/excel/exportExcel'
import { exportOPML } from '../../src/io/export/opml'
import { deflatePixels } from '../../src/io/export/pictures/deflatedPixels'
import { exportPNG } from '../../src/io/export/pictures/exportImage'
import { exportPdf } from '../../src/io/export/pictures/exportPdf'
import { type PictureRequest, RASTER_SCALE, sheetPictureOf } from '../../src/io/export/pictures/sheetPicture'
import { exportDocxV2AsBlob } from '../../src/io/export/word/documentBuilder'
import { importKorva } from '../../src/io/legacy/importKorva'
import { exportMarkdown } from '../../src/io/markdown/exportMarkdown'
import { makeMarkdownV3TextAsDocumentImporter } from '../../src/io/markdown/importMarkdown'
import { parseMarkdown } from '../../src/io/markdown/parsing/syntaxTree'
import { traverseRoot } from '../../src/io/markdown/traversal'
import { SVGToOtherType } from '../../src/toolkit/bridge/rasterising'
import { generatedDocument, sheetOf } from '../maps'
import { medianTime, type Row } from '../row'
import { makeLayout } from '../sheetLayouts'

/**
 * Passes `null` as input, so whatever `work` needs has to be captured from outside. Without a
 * third argument there are three runs after one warm-up.
 */
const timeOf = (work: () => unknown, runs = { runs: 3, warmUps: 1 }) => medianTime(() => null, work, runs)
/**
 * The median of a single run is that run itself, and without a warm-up the costs of first use stay
 * in it.
 */
const once = { runs: 1, warmUps: 0 }

const repeated = (count: number, textAt: (index: number) => string) =>
  Array.from({ length: count }, (_, index) => textAt(index)).join('')

/**
 * Levels cycle from 1 to 4: index 3 gives `#### Heading 3` and index 4 starts again with one `#`.
 * The text is built once, when the module loads, so no row's time includes it.
 */
const headings = repeated(10_000, index => `${'#'.repeat(1 + (index % 4))} Heading ${index}\n\n`)
const importMarkdown = makeMarkdownV3TextAsDocumentImporter(new TextEncoder())

/**
 * Topic and style share the index: topic `t7` refers to style `s7`, which `styleAt(7)` defines. No
 * two topics share a style, so the import has 5,000 of them to resolve, even though their fill is
 * the same.
 */
const styledTopicAt = (index: number) =>
  `<topic id="t${index}" style-id="s${index}"><title>Topic ${index}</title></topic>`
const styleAt = (index: number) => `<style id="s${index}" type="topic"><topic-properties svg:fill="#aabbcc"/></style>`
const styledArchive = () =>
  legacyArchiveOf({
    'content.xml': legacyContentOf(
      `<sheet><topic id="root">${attached(repeated(5000, styledTopicAt))}</topic></sheet>`,
    ),
    [KORVA_PATH_STYLES]: legacyStylesOf(repeated(5000, styleAt)),
  })

const toWord = (sheet: SheetView) => exportDocxV2AsBlob(sheet, async () => null)

const writers: readonly (readonly [format: string, goal: number, write: (sheet: SheetView) => unknown])[] = [
  ['Markdown', 50, exportMarkdown],
  ['OPML', 50, exportOPML],
  ['Excel', 400, exportXlsx],
  ['Word', 600, toWord],
]

/** Each with the step that no export of it can do without, once the picture is drawn. */
const pictureWriters = [
  ['PNG', exportPNG, (markup: string) => SVGToOtherType(markup, RASTER_SCALE)],
  ['PDF', exportPdf, deflateWhole],
] as const

/**
 * Has to stay a function declaration: `pictureWriters` above uses it while the module loads, which
 * works only because declarations are hoisted. The markup is handed over ready made, so `draw`
 * costs nothing here, and one entry covers the whole picture.
 */
function deflateWhole(markup: string, contents: Rect) {
  return deflatePixels([[{ draw: async () => markup, contents }]], RASTER_SCALE, 'rgb')
}

async function pictureRequestOf(topicCount: number): Promise<PictureRequest> {
  // The layout is done here, before any clock starts; the export and its floor both begin with
  // this finished figure.
  const figure = makeLayout().layOut(sheetOf(await generatedDocument(topicCount)))
  return { figure, withWatermark: false, host: { embedFonts: pageFontProvider().embedFonts, loadPrintWatermark } }
}

export default [
  { name: 'parsing Markdown of 10,000 headings', measure: () => timeOf(() => parseMarkdown(headings)) },
  {
    name: 'all the rest, up to its document',
    goal: 400,
    measure() {
      // Parsed outside the timed function, so the row holds only the traversal and the building.
      // The runs share the tree, but each takes a new builder, as a used one already has a sheet
      // in it.
      const tree = parseMarkdown(headings)
      return timeOf(async () => {
        const builder = new KorvaBuilder()
        traverseRoot(tree, builder.content.createSheet(), headings)
        await builder.buildDocument()
      })
    },
  },
  {
    name: 'converting a legacy archive of 5,000 styled topics',
    goal: 1000,
    measure: () => medianTime(styledArchive, archive => importKorva(archive), { runs: 3, warmUps: 1 }),
  },
  ...writers.map(([format, goal, write]) => ({
    name: `5,000 topics as ${format}`,
    goal,
    measure: () => medianTime(async () => sheetOf(await generatedDocument(5000)), write, { runs: 5, warmUps: 1 }),
  })),
  {
    name: '1,000 numbered topics as Word',
    async measure() {
      // Every line starts with `1.`, which Markdown still reads as one list that counts on. The
      // import is awaited before timing starts.
      const sheet = sheetOf(await importMarkdown(repeated(1000, index => `1. Item ${index}\n`)))
      return timeOf(() => toWord(sheet), once)
    },
  },
  ...[100, 300].flatMap(topicCount =>
    pictureWriters.map(([format, write, encode]) => ({
      name: `${topicCount} topics as ${format}, in times what drawing and encoding alone take`,
      unit: '×',
      goal: 1.25,
      async measure() {
        const request = await pictureRequestOf(topicCount)
        const { draw, width, height } = await sheetPictureOf(request, { padding: 40, liesOnWhite: false })
        // Drawn before the floor is timed, so that the floor is the encoding alone. The export
        // below starts from the request and does its own drawing.
        const markup = await draw()
        const floor = await timeOf(() => encode(markup, { x: 0, y: 0, width, height }), once)
        // With a floor of 800 ms, an export of 1,000 ms gives 1.25, which is just the goal. Both
        // are timed once, one after the other, on the same request.
        return (await timeOf(() => write(request), once)) / floor
      },
    })),
  ),
] satisfies readonly Row[]
