/*
 * Assembles the layout extensions that turn a topic and the two levels below it into a table. The
 * matrix topic and its children, the heads, are told apart by structure family, while the topics
 * in the cells keep a family of their own and are recognized by their position. Handlers answer
 * for their kind of topic and otherwise leave the answer to next(). Layout factors and branches go
 * through an initial, a coordinated and a validated stage, after which the supplementaries supply
 * views and drop targets from the finished table.
 */
import { requireValue } from '../../basics/existence'
import { concatInsets, type Insets, zeroInsets } from '../../basics/geometry/insets'
import { NONE } from '../../basics/lists'
import { chainExtensionFunctions } from '../../layout/extensions/extensionChain'
import { type LayoutExtensions, mergeLayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { TopicContext } from '../../layout/figures/topicContext'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { InternalBranchConnectionClass, InternalTopicShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { MatrixStructureClass, StructureFamily } from '../../toolkit/vocabulary/structureClasses'
import { answeringFor, answeringWhere, classInForce, withOnlyFittingClass } from '../structureFamily'
import { cellNodeShape, tableSnapPoints } from '../tables/cellNode'
import { computeMatrixDropTargets, computeMatrixHeadDropTargets, makeMatrixDropIndicator } from './matrixDropping'
import {
  computeMatrixHeadLayoutFactors,
  coordinateMatrixHeadBranch,
  coordinateMatrixHeadLayoutFactors,
  estimateMatrixHeadBranch,
  validateMatrixContentLayoutFactors,
  validateMatrixHeadBranch,
  validateMatrixHeadLayoutFactors,
} from './matrixHeadLayout'
import {
  computeMatrixLayoutFactors,
  coordinateMatrixBranch,
  coordinateMatrixLayoutFactors,
  estimateMatrixBranch,
  validateMatrixBranch,
  validateMatrixLayout,
  validateMatrixLayoutFactors,
} from './matrixLayout'
import { computeMatrixSupplementaries, matrixRecordOf } from './matrixSupplementaries'
import {
  isBoxedMatrixTopic,
  isMatrix,
  isMatrixContent,
  isMatrixHead,
  isUnmergedMatrix,
  MatrixCellMerging,
} from './matrixTopics'
import { matrixBackgroundViews, matrixContentCellBackgroundViews, matrixTopicBoxViews } from './matrixViews'

/**
 * Used to register the classes, to recognize a matrix topic and to offer the variants, so a class
 * added to the vocabulary takes part in all three.
 */
const CLASSES: readonly string[] = Object.values(MatrixStructureClass)
/**
 * The matrix topic and its heads share this shape; their paddings are what differs, see
 * cellPaddingsOf.
 */
const CELL = InternalTopicShapeClass.MatrixCell

/**
 * Compares topics in a table: every child of the matrix topic has a row, every set of labels that the topics below them
 * have is a column; or the other way round.
 */
export function makeMatrixStructureExtensions(): LayoutExtensions {
  // The parts are constants further down in the module, so this must not be called while the
  // module is still being evaluated.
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

const forMatrix = answeringFor(StructureFamily.Matrix)
const forHead = answeringFor(StructureFamily.MatrixHead)
const forMatrixOrHead = answeringFor(StructureFamily.Matrix, StructureFamily.MatrixHead)
/**
 * Goes by position and not by family: a topic in a cell can have any structure, even that of a
 * matrix, and then the handlers for a matrix apply to it as well.
 */
const forContent = answeringWhere(isMatrixContent)

/**
 * Narrows forContent to topics that have a box of their own in the cell. NoInfer keeps the answer
 * from deciding Value, so the type comes from the place where the handler is used and a wrong
 * answer is a type error there.
 */
function forBoxedTopic<Context extends TopicContext, Value>(
  answer: (context: Context, next: () => Value) => NoInfer<Value>,
) {
  return forContent<Context, Value>((context, next) => (isBoxedMatrixTopic(context) ? answer(context, next) : next()))
}

/**
 * The default for cell merging stands before the spread of next(), so a value from there overrides
 * it. The list of available values stands after the spread and therefore wins.
 */
const familyExtensions: LayoutExtensions = {
  topicExtensions: {
    structureFamily: ({ structureClass }, next) => (CLASSES.includes(structureClass) ? StructureFamily.Matrix : next()),
    extendedAttributes: {
      // Makes the children of a matrix heads, whatever class they have themselves. It ends one
      // level down: a topic in a cell has a parent of the family MatrixHead, so next() decides
      // about it.
      parentForcedStructureFamily: ({ extendedAttributes }, next) =>
        extendedAttributes.parentStructureFamily === StructureFamily.Matrix ? StructureFamily.MatrixHead : next(),
    },
    extendedStyle: forMatrix((_context, next) => ({ 'matrix-cell-merging': MatrixCellMerging.Merged, ...next() })),
    availableExtendedStyle: forMatrix((_context, next) => ({
      ...next(),
      'matrix-cell-merging': Object.values(MatrixCellMerging),
    })),
  },
}

/** All lines of the table are drawn in the style of the matrix. */
const styleExtensions: LayoutExtensions = {
  topicExtensions: {
    styleCascade: {
      shapeClass: { preUserValue: forMatrixOrHead(() => CELL) },
      lineClass: { preUserValue: forMatrixOrHead(() => InternalBranchConnectionClass.Matrix) },
      borderLineWidth: { preUserValue: parentStyle('borderLineWidth') },
      borderLineColor: { preUserValue: parentStyle('borderLineColor') },
      borderLinePattern: { preUserValue: parentStyle('borderLinePattern') },
    },
    computedStyle: {
      borderLineColor: parentStyle('borderLineColor'),
      borderLineWidth: parentStyle('borderLineWidth'),
      borderLinePattern: parentStyle('borderLinePattern'),
    },
  },
}

/**
 * Hands the border style down step by step: a boxed topic takes it from its head, and the head
 * takes it from the matrix, which itself falls through to next(). It reads the computed style of
 * the parent, so that has to be resolvable first.
 */
function parentStyle(key: 'borderLineWidth' | 'borderLineColor' | 'borderLinePattern') {
  return <Value>(context: TopicContext, next: () => Value): Value | string =>
    isMatrixHead(context.topicFigure) || isBoxedMatrixTopic(context)
      ? requireValue(context.parentTopicFigure()).computedStyle[key]
      : next()
}

/**
 * Heads and the matrix have no base paddings because nodeShape adds these to the paddings of the
 * cell, and anything but zero would enlarge the cell. Widths can't be customized in an unmerged
 * matrix, neither for the matrix, its heads nor its boxed topics; in a merged one next() decides.
 */
const viewAttributeExtensions: LayoutExtensions = {
  topicExtensions: {
    viewAttributes: {
      isBranchExportable: forHead(() => false),
      canHaveBoundaries: forHead(() => false),
      canHaveSummaries: forHead(() => false),
      visibleNormalBoundaries: forHead(() => NONE),
      visibleSummaryTopics: forHead(() => NONE),
      connectableChildrenTopics: forMatrixOrHead(() => NONE),
      isBranchFoldable: forMatrixOrHead(() => false),
      isBranchFolded: forMatrixOrHead(() => false),
      // The labels name the column.
      renderableLabels: forContent(() => NONE),
      nodeBasePaddings: forMatrixOrHead(() => zeroInsets),
      isNodeBackgroundViewIsolated: forMatrixOrHead(() => true),
      includesLabelGroupInNode: forMatrixOrHead(() => true),
      usesNodeContentAsCalloutTargetBounds: forMatrixOrHead(() => true),
      isNodeWidthCustomizable: chainExtensionFunctions([
        forBoxedTopic(() => false),
        forMatrix(({ topicFigure }, next) => !isUnmergedMatrix(topicFigure) && next()),
        forHead(({ parentTopicFigure }, next) => !isUnmergedMatrix(requireValue(parentTopicFigure())) && next()),
      ]),
    },
  },
}

/**
 * For the validated factors the boxed topic comes first and extends the result of next(). A topic
 * in a cell that is a matrix itself thus gets its own table factors and, in addition, the box it
 * fills in the outer table.
 */
const layoutExtensions: LayoutExtensions = {
  topicExtensions: {
    layoutFactors: chainExtensionFunctions([
      forHead(computeMatrixHeadLayoutFactors),
      forMatrix(computeMatrixLayoutFactors),
    ]),
    estimatedBranch: chainExtensionFunctions([forHead(estimateMatrixHeadBranch), forMatrix(estimateMatrixBranch)]),
    coordinatedLayoutFactors: chainExtensionFunctions([
      forHead(coordinateMatrixHeadLayoutFactors),
      forMatrix(coordinateMatrixLayoutFactors),
    ]),
    coordinatedBranch: chainExtensionFunctions([
      forHead(coordinateMatrixHeadBranch),
      forMatrix(coordinateMatrixBranch),
    ]),
    validatedLayoutFactors: chainExtensionFunctions([
      forBoxedTopic((context, next) => validateMatrixContentLayoutFactors(context, next())),
      forHead(validateMatrixHeadLayoutFactors),
      forMatrix(validateMatrixLayoutFactors),
    ]),
    validatedBranch: chainExtensionFunctions([forHead(validateMatrixHeadBranch), forMatrix(validateMatrixBranch)]),
    validatedLayout: forMatrix((context, next) => validateMatrixLayout(context, next())),
  },
}

const nodeExtensions: LayoutExtensions = {
  topicExtensions: {
    nodeContentPreferredWidth: forMatrixOrHead(({ topicFigure, nodePreferredWidth }) => {
      // The preferred width is that of the whole node, so the paddings come off: 120 with 10 on
      // either side leaves 100 for the content. Null means that no width is preferred and has to
      // stay null.
      const { left, right } = cellPaddingsOf(topicFigure)
      return nodePreferredWidth === null ? null : nodePreferredWidth - left - right
    }),
    nodeShape: forMatrixOrHead(({ topicFigure, nodeBasePaddings, nodeContentSize }) =>
      cellNodeShape(
        concatInsets(cellPaddingsOf(topicFigure), nodeBasePaddings),
        nodeContentSize,
        topicFigure.layoutFactors,
      ),
    ),
    node: forBoxedTopic((context, next) => {
      const node = next()
      // The box is known from the validated factors on; before that the node stays as it is.
      // Afterwards the whole box reacts to hits and is outlined, while the other measures of the
      // node are kept, so the layout isn't affected.
      const { cellTopicBounds } = context.topicFigure.layoutFactors
      return context.layoutIntent === undefined || !cellTopicBounds
        ? node
        : { ...node, nodeHitTestRegion: cellTopicBounds, nodeOutlineBounds: cellTopicBounds }
    }),
    // The borders are drawn as lines of the table.
    nodeBorder: (context, next) =>
      !context.ignoresTopicNodeShapeForMatrixCell &&
      (isMatrix(context.topicFigure) || isMatrixHead(context.topicFigure) || isBoxedMatrixTopic(context))
        ? null
        : next(),
  },
}

/**
 * Needs the factors of the first stage, in which a head copies matrixPaddings from its matrix. The
 * paddings of content cells aren't chosen here, since they surround whole branches and not a node.
 */
function cellPaddingsOf(topicFigure: TopicFigure): Insets {
  const { titlePaddings, headPaddings } = requireValue(topicFigure.layoutFactors.matrixPaddings)
  return isMatrixHead(topicFigure) ? headPaddings : titlePaddings
}

/**
 * The background of a matrix is drawn from the record that extendedSupplementaries has computed,
 * so that entry must be available first. Row-based and column-based are offered as minor classes
 * of a matrix; among the major ones just the class in force is passed on as fitting, or the
 * row-based one for a topic that is no matrix.
 */
const supplementaryExtensions: LayoutExtensions = {
  topicExtensions: {
    supplementaries: {
      extendedSupplementaries: forMatrix(computeMatrixSupplementaries),
      effectiveStructureClass: forMatrixOrHead(({ topicFigure }) => classInForce(topicFigure)),
      availableMajorStructureClasses: chainExtensionFunctions([
        forHead(({ topicFigure }) => [classInForce(topicFigure)]),
        ({ topicFigure }, next) =>
          withOnlyFittingClass(
            next(),
            CLASSES,
            isMatrix(topicFigure) ? classInForce(topicFigure) : MatrixStructureClass.RowBased,
          ),
      ]),
      availableMinorStructureClasses: chainExtensionFunctions([
        forMatrix(() => CLASSES),
        forHead(({ topicFigure }) => [classInForce(topicFigure)]),
      ]),
      backgroundViews: chainExtensionFunctions([
        forBoxedTopic((context, next) => {
          // Views are painted in this order: the fill below the topic's own background, the border
          // above it, so that a filled node can't cover the lines of the table.
          const { fill, border } = matrixTopicBoxViews(context)
          return [...fill, ...next(), ...border]
        }),
        forMatrix(context => matrixBackgroundViews(context, requireValue(matrixRecordOf(context.supplementaries)))),
        forHead(matrixContentCellBackgroundViews),
      ]),
      foregroundViews: forMatrix(({ topicFigure }) => [
        ...requireValue(topicFigure.branch.matrixTable).textViewForMatrixHeadById.values(),
      ]),
      dropTargets: chainExtensionFunctions([
        forMatrix(computeMatrixDropTargets),
        forHead(computeMatrixHeadDropTargets),
      ]),
      computeAvailableTopicSnapPoints: forMatrix(() => tableSnapPoints),
      ignoresChildrenTopicsForTopicSnapping: forMatrix(() => true),
    },
    dropIndicatorView: chainExtensionFunctions([
      forMatrix(makeMatrixDropIndicator),
      forHead(({ dropTarget }) => dropTarget.indicatorView ?? null),
    ]),
  },
}
