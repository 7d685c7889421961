/*
 * Draws the sheets of mind maps as SVG pictures into the page, through a function that it puts on
 * the window. Each map is read from its texts, its sheets are laid out until nothing is pending,
 * and every figure goes into the main element with a caption. When the input has a page, the
 * finished drawings are then resized and moved to the places that arrangePictures computes from
 * their names and sizes. Loading the module already declares the fonts and sets the function.
 */
import { inset, insetsOf } from '../../src/basics/geometry/insets'
import { bottomOf, rightOf } from '../../src/basics/geometry/rect'
import type { Size } from '../../src/basics/geometry/size'
import { deserializeKorva } from '../../src/document/content/documentTexts'
import type { SheetView } from '../../src/document/views/sheetView'
import { makeDefaultNumberingTextTranslator } from '../../src/document/vocabulary/numberingText'
import { declarePageFonts } from '../../src/editor/fonts/fontCatalogue'
import { makePirokFontLoader } from '../../src/editor/fonts/fontProvider'
import { measureImageForSVG } from '../../src/editor/providers/imageMeasuring'
import { makeResourceProvider } from '../../src/editor/providers/imageSources'
import { makeInfoButtonProvider } from '../../src/editor/providers/infoButtons'
import { makeMarkerComparer } from '../../src/editor/providers/markers'
import { makeTaskImageLoader } from '../../src/editor/providers/taskImageLoader'
import { getViewerTranslator } from '../../src/editor/providers/viewerTranslator'
import { composeContentViews } from '../../src/layout/composition/contentViews'
import type { InstrumentSources } from '../../src/layout/engine/instruments'
import { makeLayoutEngine } from '../../src/layout/engine/layoutEngine'
import type { SheetFigure } from '../../src/layout/figures/sheetFigure'
import { makeReusabilityHelper } from '../../src/layout/store/reusability'
import { makeDefaultLayoutExtensions } from '../../src/plugins/defaultLayoutExtensions'
import { getMarkerById } from '../../src/themes/pictures/markers'
import { resolvedPromise } from '../../src/toolkit/async/callbackPromise'
import { prefixFernwing } from '../../src/toolkit/bridge/resources'
import { makeEquationImageLoader } from '../../src/toolkit/equation/imageLoader'
import { toCSSColor } from '../../src/toolkit/svg/cssText'
import { makeSVGLayer } from '../../src/toolkit/svg/svgLayer'
import { makeTextMeasurerForSVG } from '../../src/toolkit/svg/textMeasurer'
import { resourcePathOfAttachmentLink } from '../../src/toolkit/vocabulary/topicContent/links'
import { type Arrangement, arrangePictures, type PageMeasures } from './arrangement'

export interface GalleryMap {
  readonly name: string
  readonly content: string
  readonly metadata: string
  /** The address of the folder that holds the map's own files. */
  readonly folder: string
  /** What the picture must fit into, however large the map is. */
  readonly frame?: Size
  /**
   * Counts only when there is no frame, and is 1 by default.
   */
  readonly scale?: number
}

export interface GalleryInput {
  readonly maps: readonly GalleryMap[]
  /** How the maps share a page of the given width. Without it they follow one another in their own sizes. */
  readonly page?: ArrangedPage
}

/**
 * The names in the arrangement are those of the drawings, so a map with several sheets goes by the
 * titles that drawMap gives them, such as "Trip: Day 1".
 */
export interface ArrangedPage extends PageMeasures {
  readonly arrangement: Arrangement
}

export interface GalleryWindow {
  readonly drawMaps: (input: GalleryInput) => Promise<void>
}

const MARGIN = 30
const extensions = makeDefaultLayoutExtensions()
declarePageFonts(document)

const galleryWindow: GalleryWindow = {
  async drawMaps({ maps, page }) {
    const drawings: Drawing[] = []
    // One after the other, since each drawing is appended as soon as it is laid out. Side by side,
    // the maps would land in the order in which they finish.
    for (const map of maps) drawings.push(...(await drawMap(map)))
    if (page) arrange(drawings, page)
  },
}
Object.assign(window, galleryWindow)

interface Drawing {
  readonly name: string
  readonly size: Size
  readonly frame: HTMLElement
}

/** One drawing for each sheet. */
async function drawMap({ name, content, metadata, folder, frame, scale = 1 }: GalleryMap): Promise<readonly Drawing[]> {
  const map = await deserializeKorva(content, metadata, error => console.error(`${name} cannot be read: ${error}`))
  const drawings: Drawing[] = []
  for (const sheet of map?.sheets ?? []) {
    const figure = await layOut(sheet, sourcesFor(folder, sheet))
    // A failed sheet is left out, and the others still appear. If an arrangement names it,
    // arrangePictures throws, as it finds no size.
    if (!figure) continue
    const title = map?.sheets.length === 1 ? name : `${name}: ${sheet.title}`
    // A frame of 400 by 300 and a drawing of 1000 by 600 give min(0.4, 0.5), so 400 by 240. A
    // drawing smaller than the frame grows in the same way.
    const scaleOf = ({ width, height }: Size) => (frame ? Math.min(frame.width / width, frame.height / height) : scale)
    drawings.push(draw(figure, title, scaleOf))
  }
  return drawings
}

function arrange(drawings: readonly Drawing[], { arrangement, ...measures }: ArrangedPage): void {
  const places = arrangePictures(arrangement, new Map(drawings.map(({ name, size }) => [name, size])), measures)
  for (const { name, frame } of drawings) {
    const place = places.get(name)
    if (!place || !frame.parentElement) throw new Error(`${name} has no place`)
    // Edges on whole pixels are sharp, and gaps stay even.
    const [left, top] = [Math.round(place.x), Math.round(place.y)]
    Object.assign(frame.parentElement.style, { position: 'absolute', left: `${left}px`, top: `${top}px` })
    // The width comes from both rounded edges: x 10.4 and width 20.3 give 31 - 10 = 21, where
    // rounding the width alone would give 20 and shift the right edge.
    frame.style.width = `${Math.round(rightOf(place)) - left}px`
    frame.style.height = `${Math.round(bottomOf(place)) - top}px`
  }
  const main = document.querySelector('main')
  if (!main) return
  main.className = 'arranged'
  main.style.width = `${measures.width}px`
  // Absolutely positioned figures add nothing to the height of their parent, so it is set here,
  // with room for the caption under the lowest picture.
  main.style.height = `${Math.round(Math.max(...[...places.values()].map(bottomOf)) + measures.captionHeight)}px`
}

/** Waits for all pictures and texts; null when the layout fails. */
function layOut(sheet: SheetView, sources: InstrumentSources): Promise<SheetFigure | null> {
  return new Promise(resolve => {
    const handleError = (error: unknown) => {
      console.error(error instanceof Error ? error.stack : error)
      resolve(null)
    }
    const showFigure = (figure: SheetFigure) => {
      // Figures that still have pending tasks are passed over. The promise settles once, so
      // figures or errors that come afterwards don't change the result.
      if (figure.pendingTasks === 0) resolve(figure)
    }
    const engine = makeLayoutEngine(showFigure, { ...sources, handleError }, extensions, makeReusabilityHelper())
    engine.layout({ sheet, language: 'en-US' })
  })
}

/** What the editor lends to the layout, without a host to ask. */
function sourcesFor(folder: string, sheet: SheetView): InstrumentSources {
  const provideResource = makeResourceProvider()
  return {
    measureText: makeTextMeasurerForSVG(document.body),
    measureImage:
      ({ src }) =>
      callback =>
        measureImageForSVG(src, document, callback),
    loadFont: makePirokFontLoader(),
    // Attachments come from the map's folder by plain joining, so the slash between them has to be
    // in one of the two parts. Other sources go to the resource provider.
    loadImage: source => {
      const path = resourcePathOfAttachmentLink(source)
      return path === null ? provideResource(source) : resolvedPromise(folder + path)
    },
    loadMathJaxImage: makeEquationImageLoader(window),
    loadTaskImage: makeTaskImageLoader(),
    loadInfoButton: makeInfoButtonProvider(),
    loadMarkerAsset: id => {
      const marker = getMarkerById(id)
      return resolvedPromise(marker && { name: marker.name ?? '', imageSource: prefixFernwing(marker.resource) })
    },
    compareMarkers: makeMarkerComparer(() => [sheet]),
    stringTranslatorFactory: async () => getViewerTranslator(),
    numberingTextTranslator: makeDefaultNumberingTextTranslator(),
  }
}

function draw(figure: SheetFigure, name: string, scaleFor: (size: Size) => number): Drawing {
  const { views, bounds, backgroundColor } = composeContentViews(figure)
  // A negative inset widens the bounds, by 30 on each side, so a figure of 200 by 100 becomes 260
  // by 160.
  const { x, y, width, height } = inset(bounds, insetsOf(-MARGIN))
  const layer = makeSVGLayer(document)
  layer.element.setAttribute('viewBox', `${x} ${y} ${width} ${height}`)
  layer.render(views)

  const frame = document.createElement('div')
  const scale = scaleFor({ width, height })
  frame.style.width = `${Math.ceil(width * scale)}px`
  frame.style.height = `${Math.ceil(height * scale)}px`
  frame.style.backgroundColor = toCSSColor(backgroundColor) ?? 'white'
  frame.append(layer.element)
  const caption = document.createElement('figcaption')
  caption.textContent = name
  const entry = document.createElement('figure')
  entry.append(caption, frame)
  document.querySelector('main')?.append(entry)
  // The size is the unscaled one with its margin. arrangePictures uses only its proportion, so the
  // scale from above has no influence on an arranged page.
  return { name, size: { width, height }, frame }
}
