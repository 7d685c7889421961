/** Runs jobs one after another. After one that fails the next starts all the same. */
export class SerialJobQueue {
  private jobs: (() => void)[] = []
  private isRunning = false

  /** Whether a job waits behind the one that runs. */
  get hasWaitingJobs(): boolean {
    return this.jobs.length > 0
  }

  /** When the queue is idle, the job starts within the call. Its result comes when the queue has moved on. */
  enqueue<Result>(job: () => Promise<Result>): Promise<Result> {
    return new Promise((resolve, reject) => {
      this.jobs.push(() =>
        job()
          .finally(() => this.startNext())
          .then(resolve, reject),
      )
      if (!this.isRunning) this.startNext()
    })
  }

  /** The waiting jobs never answer; a running one runs on. */
  clear(): void {
    this.jobs = []
  }

  private startNext(): void {
    const start = this.jobs.shift()
    this.isRunning = start !== undefined
    start?.()
  }
}

/** Empty when the request was carried out. */
export interface RequestResult {
  readonly ignored?: true
}

export const IGNORED: RequestResult = Object.freeze({ ignored: true })

/** One request runs and at most one waits: a talk doesn't run on by itself after hasty taps. */
export class RequestQueue {
  private readonly jobs = new SerialJobQueue()
  private dropWaiting: (() => void) | null = null

  /** `finish` follows `handle` whether that succeeds or fails, and before the next request starts. */
  enqueue(handle: () => Promise<void>, finish: () => void): Promise<RequestResult> {
    if (this.dropWaiting) return Promise.resolve(IGNORED)
    return new Promise((resolve, reject) => {
      this.dropWaiting = () => resolve(IGNORED)
      const job = () => {
        this.dropWaiting = null
        return handle().finally(finish)
      }
      this.jobs.enqueue(job).then(() => resolve({}), reject)
    })
  }

  cancelWaiting(): void {
    this.jobs.clear()
    this.dropWaiting?.()
    this.dropWaiting = null
  }
}
