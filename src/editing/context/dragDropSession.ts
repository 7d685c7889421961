import type { Point } from '../../basics/geometry/point'
import type { Rect } from '../../basics/geometry/rect'
import type { RectSide } from '../../basics/geometry/rectSide'
import type { Vector } from '../../basics/geometry/vector'
import type { TopicDrop } from '../../layout/figures/branch'
import type { RelationshipControlPointKind, RelationshipRerouting } from '../../layout/figures/relationshipRoute'
import type { Committable, EditSession, Selection } from './editContext'

/** Something is dragged, or resized by one of its handles. `possibleDrop` is what a drop now would do; null: nothing. */
export type DragDropSession = Committable & { readonly kind: 'drag-drop'; readonly currentPoint: Point } & (
    | ({ readonly startPoint: Point } & (
        | TopicDrag
        | SelectionBox
        | TopicResize
        | ImageResize
        | ImageMove
        | BoundaryResize
        | SummaryResize
        | RelationshipPointDrag
        | MatrixHeadsDrag
        | { readonly source: 'legend' }
        | ({ readonly source: 'zone' } & Snapping)
      ))
    | ExternalItemsDrag
  )

type TopicDrag = Snapping & {
  readonly source: 'topic'
  /** Without those that an ancestor takes along. */
  readonly sourceTopics: readonly string[]
  /** The topic that the drag started on; it decides what a drop can be. */
  readonly primaryTopicId: string
  readonly shouldCopy?: boolean
  readonly possibleDrop?: 'freePosition' | 'detach' | TopicDrop | null
  /** The zone that detached topics join. */
  readonly zoneTarget?: string | null
}

interface Snapping {
  readonly snapTargets?: readonly SnapCandidate[] | null
  /** What snapping adds to the pointer's way. */
  readonly snapOffset?: Vector | null
}

/** A point of the dragged topics that could line up with one of another object, horizontally or vertically. */
export interface SnapCandidate {
  readonly sourceBounds: Rect
  readonly sourcePoint: Point
  readonly targetId: string
  readonly targetType: 'topic' | 'zone'
  readonly targetTopicId: string | null
  readonly targetBounds: Rect
  readonly targetPoint: Point
  /** One of its coordinates is 0. */
  readonly snapOffset: Vector
}

type SelectionBox = { readonly originalSelection: Selection | null } & (
  | { readonly source: 'none' }
  | { readonly source: 'topic-box-selection-within-zone'; readonly zoneId: string }
)

interface TopicResize {
  readonly source: 'topic-resize-handle'
  readonly sourceTopicId: string
  readonly orientation: 'left' | 'right'
  readonly newTopicNodeBounds: Rect
}

interface ImageResize {
  readonly source: 'image-resize-handle'
  readonly sourceTopicId: string
  readonly orientation: string
  readonly newImageBounds: Rect
}

interface ImageMove {
  readonly source: 'image'
  readonly sourceTopicId: string
  readonly possibleDrop: ImageDrop | null
}

export type ImageDrop =
  'forbidden' | 'detached' | { readonly targetTopicId: string; readonly targetImagePlacement: RectSide }

/** Which end of its range an object is resized at. */
interface RangeEnd {
  readonly orientation: 'start' | 'end'
}

type BoundaryResize = RangeEnd & {
  readonly source: 'boundary-resize-handle'
  readonly sourceBoundaryId: string
  readonly newBoundaryBounds: Rect
}

type SummaryResize = RangeEnd & {
  readonly source: 'summary-resize-handle'
  readonly sourceTopicId: string
  readonly newSummaryContentBounds: Rect
}

interface RelationshipPointDrag {
  readonly source: 'relationship-control-point'
  readonly sourceRelationshipId: string
  readonly sourcePointType: RelationshipControlPointKind
  readonly sourceControlPointIdx: number | null
  readonly possibleDrop: (RelationshipRerouting & { readonly sourceId: string; readonly targetId: string }) | null
}

interface MatrixHeadsDrag {
  readonly source: 'matrix-heads'
  readonly sourceMatrixTopicId: string
  readonly sourceSecondaryHeads: readonly string[]
  /** Where the heads would be inserted. */
  readonly possibleDrop: number | null
}

/** Items from outside the page, over a topic that takes them or over a place between topics. */
type ExternalItemsDrag = { readonly source: 'external-items' } & (
  | { readonly targetTopic: string; readonly targetDrop: null }
  | { readonly targetTopic: null; readonly targetDrop: TopicDrop | null }
)

/** A drag that selects and moves nothing. */
export function isFreeDragDropSession(session: EditSession | null): boolean {
  return (
    session?.kind === 'drag-drop' && (session.source === 'none' || session.source === 'topic-box-selection-within-zone')
  )
}
