/** Runs a pass when things have come to rest, and in between if they don't. */
export interface PassTimer {
  schedule(): void
  isScheduled(): boolean
  cancel(): void
}

// In milliseconds.
const SETTLING_TIME = 200
const LONGEST_WAIT = 300

export function makePassTimer(pass: () => void): PassTimer {
  let settling: ReturnType<typeof setTimeout> | undefined
  let deadline: ReturnType<typeof setTimeout> | undefined

  function cancel(): void {
    clearTimeout(settling)
    clearTimeout(deadline)
    deadline = undefined
  }

  function run(): void {
    cancel()
    pass()
  }

  return {
    schedule() {
      clearTimeout(settling)
      settling = setTimeout(run, SETTLING_TIME)
      deadline ??= setTimeout(run, LONGEST_WAIT)
    },
    isScheduled: () => deadline !== undefined,
    cancel,
  }
}
