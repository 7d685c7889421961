import { randomUUID } from 'node:crypto'
import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { Hocuspocus } from '@hocuspocus/server'
import { WebSocketServer } from 'ws'
import { messageYjsSyncStep1 } from 'y-protocols/sync'
import type * as Y from 'yjs'
import { unnestDeletion } from '../../src/collaboration/binding/deepDeletion'
import { ensureSharedList, fillMainDocument, jsonOf, sharedRecordOf } from '../../src/collaboration/binding/sharedJson'
import { type Comment, type CommentThread, deserializeSharedDoc } from '../../src/collaboration/comments/commentRecords'
import { applySharedDelta, computeSharedDiff } from '../../src/collaboration/comments/commentWriting'
import { bringsDeepValue } from './deepValues'
import { addressOf, json, jsonBodyOf, RequestError, type Route } from './http'
import type { OpenMaps } from './mapRoutes'

export interface CollaborationServer {
  readonly route: Route
  /** Takes a request for a websocket over; the caller has checked where it comes from. */
  upgrade(request: IncomingMessage, socket: Duplex, head: Buffer): void
  close(): void
}

interface SharedFile {
  readonly name: string
  readonly password: string
  readonly side: Y.Doc
}

const userNames = ['Ada', 'Bruno', 'Chiara', 'Dmitri', 'Esra', 'Femi', 'Greta', 'Hiro', 'Inês', 'Jonas', 'Kavya', 'Leo']

/** Keeps each file for as long as it runs: one that is filled anew doubles every sheet when a page connects again. */
export function makeCollaborationServer(openMaps: OpenMaps): CollaborationServer {
  unnestDeletion()
  const files = new Map<string, SharedFile>()
  /** Nobody has an account here: each page that comes gets another name, and keeps it. */
  const namesByUserId = new Map<string, string>()
  const sockets = new WebSocketServer({ noServer: true })
  const server = new Hocuspocus({
    async onAuthenticate({ documentName, requestParameters }) {
      const [category, fileId = ''] = documentName.split('.')
      const file = files.get(fileId)
      if (!file) throw { reason: 'file_not_exists' }
      const password = requestParameters.get('password') ?? ''
      if (category !== 'doc' || password === file.password) return
      throw { reason: password ? 'password_incorrect' : 'password_required' }
    },
    async beforeHandleMessage({ connection, document }) {
      // Called just before the document takes the update in. Between the server's own hooks and that come other updates.
      connection.beforeSync((_, { type, payload }) => {
        if (type !== messageYjsSyncStep1 && bringsDeepValue(payload, document)) {
          connection.sendStateless(JSON.stringify({ refused: 'tooDeep' }))
          throw new Error('A value is nested too deeply.')
        }
        return Promise.resolve()
      })
    },
  })

  /** The connection is never closed, so the server never lets the document go. */
  async function keptDocument(name: string): Promise<Y.Doc> {
    const document = (await server.openDirectConnection(name)).document!
    // What comes before the parts that it needs isn't kept, or somebody else's next change would complete it. An honest
    // page that is ahead of the server sends all that the server lacks a moment later.
    document.on('afterTransaction', () => {
      document.store.pendingStructs = null
      document.store.pendingDs = null
    })
    return document
  }

  function nameOf(userId: string): string {
    const round = Math.floor(namesByUserId.size / userNames.length)
    const newName = `${userNames[namesByUserId.size % userNames.length]}${round > 0 ? ` ${round + 1}` : ''}`
    const name = namesByUserId.get(userId) ?? newName
    namesByUserId.set(userId, name)
    return name
  }

  function requireFile(fileId: string): SharedFile {
    const file = files.get(fileId)
    if (!file) throw new RequestError(404, 'No such map is being co-edited.')
    return file
  }

  /**
   * Gives the file the pictures of an open map, and that map all the file's, whose paths it answers. Passwords stay with
   * their owners.
   */
  function exchangeFiles(fileId: string, id: string): readonly string[] {
    const map = openMaps.get(id)
    if (!map) throw new RequestError(409, 'The files of this map are no longer open.')
    const resources = [...(openMaps.get(fileId)?.entries ?? []), ...map.entries]
    const entries = new Map(resources.filter(([path]) => path.startsWith('resources/')))
    openMaps.set(fileId, { ...map, entries, password: '', passwordHint: '', fileId })
    // What the map was cached with for a talk stays.
    openMaps.set(id, { ...map, entries: new Map([...map.entries, ...entries]) })
    return [...entries.keys()]
  }

  const actions: Readonly<Record<string, (request: IncomingMessage) => Promise<unknown>>> = {
    async '/co-editing/share'(request) {
      const { id, name, content, metadata, password = '' } = await jsonBodyOf(request)
      const fileId = randomUUID()
      if (id) exchangeFiles(fileId, id)
      const main = await keptDocument(`doc.${fileId}`)
      fillMainDocument(main, { content: JSON.parse(content), metadata: JSON.parse(metadata) })
      files.set(fileId, { name, password, side: await keptDocument(`shared.${fileId}`) })
      return { fileId }
    },
    async '/co-editing/read'(request) {
      const { fileId, userId } = await jsonBodyOf(request)
      return { name: requireFile(fileId).name, userName: nameOf(userId) }
    },
    async '/co-editing/files'(request) {
      const { fileId, id } = await jsonBodyOf(request)
      requireFile(fileId)
      return { paths: exchangeFiles(fileId, id) }
    },
    async '/co-editing/comment'(request) {
      const { fileId, anchor, author, text } = await jsonBodyOf(request)
      const comment = {
        id: randomUUID(),
        content: { text },
        createdDate: Date.now(),
        author,
        readed: [{ korvaId: author.korvaId }],
      }
      addComment(requireFile(fileId).side, anchor, comment)
      return {}
    },
  }

  return {
    async route(path, request) {
      const action = request.method === 'POST' ? actions[path] : undefined
      return action ? json(await action(request)) : null
    },
    upgrade(request, socket, head) {
      if (!addressOf(request).pathname.startsWith('/api/drive/connection/')) socket.destroy()
      else {
        sockets.handleUpgrade(request, socket, head, accepted => {
          // After a message that can't be read the connection closes by itself. Unheard, the error would end the server.
          accepted.on('error', () => {})
          server.handleConnection(accepted, request)
        })
      }
    },
    close() {
      for (const socket of sockets.clients) socket.terminate()
      for (const document of server.documents.values()) document.destroy()
    },
  }
}

/** A topic has one thread: the badge of a second one would hide the first. */
function addComment(side: Y.Doc, anchor: CommentThread['anchor'], comment: Comment): void {
  // A delta adds to a list, and makes none.
  ensureSharedList(sharedRecordOf(side), 'commentThreads')
  const before = deserializeSharedDoc(jsonOf(sharedRecordOf(side)))
  const others = before.commentThreads.filter(thread => thread.anchor.topicId !== anchor.topicId)
  const known = before.commentThreads.find(thread => !others.includes(thread))
  const fresh = { id: randomUUID(), anchor, createdDate: comment.createdDate, comments: [], status: {}, actions: [] }
  const thread = { ...(known ?? fresh), comments: [...(known?.comments ?? []), comment] }
  const delta = computeSharedDiff(before, { ...before, commentThreads: [...others, thread] })
  if (delta) applySharedDelta(side, delta)
}
