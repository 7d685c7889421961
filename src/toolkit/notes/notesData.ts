/** A topic's notes as they are stored. Rich text has had several forms; a record may hold any of them, or none. */
export interface NotesData {
  /** The current form. */
  readonly realHTML?: { readonly content?: string }
  /** Written beside the current form, and the last resort when reading. */
  readonly plain?: { readonly content?: string }
  /** An older form: the operations of a rich-text delta. */
  readonly ops?: { readonly ops?: readonly unknown[] }
  /** The form of the legacy desktop format. */
  readonly html?: { readonly content?: { readonly paragraphs?: readonly (LegacyNoteParagraph | null)[] } }
}

/** Notes as they are written today. */
export interface LatestNotesData {
  readonly realHTML: { readonly content: string }
  readonly plain: { readonly content: string }
}

/** A paragraph of a legacy note, or an item in one: a text (empty for a line break), a picture, a group or a link. */
export type LegacyNoteParagraph = { readonly style?: LegacyNoteStyle } & (
  | { readonly text: string }
  | { readonly image: string }
  | { readonly spans: readonly (LegacyNoteParagraph | null)[]; readonly href?: string }
)

export interface LegacyNoteStyle {
  /** By "fo:" and the name of a CSS property. */
  readonly properties?: Readonly<Record<string, string>>
}
