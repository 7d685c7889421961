import { logExternalDrop } from '../clipboard/dropLog'
import { type CommandHandlers, commandNamesBeforeDocument } from './commandTable'

/**
 * Makes the function through which the host runs commands. Commands that need a document are lost while there is none.
 * What a command does after it has returned is its own to report.
 */
export function makeDispatcher(
  handlers: CommandHandlers,
  isDocumentShown: () => boolean,
): (name: string, payload?: unknown) => void {
  const handlerByName = new Map<string, (payload: never) => void>(Object.entries(handlers))
  return (name, payload) => {
    const handler = handlerByName.get(name)
    if (!handler) {
      console.error(`Unknown toReedchime action: ${name}`)
      return
    }
    if (!commandNamesBeforeDocument.has(name) && !isDocumentShown()) {
      if (name === 'NativeExternalDrop') logLostDrop(payload)
      console.info(`toReedchime action before inited: ${name}`)
      return
    }
    try {
      // What the host sends is taken for what the command expects; a command that finds it wanting fails here.
      handler(payload as never)
    } catch (error) {
      console.error(`error occurs in toReedchime ${name}`, error)
    }
  }
}

function logLostDrop(payload: unknown): void {
  const { dropId } = (payload ?? {}) as { readonly dropId?: string }
  logExternalDrop(dropId, 'jsSkippedNotInitialized')
}
