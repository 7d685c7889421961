/** Is told whether the value that it gave last has failed, and gives the next one to try; null ends the search. */
export type Prober<Value> = (didFail: boolean) => Value | null

/** Bisects the whole numbers from `start` to `end`, upwards or downwards. The nearer to `start`, the better. */
export function makeBinaryProber(start: number, end: number): Prober<number> {
  const step = start < end ? 1 : -1
  const roundTowardsStart = start < end ? Math.floor : Math.ceil
  let [best, worst] = [start, end]
  let last: number | null = null
  return didFail => {
    if (last !== null) {
      const room = didFail ? worst - last : last - best
      if (room * step <= 0) return null
      if (didFail) best = last + step
      else worst = last - step
    }
    last = last === null ? start : roundTowardsStart((best + worst) / 2)
    return last
  }
}

export function mapProber<Value, Mapped>(prober: Prober<Value>, transform: (value: Value) => Mapped): Prober<Mapped> {
  return didFail => {
    const value = prober(didFail)
    return value === null ? null : transform(value)
  }
}

/** The last value that passed, which is the best; null when none did. */
export function findLargestPassing<Value>(prober: Prober<Value>, test: (value: Value) => boolean): Value | null {
  let best: Value | null = null
  for (let value = prober(false); value !== null; ) {
    const didPass = test(value)
    if (didPass) best = value
    value = prober(!didPass)
  }
  return best
}

/** Whole numbers of pixels, the preferred one first. */
export type FontSizeRange = readonly [max: number, min: number]

/** What `make` gives for the best number of the range that passes. */
export function bestCandidate<Candidate>(
  [start, end]: readonly [number, number],
  make: (value: number) => Candidate,
  test: (candidate: Candidate) => boolean,
): Candidate | null {
  return findLargestPassing(mapProber(makeBinaryProber(start, end), make), test)
}
