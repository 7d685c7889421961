import type { Repository } from './elements'
import { parentTopicIdOf } from './indexes'

/**
 * The first answer on the way from a topic to the top, the topic itself included, or `atTop`. The cache belongs to this
 * version of the workbook and to this question; every topic on the way up is answered in it too.
 */
export function findUpwards<Answer>(
  repo: Repository,
  topicId: string,
  cache: Map<string, Answer>,
  atTop: Answer,
  answerAt: (topicId: string) => Answer | null,
): Answer {
  const passed: string[] = []
  let answer = atTop
  for (let id: string | null = topicId; id !== null; id = parentTopicIdOf(repo, id)) {
    const known = cache.get(id)
    if (known !== undefined) {
      answer = known
      break
    }
    passed.push(id)
    const own = answerAt(id)
    if (own !== null) {
      answer = own
      break
    }
  }
  for (const id of passed) cache.set(id, answer)
  return answer
}
