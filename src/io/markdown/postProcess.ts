// Tidies up the tree that the walk left: wrappers and holders go, and a lone main topic becomes the root.

import type { Link, Nodes } from 'mdast'
import { MOST_NEW_TOPICS } from '../../document/commands/builders/topicBuilder'
import { ExtensionProviders } from '../../document/vocabulary/extensionIds'
import type { KorvaSheet } from '../archive/nodes/sheet'
import { KorvaTopic } from '../archive/nodes/topic'
import { KorvaStructureClass } from '../archive/vocabulary/structures'
import type { Context, TopicPair } from './context'
import { notesOf } from './heldContent'

export function postProcess({ rootTopic }: KorvaSheet, context: Context): void {
  const successorOf = dissolveWrappers(context)
  const merges = [
    [context.topicPairsOfImages, mergePicture],
    [context.topicPairsOfMaths, mergePicture],
    [context.topicPairsOfBlockquotes, mergeNotes],
    [context.topicPairsOfTaskInfos, mergeTask],
  ] as const
  for (const [pairs, merge] of merges) {
    for (const { owner, holder } of pairs) {
      const isInTree = successorOf(holder) === holder
      if (isInTree && merge({ owner: successorOf(owner), holder })) removeAttachedTopic(holder)
    }
  }
  liftLonePictures(rootTopic)
  const mainTopic = onlyChildOf(rootTopic)
  if (mainTopic && !hasTopicOwnContent(rootTopic)) takeOver(rootTopic, mainTopic)
  takeFloatingTopics(rootTopic)
  splitPlainLines(rootTopic, context.links)
}

/**
 * An empty item that only holds a list of one item becomes that item, and a topic that only holds a table becomes the
 * table. Answers who stands for a topic afterwards.
 */
function dissolveWrappers(context: Context): (topic: KorvaTopic) => KorvaTopic {
  const successors = new Map<KorvaTopic, KorvaTopic>()
  const successorOf = (topic: KorvaTopic): KorvaTopic => {
    const successor = successors.get(topic)
    return successor ? successorOf(successor) : topic
  }
  for (const parent of context.parentTopicsOfSublists) {
    const wrapper = successorOf(parent)
    const item = onlyChildOf(wrapper)
    if (!item || !isBlank(wrapper) || wrapper.image) continue
    takeOver(wrapper, item)
    successors.set(item, wrapper)
  }
  for (const parent of context.parentTopicsOfTables) {
    const wrapper = successorOf(parent)
    const table = onlyChildOf(wrapper)
    if (table?.structureClass !== KorvaStructureClass.SPREADSHEET || hasTopicTitle(table)) continue
    takeOverStructure(wrapper, table)
    successors.set(table, wrapper)
  }
  return successorOf
}

function takeOver(parent: KorvaTopic, child: KorvaTopic): void {
  const { attributedTitle, title, titleUnedited, notes, notesDisplay, href, image, style } = child
  Object.assign(parent, { attributedTitle, title, titleUnedited, notes, notesDisplay, href, image, style })
  takeOverStructure(parent, child)
}

/** The child leaves the tree. Of its own extensions the parent keeps those that the child lacks: its tick, its number. */
function takeOverStructure(parent: KorvaTopic, child: KorvaTopic): void {
  parent.class = child.class
  parent.structureClass = child.structureClass
  const kept = parent.extensions.filter(({ provider }) => !extensionOf(child, provider))
  parent.extensions = [...kept, ...child.extensions]
  parent.attachedTopics = []
  for (const topic of child.attachedTopics) parent.addAttachedTopic(topic)
  for (const topic of child.detachedTopics) parent.addDetachedTopic(topic)
}

/** They show nowhere else, but wait on the root's only child, which didn't become the root after all. */
function takeFloatingTopics(root: KorvaTopic): void {
  for (const topic of root.attachedTopics) {
    for (const floating of topic.detachedTopics.splice(0)) root.addDetachedTopic(floating)
  }
}

// Each of the next three answers whether the owner took what the holder has.

function mergePicture({ owner, holder }: TopicPair): boolean {
  if (!holder.image || owner.image) return false
  owner.setImage(holder.image)
  const equation = extensionOf(holder, ExtensionProviders.Equation)
  if (equation) owner.addExtension(equation)
  return true
}

function mergeNotes({ owner, holder }: TopicPair): boolean {
  if (!holder.notes) return false
  owner.setNotes(owner.notes ? notesOf(`${owner.notes.plainText}\n\n${holder.notes.plainText}`) : holder.notes)
  owner.notesDisplay = 'block'
  return true
}

function mergeTask({ owner, holder }: TopicPair): boolean {
  const task = extensionOf(holder, ExtensionProviders.Task)
  if (!task) return false
  const index = owner.extensions.findIndex(({ provider }) => provider === task.provider)
  owner.extensions[index < 0 ? owner.extensions.length : index] = task
  return true
}

/** A first child that is nothing but a picture gives it to a parent that has none, and goes. */
function liftLonePictures(parent: KorvaTopic): void {
  for (const child of [...parent.attachedTopics, ...parent.detachedTopics]) liftLonePictures(child)
  const [first] = parent.attachedTopics
  if (!first?.image || parent.image || !isBlank(first) || first.href) return
  if (hasAny(first.attachedTopics, first.detachedTopics, first.labels, first.extensions)) return
  parent.setImage(first.image)
  parent.attachedTopics.shift()
}

/** A text of several lines and nothing else becomes a topic for each line, with the line's last link. */
function splitPlainLines(root: KorvaTopic, links: readonly Link[]): void {
  const isPlainText = root.attributedTitle.length === 1 && !hasAny(root.attachedTopics) && !root.notes && !root.image
  const lines = root.title.split('\n')
  if (!isPlainText || lines.length === 1 || lines.length > MOST_NEW_TOPICS) return
  let next = 0
  for (const line of lines) {
    const topic = root.addAttachedTopic(new KorvaTopic())
    setPlainTitle(topic, line)
    for (let link = links[next]; link && line.includes(firstLineOf(link)); link = links[++next]) topic.setLink(link.url)
  }
  setPlainTitle(root, '')
  delete root.href
}

function firstLineOf(link: Link): string {
  return textOf(link).split('\n')[0] ?? ''
}

function textOf(node: Nodes): string {
  if ('value' in node) return node.value
  return 'children' in node ? node.children.map(textOf).join('') : ''
}

export function setPlainTitle(topic: KorvaTopic, text: string): void {
  topic.title = text
  topic.attributedTitle = [{ text }]
}

export function removeAttachedTopic(topic: KorvaTopic): void {
  const siblings = topic.parent?.attachedTopics ?? []
  const index = siblings.lastIndexOf(topic)
  if (index >= 0) siblings.splice(index, 1)
}

export function hasTopicTitle({ title, attributedTitle }: KorvaTopic): boolean {
  return title !== '' || attributedTitle.some(span => span.text !== '')
}

/** Whether there is anything to the topic but the topics below it. */
export function hasTopicOwnContent(topic: KorvaTopic): boolean {
  const { structureClass, notes, notesDisplay, href, image, style, position, customWidth } = topic
  return (
    hasTopicTitle(topic) ||
    [topic.class, structureClass, notes, notesDisplay, href, image, position, customWidth].some(Boolean) ||
    Boolean(style?.properties.size) ||
    hasAny(topic.markers, topic.labels, topic.extensions, topic.boundaries)
  )
}

export const hasAny = (...lists: readonly (readonly unknown[])[]): boolean => lists.some(list => list.length > 0)

const isBlank = (topic: KorvaTopic) => !hasTopicTitle(topic) && !topic.notes

const onlyChildOf = ({ attachedTopics }: KorvaTopic) => (attachedTopics.length === 1 ? attachedTopics[0] : undefined)

const extensionOf = (topic: KorvaTopic, provider: string) =>
  topic.extensions.find(extension => extension.provider === provider)
