/*
 * Turns comment threads into what the canvas shows for them: a badge per thread, a copy of the
 * badge while it is dragged, and an outline around the topic it would drop on. Each maker gives a
 * function from the present input to views, and no state is kept between calls. The badge and its
 * dragged copy take the same path, which finds the center from the thread's topic, draws the
 * picture, adds the count and scales the whole against the zoom. Both drag composers read the same
 * edit session and add nothing without it.
 */
import { concatTransforms, scalingOf, translationOf } from '../../basics/geometry/affineTransform'
import { type Point, translate } from '../../basics/geometry/point'
import { vectorFor } from '../../basics/geometry/vector'
import type { ComposerInput, SupportingViews } from '../../interaction/handling/supportingViews'
import {
  applyPreselectionEffect,
  makeOutlineViewFactory,
  topicOutlineViewConfigurations,
} from '../../interaction/supportingViews/outlines'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { absoluteOutlineBoundsOfTopicNode } from '../../layout/queries/topicsInRect'
import { rgba, white } from '../../toolkit/color/rgba'
import { FONT_FALLBACK_FAMILIES } from '../../toolkit/svg/fontFaces'
import type { GroupView, TextView, ViewRecord, ViewShadow } from '../../toolkit/view/viewRecord'
import { scaleFactorForReversedZooming } from '../../toolkit/viewport/viewportMetrics'
import { computeCommentViewBackgroundImage } from './badgePictures'
import type { RenderCommentThread } from './shownThreads'

export type CommentsInput = ComposerInput & {
  readonly commentThreads?: readonly RenderCommentThread[]
  /** Whether the device shows itself in dark colors. */
  readonly isDarkScheme?: boolean
}
type CommentsComposer = (input: CommentsInput) => Partial<SupportingViews>

/** On the screen, whatever the zoom. */
const BADGE_SIZE = { width: 35, height: 28 }

const shadowsOfBadge: readonly ViewShadow[] = [
  { blur: 2, color: rgba(0, 0, 0, 0.09) },
  { offsetY: 2, blur: 10, color: rgba(0, 0, 0, 0.2) },
]
const shadowsInDarkScheme: readonly ViewShadow[] = [
  { blur: 2, color: rgba(0, 0, 0, 0.3) },
  { offsetY: 3, blur: 6, color: rgba(0, 0, 0, 0.38) },
]

export function makeSupportingViewComposerForComments(): CommentsComposer {
  // A thread whose topic has no figure gives null, which becomes an empty list here, so it leaves
  // no gap among the views.
  return input => ({
    views: (input.commentThreads ?? []).flatMap(thread => badgeOf('comment-thread', thread, input) ?? []),
  })
}

export function makeSupportingViewComposerForCommentDragPreviews(): CommentsComposer {
  return input => {
    const drag = commentDragOf(input)
    if (!drag) return {}
    const thread = input.commentThreads?.find(({ id }) => id === drag.commentThreadId)
    // The thread's position is relative to its topic, so shifting it by the drag's vector moves
    // the badge by just as much. The thread itself stays unchanged, as the shift goes into a copy.
    const way = vectorFor(drag.currentPoint, drag.startPoint)
    const preview =
      thread && badgeOf('comment-thread-preview', { ...thread, position: translate(thread.position, way) }, input)
    // The cursor stays "grabbing" for the whole drag, even when the thread is gone or its topic
    // doesn't show.
    return { views: preview ? [preview] : [], cursor: 'grabbing' }
  }
}

export function makeSupportingViewComposerForCommentDroppingTopics(): CommentsComposer {
  return input => {
    const { sheetFigure, zoomScale = 1, isFocused } = input
    // Undefined without a drag or a possible drop. The lookup is then skipped, and no outline is
    // given.
    const drop = commentDragOf(input)?.possibleDrop
    const figure = drop && sheetFigure?.topicFigureByTopicId.get(drop.topicId)
    if (!figure) return {}
    const outline = makeOutlineViewFactory(topicOutlineViewConfigurations(), scaleFactorForReversedZooming(zoomScale))
    const id = `topic-outline-for-comment-dropping:${figure.topicId}`
    return { views: [applyPreselectionEffect(outline(id, absoluteOutlineBoundsOfTopicNode(figure), isFocused))] }
  }
}

/** Null while the thread's topic doesn't show, as in a folded branch. */
export function centerOfBadge(
  { parentTopicId, position }: RenderCommentThread,
  sheetFigure: SheetFigure,
): Point | null {
  // A thread without a parent topic hangs on the first root topic. A sheet without root topics
  // gives null in the end.
  const topicId = parentTopicId ?? sheetFigure.modelAttributes.rootTopics[0]
  const figure = topicId === undefined ? undefined : sheetFigure.topicFigureByTopicId.get(topicId)
  // With an anchor at (200, 100), a position of (30, -20) puts the center at (230, 80).
  return figure ? translate(position, figure.anchorPoint) : null
}

function commentDragOf({ editSession }: CommentsInput) {
  return editSession?.kind === 'custom' && editSession.customKind === 'comment-drag-drop' ? editSession.data : null
}

/** The kind begins the ids of all its views: a preview shows beside the badge itself. */
function badgeOf(kind: string, thread: RenderCommentThread, input: CommentsInput): GroupView | null {
  const { sheetFigure, zoomScale = 1, layoutInstruments, isDarkScheme } = input
  const center = sheetFigure && centerOfBadge(thread, sheetFigure)
  if (!center) return null
  const { width, height } = BADGE_SIZE
  const src = computeCommentViewBackgroundImage(thread)
  const shadow = isDarkScheme ? shadowsInDarkScheme : shadowsOfBadge
  const subviews: ViewRecord[] = [
    { id: `${kind}-bg:${thread.id}`, type: 'image', src, classes: ['comment-view-bg'], shadow, width, height },
  ]
  // The picture carries a tick once a thread with comments is resolved, so number and tick never
  // share the bubble. An empty thread keeps a bare bubble.
  if (layoutInstruments && !thread.resolved && thread.commentsCount > 0) {
    // Counts stop at 99, so 250 comments read "99" and the text keeps to two digits.
    const count: TextView = {
      id: `${kind}-text:${thread.id}`,
      type: 'text',
      content: [{ text: String(Math.min(thread.commentsCount, 99)) }],
      fontFamily: FONT_FALLBACK_FAMILIES,
      fontSize: 14,
      fontWeight: 700,
      textColor: white(),
      textAlignment: 'center',
      classes: ['comment-view-text'],
    }
    // A text measured as 16 by 18 lands at x = (35 - 16) / 2 - 2 = 7.5 and y = (28 - 18) / 2 + 1 =
    // 6.
    const size = layoutInstruments.measureText(count)
    // The bubble leaves room for the dot at its top right.
    subviews.push({ ...count, ...size, x: (width - size.width) / 2 - 2, y: (height - size.height) / 2 + 1 })
  }
  const scale = scaleFactorForReversedZooming(zoomScale)
  // Half the size is scaled too, or the badge would drift off its center as the zoom changes. With
  // a scale of 2 and a center at (100, 100), the origin is (65, 72) and the badge spans 70 by 56
  // around the center.
  const origin = translate(center, (-width / 2) * scale, (-height / 2) * scale)
  const transform = concatTransforms(scalingOf(scale), translationOf(origin))
  return { id: `${kind}:${thread.id}`, type: 'group', transform, subviews }
}
