import {
  computeAttachmentFileForSelectedTopics,
  computeAudioNotesForSelectedTopics,
} from '../../../editing/properties/computers/topicContents'
import { getResName } from '../../../toolkit/bridge/resources'
import type { Action } from '../../actions/runOperations'
import type { CommandHandlers } from '../../commands/commandTable'
import type { SendEvent } from '../../hostEvents'
import { requireEditor } from '../../pageState'
import { currentProperty, propertyIn } from '../currentProperty'

// The files that topics hold are shown and played by the host.

export const makeAttachmentCommands = (
  send: SendEvent,
): Pick<CommandHandlers, 'PreviewAttachment' | 'PlayAudioNote'> => ({
  PreviewAttachment() {
    const file = currentProperty(computeAttachmentFileForSelectedTopics)?.value
    if (file) send('ShowPreview', { res: getResName(file.resourcePath), title: file.fileName })
  },
  PlayAudioNote(payload) {
    const topicIds = payload?.topicId ? [payload.topicId] : undefined
    const resourcePath = currentProperty(computeAudioNotesForSelectedTopics, topicIds)?.value?.resourcePath
    if (resourcePath) send('OnPlayAudioNote', { resourcePath })
  },
})

/** Only an attached map can be opened. */
export const makeExecutorForOpenAttachment: Action = value => {
  const file = propertyIn(value, computeAttachmentFileForSelectedTopics)?.value
  if (!file?.resourcePath.endsWith('.korva')) return null
  return () =>
    requireEditor().send('OnOpenAttachment', { resourceName: getResName(file.resourcePath), fileName: file.fileName })
}
