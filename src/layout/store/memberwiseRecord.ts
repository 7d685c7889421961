import type { RecordSlot } from './storeMembers'

/**
 * For records that change with every key that is typed into a topic's title. Other topics read them too: these come to
 * depend on the members that they read, so that typing doesn't reach the topics around, and on the whole record when they
 * look for others.
 */
export class MemberwiseRecord<Value extends object> implements ProxyHandler<Value> {
  private record: Value | null = null
  private view: Value | null = null

  constructor(readonly slot: RecordSlot<Value>) {}

  /** The record, which must exist, or what stands for it. */
  read(): Value {
    if (!this.slot.isReadByOther) return this.slot.read()
    const record = this.slot.value ?? this.slot.read()
    if (this.view === null || this.record !== record) {
      this.record = record
      this.view = new Proxy(record, this)
    }
    return this.view
  }

  get(target: Value, name: string | symbol): unknown {
    if (typeof name === 'string' && isMemberOf(target, name)) return this.slot.readMember(name)
    this.slot.read()
    return undefined
  }

  has(target: Value, name: string | symbol): boolean {
    this.slot.read()
    return Reflect.has(target, name)
  }

  ownKeys(target: Value): (string | symbol)[] {
    this.slot.read()
    return Reflect.ownKeys(target)
  }
}

function isMemberOf<Target extends object>(target: Target, name: string): name is keyof Target & string {
  return name in target
}
