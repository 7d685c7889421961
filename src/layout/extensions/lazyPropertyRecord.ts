import type { ContextWithRecord } from '../figures/runContext'
import type { ExtensionFunction, ExtensionTable } from './extensionChain'

/**
 * How each property of a record is computed by default, in the order of the record. A rule may read any other property
 * through the record in its context: it is computed first, so the rules must not read each other in a circle.
 */
export type PropertyRules<Context, Key extends string, Values> = {
  readonly [Name in keyof Values]-?: (context: ContextWithRecord<Context, Key, Values>) => Values[Name]
}

/**
 * Computes every property once, by its rule wrapped by the extension of its name. While that goes on, the computations
 * find the record under `key` in their context; the record that is handed out is a plain one, in which a property without
 * a value is undefined.
 *
 * `copyRecord` makes that plain record by naming each property. A record with more than a dozen properties that is put
 * together name by name takes several times as long to make, and to read ever after.
 */
export function makeLazyPropertyRecord<Context extends object, Key extends string, Values extends object>(
  context: Context,
  key: Key,
  rules: PropertyRules<Context, Key, Values>,
  extensions?: ExtensionTable<ContextWithRecord<Context, Key, Values>, Values>,
  copyRecord?: (record: Values) => Values,
): Values {
  const { names, Draft } = shapeOf(rules, extensions)
  const draft = new Draft()
  draft.context = { ...context, [key]: draft }
  // The draft has a getter for every name of `Values`, and each answers a value of that member's type.
  if (copyRecord) return copyRecord(draft as unknown as Values)
  // Engines copy a record as a whole many times faster than they add that many members one by one.
  const record: Record<string, unknown> = { ...rules }
  for (const name of names) record[name] = (draft as unknown as Record<string, unknown>)[name]
  return record as Values
}

type Computation = (context: unknown) => unknown

/** The record under construction: one getter for each property, and the values computed so far. */
interface RecordDraft {
  context: unknown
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
    readonly values: unknown[] = new Array(names.length)
  }
  names.forEach((name, index) => {
    const rule = rules.get(name)
    // What takes no context is the same for all elements.
    if (rule?.length === 0 && !extensions.has(name)) {
      Object.defineProperty(Draft.prototype, name, { enumerable: true, value: rule(null) })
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
