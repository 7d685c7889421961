import type { TransactionContext } from '../transaction'

/** What patches of a sheet's elements are applied with. */
export interface SheetContext extends TransactionContext {
  readonly ownerSheetId: string
}

export interface ChildContext extends SheetContext {
  readonly parentTopicId: string
}

/** Applies patches in order and answers the distinct ids of their elements. */
export function applyEach<Patch>(patches: readonly Patch[] | null | undefined, apply: (patch: Patch) => string) {
  return [...new Set((patches ?? []).map(apply))]
}
