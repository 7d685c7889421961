import type { SheetView } from '../../../document/views/sheetView'
import {
  makeObjectBasedPropertyComputer,
  makeValueChangeDescriber,
  makeValueCollector,
  type ObjectCollector,
  type PropertyComputer,
} from './propertyComputer'

export interface SheetPropertyDescription<Subject, Value> {
  readonly value: (subject: Subject) => Value
  readonly change: (value: Value, sheet: SheetView, subject: Subject) => SheetView
  readonly allowed?: (subject: Subject) => boolean
  /** Asked of the first subject alone. */
  readonly choices?: (subject: Subject) => readonly Value[]
}

/** A property whose change is more than attributes of the selected elements: a function of the sheet, for each. */
export function sheetProperty<Subject, Value>(
  collect: ObjectCollector<Subject>,
  { value, change, allowed = () => true, choices }: SheetPropertyDescription<Subject, Value>,
): PropertyComputer<Value> {
  return makeObjectBasedPropertyComputer(
    collect,
    makeValueCollector(value),
    makeValueChangeDescriber(subject =>
      allowed(subject) ? (chosen, context) => ({ ...context, sheet: change(chosen, context.sheet, subject) }) : null,
    ),
    choices && (([first]) => (first === undefined ? [] : choices(first))),
  )
}
