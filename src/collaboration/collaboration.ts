import { Subscription } from 'rxjs'
import type { CoEditor, EditorPort, ReservedLoad } from './editorPort'
import type { CollaborationStartRequest } from './hostMessages'
import type { DocumentSync } from './session/documentSync'

/** Co-editing for one page: at most one session at a time. Its libraries are loaded with the first. */
export interface Collaboration {
  /** Ends the running session and starts another. The host hears when the start is over, however it went. */
  setup(request: CollaborationStartRequest): Promise<void>
  /** Answers what ends the present session and no later one, also while it connects, after writing its last edits. */
  prepareTeardown(): () => void
  /** Before any document is shown: unless it is the session's own or an earlier one, that ends the session. */
  documentWillShow(): void
  /** Null unless the shown editor is the one that the running session has built. */
  currentSync(): DocumentSync | null
}

/** One start of co-editing, with all that comes of it. */
export interface Session {
  readonly request: CollaborationStartRequest
  readonly load: ReservedLoad
  /** Closed when the session has ended. What is added to it is released in that order. */
  readonly lifetime: Subscription
  /** Kept from session to session while the file is the same. */
  readonly credentials: { password: string | null }
  /** Set from when its document is shown. */
  shown: { readonly editor: CoEditor; readonly sync: DocumentSync } | null
}

export function makeCollaboration(port: EditorPort): Collaboration {
  let last: Session | null = null
  const teardown = () => last?.lifetime.unsubscribe()

  return {
    prepareTeardown() {
      const session = last
      return () => session?.lifetime.unsubscribe()
    },

    async setup(request) {
      try {
        teardown()
        const isSameFile = last?.request.fileId === request.fileId && last.request.host === request.host
        const credentials = last && isSameFile ? last.credentials : { password: null }
        const session = { request, load: port.reserveLoad(), lifetime: new Subscription(), credentials, shown: null }
        last = session
        const { startSession } = await import('./session/sessionStart')
        if (!session.lifetime.closed) await startSession(session, port)
      } catch (error) {
        console.error('Co-editing could not start', error)
      }
      port.send('InitCollaboration', {})
    },

    documentWillShow() {
      if (last?.shown || last?.load.isOvertaken()) teardown()
    },

    currentSync: () => (last?.shown?.editor === port.currentEditor() ? last.shown.sync : null),
  }
}
