// The names under which themes are grouped, as stored files, the host and the translations write them.

/** The palettes from which smart color themes are made. Two are misspelt, and must stay so. */
export const COLOR_THEME_NAMES = [
  'Energy',
  'Iris',
  'Freshness',
  'Kimono',
  'Forid',
  'Quaint',
  'Variety',
  'Dazzling',
  'Vintage',
  'Dessert',
  'Vanllia',
  'Candy',
  'GreenTea',
  'CyberPunk',
  'Space',
  'Sakura',
  'Fire',
  'Christmas',
  'DeepSea',
  'Islands',
  'Violet',
  'Roses',
  'Rainforest',
  'Rainbow',
  'Code',
  'Sophisticated',
  'Dancing',
  'Innocence',
  'Macaron',
  'Woodland',
  'Cream',
  'Hawaii',
  'Pinecone',
  'Dystopia',
  'Painter',
  'Aurora',
  'Hills',
  'Cartoon',
  'Geek',
  'Crimson',
  'Jungle',
  'Amethyst',
  'Dawn',
] as const
export type ColorThemeName = (typeof COLOR_THEME_NAMES)[number]

/** The groups of classic color themes, and the second tags by which two of them are divided. */
export const ColorThemeGroupName = {
  VLight: 'Vivid Light',
  VDark: 'Vivid Dark',
  VColorful: 'Vivid Colorful',
  LightGrayish: 'Light Grayish',
  LightDark: 'Light Dark',
  LightColorful: 'Light Colorful',
  Gray: 'Gray',
  GrayLight: 'Gray Light',
  GrayDark: 'Gray Dark',
  Classic: 'Classic',
  ClassicColorful: 'Classic Colorful',
  Mono: 'Mono',
  RainBow: 'Rainbow',
  SkeletonGray: 'SkeletonGray',
} as const
export type ColorThemeGroupName = (typeof ColorThemeGroupName)[keyof typeof ColorThemeGroupName]

/** The groups of skeleton themes. */
export const SkeletonStructureName = {
  MindMap: 'Mind Map',
  BraceMap: 'Brace Map',
  LogicChart: 'Logic Chart',
  OrgChart: 'Org Chart',
  TreeChart: 'Tree Chart',
  Timeline: 'Timeline',
  Fishbone: 'Fishbone',
  TreeTable: 'Tree Table',
  Matrix: 'Matrix',
  Grid: 'Grid',
} as const
export type SkeletonStructureName = (typeof SkeletonStructureName)[keyof typeof SkeletonStructureName]

/** How light the map background of a smart color theme is. */
export const PrimaryColorType = { LIGHT: 'TYPE_A', COLORFUL: 'TYPE_B', DARK: 'TYPE_C' } as const
export type PrimaryColorType = (typeof PrimaryColorType)[keyof typeof PrimaryColorType]

/** Whether the branches of a smart color theme have colors of their own. */
export const LineColorType = { MULTI_LINE_COLORS: 'MULTI_LINE_COLORS', PLAIN: 'PLAIN' } as const
export type LineColorType = (typeof LineColorType)[keyof typeof LineColorType]
