import type { SendEvent } from '../hostEvents'
import { $editable } from '../pageState'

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
  if (!editable || reasonsAgainstEditing.has('source')) setReason('source', !editable, send)
}

export const setNetworkReadOnly = (readOnly: boolean, send: SendEvent): void => setReason('network', readOnly, send)

/** While the assistant writes. */
export const setAiReadOnly = (readOnly: boolean, send: SendEvent): void => setReason('assistant', readOnly, send)
