import type { RefResolver } from '../transaction'

/** What patches of a sheet's elements are applied with. */
export interface SheetContext {
  readonly refResolver: RefResolver
  readonly ownerSheetId: string
}

export interface ChildContext extends SheetContext {
  readonly parentTopicId: string
}

/** Applies patches in order and answers the distinct ids of their elements. */
export function applyEach<Patch>(
  patches: readonly Patch[] | null | undefined,
  apply: (patch: Patch) => string,
): string[] {
  return patches && patches.length > 0 ? [...new Set(patches.map(apply))] : []
}
