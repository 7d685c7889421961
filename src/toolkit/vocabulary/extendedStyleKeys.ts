// Keys in the content of the extended-style extension of topics and sheets.

/** The extended styles that come with a structure theme. */
export const SKELETON_EXTENDED_STYLE_KEYS = [
  'matrix-cell-merging',
  'grid-number-of-columns',
  'grid-cell-content-align',
  'grid-cell-fill-pattern',
  'grid-cell-border-line-pattern',
  'grid-cell-border-line-width',
] as const

/** The extended styles that come with a color theme. */
export const COLOR_EXTENDED_STYLE_KEYS = ['grid-cell-fill-color', 'grid-cell-border-line-color'] as const

export type ExtendedStyleKey =
  (typeof SKELETON_EXTENDED_STYLE_KEYS)[number] | (typeof COLOR_EXTENDED_STYLE_KEYS)[number]
