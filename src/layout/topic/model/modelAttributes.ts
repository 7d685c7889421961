/*
 * Derives the attribute record of a single topic, either from the document or, for a placeholder,
 * from the layout input. Both ways first settle the topic's place (type, parent, level), then its
 * style classes, and hand everything to makeModelAttributes. Level, enclosing zone and folded
 * state come down from the parent's finished record, so records must be made from the top of the
 * map downwards. The index maps of long child lists are the one state kept between calls.
 */
import { compactMap, requireValue } from '../../../basics/existence'
import { NONE } from '../../../basics/lists'
import { asZoneElement, lookupElement, ownEntryOf, topicElementOf } from '../../../document/repository/access'
import type { ExtensionRecord, Repository, TopicElement } from '../../../document/repository/elements'
import {
  numberingIndexOf,
  parentTopicIdOf,
  taskDependenciesIndexOf,
  taskIndexOf,
  topicTypeOf,
  zoneIdOf,
} from '../../../document/repository/indexes'
import { completeTitleSpans } from '../../../document/views/attributedTitle'
import { matrixColumnsFrom } from '../../../document/views/matrixColumns'
import { readUnbalancedRightCount } from '../../../document/views/unbalancedMap'
import { ExtensionProviders } from '../../../document/vocabulary/extensionIds'
import { TopicType } from '../../../document/vocabulary/topicType'
import { TopicClass } from '../../../toolkit/vocabulary/topicClass'
import {
  audioNotesAttributesFromExtension,
  recordContentOf,
  textIn,
  webVideoFromExtension,
} from '../../../toolkit/vocabulary/topicContent/extensionContents'
import { type LinkPreviewInfo, validImageSourceOf } from '../../../toolkit/vocabulary/topicContent/linkPreview'
import { linkPreviewInfoFromExtension } from '../../../toolkit/vocabulary/topicContent/linkPreviewExtension'
import type { RunContext } from '../../figures/runContext'
import type { TopicModelAttributes } from '../../figures/topicFigure'
import { attributedTitleOf } from '../../style/text/titleStyle'
import { makeModelAttributes } from './modelAttributeRecord'

/**
 * The map ends at this level, whatever the document holds below: every level takes a part of the call stack, and if that
 * overflowed, nothing at all would be drawn.
 */
const DEEPEST_LEVEL = 1000
/**
 * Stands in for the element of a topic on the deepest level, so that its children, summaries,
 * callout and boundaries come out empty. The topic itself still gets a full record from its real
 * element.
 */
const NOTHING_BELOW: Partial<TopicElement> = {}

type ModelContext = Pick<RunContext, 'input' | 'sheetFigure'> & { readonly topicId: string }

/**
 * The record of a topic that the document holds; its parent must have its record already. Of the document it reads the
 * topic itself alone, and of its parent single attributes, so that an edit elsewhere leaves it as it is.
 */
export function topicModelAttributesFromTopic(context: ModelContext): TopicModelAttributes {
  const { topicId, sheetFigure } = context
  const repository = requireValue(context.input.sheet).ownerDocument.internalRepository
  const element = requireValue(topicElementOf(repository, topicId))
  const { centralTopicId, topicNotesDisplay } = sheetFigure.modelAttributes
  // The central topic counts as having no parent, whatever the index says, which makes it level 1
  // and its children level 2.
  const parentTopicId = topicId === centralTopicId ? null : parentTopicIdOf(repository, topicId)
  const parent = attributesOf(context, parentTopicId)
  const place: TopicPlace = {
    topicType: topicId === centralTopicId ? TopicType.Root : (topicTypeOf(repository, topicId) ?? TopicType.Root),
    parentTopicId,
    depthLevel: (parent?.depthLevel ?? 0) + 1,
  }
  // This is the topic's own zone only. The ancestor zone falls back to the one in the parent's
  // record, and a folded zone marks the topics further down in the same way, so neither needs a
  // walk up the tree.
  const parentZoneId = zoneIdOf(repository, topicId)
  const branch: Partial<TopicElement> = place.depthLevel < DEEPEST_LEVEL ? element : NOTHING_BELOW
  const childrenTopics = branch.children ?? NONE
  const summaryTopics = branch.summaries ?? NONE
  const calloutId = branch.callout ?? null
  // Unlike the children above, these come from the layout input and not from the element. They are
  // kept in lists of their own, so childrenTopics holds only topics of the document.
  const placeholders = placeholderChildrenOf(context)
  const { classes, primaryClass, levelClass, effectiveClass } = classesOf(context, element, place)
  // The element serves directly as the stored attributes. Only attached topics get a position
  // among their siblings; others, and topics without a parent, have index 0.
  return makeModelAttributes(element, taskIndexOf(repository, topicId), {
    topicType: place.topicType,
    parentTopicId,
    depthLevel: place.depthLevel,
    classes,
    primaryClass,
    levelClass,
    effectiveClass,
    parentZoneId,
    ancestorZoneId: parentZoneId ?? parent?.ancestorZoneId ?? null,
    topicIndex: parent && place.topicType === TopicType.Attached ? indexAmong(parent.childrenTopics, topicId) : 0,
    attributedTitle: attributedTitleOf({
      title: element.title,
      attributedTitle: completeTitleSpans(element.attributedTitle),
    }),
    notesDisplay: element.notesDisplay ?? topicNotesDisplay,
    numberingIndex: numberingIndexOf(repository, topicId),
    childrenTopics,
    boundaries: branch.boundaries ?? NONE,
    summaryTopics,
    calloutId,
    placeholderChildrenTopics: placeholders,
    allSubtopics: allSubtopicsOf(childrenTopics, summaryTopics, calloutId),
    allPlaceholderSubtopics: placeholders,
    equation: equationOf(element),
    audioNotes: audioNotesAttributesFromExtension(extensionOf(element, ExtensionProviders.AudioNotes)),
    webVideo: webVideoOf(element),
    linkPreviewInfo: linkPreviewInfoOf(element),
    countOfFirstHalfChildrenTopicsForUnbalancedMap: readUnbalancedRightCount({
      extensionBy: provider => extensionOf(element, provider),
    }),
    matrixData: matrixColumnsFrom(extensionOf(element, ExtensionProviders.Matrix)?.content),
    isFoldedInZone: isFoldedZone(repository, parentZoneId) || parent?.isFoldedInZone === true,
    taskPredecessors: taskDependenciesIndexOf(repository, topicId)?.predecessors ?? NONE,
  })
}

/**
 * The record of a topic that only the layout input knows. Its parent, which may be such a topic too, must have its
 * record already.
 */
export function topicModelAttributesFromPlaceholder(context: ModelContext): TopicModelAttributes {
  const { topicId } = context
  const placeholder = requireValue(context.input.placeholderTopics?.find(({ id }) => id === topicId))
  const parent = attributesOf(context, placeholder.parentTopicId ?? null)
  // Placeholders are counted after the parent's real children: with three children, the second
  // placeholder gets index 4. Without a parent the list is empty, and the -1 of the failed search
  // is raised to 0.
  const siblings: readonly string[] = parent ? [...parent.childrenTopics, ...parent.placeholderChildrenTopics] : NONE
  const place: TopicPlace = {
    topicType: TopicType.Attached,
    parentTopicId: placeholder.parentTopicId ?? null,
    depthLevel: (parent?.depthLevel ?? 0) + 1,
  }
  const placeholders = placeholderChildrenOf(context)
  // There is no task, so the task members take their defaults. Zones, summaries, callouts and
  // extension contents are left empty, and only other placeholders can lie below.
  return makeModelAttributes(placeholder, null, {
    ...place,
    ...classesOf(context, placeholder, place),
    parentZoneId: null,
    ancestorZoneId: null,
    topicIndex: Math.max(0, siblings.indexOf(topicId)),
    attributedTitle: attributedTitleOf(placeholder),
    notesDisplay: placeholder.notesDisplay ?? context.sheetFigure.modelAttributes.topicNotesDisplay,
    numberingIndex: placeholder.numberingIndex ?? null,
    childrenTopics: NONE,
    boundaries: NONE,
    summaryTopics: NONE,
    calloutId: null,
    placeholderChildrenTopics: placeholders,
    allSubtopics: NONE,
    allPlaceholderSubtopics: placeholders,
    equation: null,
    audioNotes: null,
    webVideo: null,
    linkPreviewInfo: null,
    countOfFirstHalfChildrenTopicsForUnbalancedMap: null,
    matrixData: null,
    isFoldedInZone: null,
    taskPredecessors: NONE,
  })
}

/**
 * The part of the record that has to be known before the style classes can be chosen.
 */
type TopicPlace = Pick<TopicModelAttributes, 'topicType' | 'parentTopicId' | 'depthLevel'>

function attributesOf({ sheetFigure }: ModelContext, topicId: string | null): TopicModelAttributes | null {
  // A null id means no parent and is a normal case. Any other id must already have its figure in
  // the sheet, which is why parents come first.
  return topicId === null ? null : requireValue(sheetFigure.topicFigureByTopicId.get(topicId)).modelAttributes
}

function placeholderChildrenOf({ input, topicId }: ModelContext): readonly string[] {
  const { placeholderTopics } = input
  if (!placeholderTopics || placeholderTopics.length === 0) return NONE
  // Keeps the order of the input, which topicIndex builds on. A placeholder without a parent id
  // matches no topic.
  return compactMap(placeholderTopics, ({ id, parentTopicId }) => (parentTopicId === topicId ? id : null))
}

function isFoldedZone(repository: Repository, zoneId: string | null): boolean {
  return zoneId !== null && asZoneElement(lookupElement(repository, zoneId))?.folded === true
}

// Searching a parent with thousands of children once for each of them would take longer than the rest of the layout.
const indexesByList = new WeakMap<readonly string[], ReadonlyMap<string, number>>()

function indexAmong(topicIds: readonly string[], topicId: string): number {
  // Short lists are searched directly, which spares them a map. An id that is not in the list
  // gives 0 here, as it does below.
  if (topicIds.length <= 16) return Math.max(0, topicIds.indexOf(topicId))
  // The map is found by the identity of the list, not by its contents. A list must therefore not
  // be changed in place once it has been indexed, or old positions would be returned; a new list
  // gets a new map. The weak keys let a map go together with its list.
  let indexes = indexesByList.get(topicIds)
  if (!indexes) {
    indexes = new Map(topicIds.map((id, index) => [id, index]))
    indexesByList.set(topicIds, indexes)
  }
  return indexes.get(topicId) ?? 0
}

function allSubtopicsOf(
  childrenTopics: readonly string[],
  summaryTopics: readonly string[],
  calloutId: string | null,
): readonly string[] {
  // With nothing to add, the children's own list is returned and not a copy, so the two attributes
  // share one array.
  if (summaryTopics.length === 0 && calloutId === null) return childrenTopics
  // The order is children, summaries, callout: children a and b, summary s and callout c give a,
  // b, s, c.
  return [...childrenTopics, ...summaryTopics, ...(calloutId === null ? [] : [calloutId])]
}

/** The style classes that decide the topic's look, from the one that the user set to those of its place in the map. */
function classesOf(
  { sheetFigure, topicId }: ModelContext,
  { classes = NONE }: { readonly classes?: readonly string[] },
  place: TopicPlace,
): Pick<TopicModelAttributes, 'classes' | 'primaryClass' | 'levelClass' | 'effectiveClass'> {
  const { centralTopicId, themedLevelClasses } = sheetFigure.modelAttributes
  const primaryClass = primaryClassOf(topicId, place, centralTopicId)
  // Main topics stand on level 2, so the first level with a class of its own is "level3".
  const levelClass = primaryClass === TopicClass.Subtopic ? `level${place.depthLevel}` : null
  // A level class takes effect only if the theme defines it. A subtopic on level 3 gets "level3"
  // if that is among the themed classes, and the plain subtopic class otherwise. The first class
  // set on the topic itself overrides both.
  const defaultClass = levelClass !== null && themedLevelClasses.includes(levelClass) ? levelClass : primaryClass
  return { classes, primaryClass, levelClass, effectiveClass: classes[0] ?? defaultClass }
}

function primaryClassOf(
  topicId: string,
  { topicType, parentTopicId }: TopicPlace,
  centralTopicId: string | null,
): TopicClass {
  // The type decides before the position does, so a summary or callout that hangs on the central
  // topic does not become a main topic.
  if (topicType === TopicType.Detached) return TopicClass.FloatingTopic
  if (topicType === TopicType.Summary) return TopicClass.SummaryTopic
  if (topicType === TopicType.Callout) return TopicClass.CalloutTopic
  if (topicId === centralTopicId) return TopicClass.CentralTopic
  // The null check keeps a topic without a parent from counting as a main topic when there is no
  // central topic either, since null would equal null.
  return parentTopicId !== null && parentTopicId === centralTopicId ? TopicClass.MainTopic : TopicClass.Subtopic
}

function extensionOf({ extensions }: TopicElement, provider: string): ExtensionRecord | null {
  return ownEntryOf(extensions, provider)
}

/** The equation that the topic's image shows. */
function equationOf(element: TopicElement): TopicModelAttributes['equation'] {
  // Equation data may still be present in the extension, but it counts only while the topic has an
  // image and that image is marked as MathJax.
  if (!element.imageSource || !element.imageIsMathJaxImage) return null
  const content = recordContentOf(extensionOf(element, ExtensionProviders.Equation))
  const text = content && textIn(content, 'content')
  return text === null ? null : { text }
}

/** A video counts only while its link and its thumbnail are still the topic's own. */
function webVideoOf(element: TopicElement): TopicModelAttributes['webVideo'] {
  const video = webVideoFromExtension(extensionOf(element, ExtensionProviders.WebVideo))
  // The extension keeps the link and thumbnail that it was made for. Once the user gives the topic
  // another link or image, the comparison fails and the video is dropped.
  return video && video.url === element.href && video.thumbnail === element.imageSource ? video : null
}

function linkPreviewInfoOf(element: TopicElement): LinkPreviewInfo | null {
  // A preview describes the topic's link, so without one the extension is not even read. The link
  // is also passed on to the reader below.
  if (!element.href) return null
  const info = linkPreviewInfoFromExtension(extensionOf(element, ExtensionProviders.LinkPreview), element.href)
  // A document may come from anywhere: its previews load no pictures but those that it brings along.
  return (
    info && { ...info, imageUrl: validImageSourceOf(info.imageUrl), faviconUrl: validImageSourceOf(info.faviconUrl) }
  )
}
