/*
 * Makes the executors that copy what is selected: topics, a lone callout or summary, images, zones
 * or title text. Each factory first checks whether it applies and answers null if not; otherwise
 * it answers a function that fills a payload and leaves the context as it is. That function clones
 * or rebuilds the objects in a portable document, reports the files it refers to, and hands over
 * items for other programs. The portable document records the ids of the copies, not those of the
 * originals.
 */
import { compactMap } from '../../../basics/existence'
import type { ClonedFragment } from '../../../document/commands/clone/clonedFragment'
import type { SheetView } from '../../../document/views/sheetView'
import type { TopicView } from '../../../document/views/topicView'
import { TopicType } from '../../../document/vocabulary/topicType'
import { applyTopicImageAttributes, topicImageAttributesOf } from '../../../editing/content/images'
import type { EditContext } from '../../../editing/context/editContext'
import { firstExecutableMutationFactoryFrom } from '../../../editing/context/executor'
import { hasBranchesLocked } from '../../../editing/context/lockedBranches'
import { hasTopicsLocked, hasZonesLocked } from '../../../editing/context/lockedObjects'
import { plainTopicsOf, selectedImagesOf } from '../../../editing/context/selections'
import { elementsOf, topicOf, topicsOf } from '../../../editing/context/sheetChanges'
import type { TopicFigure } from '../../../layout/figures/topicFigure'
import { resourcePathOfAttachmentLink } from '../../../toolkit/vocabulary/topicContent/links'
import { CRLF, clipboardItemForImagePath, htmlItem, plainTextItem } from '../formats/clipboardItems'
import {
  type MarkerResourceLoader,
  portableCustomMarkersAttribute,
  portableCustomMarkersFor,
} from '../formats/customMarkers'
import { FragmentAttribute, htmlParagraphsFromTexts, wrapHTMLWithAttributes } from '../formats/htmlFragments'
import { htmlListFromOutline, outlineAsPlainText } from '../formats/outline'
import { markAsPortable, plainTextOfZones, withPortableTopicType } from '../formats/portableDocument'
import { makeExecutorForCopyingTitleText } from './copyingText'
import type { CopyExecutorFactory, CopyPayload } from './copyPayload'

/** A callout or a summary topic that is copied alone is pasted as one. */
export const makeExecutorForCopyingCalloutOrSummaryTopic: CopyExecutorFactory = (context, options) => {
  const ids = plainTopicsOf(context.selection)
  if (context.editSession || ids?.length !== 1 || hasBranchesLocked(ids, options)) return null
  const type = topicsOf(context.sheet, ids)[0]?.topicType
  if (type !== TopicType.Callout && type !== TopicType.Summary) return null
  return copying(context, payload => {
    // The type is only noted once the topics are in the builder. When nothing could be copied, the
    // payload stays untouched.
    if (copyTopicsToClipboard(context.sheet, ids, payload)) withPortableTopicType(payload.builder, type)
  })
}

/** Other programs get the branches as an indented text and as a nested list. */
export const makeExecutorForCopyingSelectedTopics: CopyExecutorFactory = (context, options) => {
  const ids = plainTopicsOf(context.selection)
  // The figure is only asked for, not read: without a laid out sheet there is no copying of topics
  // here.
  if (context.editSession || !ids || !options.sheetFigure || hasBranchesLocked(ids, options)) return null
  return copying(context, payload =>
    copyTopicsToClipboard(context.sheet, ids, payload, options.loadCustomMarkerResourceDataUrl),
  )
}

/** Each picture goes on a topic of its own. Other programs get the names of the files. */
export const makeExecutorForCopyingSelectedImages: CopyExecutorFactory = (context, { sheetFigure, lockedObjects }) => {
  const ids = selectedImagesOf(context.selection)
  if (context.editSession || ids.length === 0 || !sheetFigure || hasTopicsLocked(ids, lockedObjects)) return null
  // Judged by the figure as well as by the topic, since only the figure knows how loading the
  // picture went.
  const canBeCopied = (id: string) => canCopyImage(sheetFigure.topicFigureByTopicId.get(id), topicOf(context.sheet, id))
  // One picture that can't be copied rules out the whole copy, rather than being left out
  // silently.
  if (!ids.every(canBeCopied)) return null
  return copying(context, ({ builder, exportResources, setItems }) => {
    const images = topicsOf(context.sheet, ids).map(topicImageAttributesOf)
    // The new topics get nothing but the image attributes, so titles and children of the originals
    // stay behind.
    const topics = images.map(image => applyTopicImageAttributes(builder.Topic(), image))
    // An image whose source isn't an attachment has no path here. It adds no file and no name, but
    // its topic is still in the portable document.
    const paths = compactMap(images, ({ imageSource }) => resourcePathOfAttachmentLink(imageSource))
    exportResources(paths)
    builder.sheets([builder.Sheet().rootTopic(builder.Topic().children(topics))])
    const fragmentId = markAsPortable(
      builder,
      'images',
      topics.map(({ id }) => id),
    )
    const files = compactMap(paths, clipboardItemForImagePath)
    // Names are taken from the files and not from the paths, so the text lists exactly the named
    // files that are handed over.
    const names = compactMap(files, ({ name }) => name)
    // The id of the portable fragment is written into the HTML, which ties the two forms of the
    // same copy together.
    const html = wrapHTMLWithAttributes(htmlParagraphsFromTexts(names), { [FragmentAttribute.DocumentId]: fragmentId })
    setItems([plainTextItem(names.join(CRLF)), htmlItem(html), ...files])
  })
}

/** With their topics. Other programs get the titles of the zones. */
export const makeExecutorForCopyingSelectedZones: CopyExecutorFactory = (context, { sheetFigure, lockedObjects }) => {
  // Any other kind of selection counts as no zones, which the next line turns into null.
  const ids = context.selection?.kind === 'zones' ? context.selection.zones : []
  if (context.editSession || ids.length === 0 || !sheetFigure || hasZonesLocked(ids, lockedObjects)) return null
  return copying(context, ({ builder, exportResources, setItems }) => {
    const fragment = elementsOf(context.sheet, ids).clone()
    const { topics, boundaries, zones, relationships, resources } = fragment
    // The clones have ids of their own. The selected ids have to be translated before they can be
    // marked in the portable document.
    const newIds = copiesOf(ids, fragment)
    // Leaves before anything is written, so a copy that comes to nothing reports no files and sets
    // no items.
    if (newIds.length === 0) return
    exportResources(resources)
    // The topics of the zones hang detached from an otherwise empty root topic, together with
    // their boundaries. Zones and relationships belong to the sheet and are added there.
    const rootTopic = builder.Topic().detachedChildren({ topics, boundaries })
    builder.sheets([builder.Sheet().rootTopic(rootTopic).zones(zones).relationships(relationships)])
    markAsPortable(builder, 'zones', newIds)
    setItems([plainTextItem(plainTextOfZones(zones.map(({ patch }) => patch)))])
  })
}

/**
 * The order matters. A lone callout or summary would also pass as an ordinary topic and lose its
 * type, so its factory comes before the one for topics. The first four refuse while something is
 * being edited, which leaves an edited title to the last.
 */
export const makeExecutorForCopyingSelectedObjects: CopyExecutorFactory = firstExecutableMutationFactoryFrom([
  makeExecutorForCopyingCalloutOrSummaryTopic,
  makeExecutorForCopyingSelectedImages,
  makeExecutorForCopyingSelectedZones,
  makeExecutorForCopyingSelectedTopics,
  makeExecutorForCopyingTitleText,
])

/**
 * The checks are done when the executor is made; the payload is filled only when it is called.
 * What `copy` answers is ignored, and the context comes back as the same object, since copying
 * changes nothing in the sheet or the selection.
 */
function copying(context: EditContext, copy: (payload: CopyPayload) => unknown) {
  return (payload: CopyPayload): EditContext => {
    copy(payload)
    return context
  }
}

/** Answers whether there was anything to copy. */
function copyTopicsToClipboard(
  sheet: SheetView,
  ids: readonly string[],
  { builder, exportResources, setItems }: CopyPayload,
  loadMarkerResource?: MarkerResourceLoader,
): boolean {
  const fragment = elementsOf(sheet, ids).clone()
  const newIds = copiesOf(ids, fragment)
  // Checked before the payload is touched, so that the caller can rely on false meaning that
  // nothing was written.
  if (fragment.topics.length === 0 || newIds.length === 0) return false
  exportResources(fragment.resources)
  // The whole fragment is passed on, not just its topics, so whatever else it holds for the
  // children of a topic can come along.
  builder.sheets([builder.Sheet().rootTopic(builder.Topic().children(fragment))])
  // Text and list are made from the same cloned topics as the portable document, so the forms
  // can't differ in what they contain.
  const outline = fragment.topics.map(({ patch }) => patch)
  // A sheet's own markers are only included when the caller can load their pictures. They are
  // looked up in the original topics, and `portableCustomMarkersFor` gets the original sheet, too.
  const markers = loadMarkerResource
    ? portableCustomMarkersFor(sheet, markersIn(topicsOf(sheet, ids)), loadMarkerResource)
    : []
  const html = wrapHTMLWithAttributes(htmlListFromOutline(outline), {
    [FragmentAttribute.DocumentId]: markAsPortable(builder, 'topics', newIds),
    ...portableCustomMarkersAttribute(markers),
  })
  setItems([plainTextItem(outlineAsPlainText(outline)), htmlItem(html)])
  return true
}

/**
 * Keeps the order of the ids. Those that have no copy in the fragment fall away, so the result can
 * be shorter or empty.
 */
function copiesOf(ids: readonly string[], { idMap }: ClonedFragment): string[] {
  return compactMap(ids, id => idMap.get(id))
}

/** Those of each topic, then those below it. */
function* markersIn(topics: readonly TopicView[]): Iterable<string> {
  // A stack instead of recursion. Both lists are pushed in reverse, because `pop` takes from the
  // end: for `a(a1(a2) a3) b` the order is a, a1, a2, a3, b. The spread makes a copy first, as
  // `reverse` would otherwise turn the given list around. A marker used by several topics comes
  // several times.
  const pending = [...topics].reverse()
  for (let topic = pending.pop(); topic; topic = pending.pop()) {
    yield* topic.markers
    for (const child of [...topic.children].reverse()) pending.push(child)
  }
}

/** An equation is worth copying even when its picture couldn't be made. */
function canCopyImage(figure: TopicFigure | undefined, topic: TopicView | null): boolean {
  // A topic without a figure, or an id without a topic, counts as an image that can't be copied.
  if (!figure || !topic) return false
  const { isImageTrusted, isImageLoadingInProgress, hasImageLoadingFailed } = figure.viewAttributes
  const isEquation = topicImageAttributesOf(topic).equationExtension
  // Only a failed load is forgiven for an equation. One that is still loading, or for which
  // `isImageTrusted` is false, is refused like any other picture.
  return isImageTrusted && !isImageLoadingInProgress && (!hasImageLoadingFailed || !!isEquation)
}
