import type { Size } from '../../basics/geometry/size'
import type { ExportWatermarkLoader } from '../../layout/composition/exportContent'
import type { MarkerAsset } from '../../layout/engine/instruments'
import type { CallbackPromise } from '../../toolkit/async/callbackPromise'
import type { FontFace } from '../../toolkit/text/fonts'

/** What exports need of the page. */
export interface ExportHost {
  /** A built-in marker, or one that any sheet of the document brings along. */
  readonly provideMarker: (markerId: string) => CallbackPromise<MarkerAsset | null>
  /** The address from which an image source of the document can be loaded. */
  readonly provideResource: (source: string) => CallbackPromise<string | null>
  /** As the map shows it; null while it doesn't, as in a folded branch. */
  readonly shownEquationSize: (topicId: string) => Size | null
  /** A style sheet that holds the fonts themselves. */
  readonly embedFonts: (fonts: readonly FontFace[]) => Promise<string>
  readonly loadPrintWatermark: ExportWatermarkLoader
}
