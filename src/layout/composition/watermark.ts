/*
 * Turns the stored watermark of a sheet into complete settings, and these into one shape filled
 * with a repeating tile. resolveWatermarkSettings fills gaps and bounds numbers; makeStampedView
 * then asks textStamp or imageStamp for a single upright impression, which tileOf turns and
 * spreads. A stamp that can't be made yet, or has nothing to show, is null, and so is the view.
 * Stamp sizes are those before turning: tileOf alone reckons with the rotation.
 */
import { type AffineTransform, rotationOf } from '../../basics/geometry/affineTransform'
import { pathForRect } from '../../basics/geometry/path'
import type { Rect } from '../../basics/geometry/rect'
import type { Size } from '../../basics/geometry/size'
import { clamp } from '../../basics/numbers'
import { colorFromHexText, hexTextOfColor } from '../../toolkit/color/rgba'
import { drawnTextOf } from '../../toolkit/text/drawnText'
import { FontWeight, TextLineWrapRule } from '../../toolkit/text/textEnums'
import type { ImageView, ShapeView, TextView } from '../../toolkit/view/viewRecord'
import type { TextureDensity } from '../../toolkit/vocabulary/sheetSettings'
import type { SheetWatermark } from '../figures/sheetFigure'
import { DEFAULT_TEXTURE_COLOR, textureColorForBackground } from './derivedColor'
import {
  type DecorationContext,
  densityOf,
  explicitMembersOf,
  finiteOr,
  positiveOr,
  type ResolvedSettings,
  remembering,
} from './sheetSettings'

/**
 * Every gap is filled except src, which may stay null. The opacity lies within 0 and 1, imageScale
 * within 0.01 and 1, fontWeight within 1 and 1000.
 */
export interface WatermarkSettings {
  readonly kind: 'text' | 'image' | 'none'
  readonly text: string
  readonly fontFamily: string
  readonly fontSize: number
  readonly fontWeight: number
  /** "#RRGGBB" */
  readonly color: string
  readonly src: string | null
  readonly imageWidth: number
  readonly imageHeight: number
  readonly imageScale: number
  readonly opacity: number
  readonly rotationDegrees: number
  readonly density: TextureDensity
}

export const WATERMARK_VIEW_ID = 'canvas-watermark'

/** Between two stamps, turned as they are. */
export const WATERMARK_STAMP_GAPS: Readonly<
  Record<TextureDensity, { readonly horizontal: number; readonly vertical: number }>
> = {
  sparse: { horizontal: 160, vertical: 170 },
  normal: { horizontal: 70, vertical: 90 },
  dense: { horizontal: 28, vertical: 40 },
}

export function resolveWatermarkSettings(
  raw: SheetWatermark | null,
  { backgroundColor, fontFamily }: DecorationContext,
): ResolvedSettings<SheetWatermark, WatermarkSettings> {
  const kind = raw?.kind ?? 'none'
  const ownColor = colorFromHexText(raw?.color ?? '', true)
  // Nine characters mean that the color brings its own alpha: '#33669980' does, '#336699' doesn't.
  const hasAlpha = ownColor !== null && raw?.color?.length === '#rrggbbaa'.length
  const color = ownColor ?? textureColorForBackground(backgroundColor) ?? DEFAULT_TEXTURE_COLOR
  const fontWeight = finiteOr(raw?.fontWeight, FontWeight.Regular)
  // The height falls back on this resolved width, so a lone imageWidth of 200 gives a square of
  // 200 by 200.
  const imageWidth = positiveOr(raw?.imageWidth, 120)
  // The resolved color has no alpha, so the alpha of a text color moves into the opacity here. An
  // opacity that is stored as a finite number wins over it.
  const defaultOpacity = kind === 'text' ? (hasAlpha ? color.a : 0.8) : 0.5
  // A blank family counts as absent, so the one of the context is next. A weight out of range
  // becomes regular instead of the nearest bound. The remainder keeps its sign: 390 degrees become
  // 30, and -390 become -30.
  const resolved: WatermarkSettings = {
    kind,
    text: drawnTextOf(raw?.text ?? ''),
    fontFamily: [raw?.fontFamily, fontFamily].find(family => family?.trim()) ?? 'Lumenhand',
    fontSize: positiveOr(raw?.fontSize, 22),
    fontWeight: fontWeight >= 1 && fontWeight <= 1000 ? fontWeight : FontWeight.Regular,
    color: hexTextOfColor(color),
    src: raw?.src ?? null,
    imageWidth,
    imageHeight: positiveOr(raw?.imageHeight, imageWidth),
    imageScale: clamp(finiteOr(raw?.imageScale, 1), 0.01, 1),
    opacity: clamp(finiteOr(raw?.opacity, defaultOpacity), 0, 1),
    rotationDegrees: finiteOr(raw?.rotationDegrees, -30) % 360,
    density: densityOf(raw?.density),
  }
  return { raw, resolved, isExplicit: explicitMembersOf(raw, resolved) }
}

/**
 * The watermark repeated over an area of the sheet. `loadedImageSource` is what shows the image, null while it loads;
 * `textMetrics` is the size of the text, null before it is measured.
 */
export function makeWatermarkView(
  raw: SheetWatermark | null,
  area: Rect,
  context: DecorationContext,
  loadedImageSource: string | null,
  textMetrics: Size | null,
): ShapeView | null {
  return raw && makeStampedView(raw, area, context, loadedImageSource, textMetrics)
}

const makeStampedView = remembering(
  (
    raw: SheetWatermark,
    area: Rect,
    context: DecorationContext,
    loadedImageSource: string | null,
    textMetrics: Size | null,
  ): ShapeView | null => {
    const settings = resolveWatermarkSettings(raw, context).resolved
    const stamp = settings.kind === 'text' ? textStamp(settings, textMetrics) : imageStamp(settings, loadedImageSource)
    if (stamp === null) return null
    // The opacity lies on the whole shape; the stamps carry none of their own.
    return {
      id: WATERMARK_VIEW_ID,
      type: 'shape',
      path: pathForRect(area),
      fillColor: null,
      opacity: settings.opacity,
      fillTile: tileOf(stamp, settings),
    }
  },
)

type StampView = Omit<TextView, 'id'> | Omit<ImageView, 'id'>

/** One impression of the watermark, not turned yet. */
interface Stamp extends Size {
  /**
   * Without an id, as tileOf draws the same view many times and gives each copy its own.
   */
  readonly view: StampView
}

function textStamp(settings: WatermarkSettings, metrics: Size | null): Stamp | null {
  const text = settings.text.trim()
  if (text === '') return null
  const { fontFamily, fontSize, fontWeight, color } = settings
  // Until the text is measured, an estimate stands in, so the watermark shows at once and its
  // spacing may shift a little later.
  const width = metrics?.width ?? estimateWatermarkTextWidth(text, fontSize)
  const height = metrics?.height ?? 1.25 * fontSize
  // The view gets some room beyond the measured width, so that a slightly short measure doesn't
  // cut the text. 'Draft' at size 22 is estimated at 63.8 by 27.5, which gives a view of 68 by 28;
  // the spacing still uses the unrounded size.
  return {
    width,
    height,
    view: {
      type: 'text',
      content: [{ text }],
      fontFamily: [fontFamily],
      fontSize,
      fontWeight,
      textColor: colorFromHexText(color),
      lineWrap: TextLineWrapRule.Nowrap,
      width: Math.ceil(width + 4),
      height: Math.ceil(height),
    },
  }
}

/** From here on characters are as wide as they are high: Chinese, Japanese, Korean. */
const FIRST_WIDE_CODE_POINT = 0x2e80

export function estimateWatermarkTextWidth(text: string, fontSize: number): number {
  let width = 0
  // Iterates by code point, so a character made of a surrogate pair counts once. At size 20, one
  // Latin letter and one Chinese character give 11.6 + 20 = 31.6.
  for (const character of text) {
    width += (character.codePointAt(0) ?? 0) >= FIRST_WIDE_CODE_POINT ? fontSize : 0.58 * fontSize
  }
  // At least one font size wide, also for a single narrow letter or an empty text.
  return Math.max(width, fontSize)
}

function imageStamp(settings: WatermarkSettings, loadedSource: string | null): Stamp | null {
  // An image that is still loading gives no stamp, thus no watermark for the time being.
  if (!settings.src?.trim() || loadedSource === null) return null
  const width = settings.imageWidth * settings.imageScale
  const height = settings.imageHeight * settings.imageScale
  return { width, height, view: { type: 'image', src: loadedSource, width, height } }
}

/** Two rows of stamps, the second shifted by half a step. */
function tileOf({ view, width: w, height: h }: Stamp, { rotationDegrees, density }: WatermarkSettings) {
  const rotation = (rotationDegrees * Math.PI) / 180
  // The box around a turned stamp is equally large for either direction, and past 90 degrees a
  // negative cosine would shrink it; hence the absolute values.
  const cos = Math.abs(Math.cos(rotation))
  const sin = Math.abs(Math.sin(rotation))
  const gaps = WATERMARK_STAMP_GAPS[density]
  // The box around the turned stamp plus the gap. A stamp of 100 by 20 at -30 degrees with normal
  // density: x = 86.6 + 10 + 70 = 166.6, y = 50 + 17.3 + 90 = 157.3.
  const step = { x: w * cos + h * sin + gaps.horizontal, y: w * sin + h * cos + gaps.vertical }
  const width = step.x
  // Both rows belong to the tile, or the shift of the second would be lost in repeating.
  const height = 2 * step.y

  const transform: AffineTransform = rotationOf(rotation)
  const views: (TextView | ImageView)[] = []
  const bases = [
    { x: 0, y: 0 },
    { x: step.x / 2, y: step.y },
  ]
  // What juts out of a tile is cut off: the stamps of the tiles around it are drawn, too.
  for (const base of bases) {
    for (const row of [-1, 0, 1]) {
      for (const column of [-1, 0, 1]) {
        // The count before the push numbers the 18 stamps from 0 to 17, so ids are unique within
        // the tile.
        const id = `${WATERMARK_VIEW_ID}-stamp-${views.length}`
        views.push({ id, ...view, x: base.x + column * width, y: base.y + row * height, transform })
      }
    }
  }
  return { width, height, views }
}
