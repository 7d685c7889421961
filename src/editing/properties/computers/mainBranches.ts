/*
 * Describes the settings of the central topic and its main branches, and turns them into
 * properties. A description says how to read, allow, offer and change a value, and `sheetProperty`
 * joins it to a collector that finds what it applies to. The shared descriptions are used directly
 * for the map, and are wrapped by `ofSelectedCentralTopic` for a selected topic. Changes that
 * touch both the sheet and its topics commit the sheet first and write the topics onto the result,
 * so that neither step is lost.
 */
import type { SheetFigure } from '../../../layout/figures/sheetFigure'
import type { TopicFigure } from '../../../layout/figures/topicFigure'
import { hexColorOf } from '../../../layout/style/styleValues'
import { keepBalancedSides } from '../../../structures/map/mapRightSideCount'
import { repeatColorListToSix } from '../../../themes/branchColorSets'
import {
  ActivationState,
  MultiLineColorsNone,
  PositioningMode,
  TaperedLine,
} from '../../../toolkit/vocabulary/sheetSettings'
import { applyMultiBranchColors, multiBranchColorCandidates } from '../../styles/branchColors'
import {
  centralTopicFigureOfSheetFigure,
  selectedTopicFiguresWithSheetFigure,
  sheetFigureOfContext,
  type TopicInSheet,
} from '../kit/collectors'
import { elementProperty, topics, topicsInSheet, writeToAll } from '../kit/elementKinds'
import { type SheetPropertyDescription, sheetProperty } from '../kit/sheetProperty'

// The central topic and the branches around it. Three of these are offered twice: for the map, whatever is selected,
// and for the central topic while it is selected alone.

const { None } = MultiLineColorsNone

/**
 * Decides both whether coloring counts as on and whether the sets can be chosen, and it bars the
 * single line color further down.
 */
const hasBranchColors = (sheetFigure: SheetFigure) => sheetFigure.computedStyle.multiLineColors !== None

const branchColoring: SheetPropertyDescription<SheetFigure, boolean> = {
  value: hasBranchColors,
  // Switching on takes the first candidate. With no candidates `None` is passed, the same as when
  // switching off.
  change: (isOn, sheet, sheetFigure) =>
    applyMultiBranchColors(sheet, sheetFigure, isOn ? (multiBranchColorCandidates(sheetFigure)[0] ?? None) : None),
}

const branchColorSet: SheetPropertyDescription<SheetFigure, string> = {
  // Uppercase text is compared and shown here, whatever case the style holds.
  value: sheetFigure => repeatColorListToSix(sheetFigure.computedStyle.multiLineColors).toUpperCase(),
  allowed: hasBranchColors,
  choices: multiBranchColorCandidates,
  change: (colors, sheet, sheetFigure) => applyMultiBranchColors(sheet, sheetFigure, colors),
}

/** A pattern that can't be drawn tapered gives way to one that can. */
const taperedLine: SheetPropertyDescription<TopicInSheet, boolean> = {
  value: ({ sheetFigure }) => sheetFigure.viewAttributes.isMainBranchLineTapered,
  change(isOn, sheet, { figure }) {
    const lineTapered = isOn ? TaperedLine.Tapered : TaperedLine.None
    const changed = sheet.asMutable().attrs({ lineTapered }).commit()
    // Looks up the pattern in use now. When switching off, or when that pattern has no fallback,
    // this is false or null and only the sheet changes. Otherwise the central topic also gets the
    // fallback pattern, written onto `changed` so that `lineTapered` stays.
    const linePattern = isOn && taperedFallbackOfLinePattern(figure, figure.viewAttributes.connectionLinePattern)
    return linePattern ? writeToAll(topics, changed, [figure.topicId], { linePattern }) : changed
  },
}

export const computeMultiBranchColoringEnabled = sheetProperty(sheetFigureOfContext, branchColoring)
export const computeMultiBranchColorSet = sheetProperty(sheetFigureOfContext, branchColorSet)
export const computeTaperedLineEnabled = sheetProperty(centralTopicFigureOfSheetFigure, taperedLine)

/**
 * `branchColoring`, `branchColorSet` and `taperedLine` are read while the module loads, so they
 * must be declared above these lines. The helper functions are hoisted and can stand below.
 */
export const computeTopicMultiBranchColoringEnabled = ofSelectedCentralTopic(ofItsSheet(branchColoring), false)
export const computeTopicMultiBranchColorSet = ofSelectedCentralTopic(ofItsSheet(branchColorSet), None)
export const computeTopicTaperedLineEnabled = ofSelectedCentralTopic(
  { ...taperedLine, allowed: ({ figure }) => figure.viewAttributes.allowChangingConnectionLineWidth },
  false,
)

/** Switched off, the main topics lose their places. */
export const computeMainBranchFreePositioningEnabled = sheetProperty(centralTopicFigureOfSheetFigure, {
  value: ({ sheetFigure }) => sheetFigure.viewAttributes.allowsMainTopicFreePositioning,
  allowed: ({ figure }) => figure.viewAttributes.isFreePositioningSupported,
  change(isOn, sheet) {
    const topicPositioning = isOn ? PositioningMode.Free : null
    const changed = sheet.asMutable().attrs({ topicPositioning }).commit()
    // Switched on, the list is empty and no position is touched. Switched off, the root topic's
    // direct children have theirs cleared; deeper topics are not in the list.
    const placed = isOn ? [] : changed.rootTopic.children.map(({ id }) => id)
    return writeToAll(topics, changed, placed, { position: null })
  },
})

/**
 * Reads and writes as `topicsInSheet` does, but collects the central topic in place of the
 * selection.
 */
const centralTopic = { ...topicsInSheet, selected: centralTopicFigureOfSheetFigure }

export const computeGlobalLineColor = elementProperty(centralTopic, {
  value: ({ figure }) => figure.viewAttributes.connectionLineColor,
  // While the branches have colors of their own, the single line color can't be changed.
  allowed: ({ sheetFigure }) => !hasBranchColors(sheetFigure),
  write: color => ({ lineColor: hexColorOf(color) }),
})

export const computeJustifyTopicAlignmentEnabled = elementProperty(centralTopic, {
  value: ({ figure }) => figure.computedStyle.alignmentByLevel === ActivationState.Enabled,
  write: isOn => ({ alignmentByLevel: isOn ? ActivationState.Enabled : ActivationState.Disabled }),
})

export const computeAutoBalancedMapEnabled = elementProperty(centralTopic, {
  value: ({ figure }) => figure.viewAttributes.isBalancedMapEnabled,
  allowed: ({ figure }) => figure.viewAttributes.balancedMapSupport !== null,
  write(isOn, { figure }) {
    const support = figure.viewAttributes.balancedMapSupport
    // Without support this returns null, the same condition that `allowed` tests. With it, the
    // switch is stored as one of two structure classes, not as a flag.
    return support && { structureClass: isOn ? support.balancedStructureClass : support.unbalancedStructureClass }
  },
  // `keepBalancedSides` takes plain figures, so each pair of topic and sheet is reduced to its
  // topic.
  complete: (sheet, topics) =>
    keepBalancedSides(
      sheet,
      topics.map(({ figure }) => figure),
    ),
})

export function isCentralTopic({ figure, sheetFigure }: TopicInSheet): boolean {
  return figure.topicId === sheetFigure.modelAttributes.centralTopicId
}

/**
 * Null means that the pattern isn't among the available ones or that it names no fallback. The
 * line pattern property in topicBranch.ts uses the same answer to decide whether tapering has to
 * end.
 */
export function taperedFallbackOfLinePattern({ viewAttributes }: TopicFigure, pattern: string): string | null {
  return viewAttributes.availableConnectionLinePatterns.find(({ id }) => id === pattern)?.taperedFallback ?? null
}

/** Every other topic has the value `otherwise`, and makes the property read-only. */
function ofSelectedCentralTopic<Value>(description: SheetPropertyDescription<TopicInSheet, Value>, otherwise: Value) {
  return sheetProperty(selectedTopicFiguresWithSheetFigure, {
    ...description,
    // The description isn't asked about other topics, so its reader may count on the central one.
    value: topic => (isCentralTopic(topic) ? description.value(topic) : otherwise),
    // The central topic is still subject to the description's own test, if there is one. `choices`
    // comes through the spread unchanged.
    allowed: topic => isCentralTopic(topic) && (description.allowed?.(topic) ?? true),
  })
}

/**
 * Adapts a description that needs just the sheet's figure to the pairs of topic and sheet that the
 * topic properties collect.
 */
function ofItsSheet<Value>({
  value,
  change,
  allowed,
  choices,
}: SheetPropertyDescription<SheetFigure, Value>): SheetPropertyDescription<TopicInSheet, Value> {
  return {
    value: ({ sheetFigure }) => value(sheetFigure),
    change: (chosen, sheet, { sheetFigure }) => change(chosen, sheet, sheetFigure),
    // A missing test counts as allowed. `choices` is added below only if given, so that a property
    // without choices doesn't seem to have some.
    allowed: ({ sheetFigure }) => allowed?.(sheetFigure) ?? true,
    ...(choices && { choices: ({ sheetFigure }) => choices(sheetFigure) }),
  }
}
