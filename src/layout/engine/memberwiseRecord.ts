import type { RecordSlot } from './storeMembers'

/** Has whoever reads a record depend on the members that he reads, and on all of it when he looks for others. */
export class MemberwiseRecord<Value extends object> implements ProxyHandler<Value> {
  private record: Value | null = null
  private view: Value | null = null

  constructor(readonly slot: RecordSlot<Value>) {}

  /** Stands for the record, which must exist. */
  forOthers(): Value {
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
