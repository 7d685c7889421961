/*
 * Makes the grid or dots behind a map as one rectangle filled with a repeated tile. The raw
 * settings of the sheet are first resolved into complete ones, and the tile is then built from the
 * resolved style, color and density. There is no view where the sheet has no texture settings or
 * the style is "none".
 */
import { type Path, pathForRect } from '../../basics/geometry/path'
import type { Rect } from '../../basics/geometry/rect'
import { clamp } from '../../basics/numbers'
import { colorFromHexText, hexTextOfColor } from '../../toolkit/color/rgba'
import { LineCapStyle } from '../../toolkit/text/textEnums'
import type { FillTile, ShapeView } from '../../toolkit/view/viewRecord'
import type { TextureDensity } from '../../toolkit/vocabulary/sheetSettings'
import type { SheetBackgroundTexture } from '../figures/sheetFigure'
import { DEFAULT_TEXTURE_COLOR, textureColorForBackground } from './derivedColor'
import {
  type DecorationContext,
  densityOf,
  explicitMembersOf,
  finiteOr,
  type ResolvedSettings,
  remembering,
} from './sheetSettings'

export interface BackgroundTextureSettings {
  readonly style: 'grid' | 'dots' | 'none'
  /** "#RRGGBB" */
  readonly color: string
  readonly opacity: number
  readonly density: TextureDensity
}

export const TEXTURE_VIEW_ID = 'canvas-background-texture'

/** The distance between two lines or dots. */
export const TEXTURE_TILE_SIZES: Readonly<Record<'grid' | 'dots', Readonly<Record<TextureDensity, number>>>> = {
  grid: { sparse: 24, normal: 16, dense: 10 },
  dots: { sparse: 30, normal: 22, dense: 9 },
}

export function resolveBackgroundTextureSettings(
  raw: SheetBackgroundTexture | null,
  { backgroundColor }: DecorationContext,
): ResolvedSettings<SheetBackgroundTexture, BackgroundTextureSettings> {
  // Without raw settings the style is "none", yet the other members still get values, so callers
  // can read a complete record.
  const style = raw?.style ?? 'none'
  // A color that can be read from the settings wins, then one derived from the background, then
  // the fixed default.
  const color =
    colorFromHexText(raw?.color ?? '') ?? textureColorForBackground(backgroundColor) ?? DEFAULT_TEXTURE_COLOR
  const resolved: BackgroundTextureSettings = {
    style,
    color: hexTextOfColor(color),
    opacity: clamp(finiteOr(raw?.opacity, style === 'grid' ? 0.5 : 1), 0, 1),
    density: densityOf(raw?.density),
  }
  return { raw, resolved, isExplicit: explicitMembersOf(raw, resolved) }
}

/** The pattern behind the map, over an area of the sheet. */
export function makeBackgroundTextureView(
  raw: SheetBackgroundTexture | null,
  area: Rect,
  context: DecorationContext,
): ShapeView | null {
  // Null ends here, so the remembered function below takes only real settings.
  return raw && makeTextureView(raw, area, context)
}

const makeTextureView = remembering((raw: SheetBackgroundTexture, area: Rect, context: DecorationContext) => {
  const { style, color, opacity, density } = resolveBackgroundTextureSettings(raw, context).resolved
  // Has to come before the lookup of the tile size, as the table has no entry for "none".
  if (style === 'none') return null
  const size = TEXTURE_TILE_SIZES[style][density]
  const strokeColor = colorFromHexText(color)
  // The strokes must stay within the tile, or its edge would cut them. A dot of width 2 around (1,
  // 1) covers 0 to 2.
  const fillTile: FillTile =
    style === 'grid'
      ? { width: size, height: size, path: gridLines(size), strokeColor, lineWidth: 1 }
      : { width: size, height: size, path: dot, strokeColor, lineWidth: 2, lineCap: LineCapStyle.Round }
  const view: ShapeView = {
    id: TEXTURE_VIEW_ID,
    type: 'shape',
    path: pathForRect(area),
    fillColor: null,
    opacity,
    fillTile,
  }
  return view
})

/**
 * One line per direction is enough, since the next tile brings the next line. Centered at 0.5 with
 * a width of 1, each covers exactly the first unit of the tile.
 */
function gridLines(size: number): Path {
  return [
    { moveTo: { x: 0.5, y: 0 } },
    { lineTo: { x: 0.5, y: size } },
    { moveTo: { x: 0, y: 0.5 } },
    { lineTo: { x: size, y: 0.5 } },
  ]
}

// Browsers draw the round caps of a line only where it has a length.
const dot: Path = [{ moveTo: { x: 1, y: 1 } }, { lineTo: { x: 1.01, y: 1 } }]
