import type { Observable, Subscription } from 'rxjs'
import type { CommentOptions } from '../../collaboration/comments/commentGestures'
import { isRunningDrag } from '../../interaction/handling/dragGesture'
import { fernwingLang } from '../../themes/texts/languages'
import { type ViewportMetrics, visibleAreaOf } from '../../toolkit/viewport/viewportMetrics'
import { takeOverEdit } from '../actions/runOperations'
import { $renderCommentThreads } from '../collaboration/coEditingState'
import { getEditRequestHandler } from '../modes/chainsOfMode'
import { $lockedObjects, $shouldShowGuideline, currentEditor } from '../pageState'
import { getViewerTranslator } from '../providers/viewerTranslator'
import { getSheetStateValue, type SheetState } from '../sheets/sheetState'
import type { LayoutTools } from './layout/layoutTools'

/** Passes each request of the sheet at once through the handlers of the present mode, and takes over what they answer. */
export function handleEditRequests(
  state: SheetState,
  shownMetrics: () => ViewportMetrics,
  tools: LayoutTools,
): Subscription {
  return state.$editRequest.subscribe(request => {
    // Layouts matter to running edits alone. When a map opens, its drawing needn't wait until the handlers are made.
    if (request.kind === 'layout' && state.$editSession.value === null) return
    currentEditor()?.closeOverdueStep()
    const context = { ...getSheetStateValue(state), pointerTarget: state.$pointerTarget.value }
    const metrics = shownMetrics()
    const options: CommentOptions = {
      ...tools,
      sheetFigure: context.sheetFigure,
      layoutInput: { sheet: context.sheet },
      visibleArea: visibleAreaOf(metrics),
      zoomScale: metrics.zoomScale,
      $T: getViewerTranslator(),
      language: fernwingLang,
      shouldShowGuidelineForMovingTopics: $shouldShowGuideline.value,
      lockedObjects: $lockedObjects.value,
      commentThreads: $renderCommentThreads.value,
    }
    takeOverEdit(state, context, getEditRequestHandler()(request, context, options))
  })
}

/** A sheet that is left takes no more input, so it would never hear of the drop. */
export function cancelDragWhenLeft(state: SheetState, $isActiveSheet: Observable<boolean>): Subscription {
  return $isActiveSheet.subscribe(isActive => {
    if (!isActive && isRunningDrag(state.$editSession.value)) state.$editRequest.next({ kind: 'dragEnd' })
  })
}
