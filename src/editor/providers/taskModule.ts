import { type Publisher, publisher } from '../../toolkit/streams/streams'
import { makeTaskImageLoader, type TaskImageLoader } from './taskImageLoader'

/** A person that tasks can be given to, as the host tells it. */
export interface TaskMemberRecord {
  readonly id: string
  readonly displayName: string
  readonly avatarUrl?: string | null
  /** What the map shows as the person's picture. */
  readonly avatarSource?: string | null
}

export type TaskMembers = ReadonlyMap<string, TaskMemberRecord>

export interface TaskModule {
  readonly loadTaskImage: TaskImageLoader
  readonly $taskMembers: Publisher<TaskMembers>
  /** Adds members, or replaces those that are known already. */
  appendTaskMembers(members: TaskMembers): void
  /** A stand-in for an unknown member; null without an id. */
  loadTaskMember(id: string | null | undefined): TaskMemberRecord | null
  loadTaskMembers(ids: readonly string[]): readonly TaskMemberRecord[]
  getTaskMembers(): TaskMembers
}

export function makeTaskModule(): TaskModule {
  const $taskMembers = publisher<TaskMembers>(new Map())
  const memberOf = (id: string): TaskMemberRecord =>
    $taskMembers.value.get(id) ?? { id, displayName: id, avatarUrl: null }
  return {
    loadTaskImage: makeTaskImageLoader(),
    $taskMembers,
    appendTaskMembers: members => $taskMembers.next(new Map([...$taskMembers.value, ...members])),
    loadTaskMember: id => (id ? memberOf(id) : null),
    loadTaskMembers: ids => ids.map(memberOf),
    getTaskMembers: () => $taskMembers.value,
  }
}

/** The members that the host told the page; they outlive documents. */
export const taskModule = makeTaskModule()
