/*
 * Builds one group view of a whole map, branch or zone for export as a picture. It composes the
 * content without a visible area, then grows the bounds step by step: paddings, a band for the
 * app's mark, the aspect ratio, whole pixels. The order matters, as the background and the
 * decorations take the final bounds as their path, and the group is moved by them at the end.
 */
import { type Insets, inset, insetsOf, invertInsets } from '../../basics/geometry/insets'
import { pathForRect } from '../../basics/geometry/path'
import { bottomOf, centerOf, type Rect, rightOf } from '../../basics/geometry/rect'
import type { Size } from '../../basics/geometry/size'
import { rgbToHsl } from '../../toolkit/color/colorMath'
import type { Rgba } from '../../toolkit/color/rgba'
import type { GroupView, ImageView, ViewRecord } from '../../toolkit/view/viewRecord'
import type { SheetFigure } from '../figures/sheetFigure'
import type { PlacedGroupView } from '../figures/topicNode'
import { TEXTURE_VIEW_ID } from './backgroundTexture'
import { composeContentViews } from './contentViews'
import { WATERMARK_VIEW_ID } from './watermark'

/** Of the plain color below all others, where the picture has one. */
export const BACKGROUND_VIEW_ID = 'preview-background'

/** Width to height of exported pictures of whole maps. */
export const EXPORT_ASPECT_RATIO = 21 / 13

export type ExportWatermarkTheme = 'light' | 'dark'
export type ExportWatermarkSize = 'small' | 'medium' | 'large'
export type ExportWatermarkLoader = (
  theme: ExportWatermarkTheme,
  size: ExportWatermarkSize,
) => Promise<Size & { readonly src: string }>

export interface ExportContentOptions {
  readonly aspectRatio?: number
  readonly paddings?: Insets
  readonly scopeTopicId?: string | null
  readonly scopeZoneId?: string | null
  readonly transparentBackground?: boolean
  /** Asks for the app's own mark below the map. When it fails, so does the export. */
  readonly loadWatermark?: ExportWatermarkLoader
}

/**
 * A mark 30 high gets a band of 90: 20 stay free below it and 40 between it and the padded
 * content.
 */
const MARK_HEIGHTS_IN_BAND = 3
const MARK_DISTANCE_FROM_BOTTOM = 20

/** One view tree of the whole picture, whose top-left corner is at the origin. */
export async function exportContentViews(
  sheetFigure: SheetFigure,
  options: ExportContentOptions = {},
): Promise<PlacedGroupView> {
  const { paddings, scopeTopicId, scopeZoneId, loadWatermark, aspectRatio, transparentBackground = false } = options
  const composition = composeContentViews(sheetFigure, {
    scopeTopicId,
    scopeZoneId,
    excludesWebVideoPlayButton: true,
    rendersEmbedPlaceholders: true,
    usesAccurateBounds: true,
  })
  const { backgroundColor } = composition
  const views = [...composition.views]
  let bounds = paddings ? inset(composition.bounds, invertInsets(paddings)) : composition.bounds

  if (loadWatermark) {
    // Theme and size are chosen before the bounds grow for the band, since the band's height
    // depends on the mark that is loaded.
    const { src, width, height } = await loadWatermark(watermarkPreviewTheme(backgroundColor), watermarkSizeFor(bounds))
    bounds = inset(bounds, insetsOf(0, 0, 0, -MARK_HEIGHTS_IN_BAND * height))
    const mark: ImageView = {
      id: 'watermark-preview-view',
      type: 'image',
      src,
      x: centerOf(bounds).x - width / 2,
      y: bottomOf(bounds) - MARK_DISTANCE_FROM_BOTTOM - height,
      width,
      height,
    }
    views.push(mark)
  }
  // The mark is already placed here. The growth is the same on opposite sides, so the mark stays
  // centered, but may end up further from the bottom edge.
  if (aspectRatio) bounds = growToAspectRatio(bounds, aspectRatio)
  bounds = growToWholePixels(bounds)

  const path = pathForRect(bounds)
  // Texture and watermark were composed for an area around the bare content, so their path is
  // replaced by that of the final picture. They are copied because the composition may share its
  // records with later ones.
  const subviews = views.map(view => (reachesToEdges(view) ? { ...view, path } : view))
  if (!transparentBackground && backgroundColor && backgroundColor.a > 0) {
    subviews.unshift({ id: BACKGROUND_VIEW_ID, type: 'shape', path, fillColor: backgroundColor })
  }
  const { width, height } = bounds
  // Subtracting from 0 instead of negating avoids a -0 where the bounds begin at 0.
  const preview: GroupView & Rect = {
    id: 'preview',
    type: 'group',
    x: 0 - bounds.x,
    y: 0 - bounds.y,
    width,
    height,
    subviews,
  }
  return preview
}

/** The mark that can be read on the background: the light one on dark colors. */
export function watermarkPreviewTheme(backgroundColor: Rgba | null): ExportWatermarkTheme {
  return backgroundColor !== null && rgbToHsl(backgroundColor).l < 50 ? 'light' : 'dark'
}

/**
 * The shorter side decides first: 900 by 6000 is small, 1200 by 6000 large, 1200 by 3000 medium.
 */
function watermarkSizeFor({ width, height }: Size): ExportWatermarkSize {
  if (Math.min(width, height) < 1000) return 'small'
  return Math.max(width, height) > 5000 ? 'large' : 'medium'
}

/**
 * Adds to one dimension and never crops. For a ratio of 2, 300 by 200 gains 50 on the left and
 * right, and 800 by 200 gains 100 above and below.
 */
function growToAspectRatio(rect: Rect, ratio: number): Rect {
  const { width, height } = rect
  return width / height > ratio
    ? inset(rect, insetsOf(0, -(width / ratio - height) / 2))
    : inset(rect, insetsOf(-(height * ratio - width) / 2, 0))
}

/**
 * Rounds the edges, not the size: from x 0.6 with width 10 the right edge is 10.6, which gives 0
 * and 11. Rounding the width alone would cut off the last 0.6.
 */
function growToWholePixels(rect: Rect): Rect {
  const x = Math.floor(rect.x)
  const y = Math.floor(rect.y)
  return { x, y, width: Math.ceil(rightOf(rect)) - x, height: Math.ceil(bottomOf(rect)) - y }
}

function reachesToEdges({ id }: ViewRecord): boolean {
  return id === TEXTURE_VIEW_ID || id === WATERMARK_VIEW_ID
}
