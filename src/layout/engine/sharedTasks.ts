/** Counts a pending task; the function that it returns ends the task, once. */
export type StartTask = () => () => void

/**
 * The loads and measurements behind an entry of the store. Whoever reads the entry through other instruments than the
 * ones that began them must wait for them too, and counts them as a single task.
 */
export class SharedTasks {
  private countOfPending = 0
  private latestStarter: StartTask | null = null
  /** Absent for nearly all of thousands of texts. */
  private waiting: Map<StartTask, () => void> | null = null

  start(startTask: StartTask): () => void {
    this.waitIn(startTask)
    this.latestStarter = startTask
    this.countOfPending += 1
    const finishTask = startTask()
    let isDone = false
    return () => {
      if (isDone) return
      isDone = true
      this.countOfPending -= 1
      finishTask()
      if (this.countOfPending === 0) this.endWaiting()
    }
  }

  waitIn(startTask: StartTask): void {
    if (this.countOfPending === 0 || startTask === this.latestStarter || this.waiting?.has(startTask)) return
    this.waiting ??= new Map()
    this.waiting.set(startTask, startTask())
  }

  private endWaiting(): void {
    const finishes = this.waiting?.values() ?? []
    this.waiting = null
    for (const finish of finishes) finish()
  }
}
