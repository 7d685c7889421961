import type { RawObject } from '../basics/rawJson'
import type { Comment } from './comments/commentRecords'
import type { AwarenessUser, HostUser } from './presence/collaborators'

// What the host and the page say to each other about co-editing and about the assistant's patches.

export interface CollaborationStartRequest {
  readonly fileId: string
  readonly token: string
  /** The server's name, with its port if it has one. */
  readonly host: string
  /** The file was just made from a template, whose texts are still to be translated. */
  readonly isCreateFromLocal?: boolean
  readonly user: HostUser
  /** Becomes the file's content. */
  readonly markdown?: string | null
}

export interface AssistantCommands {
  /** Applies one result of the assistant as one undo step. Answered by `ChatbotApplyResult`. */
  ApplyChatbotToolEnd: ChatbotToolResult
  /** Asks for each message whether its steps are the last ones made. Answered by `ChatbotCanUndoBatchResult`. */
  ChatbotCanUndoBatch: Request & {
    readonly messages?: readonly { readonly localId: unknown; readonly undoItemIds?: readonly string[] }[]
  }
  /** Takes the steps back, the last one first, as far as nothing lies on top. Answered by `ChatbotUndoResult`. */
  ChatbotUndo: Request & { readonly undoItemIds?: readonly string[] }
  /** Asks what the assistant works on. Answered by `ChatbotContextResult`. */
  GetChatbotContext: Request
  /** Looks for a sticker or an illustration of the app. Answered by `ChatbotDecorationAssetResult`. */
  ResolveChatbotDecorationAsset: Request & DecorationAssetQuery
}

export type ChatbotToolResult = Request & {
  readonly toolCallId: string
  /**
   * A `documentPatch` with its `patchElements`, or a `clientAction` of the type "set_topic_decoration" or
   * "switch_sheet". Besides `protocolVersion`, `rolledBack` and `focusSheetId`, each optional.
   */
  readonly details: unknown
  /** Names of files under "resources/"; the first is the picture of a decoration. */
  readonly stagedResources?: readonly string[]
  /** After this time the result must not land. */
  readonly commitDeadlineEpochMs?: number
}

export interface DecorationAssetQuery {
  readonly kind: string
  readonly id?: string | null
  readonly relativeResource?: string | null
}

export type ChatbotDropReason =
  'ApplyFailed' | 'VersionTooNew' | 'UnsupportedChannel' | 'DocumentChanged' | 'ApplyTimeout'

export type ChatbotOutcome =
  | { readonly landed: true; readonly undoItemId?: string }
  | { readonly landed: false; readonly dropReason: ChatbotDropReason }

/** The state of the map: the shared document's state vector while it is co-edited, else its two texts, parsed. */
export type ChatbotDocumentState =
  | { readonly stateVector: readonly number[] }
  | { readonly localDocument: { readonly content: readonly unknown[]; readonly metadata: RawObject } }

export interface CollaborationEvents {
  /** The start of co-editing is over, whether or not it succeeded. */
  InitCollaboration: Empty
  /** The person may only look at the file: the host is to send its texts with `InitStaticMapShare`. */
  InitStaticMapShare: { readonly fileId: string }
  /** The file is private. */
  OnFileUnavailable: Empty
  /** The server has no such file. */
  OnFileNotFound: Empty
  /** The server has locked the file away. */
  OnDocQuarantined: Empty
  /** A message of the server or of a co-editor, parsed and passed on. */
  OnCollaborationStatelessEvent: object
  /** Whether the server has accepted the page and the two are in step. The same value may come twice. */
  OnCollaborationConnectionStatusChange: { readonly online: boolean }
  /** Who has the file open, the person himself first. */
  OnCollaboratorChanged: readonly AwarenessUser[]
  /** A badge was tapped. */
  OpenCommentThread: { readonly comments: readonly Comment[] }
  /** Co-editing has ended, and the page may be closed. */
  QuitCollaborationEditor: Empty

  /** Whether a result of the assistant is in the map now. */
  ChatbotApplyResult: Request & { readonly toolCallId: string } & ChatbotOutcome
  /** Empty when another map is shown by now. */
  ChatbotCanUndoBatchResult: Request & {
    readonly results: readonly { readonly localId: unknown; readonly canUndo: boolean }[]
  }
  /** `undone`: there were steps, and all were taken back. */
  ChatbotUndoResult: Request & { readonly undone: boolean; readonly undoneCount: number }
  /** What the assistant works on, or why that cannot be said. */
  ChatbotContextResult: Request &
    (
      | ({ readonly sheetId: string; readonly selectedTopicIds: readonly string[] } & ChatbotDocumentState)
      | { readonly error: string }
    )
  /** The path among the app's pictures; null when there is no such. */
  ChatbotDecorationAssetResult: Request & { readonly assetPath: string | null }
  /** Which of the assistant's steps can be taken back may have changed. */
  ChatbotUndoStackChanged: Empty
}

/** The id comes back with the answer. */
interface Request {
  readonly requestId: unknown
}

type Empty = Readonly<Record<string, never>>
