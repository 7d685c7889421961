import { type Path, svgPathDataOf } from '../basics/geometry/path'

/** The path as SVG path data, with numbers of at most two decimals. */
export function pathText(path: Path): string {
  return path
    .map(svgPathDataOf)
    .join(' ')
    .replace(/-?\d+\.\d+(e-\d+)?/g, number => `${Math.round(Number(number) * 100) / 100 + 0}`)
}
