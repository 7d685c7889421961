/*
 * Turns a stored boundary into the values it is drawn from, in four records that build on each
 * other. The model attributes come from the document's repository, with defaults for what is not
 * stored. The style cascade is computed from them, the computed style from the cascade, and the
 * view attributes largely from the computed style. The last two are lazy records made from tables
 * of rules. A rule may read other entries of its own record, so rules must not depend on each
 * other in a circle.
 */
import { requireValue } from '../../basics/existence'
import { NONE } from '../../basics/lists'
import { asBoundaryElement, lookupElement } from '../../document/repository/access'
import { parentTopicIdOf } from '../../document/repository/indexes'
import { completeTitleSpans } from '../../document/views/attributedTitle'
import { makeLazyPropertyRecord, type PropertyRules } from '../extensions/lazyPropertyRecord'
import type {
  BoundaryComputedStyle,
  BoundaryModelAttributes,
  BoundaryStyleCascade,
  BoundaryStyleKey,
  BoundaryViewAttributes,
} from '../figures/boundaryFigure'
import type { RangeAllocation } from '../figures/branch'
import type { BoundaryContext } from '../figures/elementContexts'
import type { ContextWithRecord, RunContext } from '../figures/runContext'
import { rangeViewRules } from '../ranges/rangeViewRules'
import { computedStyleRules, computeElementStyleCascade, storedStyleOf } from '../style/elementStyle'
import { requiredColorOf, requiredNumberOf } from '../style/styleValues'
import { attributedTitleOf, DEFAULT_TITLE_STYLE, titleViewRules } from '../style/text/titleStyle'
import { blendedLineColorOf, tabFillPatternFor } from './titleTab'

const DEFAULT_BOUNDARY_STYLE: Readonly<Record<BoundaryStyleKey, string>> = {
  shapeClass: 'org.korva.boundaryShape.roundedRect',
  fillColor: '#ffffff',
  fillOpacity: '0.2',
  lineWidth: '1',
  linePattern: 'dash',
  fillPattern: 'solid',
  lineColor: '#000000',
  ...DEFAULT_TITLE_STYLE,
}

export function boundaryModelAttributesFrom(
  { input }: Pick<RunContext, 'input'>,
  boundaryId: string,
): BoundaryModelAttributes {
  const repository = requireValue(input.sheet).ownerDocument.internalRepository
  const element = requireValue(asBoundaryElement(lookupElement(repository, boundaryId)))
  const { title, attributedTitle } = element
  // A missing title becomes an empty string here, which later makes prefersHiddenTitle true. A
  // range without stored limits becomes 0 to 0 among the children.
  return {
    parentTopicId: requireValue(parentTopicIdOf(repository, boundaryId)),
    rangeType: element.rangeType ?? 'children',
    rangeStart: element.rangeStart ?? 0,
    rangeEnd: element.rangeEnd ?? 0,
    title: title ?? '',
    attributedTitle: attributedTitleOf({ title, attributedTitle: completeTitleSpans(attributedTitle) }),
    primaryClass: 'boundary',
    classes: element.classes ?? NONE,
    ...storedStyleOf(element, DEFAULT_BOUNDARY_STYLE),
  }
}

export function computeBoundaryStyleCascade(context: BoundaryContext): BoundaryStyleCascade {
  return computeElementStyleCascade(
    context,
    context.boundaryFigure.modelAttributes,
    DEFAULT_BOUNDARY_STYLE,
    context.extensions.boundaryExtensions?.styleCascade,
  )
}

export function computeBoundaryComputedStyle(context: BoundaryContext): BoundaryComputedStyle {
  return makeLazyPropertyRecord(
    context,
    'computedStyle',
    styleRules,
    context.extensions.boundaryExtensions?.computedStyle,
  )
}

const styleRules: PropertyRules<BoundaryContext, 'computedStyle', BoundaryComputedStyle> = {
  ...computedStyleRules(
    DEFAULT_BOUNDARY_STYLE,
    ({ boundaryFigure }: Pick<BoundaryContext, 'boundaryFigure'>) => boundaryFigure.styleCascade,
  ),
  // Needs the fill of the sheet as well as the boundary's own style, so the cascade alone can't
  // give it. With the line pattern "none", no line color is blended in.
  blendedLineColor: ({ computedStyle: { lineColor, linePattern }, sheetFigure }) =>
    blendedLineColorOf(lineColor, linePattern, sheetFigure.computedStyle.blendedFillColor),
}

export function computeBoundaryViewAttributes(context: BoundaryContext): BoundaryViewAttributes {
  return makeLazyPropertyRecord(
    context,
    'viewAttributes',
    viewRules,
    context.extensions.boundaryExtensions?.viewAttributes,
  )
}

const NOT_HAND_DRAWN: BoundaryViewAttributes['bodyBorderHandDrawnConfig'] = {}

const viewRules: PropertyRules<BoundaryContext, 'viewAttributes', BoundaryViewAttributes> = {
  // A boundary follows the topic it belongs to. Where that topic has no figure, it counts as in
  // scope.
  isOutOfScope: ({ boundaryFigure, sheetFigure }) =>
    sheetFigure.topicFigureByTopicId.get(boundaryFigure.modelAttributes.parentTopicId)?.viewAttributes.isOutOfScope ??
    false,
  bodyShapeClass: ({ boundaryFigure }) => boundaryFigure.computedStyle.shapeClass,
  availableBodyShapeClasses: ({ extensions }) => extensions.registeredBoundaryBodyShapeClasses ?? NONE,
  preferredBodyBackgroundFillColor: ({ boundaryFigure }) => requiredColorOf(boundaryFigure.computedStyle.fillColor),
  maximumBodyBackgroundOpacity: ({ boundaryFigure }) => requiredNumberOf(boundaryFigure.computedStyle.fillOpacity),
  // Reads two entries of the same record, and the opacity scales the color's own alpha instead of
  // replacing it: a fill with alpha 0.5 and the default opacity of 0.2 ends up at 0.1.
  bodyBackgroundFillColor: ({ viewAttributes }) => {
    const { preferredBodyBackgroundFillColor: color, maximumBodyBackgroundOpacity: opacity } = viewAttributes
    return { ...color, a: color.a * opacity }
  },
  bodyBackgroundFillPattern: ({ boundaryFigure }) => boundaryFigure.computedStyle.fillPattern,
  availableBodyBackgroundFillPatterns: ({ extensions }) => extensions.registeredFillPatterns ?? NONE,
  bodyBorderLineWidth: ({ boundaryFigure }) => requiredNumberOf(boundaryFigure.computedStyle.lineWidth),
  bodyBorderLineColor: ({ boundaryFigure }) => requiredColorOf(boundaryFigure.computedStyle.lineColor),
  bodyBorderLinePattern: ({ boundaryFigure }) => boundaryFigure.computedStyle.linePattern,
  bodyBorderHandDrawnConfig: () => NOT_HAND_DRAWN,
  availableBodyBorderLinePatterns: ({ extensions }) => extensions.registeredLinePatterns ?? NONE,
  ...titleViewRules(({ boundaryFigure }: BoundaryContext) => boundaryFigure),
  // Follows the border: the default "dash" gives a "solid" tab, and a border of "none" leaves the
  // tab unfilled, too.
  titleTextBackgroundFillPattern: ({ viewAttributes }) => tabFillPatternFor(viewAttributes.bodyBorderLinePattern),
  titleTextEditable: () => true,
  // Only an empty title counts, so one made of spaces is still shown. The title's layout keeps a
  // transparent tab for a hidden title.
  prefersHiddenTitle: ({ boundaryFigure }) => boundaryFigure.modelAttributes.title === '',
  ...rangeViewRules(({ boundaryFigure }: BoundaryContext) => boundaryFigure.modelAttributes),
  // A boundary around the whole branch finds its inner ones in the parent's list of such
  // boundaries; one around a range of children has to gather them from the stacks of those
  // children.
  innerBoundaryAllocations: context =>
    context.boundaryFigure.modelAttributes.rangeType === 'parent'
      ? innerMasterBoundariesOf(context)
      : innerBoundariesOf(context),
  disablesResizing: ({ boundaryFigure }) => boundaryFigure.modelAttributes.rangeType !== 'children',
}

/** Of several boundaries around the same branch, each surrounds those before it. */
function innerMasterBoundariesOf({ boundaryId, parentTopicFigure }: BoundaryContext): readonly RangeAllocation[] {
  const { visibleMasterBoundaries } = parentTopicFigure().viewAttributes
  // For an id that is not in the list, indexOf gives -1, and slice(0, -1) would return all but the
  // last. Raised to 0, it returns none. In a list of a, b, c, the boundary c gets a and b, while a
  // gets nothing.
  return visibleMasterBoundaries
    .slice(0, Math.max(0, visibleMasterBoundaries.indexOf(boundaryId)))
    .map(id => ({ id, starts: true, ends: true }))
}

type ViewContext = ContextWithRecord<BoundaryContext, 'viewAttributes', BoundaryViewAttributes>

/** All that a child's stack holds before this boundary lies inside of it, from the child's point of view. */
function innerBoundariesOf({ boundaryId, parentTopicFigure, viewAttributes }: ViewContext): readonly RangeAllocation[] {
  // Reads visibleChildrenTopics from the record that is being filled, so the rule for that entry
  // must not ask for the inner allocations in turn.
  const stacks = parentTopicFigure().viewAttributes.boundaryAllocationStackForChildTopicById
  const innerById = new Map<string, RangeAllocation>()
  for (const childId of viewAttributes.visibleChildrenTopics) {
    for (const { id, starts, ends } of stacks.get(childId) ?? NONE) {
      // A stack runs from the inside to the outside, so what follows this boundary surrounds it
      // and must not be counted as inner.
      if (id === boundaryId) break
      const known = innerById.get(id)
      // An inner boundary over several children turns up once per child, with its start at one and
      // its end at another. Merged, both flags hold: starts at the first child and ends at the
      // second give one entry with both true. Setting a known id again keeps its place in the
      // map's order.
      innerById.set(id, { id, starts: starts || known?.starts === true, ends: ends || known?.ends === true })
    }
  }
  return innerById.size === 0 ? NONE : [...innerById.values()]
}
