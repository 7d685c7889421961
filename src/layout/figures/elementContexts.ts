/*
 * Types what a computation about one boundary, summary, relationship or zone can read beyond the
 * members of `RunContext`. Each kind has a base context with the element's id and figure, and
 * narrower contexts extend it with results or inputs of one step, so a function that accepts the
 * base also accepts those. Boundary and summary contexts build up from content to body, while
 * those of relationships and zones extend their base directly.
 */
import type { Path } from '../../basics/geometry/path'
import type { Size } from '../../basics/geometry/size'
import type { BoundaryBody, BoundaryContent, BoundaryFigure } from './boundaryFigure'
import type { RelationshipEndFigure, RelationshipFigure } from './relationshipFigure'
import type { RelationshipRerouting, RelationshipReroutingParameters } from './relationshipRoute'
import type { RunContext } from './runContext'
import type { SummaryBody, SummaryContent, SummaryFigure } from './summaryFigure'
import type { TopicFigure } from './topicFigure'
import type { ZoneFigure } from './zoneFigure'

export interface BoundaryContext extends RunContext {
  readonly boundaryId: string
  readonly boundaryFigure: BoundaryFigure
  /**
   * A function, so a context can be built without having this figure at hand; it is asked for only
   * at the call.
   */
  readonly parentTopicFigure: () => TopicFigure
}

export interface BoundaryContentContext extends BoundaryContext {
  readonly content: BoundaryContent
}

/**
 * Offers no `body`, because the background is itself a member of `BoundaryBody`; the same holds
 * for the border below.
 */
export interface BoundaryBackgroundContext extends BoundaryContentContext {
  readonly bodyBackgroundPath: Path
}

export interface BoundaryBorderContext extends BoundaryContentContext {
  readonly bodyBorderPath: Path
}

export interface BoundaryBodyContext extends BoundaryContentContext {
  readonly body: BoundaryBody
}

/**
 * Builds on the body context, so the body must exist before the title's background is computed.
 */
export interface BoundaryTitleBackgroundContext extends BoundaryBodyContext {
  readonly titleBackgroundPath: Path
}

export interface SummaryContext extends RunContext {
  readonly summaryTopicId: string
  readonly summaryFigure: SummaryFigure
  readonly parentTopicFigure: () => TopicFigure
  readonly summaryTopicFigure: () => TopicFigure
}

export interface SummaryContentContext extends SummaryContext {
  readonly content: SummaryContent
}

export interface SummaryLineContext extends SummaryContentContext {
  /** Both in the coordinates of the body; `fillPath` is null for a shape without one. */
  readonly linePath: Path
  readonly fillPath: Path | null
}

/**
 * Extends the content context rather than the line context, so `linePath` and `fillPath` can't be
 * read from here.
 */
export interface SummaryBodyContext extends SummaryContentContext {
  readonly body: SummaryBody
}

export interface RelationshipContext extends RunContext {
  readonly relationshipId: string
  /** While the figure is being made, only the members made so far are there. */
  readonly relationshipFigure: RelationshipFigure
  readonly sourceEndFigure: () => RelationshipEndFigure
  readonly targetEndFigure: () => RelationshipEndFigure
}

export interface RelationshipReroutingContext extends RelationshipContext {
  readonly parameters: RelationshipReroutingParameters
  /** What the previous call of the same drag answered. */
  readonly previousResult: RelationshipRerouting | null
}

export interface RelationshipPreviewContext extends RelationshipContext {
  readonly preferredWidth: number
}

export interface ZoneContext extends RunContext {
  readonly zoneId: string
  /** While the figure is being made, only the members made so far are there. */
  readonly zoneFigure: ZoneFigure
}

export interface ZoneShapeContext extends ZoneContext {
  readonly size: Size
}

/**
 * Carries the path but not the `size` of `ZoneShapeContext`, which is a sibling and not a base.
 */
export interface ZoneBackgroundContext extends ZoneContext {
  readonly bodyBackgroundPath: Path
}

export interface ZoneBorderContext extends ZoneContext {
  readonly bodyBorderPath: Path
}

export interface ZoneTitleBackgroundContext extends ZoneContext {
  readonly titleBackgroundPath: Path
}
