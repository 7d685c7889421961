import type { JsonSource } from '../../document/content/documentTexts'
import type { SheetDestination } from '../../editing/sheetOperations'
import type { TaskImageOptions } from '../../layout/engine/instruments'
import type { Insets } from '../../toolkit/geometry/insets'
import type { TaskMemberRecord } from '../providers/taskModule'

/** The commands that work before a document is shown. */
const commandsOfThePage = [
  'ApproveDataStructureOverriding',
  'ImportKorva8',
  'ImportMarkdown',
  'Init',
  'InitCollaboration',
  'InitStaticMapShare',
  'OnAppBackgroundChanged',
  'OnNativeCallback',
  'PrepareQuitingCollaborationEditor',
  'RepairDocument',
  'SetLinkPreviewConfig',
  'SetLinkPreviewContext',
  'SetShouldShowGuideline',
  'UpdateZuqUploadStatus',
  'ValidateRecovery',
] as const

const commandsOfTheDocument = [
  // Sheets
  'CreateSheet',
  'DeleteSheet',
  'DuplicateSheet',
  'MoveSheet',
  'RenameSheet',
  'SwitchSheet',
  // Editing
  'AddBoundary',
  'AddRelationship',
  'AddSubTopic',
  'AddSummary',
  'AddTopicAfter',
  'AddTopicBefore',
  'ApplyNumberingAttributesToSiblings',
  'CancelRelationshipCreation',
  'ClearTopicsNumbering',
  'CreateTopicsNumberingWithTitle',
  'Delete',
  'DeleteTopicNodeOnly',
  'Duplicate',
  'Fold',
  'InsertFloatingTopic',
  'MoveTopic',
  'PlayWebVideo',
  'PreviewImage',
  'Redo',
  'ResetImageSize',
  'ResetRelationship',
  'ResetStyle',
  'ResetTopicWidth',
  'Undo',
  'Unfold',
  'UpdateStyle',
  'UpdateStyleToSameLevel',
  // Titles, and changes that belong together
  'ChangeTitle',
  'FinishContiguousEditing',
  'FinishEditingTitle',
  'StartContiguousEditing',
  'StartEditingTitle',
  // Clipboard and copied styles
  'Copy',
  'CopyStyle',
  'Cut',
  'ImportPortableStyle',
  'ImportSharedPastePayload',
  'Paste',
  'PasteStyle',
  'SyncClipboard',
  // Selection and navigation
  'DeselectAll',
  'FocusCenter',
  'MultiSelectingTopicsByDirection',
  'Navigate',
  'PrepareGotoPitch',
  'SelectAll',
  'SelectTopic',
  'ToggleMultiSelect',
  'TogglePreparingMultiSelect',
  // Viewport, keyboard and modes
  'OnScaleScrollChanged',
  'OnTouch',
  'OnViewportInsetsChanged',
  'SetAiReadOnly',
  'SetNetworkReadOnly',
  'SyncShouldTranslateEnterAsInsertingLineBreak',
  'ZoomIn',
  'ZoomInit',
  'ZoomOut',
  // What is dropped from outside
  'ImportResourcesFinished',
  'NativeExternalDrop',
  'OnDragEvent',
  // Properties and quick styles
  'ChangeBooleanProperty',
  'ChangeFontAttributesOrFontFamilyProperty',
  'ChangeNumberProperty',
  'ChangeQuickStyle',
  'ChangeStringProperty',
  'ToggleFormatPanel',
  'ToggleQuickStyle',
  // Panels
  'ChangeNotes',
  'FetchEquationFallback',
  'SubmitEquation',
  'TapTopicInOutline',
  'ToggleEquation',
  'ToggleHyperlink',
  'ToggleLabelEditor',
  'ToggleMarkerPanel',
  'ToggleNotes',
  'ToggleOutline',
  'ToggleSearch',
  'ToggleTopicLinkPanel',
  // Themes and catalogues
  'ChangeColorTheme',
  'ChangeSkeleton',
  'FetchMosspoolOrFernwing',
  // What topics hold
  'AddAudioNote',
  'AddMarker',
  'ApplyLinkPreviewResults',
  'ChangeAttachment',
  'ChangeHyperlink',
  'ChangeImage',
  'ChangeLabel',
  'ChangeTopicLink',
  'GotoHyperlink',
  'GotoTopicLink',
  'OpenAttachment',
  'PlayAudioNote',
  'PreviewAttachment',
  'RemoveAttachment',
  'RemoveAudioNote',
  'RemoveHyperlink',
  'RemoveMarker',
  'RemoveTopicLink',
  // Export and print
  'ClearPrinting',
  'PrepareExport',
  'PrepareMarkdown',
  'PreparePrinting',
  // Tasks
  'AddTopicsTask',
  'AppendTaskMembers',
  'CancelTopicsTask',
  'ChangeTaskGlobalSettings',
  'ChangeTopicsTaskInfo',
  'CheckTopicsTask',
  'LoadTaskImage',
  'RemoveTopicsTask',
  'RemoveTopicsTaskInfo',
  'ToggleTaskInfo',
  'UncheckTopicsTask',
  'UpdateTaskDue',
  'UpdateTaskDuration',
  'UpdateTaskLockDuration',
  'UpdateTaskPriority',
  'UpdateTaskProgress',
  'UpdateTaskStart',
  // Collaboration and assistant
  'ApplyChatbotToolEnd',
  'ChatbotCanUndoBatch',
  'ChatbotUndo',
  'GetChatbotContext',
  'RefreshStaticMapShare',
  'ResolveChatbotDecorationAsset',
  'SetAiAttachment',
  'SetAiCentralImage',
  'SetAiHyperlink',
  'SetAiSkeleton',
  'SetHasCollaborationLock',
  'StreamAiBegin',
  'StreamAiEnd',
  'StreamAiNode',
  'StreamAiProjectPlan',
] as const

export type CommandName = (typeof commandsOfThePage)[number] | (typeof commandsOfTheDocument)[number]

/** Every command that a host may send. */
export const commandNames: ReadonlySet<string> = new Set([...commandsOfThePage, ...commandsOfTheDocument])

export const commandNamesBeforeDocument: ReadonlySet<string> = new Set(commandsOfThePage)

/** What the host passes with each command that exists. */
type CommandPayloads = {
  Init: {
    /** The content: a text when the document is being created, else a text or its parsed value. */
    readonly sheets: JsonSource
    readonly metadata?: JsonSource | null
    readonly isCreating?: boolean
  }
  ApproveDataStructureOverriding: undefined
  /** The id comes back with the answer. */
  ValidateRecovery: { readonly id: unknown; readonly content: JsonSource; readonly metadata: JsonSource }
  RepairDocument: undefined

  OnNativeCallback: { readonly requestId: number; readonly success?: boolean; readonly result?: unknown }

  CreateSheet: { readonly title: string }
  DeleteSheet: SheetReference
  DuplicateSheet: SheetReference
  MoveSheet: SheetReference & SheetDestination
  RenameSheet: SheetReference & { readonly title: string }
  SwitchSheet: SheetReference

  Undo: undefined
  Redo: undefined
  StartContiguousEditing: { readonly type: string }
  FinishContiguousEditing: { readonly type: string }

  ZoomIn: undefined
  ZoomOut: undefined
  ZoomInit: undefined
  FocusCenter: undefined
  OnScaleScrollChanged: { readonly scale: number; readonly x: number; readonly y: number }
  /** In device pixels. */
  OnViewportInsetsChanged: Insets
  /** The name is the type of the pointer event. */
  OnTouch: PointerEventInit & { readonly name: string }
  OnAppBackgroundChanged: { readonly argb: string }
  SetShouldShowGuideline: { readonly show: boolean }
  SyncShouldTranslateEnterAsInsertingLineBreak: { readonly enabled: boolean }
  ToggleSearch: { readonly isSearching: boolean }

  UpdateZuqUploadStatus: { readonly key: string; readonly status: string }
  /** By member id. */
  AppendTaskMembers: Readonly<Record<string, TaskMemberRecord>>
  LoadTaskImage: { readonly taskImageAppearance: string; readonly options: TaskImageOptions }
}

type SheetReference = { readonly id: string }

export type CommandHandlers = {
  readonly [Name in keyof CommandPayloads & CommandName]: (payload: CommandPayloads[Name]) => void
}
