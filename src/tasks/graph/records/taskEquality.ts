import { isStructurallyEqual } from '../../../basics/equality'
import type { WorkingDaySettings } from '../../../document/schedule/workingDaySettings'
import type { TaskAssignee } from './task'
import type { TaskDependencyJson, TaskJson } from './taskJson'

/** Whether two forests describe the same plan. The order of siblings, assignees and dependencies doesn't matter. */
export function isTaskJsonEquals(a: readonly TaskJson[] = [], b: readonly TaskJson[] = []): boolean {
  // A list instead of recursion: plans from files may be deeper than the call stack.
  const pending = [[a, b] as const]
  for (const [nodes, others] of pending) {
    if (nodes === others) continue
    if (nodes.length !== others.length) return false
    const unmatched = new Map(others.map(node => [node.id, node]))
    for (const node of nodes) {
      const other = unmatched.get(node.id)
      if (!other || !ownFieldsEqual(node, other)) return false
      unmatched.delete(node.id)
      if (hasChildren(node) || hasChildren(other)) pending.push([node.children ?? [], other.children ?? []])
    }
  }
  return true
}

export const taskEquals = (a: TaskJson, b: TaskJson): boolean => isTaskJsonEquals([a], [b])

function ownFieldsEqual(a: TaskJson, b: TaskJson): boolean {
  // The times of a summary follow from its children.
  const timesCount = !hasChildren(a) && !hasChildren(b)
  return (
    isSame(a.name, b.name) &&
    isSame(a.progress, b.progress) &&
    isSame(a.creator, b.creator) &&
    isSame(a.priority, b.priority) &&
    (a.lockDuration ?? true) === (b.lockDuration ?? true) &&
    (!timesCount || (a.duration === b.duration && isSame(a.startDate, b.startDate) && isSame(a.dueDate, b.dueDate))) &&
    assigneesEqual(a.assignees, b.assignees) &&
    dependenciesEqual(a.dependencies, b.dependencies)
  )
}

/** Null, as in JSON, is absent. */
const isSame = (a: unknown, b: unknown) => (a ?? undefined) === (b ?? undefined)

const hasChildren = ({ children }: TaskJson) => Boolean(children?.length)

export const assigneesEqual = listEquality<TaskAssignee>((a, b) => a.name === b.name && a.avatarUrl === b.avatarUrl)

export const dependenciesEqual = listEquality<TaskDependencyJson>(
  (a, b) => (a.type ?? 'FS') === (b.type ?? 'FS') && (a.lag ?? 0) === (b.lag ?? 0),
)

/** Compares lists of records in the order of their ids; an absent list is an empty one. */
function listEquality<Item extends { readonly id: string }>(areEqual: (a: Item, b: Item) => boolean) {
  const sorted = (items: readonly Item[]) => [...items].sort((a, b) => Number(a.id > b.id) - Number(a.id < b.id))
  return (a: readonly Item[] | undefined, b: readonly Item[] | undefined): boolean => {
    const items = a ?? []
    if (items.length !== (b ?? []).length) return false
    const others = sorted(b ?? [])
    return sorted(items).every((item, index) => {
      const other = others[index]
      return other?.id === item.id && areEqual(item, other)
    })
  }
}

/** Weekdays, rules and dates must also stand in the same order. */
export function isWorkingDaySettingsEquals(
  a: WorkingDaySettings | null | undefined,
  b: WorkingDaySettings | null | undefined,
): boolean {
  return a && b ? a === b || isStructurallyEqual(essenceOf(a), essenceOf(b)) : !a && !b
}

function essenceOf({ id, name, defaultWorkingDays, rules, effectiveRange }: WorkingDaySettings) {
  const ruleEssences = rules.map(rule => [
    [rule.id, rule.name, rule.type, rule.frequency, rule.interval || 1, rule.selectedDates],
    [rule.effectiveRange?.start, rule.effectiveRange?.end],
  ])
  return [id, name, defaultWorkingDays, ruleEssences, effectiveRange?.start, effectiveRange?.end]
}
