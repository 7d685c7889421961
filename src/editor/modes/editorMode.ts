import { keepTypedTitle } from '../actions/selectTopic'
import type { SendEvent } from '../hostEvents'
import { $editable, currentEditor } from '../pageState'

// The map may be edited while nothing stands in the way. Each of the three reasons comes and goes by itself.

type Reason = 'source' | 'network' | 'assistant'

const reasonsAgainstEditing = new Set<Reason>()

function setReason(reason: Reason, applies: boolean, send: SendEvent): void {
  if (applies) reasonsAgainstEditing.add(reason)
  else reasonsAgainstEditing.delete(reason)
  const editable = reasonsAgainstEditing.size === 0
  $editable.next(editable)
  send('SetEditorMode', { editable })
}

/** What the source of the document allows: the host, a static share, the connection to collaborators. */
export const setEditorMode = (editable: boolean, send: SendEvent): void => setReason('source', !editable, send)

/** The same for a document that is about to be shown: what the source of the one before allowed holds no longer. */
export function setModeOfDocument(editable: boolean, send: SendEvent): void {
  if (!editable || reasonsAgainstEditing.has('source')) setEditorMode(editable, send)
}

/** What was typed until now counts as edited before: the host may take the map over as it is, or an assistant go on. */
function setReasonOfHost(reason: Reason, applies: boolean, send: SendEvent): void {
  if (applies && $editable.value && currentEditor()) keepTypedTitle()
  setReason(reason, applies, send)
}

export const setNetworkReadOnly = (readOnly: boolean, send: SendEvent): void =>
  setReasonOfHost('network', readOnly, send)

/** While the assistant writes. */
export const setAiReadOnly = (readOnly: boolean, send: SendEvent): void => setReasonOfHost('assistant', readOnly, send)
