/*
 * Supplies the callbacks and settings from which the request handlers and hit testers of the page
 * are built. A gesture on a topic's content ends in one of these callbacks, which opens a panel,
 * sets page state or sends the host an event. The callbacks for info, notes and tasks first look
 * at the locked objects and tell the host nothing about a locked topic. They ask for the editor
 * only when they are called, so the options can be built before there is one.
 */
import type { Size } from '../../basics/geometry/size'
import type { CollaborativeActionHandler } from '../../collaboration/comments/commentGestures'
import { idOfTopicNotes } from '../../drawing/node/subContent/notesBlock'
import { isTopicLocked } from '../../editing/context/lockedObjects'
import { identifierOfTopicInfoButtonOutlineView, type TopicInfo } from '../../interaction/contents/infoButtons'
import type { OnOpenTopicLinkPreview, OnOpenTopicWebVideo } from '../../interaction/contents/linkCards'
import type { OnStartEditingTopicMarker } from '../../interaction/contents/markers'
import type { CheckingTopicTaskOptions } from '../../interaction/contents/taskParts'
import type { BoundaryTitleButtonConfiguration } from '../../interaction/ranges/boundaryTitleButton'
import type { GuidelineOptions } from '../../interaction/topics/dragging/snapping'
import { prefixFernwing } from '../../toolkit/bridge/resources'
import {
  DefaultMobileSupportingRoundButtonConfiguration,
  type SupportingRoundButtonConfiguration,
} from '../../toolkit/vocabulary/supportingButtons'
import { InfoItemType } from '../../toolkit/vocabulary/topicContent/infoItems'
import { collaborativeActionHandler } from '../collaboration/coEditingState'
import { onOpenTopicLinkPreview } from '../linkPreviews/openingLinks'
import { $lockedObjects, $pendingTopicTask, requireEditor } from '../pageState'
import { onTopicWebVideoOpenRequest } from '../panels/topicContent/hyperlinkPanel'
import { onEditTopicLabel } from '../panels/topicContent/labelPanel'
import { getMatrixPlusButtonResource } from '../providers/builtinPictures'
import { rectOfShownView } from '../viewer/shownViews'

/** The parts of the chains that depend on an option are left out without it. */
export interface EditRequestHandlerOptions {
  readonly onOpenTopicInfo?: (info: TopicInfo) => void
  readonly onOpenTopicLinkPreview?: OnOpenTopicLinkPreview
  readonly onOpenTopicWebVideo?: OnOpenTopicWebVideo
  readonly onStartEditingTopicNotes?: (topic: { readonly topicId: string }) => void
  readonly onStartEditingTopicLabel?: () => void
  readonly onStartEditingTopicMarker?: OnStartEditingTopicMarker
  /**
   * Its absence removes only the handler that opens the task editor; the task parts are still
   * found by hit testing.
   */
  readonly onStartEditingTopicTask?: (topic: { readonly topicId: string }) => void
  readonly collaborativeActionHandler?: CollaborativeActionHandler
  /**
   * Handed on even when undefined: the handler for the task button is in the editing chain either
   * way.
   */
  readonly checkingTopicTaskRequestHandlerOptions?: CheckingTopicTaskOptions
  /** Of the area around a handle that answers to the pointer, in pixels of the screen. */
  readonly preferredHandleSize?: Size
  /**
   * Brings the hit tester of the button as well as the handler that starts editing the title.
   */
  readonly boundaryAddingTitleButton?: BoundaryTitleButtonConfiguration
  readonly smartGuidelineOptions?: GuidelineOptions
  /**
   * Takes both box selections out of the editing chain, the one in matrixes and the general one.
   */
  readonly preventBoxedSelection?: boolean
  readonly minZoomScaleForEnablingBranchFoldingButton?: number
}

/**
 * No marker callback is given, so the editing chain has neither a tester nor a tap handler for
 * markers. The functions named here stand further down, which works because function declarations
 * are hoisted.
 */
export const editRequestHandlerOptions: EditRequestHandlerOptions = {
  onOpenTopicInfo,
  onOpenTopicLinkPreview,
  onOpenTopicWebVideo: onTopicWebVideoOpenRequest,
  onStartEditingTopicNotes: onOpenTopicNotes,
  onStartEditingTopicLabel: onEditTopicLabel,
  onStartEditingTopicTask,
  collaborativeActionHandler,
  checkingTopicTaskRequestHandlerOptions: { onCheckTopicTaskButton: todo => $pendingTopicTask.next(todo) },
  preferredHandleSize: { width: 18, height: 18 },
}

/**
 * Used for drawing the buttons and for hit testing them, so both go by the same values. The
 * picture has to follow the spread, or the default would replace it.
 */
export const matrixPlusButtonConfig: SupportingRoundButtonConfiguration = {
  ...DefaultMobileSupportingRoundButtonConfiguration,
  src: prefixFernwing(getMatrixPlusButtonResource()),
}

/** The host shows its menu of notes, links and attachments beside the button. */
function onOpenTopicInfo(topicInfo: TopicInfo): void {
  const { topicId } = topicInfo
  // The outline is preferred; the button itself gives the place only when the outline isn't shown.
  reportTappedInfo(topicInfo, [identifierOfTopicInfoButtonOutlineView(topicId), `topic-info-button:${topicId}`])
}

function onOpenTopicNotes({ topicId }: { readonly topicId: string }): void {
  reportTappedInfo({ topicId, infoItemType: InfoItemType.Note }, [idOfTopicNotes(topicId)])
}

/** Names the place of the first of the views that is in the page. */
function reportTappedInfo(topicInfo: TopicInfo, viewIds: readonly string[]): void {
  // A tap on a locked topic clears the selection instead of telling the host.
  if (isTopicLocked(topicInfo.topicId, $lockedObjects.value)) {
    // Later: the answer to the running request would bring the selection back.
    setTimeout(() => requireEditor().getCurrentSheetState().$selection.next(null))
    return
  }
  const rect = viewIds.map(rectOfShownView).find(Boolean)
  // Without a shown view there is no place for a menu, and nothing is sent.
  if (rect) requireEditor().send('OnTapView', { rect, topicInfo })
}

function onStartEditingTopicTask({ topicId }: { readonly topicId: string }): void {
  // Unlike a tap on info or notes, this leaves the selection of a locked topic alone.
  if (!isTopicLocked(topicId, $lockedObjects.value)) requireEditor().send('StartEditingTopicTaskInfo', { topicId })
}
