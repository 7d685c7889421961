/*
 * Hangs one or both ends of a relationship onto other elements. Planning turns each selector into
 * an id or null, and applying writes just the ends that are not null.
 */
import { resolveSelector } from '../access'
import type { RepositoryDraft } from '../draft'
import type { Repository, Selector } from '../elements'
import { isPossibleEnd, setRelationshipEnd } from '../patching/relationshipPatch'

export interface RelationshipMoveOptions {
  readonly source?: Selector | null
  readonly target?: Selector | null
}

export interface RelationshipMovePlan {
  /** Null for an end that stays where it is, like `targetId`. */
  readonly sourceId: string | null
  readonly targetId: string | null
}

/** Null when neither end can go there. */
export function planRelationshipMove(
  repo: Repository,
  relationshipId: string,
  options: RelationshipMoveOptions,
): RelationshipMovePlan | null {
  // An end that is not asked for, not found or not possible gives null in the same way.
  const usableEnd = (selector: Selector | null | undefined) => {
    const id = selector ? resolveSelector(repo, selector) : null
    return id !== null && isPossibleEnd(repo, relationshipId, id) ? id : null
  }
  const sourceId = usableEnd(options.source)
  const targetId = usableEnd(options.target)
  // One usable end is enough: with a bad source and a good target the target moves and the source
  // stays, without any notice to the caller.
  return sourceId === null && targetId === null ? null : { sourceId, targetId }
}

export function applyRelationshipMove(
  draft: RepositoryDraft,
  relationshipId: string,
  plan: RelationshipMovePlan,
): void {
  if (plan.sourceId !== null) setRelationshipEnd(draft, relationshipId, 'source', plan.sourceId)
  if (plan.targetId !== null) setRelationshipEnd(draft, relationshipId, 'target', plan.targetId)
}
