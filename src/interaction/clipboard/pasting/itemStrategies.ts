/*
 * Choosers look through the clipboard's items and answer null when none of them fit. Otherwise
 * they answer a strategy that holds on to what was found, and its steps run later: `initialize`
 * brings in files or ends a running edit, then either `mutate` changes a target or `create` builds
 * new topics. Where a strategy has both, selected topics get `mutate`, while zones and floating
 * topics get `create`.
 */
import { haveMarkersChanged, markerListMergerFor } from '../../../editing/content/markers'
import { updateTopics } from '../../../editing/context/sheetChanges'
import { interrupted } from '../../../editing/titles/inPlaceEditing'
import { isAttachmentLink } from '../../../toolkit/vocabulary/topicContent/links'
import { type FileItem, fileItemsOf, isImageItem, urlsOfUriList } from '../formats/clipboardItems'
import { ensurePortableCustomMarkers, portableCustomMarkersFromClipboard } from '../formats/customMarkers'
import { FragmentAttribute, fragmentAttributesOf } from '../formats/htmlFragments'
import { newTopic, topicForFile, withImageFile, withLink } from '../topicsOfItems'
import {
  endingEdit,
  importing,
  type PasteContext,
  type PasteStrategy,
  type PasteStrategyChooser,
} from './pasteStrategy'

// Markers, files and links. Each goes onto the target where it can, and else onto a topic of its own.

export const pasteStrategyForMarkers: PasteStrategyChooser = ({ items, saveResourceFromDataUrl }, options) => {
  const markerIds = fragmentAttributesOf(items, FragmentAttribute.MarkerId)
  if (markerIds.length === 0) return null
  const merge = markerListMergerFor(options.shouldReplaceMarker)
  return {
    initialize: context =>
      ensurePortableCustomMarkers(context, portableCustomMarkersFromClipboard(items), saveResourceFromDataUrl),
    create: () => ({ topics: [newTopic({ markers: merge([], markerIds) })] }),
    mutate(topic) {
      const markers = merge(topic.markers, markerIds)
      const { ownerSheet } = topic
      // Answering the topic's own sheet says that nothing changed: `applyPasteStrategyToTopics`
      // compares sheets by identity, and then hands back the context as it was.
      return haveMarkersChanged(topic.markers, markers) ? updateTopics(ownerSheet, [topic.id], { markers }) : ownerSheet
    },
  }
}

export const pasteStrategyForImageFile: PasteStrategyChooser = paste => {
  const [file, ...others] = fileItemsOf(paste.items)
  // A picture among other files is left to `pasteStrategyForFiles`, which makes a topic of each.
  // That one steps back while a title is edited, so then the first file is taken here, if it is a
  // picture, and the others are dropped.
  return file && isImageItem(file) && (others.length === 0 || paste.insertText) ? pastingImage(file, paste) : null
}

export const pasteStrategyForImageFileOntoImages: PasteStrategyChooser = paste => {
  const file = fileItemsOf(paste.items).find(isImageItem)
  return file ? pastingImage(file, paste) : null
}

function pastingImage(file: FileItem, paste: PasteContext): PasteStrategy {
  return {
    initialize: importing(paste, [file.resourcePath]),
    create: () => ({ topics: [topicForFile(file)] }),
    mutate: topic => withImageFile(topic, file),
  }
}

export const pasteStrategyForFiles: PasteStrategyChooser = ({ items, insertText, importResources }, options) => {
  const files = fileItemsOf(items)
  if (insertText || files.length === 0) return null
  return {
    async initialize(context) {
      // If the import fails, the paste ends here, before the edit is ended or a topic is made.
      await importResources(files.map(({ resourcePath }) => resourcePath))
      return interrupted(context, options)
    },
    create: () => ({ topics: files.map(topicForFile) }),
  }
}

/** A link never takes the place of an attachment. */
export const pasteStrategyForUriList: PasteStrategyChooser = ({ items, insertText }, options) => {
  const urls = urlsOfUriList(items)
  const [first] = urls
  if (first === undefined) return null
  const create = () => ({ topics: urls.map(href => newTopic({ href })) })
  // Several links don't fit on one topic, so without `mutate` each target gets them as new topics.
  // In a title edit the target takes the first link alone.
  if (urls.length > 1 && !insertText) return { initialize: endingEdit(options), create }
  return { create, mutate: topic => (isAttachmentLink(topic.href) ? topic.ownerSheet : withLink(topic, first)) }
}
