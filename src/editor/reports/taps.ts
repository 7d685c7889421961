import { filter, map, type Subscription } from 'rxjs'
import { isStructurallyEqual } from '../../basics/equality'
import { type Point, pointOf } from '../../basics/geometry/point'
import { bottomOf, type Rect } from '../../basics/geometry/rect'
import { roundPoint } from '../../basics/geometry/rounding'
import { identifierOfTopicNodeView } from '../../drawing/node/topicNode'
import type { PointerTarget } from '../../editing/context/editContext'
import type { EditRequest, PointerRequest } from '../../editing/context/editRequest'
import { isPointerTargetLocked } from '../../editing/context/lockedObjects'
import { imageOutlineViewId } from '../../interaction/images/imageSelection'
import { matrixHeadSelectionViewId } from '../../interaction/matrix/matrixHeads'
import { identifierOfBoundaryOutlineView } from '../../interaction/ranges/boundaries'
import { changesOf } from '../../toolkit/streams/streams'
import { transformToViewport, type ViewportMetrics } from '../../toolkit/viewport/viewportMetrics'
import type { EditorCore } from '../editorCore'
import type { SendEvent } from '../hostEvents'
import { didDoubleTapOpenTopicLinkPreview } from '../linkPreviews/openingLinks'
import { didRichLinkOverlayConsume } from '../linkPreviews/overlay/overlayTaps'
import { $editable, $isMultiSelectMode, $lockedObjects, $pendingTopicTask } from '../pageState'
import type { SheetState } from '../sheets/sheetState'

export interface TapPage {
  readonly send: SendEvent
  /** Makes the whole shown sheet visible. */
  fitMapToViewport(): void
  /** In the viewport; null for a view that isn't in the page. */
  rectOfShownView(viewId: string): Rect | null
}

/** The room, in pixels, that the host's menu needs above or below what was tapped. */
const CONTEXT_MENU_HEIGHT = 60

/** Tells the host where to open its menus, and when to close them. `beforeMenu` runs at every single tap. */
export function reportTaps(state: SheetState, editor: EditorCore, page: TapPage, beforeMenu: () => void): Subscription {
  const { send } = page
  let pressedTarget: PointerTarget | null = null
  /** A second tap at the very same place is another one. */
  let pressCount = 0

  function route(request: PointerRequest, target: PointerTarget | null): void {
    if (didRichLinkOverlayConsume(request) || didDoubleTapOpenTopicLinkPreview(request)) return
    if (request.kind === 'lift') send('OnLiftView', {})
    else if ($isMultiSelectMode.value) {
      if (request.kind === 'singleTap') send('OnTapInMultiSelectionMode', {})
    } else if (request.kind === 'singleTap') {
      if (target) tapView(target, request)
      // What the tap has done, such as folding a branch, may have cleared the target.
      else if (!pressedTarget) send('OnTapBlankArea', inViewport(request, state.$viewportMetrics.value))
    } else if (request.kind === 'doubleTap' && !(target && $editable.value)) page.fitMapToViewport()
  }

  function tapView(target: PointerTarget, point: Point): void {
    const metrics = state.$viewportMetrics.value
    const atTap = { ...inViewport(point, metrics), width: 0, height: 0 }
    const viewId = viewIdOf(target)
    const rect = viewId === null ? null : page.rectOfShownView(viewId)
    if (target.kind === 'relationship') send('OnTapView', { rect: atTap })
    else if (rect && $pendingTopicTask.value) $pendingTopicTask.next(null)
    else if (rect) send('OnTapView', { rect: hasRoomForMenu(rect, metrics) ? rect : atTap })
  }

  const subscription = state.$editRequest
    .pipe(
      filter(isReported),
      map(request => ({ request, target: state.$pointerTarget.value, locks: $lockedObjects.value, pressCount })),
      changesOf(isStructurallyEqual),
    )
    .subscribe(({ request, target, locks }) => {
      if (request.kind === 'singleTap') beforeMenu()
      state.$disabledActionsSignal.next()
      if (!isPointerTargetLocked(target, locks)) route(request, target)
    })
  subscription.add(
    state.$editRequest.pipe(filter(({ kind }) => kind === 'reach')).subscribe(() => {
      pressedTarget = state.$pointerTarget.value
      pressCount++
      // A ticked box keeps the menu of its own tap shut, not that of the next one.
      $pendingTopicTask.next(null)
    }),
  )
  // A single tap is only known as one a moment later. Who pastes at once means this place already.
  subscription.add(
    state.$editRequest.subscribe(request => {
      if (request.kind === 'tap' && !pressedTarget) editor.floatingPoint = pointOf(request)
    }),
  )
  return subscription
}

function isReported(request: EditRequest): request is PointerRequest {
  const { kind } = request
  return kind === 'singleTap' || kind === 'doubleTap' || kind === 'lift' || kind === 'drop'
}

/** Null for things that have no menu of their own. What was tapped is selected by now, and has its outline. */
function viewIdOf(target: PointerTarget): string | null {
  switch (target.kind) {
    case 'topic':
      return identifierOfTopicNodeView(target.id)
    case 'boundary':
      return identifierOfBoundaryOutlineView(target.id)
    case 'image':
      return imageOutlineViewId(target.topicId)
    case 'matrix-head':
      return matrixHeadSelectionViewId(target.secondaryHeadId)
    default:
      return null
  }
}

function hasRoomForMenu(rect: Rect, { viewportSize, viewportInsets }: ViewportMetrics): boolean {
  const above = rect.y - viewportInsets.top
  const below = viewportSize.height - viewportInsets.bottom - bottomOf(rect)
  return Math.max(above, below) >= CONTEXT_MENU_HEIGHT
}

function inViewport(point: Point, metrics: ViewportMetrics): Point {
  return roundPoint(transformToViewport(pointOf(point), metrics))
}
