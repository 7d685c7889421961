/*
 * Turns patches for a workbook, a sheet or the elements on it into a new repository version, by
 * running the matching apply function on a transaction's draft. Topic patches go through
 * `commitTopics`; relationships, boundaries, summaries and zones share `commitElements`, which
 * also passes on the parent topic's id. Both find the owning sheet in the draft and register it
 * before they apply a patch. Where tasks may be affected, a recalculation is registered first, and
 * boundary and summary patches run in a wrapper that puts the old range back if the new one
 * doesn't fit.
 */
import { requireValue } from '../../basics/existence'
import { sheetHasTasks } from '../schedule/taskIndex'
import { ExtensionProviders } from '../vocabulary/extensionIds'
import { lookupElement, ownerSheetIdOf, setElementField, topicElementOf } from './access'
import type { RepositoryDraft } from './draft'
import type { Repository } from './elements'
import { parentTopicIdOf, topicTypeOf } from './indexes'
import { isAroundParent, rangeOf, validRange } from './order/ranges'
import type {
  BoundaryPatch,
  RelationshipPatch,
  SheetPatch,
  SummaryPatch,
  TopicPatch,
  WorkbookPatch,
  ZonePatch,
} from './patches'
import { applyBoundaryPatch } from './patching/boundaryPatch'
import type { ChildContext } from './patching/patchContext'
import { applyRelationshipPatch } from './patching/relationshipPatch'
import { applySheetPatch } from './patching/sheetPatch'
import { applySummaryPatch, applyTopicPatch } from './patching/topicPatch'
import { applyWorkbookPatch } from './patching/workbookPatch'
import { applyZonePatch } from './patching/zonePatch'
import { runDocumentTransaction } from './transaction'

// Each of these applies patches in one transaction and answers the new version. They fail for an unknown element.

/** Patches by element id; the ids inside the patches don't count. */
export type PatchesById<Patch> = ReadonlyMap<string, Omit<Patch, 'id'>>

export function commitWorkbookPatch(repo: Repository, patch: WorkbookPatch): Repository {
  return runDocumentTransaction(repo, (draft, context) => {
    context.registerTaskRecalculation()
    applyWorkbookPatch(draft, patch, context)
  })
}

export function commitSheetPatch(repo: Repository, patch: SheetPatch): Repository {
  // Checked before the transaction starts, so an unknown sheet fails without a draft.
  requireValue(ownerSheetIdOf(repo, patch.id))
  return runDocumentTransaction(repo, (draft, context) => {
    const { rootTopic, nonWorkingDaysSkipping, extensions } = patch
    // Null counts as a change here: clearing the extensions can affect tasks as much as setting
    // them.
    if (rootTopic !== undefined || nonWorkingDaysSkipping !== undefined || extensions !== undefined) {
      context.registerTaskRecalculation()
    }
    applySheetPatch(draft, patch, context)
    context.registerRelatedSheet(patch.id)
  })
}

export function commitTopicPatch(repo: Repository, patch: TopicPatch): Repository {
  // The check reads the repository as it was before the patch, when topics that the patch replaces
  // are still in place.
  return commitTopics(repo, [patch], topicPatchTouchesTasks(repo, patch))
}

export function commitTopicPatches(repo: Repository, topicPatchByTopicId: PatchesById<TopicPatch>): Repository {
  const patches = withIds(topicPatchByTopicId)
  return commitTopics(
    repo,
    patches,
    patches.some(({ extensions }) => extensions !== undefined),
  )
}

export function commitRelationshipPatch(repo: Repository, patch: RelationshipPatch): Repository {
  return commitElements(repo, [patch], applyRelationshipPatch)
}

export function commitRelationshipPatches(
  repo: Repository,
  relationshipPatchById: PatchesById<RelationshipPatch>,
): Repository {
  return commitElements(repo, withIds(relationshipPatchById), applyRelationshipPatch)
}

export function commitBoundaryPatch(repo: Repository, patch: BoundaryPatch): Repository {
  return commitElements(repo, [patch], keepingRange(applyBoundaryPatch))
}

export function commitBoundaryPatches(repo: Repository, boundaryPatchById: PatchesById<BoundaryPatch>): Repository {
  return commitElements(repo, withIds(boundaryPatchById), keepingRange(applyBoundaryPatch))
}

/** The patch carries the summary's own id. */
export function commitSummaryPatch(repo: Repository, patch: SummaryPatch): Repository {
  // The last argument asks for a task recalculation even if the patch carries no topic.
  return commitElements(repo, [patch], keepingRange(applySummaryPatch), true)
}

export function commitSummaryPatches(repo: Repository, summaryPatchById: PatchesById<SummaryPatch>): Repository {
  return commitElements(repo, withIds(summaryPatchById), keepingRange(applySummaryPatch), true)
}

export function commitZonePatch(repo: Repository, patch: ZonePatch): Repository {
  return commitElements(repo, [patch], applyZonePatch)
}

export function commitZonePatches(repo: Repository, zonePatchById: PatchesById<ZonePatch>): Repository {
  return commitElements(repo, withIds(zonePatchById), applyZonePatch)
}

/** Whether the patch can change what any topic's task looks like. */
export function topicPatchTouchesTasks(repo: Repository, patch: TopicPatch): boolean {
  // On the patched topic itself any change of extensions counts, null included; topics nested in
  // the patch count only with a task entry.
  if (patch.extensions !== undefined) return true
  const { children, detachedChildren, summaries, callout } = patch
  // A new list or callout can drop topics that have tasks, which the patch itself doesn't show. So
  // it is enough that the sheet has tasks now.
  if ([children, detachedChildren, summaries, callout].some(given => given !== undefined)) {
    const sheetId = ownerSheetIdOf(repo, patch.id)
    if (sheetId !== null && sheetHasTasks(repo, sheetId)) return true
  }
  const pending = topicPatchesWithin(patch)
  for (let nested = pending.pop(); nested !== undefined; nested = pending.pop()) {
    // A task entry of null counts too, since only the key is looked for. A topic in
    // `additionalChildren` with that key gives true even on a sheet without tasks.
    if (nested.extensions && Object.hasOwn(nested.extensions, ExtensionProviders.Task)) return true
    for (const below of topicPatchesWithin(nested)) pending.push(below)
  }
  return false
}

/**
 * Goes down one level only; the caller repeats it for each topic found.
 */
function topicPatchesWithin(patch: TopicPatch): TopicPatch[] {
  const insertions = [...(patch.additionalChildren ?? []), ...(patch.additionalDetachedChildren ?? [])]
  const associations = [...insertions, patch.childrenAssociations]
  // Summaries can come with the patch itself, with inserted topics or with the new children, and
  // each may bring a topic of its own.
  const summaries = [patch, ...associations]
    .flatMap(part => part?.summaries ?? [])
    .concat(patch.additionalSummaries ?? [])
  return [
    ...(patch.children ?? []),
    ...(patch.detachedChildren ?? []),
    ...summaries.flatMap(({ topic }) => topic ?? []),
    ...(patch.callout ? [patch.callout] : []),
    ...insertions.flatMap(({ topics }) => topics),
  ]
}

function withIds<Patch extends { id: string }>(patchById: PatchesById<Patch>): Patch[] {
  // The id comes after the spread so that the map's key wins over an id the patch may still hold
  // at run time. The caller's patches stay unchanged, and the map's order is the order of
  // application.
  return Array.from(patchById, ([id, patch]) => ({ ...patch, id }) as Patch)
}

function commitTopics(repo: Repository, patches: readonly TopicPatch[], touchesTasks: boolean): Repository {
  return runDocumentTransaction(repo, (draft, context) => {
    if (touchesTasks) context.registerTaskRecalculation()
    for (const patch of patches) {
      // Looked up in the draft and not in `repo`, so that each patch sees what the earlier ones of
      // the batch did.
      const ownerSheetId = requireValue(ownerSheetIdOf(draft, patch.id))
      context.registerRelatedSheet(ownerSheetId)
      // An id that has a sheet but no topic type fails here.
      applyTopicPatch(draft, patch, requireValue(topicTypeOf(draft, patch.id)), { ...context, ownerSheetId })
    }
  })
}

type ApplyPatch<Patch> = (draft: RepositoryDraft, patch: Patch, context: ChildContext) => string

function commitElements<Patch extends { id: string }>(
  repo: Repository,
  patches: readonly Patch[],
  apply: ApplyPatch<Patch>,
  touchesTasks = false,
): Repository {
  return runDocumentTransaction(repo, (draft, context) => {
    if (touchesTasks) context.registerTaskRecalculation()
    for (const patch of patches) {
      const ownerSheetId = requireValue(ownerSheetIdOf(draft, patch.id))
      context.registerRelatedSheet(ownerSheetId)
      // The context is built anew for each patch, because sheet and parent can differ within a
      // batch.
      apply(draft, patch, { ...context, ownerSheetId, parentTopicId: parentTopicIdOf(draft, patch.id) ?? '' })
    }
  })
}

/** A boundary or summary that a patch would give a range without such children keeps the one it had. */
function keepingRange<Patch extends BoundaryPatch | SummaryPatch>(apply: ApplyPatch<Patch>): ApplyPatch<Patch> {
  return (draft, patch, context) => {
    const parent = requireValue(topicElementOf(draft, context.parentTopicId))
    const before = rangedRecordOf(draft, patch.id)
    // The old ends are taken out before the patch is applied; afterwards the lookup gives the
    // patched ones.
    const { rangeStart, rangeEnd } = before
    const id = apply(draft, patch, context)
    const after = rangedRecordOf(draft, patch.id)
    // With three children and a range of 1 to 2, a patch to 0 to 5 fails because 5 isn't below 3,
    // and both ends go back to 1 and 2, the valid start included. Ends cleared with null are
    // restored as well. A boundary around its parent is exempt, judged by its type after the
    // patch.
    if (!isAroundParent(after) && !validRange(rangeOf(after), parent.children?.length ?? 0)) {
      setElementField(draft, after, 'rangeStart', rangeStart)
      setElementField(draft, after, 'rangeEnd', rangeEnd)
    }
    return id
  }
}

/**
 * Fails for any other element type, so callers can read the range fields without a check.
 */
function rangedRecordOf(draft: RepositoryDraft, id: string) {
  const element = lookupElement(draft, id)
  return requireValue(element?.type === 'boundary' || element?.type === 'summary' ? element : null)
}
