import type { Insets } from '../../basics/geometry/insets'
import type { Path } from '../../basics/geometry/path'
import type { Point } from '../../basics/geometry/point'
import type { Size } from '../../basics/geometry/size'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import type { Branch, DropTarget, GrowthConstraints, LayoutFactors } from './branch'
import type { ContextWithRecord, RunContext } from './runContext'
import type { TopicExtendedAttributes, TopicFigure, TopicSupplementaries } from './topicFigure'
import type { TopicNode, TopicNodeContent } from './topicNode'

/** The pass in which a topic is laid out; absent outside of the passes. */
export type LayoutIntent = 'estimate' | 'coordinate' | 'validate'

/** What every hook of a topic is given. */
export interface TopicContext extends RunContext {
  readonly topicId: string
  readonly topicFigure: TopicFigure
  /** Null for a topic without a parent. */
  readonly parentTopicFigure: () => TopicFigure | null
  readonly layoutIntent?: LayoutIntent
}

/** The topic's records of the previous pass. The estimate pass has none. */
export interface PreviousPass {
  readonly computedLayoutFactors: () => LayoutFactors
  readonly computedNodeContent: () => TopicNodeContent
  readonly computedNode: () => TopicNode
  readonly computedBranch: () => Branch
}

/** Families are asked while the topic's extended attributes are made: its figure doesn't have them yet. */
export interface StructureFamilyContext
  extends ContextWithRecord<TopicContext, 'extendedAttributes', TopicExtendedAttributes> {
  readonly structureClass: string
}

/** For hooks that all passes run: the previous pass is there from the coordinate pass on. */
export interface LayoutFactorsContext extends TopicContext, Partial<PreviousPass> {
  readonly constraints: () => GrowthConstraints
}

export interface RevisedLayoutFactorsContext extends TopicContext, PreviousPass {
  readonly constraints: () => GrowthConstraints
}

export interface NodeContentContext extends TopicContext, Partial<PreviousPass> {}

export interface NodeContext extends NodeContentContext {
  readonly nodeContent: TopicNodeContent
}

export interface BranchContext extends NodeContext {
  readonly node: TopicNode
}

export interface RevisedBranchContext extends TopicContext, PreviousPass {
  readonly nodeContent: TopicNodeContent
  readonly node: TopicNode
}

export interface RevisedLayoutContext extends TopicContext, PreviousPass {}

/** A topic's result of one pass. */
export interface TopicLayout {
  readonly nodeContent: TopicNodeContent
  readonly node: TopicNode
  readonly branch: Branch
}

export interface NodeContentWidthContext extends TopicContext {
  readonly nodePreferredWidth: number | null
  readonly nodePreferredWidthSource: 'layout' | 'custom'
  /** Lays the content out at a trial width. Null as long as the texts in it are still being measured. */
  readonly measureNodeContent: (contentPreferredWidth: number | null) => Size | null
}

export interface NodeShapeContext extends NodeContext {
  readonly nodeContentSize: Size
  readonly nodeBasePaddings: Insets
}

/**
 * For backgrounds and borders. Tables draw their cells through the same hooks: they set the flags, so that the hooks
 * that take away the node's own drawing let the cells through, and may override the topic's own pattern and width.
 */
interface NodeDrawingContext extends TopicContext {
  readonly ignoresTopicNodeShapeForTreeTableCell?: boolean
  readonly ignoresTopicNodeShapeForMatrixCell?: boolean
  readonly nodeFillPattern?: string
  readonly nodeBorderLinePattern?: string
  readonly nodeBorderLineWidth?: number
}

export interface NodeBackgroundContext extends NodeDrawingContext {
  readonly nodeBackgroundPath: Path
}

export interface NodeBorderContext extends NodeDrawingContext {
  readonly nodeBorderPath: Path
}

export type SupplementariesContext = ContextWithRecord<TopicContext, 'supplementaries', TopicSupplementaries>

/** One child as its parent's branch lines see it. */
export interface ConnectedChild {
  /** Among all children of the topic. */
  readonly childIndex: number
  readonly childOffset: Point
  readonly childNode: TopicNode
}

export interface ChildDirectionContext extends TopicContext, ConnectedChild {}

/** Holds the members of the topic's branch beside `branch` itself. */
export interface ConnectionShapeContext extends TopicContext, ConnectedChild, Branch {
  readonly branch: Branch
  readonly childPassiveGrowthDirection: LinearGrowthDirection
  readonly supplementaries?: Partial<TopicSupplementaries>
}

export interface ConnectionArrowContext extends TopicContext {
  readonly connectionPath: Path
  /** Take the place of the topic's own values. */
  readonly arrowShapeClass?: string
  readonly connectionLineWidth?: number
}

export interface ConnectionLineContext extends TopicContext {
  readonly connectionPath: Path
  /** The outline to fill when the line tapers off. */
  readonly connectionFillPath: Path | null
  /** Take the place of the topic's own values. */
  readonly connectionLinePattern?: string
  readonly connectionLineWidth?: number
}

export interface DropIndicatorContext extends TopicContext {
  readonly dropTarget: DropTarget
}

/** The context of one topic. Fails for a topic that has no figure. */
export function topicFigureContext(
  context: RunContext,
  topicId: string,
  options: { readonly layoutIntent?: LayoutIntent } = {},
): TopicContext {
  const { input, sheetFigure, instruments, extensions, outdatedSheetFigureRef } = context
  const topicFigure = sheetFigure.topicFigureByTopicId.get(topicId)
  if (!topicFigure) throw new Error(`Topic ${topicId} has no figure`)
  // Made several times a topic and run: naming the members is much faster than spreading them.
  return {
    input,
    sheetFigure,
    instruments,
    extensions,
    outdatedSheetFigureRef,
    topicId,
    topicFigure,
    parentTopicFigure: () => {
      const { parentTopicId } = topicFigure.modelAttributes
      return parentTopicId === null ? null : (sheetFigure.topicFigureByTopicId.get(parentTopicId) ?? null)
    },
    layoutIntent: options.layoutIntent,
  }
}
