import { deserializeKorva } from '../../src/document/content/documentTexts'
import { makeDefaultNumberingTextTranslator } from '../../src/document/content/numberingText'
import type { SheetView } from '../../src/document/views/sheetView'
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
import { makeReusabilityHelper } from '../../src/layout/engine/reusability'
import type { SheetFigure } from '../../src/layout/figures/sheetFigure'
import { makeDefaultLayoutExtensions } from '../../src/plugins/defaultLayoutExtensions'
import { getMarkerById } from '../../src/themes/markers'
import { resolvedPromise } from '../../src/toolkit/async/callbackPromise'
import { prefixFernwing } from '../../src/toolkit/bridge/resources'
import { makeEquationImageLoader } from '../../src/toolkit/equation/imageLoader'
import { inset, insetsOf } from '../../src/toolkit/geometry/insets'
import type { Size } from '../../src/toolkit/geometry/size'
import { toCSSColor } from '../../src/toolkit/svg/cssText'
import { makeSVGLayer } from '../../src/toolkit/svg/svgLayer'
import { makeTextMeasurerForSVG } from '../../src/toolkit/svg/textMeasurer'
import { resourcePathOfAttachmentLink } from '../../src/toolkit/vocabulary/links'
import { contentForStructure } from './structureSamples'

export interface GalleryMap {
  readonly name: string
  readonly content: string
  readonly metadata: string
  /** The address of the folder that holds the map's own files. */
  readonly folder: string
  /** What the picture must fit into, however large the map is. */
  readonly frame?: Size
  readonly scale?: number
}

export interface GalleryInput {
  readonly maps: readonly GalleryMap[]
  /** Whether a small map of every structure follows. */
  readonly withStructures: boolean
}

export interface GalleryWindow {
  readonly drawMaps: (input: GalleryInput) => Promise<void>
}

const MARGIN = 30
const extensions = makeDefaultLayoutExtensions()
declarePageFonts(document)

const galleryWindow: GalleryWindow = {
  async drawMaps({ maps, withStructures }) {
    for (const map of maps) await drawMap(withStructures ? { ...map, scale: 0.75 } : map)
    if (!withStructures) return
    for (const structureClass of extensions.registeredTopicStructureClasses ?? []) {
      const content = JSON.stringify(contentForStructure(structureClass))
      await drawMap({ name: structureClass, content, metadata: '{}', folder: '', scale: 0.5 })
    }
  },
}
Object.assign(window, galleryWindow)

async function drawMap({ name, content, metadata, folder, frame, scale = 1 }: GalleryMap): Promise<void> {
  const map = await deserializeKorva(content, metadata, error => console.error(`${name} cannot be read: ${error}`))
  for (const sheet of map?.sheets ?? []) {
    const figure = await layOut(sheet, sourcesFor(folder, sheet))
    if (figure)
      draw(figure, map?.sheets.length === 1 ? name : `${name}: ${sheet.title}`, size =>
        frame ? Math.min(frame.width / size.width, frame.height / size.height) : scale,
      )
  }
}

/** Waits for all pictures and texts; null when the layout fails. */
function layOut(sheet: SheetView, sources: InstrumentSources): Promise<SheetFigure | null> {
  return new Promise(resolve => {
    const handleError = (error: unknown) => {
      console.error(error instanceof Error ? error.stack : error)
      resolve(null)
    }
    const showFigure = (figure: SheetFigure) => {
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

function draw(figure: SheetFigure, title: string, scaleFor: (size: Size) => number): void {
  const { views, bounds, backgroundColor } = composeContentViews(figure)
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
  caption.textContent = title
  const entry = document.createElement('figure')
  entry.append(caption, frame)
  document.querySelector('main')?.append(entry)
}
