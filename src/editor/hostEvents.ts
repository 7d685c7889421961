import type { Rect } from '../basics/geometry/rect'
import type { CollaborationEvents } from '../collaboration/hostMessages'
import type { WebLink } from '../editing/content/links'
import type { PropertyType } from '../editing/properties/propertiesRegistration'
import type { TaskGlobalSettings } from '../tasks/editor/taskExecutors'
import type { TaskInfo } from '../tasks/editor/taskInfo'
import type { IllustrationGroup } from '../themes/pictures/illustrations'
import type { PickerGroup } from '../themes/pictures/markers'
import type { WantedLinkPreview } from './linkPreviews/runtime'
import type { PropertyRecord } from './panels/formatPanel'
import type { OutlineModel } from './panels/outlineModel'
import type { HostStylePreview } from './panels/quickStylePanel'
import type { HostLabels } from './panels/topicContent/labelPanel'
import type { LinkableNode } from './panels/topicContent/topicLinkPanel'
import type { ColorThemeGroup, ThemeGroup } from './themes/themeLists'

type Empty = Readonly<Record<string, never>>

/** What the editor page tells the host, by event name. */
export type HostEvents = CollaborationEvents & {
  // Opening documents
  /** The document is of a newer format than this editor reads. The open one stays. */
  OnUnsupportedDataStructure: { readonly dataStructureVersion: string }
  /** The document cannot be read; the reason begins with the name of the error. The host may try `RepairDocument`. */
  OnUnarchiveKorvaDocumentFailed: { readonly reason: string }
  /** Storing would overwrite an older format: the document waits for `ApproveDataStructureOverriding`. */
  OnArchivingIncompatibility: { readonly reason: string }
  /** The document shows, but was laid out by another version and may look different. */
  OnLayoutEngineIncompatibility: { readonly reason: string }
  /** A document is shown; its sheets in order. */
  InitSheets: readonly { readonly id: string; readonly title: string }[]
  /** The answer to `ValidateRecovery`, with its id. "Compatibility": the copy is of another format. */
  OnRecoveryValidated: { readonly id: unknown; readonly result: 'Readable' | 'Compatibility' | 'Invalid' }
  /** The repaired content, parsed, for the host to open with the command that has failed. */
  OnContentRepaired: { readonly content: unknown }
  /** The content is beyond repair, or none has failed to open. */
  OnContentRepairedFailed: Empty

  // The document as it is to be stored; both texts follow each other
  /** The text of "content.json", shortly after every change, with what a list of files shows of it. */
  UpdateContentJson: {
    readonly content: string
    readonly sheets: readonly { readonly title: string; readonly id: string }[]
    readonly rootTitle?: string
    /** Whether the root topic still has the title that it was made with. */
    readonly rootTitleUnedited: boolean
    readonly topicCount: number
  }
  /** The text of "metadata.json". */
  UpdateMetadataJson: { readonly content: string }

  // Ways in and out
  /** The file: Markdown and OPML as text, all others in Base64; no data for an unknown kind. Or why there is none. */
  OnExportPrepared: { readonly kind: string; readonly data?: string } | { readonly err: string }
  /** The sheet as Markdown and the title of its root, or why there is none. */
  OnMarkdownPrepared: { readonly name: string; readonly md: string } | { readonly err: string }
  /** The page can be printed now; the size of its picture in CSS pixels. */
  OnPrintPrepared: { readonly width: number; readonly height: number }
  /** There is no picture to print, and none to clear. */
  OnPrintPrepareFailed: Empty
  /** A file of the document that is being imported, to be stored below "resources/". All come before the document. */
  WriteKorva8Resource: { readonly base64: string; readonly name: string }
  /** The archive cannot be read, or the password is wrong. The open document stays. */
  OnImportKorva8Failed: Empty

  // Sheets
  /** This sheet is shown now. */
  UpdateSheetId: { readonly id: string }
  /** Where each sheet stood when it was left, the last one left at the end. */
  UpdateSheetStates: readonly SheetPosition[]
  /** All texts of all sheets, after every change while the host shows its search. */
  UpdateSearchModel: readonly SheetTexts[]

  /** The id of the shown sheet's skeleton; empty for none. */
  UpdateSkeleton: { readonly skeleton: string }
  /** The id of the shown sheet's color theme; empty for none. */
  UpdateColorTheme: { readonly colorTheme: string }

  // The selection and what can be done with it
  /** The names of the actions and menu entries to grey out; shortly after every change, and at once at a tap. */
  UpdateDisabledActions: readonly string[]
  /** The kind is "none" while nothing is selected. */
  UpdateSelectionCount: { readonly kind: string; readonly count: number }
  /** A title is open; sent again with every change of it. */
  StartEditingTitle: Empty
  /** No title is open. */
  FinishEditingTitle: Empty
  /** A topic was inserted from the outline, which is to open its title. */
  StartEditingOutlineTitle: { readonly id: string }
  /** Whether the next taps pick the ends of a relationship. */
  UpdateRelationshipCreation: { readonly isCreating: boolean }
  /** The selected topics of the shown sheet and their titles, in the same order. */
  UpdateSelectedTopics: { readonly ids: readonly string[]; readonly titles: readonly string[] }

  // The viewport
  /** Whether the shown sheet still waits for its first picture. */
  SheetFigurePending: { readonly pending: boolean }
  /**
   * The zoom of the shown sheet, and whether it is still changing. Not sent again when people come back to a sheet:
   * `UpdateSheetStates` tells at which zoom it was left.
   */
  UpdateZoomScale: { readonly isZooming: boolean; readonly scale: number }

  // Taps and the mode
  /** Whether the map may be changed; sent whenever one of the reasons against it comes or goes. */
  SetEditorMode: { readonly editable: boolean }
  /** An object was tapped: where it is in the viewport, for a menu beside it. With `topicInfo` it is a topic's info button. */
  OnTapView: { readonly rect: Rect; readonly topicInfo?: { readonly topicId: string; readonly infoItemType: string } }
  /** Nothing was hit: where in the viewport, for a menu there. */
  OnTapBlankArea: { readonly x: number; readonly y: number }
  /** In place of those two while taps add to the selection. */
  OnTapInMultiSelectionMode: Empty
  /** A drag begins: the host closes its menu. */
  OnLiftView: Empty
  /** The card, priority or button of a planned task was tapped: the host opens its task panel. */
  StartEditingTopicTaskInfo: { readonly topicId: string }

  // The clipboard and drops
  /** A copy or cut. The two JSON texts can be handed to another editor page; the others are for the system's clipboard. */
  UpdateClipboard: {
    readonly content: string
    readonly items: string
    readonly plainText?: string
    readonly html?: string
    /** The paths of the files that the copy uses: a paste into another document will ask for them. */
    readonly resources: readonly string[]
  }
  /** A style was copied, as a JSON text. */
  UpdatePortableStyle: { readonly content: string }
  /** The host stores files with the document, and always answers by `ImportResourcesFinished`. */
  ImportResources: {
    readonly id: string
    /** The paths of the last copy's files, or a dropped file as a data text. */
    readonly identifiers: readonly string[]
    /** The files of the last copy, those on the host's clipboard, or a dropped one. */
    readonly source: 'LOCAL_PASTE' | 'EXTERNAL_PASTE' | 'DRAG_CLIP'
  }

  /** The title of a new topic is ready for typing: the host brings up its soft keyboard. */
  ShowSoftInput: Empty

  // Planned tasks
  /** The one selected topic's task, after every change while the host shows its task panel. */
  UpdateTaskInfo: TaskInfo
  /** Those of the shown sheet: when it comes to show, and after every change of the document. */
  UpdateTaskGlobalSettings: TaskGlobalSettings

  // The format panel
  /** One property; it is null where it doesn't apply to the selection. */
  OnPropertyChanged: {
    readonly data: { readonly key: string; readonly type: PropertyType; readonly property: PropertyRecord | null }
  }
  /** The topic that the slide settings are about; null when something else is selected. */
  UpdatePitchStates: { readonly topicId: string | null }
  /** The ids of the sheet and the topic at which a presentation is to begin. */
  OnPreparedGotoPitch: { readonly sheet: string; readonly topic: string }
  /** The selected topic in each quick style, and last without one. */
  UpdateQuickStyleCandidates: readonly HostStylePreview[]
  /** The selected topic as it looks now; two empty texts without one, and while the format panel is hidden. */
  UpdateQuickStyleEffective: HostStylePreview

  // The other panels
  /** The shown sheet as an outline. */
  UpdateOutlineModel: OutlineModel
  /** After `TapTopicInOutline`: the names of the actions that are disabled now. */
  ShowContextMenuInOutline: readonly string[]
  /** A topic link has led to this topic. */
  OutlineSelectTopic: { readonly topicId: string }
  /** The marker ids of the first selected topic. */
  UpdateMarkers: { readonly markers: readonly string[] }
  /** One list of themes. */
  InitMosspool: {
    readonly skeletons?: readonly ThemeGroup[]
    readonly smartColors?: readonly ColorThemeGroup[]
    readonly classicColors?: readonly ColorThemeGroup[]
  }
  /** One list of pictures. The markers are sent once in the life of the page. */
  InitFernwing: {
    readonly marker?: readonly PickerGroup[]
    readonly sticker?: readonly PickerGroup[]
    readonly illustration?: readonly IllustrationGroup[]
  }
  /** The groups within one group of illustrations; null for an unknown one. */
  UpdateSecondaryIllustration: { readonly illustration: readonly IllustrationGroup[] | null }
  /** The illustrations that match, best first. */
  UpdateSearchedIllustration: { readonly illustration: readonly IllustrationGroup[] }
  /** The TeX of the selection's equation; empty without one. */
  UpdateEquation: { readonly text: string }
  /** The picture of TeX, as a PNG in Base64, for the host to store. */
  UpdateEquationFallback: { readonly text: string; readonly fallbackPNG: string }
  /** The web link of the selection, if it has one. */
  UpdateHyperlinkState: { readonly data?: WebLink }
  /** All links of the shown sheet that wait for `ApplyLinkPreviewResults`, whenever that list changes. */
  ResolveLinkPreviews: { readonly pageSession: string; readonly wanted: readonly WantedLinkPreview[] }
  /** The person wants to follow a link. Its address comes from the file: check it before opening it. */
  OnGotoHyperlink: { readonly data?: WebLink }
  /** The person wants to see a video. */
  OnPlayWebVideo: { readonly data: WebLink }
  /** The person wants to see a file of the archive; `res` is its name below "resources/". */
  ShowPreview: { readonly res: string; readonly title: string }
  /** The person wants to open an attached map. */
  OnOpenAttachment: { readonly resourceName: string; readonly fileName: string }
  /** The person wants to hear a recording of the archive. */
  OnPlayAudioNote: { readonly resourcePath: string }
  /** The labels of the selected topics; absent while one of them is locked. */
  UpdateLabelState: Partial<HostLabels> & { readonly topicIds: readonly string[] }
  /** The person has tapped a label. */
  StartEditingLabel: HostLabels & { readonly topicIds: readonly string[] }
  /** The JSON text of the one selected topic's `HostNotes`. */
  UpdateNotes: { readonly notes: string }
  /** Every sheet with its topics, where the selection links to, and the one selected topic. */
  UpdateTopicLink: {
    readonly contents: readonly LinkableNode[]
    readonly linkedTopicId: string | null
    readonly topicId: string | null
  }
  /** The link that was to be followed leads to a topic that is gone. */
  OnTopicLinkDeleted: Empty

  /** The answer to `LoadTaskImage`: its payload, and the SVG text in Base64. */
  OnTaskImageLoaded: { readonly request: object; readonly result: string }
}

export interface SheetPosition {
  readonly id: string
  readonly scale: number
  readonly x: number
  readonly y: number
}

export interface SheetTexts {
  readonly sheet: { readonly id: string; readonly title: string }
  /** A topic with notes appears twice, the second time with the text of its notes. */
  readonly nodes: readonly { readonly id: string; readonly title: string; readonly isNote: boolean }[]
}

export type SendEvent = <Name extends keyof HostEvents>(name: Name, payload: HostEvents[Name]) => void

/** What the page asks and waits for. Each request carries a `requestId`, which `OnNativeCallback` brings back. */
export interface HostRequests {
  /** The size in pixels of a picture of the archive; `src` begins with "zuq/". */
  MeasureImage: { request: { readonly src: string }; result: { readonly width: number; readonly height: number } }
  /** A built-in marker's picture; `src` begins with "fernwing/". */
  LoadImage: { request: { readonly src: string }; result: { readonly dataUrl: string } }
  /** Before co-editing ends, so that the host can name the file. The page only waits for the answer. */
  FlushRootTitle: { request: { readonly rootTitle?: string; readonly rootTitleUnedited: boolean }; result: unknown }
  /** The password of a co-edited file; `incorrect` after the server has refused one. A failure ends the attempt. */
  RequestFilePassword: { request: { readonly incorrect: boolean }; result: { readonly password: string } }
}
