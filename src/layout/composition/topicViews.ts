/*
 * Collects the views of a topic and its visible descendants and places them on the sheet or around
 * a given origin. The branch walk asks for the placed views of one topic at a time; these come
 * from a cache keyed by the topic's figure, or are made anew from the generator that sets the
 * drawing order within a topic. For still pictures the node view is altered on the way, and the
 * cache is bypassed.
 */
import { pointOf } from '../../basics/geometry/point'
import { doRectsIntersect, type Rect } from '../../basics/geometry/rect'
import { type Vector, vectorFor } from '../../basics/geometry/vector'
import type { ViewRecord } from '../../toolkit/view/viewRecord'
import { mapViewTree } from '../../toolkit/view/viewTree'
import type { BoundaryFigure } from '../figures/boundaryFigure'
import type { SheetFigure } from '../figures/sheetFigure'
import type { SummaryFigure } from '../figures/summaryFigure'
import type { TopicFigure } from '../figures/topicFigure'
import type { TopicNodeContent } from '../figures/topicNode'
import { topicViewsInRenderOrder } from '../queries/drawingOrder'
import { absoluteBranchBoundsOf } from '../queries/figureBounds'
import { placeView } from '../queries/placedView'

/** For pictures, in which nothing can be clicked and no page can be embedded. */
export interface StillPictureOptions {
  /** Hides the buttons that play web videos and that open linked maps. */
  readonly excludesWebVideoPlayButton?: boolean
  readonly rendersEmbedPlaceholders?: boolean
}

export interface BranchViewOptions extends StillPictureOptions {
  /**
   * In sheet coordinates, whatever the origin is. It prunes whole branches, not single views.
   */
  readonly visibleArea?: Rect | null
  /** Is subtracted from where the views are on the sheet. */
  readonly origin?: Vector
}

/** The views of a topic and of everything visible below it, from the bottom to the top of the drawing. */
export function topicBranchViewsInRenderOrder(
  topicId: string,
  sheetFigure: SheetFigure,
  options: BranchViewOptions = {},
): readonly ViewRecord[] {
  const { visibleArea } = options
  const views: ViewRecord[] = []
  // Runs over the whole map after every edit: no generators here, and nothing is made anew for unchanged topics.
  const pending = [topicId]
  // A stack gives depth-first order. Subtopics are pushed from last to first so that the first is
  // popped first: with subtopics a and b, and c below a, the order is a, c, b.
  for (let id = pending.pop(); id !== undefined; id = pending.pop()) {
    const figure = sheetFigure.topicFigureByTopicId.get(id)
    if (!figure) continue
    // A topic out of scope is not drawn itself, but the walk goes on to its subtopics.
    if (!figure.viewAttributes.isOutOfScope) {
      for (const view of placedViewsOf(figure, sheetFigure, options)) views.push(view)
    }
    // Comes after the topic's own views were added, so a topic whose branch lies outside is still
    // drawn, while its descendants are skipped.
    if (visibleArea && !doRectsIntersect(absoluteBranchBoundsOf(figure), visibleArea)) continue
    const { allVisibleSubtopics } = figure.viewAttributes
    for (let index = allVisibleSubtopics.length - 1; index >= 0; index--) pending.push(allVisibleSubtopics[index]!)
  }
  return views
}

/** What else is drawn with a topic, and changes without it. */
type AttachedFigure = SummaryFigure | BoundaryFigure | undefined

interface PlacedViews {
  readonly attached: readonly AttachedFigure[]
  readonly views: readonly ViewRecord[]
}

/**
 * Holds views at their place on the sheet, without any still picture options. A topic that changes
 * must get a new figure, or its old views are returned.
 */
const placedViewsByFigure = new WeakMap<TopicFigure, PlacedViews>()

function placedViewsOf(
  figure: TopicFigure,
  sheetFigure: SheetFigure,
  options: BranchViewOptions,
): readonly ViewRecord[] {
  // These options change the views but are not part of the cache key, so such results must neither
  // be read from the cache nor stored in it.
  if (options.origin || options.excludesWebVideoPlayButton || options.rendersEmbedPlaceholders) {
    return placeViewsOf(figure, sheetFigure, options)
  }
  const attached = attachedFiguresOf(figure, sheetFigure)
  const known = placedViewsByFigure.get(figure)
  // The ids come from the figure itself, so for the same figure both lists have the same length
  // and order, and comparing by index is enough. With nothing attached, every is true at once.
  if (known?.attached.every((former, index) => former === attached[index])) return known.views
  const views = placeViewsOf(figure, sheetFigure, options)
  placedViewsByFigure.set(figure, { attached, views })
  return views
}

const NOTHING_ATTACHED: readonly AttachedFigure[] = []

function attachedFiguresOf(
  { viewAttributes: { visibleSummaryTopics, visibleBoundaries } }: TopicFigure,
  { summaryFigureBySummaryTopicId, boundaryFigureByBoundaryId }: SheetFigure,
): readonly AttachedFigure[] {
  if (visibleSummaryTopics.length === 0 && visibleBoundaries.length === 0) return NOTHING_ATTACHED
  // An id without a figure stays in the list as undefined, so a summary or boundary that appears
  // later counts as a change.
  return [
    ...visibleSummaryTopics.map(id => summaryFigureBySummaryTopicId.get(id)),
    ...visibleBoundaries.map(id => boundaryFigureByBoundaryId.get(id)),
  ]
}

function placeViewsOf(
  figure: TopicFigure,
  sheetFigure: SheetFigure,
  { origin, ...options }: BranchViewOptions,
): readonly ViewRecord[] {
  const { anchorPoint } = figure
  // With the anchor point at 340, 90 and the origin at 300, 50, the views are placed at 40, 40.
  const place = origin ? vectorFor(anchorPoint, origin) : anchorPoint
  const supplementaryViews = topicSupplementaryViewsInRenderOrder(figure, sheetFigure, options)
  return Array.from(topicViewsInRenderOrder(figure, supplementaryViews), view => placeView(view, place))
}

/** The node of a topic between what is drawn beneath and above it, relative to the topic's anchor point. */
export function* topicSupplementaryViewsInRenderOrder(
  figure: TopicFigure,
  { summaryFigureBySummaryTopicId, boundaryFigureByBoundaryId }: SheetFigure,
  options: StillPictureOptions = {},
): Generator<ViewRecord> {
  const { supplementaries, viewAttributes, calloutConnectionGroup, node } = figure
  // Views yielded later lie higher, so going through the ids backwards puts the first summary on
  // top of the others. Boundaries below follow the same rule.
  for (const id of lastFirst(viewAttributes.visibleSummaryTopics)) {
    const summary = summaryFigureBySummaryTopicId.get(id)
    if (summary && !summary.viewAttributes.isOutOfScope) yield summary.body.bodyView
  }
  if (supplementaries.connectionGroup) yield supplementaries.connectionGroup.connectionGroupView
  if (supplementaries.unfoldButtonGroup) yield supplementaries.unfoldButtonGroup.unfoldButtonView
  for (const id of lastFirst(viewAttributes.visibleBoundaries)) {
    const boundary = boundaryFigureByBoundaryId.get(id)
    if (!boundary || boundary.viewAttributes.isOutOfScope) continue
    yield boundary.body.bodyView
    yield boundary.title.titleView
  }
  if (calloutConnectionGroup) yield calloutConnectionGroup.calloutConnectionView
  yield stillPictureOf(node.nodeView, figure.nodeContent, options)
  yield* node.nodeOuterViews
}

/**
 * Copies before reversing, because reverse works in place and the list belongs to the figure.
 */
function lastFirst(ids: readonly string[]): readonly string[] {
  return ids.length < 2 ? ids : [...ids].reverse()
}

function stillPictureOf(
  nodeView: ViewRecord,
  { webVideoPlayButtonView, mapLinkPreviewOpenButtonView, embedView, embedExportView }: TopicNodeContent,
  { excludesWebVideoPlayButton = false, rendersEmbedPlaceholders = false }: StillPictureOptions,
): ViewRecord {
  const hiddenIds = excludesWebVideoPlayButton ? [webVideoPlayButtonView?.id, mapLinkPreviewOpenButtonView?.id] : []
  const placeholder = rendersEmbedPlaceholders ? embedExportView : null
  // Returns the very same record when there is nothing to hide or replace, which spares a walk
  // through the node's tree.
  if (!placeholder && hiddenIds.every(id => id === undefined)) return nodeView
  return mapViewTree(nodeView, view => {
    // The placeholder takes over the position of the embed view, with 0 for a coordinate that the
    // view leaves out.
    if (placeholder && view.id === embedView?.id) return { ...placeholder, ...pointOf({ x: 0, y: 0, ...view }) }
    // Hidden buttons stay in the tree with opacity 0 instead of being removed.
    return hiddenIds.includes(view.id) ? { ...view, opacity: 0 } : view
  })
}
