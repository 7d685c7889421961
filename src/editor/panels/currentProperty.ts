import type { EditContext } from '../../editing/context/editContext'
import type {
  ComputedProperty,
  PropertyComputer,
  PropertyComputingOptions,
} from '../../editing/properties/kit/propertyComputer'
import { execActionFrom, executorOptionsFor } from '../actions/runOperations'
import { requireEditor } from '../pageState'
import type { SheetStateValue } from '../sheets/sheetState'

// Panels keep no properties. One that was computed for the last figure would write into the sheet of that time, and
// throw away every edit since.

/** The property of the shown sheet as it is now, for its selection or for the given topics. */
export function currentProperty<Value>(
  computer: PropertyComputer<Value>,
  topicIds?: readonly string[],
): ComputedProperty<Value> | null {
  return propertyIn(requireEditor().getCurrentSheetStateValue(), computer, topicIds)
}

export function propertyIn<Value>(
  value: SheetStateValue,
  computer: PropertyComputer<Value>,
  topicIds?: readonly string[],
): ComputedProperty<Value> | null {
  const context: EditContext = topicIds ? { ...value, selection: { kind: 'topics', topics: topicIds } } : value
  return computer(context, propertyOptionsFor(value))
}

function propertyOptionsFor(value: SheetStateValue): PropertyComputingOptions {
  return { ...value.propertyComputingContext.options, ...executorOptionsFor(value) }
}

/** Writes a property of the selection as one edit. False where it is absent or read-only. */
export function mutateProperty<Value>(computer: PropertyComputer<Value>, chosen: NoInfer<Value>): boolean {
  return execActionFrom(value => {
    const mutate = propertyIn(value, computer)?.mutate
    return mutate ? () => mutate(chosen) : null
  })
}
