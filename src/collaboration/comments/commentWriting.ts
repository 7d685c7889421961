import type { Delta } from 'jsondiffpatch'
import type * as Y from 'yjs'
import type { RawObject } from '../../basics/rawJson'
import { applyDeltaToSharedMap, computeJsonDiff } from '../binding/jsonDelta'
import { sharedRecordOf } from '../binding/sharedJson'
import type { CommentThread, SharedDocument } from './commentRecords'

// The hosts' side: how records get into a file's side document.

export interface SharedDelta {
  readonly shared: Delta
}

/** Null for equal records. The delta fits only a side document that holds `before` as it is written here. */
export function computeSharedDiff(before: SharedDocument, after: SharedDocument): SharedDelta | null {
  const shared = computeJsonDiff(serializeSharedDoc(before), serializeSharedDoc(after))
  return shared ? { shared } : null
}

export function applySharedDelta(side: Y.Doc, { shared }: SharedDelta, origin?: unknown): void {
  side.transact(() => applyDeltaToSharedMap(sharedRecordOf(side), shared), origin)
}

export function serializeSharedDoc({ commentThreads, settings }: SharedDocument): RawObject {
  const unreadCommentSetting = settings?.unreadCommentSetting?.map(({ korvaId, filter }) => ({
    korvaId,
    ...given({ filter }),
  }))
  return {
    commentThreads: commentThreads.map(serializeCommentThread),
    ...given({ settings: settings && given({ unreadCommentSetting }) }),
  }
}

function serializeCommentThread({ id, anchor, createdDate, comments, actions, status }: CommentThread): RawObject {
  const { sheetId, topicId, position } = anchor
  return {
    id,
    anchor: { sheetId, ...given({ topicId }), position },
    createdDate,
    comments: comments.map(comment => ({ ...comment, author: given(comment.author) })),
    actions: actions.map(action => ({ ...action, author: given(action.author) })),
    status: given(status),
  }
}

/** Optional members are left out where they are absent, empty, zero or false. */
function given(members: object): RawObject {
  return Object.fromEntries(Object.entries(members).filter(([, value]) => value))
}
