/*
 * Works out a topic's style in two steps: the cascade collects what theme, user and classes say
 * for each property, and the computed style picks one final value from it. Both can share work
 * between topics through a look, which is told the records each step depends on. The computed
 * style is a lazy record whose rules read the cascade, the parent topic and the sheet, so the
 * cascade must be available before those rules are asked.
 */
import { blendColors, rgbaToHex8 } from '../../../toolkit/color/colorMath'
import { isInternalClass } from '../../../toolkit/vocabulary/shapeIds'
import type { TopicStyleKey } from '../../../toolkit/vocabulary/styleKeys'
import { makeLazyPropertyRecord, type PropertyRules } from '../../extensions/lazyPropertyRecord'
import type { TopicContext } from '../../figures/topicContext'
import type { TopicComputedStyle, TopicStyleCascade } from '../../figures/topicFigure'
import { reuseUnchanged } from '../../store/unchangedParts'
import { computedStyleRules } from '../../style/elementStyle'
import { resolveStyleCascade, STYLE_CASCADE_SOURCES, type StyleValue } from '../../style/styleCascade'
import { DEFAULT_TITLE_STYLE } from '../../style/text/titleStyle'
import { type LookRecords, lookOf } from './topicLook'

/**
 * The last resort for each property. `alignmentByLevel` stands after the spread, so it wins over
 * an entry of that name in the title defaults.
 */
const DEFAULT_TOPIC_STYLE: Readonly<Record<TopicStyleKey, string>> = {
  shapeClass: 'org.korva.topicShape.roundedRect',
  fillColor: '#ffffff',
  lineWidth: '1',
  linePattern: 'solid',
  lineClass: 'org.korva.branchConnection.roundedElbow',
  borderLineColor: '#000000',
  borderLineWidth: '1',
  borderLinePattern: 'solid',
  lineColor: '#000000',
  fillPattern: 'solid',
  arrowEndClass: 'org.korva.arrowShape.none',
  ...DEFAULT_TITLE_STYLE,
  alignmentByLevel: 'inactived',
}

const RECORDS_BEHIND_CASCADE: LookRecords = { own: ['extendedAttributes'], parent: [] }
/**
 * Must name every record that the rules below read, the parent's computed style included, because
 * the backdrop color comes from there. A rule that reads a further record needs it added here.
 */
const RECORDS_BEHIND_COMPUTED_STYLE: LookRecords = {
  own: ['extendedAttributes', 'styleCascade'],
  parent: ['extendedAttributes', 'computedStyle'],
}

export function computeTopicStyleCascade(context: TopicContext): TopicStyleCascade {
  const look = lookOf(context, RECORDS_BEHIND_CASCADE)
  const former = look?.firstRecord
  // Tried only when an earlier topic of the same look has left its cascade as `firstRecord`. The
  // first topic of a look skips this and computes its own.
  const shared = former
    ? look.answerFor(context, watch => {
        let cascade: TopicStyleCascade | null = null
        const isContent = watch.isContent(() => {
          // Resolves with the context of the watch, not the outer one, so that the watch can
          // follow what is read. Parts equal to the former cascade are taken over from it.
          cascade = reuseUnchanged(former, resolveTopicStyleCascade(watch.context))
        })
        // Null sends the caller on to the plain computation below, which uses the unwatched
        // context.
        return isContent ? cascade : null
      })
    : null
  if (shared) return shared
  const cascade = resolveTopicStyleCascade(context)
  // Only the first cascade is kept. Later topics that end up here leave it as it is, so the record
  // to compare with doesn't change.
  if (look) look.firstRecord ??= cascade
  return cascade
}

function resolveTopicStyleCascade(context: TopicContext): TopicStyleCascade {
  const { modelAttributes } = context.topicFigure
  const { classes, levelClass, primaryClass } = modelAttributes
  // The level class goes before the primary class. A topic with no level class passes the primary
  // class alone, never a null entry.
  return resolveStyleCascade(
    {
      themeStyles: context.sheetFigure.modelAttributes.themeStyles,
      userAttributes: modelAttributes,
      userClasses: classes,
      defaultClasses: levelClass === null ? [primaryClass] : [levelClass, primaryClass],
      defaults: DEFAULT_TOPIC_STYLE,
    },
    context,
    context.extensions.topicExtensions?.styleCascade,
  )
}

export function computeTopicComputedStyle(context: TopicContext): TopicComputedStyle {
  return makeLazyPropertyRecord(context, 'computedStyle', rules, context.extensions.topicExtensions?.computedStyle, {
    copyRecord: copyComputedStyle,
    look: lookOf(context, RECORDS_BEHIND_COMPUTED_STYLE),
  })
}

/**
 * The general rules are spread first so that the ones below can replace them, as `lineClass` does.
 */
const rules: PropertyRules<TopicContext, 'computedStyle', TopicComputedStyle> = {
  ...computedStyleRules(DEFAULT_TOPIC_STYLE, ({ topicFigure }: TopicContext) => topicFigure.styleCascade),
  lineClass({ topicFigure }) {
    // A structure's own lines are drawn by that structure alone, which imposes them: no file can ask for them.
    const levels = topicFigure.styleCascade.lineClass
    // An internal class passes only if it equals the value from before the user's. An empty value
    // never passes.
    const canBeDrawn = (value: StyleValue) => value && (value === levels.preUserValue || !isInternalClass(value))
    if (canBeDrawn(levels.value)) return levels.value!
    // The same test applies to each source in turn. If a file asks for an internal class that the
    // structure doesn't impose, the first drawable value among the sources is taken, and
    // `roundedElbow` if there is none.
    return STYLE_CASCADE_SOURCES.map(source => levels[source]).find(canBeDrawn) ?? DEFAULT_TOPIC_STYLE.lineClass
  },
  blendedFillColor: ({ computedStyle: { fillPattern, fillColor, backdropColor } }) => {
    // An unfilled topic shows what lies behind it, whatever its fill color says. The backdrop also
    // answers when the two colors can't be blended.
    if (fillPattern === 'none') return backdropColor
    const blended = blendColors(fillColor, backdropColor)
    return blended ? rgbaToHex8(blended) : backdropColor
  },
  // Hands down the parent's backdrop, not its blended fill: under a red topic on a white sheet, a
  // child still gets white unless an extension says otherwise. Without a parent figure, the
  // sheet's blended fill starts the chain.
  backdropColor: ({ parentTopicFigure, sheetFigure }) =>
    parentTopicFigure()?.computedStyle.backdropColor ?? sheetFigure.computedStyle.blendedFillColor,
}

/**
 * Reads each property by name, which makes a lazy record work out its values. A property added to
 * the type has to be added here as well.
 */
function copyComputedStyle(record: TopicComputedStyle): TopicComputedStyle {
  return {
    shapeClass: record.shapeClass,
    lineClass: record.lineClass,
    arrowEndClass: record.arrowEndClass,
    fillColor: record.fillColor,
    blendedFillColor: record.blendedFillColor,
    backdropColor: record.backdropColor,
    lineColor: record.lineColor,
    borderLineColor: record.borderLineColor,
    fillPattern: record.fillPattern,
    linePattern: record.linePattern,
    borderLinePattern: record.borderLinePattern,
    lineWidth: record.lineWidth,
    borderLineWidth: record.borderLineWidth,
    fontFamily: record.fontFamily,
    fontSize: record.fontSize,
    fontWeight: record.fontWeight,
    fontStyle: record.fontStyle,
    textTransform: record.textTransform,
    textDecoration: record.textDecoration,
    textAlign: record.textAlign,
    textColor: record.textColor,
    textBackgroundColor: record.textBackgroundColor,
    alignmentByLevel: record.alignmentByLevel,
  }
}
