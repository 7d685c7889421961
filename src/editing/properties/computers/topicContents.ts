/*
 * Reads and writes what selected topics carry beside their titles: labels, a link to another
 * topic, an attachment, audio notes and an equation. Each computer joins a collector that finds
 * the objects, a reader that takes a value from each of them, and a describer of the change. A
 * change doesn't touch the context it is given but returns another one with the changed sheet in
 * it. Attachments and audio notes are read-only here. Topic links and equations share the topic
 * with a web page's card, so writing either of them drops the card too.
 */
import type { SheetView } from '../../../document/views/sheetView'
import { ExtensionProviders } from '../../../document/vocabulary/extensionIds'
import type { TopicFigure } from '../../../layout/figures/topicFigure'
import { notesFromExtension } from '../../../toolkit/vocabulary/topicContent/extensionContents'
import {
  attachmentLinkFor,
  resourcePathOfAttachmentLink,
  topicIdOfTopicLink,
  topicLinkFor,
} from '../../../toolkit/vocabulary/topicContent/links'
import { audioNotesFromTopic } from '../../content/attachments'
import { dropTopicLinkPreview, removeTopicsImages, withoutLinkPreview } from '../../content/images'
import { isTopicLocked } from '../../context/lockedObjects'
import { plainTopicsOf } from '../../context/selections'
import { topicOf, topicsOf, updateTopics } from '../../context/sheetChanges'
import { selectedImageTopicFigures, selectedTopicFigures, selectedTopicFiguresWithSheetFigure } from '../kit/collectors'
import { makeAttributeWriter, topics } from '../kit/elementKinds'
import {
  makeCollectionChangeDescriber,
  makeObjectBasedPropertyComputer,
  makeValueChangeDescriber,
  makeValueCollector,
  readOnly,
} from '../kit/propertyComputer'

// What topics hold beside their titles. Each of these has a panel of its own.

export interface TopicLabels {
  readonly labels: readonly string[]
  readonly labelSortOrder: string | null
}

/** The order is the whole sheet's. */
export const computeTopicLabels = makeObjectBasedPropertyComputer(
  selectedTopicFiguresWithSheetFigure,
  makeValueCollector(
    ({ figure, sheetFigure }): TopicLabels => ({
      labels: figure.viewAttributes.sortedLabels,
      labelSortOrder: sheetFigure.modelAttributes.labelSortOrder,
    }),
    ({ labels }) => JSON.stringify(labels),
  ),
  makeCollectionChangeDescriber(selected => ({ labels, labelSortOrder }, context) => {
    const ids = selected.map(({ figure }) => figure.topicId)
    // The sort order goes on the sheet that updateTopics returns and not on context.sheet, so that
    // the result holds both changes.
    const sheet = updateTopics(context.sheet, ids, { labels }).asMutable().attrs({ labelSortOrder }).commit()
    return { ...context, sheet }
  }),
)

/** Null for a topic whose link leads elsewhere. Writing replaces any link, and takes a web page's card along. */
export const computeLinkedTopicIdForSelectedTopics = makeObjectBasedPropertyComputer(
  selectedTopicFigures,
  makeValueCollector(figure => topicIdOfTopicLink(figure.modelAttributes.href)),
  makeAttributeWriter(
    topics,
    (linkedId, { topicId }, { sheet }) => {
      // A topic that is gone from the sheet yields nothing here, and the attribute writer then
      // skips it.
      const topic = topicOf(sheet, topicId)
      // The href comes after the spread, so it wins over one that the spread attributes may hold.
      // Without a linked id the link is cleared.
      return topic && { ...withoutLinkPreview(topic), href: linkedId ? topicLinkFor(linkedId) : null }
    },
    figure => figure.extendedAttributes.isHrefMutable,
  ),
)

export const computeAttachmentFileForSelectedTopics = makeObjectBasedPropertyComputer(
  selectedTopicFigures,
  makeValueCollector(({ modelAttributes: { href, title } }) => {
    // The path comes from the link, but the file name is the topic's present title, so it changes
    // when the topic is renamed.
    const resourcePath = resourcePathOfAttachmentLink(href)
    return resourcePath === null ? null : { resourcePath, fileName: title }
  }),
  readOnly,
)

/** Needs no figure, and asks no locks. */
export const computeAudioNotesForSelectedTopics = makeObjectBasedPropertyComputer(
  ({ sheet, selection }) => topicsOf(sheet, plainTopicsOf(selection) ?? []),
  makeValueCollector(audioNotesFromTopic),
  readOnly,
)

export interface Equation {
  /** TeX. */
  readonly text: string
  /** A picture of it in the archive, for programs that can't typeset. */
  readonly fallbackImageResourcePath: string
}

/** Of selected topics or their pictures. Null removes an equation, and leaves every other picture alone. */
export const computeEquationForSelectedTopics = makeObjectBasedPropertyComputer(
  (context, options) => [...selectedTopicFigures(context, options), ...selectedImageTopicFigures(context, options)],
  makeValueCollector(equationOf),
  makeValueChangeDescriber(({ topicId, viewAttributes }) => {
    // While the picture is still loading, no change is offered for this topic.
    if (viewAttributes.isImageLoadingInProgress) return null
    return (equation, context, { lockedObjects }) =>
      isTopicLocked(topicId, lockedObjects)
        ? context
        : { ...context, sheet: withEquation(context.sheet, topicId, equation) }
  }),
)

/**
 * TeX alone is not enough: a topic whose image isn't an attachment reads as having no equation.
 */
function equationOf({ modelAttributes: { equation, imageSource } }: TopicFigure): Equation | null {
  const fallbackImageResourcePath = resourcePathOfAttachmentLink(imageSource)
  return equation && fallbackImageResourcePath !== null ? { text: equation.text, fallbackImageResourcePath } : null
}

function withEquation(sheet: SheetView, topicId: string, equation: Equation | null): SheetView {
  const topic = topicOf(sheet, topicId)
  if (!topic) return sheet
  // The stored extension is what tells an equation's picture from an ordinary one.
  const stored = notesFromExtension(topic.extensionBy(ExtensionProviders.Equation))
  if (!equation) return stored ? removeTopicsImages([topicId], sheet) : sheet

  // Card, TeX and picture are changed in one mutation, so a single commit holds them all.
  const mutation = dropTopicLinkPreview(topic).extensionBy(ExtensionProviders.Equation, {
    content: { content: equation.text },
  })
  // Other blanks around it make no other picture.
  if (stored?.text.trim() !== equation.text.trim()) {
    // With 'x^2' stored, writing 'x^2 ' updates the text but keeps the picture and the size it was
    // given. Writing 'x^3' brings the new picture, and clears width and height so that the old
    // picture's size isn't forced on it.
    const imageSource = attachmentLinkFor(equation.fallbackImageResourcePath)
    mutation.attrs({ imageSource, imageIsMathJaxImage: true, imageWidth: null, imageHeight: null })
  }
  return mutation.commit().ownerSheet
}
