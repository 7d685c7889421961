/*
 * Decides which info buttons a topic gets, with one rule per type that looks at the topic's
 * attributes. Each rule becomes a layout extension, and merging them yields a chain in which a
 * type's hook asks the next one first and then adds its own type. The link rules share hrefOf and
 * linkPreviewOf, so that they judge the same link. One more hook in the chain keeps attachment
 * links from being changed.
 */
import { type LayoutExtensions, mergeLayoutExtensions } from '../layout/extensions/layoutExtensions'
import type { TopicContext } from '../layout/figures/topicContext'
import { hasNotesContent, InfoItemType, NotesDisplay } from '../toolkit/vocabulary/topicContent/infoItems'
import {
  effectiveLinkPreviewInfoFrom,
  hasLinkPreviewCardContent,
  hasPendingLinkPreview,
  isMapLinkPreviewInfo,
  type LinkPreviewInfo,
} from '../toolkit/vocabulary/topicContent/linkPreview'
import { isAttachmentLink, isFileLink, isNormalLink, isTopicLink } from '../toolkit/vocabulary/topicContent/links'

/** Gives a topic an info button of the type, or a share in the button for several, when the rule holds for it. */
export function defineInfoItemType(
  type: InfoItemType,
  isPresent: (context: TopicContext) => boolean,
): LayoutExtensions {
  return {
    topicExtensions: {
      extendedAttributes: {
        // When the rule fails, the list from next() is passed on untouched; an empty list instead
        // would lose the types of the rules further along the chain.
        availableInfoItemTypes: (context, next) => (isPresent(context) ? [...next(), type] : next()),
      },
    },
  }
}

/** What the info button of a topic can stand for: all that the topic carries and does not show itself. */
export function makeInfoItemTypeExtensions(): LayoutExtensions {
  // The order counts: a rule further down this list puts its type further forward, so a topic with
  // an attachment and notes gets note, then attachment.
  return mergeLayoutExtensions([
    defineInfoItemType(InfoItemType.AudioNote, ({ topicFigure }) => topicFigure.modelAttributes.audioNotes !== null),
    defineInfoItemType(InfoItemType.Attachment, context => isAttachmentLink(hrefOf(context))),
    defineInfoItemType(InfoItemType.FileLink, context => isFileLink(hrefOf(context))),
    defineInfoItemType(InfoItemType.TopicLink, context => isTopicLink(hrefOf(context))),
    defineInfoItemType(InfoItemType.MapLink, context => {
      if (!isNormalLink(hrefOf(context))) return false
      const preview = linkPreviewOf(context)
      // Once the card has content, the topic shows the map itself and needs no button for it.
      return isMapLinkPreviewInfo(preview) && !hasLinkPreviewCardContent(preview)
    }),
    defineInfoItemType(InfoItemType.WebLink, context => {
      if (!isNormalLink(hrefOf(context))) return false
      const preview = linkPreviewOf(context)
      // A page without a preview has its button, and so has one whose card is pending. Maps are
      // left out, or a pending map could count as both MapLink and WebLink.
      return preview === null || (hasPendingLinkPreview(preview) && !isMapLinkPreviewInfo(preview))
    }),
    defineInfoItemType(InfoItemType.Note, ({ topicFigure }) => {
      const { notes, notesDisplay } = topicFigure.modelAttributes
      return hasNotesContent(notes) && notesDisplay !== NotesDisplay.Block
    }),
    // A task has several properties to look up.
    defineInfoItemType(
      InfoItemType.Multiple,
      ({ topicFigure, sheetFigure }) =>
        topicFigure.modelAttributes.taskPresentation === 'planned-task' &&
        !sheetFigure.viewAttributes.topicTasksDisplayInTopicEnabled,
    ),
    attachmentsStayInPlace,
  ])
}

/**
 * Read when makeInfoItemTypeExtensions runs, so that function must not be called before this
 * constant has been set.
 */
const attachmentsStayInPlace: LayoutExtensions = {
  topicExtensions: {
    extendedAttributes: {
      // For an attachment the answer is false without asking next(); other links leave it to the
      // rest of the chain.
      isHrefMutable: (context, next) => !isAttachmentLink(hrefOf(context)) && next(),
    },
  },
}

function hrefOf({ topicFigure }: TopicContext): string | null {
  return topicFigure.modelAttributes.href
}

function linkPreviewOf({ topicId, topicFigure, input }: TopicContext): LinkPreviewInfo | null {
  const { linkPreviewInfo, href } = topicFigure.modelAttributes
  // The live preview is considered too, so the button can give way to a card that the topic
  // doesn't store yet.
  return effectiveLinkPreviewInfoFrom(input.linkPreviews?.get(topicId), linkPreviewInfo, href)
}
