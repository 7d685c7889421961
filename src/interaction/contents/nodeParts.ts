import { type Insets, inset, invertInsets } from '../../basics/geometry/insets'
import { isPointInside, type Rect } from '../../basics/geometry/rect'
import type { PointerTarget } from '../../editing/context/editContext'
import type { PointerRequest } from '../../editing/context/editRequest'
import { isTopicLocked } from '../../editing/context/lockedObjects'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import type { SizedView } from '../../layout/figures/topicNode'
import { absoluteBoundsOfNodeSubview } from '../../layout/queries/figureBounds'
import { type HitTester, makeHitTesterForUnlockedTopics } from '../handling/hitTesting'
import type { RequestHandler } from '../handling/requestHandler'
import type { SupportingViews } from '../handling/supportingViews'
import { magnifiedCopyOf, opacityPatchOf } from '../supportingViews/previews'

// What the icons, buttons and cards inside a topic have in common.

/** A part of a topic that is one view inside its node. */
export interface NodePart {
  viewOf(figure: TopicFigure): SizedView | null
  /** By how much a finger may miss it. */
  touchExpansionOf?(figure: TopicFigure): Insets | null
  targetOf(figure: TopicFigure): PointerTarget
}

export function makeHitTesterForNodePart({ viewOf, touchExpansionOf, targetOf }: NodePart): HitTester {
  return makeHitTesterForUnlockedTopics(({ point, pointerType, topicFigure }) => {
    const view = viewOf(topicFigure)
    if (!view) return null
    const bounds = absoluteBoundsOfNodePart(topicFigure, view)
    const expansion = pointerType === 'touch' ? touchExpansionOf?.(topicFigure) : null
    const region = expansion ? inset(bounds, invertInsets(expansion)) : bounds
    return isPointInside(point, region) ? targetOf(topicFigure) : null
  })
}

export function absoluteBoundsOfNodePart(figure: TopicFigure, { id, width, height }: SizedView): Rect {
  return { ...absoluteBoundsOfNodeSubview(figure, id), width, height }
}

/** Shows a slightly larger copy in place of a view inside the node. */
export function magnifyNodePart(
  figure: TopicFigure | undefined,
  view: SizedView | null | undefined,
  idPrefix: string,
): Partial<SupportingViews> {
  if (!figure || !view) return {}
  return {
    views: [magnifiedCopyOf(view, idPrefix, absoluteBoundsOfNodePart(figure, view))],
    patches: [opacityPatchOf(view, 0)],
  }
}

type PartTarget<Kind> = PointerTarget & { readonly kind: Kind; readonly topicId: string }

/** Parts of topics that tell the host when they are tapped. */
export interface TappablePart<Kind> {
  readonly targets: readonly Kind[]
  readonly taps: readonly PointerRequest['kind'][]
  /** A press selects the topic alone, whatever was selected. */
  readonly selectsOnReach?: boolean
  onTap(target: PartTarget<Kind>, figure: TopicFigure): void
}

/** Does nothing while an edit session runs, and on locked topics. */
export function makeRequestHandlerForTappingNodePart<Kind extends PointerTarget['kind']>({
  targets,
  taps,
  selectsOnReach = false,
  onTap,
}: TappablePart<Kind>): RequestHandler {
  const isOwn = (target: PointerTarget | null): target is PartTarget<Kind> =>
    targets.some(kind => kind === target?.kind)
  return (request, context, { sheetFigure, lockedObjects }) => {
    const target = context.pointerTarget
    if (context.editSession || !isOwn(target)) return context
    const figure = sheetFigure?.topicFigureByTopicId.get(target.topicId)
    if (!figure || isTopicLocked(target.topicId, lockedObjects)) return context
    if (selectsOnReach && request.kind === 'reach') {
      return { ...context, selection: { kind: 'topics', topics: [target.topicId] } }
    }
    if (taps.some(kind => kind === request.kind)) onTap(target, figure)
    return context
  }
}
