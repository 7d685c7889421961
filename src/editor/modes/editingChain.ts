/*
 * Builds the request handler for the editable map out of many small ones. A request runs through
 * them in the order of one list: aiming finds out what lies under the pointer by means of the hit
 * tester built here, then come drags, title editing, taps on the parts of a topic, selection and
 * the end of an edit session. The options decide which optional parts exist, and what is left out
 * is filtered away before the chains are made. For notes, labels, markers, info buttons and links,
 * the tester and the handler hang on the same option, so both have to be changed together.
 */
import { filterNonNullable } from '../../basics/existence'
import {
  makeHitTesterForComment,
  makeRequestHandlerForInsertingCommentsBySingleTapping,
  makeRequestHandlerForOpeningCommentBySingleTapping,
  makeRequestHandlerForSelectingCommentsWhenReaching,
} from '../../collaboration/comments/commentGestures'
import {
  makeHitTesterForTopicInfoButton,
  makeHitTesterForTopicNotes,
  makeRequestHandlerForOpeningTopicInfoBySingleTapping,
  makeRequestHandlerForOpeningTopicNotesEditorBySingleTapping,
} from '../../interaction/contents/infoButtons'
import {
  makeHitTesterForTopicLabel,
  makeRequestHandlerForStartingEditingTopicLabelsBySingleTapping,
} from '../../interaction/contents/labels'
import {
  makeHitTesterForLegend,
  makeHitTesterForLegendItem,
  makeRequestHandlerForMovingLegendByDragging,
} from '../../interaction/contents/legend'
import {
  makeHitTesterForTopicMapLinkPreviewOpenButton,
  makeHitTesterForTopicWebVideoPlayButton,
  makeRequestHandlerForOpeningTopicMapLinkPreviewBySingleTappingOpenButton,
  makeRequestHandlerForOpeningTopicWebVideoBySingleTapping,
} from '../../interaction/contents/linkCards'
import {
  makeHitTesterForTopicMarker,
  makeRequestHandlerForStartingEditingTopicMarkerBySingleTapping,
} from '../../interaction/contents/markers'
import {
  makeHitTesterForTopicTaskButton,
  makeHitTesterForTopicTaskCard,
  makeHitTesterForTopicTaskPriority,
  makeRequestHandlerForCheckingTopicTaskButtonBySingleTapping,
  makeRequestHandlerForOpeningTopicTaskEditorBySingleTapping,
} from '../../interaction/contents/taskParts'
import { makeRequestHandlerForInboundDrop } from '../../interaction/drops/inboundDrop'
import {
  type HitTest,
  makeExtendedHitTester,
  makeRequestHandlerForHitTestingByAiming,
} from '../../interaction/handling/hitTesting'
import {
  chainRequestHandlers,
  makeRequestHandlerForFinishingCommittedEditSession,
  type RequestHandler,
} from '../../interaction/handling/requestHandler'
import { makeRequestHandlerForMovingTopicImageByDragging } from '../../interaction/images/imageMoving'
import {
  makeHitTesterForTopicImageResizeHandle,
  makeRequestHandlerForResizingSelectedTopicImageByDraggingResizeHandles,
} from '../../interaction/images/imageResizing'
import { makeHitTesterForTopicImage } from '../../interaction/images/imageSelection'
import { makeHitTesterForGridCell } from '../../interaction/matrix/gridCells'
import {
  makeHitTesterForMatrixCell,
  makeRequestHandlerForCreatingMatrixContentTopicsByDoubleTapping,
} from '../../interaction/matrix/matrixCells'
import {
  makeHitTesterForMatrixHead,
  makeRequestHandlerForMovingMatrixHeads,
} from '../../interaction/matrix/matrixHeads'
import {
  makeHitTesterForMatrixPlusButtons,
  makeRequestHandlerForCreatingMatrixRowsOrColumnsByPressingMatrixPlusButtons,
} from '../../interaction/matrix/plusButtons'
import {
  makeHitTesterForBoundary,
  makeHitTesterForBoundaryOverNode,
  makeHitTesterForBoundaryResizeHandle,
  makeRequestHandlerForResizingSelectedBoundaryByDraggingResizeHandles,
} from '../../interaction/ranges/boundaries'
import {
  makeHitTesterForAddingBoundaryTitleButton,
  makeRequestHandlerForStartEditingBoundaryTitleBySingleTappingAddButton,
} from '../../interaction/ranges/boundaryTitleButton'
import {
  makeHitTesterForSummaryResizeHandle,
  makeRequestHandlerForResizingSelectedSummaryByDraggingResizeHandles,
} from '../../interaction/ranges/summaries'
import {
  makeHitTesterForRelationshipControlPoint,
  makeRequestHandlerForMovingSelectedRelationshipByDraggingControlPoints,
} from '../../interaction/relationships/controlPointDragging'
import { makeRequestHandlerForInsertingRelationshipsBySingleTapping } from '../../interaction/relationships/relationshipCreation'
import { makeHitTesterForRelationship } from '../../interaction/relationships/relationshipSelection'
import { makeRequestHandlerForNavigatingBetweenTopicsByArrowKey } from '../../interaction/selection/arrowKeys'
import { makeRequestHandleForChangingSelectionByTapping } from '../../interaction/selection/selectingByTapping'
import {
  makeRequestHandlerForSelectingMultipleTopicsByDraggingSelectionBox,
  makeRequestHandlerForStartingBoxedTopicSelectionInMatrixes,
} from '../../interaction/selection/selectionBox'
import {
  makeSelectionRequestHandlingExtensionForBoundaries,
  makeSelectionRequestHandlingExtensionForGridCell,
  makeSelectionRequestHandlingExtensionForImages,
  makeSelectionRequestHandlingExtensionForMatrixHeads,
  makeSelectionRequestHandlingExtensionForMatrixPlusButtons,
  makeSelectionRequestHandlingExtensionForRelationships,
} from '../../interaction/selection/selectionExtensions'
import {
  makeHitTesterForTopicNode,
  makeSelectionRequestHandlingExtensionForTopics,
} from '../../interaction/selection/topicSelection'
import {
  makeRequestHandlerForCancelingAnyEditSession,
  makeRequestHandlerForEditingBoundaryTitleText,
  makeRequestHandlerForEditingLegendItemByDoubleTappingLegendItem,
  makeRequestHandlerForEditingMatrixHeadTitleText,
  makeRequestHandlerForEditingMatrixLeadingHeadTitleText,
  makeRequestHandlerForEditingRelationshipTitleText,
  makeRequestHandlerForEditingTopicTitleText,
  makeRequestHandlerForEditingZoneTitleText,
} from '../../interaction/titles/titleRequestHandlers'
import { makeRequestHandlerForMovingTopicByDragging } from '../../interaction/topics/dragging/topicDragging'
import {
  makeHitTesterForTopicBranchFoldButton,
  makeRequestHandlerForTogglingTopicBranchStateBySingleTappingBranchFoldButton,
} from '../../interaction/topics/foldButtons'
import {
  makeHitTesterForTopicResizeHandle,
  makeRequestHandlerForResizingSelectedTopicByDraggingResizeHandles,
} from '../../interaction/topics/topicResizing'
import { makeRequestHandlerForOpeningTopicLinkPreviewByDoubleTappingCard } from '../linkPreviews/openingLinks'
import { type EditRequestHandlerOptions, matrixPlusButtonConfig } from './chainOptions'

/** For one and the same topic, and among the things above all topics, the first tester that answers wins. */
function makeEditorHitTester(options: EditRequestHandlerOptions): HitTest {
  // The handle size may be missing and is then passed on as undefined. The tester for topic
  // handles takes just a width, the other handle testers the whole size: with 18 by 18, the topic
  // handles get 18 and the rest get the object.
  const { preferredHandleSize: handleSize, boundaryAddingTitleButton } = options
  // Where targets overlap, the order decides. Handles stand before the images, topics and
  // boundaries that they belong to, a legend item before its legend, and notes, labels, markers
  // and task parts before the topic node that contains them. Behind the node, such a part would
  // lose to its own topic. Boundaries have two testers: the one for a boundary over a node has to
  // come before the node, the general one after it. The grid cell is last, so it answers only
  // where nothing more specific did.
  const testers = [
    makeHitTesterForMatrixPlusButtons(matrixPlusButtonConfig),
    makeHitTesterForTopicBranchFoldButton(options.minZoomScaleForEnablingBranchFoldingButton),
    makeHitTesterForRelationshipControlPoint(handleSize),
    makeHitTesterForTopicImageResizeHandle(handleSize),
    makeHitTesterForTopicResizeHandle(handleSize?.width),
    makeHitTesterForBoundaryResizeHandle(handleSize),
    makeHitTesterForSummaryResizeHandle(handleSize),
    boundaryAddingTitleButton && makeHitTesterForAddingBoundaryTitleButton(boundaryAddingTitleButton),
    makeHitTesterForComment(),
    makeHitTesterForMatrixCell(),
    makeHitTesterForMatrixHead(),
    makeHitTesterForLegendItem(),
    makeHitTesterForLegend(),
    makeHitTesterForRelationship(),
    options.onStartEditingTopicNotes && makeHitTesterForTopicNotes(),
    options.onStartEditingTopicLabel && makeHitTesterForTopicLabel(),
    options.onStartEditingTopicMarker && makeHitTesterForTopicMarker(),
    options.onOpenTopicInfo && makeHitTesterForTopicInfoButton(),
    options.onOpenTopicLinkPreview && makeHitTesterForTopicMapLinkPreviewOpenButton(),
    options.onOpenTopicWebVideo && makeHitTesterForTopicWebVideoPlayButton(),
    makeHitTesterForTopicTaskButton(),
    makeHitTesterForTopicTaskPriority(),
    makeHitTesterForTopicTaskCard(),
    makeHitTesterForTopicImage(),
    makeHitTesterForBoundaryOverNode(),
    makeHitTesterForTopicNode(),
    makeHitTesterForBoundary(),
    makeHitTesterForGridCell(),
  ]
  // Testers without their option are undefined here and drop out, while the others keep their
  // order. With editRequestHandlerOptions, the marker and the button for a boundary title are
  // missing, so 26 of the 28 remain; a press on a marker then falls through to a later tester.
  return makeExtendedHitTester(filterNonNullable(testers))
}

/**
 * Every handler sees what those before it made of the request: the first drag that starts keeps the others out, and a
 * press elsewhere commits an edited title before it changes the selection.
 */
export function makeCollaborativeEditorRequestHandler(options: EditRequestHandlerOptions): RequestHandler {
  // These callbacks are condition and argument at once: a handler is made only if there is
  // something for it to call. The one for link previews brings two handlers, for a double tap on
  // the card and for a single tap on its open button.
  const { onOpenTopicInfo, onOpenTopicLinkPreview, onOpenTopicWebVideo } = options
  // Notes, label and marker are also conditions in makeEditorHitTester, so target and reaction
  // come and go together. The task callback is not: without it the task parts are still hit, and
  // the task button can still be checked, but no tap opens the task editor.
  const { onStartEditingTopicNotes, onStartEditingTopicLabel, onStartEditingTopicMarker, onStartEditingTopicTask } =
    options
  // Brings the handlers that insert and open comments. Inserting comes before the taps on labels,
  // info buttons and links, opening after them, and both before the selection changes. The comment
  // tester and the handler that selects comments when reaching them don't depend on it.
  const { collaborativeActionHandler } = options
  // Null rather than false, because only null and undefined are filtered out below: a plain false
  // would pass through the && and end up in the chain as if it were a handler. With
  // preventBoxedSelection set, !true || null gives null; without it, !undefined gives true, and
  // the && yields the handler.
  const selectsByBox = !options.preventBoxedSelection || null
  // Aiming comes before the drags and taps, which need to know what was hit. Among the drags, the
  // resize handles of an image precede moving the image, and those of a topic precede moving the
  // topic; the selection boxes follow, so that they start only where nothing was taken hold of. A
  // double tap on a link card is offered to its preview before the title editing sees it.
  // Selection follows the taps on buttons and topic parts. Cancelling and finishing an edit
  // session close the list, when the other handlers have had their say. A new handler needs its
  // place chosen with this in mind.
  const handlers = [
    makeRequestHandlerForNavigatingBetweenTopicsByArrowKey(),
    makeRequestHandlerForHitTestingByAiming(makeEditorHitTester(options)),
    makeRequestHandlerForMovingMatrixHeads(),
    makeRequestHandlerForMovingSelectedRelationshipByDraggingControlPoints(),
    makeRequestHandlerForResizingSelectedBoundaryByDraggingResizeHandles(),
    makeRequestHandlerForResizingSelectedSummaryByDraggingResizeHandles(),
    makeRequestHandlerForResizingSelectedTopicImageByDraggingResizeHandles(),
    makeRequestHandlerForMovingTopicImageByDragging(),
    makeRequestHandlerForResizingSelectedTopicByDraggingResizeHandles(),
    makeRequestHandlerForMovingTopicByDragging(options.smartGuidelineOptions),
    selectsByBox && makeRequestHandlerForStartingBoxedTopicSelectionInMatrixes(),
    selectsByBox && makeRequestHandlerForSelectingMultipleTopicsByDraggingSelectionBox(),
    makeRequestHandlerForMovingLegendByDragging(),
    makeRequestHandlerForInboundDrop(),
    onOpenTopicLinkPreview && makeRequestHandlerForOpeningTopicLinkPreviewByDoubleTappingCard(onOpenTopicLinkPreview),
    makeRequestHandlerForEditingTopicTitleText(),
    makeRequestHandlerForEditingBoundaryTitleText(),
    makeRequestHandlerForEditingRelationshipTitleText(),
    makeRequestHandlerForEditingLegendItemByDoubleTappingLegendItem(),
    onStartEditingTopicNotes && makeRequestHandlerForOpeningTopicNotesEditorBySingleTapping(onStartEditingTopicNotes),
    makeRequestHandlerForEditingMatrixHeadTitleText(),
    makeRequestHandlerForEditingMatrixLeadingHeadTitleText(),
    makeRequestHandlerForEditingZoneTitleText(),
    makeRequestHandlerForCreatingMatrixContentTopicsByDoubleTapping(),
    makeRequestHandlerForCreatingMatrixRowsOrColumnsByPressingMatrixPlusButtons(),
    makeRequestHandlerForTogglingTopicBranchStateBySingleTappingBranchFoldButton(),
    makeRequestHandlerForInsertingRelationshipsBySingleTapping(),
    collaborativeActionHandler && makeRequestHandlerForInsertingCommentsBySingleTapping(collaborativeActionHandler),
    onStartEditingTopicMarker &&
      makeRequestHandlerForStartingEditingTopicMarkerBySingleTapping(onStartEditingTopicMarker),
    onStartEditingTopicLabel &&
      makeRequestHandlerForStartingEditingTopicLabelsBySingleTapping(onStartEditingTopicLabel),
    onOpenTopicInfo && makeRequestHandlerForOpeningTopicInfoBySingleTapping(onOpenTopicInfo),
    onOpenTopicLinkPreview &&
      makeRequestHandlerForOpeningTopicMapLinkPreviewBySingleTappingOpenButton(onOpenTopicLinkPreview),
    onOpenTopicWebVideo && makeRequestHandlerForOpeningTopicWebVideoBySingleTapping(onOpenTopicWebVideo),
    makeRequestHandlerForCheckingTopicTaskButtonBySingleTapping(options.checkingTopicTaskRequestHandlerOptions),
    options.boundaryAddingTitleButton && makeRequestHandlerForStartEditingBoundaryTitleBySingleTappingAddButton(),
    onStartEditingTopicTask && makeRequestHandlerForOpeningTopicTaskEditorBySingleTapping(onStartEditingTopicTask),
    collaborativeActionHandler && makeRequestHandlerForOpeningCommentBySingleTapping(collaborativeActionHandler),
    makeRequestHandleForChangingSelectionByTapping([
      makeSelectionRequestHandlingExtensionForMatrixPlusButtons(),
      makeSelectionRequestHandlingExtensionForMatrixHeads(),
      makeSelectionRequestHandlingExtensionForRelationships(),
      makeSelectionRequestHandlingExtensionForBoundaries(),
      makeSelectionRequestHandlingExtensionForImages(),
      makeSelectionRequestHandlingExtensionForTopics(),
      makeSelectionRequestHandlingExtensionForGridCell(),
    ]),
    makeRequestHandlerForSelectingCommentsWhenReaching(),
    makeRequestHandlerForCancelingAnyEditSession(),
    makeRequestHandlerForFinishingCommittedEditSession(),
  ]
  // Filtering keeps the order that the list relies on. With editRequestHandlerOptions, the
  // handlers for markers and for the button that adds a boundary title drop out here, while both
  // box selections stay. The extensions of the selection are not part of this filtering: they sit
  // inside one handler and don't depend on the options.
  return chainRequestHandlers(filterNonNullable(handlers))
}
