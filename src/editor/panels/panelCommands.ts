import type { SendEvent } from '../hostEvents'
import { makeCatalogueCommands } from './catalogues'
import { makeFormatPanelCommands } from './formatPanel'
import { makeOutlineCommands } from './outlinePanel'
import { quickStyleCommands } from './quickStylePanel'
import { makeAttachmentCommands } from './topicContent/attachments'
import { makeEquationCommands } from './topicContent/equationPanel'
import { makeHyperlinkCommands } from './topicContent/hyperlinkPanel'
import { makeLabelCommands } from './topicContent/labelPanel'
import { markerPanelCommands } from './topicContent/markerPanel'
import { makeNotesCommands } from './topicContent/notesPanel'
import { makeTopicLinkCommands } from './topicContent/topicLinkPanel'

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
  ...makeLabelCommands(send),
  ...makeNotesCommands(send),
  ...makeTopicLinkCommands(send),
})
