export type DeserializationWarningCode =
  | 'INVALID_FIELD'
  | 'MISSING_ID'
  | 'SYNTHESIZED_ROOT'
  | 'INVALID_COMPOSITE'
  | 'DROPPED_ELEMENT'
  | 'INVALID_ATTRIBUTED_TITLE'
  | 'INVALID_TEXT'

/** One value of a document's content that could not be read and was dropped or replaced. */
export interface DeserializationWarning {
  readonly code: DeserializationWarningCode
  /** The element that held the value. */
  readonly ownerId?: string
  /** The key of the value, with a path for nested places: "children.attached", "labels[0]". */
  readonly field?: string
  readonly droppedValue?: unknown
}

export interface DeserializeOptions {
  /** Called with the id of every element, in reading order. */
  readonly idRegister?: (id: string) => void
  readonly onWarning?: (warning: DeserializationWarning) => void
}
