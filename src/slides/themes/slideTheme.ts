import type { Size } from '../../basics/geometry/size'
import { unique } from '../../basics/lists'
import type { SlideSizeId } from '../../toolkit/vocabulary/topicContent/slideSettings'
import type { ImageBox, ShapeBox, SvgTemplateBox, TextBox } from '../records/box'
import type { SlideStyleValues } from '../records/slide'
import { nearestSlideSizeKey, resolveViewportLength } from '../records/slideGeometry'
import type { SlideThemeMetrics } from './baseMetrics'

/** The look of a talk, as data. Rules are keyed by their selectors, and later ones win. */
export interface SlideTheme {
  readonly slideStyles: SlideRules
  readonly boxStyles: BoxRules
  readonly dimension: Readonly<Record<SlideSizeId, SlideThemeMetrics>>
}

export interface SlideRules {
  /** The theme's defaults. */
  readonly slide: SlideStyleValues & { readonly backgroundColor: string }
  readonly [selector: string]: SlideStyleValues
}

export type BoxRules = Readonly<Record<string, BoxStyleValues>>

export type BoxStyleValues = Pick<
  TextBox,
  | 'fontFamily'
  | 'fontSize'
  | 'lineHeight'
  | 'fontWeight'
  | 'fontStyle'
  | 'textColor'
  | 'textAlignment'
  | 'overflowWrap'
  | 'textShadow'
  | 'letterSpacing'
  | 'opacity'
  | 'transform'
  | 'filter'
> &
  Pick<ShapeBox, 'lineWidth' | 'lineCap' | 'lineJoin' | 'strokeColor' | 'fillColor'> &
  Pick<SvgTemplateBox, 'borderWidth' | 'borderRadius'> &
  Pick<ImageBox, 'outlineColor'>

/** The table of the aspect ratio that is nearest to the size. */
export function themeMetricsFor(theme: SlideTheme, size: Size): SlideThemeMetrics {
  return theme.dimension[nearestSlideSizeKey(size) ?? '16:9']
}

/** Lengths in slide units; counts and ratios as they are. */
export type ResolvedMetrics = { readonly [Key in keyof SlideThemeMetrics]: number }

/** Font sizes become whole numbers, which are all that the searches for a size can step through. */
export function resolveMetrics(theme: SlideTheme, size: Size): ResolvedMetrics {
  const entries = Object.entries(themeMetricsFor(theme, size)).map(([key, length]) => {
    const value = resolveViewportLength(length, size)
    return [key, key.includes('FontSize') ? Math.round(value) : value]
  })
  return Object.fromEntries(entries)
}

export function fontFamiliesOf(theme: SlideTheme): string[] {
  return unique(Object.values(theme.boxStyles).flatMap(values => values.fontFamily ?? []))
}
