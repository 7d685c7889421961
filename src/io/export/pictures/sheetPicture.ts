import { insetsOf } from '../../../basics/geometry/insets'
import type { Size } from '../../../basics/geometry/size'
import { BACKGROUND_VIEW_ID, EXPORT_ASPECT_RATIO, exportContentViews } from '../../../layout/composition/exportContent'
import { fontFacesOfSheetFigure } from '../../../layout/composition/usedFontFaces'
import type { SheetFigure } from '../../../layout/figures/sheetFigure'
import { inlineExternalImages } from '../../../toolkit/bridge/rasterising'
import { makePreviewSVG } from '../../../toolkit/svg/svgLayer'
import type { GroupView, ViewRecord } from '../../../toolkit/view/viewRecord'
import type { ExportHost } from '../exportHost'
import { piecesOfPicture } from './picturePieces'
import type { SVGPieces } from './rasterisedPieces'
import { shortenMarkup } from './shorterMarkup'

/** Pixels for each view unit, unless no canvas is that large. */
export const RASTER_SCALE = 2

export const EMPTY_PICTURE = 'Export image failed'

export interface PictureRequest {
  /** Null when the sheet could not be laid out, which fails the export. */
  readonly figure: SheetFigure | null
  readonly withWatermark: boolean
  readonly host: Pick<ExportHost, 'embedFonts' | 'loadPrintWatermark'>
}

interface PictureForm {
  /** In view units, on each side. */
  readonly padding: number
  /** For files that know no transparency. */
  readonly liesOnWhite: boolean
}

/** Makes SVG markup that holds its fonts and pictures. */
type Draw = () => Promise<string>

/** The whole sheet, and its size in view units. */
export async function sheetPictureOf(
  { figure, withWatermark, host }: PictureRequest,
  { padding, liesOnWhite }: PictureForm,
): Promise<Size & { readonly draw: Draw; readonly pieces: SVGPieces; readonly isOpaque: boolean }> {
  if (!figure) throw new Error('No sheet figure found')
  const preview = await exportContentViews(figure, {
    paddings: insetsOf(padding),
    aspectRatio: EXPORT_ASPECT_RATIO,
    loadWatermark: withWatermark ? host.loadPrintWatermark : undefined,
  })
  const style = await host.embedFonts(fontFacesOfSheetFigure(figure))
  const markupOf = async (view: GroupView) => {
    const svg = makePreviewSVG(view, document, { style, rendersHyperlinks: true })
    if (liesOnWhite) svg.insertAdjacentHTML('afterbegin', '<rect width="100%" height="100%" fill="white"/>')
    shortenMarkup(svg)
    await inlineExternalImages(svg)
    return new XMLSerializer().serializeToString(svg)
  }
  return {
    width: preview.width,
    height: preview.height,
    isOpaque: liesOnWhite || preview.subviews.some(hidesWhatIsBelow),
    draw: () => markupOf(preview),
    pieces: piecesOfPicture(preview).map(row =>
      row.map(({ view, contents }) => ({ draw: () => markupOf(view), contents })),
    ),
  }
}

const hidesWhatIsBelow = (view: ViewRecord) =>
  view.id === BACKGROUND_VIEW_ID && view.type === 'shape' && view.fillColor?.a === 1
