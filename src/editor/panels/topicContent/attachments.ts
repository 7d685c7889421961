/*
 * Finds the file or picture that the selected topics hold and tells the host to show, play or open
 * it. The two commands compute the property from the shown sheet when they are called. The two
 * actions work from the state value handed to them and return null where they don't apply,
 * otherwise a function that does the sending.
 */
import { topicsOf } from '../../../editing/context/sheetChanges'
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
    // Undefined leaves the choice to the selection; a given topic takes its place.
    const topicIds = payload?.topicId ? [payload.topicId] : undefined
    const resourcePath = currentProperty(computeAudioNotesForSelectedTopics, topicIds)?.value?.resourcePath
    if (resourcePath) send('OnPlayAudioNote', { resourcePath })
  },
})

/** Only an attached map can be opened. */
export const makeExecutorForOpenAttachment: Action = value => {
  const file = propertyIn(value, computeAttachmentFileForSelectedTopics)?.value
  // Without a file the chain gives undefined, so that case ends here too.
  if (!file?.resourcePath.endsWith('.korva')) return null
  return () =>
    requireEditor().send('OnOpenAttachment', { resourceName: getResName(file.resourcePath), fileName: file.fileName })
}

/** Only a single picture is shown. */
export const makeExecutorForPreviewImage: Action = ({ sheet, selection }) => {
  if (selection?.kind !== 'images' || selection.topics.length !== 1) return null
  const [topic] = topicsOf(sheet, selection.topics)
  if (!topic?.imageSource) return null
  const res = getResName(topic.imageSource)
  // An empty title also falls back to the resource name, which ?? would not do.
  return () => requireEditor().send('ShowPreview', { res, title: topic.title || res })
}
