// The style attributes of the elements of a document, in the order in which they are resolved and reset.

export const TEXT_STYLE_KEYS = [
  'fontFamily',
  'fontSize',
  'fontWeight',
  'fontStyle',
  'textTransform',
  'textDecoration',
  'textAlign',
] as const
/**
 * The spread keeps the seven text keys in their order and puts the two colors after them, nine in
 * all. The lists below that spread this one take over that order.
 */
export const TEXT_STYLE_AND_COLOR_KEYS = [...TEXT_STYLE_KEYS, 'textColor', 'textBackgroundColor'] as const

export const FILL_STYLE_KEYS = ['fillPattern'] as const
/**
 * The list without the color stays separate, so that callers can handle pattern and color apart.
 */
export const FILL_STYLE_AND_COLOR_KEYS = [...FILL_STYLE_KEYS, 'fillColor'] as const

export const LINE_STYLE_KEYS = ['lineWidth', 'linePattern'] as const
export const LINE_STYLE_AND_COLOR_KEYS = [...LINE_STYLE_KEYS, 'lineColor'] as const

export const BORDER_STYLE_KEYS = ['borderLineWidth', 'borderLinePattern'] as const
export const BORDER_STYLE_AND_COLOR_KEYS = [...BORDER_STYLE_KEYS, 'borderLineColor'] as const

/**
 * The spreads give 4 + 9 + 2 + 3 + 3 = 21 keys. Line and border keys have different names, so both
 * groups fit in one list without duplicates.
 */
export const TOPIC_STYLE_KEYS = [
  'shapeClass',
  'lineClass',
  'arrowEndClass',
  'alignmentByLevel',
  ...TEXT_STYLE_AND_COLOR_KEYS,
  ...FILL_STYLE_AND_COLOR_KEYS,
  ...LINE_STYLE_AND_COLOR_KEYS,
  ...BORDER_STYLE_AND_COLOR_KEYS,
] as const
/**
 * Indexing the tuple with number yields the union of its literals; without "as const" on the list
 * this would be plain string.
 */
export type TopicStyleKey = (typeof TOPIC_STYLE_KEYS)[number]

/**
 * Has no fill or border keys, but an arrow class for both ends, where a topic has only
 * arrowEndClass.
 */
export const RELATIONSHIP_STYLE_KEYS = [
  'shapeClass',
  'arrowBeginClass',
  'arrowEndClass',
  ...TEXT_STYLE_AND_COLOR_KEYS,
  ...LINE_STYLE_AND_COLOR_KEYS,
] as const
export type RelationshipStyleKey = (typeof RELATIONSHIP_STYLE_KEYS)[number]

/**
 * Takes the border keys, not the line keys, and has no shapeClass.
 */
export const ZONE_STYLE_KEYS = [
  ...TEXT_STYLE_AND_COLOR_KEYS,
  ...FILL_STYLE_AND_COLOR_KEYS,
  ...BORDER_STYLE_AND_COLOR_KEYS,
] as const
export type ZoneStyleKey = (typeof ZONE_STYLE_KEYS)[number]

/**
 * Unlike a zone, a boundary takes the line keys, so its width is lineWidth and not
 * borderLineWidth.
 */
export const BOUNDARY_STYLE_KEYS = [
  'shapeClass',
  ...TEXT_STYLE_AND_COLOR_KEYS,
  ...FILL_STYLE_AND_COLOR_KEYS,
  ...LINE_STYLE_AND_COLOR_KEYS,
] as const
export type BoundaryStyleKey = (typeof BOUNDARY_STYLE_KEYS)[number]

export const SUMMARY_STYLE_KEYS = ['shapeClass', ...LINE_STYLE_AND_COLOR_KEYS] as const
export type SummaryStyleKey = (typeof SUMMARY_STYLE_KEYS)[number]

export const TOPIC_IMAGE_STYLE_KEYS = [
  'imageWidth',
  'imageHeight',
  'imageLockRatio',
  'imageBorderLineColor',
  'imageBorderLineWidth',
  'imageShadowVisible',
  'imageOpacity',
] as const

/**
 * Of the fill keys only fillColor applies to a sheet; fillPattern is absent.
 */
export const SHEET_STYLE_KEYS = ['lineTapered', 'multiLineColors', 'fillColor', 'cjkFontFamily'] as const
export type SheetStyleKey = (typeof SHEET_STYLE_KEYS)[number]
