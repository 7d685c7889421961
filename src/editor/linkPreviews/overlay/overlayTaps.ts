import { type Point, pointOf } from '../../../basics/geometry/point'
import type { EditRequest } from '../../../editing/context/editRequest'
import type { RequestHandler } from '../../../interaction/handling/requestHandler'

/** What an overlay makes of taps. True says that the editor isn't to see the tap. */
export interface OverlayTaps {
  /** Comes first. What the press does, such as ending a title, may move the map before the tap is told. */
  press(pointInSheet: Point): void
  /** The press was a tap, and perhaps the first of two. */
  noteTap(): void
  /** Retries a pressed failure, or starts a pressed embed and hands it the pointer. */
  handleTap(): boolean
  /** Does the same, and gives the page the keys. */
  handleDoubleTap(): boolean
}

const overlayBySheetId = new Map<string, OverlayTaps>()
const consumedRequests = new WeakSet<EditRequest>()

/** Answers what ends the registration. */
export function registerRichLinkOverlay(sheetId: string, overlay: OverlayTaps): () => void {
  overlayBySheetId.set(sheetId, overlay)
  return () => {
    if (richLinkOverlayOf(sheetId) === overlay) overlayBySheetId.delete(sheetId)
  }
}

export const richLinkOverlayOf = (sheetId: string): OverlayTaps | null => overlayBySheetId.get(sheetId) ?? null

/** The host hears nothing of such a tap. */
export const didRichLinkOverlayConsume = (request: EditRequest): boolean => consumedRequests.has(request)

const markRichLinkOverlayConsumed = (request: EditRequest): void => void consumedRequests.add(request)

/** Offers taps to the sheet's overlay first. */
export function withRichLinkOverlay(handler: RequestHandler): RequestHandler {
  return (request, context, options) => {
    const overlay = richLinkOverlayOf(context.sheet.id)
    if (request.kind === 'reach') overlay?.press(pointOf(request))
    if (request.kind === 'tap') overlay?.noteTap()
    const isTaken =
      (request.kind === 'singleTap' && overlay?.handleTap()) ||
      (request.kind === 'doubleTap' && overlay?.handleDoubleTap())
    if (!isTaken) return handler(request, context, options)
    markRichLinkOverlayConsumed(request)
    return context
  }
}
