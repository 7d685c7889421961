// Who has written a transaction. Every other origin is a colleague's.

/** What the page itself writes: the person's own edits, and its upkeep. */
export const DEFAULT_LOCAL_ORIGIN = Symbol('crumb-editor')

/** One patch of the assistant. */
export class ChatbotOrigin {
  constructor(
    readonly toolCallID: string,
    /** By this the host asks to take it back. */
    readonly undoStackItemID: string,
  ) {}
}
