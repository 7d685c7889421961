/*
 * Folds and unfolds branches by writing their branchState, where null means unfolded.
 * branchStateToggleFor reads the figure to pick the topics that would change and the state they
 * get; the toggling executor writes that state and, after a fold, mends the selection. The folding
 * and unfolding commands are that same executor with the preference fixed. unfoldAncestorsOfTopics
 * needs no figure and works from the sheet alone.
 */
import { unique } from '../../basics/lists'
import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { BranchState } from '../../toolkit/vocabulary/folding'
import { ancestorTopicsOf } from '../../toolkit/vocabulary/topicTraversal'
import type { ExecutorFactory, ExecutorOptions } from '../context/executor'
import { hasBranchesLocked } from '../context/lockedBranches'
import { plainTopicsOf, selectionOfTopics } from '../context/selections'
import { topicsOf, updateTopics } from '../context/sheetChanges'
import { changingSheet } from '../titles/inPlaceEditing'

/** Null unfolds. Without a preference, branches unfold only when none is left to fold. */
export interface BranchStateOption {
  /**
   * Undefined and null differ here: undefined lets the branches decide, while null insists on
   * unfolding.
   */
  readonly preferredBranchState?: BranchState | null
}

/** Folds or unfolds the selected branches. What a fold hides is replaced in the selection by the folded topic. */
export const makeExecutorForTogglingTopicBranchState: ExecutorFactory<void, BranchStateOption> = (context, options) => {
  const selected = plainTopicsOf(context.selection)
  const toggle = selected && options.sheetFigure && branchStateToggleFor(selected, options.sheetFigure, options)
  if (!selected || !toggle) return null
  const { sourceTopics, targetBranchState: branchState } = toggle
  return () => {
    const after = changingSheet(context, options, sheet => updateTopics(sheet, sourceTopics, { branchState }))()
    if (branchState === null) return after
    // Ancestors come nearest first, so the last folded one is the outermost, which hides the
    // others. If A holds B, B holds C, and A and B are folded, C is replaced by A.
    const shown = topicsOf(after.sheet, selected).map(topic => (foldedAncestorsOf(topic).at(-1) ?? topic).id)
    return { ...after, selection: selectionOfTopics(unique(shown)) }
  }
}

export const makeExecutorForFolding: ExecutorFactory = (context, options) =>
  makeExecutorForTogglingTopicBranchState(context, { ...options, preferredBranchState: BranchState.Folded })

export const makeExecutorForUnfolding: ExecutorFactory = (context, options) =>
  makeExecutorForTogglingTopicBranchState(context, { ...options, preferredBranchState: null })

/** Which of the topics would change, and to what; null for none. Locks keep a branch from folding only. */
export function branchStateToggleFor(
  topicIds: readonly string[],
  sheetFigure: SheetFigure,
  { preferredBranchState, lockedObjects }: BranchStateOption & Pick<ExecutorOptions, 'lockedObjects'>,
): { readonly sourceTopics: readonly string[]; readonly targetBranchState: BranchState | null } | null {
  const folded: string[] = []
  const unfolded: string[] = []
  for (const id of topicIds) {
    const attributes = sheetFigure.topicFigureByTopicId.get(id)?.viewAttributes
    // Topics without a figure, or whose branch can't be folded, land in neither list.
    if (attributes?.isBranchFoldable) (attributes.isBranchFolded ? folded : unfolded).push(id)
  }
  // With two open branches, one folded and no preference, the two are folded; the next toggle
  // finds all three folded and opens them.
  const folds = preferredBranchState === undefined ? unfolded.length > 0 : preferredBranchState !== null
  const sourceTopics = folds ? unfolded : folded
  if (sourceTopics.length === 0 || (folds && hasBranchesLocked(unfolded, { sheetFigure, lockedObjects }))) return null
  return { sourceTopics, targetBranchState: folds ? BranchState.Folded : null }
}

/** The topics' own branches stay as they are. */
export function unfoldAncestorsOfTopics(topicIds: readonly string[], sheet: SheetView): SheetView {
  const folded = topicsOf(sheet, topicIds).flatMap(topic => foldedAncestorsOf(topic).map(({ id }) => id))
  return updateTopics(sheet, folded, { branchState: null })
}

/**
 * Reads the state stored on the topic, whereas the toggle goes by what the figure shows.
 */
export function isFolded(topic: TopicView): boolean {
  return topic.branchState === BranchState.Folded
}

/** The nearest first. */
function foldedAncestorsOf(topic: TopicView): readonly TopicView[] {
  return [...ancestorTopicsOf(topic)].filter(isFolded)
}
