/*
 * Builds the request handler for a mode in which taps and boxes gather a selection. A request
 * first passes the hit test, which finds out what was aimed at, and then the handlers for drags,
 * for taps and for edits that are still open. Moving topics and matrix heads and folding branches
 * work here as well. The order in both lists matters, since an earlier entry gets its chance
 * before a later one.
 */
import { filterNonNullable } from '../../basics/existence'
import { makeHitTesterForLegend, makeHitTesterForLegendItem } from '../contents/legend'
import { makeHitTesterForTopicLinkPreview } from '../contents/linkCards'
import { makeRequestHandlerForEndingForeignDrags } from '../handling/dragGesture'
import { makeExtendedHitTester, makeRequestHandlerForHitTestingByAiming } from '../handling/hitTesting'
import {
  chainRequestHandlers,
  makeRequestHandlerForFinishingCommittedEditSession,
  type RequestHandler,
} from '../handling/requestHandler'
import { makeHitTesterForTopicImage } from '../images/imageSelection'
import { makeHitTesterForGridCell } from '../matrix/gridCells'
import { makeHitTesterForMatrixCell } from '../matrix/matrixCells'
import { makeHitTesterForMatrixHead, makeRequestHandlerForMovingMatrixHeads } from '../matrix/matrixHeads'
import { makeHitTesterForBoundary, makeHitTesterForBoundaryOverNode } from '../ranges/boundaries'
import { makeHitTesterForRelationship } from '../relationships/relationshipSelection'
import { makeRequestHandlerForTogglingSelectionByTapping } from '../selection/selectingByTapping'
import {
  makeRequestHandlerForSelectingMultipleTopicsByDraggingSelectionBox,
  makeRequestHandlerForStartingBoxedTopicSelectionInMatrixes,
} from '../selection/selectionBox'
import {
  makeSelectionRequestHandlingExtensionForBoundaries,
  makeSelectionRequestHandlingExtensionForGridCell,
  makeSelectionRequestHandlingExtensionForImages,
  makeSelectionRequestHandlingExtensionForLinkPreviews,
  makeSelectionRequestHandlingExtensionForMatrixHeads,
  makeSelectionRequestHandlingExtensionForMatrixPlusButtons,
  makeSelectionRequestHandlingExtensionForRelationships,
} from '../selection/selectionExtensions'
import { makeHitTesterForTopicNode, makeSelectionRequestHandlingExtensionForTopics } from '../selection/topicSelection'
import { makeRequestHandlerForCancelingAnyEditSession } from '../titles/titleRequestHandlers'
import { makeRequestHandlerForMovingTopicByDragging } from '../topics/dragging/topicDragging'
import {
  makeHitTesterForTopicBranchFoldButton,
  makeRequestHandlerForTogglingTopicBranchStateBySingleTappingBranchFoldButton,
} from '../topics/foldButtons'

export interface MultiSelectOptions {
  /**
   * Should equal the limit given to the composer that draws the fold buttons. With different
   * values, a button could be visible without reacting, or react without being visible.
   */
  readonly minZoomScaleForEnablingBranchFoldingButton?: number
  readonly preventBoxedSelection?: boolean
}

/** Taps and boxes add to the selection or take out of it. Nothing is resized, and no title is edited. */
export function makeDefaultRequestHandlerForMultiSelectMode(options: MultiSelectOptions = {}): RequestHandler {
  // Parts come before what holds them: a legend item before the legend, a picture or link card
  // before its topic. In the opposite order the topic would take the taps meant for its picture.
  // Boundaries are asked twice, once ahead of the topics for the places where they lie over a
  // node, and once after them. Info buttons and notes have no tester here, so tapping them opens
  // nothing.
  const hitTest = makeExtendedHitTester([
    makeHitTesterForTopicBranchFoldButton(options.minZoomScaleForEnablingBranchFoldingButton),
    makeHitTesterForMatrixCell(),
    makeHitTesterForMatrixHead(),
    makeHitTesterForLegendItem(),
    makeHitTesterForLegend(),
    makeHitTesterForRelationship(),
    makeHitTesterForTopicImage(),
    makeHitTesterForTopicLinkPreview(),
    makeHitTesterForBoundaryOverNode(),
    makeHitTesterForTopicNode(),
    makeHitTesterForBoundary(),
    makeHitTesterForGridCell(),
  ])
  // Turns false into null, because filterNonNullable doesn't remove false. With
  // preventBoxedSelection set, the negation gives false, this gives null, and both box handlers
  // below become null and drop out. Without the option it is true and they stay.
  const selectsByBox = !options.preventBoxedSelection || null
  // The hit test leads because the others depend on its target. Dragging matrix heads and topics
  // is tried before the box, so that a drag that begins on a topic moves it instead of opening a
  // box. Foreign drags and leftover edit sessions are dealt with at the end.
  const handlers = [
    makeRequestHandlerForHitTestingByAiming(hitTest),
    makeRequestHandlerForMovingMatrixHeads(),
    makeRequestHandlerForMovingTopicByDragging(),
    selectsByBox && makeRequestHandlerForStartingBoxedTopicSelectionInMatrixes(),
    selectsByBox && makeRequestHandlerForSelectingMultipleTopicsByDraggingSelectionBox({ preferToggleSelection: true }),
    makeRequestHandlerForTogglingTopicBranchStateBySingleTappingBranchFoldButton(),
    makeRequestHandlerForTogglingSelectionByTapping([
      makeSelectionRequestHandlingExtensionForMatrixPlusButtons(),
      makeSelectionRequestHandlingExtensionForMatrixHeads(),
      makeSelectionRequestHandlingExtensionForRelationships(),
      makeSelectionRequestHandlingExtensionForBoundaries(),
      makeSelectionRequestHandlingExtensionForImages(),
      makeSelectionRequestHandlingExtensionForLinkPreviews(),
      makeSelectionRequestHandlingExtensionForTopics(),
      makeSelectionRequestHandlingExtensionForGridCell(),
    ]),
    makeRequestHandlerForEndingForeignDrags(),
    makeRequestHandlerForCancelingAnyEditSession(),
    makeRequestHandlerForFinishingCommittedEditSession(),
  ]
  return chainRequestHandlers(filterNonNullable(handlers))
}
