/*
 * Runs the editor page against a real collaboration server on this machine, so that tests cover
 * the whole way from a host command to the shared documents. The page's global `WebSocket` and
 * `Native` are replaced: the first reaches the unencrypted server, the second plays the host and
 * answers requests. Tests steer the server through the mutable `rules` and compare the page with
 * `main` and `side`. Cleanup is registered here, so callers have nothing to close.
 */
import type { AddressInfo } from 'node:net'
import { Hocuspocus } from '@hocuspocus/server'
import { onTestFinished, vi } from 'vitest'
import { WebSocket, WebSocketServer } from 'ws'
import { fillMainDocument } from '../../collaboration/binding/sharedJson'
import type { CollaborationStartRequest } from '../../collaboration/hostMessages'
import { documentOf, type Edit, sketchesOf } from '../../collaboration/session/team.fixture'
import { serializeDocumentContent } from '../../document/content/writing/contentWriter'
import type { Document } from '../../document/views/document'
import { resolveNativeCallback } from '../../toolkit/bridge/hostBridge'
import { startTestPage } from '../hostEntry.fixture'

/** For `expect.poll` and `vi.waitFor`. */
export const patiently = { timeout: 60_000, interval: 10 }

/** A real server with the file "file", and the editor page that can connect to it. Both end with the test. */
export async function startPageAndServer(start: Document | string | null = 'r(a b)') {
  const sockets = new WebSocketServer({ host: '127.0.0.1', port: 0 })
  // Port 0 lets the system pick a free port, which is known only once the server listens; `host`
  // below is built from it.
  await new Promise(resolve => sockets.once('listening', resolve))
  const rules = {
    /** One for each of the next attempts at the main document. */
    refusals: [] as string[],
    isReadOnly: false,
    /** What the person types, one for each question; he cancels when there is none left. */
    passwords: [] as string[],
  }
  const attempts: string[] = []
  const server = new Hocuspocus({
    async onAuthenticate({ documentName, request, token, connectionConfig }) {
      attempts.push(`${documentName} ${token} ${request.url}`)
      // Only attempts at the main document use up a refusal; one at "shared.file" leaves the list
      // alone. With `['a']` the first main attempt fails with the reason "a" and the second gets
      // through.
      const reason = documentName.startsWith('doc.') && rules.refusals.shift()
      if (reason) throw { reason }
      connectionConfig.readOnly = rules.isReadOnly
    },
  })
  sockets.on('connection', (socket, request) => server.handleConnection(socket, request))
  // Opened directly on the server, both documents exist before the page connects, and tests can
  // read or change them without a client.
  const main = (await server.openDirectConnection('doc.file')).document!
  const side = (await server.openDirectConnection('shared.file')).document!
  if (start) fillMainDocument(main, serializeDocumentContent(typeof start === 'string' ? documentOf(start) : start))

  class PlainSocket extends WebSocket {
    constructor(url: string) {
      super(url.replace('wss:', 'ws:'))
      // An "error" event without a listener would be thrown by Node and fail the test, for example
      // when a connection is refused or cut on purpose.
      this.on('error', () => {})
    }
  }
  vi.stubGlobal('WebSocket', PlainSocket)
  /** What doesn't go through the test page's own `send`. */
  const nativeMessages: { readonly name: string; readonly payload: Record<string, unknown> }[] = []
  vi.stubGlobal('Native', {
    toNative(envelope: string) {
      const { name, param } = JSON.parse(envelope)
      const { requestId, ...payload } = JSON.parse(param)
      nativeMessages.push({ name, payload })
      const password = name === 'RequestFilePassword' && rules.passwords.shift()
      // Messages without an id expect no answer. A password question with an empty list gives
      // undefined and is answered as failed, which the page takes as cancelled; every other
      // request succeeds.
      if (requestId !== undefined) resolveNativeCallback(requestId, password !== undefined, { password })
    },
  })

  const page = startTestPage()
  const host = `127.0.0.1:${(sockets.address() as AddressInfo).port}`
  const request = { fileId: 'file', token: 'token', host, user: { korvaId: 'me', name: 'Me' } }
  const untilOneMore = async (name: 'InitCollaboration' | 'QuitCollaborationEditor', send: () => void) => {
    // Counted before sending, so an event from an earlier join or quit can't end the wait: after
    // one `InitCollaboration`, the next join waits for the second.
    const count = page.payloadsOf(name).length
    send()
    await vi.waitUntil(() => page.payloadsOf(name).length > count, patiently)
  }
  const quit = () => untilOneMore('QuitCollaborationEditor', () => page.command('PrepareQuitingCollaborationEditor'))

  onTestFinished(async () => {
    // A test may have left fake timers on, while quitting waits for a real connection.
    vi.useRealTimers()
    await quit()
    // The page quits first, while the server can still respond. Closing a `WebSocketServer`
    // doesn't disconnect its clients, so those left over are terminated one by one. The stubs go
    // last, since quitting still needs `Native`.
    for (const socket of sockets.clients) socket.terminate()
    for (const document of server.documents.values()) document.destroy()
    sockets.close()
    vi.unstubAllGlobals()
  })
  return {
    page,
    server,
    sockets,
    main,
    side,
    rules,
    attempts,
    request,
    quit,
    join: (more: Partial<CollaborationStartRequest> = {}) =>
      untilOneMore('InitCollaboration', () => page.command('InitCollaboration', { ...request, ...more })),
    edit: (edit: Edit) => page.editor().$doc.next(edit(page.editor().$doc.value)),
    shown: () => sketchesOf(page.editor().$doc.value),
    nativePayloadsOf: (wanted: string) =>
      nativeMessages.filter(({ name }) => name === wanted).map(({ payload }) => payload),
  }
}
