/** Of what the page itself writes: the edits of the person and of his assistant, and its upkeep. */
export const DEFAULT_LOCAL_ORIGIN = Symbol('crumb-editor')
