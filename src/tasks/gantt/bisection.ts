/** The first number from 0 on for which a test holds that then goes on holding; the limit if none below it does. */
export function firstBelow(limit: number, holds: (candidate: number) => boolean): number {
  let [low, high] = [0, limit]
  while (low < high) {
    const middle = Math.floor((low + high) / 2)
    if (holds(middle)) high = middle
    else low = middle + 1
  }
  return low
}
