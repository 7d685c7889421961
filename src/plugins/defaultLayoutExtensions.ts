/*
 * Puts together the set of extensions that gives maps their structures, styles, lines, shapes and
 * patterns. The structures come as two lists that are spread into the big one; the other entries
 * are single records. `mergeLayoutExtensions` joins them all into the one record that is returned.
 * Each call runs the makers anew, while the records imported ready-made, for topic outlines,
 * arrows and topic nodes, are shared by all results. A new shape or pattern has to be entered here
 * to become part of the default set, and its place in the list matters as much as its presence.
 */
import { connectionArrowExtensions } from '../drawing/arrows/arrowShapes'
import {
  makeBoundaryBodyShapeForCross,
  makeBoundaryBodyShapeForFocus,
  makeBoundaryBodyShapeForPolygon,
  makeBoundaryBodyShapeForRect,
  makeBoundaryBodyShapeForRoundedPolygon,
  makeBoundaryBodyShapeForRoundedRect,
  makeBoundaryBodyShapeForScallops,
  makeBoundaryBodyShapeForTension,
  makeBoundaryBodyShapeForWaves,
} from '../drawing/boundaries/boundaryBodyShapes'
import {
  makeHandDrawnRoughnessForBraceMap,
  makeHandDrawnRoughnessForFishbone,
  makeHandDrawnRoughnessForLogicChart,
  makeHandDrawnRoughnessForMap,
  makeHandDrawnRoughnessForOrgChart,
  makeHandDrawnRoughnessForTreeChart,
} from '../drawing/handDrawn/branchLineRoughness'
import { makeHandDrawnConfigRules, makeHandDrawnSealPointRules } from '../drawing/handDrawn/handDrawnRules'
import { makeInfoItemTypeExtensions } from '../drawing/infoItems'
import {
  makeTopicConnectionShapeForBight,
  makeTopicConnectionShapeForCurve,
  makeTopicConnectionShapeForElbow,
  makeTopicConnectionShapeForFold,
  makeTopicConnectionShapeForRoundedElbow,
  makeTopicConnectionShapeForRoundedFold,
  makeTopicConnectionShapeForStraight,
} from '../drawing/lines/connectionShapes'
import { topicNodeExtensions } from '../drawing/node/topicNodeExtensions'
import {
  makeFillPatternForCrossing,
  makeFillPatternForCrossingThin,
  makeFillPatternForHachure,
  makeFillPatternForHachureLeftHand,
  makeFillPatternForHachureThin,
  makeFillPatternForNone,
  makeFillPatternForSolid,
  makeFillPatternForSolidHandDrawn,
} from '../drawing/patterns/fillPatterns'
import {
  makeLinePatternForDash,
  makeLinePatternForDashDot,
  makeLinePatternForDashDotDot,
  makeLinePatternForDot,
  makeLinePatternForHandDrawnDash,
  makeLinePatternForHandDrawnSolid,
  makeLinePatternForNone,
  makeLinePatternForSolid,
} from '../drawing/patterns/linePatterns'
import {
  makeRelationshipConnectionShapeForCurved,
  makeRelationshipConnectionShapeForFlexibleCurved,
} from '../drawing/relationships/curvedShapes'
import {
  makeRelationshipConnectionShapeForAngled,
  makeRelationshipConnectionShapeForFlexibleAngled,
  makeRelationshipConnectionShapeForStraight,
} from '../drawing/relationships/straightShapes'
import {
  makeRelationshipConnectionShapeForFlexibleZigzag,
  makeRelationshipConnectionShapeForZigzag,
} from '../drawing/relationships/zigzagShapes'
import { topicNodeShapeExtensions } from '../drawing/shapes/topicNodeShapes'
import {
  makeSummaryBodyShapeForAngle,
  makeSummaryBodyShapeForCurly,
  makeSummaryBodyShapeForRound,
  makeSummaryBodyShapeForSquare,
  makeSummaryBodyShapeForStraight,
} from '../drawing/summaries/summaryBodyShapes'
import { type LayoutExtensions, mergeLayoutExtensions } from '../layout/extensions/layoutExtensions'
import { makeAutomaticColorExtensions } from '../layout/style/colors/automaticColors'
import { makeBranchColorExtensions, makeFloatingAutoColorExtensions } from '../layout/style/colors/branchColors'
import { makeReadableTitleColorExtensions } from '../layout/style/colors/readableTitleColors'
import { makeSheetAppearanceExtensions } from '../layout/style/colors/sheetAppearance'
import { makeGlobalStyleSwitchExtensions } from '../layout/style/globalStyleSwitches'
import { makeInheritedDefaultsExtensions, makeInheritedLineStyleExtensions } from '../layout/style/inheritedStyles'
import { makeTaskAndFillPatternExtensions } from '../layout/style/taskBorders'
import { makeThemeStyleExtensions } from '../layout/style/themeStyles'
import { makeBranchStructures, makeTableStructures } from '../structures/allStructures'
import { makeDefaultBranchExtensions } from '../structures/defaultBranch'
import { fallbackTheme } from '../themes/fallbackTheme'

/**
 * Everything that the layout runs with. The order counts: a record wraps all that come after it and may keep them from
 * being asked, and panels offer structures, shapes and patterns as they are listed here.
 */
export function makeDefaultLayoutExtensions(): LayoutExtensions {
  // A record can overrule only what stands behind it. The colour rules come before the inherited
  // styles and the theme, so they can take the theme's answer and replace it; behind the theme,
  // they might not be asked. The floating colours stand much further down than the other colour
  // rules, and moving them up to these would let them wrap the theme as well. The last two records
  // are the fallback for branches and topics: further up, they could answer before a record made
  // for the case.
  return mergeLayoutExtensions([
    ...makeTableStructures(),
    ...makeBranchStructures(),

    // Styles: what is asked first sees, and may change, what all others answer.
    makeSheetAppearanceExtensions(),
    makeAutomaticColorExtensions(),
    makeReadableTitleColorExtensions(),
    makeBranchColorExtensions(),
    makeInheritedLineStyleExtensions(),
    makeInheritedDefaultsExtensions(),
    makeThemeStyleExtensions(fallbackTheme()),
    makeGlobalStyleSwitchExtensions(),
    makeTaskAndFillPatternExtensions(),

    // Outlines of topics.
    topicNodeShapeExtensions,

    // Branch lines.
    makeTopicConnectionShapeForCurve(),
    makeTopicConnectionShapeForStraight(),
    makeTopicConnectionShapeForElbow(),
    makeTopicConnectionShapeForRoundedElbow(),
    makeTopicConnectionShapeForFold(),
    makeTopicConnectionShapeForRoundedFold(),
    makeTopicConnectionShapeForBight(),

    // Arrows of branch lines and relationships.
    connectionArrowExtensions,

    // How hand-drawn lines are drawn.
    makeHandDrawnSealPointRules(),
    makeHandDrawnRoughnessForMap(),
    makeHandDrawnRoughnessForLogicChart(),
    makeHandDrawnRoughnessForBraceMap(),
    makeHandDrawnRoughnessForOrgChart(),
    makeHandDrawnRoughnessForTreeChart(),
    makeHandDrawnRoughnessForFishbone(),
    makeHandDrawnConfigRules(),

    // Fill patterns.
    makeFillPatternForNone(),
    makeFillPatternForSolid(),
    makeFillPatternForSolidHandDrawn(),
    makeFillPatternForHachure(),
    makeFillPatternForHachureLeftHand(),
    makeFillPatternForHachureThin(),
    makeFillPatternForCrossing(),
    makeFillPatternForCrossingThin(),

    // Line patterns.
    makeLinePatternForNone(),
    makeLinePatternForSolid(),
    makeLinePatternForDash(),
    makeLinePatternForDot(),
    makeLinePatternForDashDot(),
    makeLinePatternForDashDotDot(),
    makeLinePatternForHandDrawnSolid(),
    makeLinePatternForHandDrawnDash(),

    // Boundaries.
    makeBoundaryBodyShapeForRect(),
    makeBoundaryBodyShapeForRoundedRect(),
    makeBoundaryBodyShapeForPolygon(),
    makeBoundaryBodyShapeForScallops(),
    makeBoundaryBodyShapeForWaves(),
    makeBoundaryBodyShapeForTension(),
    makeBoundaryBodyShapeForRoundedPolygon(),
    makeBoundaryBodyShapeForFocus(),
    makeBoundaryBodyShapeForCross(),

    // Relationships.
    makeRelationshipConnectionShapeForCurved(),
    makeRelationshipConnectionShapeForStraight(),
    makeRelationshipConnectionShapeForAngled(),
    makeRelationshipConnectionShapeForZigzag(),
    makeRelationshipConnectionShapeForFlexibleCurved(),
    makeRelationshipConnectionShapeForFlexibleAngled(),
    makeRelationshipConnectionShapeForFlexibleZigzag(),

    makeFloatingAutoColorExtensions(),

    // Summaries.
    makeSummaryBodyShapeForAngle(),
    makeSummaryBodyShapeForSquare(),
    makeSummaryBodyShapeForRound(),
    makeSummaryBodyShapeForCurly(),
    makeSummaryBodyShapeForStraight(),

    makeInfoItemTypeExtensions(),

    // What topics get where nothing above has an answer.
    makeDefaultBranchExtensions(),
    topicNodeExtensions,
  ])
}
