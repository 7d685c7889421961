/*
 * Flattens a sheet into rows for an indented list. Two depth-first walks, one from the central
 * topic and one from the floating topics, turn each visited topic into a row by way of nodeOf,
 * which gathers the row's parts from the helpers below it. Both walks share one marker comparer
 * and one set of to-do levels. Nothing is kept between calls: a model shows the views as they were
 * when it was built.
 */
import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import { ExtensionProviders } from '../../document/vocabulary/extensionIds'
import { getNumberingTextOfTopic } from '../../document/vocabulary/numberingText'
import type { Selection } from '../../editing/context/editContext'
import { TaskButtonImageAppearance } from '../../toolkit/vocabulary/imageSources'
import { audioNotesAttributesFromExtension } from '../../toolkit/vocabulary/topicContent/extensionContents'
import { hasNotesContent, InfoItemType } from '../../toolkit/vocabulary/topicContent/infoItems'
import { isAttachmentLink, isFileLink, isTopicLink } from '../../toolkit/vocabulary/topicContent/links'
import { findCustomMarkerInDoc, makeMarkerComparer } from '../providers/markers'
import { type HostRichText, toCrumbRichTexts } from './richTexts'

/** A sheet as an indented list. Summaries and callouts have no place in it. */
export interface OutlineModel {
  readonly sheetId: string
  /** The rows of the central topic's branch, and those of the floating topics' branches. */
  readonly nodes: readonly [readonly OutlineNode[], readonly OutlineNode[]]
  /** Empty unless exactly one topic is selected. */
  readonly selected: string
  /** The levels at which there are to-dos, in the order in which they are met. */
  readonly taskRecords: readonly number[]
}

export interface OutlineNode {
  readonly id: string
  readonly title: string
  /** 0 for the central topic and for floating ones. */
  readonly level: number
  /**
   * True for a folded topic with children too, although no rows follow for them.
   */
  readonly hasChildren: boolean
  /** What is below a folded topic isn't listed. */
  readonly isFolded: boolean
  readonly hasEdited: boolean
  /**
   * Empty for a topic without a parent topic.
   */
  readonly parent: string
  readonly markers: readonly string[]
  /** The pictures of those markers that the document brings along, by id. */
  readonly customMarkers: Readonly<Record<string, string>>
  readonly imageSource: string | null
  /**
   * Present for every topic; one without a to-do has null as its taskAppearance.
   */
  readonly task: {
    readonly isCompleted: boolean
    readonly taskAppearance: TaskButtonImageAppearance | null
    /** From 0 to 1. */
    readonly progress: number | null
  }
  readonly numberingText: string | null
  readonly richTexts: readonly HostRichText[]
  readonly defaultStyle: Partial<HostRichText>
  readonly topicInfos: readonly InfoItemType[]
}

export function getOutlineModel(sheet: SheetView, selection: Selection | null): OutlineModel {
  const { sheets } = sheet.ownerDocument
  const compareMarkers = makeMarkerComparer(() => sheets)
  const taskLevels = new Set<number>()

  function flatten(topics: readonly TopicView[]): OutlineNode[] {
    const nodes: OutlineNode[] = []
    // Used as a stack, hence reversed: the topic to be listed first has to be popped first. For a
    // central topic with children A and B, where A has a child A1, the rows are centre, A, A1, B
    // at levels 0, 1, 2, 1.
    const waiting = topics.map(topic => ({ topic, level: 0 })).reverse()
    for (let next = waiting.pop(); next; next = waiting.pop()) {
      const { topic, level } = next
      const node = nodeOf(topic, level, sheets, compareMarkers)
      nodes.push(node)
      // A set keeps the order of first insertion and drops repeats. A folded topic's own to-do
      // counts, those below it don't.
      if (node.task.taskAppearance) taskLevels.add(level)
      if (node.isFolded) continue
      // Copied first, because reverse works in place and would turn round the array that the view
      // holds.
      for (const child of [...topic.children].reverse()) waiting.push({ topic: child, level: level + 1 })
    }
    return nodes
  }

  // The central branch goes first, so its levels lead in taskRecords. Both walks must be done
  // before the set is read below.
  const nodes = [flatten([sheet.rootTopic]), flatten(sheet.rootTopic.detachedChildren)] as const
  // No selected topic gives the default '', one gives its id. With ['a', 'b'], others is ['b'] and
  // the result is '' again.
  const [selected = '', ...others] = selection?.kind === 'topics' ? selection.topics : []
  return { sheetId: sheet.id, nodes, selected: others.length === 0 ? selected : '', taskRecords: [...taskLevels] }
}

function nodeOf(
  topic: TopicView,
  level: number,
  sheets: readonly SheetView[],
  compareMarkers: (a: string, b: string) => number,
): OutlineNode {
  // Empty when the runs no longer match the title; defaultStyle is then an empty object. Otherwise
  // defaultStyle is the whole first run, its text included.
  const richTexts = toCrumbRichTexts(topic)
  return {
    id: topic.id,
    title: topic.title ?? '',
    level,
    hasChildren: topic.children.length > 0,
    isFolded: topic.branchState === 'folded',
    hasEdited: !topic.titleUnedited,
    parent: topic.parentTopic?.id ?? '',
    markers: [...topic.markers].sort(compareMarkers),
    customMarkers: collectCustomMarkers(topic, sheets),
    imageSource: topic.imageSource,
    task: taskOf(topic),
    numberingText: getNumberingTextOfTopic(topic),
    richTexts,
    defaultStyle: richTexts[0] ?? {},
    topicInfos: collectTopicInfos(topic),
  }
}

function collectCustomMarkers({ markers }: TopicView, sheets: readonly SheetView[]): Record<string, string> {
  // An id without a custom marker in the document yields an empty list, which flatMap drops. An id
  // met twice ends up as one key.
  return Object.fromEntries(
    markers.flatMap(id => {
      const marker = findCustomMarkerInDoc(sheets, id)
      return marker ? [[id, marker.resource]] : []
    }),
  )
}

function taskOf(topic: TopicView): OutlineNode['task'] {
  const { TodoCheckboxChecked, TodoProgress } = TaskButtonImageAppearance
  const taskAppearance = computeTaskAppearance(topic)
  const progress = topic.todoProgress ?? null
  // A checkbox goes by its status alone, whatever the progress. A progress to-do is complete at
  // exactly 1: 0.5 isn't, and neither is a missing progress, which is null.
  const isCompleted = taskAppearance === TodoCheckboxChecked || (taskAppearance === TodoProgress && progress === 1)
  return { isCompleted, taskAppearance, progress }
}

/**
 * The status matters only for checkboxes. A presentation other than these two counts as no to-do.
 */
function computeTaskAppearance({ taskPresentation, todoStatus }: TopicView): TaskButtonImageAppearance | null {
  const { TodoCheckbox, TodoCheckboxChecked, TodoProgress } = TaskButtonImageAppearance
  if (taskPresentation === 'todo-checkbox') return todoStatus === 'done' ? TodoCheckboxChecked : TodoCheckbox
  return taskPresentation === 'todo-progress' ? TodoProgress : null
}

/**
 * The order is fixed: notes, audio note, link. A topic has one href, so there are at most three
 * entries.
 */
function collectTopicInfos(topic: TopicView): InfoItemType[] {
  const infos: InfoItemType[] = []
  if (hasNotesContent(topic.notes)) infos.push(InfoItemType.Note)
  if (audioNotesAttributesFromExtension(topic.extensionBy(ExtensionProviders.AudioNotes))) {
    infos.push(InfoItemType.AudioNote)
  }
  if (topic.href) infos.push(infoOfLink(topic.href))
  return infos
}

/**
 * A link that passes none of the three tests counts as a web link.
 */
function infoOfLink(href: string): InfoItemType {
  if (isAttachmentLink(href)) return InfoItemType.Attachment
  if (isFileLink(href)) return InfoItemType.FileLink
  return isTopicLink(href) ? InfoItemType.TopicLink : InfoItemType.WebLink
}
