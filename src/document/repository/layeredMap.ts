/**
 * A map that is cheap to change a little: its versions share one large base and differ in a small layer of changes,
 * which is folded into a new base once it has grown. Null in the layer marks a deleted key.
 */
export class LayeredMap<Value extends NonNullable<unknown>> {
  protected constructor(
    protected readonly base: ReadonlyMap<string, Value>,
    protected changes: ReadonlyMap<string, Value | null>,
  ) {}

  static empty<Value extends NonNullable<unknown>>(): LayeredMap<Value> {
    return new LayeredMap<Value>(new Map(), new Map())
  }

  get(key: string): Value | undefined {
    const changed = this.changes.get(key)
    return changed === undefined ? this.base.get(key) : (changed ?? undefined)
  }

  has(key: string): boolean {
    return this.get(key) !== undefined
  }

  /** In the order in which the keys were first set. */
  *entries(): Generator<readonly [string, Value]> {
    for (const [key, value] of this.base) {
      const changed = this.changes.get(key)
      if (changed === undefined) yield [key, value]
      else if (changed !== null) yield [key, changed]
    }
    for (const [key, value] of this.changes) {
      if (value !== null && !this.base.has(key)) yield [key, value]
    }
  }

  /** The keys whose values are other ones here than in the former version, new and deleted keys among them. */
  *keysChangedSince(former: LayeredMap<Value>): Generator<string> {
    if (former === this) return
    const keys: Iterable<string> =
      former.base === this.base
        ? new Set([...former.changes.keys(), ...this.changes.keys()])
        : new Set([...former.base.keys(), ...former.changes.keys(), ...this.base.keys(), ...this.changes.keys()])
    for (const key of keys) if (former.get(key) !== this.get(key)) yield key
  }

  /** A copy to write into; this map stays as it is. */
  edit(): LayeredMapDraft<Value> {
    return new LayeredMapDraft(this, this.base, this.changes)
  }
}

export class LayeredMapDraft<Value extends NonNullable<unknown>> extends LayeredMap<Value> {
  private written: Map<string, Value | null> | null = null

  constructor(
    private readonly origin: LayeredMap<Value>,
    base: ReadonlyMap<string, Value>,
    changes: ReadonlyMap<string, Value | null>,
  ) {
    super(base, changes)
  }

  set(key: string, value: Value): void {
    this.writable().set(key, value)
  }

  delete(key: string): void {
    if (this.base.has(key)) this.writable().set(key, null)
    else if (this.changes.has(key)) this.writable().delete(key)
  }

  /** The map as it was when the draft was made. */
  get before(): LayeredMap<Value> {
    return this.origin
  }

  /** Ends the writing: the draft must not be written afterwards. */
  finish(): LayeredMap<Value> {
    if (this.written === null) return this.origin
    // A layer of about the square root keeps both the copy of the layer and the share of the folding small.
    if (this.written.size <= 64 + 2 * Math.sqrt(this.base.size)) return new LayeredMap(this.base, this.written)
    // Over an empty base the layer has no deleted keys, and serves as the new base itself.
    const folded = (this.base.size === 0 ? this.written : new Map(this.base)) as Map<string, Value>
    for (const [key, value] of this.base.size === 0 ? [] : this.written) {
      if (value === null) folded.delete(key)
      else folded.set(key, value)
    }
    return new LayeredMap<Value>(folded, new Map())
  }

  private writable(): Map<string, Value | null> {
    if (this.written === null) {
      this.written = new Map(this.changes)
      this.changes = this.written
    }
    return this.written
  }
}
