/*
 * Gathers what an export needs from the editor that is running: markers, resources, fonts, sizes
 * of equations and the watermark. Printing uses the watermark loader without the rest.
 */
import type { Size } from '../../basics/geometry/size'
import type { ExportHost } from '../../io/export/exportHost'
import type { ExportWatermarkLoader, ExportWatermarkSize } from '../../layout/composition/exportContent'
import { loadResourceAsDataURL } from '../../toolkit/bridge/rasterising'
import { prefixFernwing } from '../../toolkit/bridge/resources'
import { pageFontProvider } from '../fonts/fontProvider'
import { requireEditor } from '../pageState'
import { makeResourceProvider } from '../providers/imageSources'
import { makeMarkerProvider } from '../providers/markers'

/** For an export of the document that is shown. */
export function pageExportHost(): ExportHost {
  // Needs a running editor. The figure is taken once, here, while the markers get a function that
  // reads the document's sheets anew at each call.
  const { $doc, getCurrentSheetStateValue } = requireEditor()
  const { sheetFigure } = getCurrentSheetStateValue()
  return {
    provideMarker: makeMarkerProvider(() => $doc.value.sheets),
    provideResource: makeResourceProvider(),
    // Null without a figure of the sheet, for a topic that the figure lacks and for one without an
    // equation.
    shownEquationSize(topicId) {
      const figure = sheetFigure?.topicFigureByTopicId.get(topicId)
      return figure?.modelAttributes.equation ? figure.nodeContent.measuredImageView : null
    },
    embedFonts: fonts => pageFontProvider().embedFonts(fonts),
    loadPrintWatermark,
  }
}

/** In view units. */
const watermarkSizes: Readonly<Record<ExportWatermarkSize, Size>> = {
  small: { width: 134, height: 12 },
  medium: { width: 201, height: 18 },
  large: { width: 268, height: 24 },
}

/**
 * Theme and size choose the file, and size alone the dimensions: `medium` gives 201 by 18. A
 * failed load rejects the whole call.
 */
export const loadPrintWatermark: ExportWatermarkLoader = async (theme, size) => ({
  src: await loadResourceAsDataURL(prefixFernwing(`watermarks/print-watermark-${theme}-${size}.svg`)),
  ...watermarkSizes[size],
})
