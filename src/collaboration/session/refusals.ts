import type { Session } from '../collaboration'
import type { EditorPort } from '../editorPort'

/** What a page does when the server turns it away. */
export interface RefusalPolicy {
  /** After how many milliseconds to try again; null gives up. */
  answer(reason: string): Promise<number | null>
  /** The server has accepted the page: what it said before no longer counts. */
  reset(): void
  /** Whether it gave up over something after which the start of a session goes no further. */
  hasFailed(): boolean
}

/** How long the server is given to put an earlier version of the file in place, in milliseconds. */
const RESTORING_TIME = 5000

const eventByReason = new Map<string, 'OnFileUnavailable' | 'OnFileNotFound' | 'OnDocQuarantined'>([
  ['private_access_mode', 'OnFileUnavailable'],
  ['file_not_exists', 'OnFileNotFound'],
  ['doc_quarantined', 'OnDocQuarantined'],
])

/** Waits once for a server that restores the file, and gives up in silence at every other reason. */
export function makeQuietRefusalPolicy(onRestoring: () => void): RefusalPolicy {
  let restorings = 0
  return {
    async answer(reason) {
      console.info(`The collaboration server refused the connection: ${reason}`)
      if (reason !== 'snapshot_restoring') return null
      onRestoring()
      return ++restorings === 1 ? RESTORING_TIME : null
    },
    reset() {
      restorings = 0
    },
    hasFailed: () => restorings > 1,
  }
}

/** For the main document, at its first connection and at every later one. */
export function makeRefusalPolicy(session: Session, port: EditorPort): RefusalPolicy {
  // What the restored version lacks was taken away on purpose.
  const quiet = makeQuietRefusalPolicy(() => session.shown?.sync.forgetConfirmedWrites())
  return {
    ...quiet,
    async answer(reason) {
      if (reason === 'password_required' || reason === 'password_incorrect') {
        const password = await port.requestFilePassword(reason === 'password_incorrect')
        if (password === null) return null
        session.credentials.password = password
        return 0
      }
      if (reason === 'collaboration_forbidden') {
        session.lifetime.unsubscribe()
        port.send('InitStaticMapShare', { fileId: session.request.fileId })
      }
      const event = eventByReason.get(reason)
      if (event) port.send(event, {})
      return quiet.answer(reason)
    },
  }
}
