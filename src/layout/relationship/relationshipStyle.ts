/*
 * Leads a relationship's style from the document to the values that layout and drawing use. Model
 * attributes copy the stored element, the cascade combines them with the defaults, computed style
 * is read from the cascade, and view attributes turn computed style into typed values. Each of the
 * three later stages passes on its own extension hook. They read the earlier results from the
 * relationship figure in the context, so these must be assigned there first.
 */
import { requireValue } from '../../basics/existence'
import { NONE } from '../../basics/lists'
import { asRelationshipElement, lookupElement } from '../../document/repository/access'
import { completeTitleSpans } from '../../document/views/attributedTitle'
import { makeLazyPropertyRecord, type PropertyRules } from '../extensions/lazyPropertyRecord'
import type { RelationshipContext } from '../figures/elementContexts'
import type {
  RelationshipComputedStyle,
  RelationshipModelAttributes,
  RelationshipStyleCascade,
  RelationshipStyleKey,
  RelationshipViewAttributes,
} from '../figures/relationshipFigure'
import type { RunContext } from '../figures/runContext'
import { computedStyleRules, computeElementStyleCascade, storedStyleOf } from '../style/elementStyle'
import { requiredColorOf, requiredNumberOf } from '../style/styleValues'
import { attributedTitleOf, DEFAULT_TITLE_STYLE, titleViewRules } from '../style/text/titleStyle'

/**
 * Values are strings throughout, as in stored styles; the width '1' becomes a number only in the
 * view rules. The same table serves the stored style, the cascade and the computed style, so a new
 * style key needs its default here.
 */
const DEFAULT_RELATIONSHIP_STYLE: Readonly<Record<RelationshipStyleKey, string>> = {
  shapeClass: 'org.korva.relationshipShape.curved',
  lineWidth: '1',
  linePattern: 'solid',
  lineColor: '#000000',
  arrowBeginClass: 'org.korva.arrowShape.none',
  arrowEndClass: 'org.korva.arrowShape.none',
  ...DEFAULT_TITLE_STYLE,
}

export function relationshipModelAttributesFrom(
  { input }: Pick<RunContext, 'input'>,
  relationshipId: string,
): RelationshipModelAttributes {
  const repository = requireValue(input.sheet).ownerDocument.internalRepository
  const element = requireValue(asRelationshipElement(lookupElement(repository, relationshipId)))
  const { title, attributedTitle } = element
  // Absent points and titles become null and absent classes the shared empty list, so readers
  // needn't handle undefined. The ids of both ends have no such fallback and are required.
  return {
    sourceId: requireValue(element.sourceId),
    targetId: requireValue(element.targetId),
    title: title ?? null,
    attributedTitle: attributedTitleOf({ title, attributedTitle: completeTitleSpans(attributedTitle) }),
    controlPoint1: element.controlPoint1 ?? null,
    controlPoint2: element.controlPoint2 ?? null,
    flexibleControlPoints: element.flexibleControlPoints ?? null,
    sourceRefPoint: element.sourceRefPoint ?? null,
    targetRefPoint: element.targetRefPoint ?? null,
    primaryClass: 'relationship',
    classes: element.classes ?? NONE,
    ...storedStyleOf(element, DEFAULT_RELATIONSHIP_STYLE),
  }
}

/**
 * Reads modelAttributes from the figure, the one member besides the id that is there before this
 * step.
 */
export function computeRelationshipStyleCascade(context: RelationshipContext): RelationshipStyleCascade {
  return computeElementStyleCascade(
    context,
    context.relationshipFigure.modelAttributes,
    DEFAULT_RELATIONSHIP_STYLE,
    context.extensions.relationshipExtensions?.styleCascade,
  )
}

export function computeRelationshipComputedStyle(context: RelationshipContext): RelationshipComputedStyle {
  return makeLazyPropertyRecord(
    context,
    'computedStyle',
    styleRules,
    context.extensions.relationshipExtensions?.computedStyle,
  )
}

/**
 * The cascade is looked up through the context at each call, so one table of rules serves all
 * relationships.
 */
const styleRules: PropertyRules<RelationshipContext, 'computedStyle', RelationshipComputedStyle> = computedStyleRules(
  DEFAULT_RELATIONSHIP_STYLE,
  ({ relationshipFigure }: RelationshipContext) => relationshipFigure.styleCascade,
)

export function computeRelationshipViewAttributes(context: RelationshipContext): RelationshipViewAttributes {
  return makeLazyPropertyRecord(
    context,
    'viewAttributes',
    viewRules,
    context.extensions.relationshipExtensions?.viewAttributes,
  )
}

/**
 * One shared object, so that asking again gives the same value by identity, which a literal inside
 * the rule wouldn't.
 */
const NOT_HAND_DRAWN: RelationshipViewAttributes['connectionLineHandDrawnConfig'] = {}

/**
 * Rules that depend on style go through computedStyle and not the model, so that the cascade and
 * its extensions have their say. Those that return a constant are starting values, which the
 * viewAttributes extension receives along with the rest.
 */
const viewRules: PropertyRules<RelationshipContext, 'viewAttributes', RelationshipViewAttributes> = {
  // One end out of scope is enough, and the target isn't asked when the source already is.
  isOutOfScope: ({ sourceEndFigure, targetEndFigure }) =>
    sourceEndFigure().isOutOfScope || targetEndFigure().isOutOfScope,
  connectionShapeClass: ({ relationshipFigure }) => relationshipFigure.computedStyle.shapeClass,
  // Lists of choices come from what is registered and are empty, never undefined, when nothing is.
  availableConnectionShapeClasses: ({ extensions }) => extensions.registeredRelationshipConnectionShapeClasses ?? NONE,
  connectionLineWidth: ({ relationshipFigure }) => requiredNumberOf(relationshipFigure.computedStyle.lineWidth),
  connectionLineColor: ({ relationshipFigure }) => requiredColorOf(relationshipFigure.computedStyle.lineColor),
  connectionLinePattern: ({ relationshipFigure }) => relationshipFigure.computedStyle.linePattern,
  connectionLineHandDrawnConfig: () => NOT_HAND_DRAWN,
  availableConnectionLinePatterns: ({ extensions }) => extensions.registeredLinePatterns ?? NONE,
  sourceArrowShapeClass: ({ relationshipFigure }) => relationshipFigure.computedStyle.arrowBeginClass,
  // Both ends of the line choose from the same registered arrows.
  availableSourceArrowShapeClasses: ({ extensions }) => extensions.registeredConnectionArrowShapeClasses ?? NONE,
  targetArrowShapeClass: ({ relationshipFigure }) => relationshipFigure.computedStyle.arrowEndClass,
  availableTargetArrowShapeClasses: ({ extensions }) => extensions.registeredConnectionArrowShapeClasses ?? NONE,
  ...titleViewRules(({ relationshipFigure }: RelationshipContext) => relationshipFigure),
  fallbackTitleText: ({ instruments }) => instruments.$T('Relationship'),
  prefersHiddenHandleLines: () => false,
  // Goes by the plain title in the model, not by the fallback text, which would make every
  // relationship look titled. An empty title counts as none.
  prefersHiddenTitle: ({ relationshipFigure }) => !relationshipFigure.modelAttributes.title,
  sourceArrowSpacing: () => 0,
  targetArrowSpacing: () => 0,
  usesFlexibleControlPoints: () => false,
  controlPointBehavior: () => 'point',
}
