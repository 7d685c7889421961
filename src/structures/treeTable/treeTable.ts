/*
 * Lays out and draws a topic with its descendants as one table, through extensions grouped by
 * concern. The structure family decides first whether a topic is the root of a table or a part of
 * the one around it, and guards built on that pick the topics for which each answer counts. Line
 * styles pass from parent to child, and the layout runs through an estimating, a coordinating and
 * a validating pass. A branch with another structure is laid out by that structure through next(),
 * and the result is then fitted into its cell. Borders come from background views and not from the
 * nodes.
 */
import { requireValue } from '../../basics/existence'
import { NONE } from '../../basics/lists'
import { chainExtensionFunctions } from '../../layout/extensions/extensionChain'
import { type LayoutExtensions, mergeLayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { TopicContext } from '../../layout/figures/topicContext'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { BranchState } from '../../toolkit/vocabulary/folding'
import { InternalBranchConnectionClass, InternalTopicShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { StructureFamily, TreeTableStructureClass } from '../../toolkit/vocabulary/structureClasses'
import { primaryDirectionOf } from '../dropping/dropTargets'
import { navigationRulesForBranch } from '../navigation'
import { answeringFor, answeringWhere, classInForce, withOnlyFittingClass } from '../structureFamily'
import { cellNodeShape, tableSnapPoints } from '../tables/cellNode'
import { borderLineColorInCell, connectionLineColorInCell } from './lineColorsInCells'
import { computeTreeTableDropTargets } from './treeTableDropping'
import {
  cellPaddingsOf,
  computeSubtreeTableLayoutFactors,
  computeTreeTableLayoutFactors,
  coordinateSubtreeTableBranch,
  coordinateTreeTableBranch,
  coordinateTreeTableLayoutFactors,
  estimateSubtreeTableBranch,
  estimateTreeTableBranch,
  treeTableCellNode,
  treeTableCellTopicLayout,
  validateSubtreeTableBranch,
  validateTreeTableBranch,
  validateTreeTableLayout,
  validateTreeTableLayoutFactors,
} from './treeTableLayout'
import {
  isChildOfTreeTable,
  isForeignCellTopic,
  isInTreeTable,
  isSubtreeTable,
  isTreeTableTopic,
} from './treeTableTopics'
import {
  treeTableBackgroundViews,
  treeTableCellBorderViews,
  treeTableCellFillViews,
  treeTableRootBackgroundViews,
} from './treeTableViews'

const CLASSES: readonly string[] = Object.values(TreeTableStructureClass)
const CELL = InternalTopicShapeClass.TreeTableCell

/**
 * A topic and everything below it in one table, in which every topic has a cell that is as high as those of its
 * children together. A branch with a structure of its own has one cell as a whole.
 */
export function makeTreeTableStructureExtensions(): LayoutExtensions {
  // The groups are constants further down, so this can be called only after the module has loaded.
  // They hold no state of a single table: that travels in the contexts and figures handed to each
  // answer.
  return mergeLayoutExtensions([
    { registeredTopicStructureClasses: CLASSES },
    familyExtensions,
    styleExtensions,
    viewAttributeExtensions,
    layoutExtensions,
    nodeExtensions,
    supplementaryExtensions,
  ])
}

/**
 * Where a guard doesn't let a topic through, the question goes on to the next answer. All guards
 * must stay above the extension constants, which call them while the module loads.
 */
const atRoot = answeringFor(StructureFamily.TreeTable)
const belowRoot = answeringFor(StructureFamily.SubtreeTable)
const forTableTopic = answeringWhere(isTreeTableTopic)
const forForeignCell = answeringWhere(isForeignCellTopic)
const isCell = (figure: TopicFigure) => isTreeTableTopic(figure) || isInTreeTable(figure)
const forEveryCell = answeringWhere(isCell)
/** All cells but the title of the root. */
const forCellBelowRoot = answeringWhere(figure => isSubtreeTable(figure) || isInTreeTable(figure))
/** A matrix inside of a cell has cells of its own: it keeps their shape, and takes the lines from the table around it. */
const isMatrixInCell = ({ extendedAttributes }: TopicFigure) =>
  extendedAttributes.structureFamily === StructureFamily.Matrix
const forPlainCell = answeringWhere(figure => isCell(figure) && !isMatrixInCell(figure))
/**
 * Because a matrix is left out here, it doesn't get the width '0' and the pattern 'none' that
 * replace the node border of other foreign cells, and the lines passed down from its parent stay
 * in force.
 */
const forPlainForeignCell = answeringWhere(figure => isForeignCellTopic(figure) && !isMatrixInCell(figure))
/**
 * Goes by the shape that was settled on and not by the place in the table, so a matrix with its
 * own shape is not drawn as a cell.
 */
const forCellShape = answeringWhere(figure => figure.viewAttributes.nodeShapeClass === CELL)

const familyExtensions: LayoutExtensions = {
  topicExtensions: {
    // The class alone doesn't tell the family: LeftTitle on a topic below a table topic joins the
    // table around it, while the same class elsewhere starts a new table. Whether atRoot or
    // belowRoot answers later depends on this.
    structureFamily: ({ structureClass, extendedAttributes }, next) => {
      if (!CLASSES.includes(structureClass)) return next()
      return isChildOfTreeTable(extendedAttributes) ? StructureFamily.SubtreeTable : StructureFamily.TreeTable
    },
    extendedAttributes: {
      // Unlike structureFamily, this doesn't look at the topic's own class: it holds for whatever
      // stands directly below a table topic.
      parentPreferredStructureFamily: ({ extendedAttributes }, next) =>
        isChildOfTreeTable(extendedAttributes) ? StructureFamily.SubtreeTable : next(),
    },
  },
}

/** All lines of the table are drawn in the style of its root. */
const styleExtensions: LayoutExtensions = {
  topicExtensions: {
    styleCascade: {
      shapeClass: { preUserValue: forPlainCell(() => CELL) },
      lineClass: { preUserValue: forTableTopic(() => InternalBranchConnectionClass.TreeTableNoConnections) },
      textAlign: {
        preDefaultValue: belowRoot(({ topicFigure: { modelAttributes } }, next) => {
          // A folded topic counts as a leaf, as its children are not shown beside it. The root is
          // not concerned, since belowRoot lets it pass.
          const isLeaf = modelAttributes.childrenTopics.length === 0
          return isLeaf || modelAttributes.branchState === BranchState.Folded ? 'right' : next()
        }),
      },
      borderLinePattern: { preUserValue: forCellBelowRoot(parentStyle('borderLinePattern')) },
      borderLineWidth: { preUserValue: forCellBelowRoot(parentStyle('borderLineWidth')) },
      borderLineColor: { preUserValue: forCellBelowRoot(parentStyle('borderLineColor')) },
    },
    computedStyle: {
      // What such a topic fills is its whole cell.
      backdropColor: ({ parentTopicFigure }, next) => {
        // This asks about the parent, so it concerns the topics directly below the top of a
        // foreign branch: behind them lies the fill of the cell. connectionLineColorInCell
        // compares their lines with this color.
        const parent = parentTopicFigure()
        return parent && isForeignCellTopic(parent) ? parent.computedStyle.blendedFillColor : next()
      },
      borderLineColor: chainExtensionFunctions([
        belowRoot(parentStyle('borderLineColor')),
        forForeignCell(borderLineColorInCell),
      ]),
      borderLineWidth: chainExtensionFunctions([
        forPlainForeignCell(() => '0'),
        belowRoot(parentStyle('borderLineWidth')),
      ]),
      borderLinePattern: chainExtensionFunctions([
        forPlainForeignCell(() => 'none'),
        belowRoot(parentStyle('borderLinePattern')),
      ]),
    },
  },
}

/**
 * Since each cell copies from its parent, the values of the root arrive at every depth. It may be
 * used only for topics that have a parent. styleExtensions calls it further up while the module
 * loads, which works because function declarations are hoisted; a const arrow function would fail
 * there.
 */
function parentStyle(key: 'borderLinePattern' | 'borderLineWidth' | 'borderLineColor') {
  return ({ parentTopicFigure }: TopicContext): string => requireValue(parentTopicFigure()).computedStyle[key]
}

/**
 * A table topic has no connections, fold buttons, summaries or callouts, so these are switched off
 * together with the settings for them. connectionLineColor is the one answer without a guard: the
 * function itself returns the color from next() unless the topic lies on a fill that differs from
 * the sheet's and hides the line.
 */
const viewAttributeExtensions: LayoutExtensions = {
  topicExtensions: {
    viewAttributes: {
      canHaveSummaries: forTableTopic(() => false),
      visibleSummaryTopics: forTableTopic(() => NONE),
      canHaveCallouts: forTableTopic(() => false),
      visibleCalloutId: forTableTopic(() => null),
      isFoldButtonVisible: forTableTopic(() => false),
      isUnfoldButtonVisible: forTableTopic(() => false),
      isConnectionLineVisibleForUnfoldButton: forTableTopic(() => false),
      connectableChildrenTopics: forTableTopic(() => NONE),
      connectionLineColor: connectionLineColorInCell,
      availableConnectionTargetArrowShapeClasses: forTableTopic(() => NONE),
      availableConnectionLinePatterns: forTableTopic(() => NONE),
      allowChangingConnectionLineColor: forTableTopic(() => false),
      allowChangingConnectionLineWidth: forTableTopic(() => false),
      includesLabelGroupInNode: forTableTopic(() => true),
      usesNodeContentAsCalloutTargetBounds: forTableTopic(() => true),
      isNodeBackgroundViewIsolated: forTableTopic(() => true),
      nodeBasePaddings: forTableTopic(cellPaddingsOf),
      requiresNodeWidthJustification: forEveryCell(() => false),
      availableNodeBorderLinePatterns: forCellBelowRoot(() => NONE),
      areBoundariesOverNode: forForeignCell(() => true),
      requiresRelayoutForBranchExport: forCellBelowRoot(() => true),
    },
  },
  boundaryExtensions: {
    viewAttributes: {
      // For boundaries directly in a table topic this is true without asking further; otherwise
      // next() decides.
      prefersHiddenTitle: ({ parentTopicFigure }, next) => isTreeTableTopic(parentTopicFigure()) || next(),
      // The counterpart to the hidden title: within a table the text can't be edited, whatever
      // next() would say.
      titleTextEditable: ({ parentTopicFigure }, next) => !isTreeTableTopic(parentTopicFigure()) && next(),
    },
  },
}

/**
 * Root and subtable have separate functions for the branch in each pass, as the root answers for
 * the table as a whole. Foreign cells join in from the coordinating pass on: next() runs their own
 * structure first, and treeTableCellTopicLayout gets its result, so the order of the two calls
 * matters.
 */
const layoutExtensions: LayoutExtensions = {
  topicExtensions: {
    layoutFactors: chainExtensionFunctions([
      atRoot(computeTreeTableLayoutFactors),
      belowRoot(computeSubtreeTableLayoutFactors),
    ]),
    estimatedBranch: chainExtensionFunctions([atRoot(estimateTreeTableBranch), belowRoot(estimateSubtreeTableBranch)]),
    coordinatedLayoutFactors: forTableTopic(coordinateTreeTableLayoutFactors),
    coordinatedBranch: chainExtensionFunctions([
      atRoot(coordinateTreeTableBranch),
      belowRoot(coordinateSubtreeTableBranch),
    ]),
    validatedLayoutFactors: forTableTopic(validateTreeTableLayoutFactors),
    validatedBranch: chainExtensionFunctions([atRoot(validateTreeTableBranch), belowRoot(validateSubtreeTableBranch)]),
    coordinatedLayout: forForeignCell((context, next) => treeTableCellTopicLayout(context, next())),
    validatedLayout: chainExtensionFunctions([
      atRoot((context, next) => validateTreeTableLayout(context, next())),
      forForeignCell((context, next) => treeTableCellTopicLayout(context, next())),
    ]),
  },
}

const nodeExtensions: LayoutExtensions = {
  topicExtensions: {
    nodeContentPreferredWidth: forTableTopic(({ topicFigure, nodePreferredWidth }) => {
      // The preferred width is that of the whole cell, and the text gets what the paddings leave:
      // 200 with paddings of 12 and 8 gives 180. Null means that no width is preferred, and must
      // stay null instead of turning into a negative number.
      const { left, right } = topicFigure.viewAttributes.nodeBasePaddings
      return nodePreferredWidth === null ? null : nodePreferredWidth - left - right
    }),
    nodeShape: forCellShape(({ topicFigure, nodeBasePaddings, nodeContentSize }) =>
      cellNodeShape(nodeBasePaddings, nodeContentSize, topicFigure.layoutFactors),
    ),
    // The node is fitted to the cell only when no layout intent is given; with one, the branch
    // keeps the node that its own structure made.
    node: (context, next) =>
      context.layoutIntent === undefined && isForeignCellTopic(context.topicFigure)
        ? treeTableCellNode(context, next())
        : next(),
    // Foreign cells are filled, and all cells bordered, by background views.
    nodeBackground: (context, next) =>
      isForeignCellTopic(context.topicFigure) && !context.ignoresTopicNodeShapeForTreeTableCell ? null : next(),
    // This covers more topics than nodeBackground: table topics still fill their own node, but no
    // cell draws its own border, or it would appear in addition to the lines of the table.
    nodeBorder: (context, next) =>
      isCell(context.topicFigure) && !context.ignoresTopicNodeShapeForTreeTableCell ? null : next(),
  },
}

/**
 * For a foreign cell the fill goes before the views of the branch and the borders after them, so
 * that neither covers what it shouldn't. Drop indicators are not computed here: each drop target
 * already carries its view, and null stands for a target without one.
 */
const supplementaryExtensions: LayoutExtensions = {
  topicExtensions: {
    supplementaries: {
      effectiveStructureClass: forTableTopic(({ topicFigure }) => classInForce(topicFigure)),
      // Without a guard, as topics of other structures are offered the table too. They get
      // TopTitle as the fitting class, while a table topic gets the class it already has; the
      // other titles are a matter of the minor classes, which only the root has in full.
      availableMajorStructureClasses: ({ topicFigure }, next) =>
        withOnlyFittingClass(
          next(),
          CLASSES,
          isTreeTableTopic(topicFigure) ? classInForce(topicFigure) : TreeTableStructureClass.TopTitle,
        ),
      availableMinorStructureClasses: chainExtensionFunctions([
        atRoot(() => CLASSES),
        belowRoot(({ topicFigure }) => [classInForce(topicFigure)]),
      ]),
      backgroundViews: chainExtensionFunctions([
        atRoot(treeTableRootBackgroundViews),
        belowRoot(treeTableBackgroundViews),
        forForeignCell((context, next) => [
          ...treeTableCellFillViews(context),
          ...next(),
          ...treeTableCellBorderViews(context),
        ]),
      ]),
      dropTargets: forTableTopic(computeTreeTableDropTargets),
      navigationRules: forTableTopic(context => ({ [primaryDirectionOf(context)]: ['firstChild'] })),
      navigationRulesForChildTopicById: forTableTopic(context =>
        navigationRulesForBranch(
          context.topicFigure.viewAttributes.visibleChildrenTopics,
          primaryDirectionOf(context),
          'down',
        ),
      ),
      computeAvailableTopicSnapPoints: forTableTopic(() => tableSnapPoints),
      ignoresChildrenTopicsForTopicSnapping: forTableTopic(() => true),
    },
    dropIndicatorView: forTableTopic(({ dropTarget }) => dropTarget.indicatorView ?? null),
  },
}
