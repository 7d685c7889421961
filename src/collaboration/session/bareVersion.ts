import * as Y from 'yjs'
import { isUnsupportedDataStructureVersion, readDataStructureVersion } from '../../document/archive/versions'
import { sharedMetadataOf } from '../binding/sharedJson'
import { DEFAULT_LOCAL_ORIGIN } from './origins'

const KEY = 'dataStructureVersion'
/** In milliseconds. */
const LONGEST_GAP = 2000

/**
 * Watches for a newer version that somebody writes into the file and nothing with it. A newer program writes its content
 * at the same time, or shortly before or after, and is left alone; a version alone would only lock everybody out.
 */
export interface BareVersion {
  /** Whether the file is newer than the page in its version alone. */
  isThere(): boolean
  /** Whether its content may still come. */
  isFresh(): boolean
  /** Writes the version that the page has read. */
  takeBack(): void
  stop(): void
}

export function watchBareVersion(shared: Y.Doc): BareVersion {
  const metadata = sharedMetadataOf(shared)
  const isNewer = (version: unknown) => isUnsupportedDataStructureVersion(readDataStructureVersion({ [KEY]: version }))
  let readVersion = metadata.get(KEY)
  /** Who wrote the version, and how much he had written by then. */
  let writing: { readonly author: number; readonly clock: number; readonly time: number } | null = null
  /** When each of the others last wrote anything else. */
  const contentTimes = new Map<number, number>()

  function noteContent(transaction: Y.Transaction): void {
    if (transaction.local || isVersionAlone(transaction)) return
    for (const [author] of writersIn(transaction)) contentTimes.set(author, Date.now())
  }

  const isVersionAlone = ({ changed }: Y.Transaction) =>
    [...changed].every(([type, keys]) => Object.is(type, metadata) && keys.size === 1 && keys.has(KEY))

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
    const [writer, ...others] = writersIn(transaction)
    const isAlone = writer && others.length === 0 && isVersionAlone(transaction)
    const time = Date.now()
    const hasContent = writer && time - (contentTimes.get(writer[0]) ?? -Infinity) < LONGEST_GAP
    writing = followsReadable && isAlone && !hasContent ? { author: writer[0], clock: writer[1], time } : null
  }

  metadata.observe(onChange)
  shared.on('afterTransaction', noteContent)
  return {
    isThere: () => writing !== null && Y.getState(shared.store, writing.author) === writing.clock,
    isFresh: () => writing !== null && Date.now() - writing.time < LONGEST_GAP,
    takeBack() {
      shared.transact(() => {
        if (readVersion === undefined) metadata.delete(KEY)
        else metadata.set(KEY, readVersion)
      }, DEFAULT_LOCAL_ORIGIN)
    },
    stop() {
      metadata.unobserve(onChange)
      shared.off('afterTransaction', noteContent)
    },
  }
}

/** Who has written in it, and how much each had written by its end. */
const writersIn = ({ beforeState, afterState }: Y.Transaction) =>
  [...afterState].filter(([client, clock]) => clock !== (beforeState.get(client) ?? 0))
