import { type Observable, of, switchMap, timer } from 'rxjs'
import { runnerInTurns } from '../../../toolkit/async/runners'

const run = runnerInTurns()
let endOfLastFormula = Number.NEGATIVE_INFINITY

/** Formulas of all sheets take turns with the rest of the page. */
export function typesetInTurn(job: () => void): void {
  run(() => {
    job()
    endOfLastFormula = performance.now()
  })
}

/**
 * Emits when loads have had that long, in milliseconds. It begins anew with each formula that is typeset: unlike a file
 * from elsewhere, the next one surely comes.
 */
export function loadingTimeLimit(timeout: number, wait = timeout): Observable<unknown> {
  return timer(wait).pipe(
    switchMap(() => {
      const rest = endOfLastFormula + timeout - performance.now()
      return rest > 0 ? loadingTimeLimit(timeout, rest) : of(null)
    }),
  )
}
