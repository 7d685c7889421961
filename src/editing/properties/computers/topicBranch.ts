/*
 * Defines the properties of a topic's branch: structure, matrix and grid settings, connection
 * lines and numbering. Most are topic attributes handled by `elementProperty`. Matrix and grid
 * settings live in the extended style and share a change describer of their own. The line pattern
 * is assembled by hand, because a change to the central topic may also have to alter the sheet.
 * For that it uses the central topic test and the fallback lookup from mainBranches.ts.
 */
import type { JsonValue } from '../../../document/repository/elements'
import type { TopicFigure } from '../../../layout/figures/topicFigure'
import { hexColorOf } from '../../../layout/style/styleValues'
import { isGridStructureTopic } from '../../../structures/grid/gridTopics'
import { keepBalancedSides } from '../../../structures/map/mapRightSideCount'
import type { ExtendedStyleKey } from '../../../toolkit/vocabulary/extendedStyleKeys'
import { TaperedLine } from '../../../toolkit/vocabulary/sheetSettings'
import { mergeTopicsExtendedStyle } from '../../styles/topicExtendedStyle'
import { mapPropertyComputer } from '../kit/adaptors'
import { collectorWhere, selectedTopicFigures } from '../kit/collectors'
import { elementProperty, topics, topicsInSheet, withAttributes } from '../kit/elementKinds'
import {
  makeCollectionChangeDescriber,
  makeObjectBasedPropertyComputer,
  makePossibleValueCollector,
  makeValueCollector,
} from '../kit/propertyComputer'
import { lineWidthAttribute } from '../kit/storedValues'
import { isCentralTopic, taperedFallbackOfLinePattern } from './mainBranches'

// What grows from a topic: how its children are placed and numbered, and the lines that lead to them.

export const computeMajorStructureClass = structureProperty('availableMajorStructureClasses')
/**
 * Major and minor differ in the choices offered; both show the same effective structure and write
 * the same attribute.
 */
export const computeMinorStructureClass = structureProperty('availableMinorStructureClasses')

/** The branch is unfolded, so that the choice shows. */
function structureProperty(offered: 'availableMajorStructureClasses' | 'availableMinorStructureClasses') {
  return elementProperty(topics, {
    value: figure => figure.supplementaries.effectiveStructureClass,
    choices: figure => figure.supplementaries[offered],
    // Null for `branchState` goes into the same write as the structure, so a folded branch opens
    // in one change.
    write: structureClass => ({ structureClass, branchState: null }),
    complete: keepBalancedSides,
  })
}

/**
 * One shared array, so that topics without choices all give the same one.
 */
const NO_CHOICES: readonly string[] = []

function mergingChoicesOf({ availableExtendedStyle }: TopicFigure): readonly string[] {
  // The entry isn't sure to be a list, so anything else counts as no choices.
  const choices = availableExtendedStyle['matrix-cell-merging']
  return Array.isArray(choices) ? choices : NO_CHOICES
}

/**
 * Merging can be changed only if each selected topic has at least two choices; with a single one
 * there is nothing to pick. A topic without a value reads as 'unknown'.
 */
export const computeCellMergingForMatrix = makeObjectBasedPropertyComputer(
  selectedTopicFigures,
  makeValueCollector(figure => String(figure.extendedStyle['matrix-cell-merging'] ?? 'unknown')),
  makeTopicExtendedStyleChangeDescriber('matrix-cell-merging', figure => mergingChoicesOf(figure).length > 1),
  makePossibleValueCollector(mergingChoicesOf),
)

/**
 * The style holds text while the property deals in numbers: '3' is read as 3, and choosing 4
 * writes '4'. The collector passes on grid topics alone, so others in the selection don't take
 * part.
 */
export const computeNumberOfColumnsForGrid = mapPropertyComputer(
  makeObjectBasedPropertyComputer(
    collectorWhere(selectedTopicFigures, isGridStructureTopic),
    makeValueCollector(figure => String(figure.extendedStyle['grid-number-of-columns'])),
    makeTopicExtendedStyleChangeDescriber(
      'grid-number-of-columns',
      figure => figure.extendedAttributes.structureFamily === 'grid',
    ),
  ),
  text => Number(text),
  count => String(count),
)

function makeTopicExtendedStyleChangeDescriber<Value extends JsonValue>(
  key: ExtendedStyleKey,
  allowed: (figure: TopicFigure) => boolean,
) {
  return makeCollectionChangeDescriber<TopicFigure, Value>(figures => {
    // One topic that fails the test bars the change for all of them, so a selection is never
    // changed in part.
    if (!figures.every(allowed)) return null
    // The style of the given topics is merged with a single key, and the rest of the context is
    // carried over.
    return (value, context) => ({
      ...context,
      sheet: mergeTopicsExtendedStyle(figures.map(topics.idOf), { [key]: value }, context.sheet),
    })
  })
}

export const computeTopicLineClass = elementProperty(topics, {
  value: figure => figure.viewAttributes.connectionShapeClass,
  choices: figure => figure.viewAttributes.availableConnectionShapeClasses,
  write: lineClass => ({ lineClass }),
})

export const computeTopicLineColor = elementProperty(topics, {
  value: figure => figure.viewAttributes.connectionLineColor,
  allowed: figure => figure.viewAttributes.allowChangingConnectionLineColor,
  write: color => ({ lineColor: hexColorOf(color) }),
})

/**
 * The permission is separate from the one for color, so a line can be open to one change and
 * closed to the other.
 */
export const computeTopicLineWidth = elementProperty(topics, {
  value: figure => figure.viewAttributes.connectionLineWidth,
  allowed: figure => figure.viewAttributes.allowChangingConnectionLineWidth,
  write: lineWidthAttribute,
})

/**
 * This is the arrow at the target's end of the connection, and the figure decides which shapes are
 * offered.
 */
export const computeTopicLineArrowEndClass = elementProperty(topics, {
  value: figure => figure.viewAttributes.connectionTargetArrowShapeClass,
  choices: figure => figure.viewAttributes.availableConnectionTargetArrowShapeClasses,
  write: arrowEndClass => ({ arrowEndClass }),
})

/** A pattern that can't be drawn tapered ends the tapering when the central topic takes it. */
export const computeTopicLinePattern = makeObjectBasedPropertyComputer(
  topicsInSheet.selected,
  makeValueCollector(({ figure }) => figure.viewAttributes.connectionLinePattern),
  makeCollectionChangeDescriber(selected => {
    // A single selected topic without any pattern makes the property unchangeable for the whole
    // selection.
    if (selected.some(({ figure }) => figure.viewAttributes.availableConnectionLinePatterns.length === 0)) return null
    return (linePattern, context) => {
      // The pattern goes to all selected topics first. The tapering is then changed on the sheet
      // that results, since starting from `context.sheet` would drop the patterns.
      const changed = withAttributes(context, topicsInSheet, selected, () => ({ linePattern }))
      const central = selected.find(isCentralTopic)
      // Tapering is left alone when the central topic isn't selected, or when the new pattern has
      // no fallback and so can stay tapered.
      if (!central || !taperedFallbackOfLinePattern(central.figure, linePattern)) return changed
      return { ...changed, sheet: changed.sheet.asMutable().attrs({ lineTapered: TaperedLine.None }).commit() }
    }
  }),
  (selected, context, options) => offeredPatterns(selected, context, options).map(({ id }) => id),
)

/**
 * Patterns are objects, so their id is supplied as well. The property above reaches this constant
 * from inside a function, which is why it can be declared after it.
 */
const offeredPatterns = makePossibleValueCollector(
  ({ figure }: { readonly figure: TopicFigure }) => figure.viewAttributes.availableConnectionLinePatterns,
  ({ id }) => id,
)

const supportsNumbering = (figure: TopicFigure) => figure.viewAttributes.supportsNumbering

/** "none" stands for a topic that isn't numbered, and is the first choice. */
export function computeTopicNumberingPattern(patterns: readonly string[]) {
  // Built once per call and shared by all topics, so 'none' must not be among the given patterns
  // or it would be listed twice.
  const choices = ['none', ...patterns]
  return elementProperty(topics, {
    value: figure => figure.modelAttributes.numberingPattern ?? 'none',
    choices: () => choices,
    allowed: supportsNumbering,
    // 'none' also clears tiering and the fixed index, so numbering that is switched on later
    // doesn't pick up old settings. Going from one pattern to another leaves both as they are.
    write: numberingPattern =>
      numberingPattern === 'none'
        ? { numberingPattern: null, numberingTiered: null, numberingFixedIndex: null }
        : { numberingPattern },
  })
}

/**
 * A topic without a stored choice reads as not tiered, while switching off stores an explicit
 * false.
 */
export const computeTopicTieredNumberingEnabled = elementProperty(topics, {
  value: figure => figure.modelAttributes.numberingTiered ?? false,
  allowed: supportsNumbering,
  write: numberingTiered => ({ numberingTiered }),
})

export const computeTopicNumberingStartsHere = elementProperty(topics, {
  // Only a fixed index of 0 counts as starting here. A topic with index 3 reads as false, and
  // switching off writes null, which removes whatever index was stored.
  value: figure => figure.modelAttributes.numberingFixedIndex === 0,
  allowed: supportsNumbering,
  write: startsHere => ({ numberingFixedIndex: startsHere ? 0 : null }),
})
