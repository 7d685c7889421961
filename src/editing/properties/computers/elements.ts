/*
 * Describes how the look of boundaries, relationships and summaries is shown and edited. Each
 * property reads its current value from the figure, that is, as it is laid out, and its write
 * function turns a new value into the attributes to store. Where there is a limited set of values,
 * the figure supplies the choices as well. The fill color and the relationship shape do more than
 * that: one undoes an opacity, the other looks at points stored in the sheet.
 */
import { hexColorOf } from '../../../layout/style/styleValues'
import type { Rgba } from '../../../toolkit/color/rgba'
import { RelationshipShapeClass } from '../../../toolkit/vocabulary/shapeIds'
import { boundaries, elementProperty, relationships, summaries } from '../kit/elementKinds'
import { lineWidthAttribute } from '../kit/storedValues'

// The shapes, lines and fills of boundaries, relationships and summaries.

const lineColorAttribute = (color: Rgba) => ({ lineColor: hexColorOf(color) })

/**
 * The names differ on the two sides: what the figure calls bodyShapeClass is stored as shapeClass.
 */
export const computeBoundaryShapeClass = elementProperty(boundaries, {
  value: figure => figure.viewAttributes.bodyShapeClass,
  choices: figure => figure.viewAttributes.availableBodyShapeClasses,
  write: shapeClass => ({ shapeClass }),
})

export const computeBoundaryFillPattern = elementProperty(boundaries, {
  value: figure => figure.viewAttributes.bodyBackgroundFillPattern,
  choices: figure => figure.viewAttributes.availableBodyBackgroundFillPatterns,
  write: fillPattern => ({ fillPattern }),
})

/** Shown as it is drawn, dimmed by the boundary's opacity; stored without that. */
export const computeBoundaryFillColor = elementProperty(boundaries, {
  value: figure => figure.viewAttributes.bodyBackgroundFillColor,
  // The drawn alpha is divided by the opacity: 0.3 at an opacity of 0.5 is stored as 0.6. A choice
  // above the opacity, such as 0.8, would give 1.6 and is capped at 1. An opacity of 0 is caught
  // first, since dividing by it gives no usable alpha; 0 is stored then.
  write: (color, { viewAttributes: { maximumBodyBackgroundOpacity: opacity } }) => ({
    fillColor: hexColorOf({ ...color, a: opacity > 0 ? Math.min(color.a / opacity, 1) : 0 }),
  }),
})

export const computeBoundaryBorderLineWidth = elementProperty(boundaries, {
  value: figure => figure.viewAttributes.bodyBorderLineWidth,
  write: lineWidthAttribute,
})

export const computeBoundaryBorderLineColor = elementProperty(boundaries, {
  value: figure => figure.viewAttributes.bodyBorderLineColor,
  write: lineColorAttribute,
})

export const computeBoundaryBorderLinePattern = elementProperty(boundaries, {
  value: figure => figure.viewAttributes.bodyBorderLinePattern,
  choices: figure => figure.viewAttributes.availableBodyBorderLinePatterns,
  write: linePattern => ({ linePattern }),
})

/** A curve through three points has room for one point of its own. */
export const computeRelationshipShapeClass = elementProperty(relationships, {
  value: figure => figure.viewAttributes.connectionShapeClass,
  choices: figure => figure.viewAttributes.availableConnectionShapeClasses,
  write(shapeClass, { relationshipId }, { sheet }) {
    // The points come from the sheet, not from the figure. A relationship that isn't found counts
    // as having none.
    const points = sheet.query({ id: relationshipId })?.asRelationship()?.flexibleControlPoints ?? []
    const hasTooMany = shapeClass === RelationshipShapeClass.ThreePointCurved && points.length > 1
    // With two points and the three-point curve, both are cleared, not just the second. Otherwise
    // false is spread, which adds no key, so the result leaves flexibleControlPoints out.
    return { shapeClass, ...(hasTooMany && { flexibleControlPoints: [] }) }
  },
})

export const computeRelationshipLineWidth = elementProperty(relationships, {
  value: figure => figure.viewAttributes.connectionLineWidth,
  write: lineWidthAttribute,
})

export const computeRelationshipLineColor = elementProperty(relationships, {
  value: figure => figure.viewAttributes.connectionLineColor,
  write: lineColorAttribute,
})

export const computeRelationshipLinePattern = elementProperty(relationships, {
  value: figure => figure.viewAttributes.connectionLinePattern,
  choices: figure => figure.viewAttributes.availableConnectionLinePatterns,
  write: linePattern => ({ linePattern }),
})

/**
 * The source in the figure is the beginning in the stored attributes; the next property pairs
 * target with end.
 */
export const computeRelationshipArrowBeginClass = elementProperty(relationships, {
  value: figure => figure.viewAttributes.sourceArrowShapeClass,
  choices: figure => figure.viewAttributes.availableSourceArrowShapeClasses,
  write: arrowBeginClass => ({ arrowBeginClass }),
})

export const computeRelationshipArrowEndClass = elementProperty(relationships, {
  value: figure => figure.viewAttributes.targetArrowShapeClass,
  choices: figure => figure.viewAttributes.availableTargetArrowShapeClasses,
  write: arrowEndClass => ({ arrowEndClass }),
})

/**
 * Summaries are stored under the same names as boundaries, such as shapeClass and linePattern,
 * though their figures say bodyLine where those of boundaries say bodyBorderLine.
 */
export const computeSummaryShapeClass = elementProperty(summaries, {
  value: figure => figure.viewAttributes.bodyShapeClass,
  choices: figure => figure.viewAttributes.availableBodyShapeClasses,
  write: shapeClass => ({ shapeClass }),
})

export const computeSummaryLinePattern = elementProperty(summaries, {
  value: figure => figure.viewAttributes.bodyLinePattern,
  choices: figure => figure.viewAttributes.availableBodyLinePatterns,
  write: linePattern => ({ linePattern }),
})

export const computeSummaryLineWidth = elementProperty(summaries, {
  value: figure => figure.viewAttributes.bodyLineWidth,
  write: lineWidthAttribute,
})

export const computeSummaryLineColor = elementProperty(summaries, {
  value: figure => figure.viewAttributes.bodyLineColor,
  write: lineColorAttribute,
})
