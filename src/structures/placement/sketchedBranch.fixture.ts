/*
 * Builds, from a short sketch of a topic and its children, just enough of a layout context to
 * place a branch or draw a drop indicator without a real layout run. The children and the callout
 * become figures of their own, gathered by id for the sheet figure, while the children's insets
 * and sides go into maps on the parent's figure. The result is cast past the type checker, so a
 * member that is absent here turns up as undefined at run time and not as a compile error.
 */
import { type Insets, zeroInsets } from '../../basics/geometry/insets'
import { pathForRect } from '../../basics/geometry/path'
import { type Point, zeroPoint } from '../../basics/geometry/point'
import { type Rect, rectCenteredAt } from '../../basics/geometry/rect'
import type { Branch } from '../../layout/figures/branch'
import type { BranchContext, DropIndicatorContext } from '../../layout/figures/topicContext'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import type { TopicNode } from '../../layout/figures/topicNode'
import type { GrowthDirection, LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import { bareNode } from '../dropping/dropIndicators'

/** A topic of a test, as far as its place matters: relative to its anchor point, which is the middle of its node. */
export interface SketchedTopic {
  readonly id: string
  readonly size: readonly [width: number, height: number]
  /** The whole branch; the node alone by default. */
  readonly branchBounds?: Rect
  /**
   * Sides that are left out come from zeroInsets; a child without this member gets no entry in the
   * parent's map at all.
   */
  readonly outerPaddings?: Partial<Insets>
  readonly margins?: Partial<Insets>
  readonly position?: Point
  /**
   * Without a side, the child has no entry among the passive growth directions.
   */
  readonly side?: LinearGrowthDirection
}

/**
 * Takes no id, because the parent's is fixed as "parent". Its own figure is not among those of the
 * sheet, which holds only the children and the callout.
 */
export interface SketchedParent extends Omit<SketchedTopic, 'id'> {
  readonly direction: GrowthDirection
  readonly children: readonly SketchedTopic[]
  readonly callout?: SketchedTopic
  /**
   * Laid over the defaults last: a shorter visibleChildrenTopics hides children whose figures
   * still exist.
   */
  readonly viewAttributes?: Partial<TopicFigure['viewAttributes']>
  /**
   * Replaces single members of the derived branch; bounds and majorSpacing stay unless they are
   * given too.
   */
  readonly branch?: Partial<Branch>
}

/** The context in which the branch of the topic "parent" is laid out, or its figure with the given branch is read. */
export function sketchedContext(parent: SketchedParent): BranchContext & Omit<DropIndicatorContext, 'dropTarget'> {
  const { children, callout } = parent
  // Children and callout share one map, so their ids must differ, or the later figure replaces the
  // earlier.
  const figures = new Map([...children, ...(callout ? [callout] : [])].map(topic => [topic.id, figureOf(topic)]))
  const insetsFor = (member: 'outerPaddings' | 'margins') =>
    new Map(children.flatMap(topic => (topic[member] ? [[topic.id, { ...zeroInsets, ...topic[member] }]] : [])))
  const topicFigure = {
    ...figureOf({ id: 'parent', ...parent }),
    branch: { ...branchOf(parent), ...parent.branch },
    layoutFactors: {
      primaryGrowthDirection: parent.direction,
      passiveGrowthDirectionForChildTopicById: new Map(children.flatMap(({ id, side }) => (side ? [[id, side]] : []))),
    },
    outerPaddingsForChildTopicById: insetsFor('outerPaddings'),
    marginsForChildTopicById: insetsFor('margins'),
    supplementaries: { dropTargets: [] },
    stats: { aggregatedCountOfTopics: 1 + children.length },
  }
  // Only as much of a run as structures read.
  return {
    topicId: 'parent',
    topicFigure: {
      ...topicFigure,
      viewAttributes: {
        visibleChildrenTopics: children.map(({ id }) => id),
        connectableChildrenTopics: children.map(({ id }) => id),
        visibleCalloutId: callout?.id ?? null,
        enableOutwardOffset: true,
        isFoldButtonVisible: false,
        isUnfoldButtonVisible: false,
        foldButtonRadius: 6,
        unfoldButtonRadius: 8,
        foldingPointDistance: 12,
        connectionLineWidth: 2,
        connectionLineColor: { r: 0, g: 0, b: 0, a: 1 },
        usesNodeContentAsCalloutTargetBounds: false,
        ...parent.viewAttributes,
      },
    },
    sheetFigure: { topicFigureByTopicId: figures, viewAttributes: { mapBlendedBackgroundColor: null } },
    node: topicFigure.node,
    nodeContent: topicFigure.nodeContent,
    instruments: { measureText: () => ({ width: 10, height: 12 }) },
    extensions: {},
  } as unknown as ReturnType<typeof sketchedContext>
}

function figureOf(topic: SketchedTopic) {
  return {
    node: nodeOf(topic),
    nodeContent: { nodeContentView: { id: 'content' } },
    branch: branchOf(topic),
    modelAttributes: { primaryClass: 'subTopic', position: topic.position ?? null, topicIndex: 0 },
    viewAttributes: { connectionLineColor: { r: 255, g: 0, b: 0, a: 1 } },
  }
}

function branchOf(topic: Omit<SketchedTopic, 'id'>): Partial<Branch> {
  return { bounds: topic.branchBounds ?? rectOfNode(topic), offsetForChildTopicById: new Map(), majorSpacing: 26 }
}

function nodeOf(topic: SketchedTopic): TopicNode {
  const rect = rectOfNode(topic)
  return bareNode(topic.id, rect, pathForRect(rect))
}

/**
 * The zero point is the anchor, so a size of [100, 40] reaches from -50 to 50 across and from -20
 * to 20 down.
 */
function rectOfNode({ size: [width, height] }: Pick<SketchedTopic, 'size'>): Rect {
  return rectCenteredAt(zeroPoint, { width, height })
}
