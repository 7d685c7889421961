import type { TaskMember } from '../../tasks/editor/taskHost'
import { type Publisher, publisher } from '../../toolkit/streams/streams'
import { makeTaskImageLoader, type TaskImageLoader } from './taskImageLoader'

type MembersById = ReadonlyMap<string, TaskMember>

export interface TaskModule {
  readonly loadTaskImage: TaskImageLoader
  readonly $taskMembers: Publisher<MembersById>
  /** Adds members, or replaces those that are known already. */
  appendTaskMembers(members: MembersById): void
  /** A stand-in for an unknown member; null without an id. */
  loadTaskMember(id: string | null | undefined): TaskMember | null
  loadTaskMembers(ids: readonly string[]): readonly TaskMember[]
  getTaskMembers(): MembersById
}

export function makeTaskModule(): TaskModule {
  const $taskMembers = publisher<MembersById>(new Map())
  const memberOf = (id: string): TaskMember => $taskMembers.value.get(id) ?? { id, displayName: id, avatarUrl: null }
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
