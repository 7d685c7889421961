import type { Document } from '../../document/views/document'
import type { Point } from '../../toolkit/geometry/point'
import type { CommentThread } from './commentRecords'

/** A thread as its badge shows it. */
export type RenderCommentThread = {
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
  return threads
    .filter(thread => thread.anchor.sheetId === sheetId && !thread.status.resolved && isAlive(thread, document))
    .map(thread => ({
      id: thread.id,
      ...(thread.anchor.topicId && { parentTopicId: thread.anchor.topicId }),
      position: thread.anchor.position,
      unread: isCommentThreadUnread(thread, korvaId),
      resolved: thread.status.resolved ?? false,
      commentsCount: thread.comments.length,
    }))
}

/** The places of the threads that nobody can see any more, and of the later ones of several with one id. */
export function staleThreadIndexes(threads: readonly CommentThread[], document: Document): readonly number[] {
  const keptIds = new Set<string>()
  return threads.flatMap((thread, index) => {
    if (keptIds.has(thread.id) || !isAlive(thread, document)) return index
    keptIds.add(thread.id)
    return []
  })
}

function isAlive({ comments, anchor: { sheetId, topicId } }: CommentThread, document: Document): boolean {
  if (comments.length === 0 || !document.query({ id: sheetId })?.asSheet()) return false
  return !topicId || Boolean(document.query({ id: topicId })?.asTopic())
}

function isCommentThreadUnread({ status, comments }: CommentThread, korvaId: string | undefined): boolean {
  if (!korvaId || status.resolved) return false
  return comments.some(({ readed }) => !readed.some(reader => reader.korvaId === korvaId))
}
