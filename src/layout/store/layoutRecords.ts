/*
 * Names the kinds of records that the layout store keeps, with the type of each, and decides how a
 * newly computed record is matched with the former one. The keys of LayoutRecords type the store's
 * access, as in the snapshot of the sheet, which reads sheet records under SHEET_KEY and collects
 * those of elements by id. makeReuseFor gives the comparison for a kind. Where it hands back the
 * former object, whoever compares by identity can see that nothing has changed.
 */
import type { Point } from '../../basics/geometry/point'
import type { Rect } from '../../basics/geometry/rect'
import type { Vector } from '../../basics/geometry/vector'
import type { LayoutInput } from '../engine/layoutInput'
import type {
  BoundaryComputedStyle,
  BoundaryFigure,
  BoundaryLayout,
  BoundaryModelAttributes,
  BoundaryStyleCascade,
  BoundaryViewAttributes,
} from '../figures/boundaryFigure'
import type { CalloutConnectionGroup, InsetsByTopicId, LayoutFactors } from '../figures/branch'
import type { LegendFigure } from '../figures/legendFigure'
import type {
  RelationshipEndFigure,
  RelationshipFigure,
  RelationshipModelAttributes,
} from '../figures/relationshipFigure'
import type {
  SheetComputedStyle,
  SheetModelAttributes,
  SheetStats,
  SheetStyleCascade,
  SheetViewAttributes,
} from '../figures/sheetFigure'
import type {
  SummaryComputedStyle,
  SummaryFigure,
  SummaryLayout,
  SummaryModelAttributes,
  SummaryStyleCascade,
  SummaryViewAttributes,
} from '../figures/summaryFigure'
import type { TopicLayout } from '../figures/topicContext'
import type {
  TopicComputedStyle,
  TopicExtendedAttributes,
  TopicExtendedStyle,
  TopicModelAttributes,
  TopicStats,
  TopicStyleCascade,
  TopicSupplementaries,
} from '../figures/topicFigure'
import type { TopicNodeContent, TopicNodeJustification } from '../figures/topicNode'
import type { TopicViewAttributes } from '../figures/topicViewAttributes'
import type { ZoneFigure, ZoneModelAttributes } from '../figures/zoneFigure'
import type { TopicEstimate } from '../topic/passes/topicEstimate'
import { reuseUnplacedFigure, type UnplacedTopicFigure } from '../topic/placedFigure'
import { copyViewAttributes } from '../topic/viewAttributes/viewAttributeRecord'
import { makeReuseMemory, type Reuse, reuseCopiedBy, reuseUnchanged } from './unchangedParts'

/** The key of records that belong to the sheet as a whole; all others have the id of their element. */
export const SHEET_KEY = '$'

/**
 * Both members are kept as one record, so a change in either makes a new record for readers of the
 * other as well.
 */
export interface RootTopicOffsets {
  readonly offsetForRootTopicById: ReadonlyMap<string, Point>
  readonly scopeOffset: Vector
}

/** Every kind of record that a run keeps for the next one. */
export interface LayoutRecords {
  /** Each member of the layout input but the sheet, by its name. */
  readonly input: LayoutInput[keyof LayoutInput]
  /**
   * The base of the sheet's records: style cascade, stats and view attributes read it, so a new
   * object here can reach all of them.
   */
  readonly sheetModelAttributes: SheetModelAttributes
  readonly sheetStats: SheetStats
  readonly sheetStyleCascade: SheetStyleCascade
  readonly sheetComputedStyle: SheetComputedStyle
  readonly sheetViewAttributes: SheetViewAttributes
  readonly topicNodeJustifiedWidthByDepthLevel: ReadonlyMap<string, number>
  readonly sheetRootTopicOffsets: RootTopicOffsets
  readonly visibleRelationshipEnds: readonly string[]
  readonly sheetVisibleRelationships: readonly string[]
  readonly sheetVisibleZones: readonly string[]
  /**
   * Null is a valid value here, unlike in the other sheet records, so it must be read without
   * requiring a value.
   */
  readonly legendFigure: LegendFigure | null
  readonly sheetBounds: Rect

  readonly topicModelAttributes: TopicModelAttributes
  readonly topicStats: TopicStats
  readonly topicExtendedAttributes: TopicExtendedAttributes
  readonly topicStyleCascade: TopicStyleCascade
  readonly topicComputedStyle: TopicComputedStyle
  readonly topicAvailableExtendedStyle: TopicExtendedStyle
  readonly topicExtendedStyle: TopicExtendedStyle
  /**
   * Floods watches this kind by its name. After 200 changed records in a row the next ones are
   * taken over without comparison, except where the count is a multiple of 32: those at 200 to 223
   * are skipped and the one at 224 is compared. Topics found changed during such a flood have
   * their other records taken over uncompared too.
   */
  readonly topicViewAttributes: TopicViewAttributes
  /**
   * Factors, paddings, margins and layouts are kept separately as estimated, coordinated and
   * validated. Were they to share one kind, a later value would overwrite the earlier one under
   * the same topic id, and neither could be reused in the next run.
   */
  readonly estimatedTopicLayoutFactors: LayoutFactors
  readonly estimatedTopicNodeContent: TopicNodeContent
  readonly coordinatedTopicLayoutFactors: LayoutFactors
  readonly validatedTopicLayoutFactors: LayoutFactors
  readonly estimatedTopicOuterPaddings: InsetsByTopicId
  readonly coordinatedTopicOuterPaddings: InsetsByTopicId
  readonly validatedTopicOuterPaddings: InsetsByTopicId
  readonly estimatedTopicMargins: InsetsByTopicId
  readonly coordinatedTopicMargins: InsetsByTopicId
  readonly validatedTopicMargins: InsetsByTopicId
  readonly estimatedTopicLayout: TopicLayout
  readonly fullyEstimatedTopicLayout: TopicLayout
  readonly coordinatedTopicLayout: TopicLayout
  readonly fullyCoordinatedTopicLayout: TopicLayout
  readonly validatedTopicLayout: TopicLayout
  readonly fullyValidatedTopicLayout: TopicLayout
  readonly topicEstimate: TopicEstimate
  readonly topicNodeJustification: TopicNodeJustification
  /**
   * Null is a value of its own here, for a topic without such a group, and differs from a record
   * that isn't there.
   */
  readonly topicCalloutConnectionGroup: CalloutConnectionGroup | null
  readonly topicSupplementaries: TopicSupplementaries
  /** All of the above as plain data. */
  readonly topicFigure: UnplacedTopicFigure

  readonly boundaryModelAttributes: BoundaryModelAttributes
  readonly boundaryStyleCascade: BoundaryStyleCascade
  readonly boundaryComputedStyle: BoundaryComputedStyle
  readonly boundaryViewAttributes: BoundaryViewAttributes
  /**
   * Boundaries have this additional layout before the three that summaries have as well.
   */
  readonly initializedBoundaryLayout: BoundaryLayout
  readonly estimatedBoundaryLayout: BoundaryLayout
  readonly coordinatedBoundaryLayout: BoundaryLayout
  readonly validatedBoundaryLayout: BoundaryLayout
  readonly boundaryAnchorPoint: Point
  /**
   * This and the figures of summaries, zones and relationships go into the sheet's snapshot as
   * they are, without the placing that topic figures need.
   */
  readonly boundaryFigure: BoundaryFigure

  readonly summaryModelAttributes: SummaryModelAttributes
  readonly summaryStyleCascade: SummaryStyleCascade
  readonly summaryComputedStyle: SummaryComputedStyle
  readonly summaryViewAttributes: SummaryViewAttributes
  readonly estimatedSummaryLayout: SummaryLayout
  readonly coordinatedSummaryLayout: SummaryLayout
  readonly validatedSummaryLayout: SummaryLayout
  readonly summaryAnchorPoint: Point
  readonly summaryFigure: SummaryFigure

  readonly zoneModelAttributes: ZoneModelAttributes
  readonly zoneFigure: ZoneFigure
  readonly relationshipModelAttributes: RelationshipModelAttributes
  readonly relationshipFigure: RelationshipFigure
  /** Of boundaries and zones; those of topics are made with their places. */
  readonly relationshipEndFigure: RelationshipEndFigure
}

/** How a new record of a kind is made of the objects of the former one. One for each store. */
export function makeReuseFor(kind: string): Reuse {
  // The cast doesn't check anything: a kind that isn't listed, or is no key of LayoutRecords, ends
  // in the default case.
  switch (kind as keyof LayoutRecords) {
    // Its members are records of other kinds, each the same object as long as nothing in it changes.
    case 'topicFigure':
      return reuseUnplacedFigure
    // Topics that look alike have one and the same record.
    case 'topicExtendedAttributes':
    case 'topicStyleCascade':
    case 'topicComputedStyle':
      // Every call makes a new memory for the kind. Topics can share records only if the result is
      // kept and used for all of them, not made anew for each entry.
      return makeReuseMemory()
    case 'topicViewAttributes':
      // This kind needs its own way of copying, so a member added to the view attributes has to be
      // covered by copyViewAttributes too.
      return reuseCopiedBy(copyViewAttributes)
    default:
      return reuseUnchanged
  }
}
