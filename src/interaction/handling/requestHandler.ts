import { type EditContext, isCommitted } from '../../editing/context/editContext'
import type { EditRequest } from '../../editing/context/editRequest'
import type { ExecutorOptions } from '../../editing/context/executor'
import type { LayoutInstruments } from '../../layout/engine/instruments'
import type { LayoutInput } from '../../layout/engine/layoutInput'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'

/** Says what an input means. One that isn't concerned answers the very context it was given. */
export type RequestHandler = (
  request: EditRequest,
  context: EditContext,
  options: RequestHandlingOptions,
) => EditContext

/** The options of commands, and what gestures need besides. */
export type RequestHandlingOptions = ExecutorOptions & {
  /** 1 when absent. */
  readonly zoomScale?: number
  readonly layoutInput?: LayoutInput
  readonly layoutExtensions?: LayoutExtensions
  readonly layoutInstruments?: LayoutInstruments
  readonly shouldShowGuidelineForMovingTopics?: boolean
  readonly isFocused?: boolean
  readonly isZooming?: boolean
}

/** Every handler sees every request, and what the handlers before it made of it. */
export function chainRequestHandlers(handlers: readonly RequestHandler[]): RequestHandler {
  return (request, context, options) => handlers.reduce((before, handle) => handle(request, before, options), context)
}

/** Takes the last preview of a finished gesture away once the layout shows its result. */
export function makeRequestHandlerForFinishingCommittedEditSession(): RequestHandler {
  return (request, context) =>
    request.kind === 'layout' && isCommitted(context.editSession) ? { ...context, editSession: null } : context
}
