/*
 * Keeps a second Yjs document in step with the host and feeds its threads to the page's streams.
 * The first read happens once the connection is online and is followed by a single clean-up of
 * stale threads; after that each update publishes the threads anew. What the badges show is
 * derived from those threads, the shown document, the current sheet and the person's account.
 * Whatever is opened here ends with the session's lifetime.
 */
import { combineLatest, map } from 'rxjs'
import * as Y from 'yjs'
import { isStructurallyEqual } from '../../basics/equality'
import { changesOf } from '../../toolkit/streams/streams'
import { isSharedList, jsonOf, sharedRecordOf } from '../binding/sharedJson'
import type { Session } from '../collaboration'
import type { EditorPort } from '../editorPort'
import { type Connection, computeWebsocketUrl, openConnection, whenOnline } from '../session/connection'
import { makeQuietRefusalPolicy } from '../session/refusals'
import { type CommentThread, deserializeSharedDoc } from './commentRecords'
import { type RenderCommentThread, shownThreadsOf, staleThreadIndexes } from './shownThreads'

/**
 * Connects to the file's side document and shows its threads from then on. Without a connection there are simply no
 * comments; a document that cannot be read fails the call, and is left as it is.
 */
export async function connectComments(session: Session, mainConnection: Connection, port: EditorPort): Promise<void> {
  const { request, lifetime } = session
  const { fileId, host, token, user } = request
  const side = new Y.Doc()
  // Once a refusal has set this, the clean-up is skipped for this call.
  let wasBeingRestored = false
  const refusals = makeQuietRefusalPolicy(() => {
    wasBeingRestored = true
  })
  const connection = openConnection({
    shared: side,
    name: `shared.${fileId}`,
    token,
    url: () => computeWebsocketUrl(host, 'shared', fileId, { fileType: 'mindmap' }),
    answerRefusal: refusals.answer,
  })
  // Registered before the wait below, so that a session ending meanwhile still closes the
  // connection.
  lifetime.add(connection.close)
  lifetime.add(connection.$online.subscribe(isOnline => isOnline && refusals.reset()))
  // The lifetime is asked again because it may have ended during the wait.
  if (!(await whenOnline(connection)) || lifetime.closed) return

  try {
    const threads = readThreads(side)
    if (connection.canWrite() && mainConnection.$online.value && !wasBeingRestored)
      deleteStaleThreads(side, threads, session)
  } catch (error) {
    connection.close()
    throw error
  }
  // Without a shown editor nothing is published, though the connection stays open until the
  // lifetime ends.
  if (!session.shown) return

  // Unlike the first read, a later one that fails is only logged, and the page keeps the last
  // threads that could be read.
  function publish(): void {
    try {
      port.$commentThreads.next(readThreads(side))
    } catch (error) {
      console.error('The comments could not be read', error)
    }
  }
  // Called once by hand, as 'update' fires only for changes from here on.
  publish()
  side.on('update', publish)
  const { $doc, $currentSheetId } = session.shown.editor
  lifetime.add(
    combineLatest([port.$commentThreads, $doc, $currentSheetId])
      .pipe(
        map(([threads, document, sheetId]) => shownThreadsOf(threads, document, sheetId, user.korvaId)),
        changesOf<readonly RenderCommentThread[]>(isStructurallyEqual),
      )
      .subscribe(shown => port.$renderCommentThreads.next(shown)),
  )
  lifetime.add(() => {
    port.$commentThreads.next([])
    port.$renderCommentThreads.next([])
  })
}

function readThreads(side: Y.Doc): readonly CommentThread[] {
  return deserializeSharedDoc(jsonOf(sharedRecordOf(side))).commentThreads
}

/** Only a page that holds the file as it is just now can tell that a topic is gone. */
function deleteStaleThreads(side: Y.Doc, threads: readonly CommentThread[], { shown }: Session): void {
  const list = sharedRecordOf(side).get('commentThreads')
  // The list may not exist yet in a new side document.
  if (!shown?.sync.canWrite() || !isSharedList(list)) return
  // Has to come before `$doc.value` is read, so that threads are judged by the document as it is
  // after flushing.
  shown.sync.flush()
  const stale = staleThreadIndexes(threads, shown.editor.$doc.value)
  side.transact(() => {
    // From the back, because each deletion shifts what follows: with 1 and 3 stale, deleting 1
    // first would move the other to 2. The indexes fit since nothing is awaited after the threads
    // were read.
    for (const index of [...stale].reverse()) list.delete(index)
  })
}
