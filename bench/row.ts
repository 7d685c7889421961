/** One line of the table that `npm run bench` prints. */
export interface Row {
  readonly name: string
  /** Milliseconds when absent; an empty text for a plain number. */
  readonly unit?: string
  /** The value is to stay below it. */
  readonly goal?: number
  readonly measure: () => number | Promise<number>
}

/** The sizes of maps that people have, and of the largest ones. */
export const TOPIC_COUNTS = [300, 1000, 5000] as const

export function median(values: readonly number[]): number {
  const sorted = [...values].sort((a, b) => a - b)
  return sorted[Math.floor(sorted.length / 2)] ?? Number.NaN
}

/** The median time of several runs, the first of which warm up and don't count. `prepare` is not measured. */
export async function medianTime<Prepared>(
  prepare: (run: number) => Prepared,
  work: (prepared: Awaited<Prepared>) => unknown,
  { runs = 9, warmUps = 3 }: { readonly runs?: number; readonly warmUps?: number } = {},
): Promise<number> {
  const times: number[] = []
  for (let run = -warmUps; run < runs; run++) {
    const prepared = await prepare(run + warmUps)
    const start = performance.now()
    await work(prepared)
    if (run >= 0) times.push(performance.now() - start)
  }
  return median(times)
}
