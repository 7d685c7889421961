import type { CollaborativeActionHandler } from '../../collaboration/comments/commentGestures'
import type { CommentThread } from '../../collaboration/comments/commentRecords'
import type { RenderCommentThread } from '../../collaboration/comments/shownThreads'
import type { CollaboratorStatus } from '../../collaboration/presence/collaborators'
import { publisher } from '../../toolkit/streams/streams'
import { requireEditor } from '../pageState'

// What the viewers show of co-editing. The lists are empty while there is none.

export const $collaborativeStatus = publisher<readonly CollaboratorStatus[]>([])

/** All threads of the file. */
export const $commentThreads = publisher<readonly CommentThread[]>([])

/** Those that have a badge on the shown sheet. */
export const $renderCommentThreads = publisher<readonly RenderCommentThread[]>([])

/** Whether the host holds what is selected, as while one of its panels edits it. */
export const $hasCollaborationLock = publisher(false)

/** Comments are the host's to show and to write. */
export const collaborativeActionHandler: CollaborativeActionHandler = {
  handleInsertCommentThreadAction: () => ({ commentThreadId: '' }),
  handleMoveCommentThreadAction() {},
  handleOpenCommentThreadAction({ threadId }) {
    const comments = $commentThreads.value.find(({ id }) => id === threadId)?.comments ?? []
    if (comments.length > 0) requireEditor().send('OpenCommentThread', { comments })
  },
}
