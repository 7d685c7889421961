/*
 * Hands the host's clipboard and drop commands to the functions that carry them out, and has the
 * disabled actions updated where those don't do it themselves.
 */
import type { CommandHandlers } from '../commands/commandTable'
import { emitDisabledActionsUpdate } from '../pageState'
import { updatePortableStyle } from './copiedStyle'
import { replayDragEvent, replayNativeDrop } from './externalDrops'
import { importSharedPastePayload, syncFromNative } from './pageClipboard'
import { importResourcesFinished } from './resourceImport'

/** What comes into the map, and goes out of it, by the clipboard and by drops. */
export const clipboardCommands = {
  SyncClipboard(content) {
    syncFromNative(content)
    emitDisabledActionsUpdate()
  },
  // The update waits until the copy has been read, since fragment and items change only then.
  ImportSharedPastePayload: payload => void importSharedPastePayload(payload).then(emitDisabledActionsUpdate),
  ImportPortableStyle: ({ content }) => updatePortableStyle(JSON.parse(content)),
  NativeExternalDrop: replayNativeDrop,
  OnDragEvent: replayDragEvent,
  ImportResourcesFinished: ({ id, details }) => importResourcesFinished(id, details),
} satisfies Partial<CommandHandlers>
