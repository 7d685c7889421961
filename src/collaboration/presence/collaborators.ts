import { isRawObject, listOf } from '../../basics/rawJson'
import type { EditSession, Selection } from '../../editing/context/editContext'
import type { EditRequest } from '../../editing/context/editRequest'
import type { LockedObject } from '../../editing/context/lockedObjects'

// What each client tells the others about itself: who it is (`user`), and what it does (`editor`).

/** The person as the host knows him. */
export interface HostUser {
  readonly korvaId?: string
  readonly name?: string | null
  readonly avatarUrl?: string | null
}

export interface AwarenessUser {
  readonly clientId: number
  readonly name: string
  /** His account. */
  readonly korvaId?: string
  readonly avatarUrl: string
  readonly color: string
}

/** "preedit": he holds his objects without changing them just now. Only "select" leaves them to others. */
export type AwarenessAction = 'edit' | 'preedit' | 'select'

/** An object that somebody works on. A legend has no id, but names its sheet. */
export interface AwarenessTarget {
  readonly type: string
  readonly id?: string
  readonly sheetId?: string
}

export interface AwarenessEditor {
  readonly action: AwarenessAction
  readonly topics: readonly AwarenessTarget[]
}

/** As it arrives: other clients may send anything. */
export interface AwarenessState {
  readonly clientId: number
  readonly user?: unknown
  readonly editor?: unknown
}

/** A colleague and what he does. */
export type CollaboratorStatus = AwarenessEditor & {
  readonly clientId: number
  readonly name: string
  readonly color: string | null
  /** He follows somebody else's view, and needs no name tag of his own. */
  readonly isFollowing: boolean
  readonly topicsForceShowInformation: readonly AwarenessTarget[]
  readonly topicsForceHideInformation: readonly AwarenessTarget[]
}

const PALETTE = ['#CA483C', '#EDA155', '#EED346', '#54B980', '#4F69F6', '#4C49B7']

/** He gets a color that nobody has, while there is one. `random` answers from 0 to below 1. */
export function awarenessUserOf(
  { korvaId, name, avatarUrl }: HostUser,
  clientId: number,
  states: readonly AwarenessState[],
  random: () => number,
): AwarenessUser {
  const free = PALETTE.filter(color => !states.some(({ user }) => isRawObject(user) && user.color === color))
  const choice = free.length > 0 ? free : PALETTE
  const color = choice[Math.floor(random() * choice.length)]!
  return { clientId, name: name || 'Anonymous', korvaId, avatarUrl: avatarUrl ?? '', color }
}

const ACTIONS: readonly AwarenessAction[] = ['edit', 'preedit', 'select']

/** Those who have said both who they are and what they do; who edits comes first. */
export function collaboratorsOf(remoteStates: readonly AwarenessState[]): readonly CollaboratorStatus[] {
  const collaborators = remoteStates.flatMap(({ clientId, user, editor }) => {
    if (!isRawObject(user) || !isRawObject(editor)) return []
    const fields = { ...editor, ...user }
    return {
      clientId,
      // The tag has room for one line.
      name: typeof fields.name === 'string' ? fields.name.replace(/\s+/g, ' ') : '',
      color: typeof fields.color === 'string' ? fields.color : null,
      action: ACTIONS.find(action => action === fields.action) ?? 'select',
      topics: targetsOf(fields.topics),
      isFollowing: Boolean(fields.isFollowing),
      topicsForceShowInformation: targetsOf(fields.topicsForceShowInformation),
      topicsForceHideInformation: targetsOf(fields.topicsForceHideInformation),
    }
  })
  return collaborators.sort((a, b) => ACTIONS.indexOf(a.action) - ACTIONS.indexOf(b.action))
}

export function lockedObjectsOf(remoteStates: readonly AwarenessState[]): readonly LockedObject[] {
  return remoteStates.flatMap(({ editor }) =>
    isRawObject(editor) && (editor.action === 'edit' || editor.action === 'preedit')
      ? targetsOf(editor.topics).flatMap(lockOf)
      : [],
  )
}

function lockOf({ type, id }: AwarenessTarget): LockedObject | [] {
  if (type === 'legend') return { kind: type, unselectable: true }
  const kind = type === 'summary' ? 'topic' : type
  const isLockable = kind === 'topic' || kind === 'boundary' || kind === 'relationship' || kind === 'zone'
  return isLockable && id !== undefined ? { kind, id, unselectable: true } : []
}

function targetsOf(list: unknown): readonly AwarenessTarget[] {
  return listOf(list).flatMap(entry => {
    if (!isRawObject(entry) || typeof entry.type !== 'string') return []
    const { type, id, sheetId } = entry
    return { type, ...(typeof id === 'string' && { id }), ...(typeof sheetId === 'string' && { sheetId }) }
  })
}

/** What the person is doing on the shown sheet. */
export interface Activity {
  readonly hasLock: boolean
  readonly isTyping: boolean
  readonly editSession: EditSession | null
  readonly selection: Selection | null
  readonly lastRequest: EditRequest['kind']
}

export function awarenessEditorOf(activity: Activity): AwarenessEditor {
  return { action: actionOf(activity), topics: awarenessSelectionsFrom(activity.selection) }
}

function actionOf({ hasLock, isTyping, editSession, lastRequest }: Activity): AwarenessAction {
  if (isTyping || (!hasLock && lastRequest === 'drag')) return 'edit'
  return hasLock || holdsObjects(editSession) || lastRequest === 'lift' ? 'preedit' : 'select'
}

const holdingSources: ReadonlySet<string> = new Set([
  'topic-title',
  'relationship-title',
  'boundary-title',
  'legend-item',
  'topic',
  'relationship-control-point',
  'boundary-resize-handle',
  'summary-resize-handle',
  'legend',
])

function holdsObjects(session: EditSession | null): boolean {
  return (session?.kind === 'text-edit' || session?.kind === 'drag-drop') && holdingSources.has(session.source)
}

function awarenessSelectionsFrom(selection: Selection | null): readonly AwarenessTarget[] {
  const each = (type: string, ids: readonly string[]) => ids.map(id => ({ type, id }))
  switch (selection?.kind) {
    case 'topics':
      return each('topic', selection.topics)
    case 'grid-cells':
      return each('grid-cell', selection.topics)
    case 'images':
      return each('image', selection.topics)
    case 'boundaries':
      return each('boundary', selection.boundaries)
    case 'relationships':
      return each('relationship', selection.relationships)
    case 'matrix-heads':
      return each('matrix-head', [selection.matrixTopicId])
    default:
      return []
  }
}
