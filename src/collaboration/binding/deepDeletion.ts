import { ContentType } from 'yjs'

let isUnnested = false

/**
 * Lets branches of any depth be deleted and moved in every shared document. The library calls itself for each level, and
 * some 700 topics, one below the other, would overflow the call stack.
 */
export function unnestDeletion(): void {
  if (isUnnested) return
  isUnnested = true
  const { prototype } = ContentType
  prototype.delete = unnested(prototype.delete)
  prototype.gc = unnested(prototype.gc)
}

/** What the function asks of itself waits until it has ended. */
function unnested<Argument>(run: (argument: Argument) => void): (this: ContentType, argument: Argument) => void {
  const waiting: ContentType[] = []
  let isRunning = false
  return function (argument) {
    waiting.push(this)
    if (isRunning) return
    isRunning = true
    try {
      for (let next = waiting.pop(); next; next = waiting.pop()) run.call(next, argument)
    } finally {
      waiting.length = 0
      isRunning = false
    }
  }
}
