/*
 * Turns the requests of a drag gesture into new edit contexts. A lift checks the selection and
 * stores a session; each drag then recomputes snapping, drop target and position in it, and a drop
 * hands it to the code that changes the sheet. The session in the context is the only state
 * between requests, so nothing but a lift has an effect without one. A request that doesn't apply
 * returns the context it was given.
 */
import { type Point, pointOf, translate } from '../../../basics/geometry/point'
import { zeroVector } from '../../../basics/geometry/vector'
import { unique } from '../../../basics/lists'
import { TopicType } from '../../../document/vocabulary/topicType'
import type { EditContext, Selection } from '../../../editing/context/editContext'
import type { ExecutorFactory } from '../../../editing/context/executor'
import { hasBranchesLocked } from '../../../editing/context/lockedBranches'
import { topicsOf } from '../../../editing/context/sheetChanges'
import { dropDraggedTopics } from '../../../editing/dragging/topicDrops'
import { canHaveFloatingTopics } from '../../../editing/topics/insertedTopics'
import type { SheetFigure } from '../../../layout/figures/sheetFigure'
import type { TopicFigure } from '../../../layout/figures/topicFigure'
import { parentTopicFigureOf, topmostTopicIds } from '../../../layout/queries/topicFigures'
import type { ModifierKeys } from '../../../toolkit/vocabulary/modifierKeys'
import { type DragSessionOf, dragSessionOf, dragStartedAt } from '../../handling/dragGesture'
import type { RequestHandler, RequestHandlingOptions } from '../../handling/requestHandler'
import { dropTargetAtPoint, zoneAtPoint } from './dropSearch'
import { combinedSnapOffset, type GuidelineOptions, SnapDistance, snapCandidatesForDraggedTopics } from './snapping'

export type TopicDragSession = DragSessionOf<'topic'>

/** Below this zoom scale nothing snaps. */
const MINIMUM_ZOOM_SCALE_FOR_GUIDELINES = 0.2

/** Drags the selected topics. Alt copies them, Shift sets them free of the structure, Control switches snapping. */
export function makeRequestHandlerForMovingTopicByDragging({
  thresholdDistanceForTopicSnapping = SnapDistance,
}: GuidelineOptions = {}): RequestHandler {
  return (request, context, options) => {
    if (request.kind === 'lift') {
      // The executor is null when these topics can't be dragged, and the context then stays as it
      // is.
      return makeExecutorForStartingTopicDragging(context, { ...options, location: request })?.() ?? context
    }
    const { sheetFigure } = options
    const session = dragSessionOf(context.editSession, 'topic')
    // Once a session is committed, later requests of the gesture no longer touch it.
    if (!session || session.committed) return context
    switch (request.kind) {
      case 'drag': {
        if (!sheetFigure) return context
        const snapping = snappingFor(request, session, options, thresholdDistanceForTopicSnapping)
        // Only the position shown follows the snapping. The drop target is searched for at the
        // pointer itself, so a snap can't move the topics on to another target.
        const currentPoint = translate(pointOf(request), snapping.snapOffset ?? zeroVector)
        const destination = destinationFor(request, session, context, sheetFigure, options)
        // Without a destination nothing is spread: the session keeps its last position and target,
        // and only `shouldCopy` is updated.
        const moved = destination && { ...destination, ...snapping, currentPoint }
        return { ...context, editSession: { ...session, ...moved, shouldCopy: request.alt } }
      }
      case 'dragOut':
        // Only the drop is withdrawn. The session goes on, and the next drag sets a drop again.
        return { ...context, editSession: { ...session, possibleDrop: null } }
      case 'drop':
        // However it ends: a session that outlived the pointer would keep every other gesture from starting.
        return sheetFigure && draggableTopicsOf(context.selection)
          ? dropDraggedTopics(context, session, sheetFigure)
          : { ...context, editSession: null }
      case 'dragEnd':
        return { ...context, editSession: null }
      case 'reach':
        return selectPointedTopicToo(context)
      default:
        return context
    }
  }
}

/** A drag starts on one of the selected topics, or on any while nothing is selected. Roots and summaries don't move. */
export const makeExecutorForStartingTopicDragging: ExecutorFactory<void, { readonly location: Point }> = (
  context,
  options,
) => {
  const { editSession, pointerTarget } = context
  const { sheetFigure, location } = options
  // A session that is already running, of whatever kind, keeps a second one from starting.
  if (editSession || !sheetFigure || (pointerTarget?.kind !== 'topic' && pointerTarget?.kind !== 'grid-cell'))
    return null
  // A topic target names its topic as `id`, a grid cell as `topicId`.
  const primaryTopicId = 'id' in pointerTarget ? pointerTarget.id : pointerTarget.topicId
  // With nothing selected, the pressed topic becomes the selection. A pressed grid cell doesn't,
  // so a drag from it needs a selection that exists already.
  const selection: Selection | null =
    context.selection ?? (pointerTarget.kind === 'topic' ? { kind: 'topics', topics: [primaryTopicId] } : null)
  const figures = sheetFigure.topicFigureByTopicId
  const movableTopics = draggableTopicsOf(selection)?.filter(id => isMovable(figures.get(id)))
  // Selected topics that can't move are left behind silently, but the pressed one must be movable.
  // With a root and a topic A selected, pressing A drags A alone, and pressing the root drags
  // nothing.
  if (!movableTopics?.includes(primaryTopicId)) return null
  const sourceTopics = topmostTopicIds(movableTopics, figures)
  // One locked branch stops the whole drag; the rest isn't dragged without it.
  if (hasBranchesLocked(sourceTopics, options)) return null
  const session: TopicDragSession = { ...dragStartedAt(location), source: 'topic', sourceTopics, primaryTopicId }
  // The selection is stored along with the session because the later drag and drop requests look
  // for draggable topics in it. Later drags carry the same `sourceTopics` array on, and the
  // remembered snap points are found by that very array.
  return () => ({ ...context, selection, editSession: session })
}

/**
 * An empty selection gives null as well, so callers have one case to test for.
 */
function draggableTopicsOf(selection: Selection | null): readonly string[] | null {
  const isOfTopics = selection?.kind === 'topics' || selection?.kind === 'grid-cells'
  return isOfTopics && selection.topics.length > 0 ? selection.topics : null
}

function isMovable(figure: TopicFigure | undefined): boolean {
  const type = figure?.modelAttributes.topicType
  return type === TopicType.Attached || type === TopicType.Detached || type === TopicType.Callout
}

function snappingFor(
  request: Point & ModifierKeys,
  { startPoint, sourceTopics }: TopicDragSession,
  { sheetFigure, visibleArea, zoomScale = 1, shouldShowGuidelineForMovingTopics = false }: RequestHandlingOptions,
  threshold: number,
): Pick<TopicDragSession, 'snapTargets' | 'snapOffset'> {
  // The `!==` makes Control invert the setting: with guidelines off it turns snapping on, with
  // guidelines on it turns it off. A scale of exactly 0.2 still snaps.
  const isWanted = request.ctrl !== shouldShowGuidelineForMovingTopics && zoomScale >= MINIMUM_ZOOM_SCALE_FOR_GUIDELINES
  // The nulls are explicit, so that spreading them into the session clears the guidelines of the
  // previous move.
  if (!isWanted || !sheetFigure || !visibleArea) return { snapTargets: null, snapOffset: null }
  const snapTargets = snapCandidatesForDraggedTopics(
    startPoint,
    request,
    sheetFigure,
    sourceTopics,
    visibleArea,
    threshold,
  )
  return { snapTargets, snapOffset: combinedSnapOffset(snapTargets) }
}

/** What a drop at the pointer would do; null when the drag has lost its topics. */
function destinationFor(
  request: Point & ModifierKeys,
  { primaryTopicId, sourceTopics }: TopicDragSession,
  { sheet, selection, scopeTopicId }: EditContext,
  sheetFigure: SheetFigure,
  { lockedObjects }: RequestHandlingOptions,
): Pick<TopicDragSession, 'possibleDrop' | 'zoneTarget'> | null {
  const { allowsMainTopicFreePositioning, allowsFloatingTopicFreeDragging } = sheetFigure.viewAttributes
  const figures = sheetFigure.topicFigureByTopicId
  // The type and parent of the primary topic decide for all the topics that are dragged.
  const type = figures.get(primaryTopicId)?.modelAttributes.topicType
  const parent = parentTopicFigureOf(primaryTopicId, figures)?.viewAttributes
  // Shift inverts the default here too. A detached topic on a sheet with free dragging goes free
  // without Shift and looks for a parent with it; an attached topic does the reverse.
  const dragsFreely = request.shift !== (type === TopicType.Detached && allowsFloatingTopicFreeDragging)
  const hasFreePosition =
    type === TopicType.Attached && parent?.isFreePositioningSupported && parent.isFreePositioningEnabled
  // A function, so that the zone is searched for only when the topics really would be detached.
  const detach = () =>
    ({ possibleDrop: 'detach', zoneTarget: zoneAtPoint(request, sheetFigure, lockedObjects) }) as const

  // Callouts come first, as neither Shift nor a possible drop target matters to them. An attached
  // topic needs the permission of both the sheet and its parent, and Shift takes it out of this
  // case.
  if (type === TopicType.Callout || (allowsMainTopicFreePositioning && hasFreePosition && !dragsFreely)) {
    return { possibleDrop: 'freePosition', zoneTarget: null }
  }
  if (dragsFreely) return detach()
  const topics = topicsOf(sheet, sourceTopics)
  if (topics.length === 0 || !draggableTopicsOf(selection)) return null
  // In a scoped view the search is given the scope topic; otherwise null is passed.
  const drop = dropTargetAtPoint(request, sheetFigure, topics, scopeTopicId ? [scopeTopicId] : null)
  // Where nothing takes the topics they are detached, provided that the sheet can have floating
  // topics. If not, there is no possible drop, but the drag still follows the pointer.
  return !drop && canHaveFloatingTopics(sheetFigure) ? detach() : { possibleDrop: drop, zoneTarget: null }
}

/** A second finger selects further topics without dragging them. */
function selectPointedTopicToo(context: EditContext): EditContext {
  const { selection, pointerTarget } = context
  if (pointerTarget?.kind !== 'topic' || (selection?.kind !== 'topics' && selection?.kind !== 'grid-cells'))
    return context
  // The session isn't touched, so its `sourceTopics` stay those of the lift. A topic that is
  // selected already isn't added twice.
  return { ...context, selection: { ...selection, topics: unique([...selection.topics, pointerTarget.id]) } }
}
