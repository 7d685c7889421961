const readOnlyViews = new WeakMap<object, object>()

/** A record as `readOnlyView` shows it: every field can be read, and reads null when it is absent. */
export type ReadOnly<Value> = Value extends readonly (infer Item)[]
  ? readonly ReadOnly<Item>[]
  : Value extends object
    ? {
        readonly [Key in keyof Value]-?:
          | ReadOnly<Exclude<Value[Key], undefined>>
          | (undefined extends Value[Key] ? null : never)
      }
    : Value

/**
 * The record behind glass: an absent field reads null, nested records and lists come as such views too, and every
 * write fails. A record always gets the same view, so that views can be compared by identity.
 */
export function readOnlyView<Value extends object>(record: Value): ReadOnly<Value> {
  let view = readOnlyViews.get(record)
  if (view === undefined) {
    view = new Proxy(record, READ_ONLY)
    readOnlyViews.set(record, view)
    readOnlyViews.set(view, view)
  }
  return view as ReadOnly<Value>
}

const READ_ONLY: ProxyHandler<object> = {
  get(record, key) {
    // Lists keep their methods; of a record only its own fields count.
    if (typeof key === 'string' && !Array.isArray(record) && !Object.hasOwn(record, key)) return null
    const value: unknown = Reflect.get(record, key)
    if (value === undefined && typeof key === 'string') return null
    return typeof value === 'object' && value !== null ? readOnlyView(value) : value
  },
  set: () => false,
  deleteProperty: () => false,
  defineProperty: () => false,
  setPrototypeOf: () => false,
  preventExtensions: () => false,
}
