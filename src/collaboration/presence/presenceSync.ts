import {
  combineLatest,
  distinctUntilChanged,
  interval,
  map,
  type Observable,
  pairwise,
  Subscription,
  startWith,
  switchMap,
} from 'rxjs'
import { isStructurallyEqual } from '../../basics/equality'
import { isRawObject } from '../../basics/rawJson'
import { changesOf } from '../../toolkit/streams/streams'
import type { CoEditor, EditorPort, WatchedSheet } from '../editorPort'
import type { Connection } from '../session/connection'
import {
  type AwarenessEditor,
  type AwarenessUser,
  awarenessEditorOf,
  awarenessUserOf,
  collaboratorsOf,
  type HostUser,
  lockedObjectsOf,
} from './collaborators'

/** Tells the others who the person is and what he does, and tells the page and the host the same of them. */
export function sharePresence(
  connection: Connection,
  editor: CoEditor,
  hostUser: HostUser,
  port: EditorPort,
): Subscription {
  const subscriptions = new Subscription()
  const ownId = connection.shared.clientID
  const user = awarenessUserOf(hostUser, ownId, connection.$awarenessStates.value, Math.random)
  connection.setAwarenessField('user', user)

  const $others = connection.$awarenessStates.pipe(map(states => states.filter(({ clientId }) => clientId !== ownId)))
  function follow<Value>($values: Observable<Value>, take: (value: Value) => void): void {
    subscriptions.add($values.pipe(changesOf<Value>(isStructurallyEqual)).subscribe(take))
  }
  follow($others.pipe(map(collaboratorsOf)), status => port.$collaborativeStatus.next(status))
  follow($others.pipe(map(lockedObjectsOf)), locks => port.$lockedObjects.next(locks))
  // The host gets the records as their clients sent them.
  follow(
    $others.pipe(
      map(states => states.map(state => state.user).filter((user): user is AwarenessUser => isRawObject(user))),
    ),
    users => port.send('OnCollaboratorChanged', [user, ...users]),
  )
  follow(editor.$currentSheetState.pipe(switchMap(sheet => activityOn(sheet, port.$hasCollaborationLock))), activity =>
    connection.setAwarenessField('editor', activity),
  )
  subscriptions.add(() => {
    port.$collaborativeStatus.next([])
    port.$lockedObjects.next([])
  })
  return subscriptions
}

/** Silent until the first edit request on the sheet. */
export function activityOn(sheet: WatchedSheet, $hasLock: Observable<boolean>): Observable<AwarenessEditor> {
  return combineLatest({
    hasLock: $hasLock,
    isTyping: typingOn(sheet),
    editSession: sheet.$editSession,
    selection: sheet.$selection,
    lastRequest: sheet.$editRequest.pipe(map(({ kind }) => kind)),
  }).pipe(map(awarenessEditorOf))
}

/** In milliseconds. */
const TYPING_TICK = 1500

/** True from a change of the edited text until the next tick. */
function typingOn({ $editSession }: WatchedSheet): Observable<boolean> {
  return combineLatest([$editSession, interval(TYPING_TICK)]).pipe(
    map(([session]) => (session?.kind === 'text-edit' ? session.text : '')),
    pairwise(),
    map(([before, now]) => before !== now),
    startWith(false),
    distinctUntilChanged(),
  )
}
