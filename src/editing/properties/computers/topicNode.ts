/*
 * Reads and writes the box of the selected topics: quick style, shape, size, position, fill,
 * border, and whether the text color is inherited. Values are read from figures, so they show what
 * the layout made, while changes are stored as topic attributes in the sheet; a figure can
 * therefore lag behind the sheet. Most properties are declared through elementProperty, where a
 * write returns the attributes to store, or null to refuse the value. Some writes carry a second
 * attribute along, because a color alone would stay unseen on a box without a pattern or a border
 * without width.
 */
import { isLength } from '../../../document/content/reading/fieldReading'
import { TopicType } from '../../../document/vocabulary/topicType'
import type { TopicFigure } from '../../../layout/figures/topicFigure'
import { hexColorOf } from '../../../layout/style/styleValues'
import { TopicQuickStyleClass } from '../../../toolkit/vocabulary/topicClass'
import type { TopicAttributes } from '../../context/sheetChanges'
import { acceptsQuickStyle, crossOutTopics, setTopicsQuickStyleClass } from '../../styles/quickStyles'
import { justifyCustomWidthAtDepthLevel } from '../../topics/topicWidth'
import { collectorWhere, selectedTopicFigures, type TopicInSheet } from '../kit/collectors'
import { elementProperty, topics, topicsInSheet, withAttributes } from '../kit/elementKinds'
import {
  makeCollectionChangeDescriber,
  makeObjectBasedPropertyComputer,
  makeValueCollector,
  readOnly,
} from '../kit/propertyComputer'
import { isLineWidth, isSize, pointSizeText } from '../kit/storedValues'

// A topic's own box: its shape, size and place, its fill and its border.

/** What a border gets that had no width when a color is chosen for it, in points. */
const DEFAULT_NODE_BORDER_LINE_WIDTH = 3

/** Null for a topic without a quick style. */
export const computeTopicQuickStyle = makeObjectBasedPropertyComputer(
  collectorWhere(selectedTopicFigures, figure => acceptsQuickStyle(figure.modelAttributes.primaryClass)),
  makeValueCollector(({ modelAttributes: { effectiveClass, primaryClass, levelClass } }) =>
    effectiveClass === primaryClass || effectiveClass === levelClass ? null : effectiveClass,
  ),
  makeCollectionChangeDescriber(figures => (styleClass, context) => {
    const ids = figures.map(topics.idOf)
    // Null is a value of its own here and takes the same path as the two classes of importance. A
    // class outside these four cases returns the context as it came.
    switch (styleClass) {
      case TopicQuickStyleClass.VeryImportant:
      case TopicQuickStyleClass.Important:
      case null:
        return { ...context, sheet: setTopicsQuickStyleClass(ids, styleClass, context.sheet) }
      case TopicQuickStyleClass.CrossOut:
        return { ...context, sheet: crossOutTopics(ids, context.sheet) }
      default:
        return context
    }
  }),
)

export const computeTopicShapeClass = elementProperty(topics, {
  value: figure => figure.viewAttributes.nodeShapeClass,
  choices: figure => figure.viewAttributes.availableNodeShapeClasses,
  // The shape and the width come after the recommended styles, so none of those can override them.
  // A custom width doesn't outlive a change of shape.
  write: (shapeClass, figure) => ({ ...recommendedStylesOf(shapeClass, figure), shapeClass, customWidth: null }),
})

/**
 * Each recommendation is a function of the figure from before the change. One that gives null is
 * left out, so the topic keeps what it has: of two recommendations, one giving null, a single
 * attribute is written.
 */
function recommendedStylesOf(shapeClass: string, figure: TopicFigure): TopicAttributes {
  const recommended = Object.entries(
    figure.viewAttributes.recommendedStylesForChangingNodeShapeClass.get(shapeClass) ?? {},
  )
  return Object.fromEntries(recommended.map(([key, of]) => [key, of(figure)]).filter(([, value]) => value !== null))
}

export const computeTopicWidth = makeObjectBasedPropertyComputer(
  topicsInSheet.selected,
  makeValueCollector(({ figure }) => figure.node.nodeView.width),
  makeCollectionChangeDescriber(selected => {
    // One topic with a fixed width makes the width read-only for the whole selection.
    if (!selected.every(({ figure }) => figure.viewAttributes.isNodeWidthCustomizable)) return null
    return (customWidth, context) => {
      if (!isSize(customWidth)) return context
      const justified = selected.filter(({ figure }) => figure.viewAttributes.requiresNodeWidthJustification)
      // The map keeps one topic for each depth level, the last one found, which is enough because
      // only its level and its sheet figure are used. Topics at depths 1, 1 and 2 lead to two
      // justifications, not three.
      const oneOfEachLevel = new Map(justified.map(topic => [topic.figure.modelAttributes.depthLevel, topic]))
      // The selected topics get their width first. Each justification then starts from the sheet
      // that the step before it returned, so no step loses an earlier one.
      let { sheet } = withAttributes(context, topicsInSheet, selected, () => ({ customWidth }))
      for (const [depthLevel, { sheetFigure }] of oneOfEachLevel) {
        sheet = justifyCustomWidthAtDepthLevel(sheet, sheetFigure, depthLevel, customWidth)
      }
      return { ...context, sheet }
    }
  }),
)

export const computeTopicHeight = makeObjectBasedPropertyComputer(
  selectedTopicFigures,
  makeValueCollector(figure => figure.node.nodeView.height),
  readOnly,
)

export const computeTopicX = coordinateProperty('x')
export const computeTopicY = coordinateProperty('y')

/**
 * A position is stored as a pair, so writing one axis must supply the other as well.
 */
function coordinateProperty(axis: 'x' | 'y') {
  return elementProperty(topicsInSheet, {
    value: ({ figure }) => figure.anchorPoint[axis],
    allowed: canPositionTopicFreely,
    write(coordinate, { figure: { topicId, anchorPoint, modelAttributes } }, { sheet }) {
      // The other coordinate may have been written a moment ago, and not be laid out yet.
      const stored = sheet.query({ id: topicId })?.asTopic()?.position
      // A stored position unlike the one the figure was made from means that the sheet has changed
      // since the layout.
      const isNewer = stored && (stored.x !== modelAttributes.position?.x || stored.y !== modelAttributes.position?.y)
      // Take a topic laid out at (10, 20). Setting x to 50 stores (50, 20); setting y to 80 before
      // the next layout finds 50 in the sheet against 10 in the figure, and stores (50, 80).
      // Taking x from the anchor point would undo the first change.
      const { x, y } = isNewer ? stored : anchorPoint
      return isLength(coordinate) ? { position: { x, y, [axis]: coordinate } } : null
    },
  })
}

function canPositionTopicFreely({ figure, sheetFigure }: TopicInSheet): boolean {
  const { topicType, parentTopicId } = figure.modelAttributes
  // Only direct children of the central topic count as main topics; attached topics further down
  // can't be positioned.
  const isMainTopic = topicType === TopicType.Attached && parentTopicId === sheetFigure.modelAttributes.centralTopicId
  return topicType === TopicType.Detached || (isMainTopic && sheetFigure.viewAttributes.allowsMainTopicFreePositioning)
}

/** A color makes a topic without fill filled, unless its structure says otherwise. */
export const computeTopicFillColor = elementProperty(topics, {
  value: figure => figure.viewAttributes.nodeFillColor,
  allowed: figure => figure.viewAttributes.allowChangingNodeFillColor,
  // A topic with the pattern 'none' and no preUserValue gets the color and 'solid'. One that
  // already has a pattern gets the color alone.
  write: (color, { styleCascade: { fillPattern } }) => ({
    fillColor: hexColorOf(color),
    ...(fillPattern.value === 'none' && !fillPattern.preUserValue && { fillPattern: 'solid' }),
  }),
})

/** A pattern gives a topic without a color the one that it would have otherwise. */
export const computeTopicFillPattern = elementProperty(topics, {
  value: figure => figure.viewAttributes.nodeFillPattern,
  choices: figure => figure.viewAttributes.availableNodeFillPatterns,
  write(fillPattern, { styleCascade }) {
    // If no level offers a visible color either, the pattern is stored alone.
    const fillColor = styleCascade.fillColor.value === 'none' && firstVisibleCascadeFillColor(styleCascade.fillColor)
    return { fillPattern, ...(fillColor && { fillColor }) }
  },
})

function firstVisibleCascadeFillColor(entry: TopicFigure['styleCascade']['fillColor']) {
  const { userClassValue, preDefaultClassValue, defaultClassValue, preDefaultValue, defaultValue } = entry
  // The order is the precedence: the first visible color wins. With 'none' in preDefaultClassValue
  // and '#FFCC00' in defaultClassValue, the result is '#FFCC00', unless userClassValue has a
  // visible color.
  const levels = [userClassValue, preDefaultClassValue, defaultClassValue, preDefaultValue, defaultValue]
  return levels.find(color => color && color !== 'none')
}

export const computeTopicBorderLinePattern = elementProperty(topics, {
  value: figure => figure.viewAttributes.nodeBorderLinePattern,
  choices: figure => figure.viewAttributes.availableNodeBorderLinePatterns,
  write: borderLinePattern => ({ borderLinePattern }),
})

/** A color makes an invisible border visible. */
export const computeTopicBorderLineColor = elementProperty(topics, {
  value: figure => figure.viewAttributes.nodeBorderLineColor,
  allowed: figure => figure.viewAttributes.allowChangingNodeBorderLineColor,
  write(color, { viewAttributes, styleCascade }) {
    // A preUserValue for the pattern is left in force, so the color is then stored without making
    // the border solid.
    const lacksPattern = viewAttributes.nodeBorderLinePattern === 'none' && !styleCascade.borderLinePattern.preUserValue
    // A border with pattern 'none' and width 0 gets color, 'solid' and a width of 3 points if both
    // may change. One that is solid and 2 points wide gets just the color.
    const lacksWidth = viewAttributes.nodeBorderLineWidth === 0 && viewAttributes.allowChangingNodeBorderLineWidth
    return {
      borderLineColor: hexColorOf(color),
      ...(lacksPattern && { borderLinePattern: 'solid' }),
      ...(lacksWidth && { borderLineWidth: pointSizeText(DEFAULT_NODE_BORDER_LINE_WIDTH) }),
    }
  },
})

export const computeTopicBorderLineWidth = elementProperty(topics, {
  value: figure => figure.viewAttributes.nodeBorderLineWidth,
  allowed: figure => figure.viewAttributes.allowChangingNodeBorderLineWidth,
  // A width that isLineWidth refuses gives null, so nothing is stored for the topic.
  write: width => (isLineWidth(width) ? { borderLineWidth: pointSizeText(width) } : null),
})

const inheritsTextColor = (figure: TopicFigure) => figure.styleCascade.textColor.value === 'inherited'

/** Can only be switched on: choosing a color switches it off. */
export const computeTopicTextColorInherited = elementProperty(topics, {
  value: inheritsTextColor,
  // All selected topics must allow the change, so a single one that inherits already makes this
  // read-only.
  allowed: figure => !inheritsTextColor(figure),
  // False is refused with null, and leaves the color as it is.
  write: inherits => (inherits ? { textColor: 'inherited' } : null),
})
