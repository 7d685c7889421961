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
   * Makes a plain copy by naming each property. A record with more than a dozen properties that is put together name by
   * name, or by spreading, takes several times as long to make, and to read ever after.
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
  // The first record of a look is one of these, and a draft has a getter for every name of `Values`.
  const first = (look?.firstRecord ?? null) as Values | null
  const shared =
    look && first && look.answerFor(context, watch => shareProperties(watch, key, rules, extensions, first))
  if (first && shared?.ownIndexes.length === 0) return first

  const shape = shared ? shared.shape : shapeOf(rules, extensions && tableForGroupsOf(extensions, context))
  const draft = new shape.Draft(shape, shared ? shared.values : shape.constants)
  draft.context = { ...context, [key]: draft }
  if (first && shared) return withValuesOf(draft, shared.ownIndexes, copyRecord?.(first) ?? { ...first })
  const record = copyRecord?.(draft as Values) ?? (withValuesOf(draft, shape.indexes, { ...rules }) as Values)
  if (look) look.firstRecord ??= record
  return record
}

// Engines copy a record as a whole many times faster than they add that many members one by one.
function withValuesOf<Copy extends object>(draft: Draft, indexes: readonly number[], copy: Copy): Copy {
  const { names } = draft.shape
  for (const index of indexes) (copy as Record<string, unknown>)[names[index]!] = draft.valueAt(index)
  return copy
}

interface SharedProperties {
  readonly shape: RecordShape
  /** Undefined where every element has a value of its own. */
  readonly values: readonly unknown[]
  readonly ownIndexes: readonly number[]
}

/** Null when the elements may not even have the same extensions. */
function shareProperties<Context extends object>(
  { context, isContent }: ComputationWatch<Context>,
  key: string,
  rules: object,
  extensions: object | undefined,
  firstRecord: object,
): SharedProperties | null {
  let fitting = extensions
  const haveSameExtensions = isContent(() => {
    fitting = extensions && tableForGroupsOf(extensions, context)
  })
  if (!haveSameExtensions) return null
  const shape = shapeOf(rules, fitting)
  const draft = new shape.Draft(shape, shape.constants)
  // Copied with its getters, which are what notices.
  draft.context = Object.defineProperties(
    {},
    { ...Object.getOwnPropertyDescriptors(context), [key]: { enumerable: true, value: draft } },
  )
  const values = shape.constants.slice()
  const ownIndexes = shape.indexes.filter(index => {
    const isShared = isContent(() => void draft.valueAt(index))
    if (isShared) values[index] = Reflect.get(firstRecord, shape.names[index]!)
    // What it has found out on the way may not be for all either.
    else draft.values = values.slice()
    return !isShared
  })
  return { shape, values, ownIndexes }
}

type Computation = (context: unknown) => unknown

/** How the records of one table of rules are computed with one table of extensions. */
interface RecordShape {
  /** Those of the rules, then those that only an extension knows: these are computed when another one reads them. */
  readonly names: readonly string[]
  /** Of the properties that the plain record has. */
  readonly indexes: readonly number[]
  readonly computations: readonly Computation[]
  /** The values that are the same for all elements; undefined for the others. */
  readonly constants: readonly unknown[]
  readonly Draft: typeof Draft
}

/** The record under construction. Its subclasses have one getter for each property. */
class Draft {
  context: unknown = null
  values: unknown[]

  constructor(
    readonly shape: RecordShape,
    knownValues: readonly unknown[],
  ) {
    this.values = knownValues.slice()
  }

  valueAt(index: number): unknown {
    const known = this.values[index]
    if (known !== undefined) return known
    const value = this.shape.computations[index]!(this.context)
    this.values[index] = value
    return value
  }
}

interface ShapesOfRules {
  readonly byExtensions: WeakMap<object, RecordShape>
  /** Rules read drafts fastest when all of them are of one class. */
  readonly draftByNames: Map<string, typeof Draft>
}

// Shapes depend on the tables alone, which live as long as the program and the merged extensions do.
const shapes = new WeakMap<object, ShapesOfRules>()
const NO_EXTENSIONS = {}

function shapeOf(rules: object, extensions: object = NO_EXTENSIONS): RecordShape {
  let known = shapes.get(rules)
  if (!known) {
    known = { byExtensions: new WeakMap(), draftByNames: new Map() }
    shapes.set(rules, known)
  }
  let shape = known.byExtensions.get(extensions)
  if (!shape) {
    shape = makeShape(new Map(Object.entries(rules)), new Map(Object.entries(extensions)), known.draftByNames)
    known.byExtensions.set(extensions, shape)
  }
  return shape
}

function makeShape(
  rules: ReadonlyMap<string, Computation>,
  extensions: ReadonlyMap<string, ExtensionFunction<unknown, unknown>>,
  draftByNames: Map<string, typeof Draft>,
): RecordShape {
  const names = [...new Set([...rules.keys(), ...extensions.keys()])]
  const DraftOfNames = draftByNames.get(names.join()) ?? draftWithGetters(names)
  draftByNames.set(names.join(), DraftOfNames)
  return {
    names,
    indexes: Array.from(rules.keys(), (_name, index) => index),
    computations: names.map(name => computationOf(name, rules.get(name), extensions.get(name))),
    constants: names.map(name => {
      const answer = extensions.get(name) ?? rules.get(name)
      // What takes no context is the same for all elements.
      return answer?.length === 0 ? (answer as () => unknown)() : undefined
    }),
    Draft: DraftOfNames,
  }
}

function draftWithGetters(names: readonly string[]): typeof Draft {
  class DraftWithGetters extends Draft {}
  names.forEach((name, index) => {
    Object.defineProperty(DraftWithGetters.prototype, name, {
      enumerable: true,
      get(this: Draft) {
        return this.valueAt(index)
      },
    })
  })
  return DraftWithGetters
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
