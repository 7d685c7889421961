// Who has written a transaction. Every other origin is a colleague's.

/** The person's own edits. */
export const DEFAULT_LOCAL_ORIGIN = Symbol('crumb-editor')

/** What the page writes of its own accord, which is no step that anybody could take back. */
export const UNTRACKED_ORIGIN = Symbol('crumb-upkeep')

/** One patch of the assistant. */
export class ChatbotOrigin {
  constructor(
    readonly toolCallID: string,
    /** By this the host asks to take it back. */
    readonly undoStackItemID: string,
  ) {}
}
