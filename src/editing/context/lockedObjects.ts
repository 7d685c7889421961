/*
 * Answers whether a list of locks keeps an object from being changed or selected. A question about
 * an object takes the form of a descriptor, shaped like a lock itself, which is compared with the
 * locks in turn until one matches. Questions about a pointer target first work out which object it
 * belongs to. A separate check compares the content before and after an edit. Nothing is
 * remembered between calls: the caller passes the list each time, and a missing list means that
 * nothing is locked.
 */
import type { Document } from '../../document/views/document'
import type { SheetView } from '../../document/views/sheetView'
import type { PointerTarget } from './editContext'
import {
  boundaryIdOfPointerTarget,
  relationshipIdOfPointerTarget,
  topicIdOfPointerTarget,
  zoneIdOfPointerTarget,
} from './pointerTargets'

interface Lock {
  /** It may not even be selected. */
  readonly unselectable?: boolean
}

/** Something that another person is working on. */
export type LockedObject = Lock &
  (
    | {
        readonly kind: 'topic'
        readonly id: string
        /** The first of the topics whose branch counts as holding the lock, in place of the topic's own ancestors. */
        readonly parentTopicId?: string
      }
    | { readonly kind: 'relationship' | 'boundary'; readonly id: string }
    | {
        readonly kind: 'zone'
        readonly id: string
        /** What is inside may not change either. */
        readonly contentUneditable?: boolean
      }
    | { readonly kind: 'matrix-head'; readonly matrixTopicId: string; readonly secondaryHeadId: string }
    | { readonly kind: 'legend' }
  )

/** What is asked about: the object, and the flags that a lock must have to count. */
export type LockDescriptor = LockedObject

type Locks = readonly LockedObject[] | null | undefined

export function isObjectLocked(descriptor: LockDescriptor, lockedObjects: Locks): boolean {
  return lockedObjects?.some(lock => isLockOf(lock, descriptor)) ?? false
}

function isLockOf(lock: LockedObject, descriptor: LockDescriptor): boolean {
  // The flag narrows the question: without it in the descriptor a lock counts whether it is
  // unselectable or not, with it only an unselectable lock does. So a plain lock on topic 'a'
  // makes it locked but not unselectable.
  if (descriptor.unselectable && !lock.unselectable) return false
  switch (descriptor.kind) {
    case 'legend':
      return lock.kind === 'legend'
    case 'matrix-head':
      return (
        lock.kind === 'matrix-head' &&
        lock.matrixTopicId === descriptor.matrixTopicId &&
        lock.secondaryHeadId === descriptor.secondaryHeadId
      )
    // A lock that leaves the content editable still answers the plain question about the zone;
    // only a descriptor with `contentUneditable` passes it over.
    case 'zone':
      return (
        lock.kind === 'zone' &&
        lock.id === descriptor.id &&
        (!descriptor.contentUneditable || lock.contentUneditable === true)
      )
    // Topics, boundaries and relationships. The kind is compared too, so a lock on a zone never
    // matches a topic with the same id.
    default:
      return lock.kind === descriptor.kind && lock.id === descriptor.id
  }
}

type QueryById = (id: string, lockedObjects: Locks) => boolean

export const isTopicLocked = queryFor('topic')
export const isBoundaryLocked = queryFor('boundary')
export const isRelationshipLocked = queryFor('relationship')
export const isZoneLocked = queryFor('zone')
export const isTopicUnselectable = queryFor('topic', { unselectable: true })
export const isBoundaryUnselectable = queryFor('boundary', { unselectable: true })
export const isRelationshipUnselectable = queryFor('relationship', { unselectable: true })
export const isZoneUnselectable = queryFor('zone', { unselectable: true })

/**
 * Being a function declaration it is hoisted, so the constants above can call it while the module
 * loads.
 */
function queryFor(kind: 'topic' | 'boundary' | 'relationship' | 'zone', flags: Lock = {}): QueryById {
  return (id, lockedObjects) => isObjectLocked({ kind, id, ...flags }, lockedObjects)
}

export function isZoneContentLocked(id: string, lockedObjects: Locks): boolean {
  return isObjectLocked({ kind: 'zone', id, contentUneditable: true }, lockedObjects)
}

export function isMatrixHeadLocked(matrixTopicId: string, secondaryHeadId: string, lockedObjects: Locks): boolean {
  return isObjectLocked({ kind: 'matrix-head', matrixTopicId, secondaryHeadId }, lockedObjects)
}

export function isMatrixHeadUnselectable(
  matrixTopicId: string,
  secondaryHeadId: string,
  lockedObjects: Locks,
): boolean {
  return isObjectLocked({ kind: 'matrix-head', matrixTopicId, secondaryHeadId, unselectable: true }, lockedObjects)
}

export function isLegendLocked(lockedObjects: Locks): boolean {
  return isObjectLocked({ kind: 'legend' }, lockedObjects)
}

export function isLegendUnselectable(lockedObjects: Locks): boolean {
  return isObjectLocked({ kind: 'legend', unselectable: true }, lockedObjects)
}

/**
 * `isTopicLocked` and `isZoneLocked` are constants that are read here at load time, so these lines
 * have to stay below theirs.
 */
export const hasTopicsLocked = queryForAny(isTopicLocked)
export const hasZonesLocked = queryForAny(isZoneLocked)
export const hasZonesContentLocked = queryForAny(isZoneContentLocked)

function queryForAny(isLocked: QueryById): (ids: readonly string[], lockedObjects: Locks) => boolean {
  return (ids, lockedObjects) => !!lockedObjects?.length && ids.some(id => isLocked(id, lockedObjects))
}

/**
 * Whether an edit has removed something locked, if only along with something else: a summary goes with the last topic
 * under it, a relationship with either end.
 */
export function hasRemovedLocked<Content extends SheetView | Document>(
  before: Content,
  after: Content,
  lockedObjects: Locks,
): boolean {
  if (before === after || !lockedObjects) return false
  // The lock itself serves as the query. Matrix heads and the legend have no `id` and are left
  // out, and a lock on something that was already gone before the edit doesn't count as removed by
  // it.
  return lockedObjects.some(lock => 'id' in lock && before.query(lock) !== null && after.query(lock) === null)
}

/** Whether the object that the pointer target belongs to is locked. The legend as a whole never counts, its items do. */
export function isPointerTargetLocked(target: PointerTarget | null | undefined, lockedObjects: Locks): boolean {
  const owner = lockableOwnerOf(target)
  return owner !== null && isObjectLocked(owner, lockedObjects)
}

export function isPointerTargetUnselectable(target: PointerTarget | null | undefined, lockedObjects: Locks): boolean {
  const owner = lockableOwnerOf(target)
  return owner !== null && isObjectLocked({ ...owner, unselectable: true }, lockedObjects)
}

/**
 * The first match wins. A matrix head is handled apart because its lock is found by two ids, a
 * legend item because the legend has none. Null, for a target that belongs to nothing lockable,
 * makes both callers answer false.
 */
function lockableOwnerOf(target: PointerTarget | null | undefined): LockDescriptor | null {
  if (target?.kind === 'matrix-head') {
    const { matrixTopicId, secondaryHeadId } = target
    return { kind: 'matrix-head', matrixTopicId, secondaryHeadId }
  }
  if (target?.kind === 'legend-item') return { kind: 'legend' }
  const topicId = topicIdOfPointerTarget(target)
  if (topicId !== null) return { kind: 'topic', id: topicId }
  const boundaryId = boundaryIdOfPointerTarget(target)
  if (boundaryId !== null) return { kind: 'boundary', id: boundaryId }
  const relationshipId = relationshipIdOfPointerTarget(target)
  if (relationshipId !== null) return { kind: 'relationship', id: relationshipId }
  const zoneId = zoneIdOfPointerTarget(target)
  // `contentUneditable` isn't asked for, so a target on a locked zone counts as locked even if the
  // zone's content may still change.
  return zoneId === null ? null : { kind: 'zone', id: zoneId }
}
