/*
 * Registers the fishbone with the layout engine as a set of extensions, which are handlers that
 * either answer for a topic or pass on to next(). The family handlers decide first whether a topic
 * is a fish head or a bone, judging by its class and the family of its parent. The handlers
 * wrapped in forHead and forBone then supply layout factors, branch, lines, drop targets and
 * navigation for their family. Geometry comes from the neighbouring modules; what is written out
 * here is mostly the choice of classes, lines and arrow keys.
 */
import { type LayoutExtensions, mergeLayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { NavigationRules } from '../../layout/figures/branch'
import type { TopicContext } from '../../layout/figures/topicContext'
import { structureClassVariantsForDirections } from '../../layout/queries/growthDirections'
import { InternalBranchConnectionClass } from '../../toolkit/vocabulary/shapeIds'
import { FishboneStructureClass, StructureFamily } from '../../toolkit/vocabulary/structureClasses'
import { primaryDirectionOf } from '../dropping/dropTargets'
import { answeringFor, withOnlyFittingClass } from '../structureFamily'
import { computeFishboneDropTargets, makeFishboneDropIndicator } from './boneDropping'
import { computeFishHeadBranch } from './bonePlacement'
import {
  bonePositionOf,
  computeFishboneLayoutFactors,
  computeFishHeadLayoutFactors,
  fishboneClassForNewcomer,
  fishboneClassForSide,
} from './fishboneDirections'
import { fishboneBackgroundViews, fishboneConnectionShape, fishHeadBackgroundViews } from './fishboneLines'
import { computeFishHeadDropTargets, makeFishHeadDropIndicator } from './headDropping'
import { computeFishboneBranch } from './subBonePlacement'

/**
 * Causes and their effect: a straight backbone leads away from the head, and bones slant towards the head from above
 * and below it. The children of a bone hang on its line; from there on, each goes on as its own structure.
 *
 *              ┌──────┐
 *              │ bone │
 *              └──────┘
 *                  ╱── sub-bone
 *     ┌──────┐    ╱
 *     │ head ├───┴─────┬──────
 *     └──────┘          ╲
 *                     ┌──────┐
 *                     │ bone │
 *                     └──────┘
 */
export function makeFishboneStructureExtensions(): LayoutExtensions {
  return mergeLayoutExtensions([boneExtensions, headExtensions, familiesExtensions])
}

const { FishHead, Fishbone } = StructureFamily
const CLASSES: readonly string[] = Object.values(FishboneStructureClass)
/**
 * Keyed by the direction in which the backbone grows, which is opposite to the side where the head
 * sits.
 */
const CLASSES_BY_DIRECTION = { right: FishboneStructureClass.LeftHeaded, left: FishboneStructureClass.RightHeaded }

const familiesExtensions: LayoutExtensions = {
  registeredTopicStructureClasses: CLASSES,
  topicExtensions: {
    // With a fishbone class, a topic is a bone under a fish head and a fish head anywhere else,
    // even on a bone. In a chain of topics that all have such a class, the families therefore
    // alternate: head, bone, head, bone.
    structureFamily: ({ structureClass, extendedAttributes }, next) => {
      if (!CLASSES.includes(structureClass)) return next()
      return extendedAttributes.parentStructureFamily === FishHead ? Fishbone : FishHead
    },
    extendedAttributes: {
      // Takes effect whatever class the topic has itself, so a child with an org chart class still
      // becomes a bone under a fish head.
      parentForcedStructureFamily: ({ extendedAttributes }, next) =>
        extendedAttributes.parentStructureFamily === FishHead ? Fishbone : next(),
    },
    supplementaries: {
      // This handler isn't bound to one family. A head offers the class it has in effect; another
      // topic offers the class it would get as a new head, which is null when its allowed
      // directions leave no side for a backbone. Bones have their own answer in boneExtensions.
      availableMajorStructureClasses: ({ topicFigure, supplementaries }, next) => {
        const isHead = topicFigure.extendedAttributes.structureFamily === FishHead
        const ownClass = isHead ? supplementaries.effectiveStructureClass : fishboneClassForNewcomer(topicFigure)
        return withOnlyFittingClass(next(), CLASSES, ownClass)
      },
    },
  },
}

const forHead = answeringFor(FishHead)

/**
 * The head draws no connection lines to its children. Its shape class leads to an empty path, and
 * connectionLine turns the empty path into null. Since connectionShape goes by the shape class and
 * not by the family, a head whose line has another class gets that class's path from next(). The
 * empty map of navigation rules imposes nothing on the bones, which bring rules of their own.
 */
const headExtensions: LayoutExtensions = {
  topicExtensions: {
    styleCascade: { lineClass: { preUserValue: forHead(() => InternalBranchConnectionClass.FishHead) } },
    layoutFactors: forHead(computeFishHeadLayoutFactors),
    branch: forHead(computeFishHeadBranch),
    // The bones bring their lines with them.
    connectionShape: ({ topicFigure }, next) =>
      topicFigure.viewAttributes.connectionShapeClass === InternalBranchConnectionClass.FishHead
        ? { path: [] }
        : next(),
    connectionLine: forHead(({ connectionPath }, next) => (connectionPath.length === 0 ? null : next())),
    supplementaries: {
      effectiveStructureClass: forHead(context => fishboneClassForSide(primaryDirectionOf(context))),
      availableMinorStructureClasses: forHead(({ topicFigure }) =>
        structureClassVariantsForDirections(
          [CLASSES_BY_DIRECTION],
          FishboneStructureClass.LeftHeaded,
          topicFigure.layoutFactors.allowedGrowthDirections,
        ),
      ),
      dropTargets: forHead(computeFishHeadDropTargets),
      navigationRules: forHead(context => ({
        up: ['firstChild'],
        down: ['secondChild'],
        [primaryDirectionOf(context)]: ['firstChild'],
      })),
      navigationRulesForChildTopicById: forHead(() => new Map()),
      backgroundViews: forHead(fishHeadBackgroundViews),
    },
    dropIndicatorView: forHead(makeFishHeadDropIndicator),
  },
}

const forBone = answeringFor(Fishbone)

/**
 * A bone offers its effective class as the sole choice in both lists, because its form follows
 * from the head. That class comes from the direction of the backbone, not from anything set on the
 * bone.
 */
const boneExtensions: LayoutExtensions = {
  topicExtensions: {
    viewAttributes: {
      // The button sits on the slanted line, which is there anyway.
      isConnectionLineVisibleForUnfoldButton: forBone(() => false),
    },
    styleCascade: { lineClass: { preUserValue: forBone(() => InternalBranchConnectionClass.Fishbone) } },
    layoutFactors: forBone(computeFishboneLayoutFactors),
    branch: forBone(computeFishboneBranch),
    // Chosen by the shape class, as for the head, so a line of another class passes on to next().
    connectionShape: (context, next) =>
      context.topicFigure.viewAttributes.connectionShapeClass === InternalBranchConnectionClass.Fishbone
        ? fishboneConnectionShape(context)
        : next(),
    supplementaries: {
      effectiveStructureClass: forBone(context => fishboneClassForSide(bonePositionOf(context).awayFromHead)),
      availableMajorStructureClasses: forBone(({ supplementaries }) => [supplementaries.effectiveStructureClass]),
      availableMinorStructureClasses: forBone(({ supplementaries }) => [supplementaries.effectiveStructureClass]),
      dropTargets: forBone(computeFishboneDropTargets),
      navigationRules: forBone(fishboneNavigationRules),
      navigationRulesForChildTopicById: forBone(() => new Map()),
      backgroundViews: forBone(fishboneBackgroundViews),
    },
    dropIndicatorView: forBone(makeFishboneDropIndicator),
  },
}

/** Left and right lead from bone to bone, and to the head at last; towards the backbone lie the bone's own children. */
function fishboneNavigationRules(context: TopicContext): NavigationRules {
  const growsRight = bonePositionOf(context).awayFromHead === 'right'
  // The previous sibling lies nearer to the head, the next one farther out. The first bone has no
  // previous sibling, which is where 'parent' comes in and leads to the head.
  const sideways: NavigationRules = growsRight
    ? { left: ['prevSibling', 'parent'], right: ['nextSibling'] }
    : { left: ['nextSibling'], right: ['prevSibling', 'parent'] }
  // A bone above the backbone grows down, and one below it grows up. Without children, the key
  // towards the backbone goes on to a sibling: with plain alternation, from the first bone (above)
  // to the second (below), and from the second back to the first.
  return primaryDirectionOf(context) === 'down'
    ? { ...sideways, down: ['firstChild', 'nextSibling'] }
    : { ...sideways, up: ['firstChild', 'prevSibling'] }
}
