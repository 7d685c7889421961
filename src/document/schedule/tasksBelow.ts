import { doesExist } from '../../basics/existence'
import { topicElementOf } from '../repository/access'
import type { Repository } from '../repository/elements'
import { taskIndexOf } from '../repository/indexes'

/**
 * The topics below one that are planned tasks, or those that are to-dos, in the order of the map. Floating topics and
 * summary topics on the way down don't count, nor does what hangs on them.
 *
 * Nothing keeps these lists: in a deep map each of them would repeat most of the next one.
 */
export function tasksBelow(repo: Repository, topicId: string, kind: 'task' | 'todo'): readonly string[] {
  const index = taskIndexOf(repo, topicId)
  if (!doesExist(kind === 'task' ? index?.taskRollupProgress : index?.todoRollupProgress)) return []
  const found: string[] = []
  const pending = childrenInReverse(repo, topicId)
  for (let id = pending.pop(); id !== undefined; id = pending.pop()) {
    const presentation = taskIndexOf(repo, id)?.taskPresentation
    if (presentation && (presentation === 'planned-task') === (kind === 'task')) found.push(id)
    for (const child of childrenInReverse(repo, id)) pending.push(child)
  }
  return found
}

const childrenInReverse = (repo: Repository, topicId: string) =>
  [...(topicElementOf(repo, topicId)?.children ?? [])].reverse()
