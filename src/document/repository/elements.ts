import type { Point } from '../../basics/geometry/point'
import type { Size } from '../../basics/geometry/size'
import type { TaskDependenciesIndex, TaskIndex } from '../schedule/taskIndex'
import type { TopicType } from '../vocabulary/topicType'
import type { LayeredMap } from './layeredMap'

export type JsonValue = string | number | boolean | null | readonly JsonValue[] | JsonObject
export interface JsonObject {
  readonly [key: string]: JsonValue
}

/** Keyed by names that come from files: made without a prototype, so that "constructor" is a name like any other. */
export type NameRecord<Value> = Readonly<Record<string, Value>>

/** Names an element: by its id, or by a `ref` that the element has claimed or will claim in the same transaction. */
export type Selector =
  { readonly id: string; readonly ref?: undefined } | { readonly ref: string; readonly id?: undefined }

/** Where something joins a list: at an index, or next to one of its members. */
export type InsertPosition =
  | { readonly at: number; readonly before?: undefined; readonly after?: undefined }
  | { readonly before: Selector; readonly at?: undefined; readonly after?: undefined }
  | { readonly after: Selector; readonly at?: undefined; readonly before?: undefined }

/** A control point given relative to its relationship end. */
export interface AngleControlPoint {
  readonly angle: number
  readonly amount: number
}

export type ControlPoint = Point | AngleControlPoint

export interface TextStyleFields {
  readonly fontFamily?: string
  readonly fontSize?: string
  readonly fontWeight?: string
  readonly fontStyle?: string
  readonly textColor?: string
  readonly textBackgroundColor?: string
  readonly textTransform?: string
  readonly textDecoration?: string
  readonly textAlign?: string
}

/** Every style field that a document can hold, as the texts that it stores (numbers as their decimal text). */
export interface StyleFields extends TextStyleFields {
  readonly fillColor?: string
  readonly fillOpacity?: string
  readonly fillPattern?: string
  readonly lineWidth?: string
  readonly lineColor?: string
  readonly linePattern?: string
  readonly borderLineColor?: string
  readonly borderLineWidth?: string
  readonly borderLinePattern?: string
  readonly shapeClass?: string
  readonly lineClass?: string
  readonly arrowBeginClass?: string
  readonly arrowEndClass?: string
  readonly cjkFontFamily?: string
  readonly multiLineColors?: string
  readonly colorList?: string
  readonly lineTapered?: string
  readonly alignmentByLevel?: string
  readonly globalLineWidthDisabled?: boolean
  readonly globalFontFamilyDisabled?: boolean
}

/** One run of an attributed title. A field that is absent or null follows the element's own style. */
export type TitleSpan = { readonly text: string } & {
  readonly [Key in keyof TextStyleFields]?: TextStyleFields[Key] | null
}

export interface NotesContent {
  readonly text: string | null
  readonly html: string | null
}

export interface ExtensionRecord {
  readonly content: JsonValue
  /** Paths of the resource files that the extension uses. */
  readonly resources: readonly string[]
}

export interface ResourceRecord {
  readonly src: string
  readonly type: 'image'
}

export interface CustomMarker {
  readonly id: string
  readonly name: string
  readonly resource: string
}

export interface CustomMarkerGroup {
  readonly id: string
  readonly markers: readonly CustomMarker[]
}

export interface LegendMarker {
  readonly name: string
}

export interface SheetElement
  extends Pick<StyleFields, 'cjkFontFamily' | 'lineTapered' | 'fillColor' | 'multiLineColors' | 'colorList'> {
  readonly id: string
  readonly type: 'sheet'
  readonly revisionId: string
  readonly ref?: string
  readonly title?: string
  readonly classes?: readonly string[]
  readonly rootTopicId?: string
  readonly relationships?: readonly string[]
  readonly zones?: readonly string[]
  /** Root topic, top-level zones and top-level detached topics, from the back to the front. */
  readonly arrangeableLayerOrder?: readonly string[]
  readonly topicOverlapping?: string
  readonly floatingTopicAutoColor?: string
  readonly relationshipAutoColor?: string
  readonly rootTopicZIndex?: number
  readonly topicPositioning?: string
  readonly topicNotesDisplay?: string
  readonly topicTasksDisplay?: string
  readonly topicTasksCreatorVisibility?: string
  readonly nonWorkingDaysSkipping?: string
  readonly floatingTopicFlexibility?: string
  readonly compactLayoutLevel?: string
  readonly labelSortOrder?: string
  readonly skeletonThemeId?: string
  readonly colorThemeId?: string
  readonly legendVisibility?: string
  readonly legendPosition?: Point
  readonly customMarkerGroups?: readonly CustomMarkerGroup[]
  readonly legendMarkers?: NameRecord<LegendMarker>
  readonly extensions?: NameRecord<ExtensionRecord>
  /** Style class name to style. */
  readonly themeStyles?: NameRecord<StyleFields>
}

export interface TopicElement
  extends TextStyleFields,
    Pick<
      StyleFields,
      | 'shapeClass'
      | 'fillColor'
      | 'lineClass'
      | 'lineColor'
      | 'lineWidth'
      | 'linePattern'
      | 'fillPattern'
      | 'borderLineWidth'
      | 'borderLinePattern'
      | 'borderLineColor'
      | 'arrowEndClass'
      | 'alignmentByLevel'
    > {
  readonly id: string
  readonly type: 'topic'
  readonly ref?: string
  readonly title?: string
  readonly titleUnedited?: boolean
  readonly attributedTitle?: readonly TitleSpan[]
  readonly classes?: readonly string[]
  readonly labels?: readonly string[]
  readonly notes?: NotesContent
  readonly notesDisplay?: string
  readonly href?: string
  readonly position?: Point
  readonly structureClass?: string
  readonly branchState?: string
  /** Ids of markers, none twice. */
  readonly markers?: readonly string[]
  readonly imageSource?: string
  readonly imageWidth?: number
  readonly imageHeight?: number
  readonly imagePlacement?: string
  readonly imageLockRatio?: boolean
  readonly imageBorderLineColor?: string
  readonly imageBorderLineWidth?: number
  readonly imageShadowVisible?: boolean
  readonly imageOpacity?: number
  readonly imageIsMathJaxImage?: boolean
  readonly customWidth?: number
  readonly extensions?: NameRecord<ExtensionRecord>
  readonly numberingPattern?: string
  readonly numberingTiered?: boolean
  readonly numberingFixedIndex?: number
  readonly children?: readonly string[]
  readonly detachedChildren?: readonly string[]
  readonly callout?: string
  readonly boundaries?: readonly string[]
  /** Ids of the summary topics; each leads to its summary through the index of owning summaries. */
  readonly summaries?: readonly string[]
}

export interface RelationshipElement
  extends TextStyleFields,
    Pick<StyleFields, 'shapeClass' | 'lineColor' | 'lineWidth' | 'linePattern' | 'arrowBeginClass' | 'arrowEndClass'> {
  readonly id: string
  readonly type: 'relationship'
  readonly ref?: string
  readonly title?: string
  readonly attributedTitle?: readonly TitleSpan[]
  readonly classes?: readonly string[]
  /** A topic, boundary or zone of the same sheet, like `targetId`. */
  readonly sourceId?: string
  readonly targetId?: string
  readonly controlPoint1?: ControlPoint
  readonly controlPoint2?: ControlPoint
  readonly flexibleControlPoints?: readonly Point[]
  readonly sourceRefPoint?: Point
  readonly targetRefPoint?: Point
}

/**
 * "children": the boundary surrounds a range of its parent topic's children.
 * "parent": it surrounds its parent topic itself, which is detached; the range is then 0..0.
 */
export type BoundaryRangeType = 'children' | 'parent'

export interface BoundaryElement
  extends TextStyleFields,
    Pick<
      StyleFields,
      'shapeClass' | 'fillColor' | 'fillOpacity' | 'fillPattern' | 'lineColor' | 'lineWidth' | 'linePattern'
    > {
  readonly id: string
  readonly type: 'boundary'
  readonly ref?: string
  readonly title?: string
  readonly attributedTitle?: readonly TitleSpan[]
  readonly classes?: readonly string[]
  readonly rangeType?: BoundaryRangeType
  /** Index of the first child inside, from zero. */
  readonly rangeStart?: number
  /** Index of the last child inside. */
  readonly rangeEnd?: number
}

export interface SummaryElement extends Pick<StyleFields, 'shapeClass' | 'lineColor' | 'lineWidth' | 'linePattern'> {
  readonly id: string
  readonly type: 'summary'
  readonly topicId?: string
  readonly classes?: readonly string[]
  /** Index of the first child of the parent topic that it covers, from zero. */
  readonly rangeStart?: number
  /** Index of the last child that it covers. */
  readonly rangeEnd?: number
}

export interface ZoneElement
  extends TextStyleFields,
    Pick<StyleFields, 'fillColor' | 'fillPattern' | 'borderLineWidth' | 'borderLinePattern' | 'borderLineColor'> {
  readonly id: string
  readonly type: 'zone'
  readonly ref?: string
  readonly title?: string
  readonly attributedTitle?: readonly TitleSpan[]
  readonly classes?: readonly string[]
  readonly position?: Point
  readonly size?: Size
  readonly folded?: boolean
  readonly lockRatio?: boolean
  readonly autoFitContent?: boolean
  /** What the zone holds, from the back to the front; detached topics as a rule. */
  readonly items?: readonly string[]
}

export type ElementRecord =
  SheetElement | TopicElement | RelationshipElement | BoundaryElement | SummaryElement | ZoneElement

/** An element with everything that is derived about it. Only the index and access functions look inside. */
export interface ElementEntry {
  readonly record: ElementRecord
  readonly sheetId: string
  readonly topicType: TopicType | null
  readonly parentTopicId: string | null
  readonly ownerSummaryId: string | null
  readonly zoneId: string | null
  readonly numberingIndex: number | null
  readonly incomingRelationshipIds: readonly string[]
  readonly outgoingRelationshipIds: readonly string[]
}

/** The derived task data of one sheet, by topic id; rebuilt as a whole. */
export interface SheetTaskIndexes {
  readonly tasks: ReadonlyMap<string, TaskIndex>
  readonly dependencies: ReadonlyMap<string, TaskDependenciesIndex>
}

/**
 * One version of a whole workbook. It never changes once a transaction has returned it.
 * Read it through the functions of access.ts and indexes.ts: how it stores things is theirs to know.
 */
export interface Repository {
  /** Flat metadata, by paths such as "creator/name". */
  readonly metadata: LayeredMap<string>
  /** Ids of the sheets in display order. */
  readonly sheets: readonly string[]
  /** Resource files that the workbook uses, by path. */
  readonly resources: LayeredMap<ResourceRecord>
  /** The cache entry of the archive, carried along untouched. */
  readonly externalCache: JsonObject | null
  readonly elements: LayeredMap<ElementEntry>
  /** The element that last claimed each ref. */
  readonly refs: LayeredMap<string>
  readonly taskIndexes: LayeredMap<SheetTaskIndexes>
  /** The topics that carry a task extension, each with its sheet. */
  readonly taskTopics: LayeredMap<string>
}
