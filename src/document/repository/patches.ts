import type {
  BoundaryElement,
  BoundaryRangeType,
  CustomMarker,
  CustomMarkerGroup,
  ExtensionRecord,
  InsertPosition,
  LegendMarker,
  RelationshipElement,
  Selector,
  SheetElement,
  StyleFields,
  SummaryElement,
  TopicElement,
  ZoneElement,
} from './elements'

/**
 * Patches name an element by id and carry what changes. An absent field leaves the element's field as it is; null or
 * an empty list removes it. Their fields are writable because builders and mutations fill them step by step; whoever
 * applies a patch only reads it.
 */
type Clearable<Fields> = { -readonly [Key in keyof Fields]?: Fields[Key] | null }

export type ExtensionsPatch = Record<string, ExtensionRecord | null>

type SheetFields = Omit<
  SheetElement,
  | 'id'
  | 'type'
  | 'revisionId'
  | 'rootTopicId'
  | 'relationships'
  | 'zones'
  | 'customMarkerGroups'
  | 'legendMarkers'
  | 'extensions'
  | 'themeStyles'
>

export interface SheetPatch extends Clearable<SheetFields> {
  id: string
  revisionId?: string | null
  /** Replaces the whole topic tree. */
  rootTopic?: TopicPatch | null
  /** Replaces every zone. */
  zones?: readonly ZonePatch[] | null
  additionalZones?: readonly ZoneInsertion[] | null
  /** Replaces every relationship. */
  relationships?: readonly RelationshipPatch[] | null
  additionalRelationships?: readonly RelationshipInsertion[] | null
  /** By group id; null removes the group. */
  customMarkerGroups?: Record<string, CustomMarkerGroup | null> | null
  ensureCustomMarkers?: readonly CustomMarkerInsertion[] | null
  /** By marker id, merged into the present ones; null removes the marker. */
  legendMarkers?: Record<string, LegendMarker | null> | null
  extensions?: ExtensionsPatch | null
  /** By style class name; each named class is replaced as a whole, null removes it. */
  themeStyles?: Record<string, Clearable<StyleFields> | null> | null
}

export interface ZoneInsertion {
  readonly zones: readonly ZonePatch[]
  readonly options?: InsertPosition | null
}

export interface RelationshipInsertion {
  readonly relationships: readonly RelationshipPatch[]
  readonly options?: InsertPosition | null
}

export interface CustomMarkerInsertion {
  readonly groupId: string
  readonly marker: CustomMarker
}

type TopicFields = Omit<
  TopicElement,
  'id' | 'type' | 'notes' | 'extensions' | 'children' | 'detachedChildren' | 'callout' | 'boundaries' | 'summaries'
>

export interface TopicPatch extends Clearable<TopicFields> {
  id: string
  notes?: { readonly text?: string | null; readonly html?: string | null } | null
  extensions?: ExtensionsPatch | null
  /** A list with members replaces the attached children; an empty one changes nothing. */
  children?: readonly TopicPatch[] | null
  /** A list with members replaces the detached children; an empty one changes nothing. */
  detachedChildren?: readonly TopicPatch[] | null
  /** Replaces every boundary. */
  boundaries?: readonly BoundaryPatch[] | null
  /** Replaces every summary. */
  summaries?: readonly SummaryPatch[] | null
  callout?: TopicPatch | null
  /** What belongs to the new `children`; ranges count in them. */
  childrenAssociations?: TopicAssociations | null
  /** What belongs to the new `detachedChildren`; a boundary surrounds the topic that its range names. */
  detachedChildrenAssociations?: TopicAssociations | null
  additionalChildren?: readonly TopicInsertion[] | null
  additionalDetachedChildren?: readonly TopicInsertion[] | null
  additionalBoundaries?: readonly BoundaryPatch[] | null
  additionalSummaries?: readonly SummaryPatch[] | null
}

export interface TopicAssociations {
  readonly boundaries?: readonly BoundaryPatch[] | null
  readonly summaries?: readonly SummaryPatch[] | null
  readonly relationships?: readonly RelationshipPatch[] | null
}

/** Topics that join a list of children. The ranges of what comes with them count in `topics`. */
export interface TopicInsertion extends TopicAssociations {
  readonly topics: readonly TopicPatch[]
  readonly options?: InsertPosition | null
}

export interface RelationshipPatch
  extends Clearable<Omit<RelationshipElement, 'id' | 'type' | 'sourceId' | 'targetId'>> {
  id: string
  source?: Selector | null
  target?: Selector | null
}

export interface BoundaryPatch extends Clearable<Omit<BoundaryElement, 'id' | 'type' | 'rangeType'>> {
  id: string
  rangeType?: BoundaryRangeType | null
}

export interface SummaryPatch extends Clearable<Omit<SummaryElement, 'id' | 'type' | 'topicId'>> {
  /** The summary's own id, not that of its topic. */
  id: string
  topic?: TopicPatch | null
}

export interface ZonePatch extends Clearable<Omit<ZoneElement, 'id' | 'type' | 'items'>> {
  id: string
  /** Replaces the items; those of another sheet are left out. */
  items?: readonly Selector[] | null
}

export type WorkbookOperation =
  | {
      readonly type: 'addSheets'
      readonly patch: { readonly sheets: readonly SheetPatch[]; readonly options?: InsertPosition | null }
    }
  | { readonly type: 'removeSheets'; readonly patch: readonly string[] }
  | {
      readonly type: 'moveSheet'
      readonly patch: { readonly sheet: string; readonly options: number | InsertPosition }
    }
  | { readonly type: 'updatedSheets'; readonly patch: readonly SheetPatch[] }

export interface WorkbookPatch {
  /** An empty text or null deletes the key. Made without a prototype: the keys come from files. */
  metadata?: Record<string, string | null> | null
  /** Replaces every sheet. */
  sheets?: readonly SheetPatch[] | null
  /** Applied in order, after the rest. */
  operations?: readonly WorkbookOperation[] | null
}
