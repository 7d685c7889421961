import { distinctUntilChanged, map, type Observable, takeWhile } from 'rxjs'
import { rememberingLast } from '../../basics/remembering'
import { makeDefaultRequestHandlerForMultiSelectMode } from '../../interaction/compositions/multiSelectHandler'
import type { RequestHandler } from '../../interaction/handling/requestHandler'
import type { SupportingViewComposer } from '../../interaction/handling/supportingViews'
import { withRichLinkOverlay } from '../linkPreviews/overlay/overlayTaps'
import { $editable, $isMultiSelectMode, $isPreparingMultiSelectMode } from '../pageState'
import { editRequestHandlerOptions } from './chainOptions'
import { makeEditableComposer, makeReadOnlyComposer } from './composerChains'
import { makeCollaborativeEditorRequestHandler } from './editingChain'
import { makeCollaborativeViewerWithFoldRequestHandler } from './readOnlyChain'

/** To be asked for every request: the mode may have changed since the last one. */
export function getEditRequestHandler(): RequestHandler {
  const { readOnly, multiSelect, editing } = requestHandlersOfPage()
  if (!$editable.value) return readOnly
  return $isMultiSelectMode.value || $isPreparingMultiSelectMode.value ? multiSelect : editing
}

const requestHandlersOfPage = rememberingLast(() => ({
  readOnly: withRichLinkOverlay(makeCollaborativeViewerWithFoldRequestHandler(editRequestHandlerOptions)),
  multiSelect: withRichLinkOverlay(makeDefaultRequestHandlerForMultiSelectMode(editRequestHandlerOptions)),
  editing: withRichLinkOverlay(makeCollaborativeEditorRequestHandler(editRequestHandlerOptions)),
}))

/** The composer of one viewer: that for reading until the map is editable for the first time, and the other for good. */
export function supportingViewComposersOfViewer(): Observable<SupportingViewComposer> {
  return $editable.pipe(
    distinctUntilChanged(),
    takeWhile(editable => !editable, true),
    map(editable => (editable ? makeEditableComposer() : makeReadOnlyComposer())),
  )
}
