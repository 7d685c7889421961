/*
 * Sets, resets, copies and removes the images of topics. The executor factories take their topics
 * from the selection and return null where the command isn't available; otherwise the executor
 * gives the next context. Copying reads one topic with topicImageAttributesOf and writes another
 * with applyTopicImageAttributes, either directly or through setTopicImageAttributes, which also
 * commits. Setting and removing by command share noImage, so that no setting of an old image
 * outlives it.
 */
import type { TopicBuilder } from '../../document/commands/builders/topicBuilder'
import type { TopicMutation } from '../../document/commands/mutations/topicMutation'
import type { ExtensionRecord } from '../../document/repository/elements'
import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import { ExtensionProviders } from '../../document/vocabulary/extensionIds'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { linkPreviewInfoFromTopic } from '../../toolkit/vocabulary/topicContent/linkPreviewExtension'
import type { ExecutorFactory } from '../context/executor'
import { hasTopicsLocked } from '../context/lockedObjects'
import {
  selectedImagesOf,
  selectedTopicsFrom,
  selectionOfTopics,
  withEmbedSelectionDowngraded,
} from '../context/selections'
import { type TopicAttributes, topicOf, topicsOf, updateTopics } from '../context/sheetChanges'
import { changingSheet } from '../titles/inPlaceEditing'

/** Gives the selected topics the image in place of the one, or the link card, that they have. */
export const makeExecutorForSettingImageSource: ExecutorFactory<{ readonly imageSource?: string | null }> = (
  context,
  options,
) => {
  const ids = selectedTopicsFrom(context.selection)
  if (ids.length === 0 || hasTopicsLocked(ids, options.lockedObjects)) return null
  return ({ imageSource }) => {
    // An empty source changes nothing; it doesn't remove the image.
    if (!imageSource) return context
    // The executor is called at once, because the selection has to be adjusted to its result.
    const after = changingSheet(context, options, sheet =>
      updateTopics(sheet, ids, topic => {
        const unlinked = withoutLinkPreview(topic)
        // The order matters: the old settings are cleared first, then the new source is laid over
        // them. Both parts have their own extensions, and a plain spread would keep just the later
        // ones, so they are merged by hand and equation, card and video all go.
        return { ...noImage, ...unlinked, imageSource, extensions: { ...noImage.extensions, ...unlinked.extensions } }
      }),
    )()
    // The cards of these topics are gone, so they can't stay selected.
    return { ...after, selection: withEmbedSelectionDowngraded(after.selection, ids) }
  }
}

/** Lets the selected images have their natural size again. */
export const makeExecutorForResettingImageSize: ExecutorFactory = (context, options) => {
  const { sheetFigure } = options
  const ids = selectedImagesOf(context.selection)
  if (context.editSession) return null
  // One image that isn't shown holds back the command for all of them. Without a figure there is
  // nothing to check.
  if (sheetFigure && !ids.every(id => isImageShown(sheetFigure.topicFigureByTopicId.get(id)))) return null
  // Also covers an empty selection, for which the check above passes. A width of 50 with a null
  // height is enough to go on.
  if (!topicsOf(context.sheet, ids).some(topic => topic.imageWidth !== null || topic.imageHeight !== null)) return null
  return changingSheet(context, options, sheet => updateTopics(sheet, ids, { imageWidth: null, imageHeight: null }))
}

/** Their topics stay, and are selected. */
export const makeExecutorForRemovingSelectedImages: ExecutorFactory = (context, { lockedObjects }) => {
  const ids = selectedImagesOf(context.selection)
  if (context.editSession || ids.length === 0 || hasTopicsLocked(ids, lockedObjects)) return null
  return () => ({
    ...context,
    sheet: removeTopicsImages(ids, context.sheet),
    selection: selectionOfTopics(ids),
    pointerTarget: null,
  })
}

/** False while it loads, after that has failed, and for an image that isn't trusted. */
export function isImageShown(figure: TopicFigure | undefined): boolean {
  // A topic without a figure counts as not shown.
  const shown = figure?.viewAttributes
  return !!shown && shown.isImageTrusted && !shown.isImageLoadingInProgress && !shown.hasImageLoadingFailed
}

/** An image as it goes from one topic to another. On which side it stands is the topic's own. */
export type TopicImageAttributes = Pick<
  TopicView,
  | 'imageSource'
  | 'imageIsMathJaxImage'
  | 'imageWidth'
  | 'imageHeight'
  | 'imageLockRatio'
  | 'imageBorderLineColor'
  | 'imageBorderLineWidth'
  | 'imageShadowVisible'
  | 'imageOpacity'
> & { readonly equationExtension?: ExtensionRecord | null }

export function topicImageAttributesOf(topic: TopicView): TopicImageAttributes {
  // The equation is named even when there is none, so that a copy also takes away the one on the
  // receiving topic.
  return {
    imageSource: topic.imageSource,
    imageIsMathJaxImage: topic.imageIsMathJaxImage ?? false,
    imageWidth: topic.imageWidth,
    imageHeight: topic.imageHeight,
    imageLockRatio: topic.imageLockRatio,
    imageBorderLineColor: topic.imageBorderLineColor,
    imageBorderLineWidth: topic.imageBorderLineWidth,
    imageShadowVisible: topic.imageShadowVisible,
    imageOpacity: topic.imageOpacity,
    equationExtension: topic.extensionBy(ExtensionProviders.Equation),
  }
}

export function setTopicImageAttributes(sheet: SheetView, topicId: string, image: TopicImageAttributes): SheetView {
  const topic = topicOf(sheet, topicId)
  if (!topic) return sheet
  // The card makes way just for a real image; copying an empty one leaves card and link alone.
  const mutation = image.imageSource ? dropTopicLinkPreview(topic) : topic.asMutable()
  return applyTopicImageAttributes(mutation, image).commit().ownerSheet
}

/**
 * Works on a topic being built as well as on a change to an existing one, and leaves the commit to
 * the caller. An image given without an equation clears the topic's own.
 */
export function applyTopicImageAttributes<Editor extends TopicBuilder | TopicMutation>(
  topic: Editor,
  { equationExtension = null, ...attributes }: TopicImageAttributes,
): Editor {
  topic.attrs(attributes).extensionBy(ExtensionProviders.Equation, equationExtension)
  return topic
}

/** Makes room for an image: a topic shows either that or a link's card. */
export function dropTopicLinkPreview(topic: TopicView): TopicMutation {
  // Not committed yet, so the caller can add the image in the same change.
  return topic.asMutable().attrs(withoutLinkPreview(topic))
}

/** An equation goes with its image. */
export function removeTopicsImages(topicIds: readonly string[], sheet: SheetView): SheetView {
  return updateTopics(sheet, topicIds, noImage)
}

/**
 * Unlike TopicImageAttributes this includes the placement, so a removed or newly set image starts
 * without the old one.
 */
const noImage: TopicAttributes = {
  imageSource: null,
  imageWidth: null,
  imageHeight: null,
  imageLockRatio: null,
  imageOpacity: null,
  imageShadowVisible: null,
  imageBorderLineWidth: null,
  imageBorderLineColor: null,
  imagePlacement: null,
  imageIsMathJaxImage: null,
  extensions: { [ExtensionProviders.Equation]: null },
}

/** A link to a map or a cloud file is nothing without its card. */
export function withoutLinkPreview(topic: TopicView): TopicAttributes {
  // With the kind map this yields a null href as well. Without a kind the spread adds no href at
  // all, which keeps the link as it is.
  return {
    ...(linkPreviewInfoFromTopic(topic)?.kind && { href: null }),
    extensions: { [ExtensionProviders.LinkPreview]: null, [ExtensionProviders.WebVideo]: null },
  }
}
