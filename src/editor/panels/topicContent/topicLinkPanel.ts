/*
 * Lets the host show, change, remove and follow links from topics to other topics. Opening the
 * panel sends the sheets as trees of choices, together with the present target and the topic being
 * edited. Changing and removing write the target's id, or null, through the same property.
 * Following a link first looks for the target in the document's sheets, and reports a deleted one
 * instead of selecting it.
 */
import { type DeepWalk, runDeepWalk } from '../../../basics/deepWalk'
import type { TopicView } from '../../../document/views/topicView'
import { topicOf } from '../../../editing/context/sheetChanges'
import { computeLinkedTopicIdForSelectedTopics } from '../../../editing/properties/computers/topicContents'
import { selectTopicForHost } from '../../actions/selectTopic'
import type { CommandHandlers } from '../../commands/commandTable'
import type { SendEvent } from '../../hostEvents'
import { requireEditor } from '../../pageState'
import { currentProperty, mutateProperty } from '../currentProperty'
import { singleSelectedTopic } from './notesPanel'

/** A sheet or a topic in the tree from which people choose where a link leads. */
export interface LinkableNode {
  readonly id: string
  readonly title: string
  readonly children: readonly LinkableNode[]
}

type TopicLinkCommands = Pick<
  CommandHandlers,
  'ToggleTopicLinkPanel' | 'ChangeTopicLink' | 'RemoveTopicLink' | 'GotoTopicLink'
>

export const makeTopicLinkCommands = (send: SendEvent): TopicLinkCommands => ({
  ToggleTopicLinkPanel({ isShowing }) {
    if (!isShowing) return
    const editor = requireEditor()
    send('UpdateTopicLink', {
      contents: editor.$doc.value.sheets.map(({ title, id, rootTopic }) => ({
        title: title ?? '',
        id,
        children: [linkableTreeOf(rootTopic)],
      })),
      linkedTopicId: currentProperty(computeLinkedTopicIdForSelectedTopics)?.value ?? null,
      topicId: singleSelectedTopic(editor.getCurrentSheetStateValue())?.id ?? null,
    })
  },
  ChangeTopicLink: ({ topicId }) => void mutateProperty(computeLinkedTopicIdForSelectedTopics, topicId),
  RemoveTopicLink: () => void mutateProperty(computeLinkedTopicIdForSelectedTopics, null),
  GotoTopicLink(payload) {
    // A topic id in the payload takes the place of the selection; without one, currentProperty is
    // given no ids.
    const topicIds = payload?.topicId ? [payload.topicId] : undefined
    const topicId = currentProperty(computeLinkedTopicIdForSelectedTopics, topicIds)?.value
    if (!topicId) return
    // The link is just an id and can outlive its topic, so the sheets are searched until one has
    // it.
    if (!requireEditor().$doc.value.sheets.some(sheet => topicOf(sheet, topicId))) return send('OnTopicLinkDeleted', {})
    selectTopicForHost(topicId)
    send('OutlineSelectTopic', { topicId })
  },
})

/** With every topic of whatever kind, also those that are folded away. */
function linkableTreeOf(root: TopicView): LinkableNode {
  // Yields the walk of each subtopic instead of calling itself, and leaves it to runDeepWalk to
  // drive them. A node enters its parent's list before its subtopics are visited; its children
  // array is filled afterwards through the same reference.
  function* walk(topic: TopicView, siblings: LinkableNode[]): DeepWalk {
    const children: LinkableNode[] = []
    siblings.push({ id: topic.id, title: topic.title ?? '', children })
    const { summaries, callout, detachedChildren } = topic
    // A topic with a child a, a summary s and a callout c lists them as a, s, c. The callout may
    // be missing, hence the check in the loop.
    const below = [...topic.children, ...summaries.map(summary => summary.topic), callout, ...detachedChildren]
    for (const subtopic of below) if (subtopic) yield walk(subtopic, children)
  }
  const roots: LinkableNode[] = []
  runDeepWalk(walk(root, roots))
  // Exactly one node is here: the walk of the root pushes into this list, and the other topics go
  // into some children array.
  return roots[0]!
}
