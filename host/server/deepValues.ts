import { IncomingMessage, MessageType } from '@hocuspocus/server'
import * as Y from 'yjs'

/** Pages write each object as a shared one, so their values are flat. */
const MOST_LEVELS = 100
/** Of shared maps and lists. Each topic takes three. */
const MOST_SHARED_LEVELS = 1000

/** No document has more shared levels than this. What comes in adds to it until a look at the whole tells the truth. */
const levelBounds = new WeakMap<Y.Doc, number>()

/**
 * Whether the message of a client writes a value into the document that is nested deeply. The server could read it, but
 * then not send the document to the next who joins: writing such a value overflows the call stack. So does deleting deep
 * shared maps, and a page that joins writes anew what it reads otherwise.
 */
export function bringsDeepValue(message: Uint8Array, document: Y.Doc): boolean {
  const update = updateIn(message)
  if (update === null) return false
  const { structs } = Y.decodeUpdate(update)
  if (structs.some(isDeep)) return true
  const bound = (levelBounds.get(document) ?? Number.POSITIVE_INFINITY) + structs.filter(isShared).length
  levelBounds.set(document, bound)
  return bound > MOST_SHARED_LEVELS && nestsDeeply(update, document)
}

function updateIn(bytes: Uint8Array): Uint8Array | null {
  const message = new IncomingMessage(bytes)
  message.readVarString()
  const type: number = message.readVarUint()
  // The first step of a synchronisation only asks.
  const isUpdate = (type === MessageType.Sync || type === MessageType.SyncReply) && message.readVarUint() > 0
  return isUpdate ? message.readVarUint8Array() : null
}

const isShared = (struct: object): struct is Y.Item =>
  struct instanceof Y.Item && struct.content instanceof Y.ContentType

/** Tried on a copy: what an update holds may have its place in others that came before, or are still to come. */
function nestsDeeply(update: Uint8Array, document: Y.Doc): boolean {
  const copy = new Y.Doc()
  for (const part of [Y.encodeStateAsUpdate(document), update]) Y.applyUpdate(copy, part)
  let mostLevels = 0
  for (const [client, structs] of copy.store.clients) {
    const known = Y.getState(document.store, client)
    for (const struct of structs) {
      if (!isShared(struct)) continue
      const levels = levelsAbove(struct)
      if (levels > MOST_SHARED_LEVELS && struct.id.clock >= known) return true
      mostLevels = Math.max(mostLevels, levels)
    }
  }
  if (copy.store.pendingStructs === null) levelBounds.set(document, mostLevels)
  return false
}

function levelsAbove(item: Y.Item): number {
  let levels = 0
  for (let holder: Y.Item | null = item; holder && levels <= MOST_SHARED_LEVELS; levels++) {
    holder = (holder.parent as Y.AbstractType<unknown>)._item
  }
  return levels
}

function isDeep(struct: object): boolean {
  if (!(struct instanceof Y.Item)) return false
  const { content } = struct
  let values = Object.values(content instanceof Y.ContentDoc ? content.opts : content).filter(isPlain)
  for (let level = 0; level <= MOST_LEVELS && values.length > 0; level++) {
    values = values.flatMap(value => Object.values(value).filter(isPlain))
  }
  return values.length > 0
}

const isPlain = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !ArrayBuffer.isView(value) && !(value instanceof Y.AbstractType)
