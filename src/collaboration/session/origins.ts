/** The origin of all that the page itself writes into a shared document. Every other origin is a colleague's. */
export const LOCAL_ORIGIN = Symbol('crumb-editor')
