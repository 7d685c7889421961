import { compactMap } from '../../basics/existence'
import {
  halfTurnTransposer,
  identityTransposer,
  mirroringXTransposer,
  quarterTurnTransposer,
  reverseQuarterTurnTransposer,
  swappingXYTransposer,
  type Transposer,
} from '../../basics/geometry/transposer'
import {
  ALL_GROWTH_DIRECTIONS,
  type GrowthDirection,
  type LinearGrowthDirection,
} from '../../toolkit/vocabulary/growthDirection'

// The directions that go well with one direction: itself, then its two perpendiculars.
export const DEFAULT_PREFERRED_GROWTH_DIRECTIONS: readonly LinearGrowthDirection[] = ['right', 'up', 'down']
export const LEFTWARD_GROWTH_DIRECTIONS: readonly LinearGrowthDirection[] = ['left', 'up', 'down']
export const UPWARD_GROWTH_DIRECTIONS: readonly LinearGrowthDirection[] = ['up', 'left', 'right']
export const DOWNWARD_GROWTH_DIRECTIONS: readonly LinearGrowthDirection[] = ['down', 'left', 'right']

const TRANSPOSERS: Readonly<Record<LinearGrowthDirection, Transposer>> = {
  down: identityTransposer,
  up: halfTurnTransposer,
  right: quarterTurnTransposer,
  left: reverseQuarterTurnTransposer,
}

const OPPOSITES = { up: 'down', down: 'up', left: 'right', right: 'left' } as const
const CLOCKWISE = { right: 'down', down: 'left', left: 'up', up: 'right' } as const

/** The frame in which what grows in the direction grows downwards. */
export function transposerForGrowthDirection(direction: LinearGrowthDirection): Transposer {
  return TRANSPOSERS[direction]
}

const SIDE_TRANSPOSERS: Readonly<Record<LinearGrowthDirection, Transposer>> = {
  right: identityTransposer,
  left: mirroringXTransposer,
  down: swappingXYTransposer,
  up: quarterTurnTransposer,
}

/** The frame in which what stands on that side of something stands to the right of it. */
export function transposerForSide(side: LinearGrowthDirection): Transposer {
  return SIDE_TRANSPOSERS[side]
}

/** The direction itself; throws for "radial", which layouts along one axis can't handle. */
export function assertLinearGrowthDirection(direction: GrowthDirection): LinearGrowthDirection {
  if (direction === 'radial') throw new Error(`Unexpected growth direction "${direction}"`)
  return direction
}

export function oppositeGrowthDirection(direction: LinearGrowthDirection): LinearGrowthDirection {
  return OPPOSITES[direction]
}

export function clockwiseGrowthDirection(direction: LinearGrowthDirection): LinearGrowthDirection {
  return CLOCKWISE[direction]
}

export function isHorizontalGrowthDirection(direction: GrowthDirection): direction is 'left' | 'right' {
  return direction === 'left' || direction === 'right'
}

export function isVerticalGrowthDirection(direction: GrowthDirection): direction is 'up' | 'down' {
  return direction === 'up' || direction === 'down'
}

/** Whether exactly one of the two is horizontal; "radial" counts as not horizontal. */
export function arePerpendicularDirections(a: GrowthDirection, b: GrowthDirection): boolean {
  return isHorizontalGrowthDirection(a) !== isHorizontalGrowthDirection(b)
}

export function includesUpDirection(directions: readonly GrowthDirection[]): boolean {
  return directions.includes('up')
}

export function includesDownDirection(directions: readonly GrowthDirection[]): boolean {
  return directions.includes('down')
}

export function includesLeftDirection(directions: readonly GrowthDirection[]): boolean {
  return directions.includes('left')
}

export function includesRightDirection(directions: readonly GrowthDirection[]): boolean {
  return directions.includes('right')
}

export function allowAllGrowthDirections(): { readonly allowedGrowthDirections: readonly GrowthDirection[] } {
  return { allowedGrowthDirections: ALL_GROWTH_DIRECTIONS }
}

/** The classes of one structure that differ only in where it grows. */
export type StructureClassVariants = Readonly<Partial<Record<LinearGrowthDirection, string>>>

const VARIANT_ORDER: readonly LinearGrowthDirection[] = ['down', 'up', 'right', 'left']

/**
 * One class per structure: the given class where it is one of the structure's variants, else the first variant whose
 * direction is allowed.
 */
export function structureClassesForDirections(
  variantMaps: readonly StructureClassVariants[],
  structureClass: string | null,
  allowed: readonly GrowthDirection[],
): readonly string[] {
  return variantMaps.flatMap(variants =>
    structureClass !== null && isVariant(variants, structureClass)
      ? [structureClass]
      : allowedVariants(variants, allowed).slice(0, 1),
  )
}

/** All allowed variants of the structure that the class belongs to. */
export function structureClassVariantsForDirections(
  variantMaps: readonly StructureClassVariants[],
  structureClass: string,
  allowed: readonly GrowthDirection[],
): readonly string[] {
  const variants = variantMaps.find(map => isVariant(map, structureClass))
  return variants === undefined ? [] : allowedVariants(variants, allowed)
}

function isVariant(variants: StructureClassVariants, structureClass: string): boolean {
  return VARIANT_ORDER.some(direction => variants[direction] === structureClass)
}

function allowedVariants(variants: StructureClassVariants, allowed: readonly GrowthDirection[]): readonly string[] {
  return compactMap(VARIANT_ORDER, direction => (allowed.includes(direction) ? variants[direction] : null))
}

type ListsByKey<Key extends string, Item> = Readonly<Partial<Record<Key, readonly Item[]>>>

/** The lists of both records joined key by key; of a repeated item the first stays. */
export function mergeListMaps<Key extends string, Item>(
  a: ListsByKey<Key, Item>,
  b: ListsByKey<Key, Item>,
): ListsByKey<Key, Item> {
  const merged: Partial<Record<Key, readonly Item[]>> = { ...a }
  for (const key of [...Object.keys(a), ...Object.keys(b)] as Key[]) {
    merged[key] = [...new Set([...(a[key] ?? []), ...(b[key] ?? [])])]
  }
  return merged
}
