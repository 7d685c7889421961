/*
 * Defines the records of comment threads and reads them from untyped JSON. Reading goes down from
 * the whole document to threads, comments, authors and actions, and small readers check each
 * value's type on the way. One wrong value throws and so fails the whole document, not just its
 * thread. Members that aren't named here are dropped, except inside a comment's content, which is
 * passed on as it is.
 */
import { doesExist } from '../../basics/existence'
import type { Point } from '../../basics/geometry/point'
import { isRawObject, type RawObject } from '../../basics/rawJson'

// What the side document of a file holds. Hosts write it, through a connection of their own.

export interface SharedDocument {
  readonly commentThreads: readonly CommentThread[]
  /**
   * Left out of the result altogether when the JSON has none or null.
   */
  readonly settings?: {
    readonly unreadCommentSetting?: readonly { readonly korvaId: string; readonly filter?: string }[]
  }
}

export interface CommentThread {
  readonly id: string
  readonly anchor: {
    readonly sheetId: string
    readonly topicId?: string
    /** From the anchor point of the topic, or of the sheet's first root topic where none is named. */
    readonly position: Point
  }
  /** In milliseconds since 1970, as all dates here. */
  readonly createdDate: number
  readonly comments: readonly Comment[]
  /**
   * The object itself is required when reading; only `resolved` may be missing, which the filters
   * treat as open.
   */
  readonly status: { readonly resolved?: boolean }
  readonly actions: readonly AuthorAction[]
}

export interface Comment {
  readonly id: string
  /** The hosts' own business. */
  readonly content: RawObject
  readonly createdDate: number
  readonly author: CommentAuthor
  /** The accounts that have read it. */
  readonly readed: readonly { readonly korvaId: string }[]
}

/**
 * An empty object is a valid author, as every member is optional.
 */
export interface CommentAuthor {
  readonly korvaId?: string
  readonly clientId?: number
  readonly name?: string
  readonly avatarUrl?: string
  readonly color?: string
}

/**
 * Any type other than 'resolve' is read as 'reserved', and its original name isn't kept. Writing
 * such an action back therefore stores 'reserved'.
 */
export type AuthorAction = { readonly id: string; readonly createdDate: number; readonly author: CommentAuthor } & (
  | { readonly type: 'resolve'; readonly payload: boolean }
  | { readonly type: 'reserved'; readonly payload: string }
)

/** Fails at the first value of a wrong type. An optional one that is null counts as absent. */
export function deserializeSharedDoc(json: unknown): SharedDocument {
  // A side document that is still empty reads as having no threads, because missing
  // `commentThreads` become an empty list.
  const { commentThreads, settings } = object(json)
  return {
    commentThreads: list(commentThreads ?? []).map(deserializeCommentThread),
    ...optional('settings', settings, readSettings),
  }
}

function readSettings(json: unknown): NonNullable<SharedDocument['settings']> {
  return optional('unreadCommentSetting', object(json).unreadCommentSetting, items =>
    list(items)
      .map(object)
      .map(({ korvaId, filter }) => ({ korvaId: text(korvaId), ...optional('filter', filter, text) })),
  )
}

function deserializeCommentThread(json: unknown): CommentThread {
  // Apart from `resolved` and `topicId`, these have to be there: a missing list fails like one of
  // a wrong type. The order of threads is kept, so an index here is also the index in the stored
  // list.
  const { id, anchor, createdDate, comments, status, actions } = object(json)
  return {
    id: text(id),
    anchor: readAnchor(anchor),
    createdDate: number(createdDate),
    comments: list(comments).map(readComment),
    status: optional('resolved', object(status).resolved, boolean),
    actions: list(actions).map(deserializeAuthorAction),
  }
}

function readAnchor(json: unknown): CommentThread['anchor'] {
  const { sheetId, topicId, position } = object(json)
  return { sheetId: text(sheetId), ...optional('topicId', topicId, text), position: readPoint(position) }
}

function readPoint(json: unknown): Point {
  const { x, y } = object(json)
  // Catches a missing coordinate first, so that the message shows the whole point: {"x":1} gives
  // 'Not a point object: {"x":1}'. A null coordinate gets past this and fails as not being a
  // number.
  if (x === undefined || y === undefined) throw wrongType('a point object', json)
  return { x: number(x), y: number(y) }
}

function readComment(json: unknown): Comment {
  // A reader entry in `readed` whose korvaId is missing or null gets a fallback text instead of
  // failing the document.
  const { id, content, createdDate, author, readed } = object(json)
  return {
    id: text(id),
    content: object(content),
    createdDate: number(createdDate),
    author: deserializeCommentAuthor(author),
    readed: list(readed).map(record => ({ korvaId: text(object(record).korvaId || '') })),
  }
}

function deserializeCommentAuthor(json: unknown): CommentAuthor {
  const { korvaId, clientId, name, avatarUrl, color } = object(json)
  return {
    ...optional('korvaId', korvaId, text),
    ...optional('clientId', clientId, number),
    ...optional('name', name, text),
    ...optional('avatarUrl', avatarUrl, text),
    ...optional('color', color, text),
  }
}

function deserializeAuthorAction(json: unknown): AuthorAction {
  const { id, createdDate, author, type, payload } = object(json)
  const common = { id: text(id), createdDate: number(createdDate), author: deserializeCommentAuthor(author) }
  // The type is checked before the payload, and it decides what the payload must be: a boolean for
  // 'resolve', a string for anything else. Type 'pin' with payload true fails with 'Not a JSON
  // string: true'.
  return text(type) === 'resolve'
    ? { ...common, type: 'resolve', payload: boolean(payload) }
    : { ...common, type: 'reserved', payload: text(payload) }
}

/**
 * Returns an object to spread, with one member or none. An absent value thus leaves no key at all,
 * rather than a key holding undefined.
 */
function optional<Key extends string, Value>(key: Key, json: unknown, read: (json: unknown) => Value) {
  const member: { [Name in Key]?: Value } = {}
  if (doesExist(json)) member[key] = read(json)
  return member
}

/**
 * These constants may stand below the functions that use them, since those run only once the
 * module has been evaluated. `readerOf` is hoisted and can be called here already.
 */
const object = readerOf('a JSON object', isRawObject)
const list = readerOf('a JSON array', (json): json is readonly unknown[] => Array.isArray(json))
const text = readerOf('a JSON string', json => typeof json === 'string')
const number = readerOf('a number', json => typeof json === 'number')
const boolean = readerOf('a boolean', json => typeof json === 'boolean')

/**
 * The reader hands back the very value it was given, narrowed but not copied or converted: 1 is no
 * boolean, and "1" is no number.
 */
function readerOf<Value>(name: string, isRight: (json: unknown) => json is Value): (json: unknown) => Value {
  return json => {
    if (!isRight(json)) throw wrongType(name, json)
    return json
  }
}

function wrongType(name: string, json: unknown): Error {
  return new Error(`Not ${name}: ${JSON.stringify(json)}`)
}
