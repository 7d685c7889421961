/*
 * Turns a zone's stored element into the values its figure is drawn with, in stages. The model
 * attributes are read from the repository, the style cascade is built from them and the defaults,
 * the computed style reads the cascade, and the view attributes read the computed style. The last
 * two are lazy records whose rules look up other properties through the context, so rules must not
 * depend on each other in a circle. Zone extensions can take part in each stage after the first.
 */
import { requireValue } from '../../basics/existence'
import { NONE } from '../../basics/lists'
import { asZoneElement, lookupElement } from '../../document/repository/access'
import { topicTypeOf } from '../../document/repository/indexes'
import { completeTitleSpans } from '../../document/views/attributedTitle'
import { TopicType } from '../../document/vocabulary/topicType'
import { blendedLineColorOf, tabFillPatternFor } from '../boundary/titleTab'
import { makeLazyPropertyRecord, type PropertyRules } from '../extensions/lazyPropertyRecord'
import type { ZoneContext } from '../figures/elementContexts'
import type { RunContext } from '../figures/runContext'
import type {
  ZoneComputedStyle,
  ZoneModelAttributes,
  ZoneStyleCascade,
  ZoneStyleKey,
  ZoneViewAttributes,
} from '../figures/zoneFigure'
import { computedStyleRules, computeElementStyleCascade, storedStyleOf } from '../style/elementStyle'
import { STYLE_VALUE_INHERITED } from '../style/styleCascade'
import { requiredColorOf, requiredNumberOf } from '../style/styleValues'
import { attributedTitleOf, DEFAULT_TITLE_STYLE, titleViewRules } from '../style/text/titleStyle'

/**
 * The order matters: `textColor` has to follow the spread title defaults, or their fixed color
 * would replace the inherited one. The fill is white at 20% opacity, since hex 33 is 51 of 255.
 */
const DEFAULT_ZONE_STYLE: Readonly<Record<ZoneStyleKey, string>> = {
  borderLineColor: '#000000',
  borderLineWidth: '1',
  borderLinePattern: 'solid',
  fillColor: '#ffffff33',
  fillPattern: 'solid',
  ...DEFAULT_TITLE_STYLE,
  // The automatic colors choose one that can be read on the tab.
  textColor: STYLE_VALUE_INHERITED,
}

export function zoneModelAttributesFrom({ input }: Pick<RunContext, 'input'>, zoneId: string): ZoneModelAttributes {
  const repository = requireValue(input.sheet).ownerDocument.internalRepository
  // Both the sheet and a zone element under this id are preconditions; there is no fallback for a
  // missing one.
  const element = requireValue(asZoneElement(lookupElement(repository, zoneId)))
  const { title, attributedTitle, items = NONE } = element
  // Unset values become null rather than a default, so that later readers can tell them apart: a
  // null position or size gets its fallback in `computeZoneBodyMetrics`. Of the items, only
  // detached topics are kept, and ids of any other type have no influence on the zone's auto-fit
  // bounds.
  return {
    title: title ?? null,
    attributedTitle: attributedTitleOf({ title, attributedTitle: completeTitleSpans(attributedTitle) }),
    primaryClass: 'zone',
    classes: element.classes ?? NONE,
    associatedTopics: items.filter(id => topicTypeOf(repository, id) === TopicType.Detached),
    position: element.position ?? null,
    size: element.size ?? null,
    folded: element.folded ?? null,
    lockRatio: element.lockRatio ?? false,
    autoFitContent: element.autoFitContent ?? null,
    ...storedStyleOf(element, DEFAULT_ZONE_STYLE),
  }
}

export function computeZoneStyleCascade(context: ZoneContext): ZoneStyleCascade {
  return computeElementStyleCascade(
    context,
    context.zoneFigure.modelAttributes,
    DEFAULT_ZONE_STYLE,
    context.extensions.zoneExtensions?.styleCascade,
  )
}

export function computeZoneComputedStyle(context: ZoneContext): ZoneComputedStyle {
  // `styleRules` is declared further down, which works because this runs only after the module has
  // been evaluated.
  return makeLazyPropertyRecord(context, 'computedStyle', styleRules, context.extensions.zoneExtensions?.computedStyle)
}

const styleRules: PropertyRules<ZoneContext, 'computedStyle', ZoneComputedStyle> = {
  ...computedStyleRules(
    // A text color that can't be read is not "inherited", so no automatic one stands in for it.
    { ...DEFAULT_ZONE_STYLE, textColor: DEFAULT_TITLE_STYLE.textColor },
    ({ zoneFigure }: Pick<ZoneContext, 'zoneFigure'>) => zoneFigure.styleCascade,
  ),
  // Blends against the sheet's fill, not the zone's own, so this also depends on the sheet
  // figure's computed style.
  blendedLineColor: ({ computedStyle: { borderLineColor, borderLinePattern }, sheetFigure }) =>
    blendedLineColorOf(borderLineColor, borderLinePattern, sheetFigure.computedStyle.blendedFillColor),
}

export function computeZoneViewAttributes(context: ZoneContext): ZoneViewAttributes {
  return makeLazyPropertyRecord(context, 'viewAttributes', viewRules, context.extensions.zoneExtensions?.viewAttributes)
}

const viewRules: PropertyRules<ZoneContext, 'viewAttributes', ZoneViewAttributes> = {
  // True as soon as the sheet is limited to the scope of one topic, whichever topic that is.
  isOutOfScope: ({ sheetFigure }) => sheetFigure.modelAttributes.scopeTopicId !== null,
  nodeBackgroundFillColor: ({ zoneFigure }) => requiredColorOf(zoneFigure.computedStyle.fillColor),
  nodeBorderLineColor: ({ zoneFigure }) => requiredColorOf(zoneFigure.computedStyle.borderLineColor),
  nodeBorderLineWidth: ({ zoneFigure }) => requiredNumberOf(zoneFigure.computedStyle.borderLineWidth),
  nodeFillPattern: ({ zoneFigure }) => zoneFigure.computedStyle.fillPattern,
  // With no registered patterns this is an empty list, not undefined.
  availableNodeFillPatterns: ({ extensions }) => extensions.registeredFillPatterns ?? NONE,
  nodeBorderLinePattern: ({ zoneFigure }) => zoneFigure.computedStyle.borderLinePattern,
  availableNodeBorderLinePatterns: ({ extensions }) => extensions.registeredLinePatterns ?? NONE,
  isZoneRatioLocked: ({ zoneFigure }) => zoneFigure.modelAttributes.lockRatio,
  // An unset flag counts as off. `computeZoneBodyMetrics` reads this value to choose between the
  // topics' bounds and the stored size.
  isZoneAutoFitContent: ({ zoneFigure }) => zoneFigure.modelAttributes.autoFitContent ?? false,
  ...titleViewRules(({ zoneFigure }: ZoneContext) => zoneFigure),
  // This and the next rule read the pattern from the view attributes, not from the computed style,
  // so the tab goes by the same value as the border that is drawn.
  prefersHiddenTitleBackground: ({ viewAttributes }) => viewAttributes.nodeBorderLinePattern === 'none',
  titleBackgroundFillPattern: ({ viewAttributes }) => tabFillPatternFor(viewAttributes.nodeBorderLinePattern),
}
