import { insetsOf } from '../../../basics/geometry/insets'
import type { Size } from '../../../basics/geometry/size'
import {
  EXPORT_ASPECT_RATIO,
  type ExportWatermarkLoader,
  exportContentViews,
} from '../../../layout/composition/exportContent'
import type { SheetFigure } from '../../../layout/figures/sheetFigure'
import { makePreviewSVG } from '../../../toolkit/svg/svgLayer'

/** In view units, on each side. */
const PADDING = 40

/**
 * The sheet for the page itself to show, with the fonts and pictures that it has loaded. A thumbnail has the proportions
 * of all exported pictures, a print its own.
 */
export async function printPictureOf(
  figure: SheetFigure,
  isThumbnail: boolean,
  loadWatermark: ExportWatermarkLoader | undefined,
): Promise<{ readonly svg: SVGSVGElement; readonly size: Size }> {
  const aspectRatio = isThumbnail ? EXPORT_ASPECT_RATIO : undefined
  const content = await exportContentViews(figure, { paddings: insetsOf(PADDING), aspectRatio, loadWatermark })
  const { width, height } = content
  return { svg: makePreviewSVG(content, document, { rendersHyperlinks: true }), size: { width, height } }
}
