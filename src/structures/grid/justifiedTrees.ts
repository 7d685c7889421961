/*
 * Assembles the layout extensions for trees that fill the cells of a grid. Two structure families
 * share the work: one for the topic in the cell, one for everything below it, which is forced from
 * parent to child. The grid itself takes part too, since only it can compare widths across its
 * cells. Widths travel downwards through the layout factors, from the grid to the tree and on to
 * its descendants, so the factors of a parent have to be ready before those of its children.
 */
import { type LayoutExtensions, mergeLayoutExtensions } from '../../layout/extensions/layoutExtensions'
import { TopicShapeClass } from '../../toolkit/vocabulary/shapeIds'
import {
  LogicChartStructureClass,
  StructureFamily,
  TreeChartStructureClass,
} from '../../toolkit/vocabulary/structureClasses'
import { computeDropTargetsForBranch } from '../dropping/dropTargets'
import { computeLogicChartLayoutFactors, logicChartDropIndicator } from '../logicChart/logicChart'
import { computeChildOffsetsAlongSecondary } from '../placement/standardBranch'
import { answeringFor, answeringWhere } from '../structureFamily'
import {
  computeTreeChartBranch,
  computeTreeChartLayoutFactors,
  makeTreeChartDropIndicator,
  treeChartMinorClasses,
} from '../treeChart/treeChart'
import { treeChartNodeConnectionPoints } from '../treeChart/treeChartTrunk'
import { isChildOfGrid, isGridStructureTopic } from './gridTopics'
import {
  branchWithJustifiedBounds,
  coordinateJustifiedLogicChart,
  coordinateJustifiedTree,
  coordinateWidthsInGrid,
  layoutWithoutWidthOfButton,
  validateJustifiedLogicChart,
  validateJustifiedTree,
  validateWidthsInGrid,
} from './justifiedWidths'

export interface JustifiedGridOptions {
  /** Leaves the trees in cells as they are anywhere else. */
  readonly disablesAlignedGridStructure?: boolean
}

/**
 * Tree is the family of the topic that stands in the cell, Logic that of its descendants on all
 * levels.
 */
const { JustifiedTreeChartOfGrid: Tree, JustifiedLogicChartOfGrid: Logic } = StructureFamily

/**
 * Trees that fill the cells of a grid like small tables: the cell's topic is as wide as its column, below it every level
 * has one width in the whole grid, and the last topics of each row reach to the right edge:
 *
 *     ┌───────────────────┐
 *     │       topic       │
 *     └───────────────────┘
 *     │ ┌───────┐ ┌───────┐
 *     ├─┤ child ├─┤ child │
 *     │ └───────┘ └───────┘
 *     │ ┌─────────────────┐
 *     └─┤      child      │
 *       └─────────────────┘
 */
export function makeJustifiedGridExtensions({
  disablesAlignedGridStructure = false,
}: JustifiedGridOptions = {}): LayoutExtensions {
  // Without these extensions nothing assigns the two families, and the topics fall back to the
  // structures they would have elsewhere.
  return disablesAlignedGridStructure ? {} : mergeLayoutExtensions([sharedExtensions, treeExtensions, logicExtensions])
}

/** The outlines that look good at any width, as panels offer them. Topics of any other become rounded rects here. */
const NODE_SHAPES: readonly string[] = [
  TopicShapeClass.Rect,
  TopicShapeClass.RoundedRect,
  TopicShapeClass.Underline,
  TopicShapeClass.DoubleUnderline,
  TopicShapeClass.HorizontalHexagon,
  TopicShapeClass.VerticalHexagon,
  TopicShapeClass.RoundedHexagon,
  TopicShapeClass.SingleBreakAngle,
  TopicShapeClass.Stack,
  TopicShapeClass.SingleBookQuote,
  TopicShapeClass.DoubleBookQuote,
  TopicShapeClass.SquareBracket,
  TopicShapeClass.RoundBracket,
  TopicShapeClass.SquareQuote,
  TopicShapeClass.DoubleQuote,
]

const forBoth = answeringFor(Tree, Logic)
/**
 * These handlers run on the grid, not on the trees, and their results are read by the children
 * from the factors of their parent.
 */
const forGrid = answeringWhere(isGridStructureTopic)

/**
 * The shape in use and the shapes on offer go through the same list, so panels never offer one
 * that would be replaced. Justified bounds are computed anew in both branch passes, because
 * offsets and node sizes may have changed in between.
 */
const sharedExtensions: LayoutExtensions = {
  topicExtensions: {
    viewAttributes: {
      nodeShapeClass: forBoth((_context, next) => {
        // The choice made elsewhere is asked for first and survives if it is in the list.
        const shapeClass = next()
        return NODE_SHAPES.includes(shapeClass) ? shapeClass : TopicShapeClass.RoundedRect
      }),
      availableNodeShapeClasses: forBoth((_context, next) => next().filter(each => NODE_SHAPES.includes(each))),
    },
    estimatedBranch: forBoth(branchWithJustifiedBounds),
    coordinatedBranch: forBoth(branchWithJustifiedBounds),
    coordinatedLayoutFactors: forGrid(coordinateWidthsInGrid),
    validatedLayoutFactors: forGrid(validateWidthsInGrid),
  },
}

const forTree = answeringFor(Tree)

const treeExtensions: LayoutExtensions = {
  topicExtensions: {
    // Both conditions count: the same structure class outside a grid gives an ordinary tree chart,
    // and a cell with another class keeps its own structure. The family of the parent is used
    // because that of the topic is only being decided here.
    structureFamily: ({ structureClass, extendedAttributes }, next) =>
      structureClass === TreeChartStructureClass.BranchAlignedLeft && isChildOfGrid(extendedAttributes) ? Tree : next(),
    layoutFactors: forTree(computeTreeChartLayoutFactors),
    coordinatedLayoutFactors: forTree(coordinateJustifiedTree),
    validatedLayoutFactors: forTree(validateJustifiedTree),
    node: forTree((context, next) => treeChartNodeConnectionPoints(context, next())),
    branch: forTree(computeTreeChartBranch),
    validatedLayout: forTree(layoutWithoutWidthOfButton),
    supplementaries: {
      effectiveStructureClass: forTree(() => TreeChartStructureClass.BranchAlignedLeft),
      availableMinorStructureClasses: forTree(({ topicFigure }) => treeChartMinorClasses(topicFigure)),
      dropTargets: forTree(context =>
        computeDropTargetsForBranch(context, {
          secondaryGrowthDirection: 'down',
          passiveGrowthDirectionForEachChildTopic:
            context.topicFigure.layoutFactors.passiveGrowthDirectionForEachChildTopic,
        }),
      ),
    },
    dropIndicatorView: forTree(makeTreeChartDropIndicator),
  },
}

const forLogic = answeringFor(Logic)

/**
 * The width of a topic without visible children results from its row, so users can't set it; for
 * the others next() decides. The lists of structure classes are empty because the parent has
 * already settled the structure.
 */
const logicExtensions: LayoutExtensions = {
  topicExtensions: {
    extendedAttributes: {
      // Logic hands itself on: the child of a Tree becomes Logic, its children find a Logic parent
      // and become Logic too, and so on to the leaves.
      parentForcedStructureFamily: ({ extendedAttributes: { parentStructureFamily } }, next) =>
        parentStructureFamily === Tree || parentStructureFamily === Logic ? Logic : next(),
      // Hides the class that users gave to such a topic, say an org chart, which would otherwise
      // compete with the forced family.
      userSpecifiedStructureClass: ({ extendedAttributes }, next) =>
        extendedAttributes.parentForcedStructureFamily === Logic ? LogicChartStructureClass.Right : next(),
    },
    viewAttributes: {
      isNodeWidthCustomizable: forLogic(
        ({ viewAttributes }, next) => viewAttributes.visibleChildrenTopics.length > 0 && next(),
      ),
    },
    layoutFactors: forLogic(computeLogicChartLayoutFactors),
    coordinatedLayoutFactors: forLogic(coordinateJustifiedLogicChart),
    validatedLayoutFactors: forLogic(validateJustifiedLogicChart),
    branch: forLogic(context => computeChildOffsetsAlongSecondary(context, { secondaryGrowthDirection: 'down' })),
    supplementaries: {
      effectiveStructureClass: forLogic(() => LogicChartStructureClass.Right),
      availableMajorStructureClasses: forLogic(() => []),
      availableMinorStructureClasses: forLogic(() => []),
      dropTargets: forLogic(context => computeDropTargetsForBranch(context, { secondaryGrowthDirection: 'down' })),
    },
    dropIndicatorView: forLogic(logicChartDropIndicator),
  },
}
