import { IncomingMessage, MessageType } from '@hocuspocus/server'
import * as Y from 'yjs'

/** Pages write each object as a shared one, so their values are flat. */
const MOST_LEVELS = 100

/**
 * Whether the message of a client writes a value that is nested deeply. The server could read it, but then not send the
 * document to the next who joins: writing such a value overflows the call stack.
 */
export function bringsDeepValue(message: Uint8Array): boolean {
  const update = updateIn(message)
  return update !== null && Y.decodeUpdate(update).structs.some(isDeep)
}

function updateIn(bytes: Uint8Array): Uint8Array | null {
  const message = new IncomingMessage(bytes)
  message.readVarString()
  const type: number = message.readVarUint()
  // The first step of a synchronisation only asks.
  const isUpdate = (type === MessageType.Sync || type === MessageType.SyncReply) && message.readVarUint() > 0
  return isUpdate ? message.readVarUint8Array() : null
}

function isDeep(struct: Y.Item | Y.GC | object): boolean {
  if (!(struct instanceof Y.Item) || struct.content instanceof Y.ContentDoc) return false
  let values = Object.values(struct.content).filter(isPlain)
  for (let level = 0; level <= MOST_LEVELS && values.length > 0; level++) {
    values = values.flatMap(value => Object.values(value).filter(isPlain))
  }
  return values.length > 0
}

const isPlain = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !ArrayBuffer.isView(value) && !(value instanceof Y.AbstractType)
