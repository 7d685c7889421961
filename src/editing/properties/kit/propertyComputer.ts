import { isRawObject } from '../../../basics/rawJson'
import type { FontFace } from '../../../toolkit/text/fonts'
import type { TextAttributes } from '../../../toolkit/text/textSpan'
import type { EditContext } from '../../context/editContext'
import type { ExecutorOptions } from '../../context/executor'

/**
 * One thing that a panel shows and changes of whatever is selected; null where it doesn't apply. It only reads figures:
 * all work on the document is left to `mutate`.
 */
export type PropertyComputer<Value> = (
  context: EditContext,
  options?: PropertyComputingOptions,
) => ComputedProperty<Value> | null

export interface ComputedProperty<Value> {
  /** The first of the values. */
  readonly value: Value
  /** Those of all selected objects, each once. */
  readonly values: readonly Value[]
  /** What all selected objects offer. */
  readonly possibleValues?: readonly Value[]
  /** Null for a property that is read-only. Every call starts from the context that the property was computed for. */
  readonly mutate: Mutate<Value> | null
}

export type Mutate<Value> = (value: Value) => EditContext

export type PropertyComputingOptions = ExecutorOptions & {
  /** How the text at the caret of a running title edit looks. */
  readonly typingAttributes?: TextAttributes | null
  /** Hands a change to the running title edit, as a function of what each run has now. */
  readonly applyTextAttributes?: (attributesFor: (current: TextAttributes) => TextAttributes) => void
  /** The text of the running title edit is only selected, not typed: a change is written at once and ends the edit. */
  readonly isViewingTextSession?: boolean
  readonly fontsInSameFamily?: (family: string) => readonly FontFace[]
  readonly fontFamilies?: readonly string[]
}

/** Each piece of a computer is told what the computer was asked about. */
type Step<Subject, Answer> = (subject: Subject, context: EditContext, options: PropertyComputingOptions) => Answer

export type ObjectCollector<Subject> = (context: EditContext, options: PropertyComputingOptions) => readonly Subject[]
export type ValueCollector<Subject, Value> = Step<readonly Subject[], readonly Value[]>
export type ChangeDescriber<Subject, Value> = Step<readonly Subject[], Mutate<Value> | null>
export type ObjectChange<Value> = Step<Value, EditContext>

export function makeObjectBasedPropertyComputer<Subject, Value>(
  collectObjects: ObjectCollector<Subject>,
  collectValues: ValueCollector<Subject, Value>,
  describeChange: ChangeDescriber<Subject, Value>,
  collectPossibleValues?: ValueCollector<Subject, Value>,
): PropertyComputer<Value> {
  return (context, options = {}) => {
    const objects = collectObjects(context, options)
    if (objects.length === 0) return null
    const values = collectValues(objects, context, options)
    if (values.length === 0) return null
    return {
      value: values[0] as Value,
      values,
      ...(collectPossibleValues && { possibleValues: collectPossibleValues(objects, context, options) }),
      mutate: describeChange(objects, context, options),
    }
  }
}

/** Values are equal when their keys are: thousands of selected topics have thousands of widths. */
type KeyOf<Value> = (value: Value) => unknown

/** The distinct values, each at the place of its first occurrence. */
export function makeValueCollector<Subject, Value>(
  getValue: Step<Subject, Value>,
  keyOf: KeyOf<Value> = structuralKeyOf,
): ValueCollector<Subject, Value> {
  return (objects, context, options) => {
    const distinct = new Map<unknown, Value>()
    let previous: { readonly value: Value } | null = null
    for (const object of objects) {
      const value = getValue(object, context, options)
      // Topics that look alike share their records.
      if (previous && previous.value === value) continue
      previous = { value }
      const key = keyOf(value)
      if (!distinct.has(key)) distinct.set(key, value)
    }
    return [...distinct.values()]
  }
}

/** The values that all objects offer, in the order of the first. */
export function makePossibleValueCollector<Subject, Value>(
  getPossibleValues: Step<Subject, readonly Value[]>,
  keyOf: KeyOf<Value> = structuralKeyOf,
): ValueCollector<Subject, Value> {
  return (objects, context, options) => {
    const [first = [], ...others] = new Set(objects.map(object => getPossibleValues(object, context, options)))
    return others.reduce((common, offered) => {
      const keys = new Set(offered.map(keyOf))
      return common.filter(value => keys.has(keyOf(value)))
    }, first)
  }
}

/** Changes one object after the other. One that refuses, by answering null, makes the whole property read-only. */
export function makeValueChangeDescriber<Subject, Value>(
  changeOf: (
    object: Subject,
    context: EditContext,
    options: PropertyComputingOptions,
    objects: readonly Subject[],
  ) => ObjectChange<Value> | null,
): ChangeDescriber<Subject, Value> {
  return (objects, context, options) => {
    const changes = objects.map(object => changeOf(object, context, options, objects))
    if (!changes.every(change => change !== null)) return null
    return value => changes.reduce((changed, change) => change(value, changed, options), context)
  }
}

/** Changes all objects at once, or refuses by answering null. */
export function makeCollectionChangeDescriber<Subject, Value>(
  describe: Step<readonly Subject[], ObjectChange<Value> | null>,
): ChangeDescriber<Subject, Value> {
  return (objects, context, options) => {
    const change = describe(objects, context, options)
    return change && (value => change(value, context, options))
  }
}

export const readOnly = (): null => null

function structuralKeyOf(value: unknown): unknown {
  if (typeof value !== 'object' || value === null) return value
  // The mark keeps a record apart from a text that spells it.
  return `\0${JSON.stringify(value, (_, member) => (isRawObject(member) ? withSortedKeys(member) : member))}`
}

const withSortedKeys = (record: object) =>
  Object.fromEntries(Object.entries(record).sort(([a], [b]) => (a < b ? -1 : 1)))
