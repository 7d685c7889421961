/** One cut of a font. */
export interface FontFace {
  readonly family: string
  /** 100 to 900, see `FontWeight`. */
  readonly weight: number
  readonly italic: boolean
}

/** The face of the requested family that comes nearest in weight, then in slant; null when the family has none. */
export function matchingFontFor<T extends FontFace>(requested: FontFace, faces: readonly T[]): T | null {
  const family = faces.filter(face => face.family === requested.family)
  if (family.length < 2) return family[0] ?? null
  const weight = nearestWeight(requested.weight, [...new Set(family.map(face => face.weight))])
  const candidates = family.filter(face => face.weight === weight)
  return candidates.find(face => face.italic === requested.italic) ?? candidates[0] ?? null
}

/** Light requests look for a lighter face first, bold ones for a bolder; around regular, up to medium is as good. */
function nearestWeight(requested: number, weights: readonly number[]): number | undefined {
  const ascending = [...weights].sort((a, b) => a - b)
  const up = ascending.find(weight => weight >= requested)
  const down = ascending.filter(weight => weight <= requested).at(-1)
  if (requested < 400) return down ?? up
  if (requested > 500) return up ?? down
  return up !== undefined && up <= 500 ? up : (down ?? up)
}
