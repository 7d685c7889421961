/**
 * A recursive function that doesn't nest its calls: trees from files can be deeper than the call stack. Instead of
 * calling itself for what lies below, it yields that walk, and goes on once the walk is over.
 */
export interface DeepWalk<Result = void> extends Generator<DeepWalk, Result, void> {}

export function runDeepWalk<Result>(walk: DeepWalk<Result>): Result {
  for (let step = walk.next(); ; step = walk.next()) {
    if (step.done) return step.value
    finish(step.value)
  }
}

function finish(walk: DeepWalk): void {
  const begun = [walk]
  for (let current = begun.at(-1); current !== undefined; current = begun.at(-1)) {
    const { done, value: below } = current.next()
    if (done) begun.pop()
    else begun.push(below)
  }
}
