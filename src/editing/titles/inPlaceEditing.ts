import type { SheetView } from '../../document/views/sheetView'
import type { EditContext } from '../context/editContext'
import {
  type Executor,
  type ExecutorFactory,
  type ExecutorOptions,
  firstExecutableMutationFactoryFrom,
} from '../context/executor'
import { makeExecutorForCommittingLegendItemName } from './legendItemNames'
import { matrixHeadTitleEditTarget, matrixLeadingHeadTitleEditTarget } from './matrixHeadTargets'
import {
  boundaryTitleEditTarget,
  relationshipTitleEditTarget,
  topicTitleEditTarget,
  zoneTitleEditTarget,
} from './richTitleTargets'
import type { TitleEditTarget } from './titleEditTarget'
import {
  makeExecutorForCommittingTitleEditing,
  makeExecutorForStartingTitleEditingOnSelectedObject,
  revealTextInput,
  type TitleCommitStep,
} from './titleSteps'

// Starting and ending a title edit, whatever kind of object it is of.

const targetsButZones: readonly TitleEditTarget<unknown, unknown>[] = [
  topicTitleEditTarget,
  boundaryTitleEditTarget,
  relationshipTitleEditTarget,
  matrixHeadTitleEditTarget,
  matrixLeadingHeadTitleEditTarget,
]
const targets: typeof targetsButZones = [...targetsButZones, zoneTitleEditTarget]

/** Commits the running title edit. */
export const makeExecutorForFinishingInPlaceEditing: TitleCommitStep = firstExecutableMutationFactoryFrom([
  ...targets.map(makeExecutorForCommittingTitleEditing),
  makeExecutorForCommittingLegendItemName,
])

/** Commits a title edit, and drops any other session. */
export const makeExecutorForInterruptingEditSession: ExecutorFactory = (context, options) => {
  if (!context.editSession) return null
  return () =>
    makeExecutorForFinishingInPlaceEditing(context, options)?.() ?? {
      ...context,
      editSession: null,
      pointerTarget: null,
    }
}

/** What a command that changes the sheet starts from: the context once the running session, if any, has ended. */
export function interrupted(context: EditContext, options: ExecutorOptions): EditContext {
  return makeExecutorForInterruptingEditSession(context, options)?.() ?? context
}

/** The executor of a command that changes the sheet and leaves the selection as it is. */
export function changingSheet<Payload = void>(
  context: EditContext,
  options: ExecutorOptions,
  change: (sheet: SheetView, payload: Payload) => SheetView,
): Executor<Payload> {
  return payload => {
    const before = interrupted(context, options)
    return { ...before, sheet: change(before.sheet, payload), pointerTarget: null }
  }
}

export const makeExecutorForStartingInPlaceEditingOfSelection: ExecutorFactory = startingOnSelected(targets)

const startOnHostRequest = startingOnSelected(targetsButZones)

/** Opens the title of the first selected object, and scrolls to it. */
export const makeExecutorForStartingInPlaceEditingForPrimarilySelectedObjectReveal: ExecutorFactory = (
  context,
  options,
) => {
  const start = startOnHostRequest(context, options)
  return start && (() => revealTextInput(start()))
}

/** Opens the title of the one topic that was just inserted, if the options ask for that. */
export const makeExecutorForStartingTitleEditingAfterInsertingTopic: ExecutorFactory = (context, options) => {
  const { selection } = context
  if (!options.shouldStartEditingAfterInsertingTopic) return null
  if (selection?.kind !== 'topics' || selection.topics.length > 1) return null
  return () => makeExecutorForStartingInPlaceEditingOfSelection(context, options)?.() ?? context
}

function startingOnSelected(kinds: readonly TitleEditTarget<unknown, unknown>[]): ExecutorFactory {
  return firstExecutableMutationFactoryFrom(kinds.map(makeExecutorForStartingTitleEditingOnSelectedObject))
}
