import * as Y from 'yjs'
import { isUnsupportedDataStructureVersion, readDataStructureVersion } from '../../document/archive/versions'
import { sharedMetadataOf } from '../binding/sharedJson'
import { DEFAULT_LOCAL_ORIGIN } from './origins'

const KEY = 'dataStructureVersion'

/**
 * Watches for a newer version that somebody writes into the file and nothing with it. A newer program writes its content
 * at the same time, and is left alone; a version alone would only lock everybody out.
 */
export type BareVersion = {
  /** Whether the file is newer than the page in its version alone. */
  isThere(): boolean
  /** Writes the version that the page has read. */
  takeBack(): void
  stop(): void
}

export function watchBareVersion(shared: Y.Doc): BareVersion {
  const metadata = sharedMetadataOf(shared)
  const isNewer = (version: unknown) => isUnsupportedDataStructureVersion(readDataStructureVersion({ [KEY]: version }))
  let readVersion = metadata.get(KEY)
  /** Who wrote the version, and how much he had written by then. */
  let writing: { readonly author: number; readonly clock: number } | null = null

  function onChange({ keys, keysChanged }: Y.YMapEvent<unknown>, transaction: Y.Transaction): void {
    if (!keysChanged.has(KEY)) return
    const version = metadata.get(KEY)
    const wasBare = writing !== null && transaction.beforeState.get(writing.author) === writing.clock
    const followsReadable = wasBare || !isNewer(keys.get(KEY)?.oldValue)
    if (!isNewer(version)) {
      readVersion = version
      writing = null
      return
    }
    const authors = [...transaction.afterState].filter(
      ([client, clock]) => clock !== (transaction.beforeState.get(client) ?? 0),
    )
    const [first] = authors
    const isAlone = authors.length === 1 && transaction.changed.size === 1 && keysChanged.size === 1
    writing = followsReadable && isAlone && first ? { author: first[0], clock: first[1] } : null
  }

  metadata.observe(onChange)
  return {
    isThere: () => writing !== null && Y.getState(shared.store, writing.author) === writing.clock,
    takeBack() {
      shared.transact(() => {
        if (readVersion === undefined) metadata.delete(KEY)
        else metadata.set(KEY, readVersion)
      }, DEFAULT_LOCAL_ORIGIN)
    },
    stop: () => metadata.unobserve(onChange),
  }
}
