/*
 * Pastes topics, callouts, summaries and pictures from the portable document. Each chooser first
 * looks for a copy of its kind and answers null without one; otherwise it answers the steps of the
 * paste. `initialize` prepares the editing context, `create` supplies new topics, `mutate` changes
 * a single target, and `apply` handles all targets at once. Elements are cloned from the copy, and
 * their files are imported before the clones are put on the sheet.
 */
import { compactMap } from '../../../basics/existence'
import { TopicBuilder } from '../../../document/commands/builders/topicBuilder'
import type { ClonedFragment } from '../../../document/commands/clone/clonedFragment'
import type { SheetView } from '../../../document/views/sheetView'
import type { TopicView } from '../../../document/views/topicView'
import { TopicType } from '../../../document/vocabulary/topicType'
import {
  applyTopicImageAttributes,
  setTopicImageAttributes,
  type TopicImageAttributes,
  topicImageAttributesOf,
} from '../../../editing/content/images'
import type { EditContext } from '../../../editing/context/editContext'
import { topicOf, topicsOf } from '../../../editing/context/sheetChanges'
import { type SiblingRange, siblingRangesOfTopics } from '../../../editing/elements/siblingRanges'
import { isSummedUp } from '../../../editing/elements/summaries'
import { interrupted } from '../../../editing/titles/inPlaceEditing'
import { resourcePathOfAttachmentLink } from '../../../toolkit/vocabulary/topicContent/links'
import { ensurePortableCustomMarkers, portableCustomMarkersFromClipboard } from '../formats/customMarkers'
import { type PortableCopy, portableCopyOf, portableTopicTypeOf } from '../formats/portableDocument'
import { addPastedTopics, placeAmongChildren, withPastedTopics } from './pasteAppliers'
import { endingEdit, importing, type PasteContext, type PasteStrategyChooser } from './pasteStrategy'

// What this app has copied is pasted from the portable document, with all that the texts on the clipboard leave out.

export const pasteStrategyForTopicsFragment: PasteStrategyChooser = (paste, options) => {
  const copy = copiedTopicsOf(paste)
  if (!copy) return null
  const markers = portableCustomMarkersFromClipboard(paste.items)
  return {
    // The running title edit is interrupted first, and the custom markers are then added to the
    // context that this leaves.
    initialize: context =>
      ensurePortableCustomMarkers(interrupted(context, options), markers, paste.saveResourceFromDataUrl),
    create: () => withResources(cloneOf(copy), paste),
  }
}

/** A brainstorming board has no branches: every copied topic becomes a note of its own. */
export const pasteStrategyForTopicsFragmentInGrid: PasteStrategyChooser = (paste, options) => {
  const copy = copiedTopicsOf(paste)
  if (!copy) return null
  return {
    initialize: endingEdit(options),
    create() {
      const fragment = elementsOfCopy(copy).asTopics()?.flattenClone()
      // A copied topic may bring a structure of its own, which is cleared so that the note doesn't
      // keep it.
      for (const topic of fragment?.topics ?? []) topic.attrs({ structureClass: null })
      return fragment ? withResources(fragment, paste) : { topics: [] }
    },
  }
}

/** Takes the place of the target's callout. One on a callout, or in a table, would never be seen. */
export const pasteStrategyForCalloutFragment: PasteStrategyChooser = (paste, options) => {
  const copy = copiedTopicsOf(paste)
  if (!copy || portableTopicTypeOf(copy.document) !== TopicType.Callout) return null
  return {
    initialize: endingEdit(options),
    async mutate(target) {
      const shown = options.sheetFigure?.topicFigureByTopicId.get(target.id)?.viewAttributes
      // A target that can't have callouts is left as it is, unless it shows one already, which the
      // copy then replaces. Without a figure for the target nothing is known against it, and the
      // paste goes on.
      if (shown && !shown.canHaveCallouts && shown.visibleCalloutId === null) return target.ownerSheet
      const fragment = await withResources(cloneOf(copy), paste)
      const [callout] = fragment.topics
      if (!callout) return target.ownerSheet
      return withAssociationsOf(fragment, target.asMutable().callout(callout).commit().ownerSheet)
    },
  }
}

/** Sums up each run of siblings among the targets. Where none can take a summary, the copy becomes their child. */
export const pasteStrategyForSummaryFragment: PasteStrategyChooser = (paste, options) => {
  const copy = copiedTopicsOf(paste)
  if (!copy || portableTopicTypeOf(copy.document) !== TopicType.Summary) return null
  // A range that has a summary already is refused. Without a sheet figure the rest pass; with one,
  // a parent that has no figure there counts as unable to take a summary.
  const takesSummary = (range: SiblingRange, sheet: SheetView) =>
    !isSummedUp(range, sheet) &&
    (!options.sheetFigure ||
      options.sheetFigure.topicFigureByTopicId.get(range.parentTopicId)?.viewAttributes.canHaveSummaries)
  return {
    initialize: endingEdit(options),
    async apply(context, targetIds) {
      // This clone serves to import the files and to count the topics. What goes onto the sheet is
      // cloned again for each place, so that two ranges don't share one topic.
      const { topics } = await withResources(cloneOf(copy), paste)
      if (topicsOf(context.sheet, targetIds).length === 0) return context
      const ranges = siblingRangesOfTopics(targetIds, context.sheet).filter(range => takesSummary(range, context.sheet))
      // A summary is a single topic, so a copy of two or more goes in as children even where a
      // range is free.
      return ranges.length > 0 && topics.length === 1
        ? addSummaries(context, ranges, copy)
        : addPastedTopics(context, targetIds, () => cloneOf(copy), placeAmongChildren(options.sheetFigure))
    },
  }
}

function addSummaries(context: EditContext, ranges: readonly SiblingRange[], copy: PortableCopy): EditContext {
  // Carried from one range to the next. Each commit answers a new sheet, so a parent taken from
  // `context.sheet` would lack the summaries added before it.
  let { sheet } = context
  const added: TopicBuilder[] = []
  for (const { parentTopicId, rangeStart, rangeEnd } of ranges) {
    const fragment = cloneOf(copy)
    const [topic] = fragment.topics
    const parent = topicOf(sheet, parentTopicId)
    if (!topic || !parent) continue
    const summary = topic.asSummary().rangeStart(rangeStart).rangeEnd(rangeEnd)
    sheet = withAssociationsOf(fragment, parent.asMutable().addSummaries([summary]).commit().ownerSheet)
    added.push(topic)
  }
  return withPastedTopics(context, sheet, added)
}

/** The sheet, in which the fragment's only topic has its place, with the boundary around it and all relationships. */
function withAssociationsOf({ topics, boundaries, relationships }: ClonedFragment, sheet: SheetView): SheetView {
  // The topic is looked up by the id of its builder, so it must have been committed to this sheet
  // before. If it isn't found, the sheet comes back unchanged.
  const topic = topicOf(sheet, topics[0]?.id ?? '')
  if (!topic || boundaries.length + relationships.length === 0) return sheet
  const around = boundaries.map(boundary => boundary.rangeType('parent'))
  const { ownerSheet } = topic.asMutable().addBoundaries(around).commit()
  // Relationships go onto the sheet that the boundaries were committed to; adding them to `sheet`
  // would lose the boundaries.
  return ownerSheet.asMutable().addRelationships(relationships).commit()
}

/** One picture replaces that of the target; several become its children. */
export const pasteStrategyForImageFragment: PasteStrategyChooser = paste => {
  const images = copiedImagesOf(paste)
  const [first] = images
  if (!first) return null
  return {
    initialize: importing(paste, pathsOfImages(images)),
    // With three pictures there is no `mutate`, and three topics are created. While text is being
    // inserted `mutate` is there even so, but sets only the first picture.
    create: () => ({ topics: images.map(image => applyTopicImageAttributes(new TopicBuilder(), image)) }),
    ...((images.length === 1 || paste.insertText) && { mutate: settingImage(first) }),
  }
}

export const pasteStrategyForImageFragmentOntoImages: PasteStrategyChooser = paste => {
  const [image] = copiedImagesOf(paste)
  if (!image) return null
  const paths = pathsOfImages([image])
  // A picture whose source isn't an attachment link has no path to import, and `initialize` is
  // then left out.
  return { ...(paths.length > 0 && { initialize: importing(paste, paths) }), mutate: settingImage(image) }
}

/**
 * Ids that lead to no topic, and topics without a picture, are skipped. Without a copy the list is
 * empty, which the choosers take as nothing to paste.
 */
function copiedImagesOf({ content, items }: PasteContext): readonly TopicImageAttributes[] {
  const copy = portableCopyOf(content, items, 'images')
  const topics = compactMap(copy?.ids ?? [], id => copy?.document.query({ id })?.asTopic())
  return topics.filter(({ imageSource }) => imageSource).map(topicImageAttributesOf)
}

function pathsOfImages(images: readonly TopicImageAttributes[]): readonly string[] {
  return compactMap(images, ({ imageSource }) => resourcePathOfAttachmentLink(imageSource))
}

function settingImage(image: TopicImageAttributes): (topic: TopicView) => SheetView {
  return topic => setTopicImageAttributes(topic.ownerSheet, topic.id, image)
}

/**
 * While text is being inserted there are no copied topics, so the choosers for topics, callouts
 * and summaries all answer null.
 */
function copiedTopicsOf({ content, items, insertText }: PasteContext): PortableCopy | null {
  return insertText ? null : portableCopyOf(content, items, 'topics')
}

const elementsOfCopy = ({ document, ids }: PortableCopy) => document.queryList(ids.map(id => ({ id })))

export const cloneOf = (copy: PortableCopy): ClonedFragment => elementsOfCopy(copy).clone()

/** The fragment, once its files are there. */
export async function withResources(fragment: ClonedFragment, paste: PasteContext): Promise<ClonedFragment> {
  // Awaited before the fragment is handed on: if the import fails, the caller gets the error
  // instead of topics whose files are missing.
  await paste.importResources(fragment.resources)
  return fragment
}
