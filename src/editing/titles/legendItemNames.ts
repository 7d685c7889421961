/*
 * Opens, changes and commits the name of a legend item. The pointer target says which item is
 * opened, and from then on the session carries its marker id. Committing goes through the same
 * `commitSession` as titles do, so a name isn't written twice.
 */
import type { ExecutorFactory } from '../context/executor'
import { isLegendLocked } from '../context/lockedObjects'
import { isTextEditSessionOf } from './titleEditTarget'
import { commitSession, type TitleChangeStep } from './titleSteps'

// The legend's items can't be selected, and their names are plain text.

export const makeExecutorForStartingLegendItemNameEditing: ExecutorFactory = (context, options) => {
  const { editSession, pointerTarget } = context
  if (editSession || pointerTarget?.kind !== 'legend-item' || isLegendLocked(options.lockedObjects)) return null
  const { markerId } = pointerTarget
  // The item comes from the drawn legend, so without a legend figure nothing opens.
  const item = options.sheetFigure?.legendFigure?.viewAttributes.sortedItems.find(({ id }) => id === markerId)
  if (!item) return null
  return () => ({ ...context, editSession: { kind: 'text-edit', source: 'legend-item', markerId, text: item.name } })
}

export const makeExecutorForChangingLegendItemName: TitleChangeStep = (context, { text }) => {
  const session = context.editSession
  // Only a missing text is refused; an empty one is a valid change and clears the name in the
  // session.
  if (!isTextEditSessionOf(session, { editSessionSource: 'legend-item' }) || text === undefined) return null
  return () => ({ ...context, editSession: { ...session, text } })
}

export const makeExecutorForCommittingLegendItemName: ExecutorFactory = context => {
  const session = context.editSession
  if (session?.kind !== 'text-edit' || session.source !== 'legend-item') return null
  return () =>
    commitSession(context, session, () => ({
      ...context,
      sheet: context.sheet.asMutable().legendMarkerNameFor(session.markerId, session.text).commit(),
    }))
}
