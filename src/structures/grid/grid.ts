/*
 * Puts together the layout extensions for grids. One set answers for a topic that is a grid
 * itself: its style, its table of cells, drop targets and keyboard navigation. The other answers
 * for topics in the cells of a grid: the room around them and the views behind them. A grid nested
 * in another one's cell is subject to both. The work on sizes, places and views is done by the
 * imported functions; the code here decides which topics they apply to.
 */
import { NONE } from '../../basics/lists'
import { TopicType } from '../../document/vocabulary/topicType'
import { type LayoutExtensions, mergeLayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { NavigationRules } from '../../layout/figures/branch'
import type { BoundaryContext } from '../../layout/figures/elementContexts'
import type { TopicContext } from '../../layout/figures/topicContext'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { InternalBranchConnectionClass } from '../../toolkit/vocabulary/shapeIds'
import { GridStructureClass, StructureFamily } from '../../toolkit/vocabulary/structureClasses'
import { answeringWhere, withOnlyFittingClass } from '../structureFamily'
import { makeBrainstormingGridExtensions } from './brainstormingBoard'
import { gridCellBackgroundViews } from './gridCellViews'
import { computeGridDropTargets, makeGridDropIndicator } from './gridDropping'
import {
  computeGridBranch,
  computeGridLayoutFactors,
  coordinateGridLayoutFactors,
  layoutWithCellPaddings,
} from './gridPlacement'
import { completeGridStyle, gridStyleChoices } from './gridStyle'
import { isBrainstormingColumnOrNote, isChildOfGrid, isGridStructureTopic, isInGridStructure } from './gridTopics'
import { type JustifiedGridOptions, makeJustifiedGridExtensions } from './justifiedTrees'

/** Grids, and the two things that are made of them: brainstorming boards, and trees that fill their cells. */
export function makeGridStructureExtensions(options: JustifiedGridOptions = {}): LayoutExtensions {
  return mergeLayoutExtensions([
    makeBrainstormingGridExtensions(),
    makeJustifiedGridExtensions(options),
    makeGridBaseExtensions(),
  ])
}

/**
 * The condition is bound once, so that every answer wrapped in forGrid applies to the same topics;
 * forCell does the same for topics in cells.
 */
const forGrid = answeringWhere(isGridStructureTopic)
const forCell = answeringWhere(isInGridStructure)

/** The children of a topic in the cells of a table, each with a structure of its own. */
export function makeGridBaseExtensions(): LayoutExtensions {
  return mergeLayoutExtensions([gridExtensions, cellExtensions])
}

const { TopTitle } = GridStructureClass
/** Boards are never offered: they come with a theme. */
const OFFERED_CLASSES: readonly string[] = [TopTitle]

/**
 * The children of a grid stand in cells instead of hanging on lines, so its connections, fold
 * buttons, summaries and boundaries are turned off. The lists of visible ones are emptied as well
 * as the permissions, so that elements already stored in a document don't show up.
 */
const gridExtensions: LayoutExtensions = {
  registeredTopicStructureClasses: OFFERED_CLASSES,
  topicExtensions: {
    // Only the plain grid class is answered here; the class of a brainstorming board goes on to
    // next().
    structureFamily: ({ structureClass }, next) => (structureClass === TopTitle ? StructureFamily.Grid : next()),
    extendedStyle: completeGridStyle,
    availableExtendedStyle: gridStyleChoices,
    styleCascade: { lineClass: { preUserValue: forGrid(() => InternalBranchConnectionClass.GridNoConnections) } },
    viewAttributes: {
      canHaveSummaries: forGrid(() => false),
      visibleSummaryTopics: forGrid(() => NONE),
      canHaveBoundaries: forGrid(() => false),
      visibleNormalBoundaries: forGrid(() => NONE),
      isFoldButtonVisible: forGrid(() => false),
      isUnfoldButtonVisible: forGrid(() => false),
      isConnectionLineVisibleForUnfoldButton: forGrid(() => false),
      connectableChildrenTopics: forGrid(() => NONE),
      allowChangingConnectionLineColor: forGrid(() => false),
      allowChangingConnectionLineWidth: forGrid(() => false),
      availableConnectionTargetArrowShapeClasses: forGrid(() => NONE),
      availableConnectionLinePatterns: forGrid(() => NONE),
    },
    layoutFactors: forGrid(computeGridLayoutFactors),
    coordinatedLayoutFactors: forGrid(coordinateGridLayoutFactors),
    branch: forGrid(computeGridBranch),
    supplementaries: {
      effectiveStructureClass: forGrid(
        ({ topicFigure }) => topicFigure.layoutFactors.effectiveStructureClass ?? TopTitle,
      ),
      // This is not limited to grids, because a topic that is not a grid yet must be able to get
      // the class offered.
      availableMajorStructureClasses: ({ topicFigure }, next) =>
        withOnlyFittingClass(next(), OFFERED_CLASSES, canBecomeGrid(topicFigure) ? TopTitle : null),
      availableMinorStructureClasses: forGrid(() => OFFERED_CLASSES),
      dropTargets: forGrid(computeGridDropTargets),
      navigationRules: forGrid(() => ({ down: ['firstChild'] })),
      navigationRulesForChildTopicById: forGrid(navigationRulesInRows),
    },
    dropIndicatorView: forGrid(makeGridDropIndicator),
  },
  boundaryExtensions: {
    viewAttributes: {
      // For a boundary whose parent topic is a grid, neither this answer nor the next one asks
      // next(): the title is hidden and can't be edited.
      prefersHiddenTitle: (context, next) => isAroundGrid(context) || next(),
      titleTextEditable: (context, next) => !isAroundGrid(context) && next(),
    },
  },
}

function isAroundGrid({ parentTopicFigure }: BoundaryContext): boolean {
  return isGridStructureTopic(parentTopicFigure())
}

/**
 * A topic keeps the choice if it is a grid already. Otherwise it must be a root, a detached topic
 * or a direct child of a grid; a topic deep in an ordinary branch is not offered the class.
 */
function canBecomeGrid(topicFigure: TopicFigure): boolean {
  const { topicType } = topicFigure.modelAttributes
  return (
    isGridStructureTopic(topicFigure) ||
    topicType === TopicType.Root ||
    topicType === TopicType.Detached ||
    topicFigure.extendedAttributes.parentStructureFamily === StructureFamily.Grid
  )
}

/**
 * Left and right follow the order of the siblings. There is no rule for up here, since above a
 * later row lies another row and not the title.
 */
const IN_ROW: NavigationRules = { left: ['prevSibling'], right: ['nextSibling'] }
const IN_FIRST_ROW: NavigationRules = { ...IN_ROW, up: ['parent'] }

function navigationRulesInRows({ topicFigure }: TopicContext): ReadonlyMap<string, NavigationRules> {
  const { branch, viewAttributes } = topicFigure
  // The branch holds the columns actually filled, not the number in the style: two children in a
  // grid set to five columns give 2. The branch must therefore be computed before these rules.
  const { numberOfColumns = 0 } = branch
  // With three columns and five children, the topics at 0, 1 and 2 lead up to the title, those at
  // 3 and 4 do not.
  return new Map(
    viewAttributes.visibleChildrenTopics.map((id, index) => [id, index < numberOfColumns ? IN_FIRST_ROW : IN_ROW]),
  )
}

/**
 * While sizes are coordinated, the grid itself adds the room around the branches in its cells. In
 * the validated layout, the branches are grown by the same paddings instead. Both belong together:
 * a change to one side alone would count the room twice or not at all.
 */
const cellExtensions: LayoutExtensions = {
  topicExtensions: {
    extendedAttributes: {
      // Each cell holds a structure of its own, so a direct child of a grid may spread to both
      // sides like a central topic.
      allowsRadialStructures: ({ extendedAttributes }, next) => isChildOfGrid(extendedAttributes) || next(),
    },
    viewAttributes: {
      canHaveCallouts: forCell(() => false),
      visibleCalloutId: forCell(() => null),
      // Boundaries in a cell are drawn, and hit, above its topic.
      areBoundariesOverNode: forCell(() => true),
    },
    // Columns and notes of a brainstorming board have room of their own around them.
    validatedLayout: answeringWhere(
      topicFigure => isInGridStructure(topicFigure) && !isBrainstormingColumnOrNote(topicFigure),
    )(layoutWithCellPaddings),
    supplementaries: { backgroundViews: forCell(gridCellBackgroundViews) },
  },
}
