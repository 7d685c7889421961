import type { Point } from '../../../basics/geometry/point'
import type { BoundaryBuilder } from '../builders/boundaryBuilder'
import type { RelationshipBuilder } from '../builders/relationshipBuilder'
import type { SheetBuilder } from '../builders/sheetBuilder'
import type { SummaryBuilder, TopicBuilder } from '../builders/topicBuilder'
import type { ZoneBuilder } from '../builders/zoneBuilder'

/** Copies of a part of a document, every element under a fresh id, ready to be inserted anywhere. */
export interface ClonedFragment {
  readonly sheets: readonly SheetBuilder[]
  /** The topmost copied topics. */
  readonly topics: readonly TopicBuilder[]
  /** Over runs of `topics`: ranges count in that list, and so do those of `summaries`. */
  readonly boundaries: readonly BoundaryBuilder[]
  readonly summaries: readonly SummaryBuilder[]
  readonly relationships: readonly RelationshipBuilder[]
  readonly zones: readonly ZoneBuilder[]
  /** Old id to new id. */
  readonly idMap: ReadonlyMap<string, string>
  /** Paths of the resource files that the copies use. */
  readonly resources: readonly string[]
  /** Null when no zone was copied. */
  readonly zoneRelativePositions: ZoneRelativePositions | null
}

/** Where copied zones stood, and their topics relative to them; both maps go by new ids. */
export interface ZoneRelativePositions {
  readonly zones: ReadonlyMap<string, Point | null>
  readonly items: ReadonlyMap<string, { readonly zoneId: string; readonly offset: Point }>
}
