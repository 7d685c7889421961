/*
 * Carries out one tool result and says whether it landed, or why not. A result either switches the
 * sheet, brings a finished patch, or asks for a topic's decoration, for which a patch is made
 * here. Both kinds of patch go to the adapter together with the guard, which runs once at the
 * start and again right before the write. Errors thrown on the way become reasons for dropping the
 * result.
 */
import { doesExist } from '../../basics/existence'
import { isRawObject, type RawObject } from '../../basics/rawJson'
import type { CoEditor } from '../editorPort'
import type { ChatbotDropReason, ChatbotOutcome, ChatbotToolResult } from '../hostMessages'
import type { DocumentSync } from '../session/documentSync'
import type { ChatbotAdapter } from './chatbotAdapter'
import { makeCloudChatbotAdapter } from './cloudAdapter'
import { makeLocalChatbotAdapter } from './localAdapter'
import type { LocalUndoAnchors } from './localUndoAnchors'
import { ChatbotCommitRefused } from './patchErrors'
import type { UncheckedPatch } from './patchPreflight'
import { makeTopicDecorationPatch, parseTopicDecorationAction } from './topicDecoration'

/** What the assistant worked on when a command arrived. */
export interface ChatbotTarget {
  readonly editor: CoEditor
  /** Null unless the map is co-edited. */
  readonly sync: DocumentSync | null
  /** False once another map is shown, or its co-editing has begun or ended. */
  isCurrent(): boolean
}

/** The newest form of results that the page understands. */
const CHATBOT_PROTOCOL_VERSION = 2

/**
 * Adapters keep state between commands, such as the time of the last write or the client id, so
 * each map has to get the same one again. The weak keys let them go together with the map.
 */
const adapters = new WeakMap<object, ChatbotAdapter>()

export function chatbotAdapterFor({ editor, sync }: ChatbotTarget, anchors: LocalUndoAnchors): ChatbotAdapter {
  // The sync comes first as the key, so an editor whose co-editing begins gets another adapter.
  // The anchors matter only when a local one is made.
  const adapter =
    adapters.get(sync ?? editor) ?? (sync ? makeCloudChatbotAdapter(sync) : makeLocalChatbotAdapter(editor, anchors))
  adapters.set(sync ?? editor, adapter)
  return adapter
}

export async function applyChatbotToolResult(
  result: ChatbotToolResult,
  target: ChatbotTarget,
  adapter: ChatbotAdapter,
): Promise<ChatbotOutcome> {
  const { toolCallId, details, stagedResources, commitDeadlineEpochMs: deadline } = result
  // A result that arrives exactly at its deadline still passes, and one without a number has no
  // limit.
  function guard(): void {
    if (!target.isCurrent()) throw new ChatbotCommitRefused('DocumentChanged')
    if (typeof deadline === 'number' && Date.now() > deadline) throw new ChatbotCommitRefused('ApplyTimeout')
  }

  async function apply(details: RawObject): Promise<ChatbotOutcome> {
    const action = isRawObject(details.clientAction) ? details.clientAction : {}
    // Decided before the version is looked at, so switching works for newer results too. A sheet
    // that is shown already counts as landed.
    if (action.type === 'switch_sheet') {
      const isShown = isRawObject(action.payload) && showSheet(target.editor, action.payload.sheetId)
      return isShown ? { landed: true } : dropped('ApplyFailed')
    }
    const { protocolVersion, rolledBack, documentPatch, patchElements } = details
    if (typeof protocolVersion === 'number' && protocolVersion > CHATBOT_PROTOCOL_VERSION)
      return dropped('VersionTooNew')
    if (rolledBack === true) return dropped('ApplyFailed')
    // A patch goes before the client action: with both present, the decoration isn't looked at.
    if (doesExist(documentPatch)) return land({ documentPatch, patchElements })
    if (action.type !== 'set_topic_decoration') return dropped('UnsupportedChannel')
    const decoration = parseTopicDecorationAction(action.payload)
    // Further staged resources are ignored.
    const picture = stagedResources?.[0]
    if (!decoration || !picture) return dropped('ApplyFailed')
    return land(makeTopicDecorationPatch(adapter.currentContent(), decoration, `zuq:resources/${picture}`))
  }

  async function land(patch: UncheckedPatch): Promise<ChatbotOutcome> {
    const undoItemId = await adapter.applyPatch(patch, toolCallId, guard)
    // A change that left no step of its own lands without an id.
    return { landed: true, ...(undoItemId !== null && { undoItemId }) }
  }

  try {
    // Before the look at the details, so that a late result is reported as late and not as failed.
    guard()
    if (!isRawObject(details)) return dropped('ApplyFailed')
    const outcome = await apply(details)
    // After the patch, which may have added this very sheet. An id that fits none is passed over,
    // and the map may have changed during the write.
    if (outcome.landed && target.isCurrent()) showSheet(target.editor, details.focusSheetId)
    return outcome
  } catch (error) {
    // A refusal is an expected end with its own reason, so it isn't logged as an error.
    if (error instanceof ChatbotCommitRefused) return dropped(error.reason)
    console.error('[chatbot] apply dropped', toolCallId, error)
    return dropped('ApplyFailed')
  }
}

const dropped = (dropReason: ChatbotDropReason): ChatbotOutcome => ({ landed: false, dropReason })

/** False for what is no sheet of the document. */
function showSheet({ $doc, $currentSheetId, switchSheet }: CoEditor, id: unknown): boolean {
  const sheet = $doc.value.sheets.find(each => each.id === id)
  if (sheet && sheet.id !== $currentSheetId.value) switchSheet(sheet.id)
  return sheet !== undefined
}
