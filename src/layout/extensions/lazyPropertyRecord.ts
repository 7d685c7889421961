import { reuseUnchanged } from '../engine/unchangedParts'
import type { ContextWithRecord } from '../figures/runContext'
import { type ExtensionFunction, type ExtensionTable, tableForGroupsOf } from './extensionChain'

/**
 * How each property of a record is computed by default, in the order of the record. A rule may read any other property
 * through the record in its context: it is computed first, so the rules must not read each other in a circle.
 */
export type PropertyRules<Context, Key extends string, Values> = {
  readonly [Name in keyof Values]-?: (context: ContextWithRecord<Context, Key, Values>) => Values[Name]
}

/** Runs computations in the name of many elements, and notices when they ask for what only one of them knows. */
export interface ComputationWatch<Context> {
  readonly context: Context
  /** Whether the computation has got along with what the elements have in common. */
  readonly isContent: (computation: () => void) => boolean
}

/** What many elements have in common. */
export interface SharedLook<Context> {
  /** The record of the first of them, which is made for that element alone: most changes concern a single one. */
  firstRecord: object | null
  /** What the work finds out in the name of all of them. It runs once. */
  readonly answerFor: <Answer>(context: Context, work: (watch: ComputationWatch<Context>) => Answer) => Answer
}

export interface LazyRecordOptions<Context, Values> {
  /**
   * Makes the plain record by naming each property. A record with more than a dozen properties that is put together
   * name by name takes several times as long to make, and to read ever after.
   */
  readonly copyRecord?: (record: Values) => Values
  /** Elements of the same look share the properties that depend on nothing else. */
  readonly look?: SharedLook<Context> | null
}

/**
 * Computes every property once, by its rule wrapped by the extension of its name. While that goes on, the computations
 * find the record under `key` in their context; the record that is handed out is a plain one, in which a property without
 * a value is undefined.
 */
export function makeLazyPropertyRecord<Context extends object, Key extends string, Values extends object>(
  context: Context,
  key: Key,
  rules: PropertyRules<Context, Key, Values>,
  extensions?: ExtensionTable<ContextWithRecord<Context, Key, Values>, Values>,
  { copyRecord, look = null }: LazyRecordOptions<Context, Values> = {},
): Values {
  const shape = shapeOf(rules, extensions && tableForGroupsOf(extensions, context))
  // The draft has a getter for every name of `Values`, and each answers a value of that member's type.
  const complete = (draft: RecordDraft): Values =>
    copyRecord ? copyRecord(draft as unknown as Values) : (copyByName(rules, shape, draft) as Values)
  const shared = look?.firstRecord
    ? look.answerFor(context, watch => shareProperties(watch, key, shape, complete, look.firstRecord))
    : null
  if (shared?.record) return shared.record
  const draft = new shape.Draft()
  draft.context = { ...context, [key]: draft }
  if (shared) draft.values = shared.values.slice()
  const record = complete(draft)
  if (look) look.firstRecord ??= record
  return record
}

// Engines copy a record as a whole many times faster than they add that many members one by one.
function copyByName(rules: object, { names }: RecordShape, draft: RecordDraft): object {
  const record: Record<string, unknown> = { ...rules }
  for (const name of names) record[name] = Reflect.get(draft, name)
  return record
}

interface SharedProperties<Values> {
  /** Undefined where every element has a value of its own. */
  readonly values: unknown[]
  /** When there is no such property. */
  readonly record: Values | null
}

function shareProperties<Context extends object, Values>(
  { context, isContent }: ComputationWatch<Context>,
  key: string,
  { names, Draft }: RecordShape,
  complete: (draft: RecordDraft) => Values,
  firstRecord: object | null,
): SharedProperties<Values> {
  const draft = new Draft()
  // Copied with its getters, which are what notices.
  draft.context = Object.defineProperties(
    {},
    { ...Object.getOwnPropertyDescriptors(context), [key]: { enumerable: true, value: draft } },
  )
  const values = draft.values.slice()
  let isComplete = true
  names.forEach((name, index) => {
    if (isContent(() => void Reflect.get(draft, name))) values[index] = draft.values[index]
    else {
      isComplete = false
      // What it has found out on the way may not be for all either.
      draft.values = values.slice()
    }
  })
  draft.values = values
  return { values, record: isComplete ? reuseUnchanged(firstRecord, complete(draft)) : null }
}

type Computation = (context: unknown) => unknown

/** The record under construction: one getter for each property, and the values computed so far. */
interface RecordDraft {
  context: unknown
  values: unknown[]
}

interface RecordShape {
  readonly names: readonly string[]
  readonly Draft: new () => RecordDraft
}

// The getters depend on the tables alone, which live as long as the program and the merged extensions do.
const shapes = new WeakMap<object, WeakMap<object, RecordShape>>()
const NO_EXTENSIONS = {}

function shapeOf(rules: object, extensions: object = NO_EXTENSIONS): RecordShape {
  let shapesOfRules = shapes.get(rules)
  if (!shapesOfRules) {
    shapesOfRules = new WeakMap()
    shapes.set(rules, shapesOfRules)
  }
  let shape = shapesOfRules.get(extensions)
  if (!shape) {
    shape = makeShape(new Map(Object.entries(rules)), new Map(Object.entries(extensions)))
    shapesOfRules.set(extensions, shape)
  }
  return shape
}

function makeShape(
  rules: ReadonlyMap<string, Computation>,
  extensions: ReadonlyMap<string, ExtensionFunction<unknown, unknown>>,
): RecordShape {
  const names = [...new Set([...rules.keys(), ...extensions.keys()])]
  class Draft implements RecordDraft {
    context: unknown = null
    values: unknown[] = new Array(names.length)
  }
  names.forEach((name, index) => {
    const rule = rules.get(name)
    const answer = extensions.get(name) ?? rule
    // What takes no context is the same for all elements.
    if (answer?.length === 0) {
      Object.defineProperty(Draft.prototype, name, { enumerable: true, value: (answer as () => unknown)() })
      return
    }
    const compute = computationOf(name, rule, extensions.get(name))
    Object.defineProperty(Draft.prototype, name, {
      enumerable: true,
      get(this: Draft) {
        const known = this.values[index]
        if (known !== undefined) return known
        const value = compute(this.context)
        this.values[index] = value
        return value
      },
    })
  })
  // A property that only an extension knows is computed when another one reads it.
  return { names: [...rules.keys()], Draft }
}

function computationOf(
  name: string,
  rule: Computation | undefined,
  extension: ExtensionFunction<unknown, unknown> | undefined,
): Computation {
  const byDefault: Computation =
    rule ??
    (() => {
      throw new Error(`There is no default for ${name}`)
    })
  return extension ? context => extension(context, () => byDefault(context)) : byDefault
}
