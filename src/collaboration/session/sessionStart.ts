/*
 * Opens the connection for a file, waits until there is content to show, puts it into the editor
 * and ties the running synchronization to the session's lifetime. Whatever needs the open document
 * hangs on one subscription, which ends before the socket closes. The lifetime may end during any
 * wait, so it is checked again after each one before anything more is set up.
 */
import { map, merge, Subscription, skip } from 'rxjs'
import * as Y from 'yjs'
import { makeMainDocument } from '../binding/mainDocument'
import type { Session } from '../collaboration'
import { connectComments } from '../comments/commentSync'
import type { EditorPort } from '../editorPort'
import { sharePresence } from '../presence/presenceSync'
import { type Connection, computeWebsocketUrl, deviceGoes, openConnection, whenOnline } from './connection'
import { readAtConnection } from './documentReading'
import { syncSharedDocument } from './documentSync'
import { makeRefusalPolicy } from './refusals'

/** Connects to the main document, shows it and keeps it in step; then the same for the comments. */
export async function startSession(session: Session, port: EditorPort): Promise<void> {
  const { request, credentials, lifetime } = session
  const { fileId, host, token } = request
  // Released first: the last edits are written while the socket is still open.
  const syncing = new Subscription()
  // An rxjs subscription releases its parts in the order they were added, so this has to stay
  // ahead of connection.close.
  lifetime.add(syncing)

  const refusals = makeRefusalPolicy(session, port)
  const connection = openConnection({
    shared: new Y.Doc(),
    name: `doc.${fileId}`,
    token,
    // Computed at call time, because the refusal policy may put a new password into the
    // credentials and ask for another try after 0 ms.
    url() {
      const { password } = credentials
      const parameters = { strategy: 'force', fileType: 'mindmap', ...(password !== null && { password }) }
      return computeWebsocketUrl(host, 'doc', fileId, parameters)
    },
    answerRefusal: refusals.answer,
  })
  lifetime.add(connection.close)
  lifetime.add(connection.$online.subscribe(isOnline => isOnline && refusals.reset()))

  // A server may accept the page before it has the file's content. Markdown needs none.
  const isReady = await whenOnline(connection, () => !!request.markdown || connection.shared.store.clients.size > 0)
  if (isReady && !lifetime.closed) await showAndSync(session, connection, syncing, port)
  // Only a second snapshot_restoring without a connection in between counts as failed. After other
  // refusals the comments still get their turn, unless the lifetime has ended.
  if (!lifetime.closed && !refusals.hasFailed()) await connectComments(session, connection, port)
}

async function showAndSync(
  session: Session,
  connection: Connection,
  syncing: Subscription,
  port: EditorPort,
): Promise<void> {
  const { request, load, lifetime } = session
  const main = makeMainDocument(connection.shared)
  const start = readAtConnection(main, connection.canWrite())
  port.setEditorMode(connection.canWrite())
  const isShown = await (request.markdown && !start.isNewer
    ? load.showMarkdown(request.markdown)
    : load.showDocument(start, request.isCreateFromLocal === true))
  // Read after the wait, since showing may fail or the session may end meanwhile.
  const editor = port.currentEditor()
  if (!isShown || !editor || lifetime.closed) {
    connection.close()
    return
  }

  const sync = syncSharedDocument(main, editor, start, {
    canWrite: connection.canWrite,
    isInWork: id => port.$lockedObjects.value.some(lock => 'id' in lock && lock.id === id),
    onAssistantStepsChange: () => port.send('ChatbotUndoStackChanged', {}),
    onNewerFile(version) {
      port.setEditorMode(version === null && connection.canWrite())
      if (version !== null) port.reportNewerFile(version)
    },
  })
  // The refusal policy reaches the sync through this when the server restores an earlier version.
  session.shown = { editor, sync }
  syncing.add(sync.stop)
  syncing.add(() => {
    session.shown = null
  })
  syncing.add(connection.$confirmed.subscribe(sync.confirmWrites))
  syncing.add(connection.$longSilence.subscribe(sync.forgetConfirmedWrites))
  // The first value is the present state, whose content has just been shown. Only later
  // reconnections need the mode set again and a pass over what colleagues did meanwhile.
  syncing.add(
    connection.$online.pipe(skip(1)).subscribe(isOnline => {
      if (!isOnline) return
      port.setEditorMode(sync.canWrite())
      sync.scheduleRemotePass()
    }),
  )
  syncing.add(sharePresence(connection, editor, request.user, port))
  syncing.add(connection.$statelessMessage.subscribe(message => passOn(message, port)))
  syncing.add(reportConnectionState(connection, port))
}

/**
 * A message that isn't JSON is dropped without a word.
 */
function passOn(message: string, port: EditorPort): void {
  let parsed: object
  try {
    parsed = JSON.parse(message)
  } catch {
    return
  }
  port.send('OnCollaborationStatelessEvent', parsed)
}

/**
 * A device that goes offline is reported at once, whatever the socket still says. Coming back
 * online proves nothing about the socket, so the connection's own state is reported then.
 */
function reportConnectionState({ $online }: Connection, port: EditorPort): Subscription {
  return merge(
    $online,
    deviceGoes('online').pipe(map(() => $online.value)),
    deviceGoes('offline').pipe(map(() => false)),
  ).subscribe(online => port.send('OnCollaborationConnectionStatusChange', { online }))
}
