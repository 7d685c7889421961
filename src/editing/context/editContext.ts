import type { Point } from '../../basics/geometry/point'
import type { SheetView } from '../../document/views/sheetView'
import type { RelationshipControlPointKind } from '../../layout/figures/relationshipRoute'
import type { PortableStyle } from '../styles/portableStyle'
import type { DragDropSession } from './dragDropSession'
import type { TextEditSession } from './textEditSession'

/** What every edit starts from and answers: a copy with other fields replaced, or the very record for no change. */
export interface EditContext {
  /** Every change yields a sheet of a new document; the old one stays valid for undo. */
  readonly sheet: SheetView
  readonly selection: Selection | null
  readonly pointerTarget: PointerTarget | null
  readonly editSession: EditSession | null
  /** The topic whose branch alone is shown. */
  readonly scopeTopicId?: string | null
  /** Hidden while a scope is set. */
  readonly hiddenFloatingTopics?: readonly string[] | null
  /** The thread whose badge was pressed last. */
  readonly selectedCommentThreadId?: string | null
  /** The style that was copied last. */
  readonly portableStyle?: PortableStyle
  /** For an edit that has ended a title: the sheet with what was typed there, which is an undo step apart. */
  readonly typedSheet?: SheetView
}

interface SelectionReveal {
  /** A new value brings the selection into view again, even if it is the same as before. */
  readonly revealRequestId?: string
  /** The first selected object goes to the middle of the viewport. */
  readonly centerOn?: boolean
  readonly noReveal?: boolean
}

/** Ids in the order in which they were selected. */
export type Selection = SelectionReveal &
  (
    | {
        /** Topics, or what belongs to them. */
        readonly kind: 'topics' | 'images' | 'embeds' | 'link-previews' | 'grid-cells'
        readonly topics: readonly string[]
      }
    | { readonly kind: 'boundaries'; readonly boundaries: readonly string[] }
    | { readonly kind: 'relationships'; readonly relationships: readonly string[] }
    | { readonly kind: 'matrix-heads'; readonly matrixTopicId: string; readonly secondaryHeads: readonly string[] }
    | { readonly kind: 'matrix-leading-head'; readonly matrixTopicId: string; readonly leadingHeadId: string }
    | { readonly kind: 'zones'; readonly zones: readonly string[] }
  )

interface ResizeHandle {
  /** The side or corner of the object, or the end of its range, that the handle moves. */
  readonly orientation: string
  readonly quickLiftingEnabled: boolean
}

/**
 * What lies under the pointer. With `quickLiftingEnabled` a touch drags it at once, without the long press that other
 * things ask for.
 */
export type PointerTarget =
  | { readonly kind: 'topic' | 'boundary' | 'relationship'; readonly id: string }
  | { readonly kind: 'zone-body' | 'zone-title' | 'zone-resize-handle' | 'zone-fold-button'; readonly id: string }
  | {
      readonly kind:
        | 'fold-button'
        | 'image'
        | 'notes'
        | 'info-button'
        | 'link-preview'
        | 'map-link-preview-open-button'
        | 'web-video-play-button'
        | 'task-priority'
        | 'task-card'
        | 'grid-cell'
        | 'embed'
        | 'embed-resize-handle'
        | 'chips-magic-plus-button'
        | 'chips-magic-link-button'
        | 'grid-action-button'
        | 'add-topic-child-button'
        | 'add-topic-sibling-button'
      readonly topicId: string
    }
  | (ResizeHandle & {
      readonly kind: 'topic-resize-handle' | 'image-resize-handle' | 'summary-resize-handle'
      readonly topicId: string
    })
  | { readonly kind: 'marker'; readonly id: string; readonly topicId: string }
  /** The label is null for the ellipsis of those that have no room. */
  | { readonly kind: 'label'; readonly topicId: string; readonly label: string | null }
  | { readonly kind: 'task-button'; readonly topicId: string; readonly presentation: string | null }
  | { readonly kind: 'matrix-cell'; readonly matrixTopicId: string; readonly cellId: string }
  /** What the button adds. */
  | { readonly kind: 'matrix-plus-button'; readonly matrixTopicId: string; readonly target: 'row' | 'column' }
  | { readonly kind: 'matrix-head'; readonly matrixTopicId: string; readonly secondaryHeadId: string }
  | { readonly kind: 'legend' }
  | { readonly kind: 'legend-item'; readonly markerId: string }
  | (ResizeHandle & { readonly kind: 'boundary-resize-handle'; readonly boundaryId: string })
  | { readonly kind: 'boundary-adding-title-button'; readonly boundaryId: string }
  | {
      readonly kind: 'relationship-control-point'
      readonly relationshipId: string
      readonly pointType: RelationshipControlPointKind
      /** Which of the flexible or virtual points; null for the other kinds. */
      readonly controlPointIdx: number | null
      readonly quickLiftingEnabled: boolean
    }
  | { readonly kind: 'custom'; readonly customKind: string; readonly data: Readonly<Record<string, unknown>> }

/** A session whose change has reached the sheet stays, `committed`, so that its last preview shows until the layout. */
export interface Committable {
  readonly committed?: boolean
}

export function isCommitted(session: EditSession | null): boolean {
  return session !== null && 'committed' in session && session.committed === true
}

/** The one interaction that runs on a sheet. Points are in content coordinates. */
export type EditSession =
  | TextEditSession
  | DragDropSession
  | RelationshipCreationSession
  | { readonly kind: 'custom'; readonly customKind: 'comment-creation' }
  | {
      readonly kind: 'custom'
      readonly customKind: 'comment-drag-drop'
      readonly data: {
        readonly commentThreadId: string
        readonly startPoint: Point
        readonly currentPoint: Point
        readonly possibleDrop?: { readonly topicId: string }
      }
    }
  | { readonly kind: 'capture'; readonly source: 'chips-magic-plus'; readonly sourceTopicId: string }

/** The person picks the two ends one after the other. */
export type RelationshipCreationSession = Committable & {
  readonly kind: 'relationship-creation'
  /** The end that was chosen first. */
  readonly sourceId: string | null
  readonly currentPoint: Point | null
  readonly prefersStraight?: boolean
  /** The ends may also be joined by a drag. */
  readonly allowsDragging?: boolean
}
