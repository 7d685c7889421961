/*
 * Parses the content of a map and flattens one of its sheets into a list of topics with their task
 * data. The walk keeps a stack of its own and hands down the nearest task above, which is how it
 * learns what tasks are groups. The result is a snapshot and has to be made anew when the content
 * changes.
 */
import type { ExtensionRecord } from '../../../src/document/repository/elements'
import {
  dependencyEntriesOf,
  normalizeTaskAttributes,
  type TaskDependency,
} from '../../../src/document/schedule/taskAttributes'
import { ExtensionProviders } from '../../../src/document/vocabulary/extensionIds'

export interface StoredTopic {
  readonly id: string
  readonly title: string
  readonly isPlanned: boolean
  readonly dependencies: readonly TaskDependency[]
}

/** The plan of a sheet as it is stored. The page's events tell only of the selected task. */
export interface StoredSheet {
  readonly topics: readonly StoredTopic[]
  /** Tasks with tasks below them, which follow from those: a dependency at either end moves nothing. */
  readonly groupIds: ReadonlySet<string>
  readonly hasCalendar: boolean
}

interface Extensible {
  readonly id: string
  readonly extensions?: readonly (ExtensionRecord & { provider: string })[]
}

type ContentTopic = Extensible & { readonly title?: string; readonly children?: Record<string, ContentTopic[]> }

export function storedSheetOf(content: string, sheetId: string | undefined): StoredSheet | null {
  const sheets: (Extensible & { rootTopic: ContentTopic })[] = JSON.parse(content || '[]')
  const sheet = sheets.find(({ id }) => id === sheetId)
  if (!sheet) return null
  const extensionOf = ({ extensions }: Extensible, wanted: string) =>
    extensions?.find(({ provider }) => provider === wanted)
  const topics: StoredTopic[] = []
  const groupIds = new Set<string>()
  const pending = [{ topic: sheet.rootTopic, taskAbove: '' }]
  for (let next = pending.pop(); next; next = pending.pop()) {
    const { topic, taskAbove } = next
    const task = normalizeTaskAttributes(extensionOf(topic, ExtensionProviders.Task))
    // A numeric progress is what makes a topic planned; a task without one still keeps its
    // dependencies.
    const isPlanned = typeof task?.progress === 'number'
    // A planned topic with no task above adds '', so the set's size is no count of groups.
    if (isPlanned) groupIds.add(taskAbove)
    topics.push({
      id: topic.id,
      title: topic.title ?? '',
      isPlanned,
      dependencies: task ? dependencyEntriesOf(task) : [],
    })
    // An unplanned topic passes on the task above it: if A and C are planned and B between them
    // isn't, C makes A a group.
    const nearestTask = isPlanned ? topic.id : taskAbove
    for (const [kind, children] of Object.entries(topic.children ?? {}).reverse()) {
      const above = kind === 'attached' ? nearestTask : ''
      // The stack gives back last what went in first. Reversing both kinds and children keeps the
      // topics in the order of the content.
      pending.push(...children.map(child => ({ topic: child, taskAbove: above })).reverse())
    }
  }
  return { topics, groupIds, hasCalendar: extensionOf(sheet, ExtensionProviders.WorkingDaySettings) !== undefined }
}
