/*
 * Supplies the attributes of a summary in four stages, each reading from the one before: model
 * attributes from the document, the style cascade, the computed style and finally the view
 * attributes that drawing uses. The last two are lazy records built from rule tables, and
 * extensions can contribute to every stage but the first. The default style is handed to the
 * stages up to the computed style, and the view rules fall back on its shape.
 */
import { requireValue } from '../../basics/existence'
import { NONE } from '../../basics/lists'
import { asSummaryElement, lookupElement } from '../../document/repository/access'
import { ownerSummaryIdOf, parentTopicIdOf } from '../../document/repository/indexes'
import { makeLazyPropertyRecord, type PropertyRules } from '../extensions/lazyPropertyRecord'
import type { SummaryContext } from '../figures/elementContexts'
import type { RunContext } from '../figures/runContext'
import type {
  SummaryComputedStyle,
  SummaryModelAttributes,
  SummaryStyleCascade,
  SummaryStyleKey,
  SummaryViewAttributes,
} from '../figures/summaryFigure'
import { rangeViewRules } from '../ranges/rangeViewRules'
import { computedStyleRules, computeElementStyleCascade, storedStyleOf } from '../style/elementStyle'
import { requiredColorOf, requiredNumberOf } from '../style/styleValues'

const DEFAULT_SUMMARY_STYLE: Readonly<Record<SummaryStyleKey, string>> = {
  shapeClass: 'org.korva.summaryShape.curly',
  lineWidth: '1',
  linePattern: 'solid',
  lineColor: '#000000',
}

/**
 * Starts from the id of the summary topic and finds the summary through its owner, while the
 * parent is the topic whose children the range counts.
 */
export function summaryModelAttributesFrom(
  { input }: Pick<RunContext, 'input'>,
  summaryTopicId: string,
): SummaryModelAttributes {
  const repository = requireValue(input.sheet).ownerDocument.internalRepository
  const summaryId = requireValue(ownerSummaryIdOf(repository, summaryTopicId))
  const element = requireValue(asSummaryElement(lookupElement(repository, summaryId)))
  // A missing bound becomes 0. With both missing, the range runs from 0 to 0, and since the
  // overlap search counts both ends in, it covers the child with index 0.
  return {
    parentTopicId: requireValue(parentTopicIdOf(repository, summaryTopicId)),
    summaryTopicId,
    rangeStart: element.rangeStart ?? 0,
    rangeEnd: element.rangeEnd ?? 0,
    primaryClass: 'summary',
    classes: element.classes ?? NONE,
    ...storedStyleOf(element, DEFAULT_SUMMARY_STYLE),
  }
}

export function computeSummaryStyleCascade(context: SummaryContext): SummaryStyleCascade {
  return computeElementStyleCascade(
    context,
    context.summaryFigure.modelAttributes,
    DEFAULT_SUMMARY_STYLE,
    context.extensions.summaryExtensions?.styleCascade,
  )
}

export function computeSummaryComputedStyle(context: SummaryContext): SummaryComputedStyle {
  return makeLazyPropertyRecord(
    context,
    'computedStyle',
    styleRules,
    context.extensions.summaryExtensions?.computedStyle,
  )
}

/**
 * Reads the cascade from the figure when a rule runs, so `styleCascade` has to be available on the
 * figure before a computed style is read.
 */
const styleRules: PropertyRules<SummaryContext, 'computedStyle', SummaryComputedStyle> = computedStyleRules(
  DEFAULT_SUMMARY_STYLE,
  ({ summaryFigure }: SummaryContext) => summaryFigure.styleCascade,
)

export function computeSummaryViewAttributes(context: SummaryContext): SummaryViewAttributes {
  return makeLazyPropertyRecord(
    context,
    'viewAttributes',
    viewRules,
    context.extensions.summaryExtensions?.viewAttributes,
  )
}

/**
 * One shared object, so repeated reads answer the same identity.
 */
const NOT_HAND_DRAWN: SummaryViewAttributes['bodyLineHandDrawnConfig'] = {}

/**
 * The range rules are spread in last, so one of them would win over a rule of the same name above
 * it.
 */
const viewRules: PropertyRules<SummaryContext, 'viewAttributes', SummaryViewAttributes> = {
  // Follows the parent topic: a summary has no scope of its own.
  isOutOfScope: ({ parentTopicFigure }) => parentTopicFigure().viewAttributes.isOutOfScope,
  // A class that is not registered, or a missing list of registered classes, leads to the default
  // shape. The default itself is not looked up in that list.
  bodyShapeClass: ({ summaryFigure, extensions }) => {
    const { shapeClass } = summaryFigure.computedStyle
    // Without a shape the summary topic would lie on its parent.
    return extensions.registeredSummaryBodyShapeClasses?.includes(shapeClass)
      ? shapeClass
      : DEFAULT_SUMMARY_STYLE.shapeClass
  },
  availableBodyShapeClasses: ({ extensions }) => extensions.registeredSummaryBodyShapeClasses ?? NONE,
  // Style values are strings, as in the defaults: a width of '1' becomes the number 1 here.
  bodyLineWidth: ({ summaryFigure }) => requiredNumberOf(summaryFigure.computedStyle.lineWidth),
  bodyLineColor: ({ summaryFigure }) => requiredColorOf(summaryFigure.computedStyle.lineColor),
  // Handed on as computed, without the check against registered values that the shape class gets.
  bodyLinePattern: ({ summaryFigure }) => summaryFigure.computedStyle.linePattern,
  bodyLineHandDrawnConfig: () => NOT_HAND_DRAWN,
  availableBodyLinePatterns: ({ extensions }) => extensions.registeredLinePatterns ?? NONE,
  ...rangeViewRules(({ summaryFigure }: SummaryContext) => summaryFigure.modelAttributes),
}
