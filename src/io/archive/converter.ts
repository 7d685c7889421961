import { KorvaBuilder } from './builder'
import type { EntryContent } from './nodes/node'
import { bytesOf, openZip, textOf, type Zip } from './zip'

/** What importers start from: the imported file, and a builder to fill. */
export class KorvaConverter {
  readonly korvaBuilder = new KorvaBuilder()
  readonly context = new Map<string, unknown>()

  constructor(readonly rawData: EntryContent) {}

  async loadRawDataAsString(): Promise<string> {
    return textOf(this.rawData)
  }

  /** Fails for data that is no zip. */
  async loadRawDataAsZip(): Promise<Zip> {
    return openZip(bytesOf(this.rawData))
  }

  setContextItem(key: string, value: unknown): void {
    this.context.set(key, value)
  }

  getContextItem(key: string): unknown {
    return this.context.get(key)
  }
}
