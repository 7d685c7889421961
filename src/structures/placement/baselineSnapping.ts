/** How near the parent's axis a child must be to be moved onto it, in view units. */
export const BASELINE_SNAP_THRESHOLD = 15
/** How much nearer than every other child it must be. */
export const BASELINE_SNAP_ESCAPE = 5

/**
 * Which of the distances from the parent's axis to take away from all children, so that one child's line runs
 * straight; 0 when none is near enough, or when two are about equally near.
 */
export function snapOffset(distances: readonly number[], threshold: number, escapeDifference: number): number {
  const [nearest, second] = distances
    .filter(distance => Math.abs(distance) < threshold)
    .sort((a, b) => Math.abs(a) - Math.abs(b))
  if (nearest === undefined) return 0
  if (second !== undefined && Math.abs(second) - Math.abs(nearest) < escapeDifference) return 0
  return nearest
}
