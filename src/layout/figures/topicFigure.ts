import type { Point } from '../../basics/geometry/point'
import type { JsonValue } from '../../document/repository/elements'
import type { TopicView } from '../../document/views/topicView'
import type { TopicType } from '../../document/vocabulary/topicType'
import type { ViewRecord } from '../../toolkit/view/viewRecord'
import type { TopicStyleKey } from '../../toolkit/vocabulary/styleKeys'
import type { TopicClass } from '../../toolkit/vocabulary/topicClass'
import type { InfoItemType } from '../../toolkit/vocabulary/topicContent/infoItems'
import type { LinkPreviewInfo } from '../../toolkit/vocabulary/topicContent/linkPreview'
import type { StyleCascade } from '../style/styleCascade'
import type {
  Branch,
  CalloutConnectionGroup,
  ConnectionGroup,
  DropTarget,
  FoldButtonGroup,
  InsetsByTopicId,
  LayoutFactors,
  NavigationRules,
  TopicDrop,
  TopicRangeConstraint,
  TopicSnapPoint,
  UnfoldButtonGroup,
} from './branch'
import type { TopicNode, TopicNodeContent, TopicNodeJustification } from './topicNode'
import type { TopicViewAttributes } from './topicViewAttributes'

/** What a finished layout tells about one visible topic. */
export interface TopicFigure {
  readonly topicId: string
  readonly modelAttributes: TopicModelAttributes
  readonly stats: TopicStats
  readonly extendedAttributes: TopicExtendedAttributes
  readonly styleCascade: TopicStyleCascade
  readonly computedStyle: TopicComputedStyle
  readonly extendedStyle: TopicExtendedStyle
  /** Per extended-style key, the values that the topic's structure offers. */
  readonly availableExtendedStyle: TopicExtendedStyle
  readonly viewAttributes: TopicViewAttributes
  readonly nodeJustification: TopicNodeJustification
  readonly layoutFactors: LayoutFactors
  /** Per visible child, the room that the boundaries around it ask for. */
  readonly outerPaddingsForChildTopicById: InsetsByTopicId
  /** Per visible child, the room that summaries need beside it. */
  readonly marginsForChildTopicById: InsetsByTopicId
  readonly nodeContent: TopicNodeContent
  readonly node: TopicNode
  readonly branch: Branch
  readonly supplementaries: TopicSupplementaries
  /** Null for every topic but a callout. */
  readonly calloutConnectionGroup: CalloutConnectionGroup | null
  /** In sheet coordinates; every other position of the figure is relative to it. */
  readonly anchorPoint: Point
}

/**
 * A topic during a run. Its members answer the newest record that the run has made; reading one makes the
 * computation in progress depend on it.
 */
export interface LazyTopicFigure extends TopicFigure {
  /** Whether the topic has its styles; hidden topics never get there. */
  readonly isValidForLayout: boolean
  /** The records in force. A pass moves them on as soon as it has made the next one. */
  isNodeJustificationAvailable: boolean
  keyOfLayoutFactors: 'estimatedTopicLayoutFactors' | 'coordinatedTopicLayoutFactors' | 'validatedTopicLayoutFactors'
  keyOfLayout:
    | 'estimatedTopicLayout'
    | 'fullyEstimatedTopicLayout'
    | 'coordinatedTopicLayout'
    | 'fullyCoordinatedTopicLayout'
    | 'validatedTopicLayout'
    | 'fullyValidatedTopicLayout'
  keyOfOuterPaddings: 'estimatedTopicOuterPaddings' | 'coordinatedTopicOuterPaddings' | 'validatedTopicOuterPaddings'
  keyOfMargins: 'estimatedTopicMargins' | 'coordinatedTopicMargins' | 'validatedTopicMargins'
  /** To have them without having them computed. */
  readonly lateSupplementaries: { readonly value: TopicSupplementaries }
}

/** What a topic stores, every absent value replaced by its default. */
export interface TopicModelAttributes extends Readonly<Record<TopicStyleKey, string | null>> {
  /** Null for the central topic. */
  readonly parentTopicId: string | null
  /** The zone that holds the topic itself. */
  readonly parentZoneId: string | null
  /** The zone that holds the topic or its nearest ancestor in a zone. */
  readonly ancestorZoneId: string | null
  readonly topicType: TopicType
  /** Among the parent's attached children; 0 for every other type of topic. */
  readonly topicIndex: number
  /** 1 for the central topic, 2 for its children and for floating topics. */
  readonly depthLevel: number
  readonly primaryClass: TopicClass
  /** "level3", "level4" and so on for sub-topics, else null. */
  readonly levelClass: string | null
  readonly classes: readonly string[]
  readonly effectiveClass: string
  readonly title: string
  readonly titleUnedited: boolean
  /** Never empty: a topic without rich text has one span that holds its title. */
  readonly attributedTitle: readonly StoredTitleSpan[]
  readonly structureClass: string | null
  readonly position: Point | null
  readonly imageSource: string | null
  readonly imageWidth: number | null
  readonly imageHeight: number | null
  readonly imageLockRatio: boolean | null
  readonly imagePlacement: string | null
  readonly imageBorderLineColor: string | null
  readonly imageBorderLineWidth: number | null
  readonly imageShadowVisible: boolean | null
  readonly imageOpacity: number | null
  readonly imageIsMathJaxImage: boolean
  readonly labels: readonly string[]
  readonly markers: readonly string[]
  readonly notes: TopicView['notes']
  /** The topic's own choice, else the sheet's. */
  readonly notesDisplay: string | null
  readonly href: string | null
  readonly numberingPattern: string | null
  readonly numberingTiered: boolean | null
  readonly numberingFixedIndex: number | null
  readonly numberingIndex: number | null
  readonly branchState: string | null
  readonly childrenTopics: readonly string[]
  readonly boundaries: readonly string[]
  readonly summaryTopics: readonly string[]
  readonly calloutId: string | null
  /** Topics that the layout input shows as children although the document doesn't hold them. */
  readonly placeholderChildrenTopics: readonly string[]
  /** Children, then summary topics, then the callout. */
  readonly allSubtopics: readonly string[]
  readonly allPlaceholderSubtopics: readonly string[]
  readonly customWidth: number | null
  readonly equation: { readonly text: string } | null
  readonly audioNotes: { readonly resourcePath: string } | null
  readonly webVideo: { readonly url: string; readonly thumbnail: string; readonly embedUrl: string } | null
  readonly linkPreviewInfo: LinkPreviewInfo | null
  readonly countOfFirstHalfChildrenTopicsForUnbalancedMap: number | null
  readonly matrixData: TopicView['matrix']
  readonly isFoldedInZone: boolean | null
  readonly todoStatus: TopicView['todoStatus']
  readonly taskPresentation: TopicView['taskPresentation']
  readonly taskPriority: TopicView['taskPriority']
  readonly taskLockDuration: boolean
  readonly todoProgress: number | null
  readonly todoRollupProgress: number | null
  readonly taskProgress: number | null
  readonly taskRollupProgress: number | null
  readonly taskStartDate: TopicView['taskStartDate']
  readonly taskRollupStartDate: TopicView['taskRollupStartDate']
  readonly taskDueDate: TopicView['taskDueDate']
  readonly taskRollupDueDate: TopicView['taskRollupDueDate']
  readonly taskDurationDays: number | null
  readonly taskRollupDurationDays: number | null
  readonly taskCreator: string | null
  readonly taskAssignees: TopicView['taskAssignees']
  readonly taskPredecessors: TopicView['taskPredecessors']
}

/** A run of a stored title with its own style, all texts as the document writes them. */
export type StoredTitleSpan = { readonly text: string } & {
  readonly [Key in StoredTitleStyleKey]?: string | null
}

export type StoredTitleStyleKey =
  'fontFamily' | 'fontSize' | 'fontWeight' | 'fontStyle' | 'textColor' | 'textBackgroundColor' | 'textDecoration'

/** Sums over a topic and everything below it, folded branches included. */
export interface TopicStats {
  readonly aggregatedCountOfTopics: number
  readonly usedLabels: readonly string[]
  readonly usedMarkers: readonly string[]
  /** Of the topic's own branch: 1 for a leaf. */
  readonly maximumDepthLevel: number
}

/** Which structure family lays the topic out, and who decided that. */
export interface TopicExtendedAttributes {
  readonly parentStructureFamily: string | null
  readonly parentDesiredStructureClass: string | null
  readonly primarilyForcedStructureFamily: string | null
  readonly parentForcedStructureFamily: string | null
  readonly userSpecifiedStructureClass: string | null
  readonly userSpecifiedStructureFamily: string | null
  readonly parentPreferredStructureFamily: string | null
  readonly skeletonRecommendedStructureClass: string | null
  readonly skeletonRecommendedStructureFamily: string | null
  /** The skeleton's class, unless the user chose a class of another family. */
  readonly validatedSkeletonRecommendedStructureClass: string | null
  readonly validatedSkeletonRecommendedStructureFamily: string | null
  readonly parentRecommendedStructureFamily: string | null
  readonly fallbackStructureFamily: string | null
  readonly allowsRadialStructures: boolean
  readonly desiredStructureClass: string | null
  readonly structureFamily: string | null
  readonly availableInfoItemTypes: readonly InfoItemType[]
  /** "multiple" when the topic has more than one kind of them. */
  readonly infoItemType: InfoItemType | null
  readonly isHrefMutable: boolean
  readonly isPlaceholderTopic: boolean
  readonly placeholderTopicIgnoresJustification: boolean
  readonly placeholderTopicNodeOpacity: number
  readonly isNodeContentOutsideNodeShape: boolean
}

export type TopicStyleCascade = StyleCascade<TopicStyleKey>

/** The cascade's values, checked and in their normal form; colors as hexadecimal texts. */
export interface TopicComputedStyle extends Readonly<Record<TopicStyleKey, string>> {
  /** The fill as it looks over the backdrop; the backdrop itself for a topic without fill. */
  readonly blendedFillColor: string
  /** What lies behind the topic's node. */
  readonly backdropColor: string
}

/** Settings of structures with cells (grids and tables), by extended-style key. */
export type TopicExtendedStyle = Readonly<Record<string, JsonValue>>

/**
 * What surrounds a placed topic: buttons, lines, drop targets and ways to its neighbors. Where nobody looks, it may not
 * be computed yet.
 */
export interface TopicSupplementaries {
  readonly effectiveStructureClass: string
  readonly availableMajorStructureClasses: readonly string[]
  readonly availableMinorStructureClasses: readonly string[]
  readonly availableSubMinorStructureClasses: readonly string[]
  readonly foldButtonGroup: FoldButtonGroup | null
  readonly unfoldButtonGroup: UnfoldButtonGroup | null
  /** Null when no line is drawn. */
  readonly connectionGroup: ConnectionGroup | null
  readonly backgroundViews: readonly ViewRecord[]
  readonly foregroundViews: readonly ViewRecord[]
  readonly dropTargets: readonly DropTarget[]
  readonly navigationRules: NavigationRules
  readonly navigationRulesForChildTopicById: ReadonlyMap<string, NavigationRules>
  /** Spans of visible children that a boundary or summary may not reach across. */
  readonly topicRangeConstraints: readonly TopicRangeConstraint[]
  /** What a structure adds for its own editing; its owner knows the form. */
  readonly extendedSupplementaries: unknown
  /** To be given the topic's own figure, which knows where the topic stands. */
  readonly computeAvailableTopicSnapPoints: (topicFigure: TopicFigure) => readonly TopicSnapPoint[]
  readonly ignoresChildrenTopicsForTopicSnapping: boolean
  readonly isDropAvailableFor: (drop: TopicDrop) => boolean
}
