import { doesExist } from '../../basics/existence'
import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import { ExtensionProviders } from '../../document/vocabulary/extensionIds'
import { updateTopicsExtension } from '../../editing/context/sheetChanges'

// The assistant names topics by index paths: "0" is the root, "0.2" its third child, "0.2.0" that one's first.

export interface StreamedNode {
  readonly path: string
  readonly title: string
  readonly isTodo?: boolean
}

export interface PlanNode {
  readonly path: string
  readonly title: string
  /** As a task stores them. */
  readonly start?: number | null
  readonly due?: number | null
  readonly priority?: number | null
  /** Other nodes of the same plan. */
  readonly predecessors?: readonly { readonly path: string; readonly type: string }[] | null
}

/** A path that would make more empty topics than this is taken for a mistake. */
const MOST_NEW_TOPICS = 1000

/** Null for a path that leads nowhere. */
export function topicAtPath(sheet: SheetView, path: string): TopicView | null {
  const steps = stepsOf(path)
  return steps?.reduce<TopicView | null>((topic, index) => topic?.children[index] ?? null, sheet.rootTopic) ?? null
}

/** Topics that are missing on the way, and in front of it, are made without a title. Null for a bad path. */
export function writeNode(sheet: SheetView, { path, title, isTodo }: StreamedNode): TopicView | null {
  const mutation = makeTopicAtPath(sheet, path)
    ?.asMutable()
    .attrs({ title, attributedTitle: null, titleUnedited: null })
  if (isTodo) mutation?.extensionBy(ExtensionProviders.Task, { content: { status: 'todo' } })
  return mutation?.commit() ?? null
}

/** Nodes with a bad path are left out, and so is the waiting for them. */
export function writePlan(start: SheetView, nodes: readonly PlanNode[]): SheetView {
  let sheet = start
  const idByPath = new Map<string, string>()
  for (const { path, title } of nodes) {
    const topic = writeNode(sheet, { path, title })
    if (!topic) continue
    sheet = topic.ownerSheet
    idByPath.set(path, topic.id)
  }

  const taskById = new Map<string, object>()
  for (const { path, start, due, priority, predecessors } of nodes) {
    const dependencies = (predecessors ?? []).flatMap(({ path, type }) => {
      const id = idByPath.get(path)
      return id === undefined ? [] : { id, type }
    })
    const fields = { start, due, priority, dependencies: dependencies.length > 0 ? dependencies : null }
    const given = Object.entries(fields).filter(([, value]) => doesExist(value))
    const id = idByPath.get(path)
    if (id !== undefined && given.length > 0) taskById.set(id, { progress: 0, ...Object.fromEntries(given) })
  }
  return updateTopicsExtension(sheet, taskById.keys(), ExtensionProviders.Task, ({ id }) => ({
    content: taskById.get(id),
  }))
}

function makeTopicAtPath(sheet: SheetView, path: string): TopicView | null {
  const steps = stepsOf(path)
  if (!steps) return null
  let topic = sheet.rootTopic
  let made = 0
  for (const index of steps) {
    const missing = Math.max(index + 1 - topic.children.length, 0)
    made += missing
    if (made > MOST_NEW_TOPICS) return null
    if (missing > 0) {
      const builders = Array.from({ length: missing }, () => sheet.ownerDocument.Topic().attrs({ title: '' }))
      topic = topic.asMutable().addChildren(builders).commit()
    }
    topic = topic.children[index]!
  }
  return topic
}

/** The indexes below the root. */
function stepsOf(path: string): readonly number[] | null {
  const [root, ...steps] = path.split('.').map(Number)
  return root === 0 && steps.every(index => Number.isInteger(index) && index >= 0) ? steps : null
}
