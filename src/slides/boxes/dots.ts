import type { Point } from '../../basics/geometry/point'
import { pathData } from '../text/svgMarkup'

// Path data of the dots that mark the entries of a list.

export function circlePath({ x, y }: Point, r: number): string {
  return pathData`M${x - r} ${y}a${r} ${r} 0 1 1 ${2 * r} 0a${r} ${r} 0 1 1 ${-2 * r} 0`
}

/** A star of four points, with hollow sides. */
export function sparklePath({ x, y }: Point, r: number): string {
  const waist = r / 7
  return [
    pathData`M${x} ${y - r}Q${x + waist} ${y - waist} ${x + r} ${y}Q${x + waist} ${y + waist} ${x} ${y + r}`,
    pathData`Q${x - waist} ${y + waist} ${x - r} ${y}Q${x - waist} ${y - waist} ${x} ${y - r}Z`,
  ].join('')
}

/** A dot as a pen fills it in, round and round from outside. No two indexes give quite the same. */
export function scribblePath({ x, y }: Point, r: number, index: number): string {
  const STEPS = 30
  const points = Array.from({ length: STEPS }, (_, step) => {
    const angle = 2.4 * index + 0.52 * step
    const radius = r * (1 - (step / STEPS) ** 2) * (0.92 + 0.08 * Math.sin(1.7 * angle + index))
    return pathData`${x + radius * Math.cos(angle)} ${y + radius * Math.sin(angle)}`
  })
  return `M${points.join('L')}`
}
