import type { ExtendedStyleKey } from '../toolkit/vocabulary/extendedStyleKeys'
import type { SkeletonStructureName } from './themeNames'

/** The classes for which a theme has a style, in the order in which skeleton themes are written. */
export const THEME_CLASS_KEYS = [
  'centralTopic',
  'mainTopic',
  'subTopic',
  'summaryTopic',
  'calloutTopic',
  'floatingTopic',
  'boundary',
  'summary',
  'relationship',
  'zone',
  'map',
  'importantTopic',
  'minorTopic',
  'expiredTopic',
  'global',
] as const
export type ThemeClassKey = (typeof THEME_CLASS_KEYS)[number]

export const TOPIC_THEME_CLASSES = [
  'centralTopic',
  'mainTopic',
  'subTopic',
  'floatingTopic',
  'summaryTopic',
  'calloutTopic',
  'importantTopic',
  'minorTopic',
  'expiredTopic',
] as const satisfies readonly ThemeClassKey[]

export const THEME_COLOR_KEYS = ['lineColor', 'borderLineColor', 'fillColor', 'textColor'] as const

export const THEME_LINE_KEYS = [
  'lineWidth',
  'borderLineWidth',
  'linePattern',
  'arrowEndClass',
  'borderLinePattern',
] as const

/** All values are texts, numbers too ("2"). */
export type ThemeStyleKey =
  | 'fontFamily'
  | 'fontSize'
  | 'fontWeight'
  | 'fontStyle'
  | 'textTransform'
  | 'textDecoration'
  | 'textAlign'
  | 'textColor'
  | 'fillColor'
  | 'fillOpacity'
  | 'fillPattern'
  | 'lineColor'
  | 'borderLineColor'
  | 'lineWidth'
  | 'borderLineWidth'
  | 'linePattern'
  | 'borderLinePattern'
  | 'shapeClass'
  | 'lineClass'
  | 'arrowBeginClass'
  | 'arrowEndClass'
  | 'cjkFontFamily'
  | 'multiLineColors'
  | 'colorList'
  | 'lineTapered'
  | 'alignmentByLevel'

/** The style of one class; any value may be "inherited", and null is no value. */
export type ThemeClassStyle = { readonly [Key in ThemeStyleKey]?: string | null } & {
  /** The class ignores the line width or font family that is set for the whole sheet. */
  readonly globalLineWidthDisabled?: boolean | null
  readonly globalFontFamilyDisabled?: boolean | null
}

export type ThemeClassStyles = { readonly [Key in ThemeClassKey]?: ThemeClassStyle }

/** The named slots of a color theme's palette; a slot that the theme doesn't use holds the empty text. */
export type ColorField =
  | `PRIMARY_COLOR_${0 | 1 | 2 | 3 | 4 | 5 | 6}`
  | `SECONDARY_COLOR_${1 | 2 | 3}`
  | `QUICK_COLOR_${1 | 2 | 3}`
  | 'LIGHT_COLOR'
  | 'DARK_COLOR'
  | 'TRANSPARENT'
  | 'INHERITED'
  | 'MULTI_LINE_COLORS'
  | 'COLOR_LIST'

export interface ColorThemeRecord {
  readonly id: string
  /** The name of the theme's group first. */
  readonly tags: readonly string[]
  /** Not offered in lists, but still found by its id. */
  readonly hidden: boolean
  readonly colorFieldsMap: Readonly<Partial<Record<ColorField, string>>>
  readonly theme: ThemeClassStyles & { readonly id: string }
  readonly themeName: string
  readonly baseColor: string
  readonly isClassicColorTheme: boolean
  readonly deserialized: boolean
  /** Style class to the colors of grid cells. */
  readonly extendedStyle?: ThemeExtendedStyles
}

/** Style class to the settings of its grids and matrices. */
export type ThemeExtendedStyles = Readonly<Record<string, { readonly [Key in ExtendedStyleKey]?: string }>>

/** The form of a map: everything but its colors. */
export interface SkeletonThemeRecord {
  readonly id: string
  /** Shapes, lines, fonts and patterns by class; a fill color of "none" means no fill, other colors don't belong here. */
  readonly theme: ThemeClassStyles
  /** Structure classes; the one of `centralTopic` is that of the whole map. */
  readonly structureStyle: { readonly [Key in ThemeClassKey]?: string }
  readonly extendedStyle?: ThemeExtendedStyles
}

/** By these the group lists name the skeleton themes. */
export interface SkeletonThemeItem {
  /** 26 hexadecimal digits or a UUID. */
  readonly id: string
  readonly title: ''
  readonly tags: readonly [SkeletonStructureName]
  readonly isHandDrawn: boolean
  readonly generatedBy: 'reedchime'
}
