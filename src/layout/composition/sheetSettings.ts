import { isStructurallyEqual } from '../../basics/equality'
import type { Rgba } from '../../toolkit/color/rgba'
import { isTextureDensity, type TextureDensity } from '../../toolkit/vocabulary/sheetSettings'

/** What missing settings of a texture or watermark are taken from. */
export interface DecorationContext {
  readonly backgroundColor: Rgba | null
  readonly fontFamily?: string | null
}

/** Stored settings with every gap filled, and which of them are stored. */
export interface ResolvedSettings<Raw, Resolved> {
  readonly raw: Raw | null
  readonly resolved: Resolved
  readonly isExplicit: { readonly [Name in keyof Resolved]: boolean }
}

export function explicitMembersOf<Resolved extends object>(
  raw: { readonly [Name in keyof Resolved]?: unknown } | null,
  resolved: Resolved,
): { readonly [Name in keyof Resolved]: boolean } {
  const entries = Object.keys(resolved).map(name => [name, (raw?.[name as keyof Resolved] ?? null) !== null])
  return Object.fromEntries(entries)
}

// Files may hold numbers and names of any kind.

export function finiteOr(value: number | undefined, fallback: number): number {
  return value !== undefined && Number.isFinite(value) ? value : fallback
}

/** For sizes. */
export function positiveOr(value: number | undefined, fallback: number): number {
  return value !== undefined && value > 0 && value <= GREATEST_SIZE ? value : fallback
}

/** What the sizes of pictures and letters are computed with must stay a number. */
const GREATEST_SIZE = 1_000_000

export function densityOf(value: TextureDensity | undefined): TextureDensity {
  return isTextureDensity(value) ? value : 'normal'
}

/** Answers what it made last from the same settings while the rest is equal, too. */
export function remembering<Settings extends object, Rest extends readonly unknown[], Made>(
  make: (settings: Settings, ...rest: Rest) => Made,
): (settings: Settings, ...rest: Rest) => Made {
  const lastMade = new WeakMap<Settings, { readonly rest: Rest; readonly made: Made }>()
  return (settings, ...rest) => {
    const last = lastMade.get(settings)
    if (last && isStructurallyEqual(last.rest, rest)) return last.made
    const made = make(settings, ...rest)
    lastMade.set(settings, { rest, made })
    return made
  }
}
