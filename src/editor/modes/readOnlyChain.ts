/*
 * Builds the request handler for a map that can be looked at but not changed. Aiming finds what
 * lies under the pointer, the tap handlers then fold a branch or call back with what to open, and
 * the last one closes edit sessions. What the page gives no callback for is left out of the chain.
 */
import { filterNonNullable } from '../../basics/existence'
import { isCommitted } from '../../editing/context/editContext'
import {
  makeHitTesterForTopicInfoButton,
  makeRequestHandlerForOpeningTopicInfoBySingleTapping,
} from '../../interaction/contents/infoButtons'
import { makeHitTesterForTopicMapLinkPreviewOpenButton } from '../../interaction/contents/linkCards'
import {
  type HitTest,
  makeExtendedHitTester,
  makeRequestHandlerForHitTestingByAiming,
} from '../../interaction/handling/hitTesting'
import { chainRequestHandlers, type RequestHandler } from '../../interaction/handling/requestHandler'
import {
  makeHitTesterForTopicBranchFoldButton,
  makeRequestHandlerForTogglingTopicBranchStateBySingleTappingBranchFoldButton,
} from '../../interaction/topics/foldButtons'
import {
  makeRequestHandlerForOpeningTopicLinkPreviewByDoubleTappingCard,
  makeRequestHandlerForOpeningTopicMapLinkPreviewByTappingOpenButtonWithoutSelecting,
} from '../linkPreviews/openingLinks'
import type { EditRequestHandlerOptions } from './chainOptions'

/** A map that may only be read still folds, and opens what its topics link to. Of edit sessions it keeps only an open title. */
export function makeCollaborativeViewerWithFoldRequestHandler(options: EditRequestHandlerOptions): RequestHandler {
  const { onOpenTopicInfo } = options
  // The order is that of the chain, with the closing of sessions at the end. A callback that is
  // not given leaves an undefined entry, which has to be filtered out before chaining.
  const handlers = [
    makeRequestHandlerForHitTestingByAiming(makeViewerHitTester(options)),
    makeRequestHandlerForTogglingTopicBranchStateBySingleTappingBranchFoldButton(),
    onOpenTopicInfo && makeRequestHandlerForOpeningTopicInfoBySingleTapping(onOpenTopicInfo),
    ...makeViewerLinkPreviewRequestHandlers(options),
    endEditSession,
  ]
  return chainRequestHandlers(filterNonNullable(handlers))
}

/**
 * The button that opens a link preview becomes a target only if there is a callback for it, in
 * step with the handlers below.
 */
function makeViewerHitTester({ onOpenTopicLinkPreview }: EditRequestHandlerOptions): HitTest {
  const testers = [
    makeHitTesterForTopicBranchFoldButton(),
    makeHitTesterForTopicInfoButton(),
    onOpenTopicLinkPreview && makeHitTesterForTopicMapLinkPreviewOpenButton(),
  ]
  return makeExtendedHitTester(filterNonNullable(testers))
}

function makeViewerLinkPreviewRequestHandlers({ onOpenTopicLinkPreview }: EditRequestHandlerOptions): RequestHandler[] {
  if (!onOpenTopicLinkPreview) return []
  return [
    makeRequestHandlerForOpeningTopicLinkPreviewByDoubleTappingCard(onOpenTopicLinkPreview),
    makeRequestHandlerForOpeningTopicMapLinkPreviewByTappingOpenButtonWithoutSelecting(onOpenTopicLinkPreview),
  ]
}

/** A title that is open stays so until somebody leaves it: this mode may last but a moment. */
const endEditSession: RequestHandler = ({ kind }, context) => {
  const { editSession } = context
  // A session counts as typing while it edits text and is not yet committed.
  const isTyping = editSession?.kind === 'text-edit' && !isCommitted(editSession)
  // Any other session ends with the next request of whatever kind, even an aim. Typing survives an
  // aim but ends with a press, a finish or a cancel.
  const isLeft = !isTyping || kind === 'reach' || kind === 'finish' || kind === 'cancel'
  // Closing touches nothing but the session, so the sheet is not written here. With nothing to
  // close the same context object goes back.
  return editSession && isLeft ? { ...context, editSession: null } : context
}
