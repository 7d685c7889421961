/*
 * Turns a pointer position into the object under it and keeps that object in the context. A list
 * of testers is merged into one, which is run over the sheet figure layer by layer from the top,
 * and the first target found ends the search. The request handler calls the finished hit test on
 * aiming and reaching, and handlers later in a chain then find the new target in the context they
 * are given.
 */
import { compactMap } from '../../basics/existence'
import type { Point } from '../../basics/geometry/point'
import { isPointInside } from '../../basics/geometry/rect'
import type { EditContext, PointerTarget } from '../../editing/context/editContext'
import type { PointerType } from '../../editing/context/editRequest'
import { firstNonNullFrom } from '../../editing/context/executor'
import { isTopicLocked } from '../../editing/context/lockedObjects'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import type { ZoneFigure } from '../../layout/figures/zoneFigure'
import { absoluteBranchBoundsOf } from '../../layout/queries/figureBounds'
import { topicFiguresIn } from '../../layout/queries/topicFigures'
import type { RequestHandler, RequestHandlingOptions } from './requestHandler'

/** Finds one sort of thing under the pointer. */
export interface HitTester {
  /** What lies over all topics: handles, buttons, relationships, the legend. */
  readonly testOthers?: (input: HitTestInput) => PointerTarget | null
  /**
   * Asked for one topic at a time during the walk through a tree; null lets the walk go on to the
   * next topic.
   */
  readonly testTopic?: (input: TopicHitTestInput) => PointerTarget | null
  readonly testZone?: (input: ZoneHitTestInput) => PointerTarget | null
  /** True skips what is below the topic. `next` asks the later testers, and at last the bounds of the branch. */
  readonly prunesTopic?: (input: TopicHitTestInput, next: () => boolean) => boolean
}

export interface HitTestInput {
  /**
   * The context as it was before this test, so its pointer target is still the previous one.
   */
  readonly input: EditContext
  /** In content coordinates. */
  readonly point: Point
  readonly pointerType: PointerType
  readonly sheetFigure: SheetFigure
  readonly zoomScale: number
  readonly isFocused?: boolean
  readonly isZooming?: boolean
  readonly options: RequestHandlingOptions
}
export type TopicHitTestInput = HitTestInput & { readonly topicFigure: TopicFigure }
export type ZoneHitTestInput = HitTestInput & { readonly zoneFigure: ZoneFigure }

export type HitTest = (input: HitTestInput) => PointerTarget | null

/** Keeps the context's pointer target up with the pointer. */
export function makeRequestHandlerForHitTestingByAiming(hitTest: HitTest): RequestHandler {
  return (request, input, options) => {
    if (request.kind === 'aimOut') return { ...input, pointerTarget: null }
    // Other requests get the same context object back, so the target of the last aim stays in
    // force for them.
    if (request.kind !== 'aim' && request.kind !== 'reach') return input
    const { sheetFigure, zoomScale = 1, isFocused, isZooming } = options
    // Without a figure nothing can be hit, so an earlier target is dropped, not kept.
    if (!sheetFigure) return { ...input, pointerTarget: null }
    const { x, y, pointerType } = request
    const point = { x, y }
    const pointerTarget = hitTest({ input, point, pointerType, sheetFigure, zoomScale, isFocused, isZooming, options })
    return { ...input, pointerTarget }
  }
}

/** Tries what is drawn on top first; for one and the same object, the earlier tester. */
export function makeExtendedHitTester(testers: readonly HitTester[]): HitTest {
  // Merged once, when the tester is made. All four functions exist afterwards, even if no tester
  // brings one of them, so they are called below without checks.
  const { testOthers, testTopic, testZone, prunesTopic } = mergeHitTesters(testers)

  function hitInTree(input: HitTestInput, rootId: string): PointerTarget | null {
    const figures = topicFiguresIn(input.sheetFigure, {
      scopeTopics: [rootId],
      backward: true,
      includesPlaceholderTopics: true,
      // If no pruner decides, a branch is skipped when the point is outside its bounds. A pruner
      // that answers false without calling `next` keeps the branch open even then, which is how
      // targets outside the bounds can be reached.
      prune: topicFigure =>
        prunesTopic({ ...input, topicFigure }, () => !isPointInside(input.point, absoluteBranchBoundsOf(topicFigure))),
    })
    for (const topicFigure of figures) {
      const target = testTopic({ ...input, topicFigure })
      if (target) return target
    }
    return null
  }

  function hitInZone(input: HitTestInput, id: string): PointerTarget | null {
    const zoneFigure = input.sheetFigure.zoneFigureByZoneId.get(id)
    // A zone without a figure or out of scope counts as a miss, and the search goes on with the
    // object beneath it.
    return zoneFigure && !zoneFigure.viewAttributes.isOutOfScope ? testZone({ ...input, zoneFigure }) : null
  }

  return input => {
    const above = testOthers(input)
    if (above) return above
    // The copy is needed because `reverse` works in place and would otherwise turn round the
    // figure's own render order.
    for (const { type, id } of [...input.sheetFigure.viewAttributes.arrangeableRenderOrder].reverse()) {
      const target = type === 'topic' ? hitInTree(input, id) : hitInZone(input, id)
      if (target) return target
    }
    return null
  }
}

/** One tester that asks the given ones in order. */
export function mergeHitTesters(testers: readonly HitTester[]): Required<HitTester> {
  const pruners = compactMap(testers, tester => tester.prunesTopic)
  return {
    testOthers: firstNonNullFrom(compactMap(testers, tester => tester.testOthers)),
    testTopic: firstNonNullFrom(compactMap(testers, tester => tester.testTopic)),
    testZone: firstNonNullFrom(compactMap(testers, tester => tester.testZone)),
    prunesTopic(input, byDefault) {
      // Each pruner decides whether the next is asked. With two of them, the first one's `next`
      // asks the second, and the second one's `next` finds no pruner at index 2 and falls back to
      // `byDefault`. The `??` keeps an answer of false; `||` would ask the default again.
      const askFrom = (index: number): boolean => pruners[index]?.(input, () => askFrom(index + 1)) ?? byDefault()
      return askFrom(0)
    },
  }
}

/** A tester that passes over topics which aren't shown or which somebody else works on. */
export function makeHitTesterForUnlockedTopics(test: (input: TopicHitTestInput) => PointerTarget | null): HitTester {
  return {
    testTopic(input) {
      const { topicId, viewAttributes } = input.topicFigure
      // The check comes before the given test, so that test needn't look at scope or locks itself.
      return viewAttributes.isOutOfScope || isTopicLocked(topicId, input.options.lockedObjects) ? null : test(input)
    },
  }
}
