/** How content names the style fields, in the order in which they are read and written. */

export const textStyleKeys = [
  ['fo:font-family', 'fontFamily'],
  ['fo:font-size', 'fontSize'],
  ['fo:font-weight', 'fontWeight'],
  ['fo:font-style', 'fontStyle'],
  ['fo:color', 'textColor'],
  ['fo:background-color', 'textBackgroundColor'],
  ['fo:text-transform', 'textTransform'],
  ['fo:text-decoration', 'textDecoration'],
  ['fo:text-align', 'textAlign'],
] as const

export const styleKeys = [
  ...textStyleKeys,
  ['svg:fill', 'fillColor'],
  ['svg:opacity', 'fillOpacity'],
  ['fill-pattern', 'fillPattern'],
  ['line-width', 'lineWidth'],
  ['line-color', 'lineColor'],
  ['line-pattern', 'linePattern'],
  ['border-line-color', 'borderLineColor'],
  ['border-line-width', 'borderLineWidth'],
  ['border-line-pattern', 'borderLinePattern'],
  ['shape-class', 'shapeClass'],
  ['line-class', 'lineClass'],
  ['arrow-begin-class', 'arrowBeginClass'],
  ['arrow-end-class', 'arrowEndClass'],
  ['cjk-font-family', 'cjkFontFamily'],
  ['multi-line-colors', 'multiLineColors'],
  ['color-list', 'colorList'],
  ['line-tapered', 'lineTapered'],
  ['alignment-by-level', 'alignmentByLevel'],
] as const

/** These hold yes or no; all others hold texts. */
export const styleFlagKeys = [
  ['global_line-width', 'globalLineWidthDisabled'],
  ['global_fo:font-family', 'globalFontFamilyDisabled'],
] as const

/** Their texts may also be stored as numbers. */
export const numericStyleKeys: ReadonlySet<string> = new Set([
  'fo:font-size',
  'fo:font-weight',
  'line-width',
  'border-line-width',
])

/** Callouts store their shape under a key and under names of their own. */
export const CALLOUT_SHAPE_KEY = 'callout-shape-class'

const calloutShapes = [
  ['org.korva.topicShape.ellipse', 'org.korva.calloutTopicShape.balloon.ellipse'],
  ['org.korva.topicShape.roundedRect', 'org.korva.calloutTopicShape.balloon.roundedRect'],
  ['org.korva.topicShape.rect', 'org.korva.calloutTopicShape.balloon.rectangle'],
] as const

export const calloutShapeOf = (shape: string): string =>
  calloutShapes.find(([topicShape]) => topicShape === shape)?.[1] ?? shape

export const shapeOfCalloutShape = (calloutShape: string): string =>
  calloutShapes.find(([, balloon]) => balloon === calloutShape)?.[0] ?? calloutShape
