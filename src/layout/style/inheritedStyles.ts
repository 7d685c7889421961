/*
 * Carries the word 'inherited' through two stages. The cascade extensions put it at the default
 * class level where no class gives a value, so it wins over the built-in default but loses to
 * every level above it. The computed style extensions then look for it in the resolved cascade and
 * answer with the parent's computed value, or for a border with the topic's own line.
 */
import { TopicType } from '../../document/vocabulary/topicType'
import type { TopicStyleKey } from '../../toolkit/vocabulary/styleKeys'
import { TopicClass } from '../../toolkit/vocabulary/topicClass'
import type { ExtensionFunction } from '../extensions/extensionChain'
import type { LayoutExtensions } from '../extensions/layoutExtensions'
import type { ContextWithRecord } from '../figures/runContext'
import type { TopicContext } from '../figures/topicContext'
import type { TopicComputedStyle } from '../figures/topicFigure'
import { STYLE_VALUE_INHERITED, type StyleCascade, type StyleCascadeExtension, type StyleValue } from './styleCascade'

/**
 * Looks at the resolved `value`, so it holds whichever level the word came from, a user value
 * included.
 */
export function isStyleValueInherited<Key extends string>(cascade: StyleCascade<Key>, key: NoInfer<Key>): boolean {
  return cascade[key].value === STYLE_VALUE_INHERITED
}

type ComputedStyleFunction = ExtensionFunction<
  ContextWithRecord<TopicContext, 'computedStyle', TopicComputedStyle>,
  string
>

/** Where a topic's line style is "inherited", it is that of its parent; an inherited border looks like the line. */
export function makeInheritedLineStyleExtensions(): LayoutExtensions {
  const alignmentOfParent = valueOfParent('alignmentByLevel')
  return {
    topicExtensions: {
      computedStyle: {
        lineColor: valueOfParent('lineColor'),
        lineWidth: valueOfParent('lineWidth'),
        linePattern: valueOfParent('linePattern'),
        arrowEndClass: valueOfParent('arrowEndClass'),
        // Only an attached topic takes its parent's alignment; for the other types the word is
        // left to `next()`.
        alignmentByLevel: (context, next) =>
          context.topicFigure.modelAttributes.topicType === TopicType.Attached
            ? alignmentOfParent(context, next)
            : next(),
        borderLineWidth: valueOfOwn('lineWidth', 'borderLineWidth'),
        borderLineColor: valueOfOwn('lineColor', 'borderLineColor'),
        borderLinePattern: valueOfOwn('linePattern', 'borderLinePattern'),
      },
    },
  }
}

function valueOfParent(key: TopicStyleKey): ComputedStyleFunction {
  // Reads the parent's computed style and not its cascade, so a value that the parent itself
  // inherited is passed on down. Without a parent `next()` answers.
  return ({ topicFigure, parentTopicFigure }, next) =>
    isStyleValueInherited(topicFigure.styleCascade, key) ? (parentTopicFigure()?.computedStyle[key] ?? next()) : next()
}

function valueOfOwn(source: TopicStyleKey, key: TopicStyleKey): ComputedStyleFunction {
  // Takes the computed line and not the line's cascade value, which may itself be 'inherited'.
  return ({ topicFigure, computedStyle }, next) =>
    isStyleValueInherited(topicFigure.styleCascade, key) ? computedStyle[source] : next()
}

/** Lets elements whose classes say nothing follow their parent, or the automatic colors, and not a built-in default. */
export function makeInheritedDefaultsExtensions(): LayoutExtensions {
  const inheritedTextColor = { textColor: { defaultClassValue: inheritedWhenUnset } }
  return {
    topicExtensions: {
      styleCascade: {
        lineWidth: inheritedExceptForCentralTopic,
        lineColor: inheritedExceptForCentralTopic,
        linePattern: inheritedExceptForCentralTopic,
        borderLineWidth: { defaultClassValue: inheritedWhenUnset },
        borderLineColor: { defaultClassValue: inheritedWhenUnset },
        borderLinePattern: { defaultClassValue: inheritedWhenUnset },
        alignmentByLevel: { defaultClassValue: inheritedWhenUnset },
        fillColor: {
          // Both conditions must hold; otherwise an unset fill falls through to the built-in
          // default.
          defaultClassValue: (context, next) =>
            hasColorTheme(context) && hasBranchColorsByTheme(context) ? inheritedWhenUnset(context, next) : next(),
        },
        textColor: {
          defaultClassValue: (context, next) => (hasColorTheme(context) ? inheritedWhenUnset(context, next) : next()),
        },
      },
    },
    relationshipExtensions: { styleCascade: inheritedTextColor },
    boundaryExtensions: { styleCascade: inheritedTextColor },
  }
}

const inheritedExceptForCentralTopic: StyleCascadeExtension<TopicContext> = {
  // Left unset here, the central topic's lines get the built-in default.
  defaultClassValue: (context, next) =>
    context.topicFigure.modelAttributes.primaryClass === TopicClass.CentralTopic
      ? next()
      : inheritedWhenUnset(context, next),
}

function inheritedWhenUnset(_context: unknown, next: () => StyleValue): StyleValue {
  // Because of `||` an empty text is replaced as well as null, though the cascade itself counts it
  // as a value.
  return next() || STYLE_VALUE_INHERITED
}

function hasColorTheme({ sheetFigure }: TopicContext): boolean {
  return !!sheetFigure.modelAttributes.colorThemeId
}

function hasBranchColorsByTheme({ sheetFigure }: TopicContext): boolean {
  // Reads the default class level alone, so branch colors set at the sheet's user level do not
  // count.
  const colors = sheetFigure.styleCascade.multiLineColors.defaultClassValue
  return !!colors && colors !== 'none'
}
