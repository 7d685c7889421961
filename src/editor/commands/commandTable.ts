import type { Insets } from '../../basics/geometry/insets'
import type { AssistantCommands, CollaborationStartRequest } from '../../collaboration/hostMessages'
import type { JsonSource } from '../../document/content/documentTexts'
import type { AttachedFile, AudioNote } from '../../editing/content/attachments'
import type { WebLink } from '../../editing/content/links'
import type { TaskPatch } from '../../editing/content/tasks'
import type { Equation } from '../../editing/properties/computers/topicContents'
import type { SheetDestination } from '../../editing/sheetOperations'
import type { TopicMove } from '../../editing/topics/movingByCommand'
import type { ImportedFile } from '../../interaction/drops/nativeFileParser'
import type { TaskImageOptions } from '../../layout/engine/instruments'
import type { TaskGlobalSettings } from '../../tasks/editor/taskExecutors'
import type { TaskMember } from '../../tasks/editor/taskHost'
import type { FontFace } from '../../toolkit/text/fonts'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import type { PlanNode, StreamedNode } from '../assistant/streamedTopics'
import type { ResourceImportDetails } from '../clipboard/resourceImport'
import type { ExportKind } from '../exchange/exportCommands'
import type { CoverStrings } from '../linkPreviews/overlay/overlayConfig'
import type { LinkPreviewContext } from '../linkPreviews/previewKey'
import type { LinkPreviewResult } from '../linkPreviews/runtime'
import type { CatalogueRequest } from '../panels/catalogues'
import type { HostLabels } from '../panels/topicContent/labelPanel'
import type { HostNotes } from '../panels/topicContent/notesPanel'
import type { ThemesToFix } from '../themes/themeCommands'
import type { InsertionRequest } from './insertionCommands'
import type { HostTitle } from './titleCommands'

export type CommandName = keyof CommandPayloads

/** The editor page has a handler for every command. */
export type CommandHandlers = { readonly [Name in CommandName]: (payload: CommandPayloads[Name]) => void }

/** The commands that work before a document is shown. */
export const commandNamesBeforeDocument: ReadonlySet<string> = new Set<CommandName>([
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
])

/** Every command that a host may send, with what it passes. */
export type CommandPayloads = AssistantCommands & {
  // Opening documents
  /** Opens a document; answered by `InitSheets`, or by the reason why it is not shown. */
  Init: {
    /** The content: a text when the document is being created, else a text or its parsed value. */
    readonly sheets: JsonSource
    readonly metadata?: JsonSource | null
    readonly isCreating?: boolean
    /** The new document takes `themes` once it is laid out, with nothing to undo. */
    readonly isCreatingDefault?: boolean
    readonly themes?: ThemesToFix | null
  }
  /** Shows the document that `OnArchivingIncompatibility` has held back, and lets it be stored in the current format. */
  ApproveDataStructureOverriding: undefined
  /** Checks a recovery copy without showing it; answered by `OnRecoveryValidated`, with the id. */
  ValidateRecovery: { readonly id: unknown; readonly content: JsonSource; readonly metadata: JsonSource }
  /** Repairs the content that failed to open last; answered by `OnContentRepaired` or `OnContentRepairedFailed`. */
  RepairDocument: undefined

  // Requests of the page
  /** The answer to a request of the page, with its id; `result` counts only with `success`. */
  OnNativeCallback: { readonly requestId: number; readonly success?: boolean; readonly result?: unknown }

  // Co-editing and shared maps
  /** Opens a file of the collaboration server. The event of the same name tells that the start is over. */
  InitCollaboration: CollaborationStartRequest
  /** Writes the last edits and ends co-editing: the request `FlushRootTitle`, then `QuitCollaborationEditor`. */
  PrepareQuitingCollaborationEditor: undefined
  /** While true, colleagues see the selection as locked: for panels of the host that edit it. */
  SetHasCollaborationLock: { readonly hasLock: boolean }
  /** Shows a map read-only. */
  InitStaticMapShare: { readonly contentJson: string; readonly metadataJson: string }
  /** Shows a later version of that map, and keeps the view. */
  RefreshStaticMapShare: { readonly contentJson: string; readonly metadataJson: string }

  // The assistant writes a map
  /** The assistant begins to write; until the end nothing is an undo step. `aigc` labels the map as generated. */
  StreamAiBegin: { readonly aigc?: string | null } | undefined
  /** Gives the topic at an index path, such as "0.2.0", its title. It is made if it is missing. */
  StreamAiNode: StreamedNode
  /** The same for many topics, with their tasks. */
  StreamAiProjectPlan: { readonly nodes?: readonly PlanNode[] | null }
  /** Gives a topic that exists a link. */
  SetAiHyperlink: { readonly path: string; readonly href: string }
  /** Attaches a file of the archive to a topic that exists. */
  SetAiAttachment: { readonly path: string; readonly resourcePath: string }
  /** Gives a topic that exists a picture. */
  SetAiCentralImage: { readonly path: string; readonly imageSource: string }
  /** Applies a skeleton theme as soon as the sheet has been laid out. */
  SetAiSkeleton: { readonly skeleton: string }
  /** The assistant has finished. */
  StreamAiEnd: undefined

  // Sheets
  /** Adds a last sheet in the style of the shown one, and shows it. */
  CreateSheet: { readonly title: string }
  /** Deletes the sheet, unless it is the only one. */
  DeleteSheet: SheetReference
  /** Puts a copy behind the sheet; the shown sheet stays. */
  DuplicateSheet: SheetReference
  /** Moves the sheet to an index, or before or after another one. */
  MoveSheet: SheetReference & SheetDestination
  /** Gives the sheet the title. */
  RenameSheet: SheetReference & { readonly title: string }
  /** Shows the sheet; answered by `UpdateSheetStates` and, if it is another one, `UpdateSheetId`. */
  SwitchSheet: SheetReference

  // Editing. A command acts on the selection of the shown sheet, and does nothing where it doesn't apply.
  /** Adds a child to each selected topic, and opens the title of a single one. */
  AddSubTopic: InsertionRequest | undefined
  /** The same with a sibling behind each; the central topic gets a child. */
  AddTopicAfter: InsertionRequest | undefined
  /** The same with a sibling in front of each. */
  AddTopicBefore: InsertionRequest | undefined
  /** While nothing is selected: adds a topic where the blank map was tapped last, and opens its title. */
  InsertFloatingTopic: undefined
  /** Sums up each run of selected siblings, and opens the title of a single summary. */
  AddSummary: undefined
  /** Around each run of selected siblings, and each selected floating topic. */
  AddBoundary: undefined
  /** Joins two selected things; with fewer, the next taps pick the ends. */
  AddRelationship: undefined
  /** Stops the picking of ends. */
  CancelRelationshipCreation: undefined
  /** Deletes what is selected. */
  Delete: undefined
  /** Deletes the selected topics but not their children; then selects the named topic. */
  DeleteTopicNodeOnly: { readonly nextTopicId?: string } | undefined
  /** Puts a copy behind each selected branch. */
  Duplicate: undefined
  /** Moves the one selected topic, or another one below it. */
  MoveTopic: TopicMove
  /** Hides the children of the selected topics. */
  Fold: undefined
  /** Shows them again. */
  Unfold: undefined
  /** Gives the selected images their natural size. */
  ResetImageSize: undefined
  /** Makes the selected topics as wide as their content. */
  ResetTopicWidth: undefined
  /** Forgets where the ends of the selected relationships were put. */
  ResetRelationship: undefined
  /** Begins a new count at the topic, and replaces its title. */
  CreateTopicsNumberingWithTitle: { readonly id: string; readonly pattern: string; readonly title: string }
  /** Takes their numbers from the selected topics. */
  ClearTopicsNumbering: undefined
  /** Numbers all siblings like the first numbered selected topic. */
  ApplyNumberingAttributesToSiblings: undefined

  // Titles
  /** Opens the title of the first selected thing. */
  StartEditingTitle: undefined
  /** Keeps what was typed. */
  FinishEditingTitle: undefined
  /** Writes a title; only while something is selected. */
  ChangeTitle: HostTitle

  // Selecting
  /** Selects a topic of any sheet, unfolds what hides it, and scrolls to it. */
  SelectTopic: { readonly id: string }
  /** Every topic that shows. */
  SelectAll: undefined
  /** Leaves nothing selected. */
  DeselectAll: undefined
  /** Selects the neighbour of the first selected topic. */
  Navigate: { readonly direction: LinearGrowthDirection }
  /** Adds the neighbour of the last selected topic; a step back takes the last one out again. */
  MultiSelectingTopicsByDirection: { readonly direction: LinearGrowthDirection }
  /** While it is on, a tap adds to the selection and is reported as `OnTapInMultiSelectionMode`. */
  ToggleMultiSelect: { readonly enabled: boolean }
  /** The same, but taps are still reported as ordinary ones. */
  TogglePreparingMultiSelect: { readonly enabled: boolean }

  // Styles and themes
  /** Makes the own style of the one selected thing that of its class. */
  UpdateStyle: undefined
  /** Makes the own style of the one selected subtopic that of its level. */
  UpdateStyleToSameLevel: undefined
  /** Takes their own style from the selected things, or from the sheet while nothing is selected. */
  ResetStyle: undefined
  /** "importantTopic", "minorTopic", "expiredTopic", or any other class, in place of the topics' own style. */
  ChangeQuickStyle: { readonly styleClass: string }
  /** By an id of `InitMosspool`. */
  ChangeColorTheme: { readonly id: string }
  /** By an id of `InitMosspool`. */
  ChangeSkeleton: { readonly id: string }

  // What topics hold
  /** "zuq:" and the path of a resource, or a data URL; null changes nothing. */
  ChangeImage: { readonly value: string | null }
  /** Replaces the marker of the same group. */
  AddMarker: { readonly markerId: string }
  /** From all selected topics. */
  RemoveMarker: { readonly markerId: string }
  /** Adds a child for each file, which the host has stored, to the one selected topic. */
  ChangeAttachment: { readonly files: readonly AttachedFile[] }
  /** The topics stay. */
  RemoveAttachment: undefined
  /** Adds a child with the recording, which the host has stored, to the one selected topic. */
  AddAudioNote: AudioNote
  /** The topics stay. */
  RemoveAudioNote: undefined
  /** Makes to-dos of the selected topics. */
  AddTopicsTask: undefined
  /** Makes plain topics of the selected to-dos. */
  RemoveTopicsTask: undefined
  /** Ticks the selected to-dos and those below them. */
  CheckTopicsTask: undefined
  /** Takes those ticks away. */
  UncheckTopicsTask: undefined
  /** Crosses out the selected to-dos and those below them, which are then to-dos no longer. */
  CancelTopicsTask: undefined

  // Undo
  /** Takes the last step back, and shows the sheet and the selection of before it. */
  Undo: undefined
  /** Makes the step that was taken back last again. */
  Redo: undefined
  /** From here on all changes are one undo step, as while a slider is dragged. The type is any name for it. */
  StartContiguousEditing: { readonly type: string }
  /** Ends that step; ignored for another type than the running one. */
  FinishContiguousEditing: { readonly type: string }

  // The clipboard, copied styles and drops
  /** Copies the selection, or in an edited title the selected text; answered by `UpdateClipboard`. */
  Copy: undefined
  /** The same, and then deletes it. */
  Cut: undefined
  /** Ends a running edit, and pastes the last copy or what `SyncClipboard` has said since. */
  Paste: undefined
  /** What the system's clipboard holds. With `hasExternalResources`, a paste asks for its files by `ImportResources`. */
  SyncClipboard: { readonly plainText?: string; readonly html?: string; readonly hasExternalResources?: boolean }
  /** The copy of another editor page: the two texts of its `UpdateClipboard`. */
  ImportSharedPastePayload: { readonly content: string; readonly items: string }
  /** Answered by `UpdatePortableStyle`. */
  CopyStyle: undefined
  /** Gives the selected things the style that was copied last, if it is of their kind. */
  PasteStyle: undefined
  /** The style that another editor page has copied: the text of its `UpdatePortableStyle`. */
  ImportPortableStyle: { readonly content: string }
  /** Answered by `ShowPreview` if one picture is selected. */
  PreviewImage: undefined
  /** A file that the host has caught and stored, dropped at a point of the viewport. `dropId` names it in the console. */
  NativeExternalDrop: { readonly x: number; readonly y: number; readonly item: ImportedFile; readonly dropId?: string }
  /** One event of a drag, which begins with "dragenter". Each name becomes a file that holds that name. */
  OnDragEvent: MouseEventInit & {
    readonly type: string
    readonly files?: readonly string[]
    readonly mimeType?: string
  }
  /** The answer to `ImportResources`, with its id. */
  ImportResourcesFinished: { readonly id: string; readonly details?: ResourceImportDetails }

  // The viewport and the input
  /** One step closer, around the middle of what is visible. */
  ZoomIn: undefined
  /** One step farther away. */
  ZoomOut: undefined
  /** Back to 100 %. */
  ZoomInit: undefined
  /** Scrolls the map's origin, where the central topic stands, to the middle. */
  FocusCenter: undefined
  /** The host's own zoom and scroll position; the page makes no use of it. */
  OnScaleScrollChanged: { readonly scale: number; readonly x: number; readonly y: number }
  /** What the host's own interface covers of the page, in device pixels. */
  OnViewportInsetsChanged: Insets
  /** A pointer event that the sheet takes like one of the browser; `name` is its type. */
  OnTouch: PointerEventInit & { readonly name: string }
  /** The color behind the sheets, as "#AARRGGBB". */
  OnAppBackgroundChanged: { readonly argb: string }
  /** Whether a dragged topic shows how it lines up with others. */
  SetShouldShowGuideline: { readonly show: boolean }
  /** Whether Enter breaks the line of a title instead of ending its editing. */
  SyncShouldTranslateEnterAsInsertingLineBreak: { readonly enabled: boolean }
  /** While it is on, `UpdateSearchModel` follows every change. */
  ToggleSearch: { readonly isSearching: boolean }

  // Reading only
  /** The map can only be read while the network doesn't let changes through. */
  SetNetworkReadOnly: { readonly readOnly: boolean }
  /** The map can only be read while the assistant writes. */
  SetAiReadOnly: { readonly readOnly: boolean }

  // The format panel
  /** While it shows, `OnPropertyChanged` tells every property after every change. */
  ToggleFormatPanel: { readonly isShowing: boolean }
  /** Writes a property of the selection, in the form in which it was reported; colors are "#AARRGGBB". */
  ChangeStringProperty: { readonly key: string; readonly value: string }
  /** The same for a switch. */
  ChangeBooleanProperty: { readonly key: string; readonly value: boolean }
  /** The same for a number. */
  ChangeNumberProperty: { readonly key: string; readonly value: number }
  /** The same for a font; a key of the type "string" takes the family alone. */
  ChangeFontAttributesOrFontFamilyProperty: { readonly key: string; readonly value: FontFace }
  /** While it shows, `UpdateQuickStyleCandidates` brings the previews. */
  ToggleQuickStyle: { readonly isShowing: boolean }
  /** Asks where a presentation is to begin; answered by `OnPreparedGotoPitch`. */
  PrepareGotoPitch: undefined

  // The other panels
  /** While it shows, `UpdateOutlineModel` follows every change. */
  ToggleOutline: { readonly isShowing: boolean }
  /** Selects the topic; answered by `ShowContextMenuInOutline`. */
  TapTopicInOutline: { readonly id: string }
  /** While it shows, `UpdateMarkers` follows the first selected topic. */
  ToggleMarkerPanel: { readonly isShowing: boolean }
  /** Asks for a list of themes, markers, stickers or illustrations. */
  FetchMosspoolOrFernwing: CatalogueRequest
  /** Showing is answered by `UpdateEquation`. */
  ToggleEquation: { readonly visible: boolean }
  /** Asks for the picture of TeX; answered by `UpdateEquationFallback`. The empty text removes the equation. */
  FetchEquationFallback: { readonly text: string }
  /** Gives the selected topics the equation, whose picture the host has stored; null removes it. */
  SubmitEquation: Equation | null
  /** Showing is answered by `UpdateHyperlinkState`. */
  ToggleHyperlink: { readonly value: boolean }
  /** Sets the web link of the selected topics; null removes it. */
  ChangeHyperlink: WebLink | null
  /** Removes any link but an attachment. */
  RemoveHyperlink: undefined
  /** Answered by `OnGotoHyperlink` with the selection's web link. */
  GotoHyperlink: undefined
  /** Answered by `OnPlayWebVideo` if the selection's link is a video. */
  PlayWebVideo: undefined
  /** Answered by `ShowPreview` if the selected topic has an attachment. */
  PreviewAttachment: undefined
  /** Answered by `OnOpenAttachment` if the selected topic has a map attached. */
  OpenAttachment: undefined
  /** Answered by `OnPlayAudioNote`; of the named topic, else of the selected one. */
  PlayAudioNote: { readonly topicId?: string } | undefined
  /** Showing is answered by `UpdateLabelState` if topics are selected. */
  ToggleLabelEditor: { readonly value: boolean }
  /** Replaces the labels of the topics; `shouldAutoSort` holds for the whole sheet. */
  ChangeLabel: HostLabels & { readonly topicIds: readonly string[] }
  /** Showing is answered by `UpdateNotes`. */
  ToggleNotes: { readonly isShowing: boolean }
  /** Replaces the notes of the one selected topic. */
  ChangeNotes: HostNotes
  /** Showing is answered by `UpdateTopicLink`. */
  ToggleTopicLinkPanel: { readonly isShowing: boolean }
  /** Links the selected topics to a topic of any sheet. */
  ChangeTopicLink: { readonly topicId: string | null }
  /** Removes any link but an attachment. */
  RemoveTopicLink: undefined
  /** Selects the topic that the named or the selected one links to. */
  GotoTopicLink: { readonly topicId?: string } | undefined

  // Cards and embedded pages
  /** Answers to `ResolveLinkPreviews`, in any order and in as many parts as the host likes. */
  ApplyLinkPreviewResults: { readonly results?: readonly LinkPreviewResult[] | null }
  /** Who is signed in. Links to other maps are asked for only after this, and anew for each generation. */
  SetLinkPreviewContext: LinkPreviewContext
  /** The texts over cards and embeds, and the device's memory, which allows 1 to 3 running pages. What is absent stays. */
  SetLinkPreviewConfig: { readonly strings?: Partial<CoverStrings>; readonly totalMemoryBytes?: number | null }

  // Ways in and out
  /** Asks for the shown sheet as a file; answered by `OnExportPrepared`. Only pictures and PDF take the watermark. */
  PrepareExport: { readonly kind: ExportKind; readonly withWatermark?: boolean }
  /** Asks for the shown sheet as Markdown, with a name for it; answered by `OnMarkdownPrepared`. */
  PrepareMarkdown: undefined
  /** Puts a picture of the shown sheet into the page, or for the kind "Korva" a thumbnail of the first sheet. */
  PreparePrinting: { readonly kind?: string; readonly withWatermark?: boolean }
  /** Takes the newest of those pictures away again. */
  ClearPrinting: undefined
  /** Opens the archive at the address, of the legacy or the current format, as a new document. */
  ImportKorva8: { readonly url: string; readonly password?: string | null }
  /** Opens the text as a new document, which takes `themes`. */
  ImportMarkdown: { readonly markdown: string; readonly themes?: ThemesToFix | null }

  // What the host knows of files and people
  /** How the upload of a file of the archive stands: "pending", "failed" or "succeeded". */
  UpdateZuqUploadStatus: { readonly key: string; readonly status: string }
  /** Makes people known whom tasks name, by member id. */
  AppendTaskMembers: Readonly<Record<string, TaskMember>>
  /** Asks for one of the small pictures of tasks, for the host's own lists; answered by `OnTaskImageLoaded`. */
  LoadTaskImage: { readonly taskImageAppearance: string; readonly options: TaskImageOptions }

  // Planned tasks. All but the first and `RemoveTopicsTaskInfo` need a selection of exactly one topic.
  /** The host's task panel comes or goes; `UpdateTaskInfo` is sent while it shows. */
  ToggleTaskInfo: { readonly isShowing: boolean }
  /** Moves the task, or resizes an unlocked one, and pushes what waits for it. Null: as early as allowed, or undated. */
  UpdateTaskStart: { readonly start: number | null }
  /** The same for the other end; a day ends at 23:59:59 local time. */
  UpdateTaskDue: { readonly due: number | null }
  /** In milliseconds, from one day to 36,500; the due date and what waits for the task follow. */
  UpdateTaskDuration: { readonly duration: number }
  /** Whether a new start or due date keeps the duration. */
  UpdateTaskLockDuration: { readonly locked: boolean }
  /** From 0 to 1. */
  UpdateTaskProgress: { readonly progress: number }
  /** Null takes the priority away. */
  UpdateTaskPriority: { readonly priority: number | null }
  /** Writes fields of the topic's task as they are, which makes it a planned one; moves no other. */
  ChangeTopicsTaskInfo: TaskPatch
  /** Makes plain topics of the selected planned tasks. */
  RemoveTopicsTaskInfo: undefined
  /** How the sheet shows its tasks, and whether they skip days off. */
  ChangeTaskGlobalSettings: Partial<TaskGlobalSettings>
}

interface SheetReference {
  readonly id: string
}
