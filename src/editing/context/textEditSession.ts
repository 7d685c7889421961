import type { TitleSpan } from '../../document/repository/elements'
import type { TextStyle } from '../../layout/style/text/textStyles'
import type { TextRange } from '../../toolkit/text/textRange'
import type { Committable, EditSession } from './editContext'

/** A title is being edited in its place. */
export type TextEditSession = Committable & {
  readonly kind: 'text-edit'
  readonly text: string
  /** Absent where a title has no styled runs. */
  readonly attributedText?: readonly TitleSpan[]
  /** What the person has set for the whole title. */
  readonly defaultAttributes?: TextStyle
  /** Whether the text has been changed. */
  readonly edited?: boolean
  readonly selection?: TextRange | null
  readonly revealsTextInput?: boolean
} & (
    | { readonly source: 'topic-title'; readonly topicId: string }
    | { readonly source: 'boundary-title'; readonly boundaryId: string }
    | { readonly source: 'relationship-title'; readonly relationshipId: string }
    | { readonly source: 'zone-title'; readonly zoneId: string }
    | { readonly source: 'matrix-head'; readonly matrixTopicId: string; readonly secondaryHeadId: string }
    | { readonly source: 'matrix-leading-head'; readonly matrixTopicId: string; readonly leadingHeadId: string }
    | { readonly source: 'legend-item'; readonly markerId: string }
  )

export function isZoneTitleTextEditSession(session: EditSession | null): boolean {
  return session?.kind === 'text-edit' && session.source === 'zone-title'
}

/** The caret or the selected range inside the edited text. */
export function textSelectionOfEditSession(session: EditSession | null): TextRange | null {
  return session?.kind === 'text-edit' ? (session.selection ?? null) : null
}
