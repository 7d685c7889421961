import { commandsRunning } from '../actions/actionTable'
import type { SendEvent } from '../hostEvents'
import { makeAttachmentCommands } from './attachments'
import { makeCatalogueCommands } from './catalogues'
import { makeEquationCommands } from './equationPanel'
import { makeFormatPanelCommands } from './formatPanel'
import { makeHyperlinkCommands } from './hyperlinkPanel'
import { makeLabelCommands } from './labelPanel'
import { markerPanelCommands } from './markerPanel'
import { makeNotesCommands } from './notesPanel'
import { makeOutlineCommands } from './outlinePanel'
import { quickStyleCommands } from './quickStylePanel'
import { makeTopicLinkCommands } from './topicLinkPanel'

/** The host draws its panels; the page says what they show, and what a change in them means. */
export const makePanelCommands = (send: SendEvent) => ({
  ...makeFormatPanelCommands(send),
  ...quickStyleCommands,
  ...makeOutlineCommands(send),
  ...markerPanelCommands,
  ...makeCatalogueCommands(send),
  ...makeEquationCommands(send),
  ...makeHyperlinkCommands(send),
  ...makeAttachmentCommands(send),
  ...commandsRunning('PlayWebVideo', 'OpenAttachment'),
  ...makeLabelCommands(send),
  ...makeNotesCommands(send),
  ...makeTopicLinkCommands(send),
})
