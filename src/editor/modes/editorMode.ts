import { endEditSession } from '../actions/selectTopic'
import { sendEvent } from '../hostEvents'
import { $editable, currentEditor } from '../pageState'

// The map may be edited while nothing stands in the way. Each of the three reasons comes and goes by itself.

const reasonsAgainstEditing = new Set<'source' | 'network' | 'assistant'>()

function setReason(reason: 'source' | 'network' | 'assistant', applies: boolean): void {
  if (applies) reasonsAgainstEditing.add(reason)
  else reasonsAgainstEditing.delete(reason)
  const editable = reasonsAgainstEditing.size === 0
  $editable.next(editable)
  sendEvent('SetEditorMode', { editable })
}

/** The same for the document that is shown now. A title that is being typed is kept: nobody could commit it later. */
function setReasonNow(...[reason, applies]: Parameters<typeof setReason>): void {
  if (applies && $editable.value && currentEditor()) endEditSession()
  setReason(reason, applies)
}

/** What the source of the document allows: the host, a static share, the connection to collaborators. */
export const setEditorMode = (editable: boolean): void => setReasonNow('source', !editable)

/** The same for a document that is about to be shown: what the source of the one before allowed holds no longer. */
export function setModeOfDocument(editable: boolean): void {
  if (!editable || reasonsAgainstEditing.has('source')) setReason('source', !editable)
}

export const setNetworkReadOnly = (readOnly: boolean): void => setReasonNow('network', readOnly)

/** While the assistant writes. */
export const setAiReadOnly = (readOnly: boolean): void => setReasonNow('assistant', readOnly)
