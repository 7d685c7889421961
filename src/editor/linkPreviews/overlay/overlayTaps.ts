import { type Point, pointOf } from '../../../basics/geometry/point'
import type { EditRequest } from '../../../editing/context/editRequest'
import type { RequestHandler } from '../../../interaction/handling/requestHandler'

/** What an overlay makes of taps. Points are in sheet coordinates; true says that the editor isn't to see the tap. */
export interface OverlayTaps {
  /** Retries a failure, or starts an embed and hands it the pointer. */
  handleTap(point: Point): boolean
  ownsPoint(point: Point): boolean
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
    const isTaken =
      (request.kind === 'singleTap' && overlay?.handleTap(pointOf(request))) ||
      (request.kind === 'doubleTap' && overlay?.ownsPoint(pointOf(request)))
    if (!isTaken) return handler(request, context, options)
    markRichLinkOverlayConsumed(request)
    return context
  }
}
