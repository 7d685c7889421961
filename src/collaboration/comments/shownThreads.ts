import type { Point } from '../../basics/geometry/point'
import type { Document } from '../../document/views/document'
import type { CommentThread } from './commentRecords'

/** A thread as its badge shows it. */
export interface RenderCommentThread {
  readonly id: string
  readonly parentTopicId?: string
  /** From the anchor point of that topic, or of the sheet's first root topic. */
  readonly position: Point
  readonly unread: boolean
  readonly resolved: boolean
  readonly commentsCount: number
}

/** The open threads of a sheet that have a comment, and whose topic is still there. */
export function shownThreadsOf(
  threads: readonly CommentThread[],
  document: Document,
  sheetId: string,
  korvaId: string | undefined,
): readonly RenderCommentThread[] {
  return filterCommentThreadsBy(threads, document, sheetId, korvaId, { onlyCurrentSheet: true }).map(thread => ({
    id: thread.id,
    ...(thread.anchor.topicId && { parentTopicId: thread.anchor.topicId }),
    position: thread.anchor.position,
    unread: isCommentThreadUnread(thread, korvaId),
    resolved: thread.status.resolved ?? false,
    commentsCount: thread.comments.length,
  }))
}

export interface CommentFilter {
  readonly showsEmpty?: boolean
  readonly showsResolved?: boolean
  /** Those in which the person has written. */
  readonly onlyOwn?: boolean
  readonly onlyCurrentSheet?: boolean
}

/** A thread whose sheet or topic is gone passes no filter. */
export function filterCommentThreadsBy(
  threads: readonly CommentThread[],
  document: Document,
  sheetId: string,
  korvaId: string | undefined,
  { showsEmpty, showsResolved, onlyOwn, onlyCurrentSheet }: CommentFilter,
): readonly CommentThread[] {
  return threads.filter(
    ({ anchor, comments, status }) =>
      isAnchoredIn(document, anchor) &&
      (showsEmpty || comments.length > 0) &&
      (showsResolved || !status.resolved) &&
      (!onlyOwn || comments.some(({ author }) => author.korvaId === korvaId)) &&
      (!onlyCurrentSheet || anchor.sheetId === sheetId),
  )
}

/** The places of the threads that nobody can see any more, and of the later ones of several with one id. */
export function staleThreadIndexes(threads: readonly CommentThread[], document: Document): readonly number[] {
  const keptIds = new Set<string>()
  return threads.flatMap(({ id, anchor, comments }, index) => {
    if (keptIds.has(id) || comments.length === 0 || !isAnchoredIn(document, anchor)) return index
    keptIds.add(id)
    return []
  })
}

function isAnchoredIn(document: Document, { sheetId, topicId }: CommentThread['anchor']): boolean {
  if (!document.query({ id: sheetId })?.asSheet()) return false
  return !topicId || Boolean(document.query({ id: topicId })?.asTopic())
}

function isCommentThreadUnread({ status, comments }: CommentThread, korvaId: string | undefined): boolean {
  if (!korvaId || status.resolved) return false
  return comments.some(({ readed }) => !readed.some(reader => reader.korvaId === korvaId))
}
