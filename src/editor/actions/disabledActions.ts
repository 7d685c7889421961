import { $editable } from '../pageState'
import type { SheetStateValue } from '../sheets/sheetState'
import { ActionsMayDisabled } from './actionTable'
import { type MenuTest, menuTests } from './menuTests'
import { type Action, executorOptionsFor } from './runOperations'

/** The names of the actions and menu entries that don't apply now; all of them while the map can only be read. */
export function computeDisabledActions(value: SheetStateValue): readonly string[] {
  const isEditable = $editable.value
  const options = executorOptionsFor(value)
  const actions = Object.entries<Action>(ActionsMayDisabled)
  const tests = Object.entries<MenuTest>(menuTests)
  return [
    ...actions.filter(([, action]) => !(isEditable && action(value, options))),
    ...tests.filter(([, isAvailable]) => !(isEditable && isAvailable(value))),
  ].map(([name]) => name)
}
