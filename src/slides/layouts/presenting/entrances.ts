import type { SlideContent } from '../../content/slideContent'
import type { Box, BoxId } from '../../records/box'
import { subtopicListGroupBoxId } from '../../records/boxIds'
import { findBoxById, requireBox } from '../../records/boxTree'
import { presentFields } from '../../records/presentFields'
import type { Slide } from '../../records/slide'
import type { SlideAliasKind } from '../../records/slideAlias'
import {
  appendAdditionalEnteringStates,
  appendEnteringAnimations,
  mergeEnteringBoxState,
  type SlideDraft,
} from '../../records/slideDraft'
import {
  type AnimationCondition,
  type AnimationStage,
  type BoxState,
  mergeSlideStates,
  type StageAnimation,
} from '../../records/slideState'

// An entrance is a table of steps. Each says how its boxes wait, where they go, and when.

type BoxValues = Omit<BoxState, 'id'>

export interface Move {
  readonly id: BoxId
  readonly from: BoxValues
  readonly to: BoxValues
}

/** On a stage of the transition, or when all steps of a group are done. */
export type Start = { readonly on: AnimationStage } | { readonly after: string }

export const ONCE_SHOWN: Start = { on: 'postTransition' }

export interface Step {
  readonly moves: readonly Move[]
  /** `ONCE_SHOWN` by default. */
  readonly start?: Start
  readonly group?: string
  /** Both in base durations. */
  readonly duration: number
  readonly delay?: number
  readonly easing?: string
  /** In place of the entrance's own condition. */
  readonly when?: AnimationCondition
}

/** A step that moves nothing is left out. With a condition, a slide that is reached otherwise shows the end at once. */
export function addEntrance(slide: SlideDraft, steps: readonly Step[], when?: AnimationCondition): void {
  const moving = steps.filter(step => step.moves.length > 0)
  if (moving.length === 0) return
  const waiting = moving.flatMap(step => step.moves.map(({ id, from }) => ({ id, ...from })))
  if (when) appendAdditionalEnteringStates(slide, [{ state: mergeSlideStates({}, { boxes: waiting }), when }])
  else mergeEnteringBoxState(slide, ...waiting)
  appendEnteringAnimations(
    slide,
    moving.map(step => animationOf(step, when)),
  )
}

function animationOf(step: Step, when: AnimationCondition | undefined): StageAnimation {
  return presentFields<StageAnimation>({
    ...(step.start ?? ONCE_SHOWN),
    groups: step.group === undefined ? undefined : [step.group],
    effect: 'mutate',
    durationMultiplier: step.duration,
    delayMultiplier: step.delay,
    easing: step.easing ?? 'easeOutQuad',
    finalState: { boxes: step.moves.map(({ id, to }) => ({ id, ...to })) },
    when: step.when ?? when,
  })
}

/** Boxes that a slide may or may not have. */
type Boxes = readonly (Box | null | undefined)[]

function movesOf(boxes: Boxes, moveOf: (box: Box) => Omit<Move, 'id'>): Move[] {
  return boxes.flatMap(box => (box ? [{ id: box.id, ...moveOf(box) }] : []))
}

/** To each box's own opacity. */
export function fadeIn(...boxes: Boxes): Move[] {
  return movesOf(boxes, box => ({ from: { opacity: 0 }, to: { opacity: box.opacity ?? 1 } }))
}

export function draw(...boxes: Boxes): Move[] {
  return movesOf(boxes, () => ({ from: { strokeOffset: 1 }, to: { strokeOffset: 0 } }))
}

export function drawAndFadeIn(...boxes: Boxes): Move[] {
  return movesOf(boxes, box => ({
    from: { strokeOffset: 1, opacity: 0 },
    to: { strokeOffset: 0, opacity: box.opacity ?? 1 },
  }))
}

export function moveInFrom(x: number, y: number, box: Box): Move {
  const shifted = (translate: { x: number; y: number }) => ({ transform: [{ translate }] })
  return { id: box.id, from: shifted({ x, y }), to: shifted({ x: 0, y: 0 }) }
}

/** The boxes come up from a fraction of their height below, and fade in for a little longer. */
export function rise(boxes: readonly Box[], depth: number, start: Start, delay: number): Step[] {
  const timing = { start, delay, easing: 'easeInOutCubic' }
  return [
    { moves: boxes.map(box => moveInFrom(0, depth * box.bounds.height, box)), duration: 1.75, ...timing },
    { moves: fadeIn(...boxes), duration: 2.5, ...timing },
  ]
}

/** How long each box of a topic slide rises after the one above it. */
export const RISING_INTERVAL = 0.75
export const RISING_DEPTH = 1 / 5

export function fromTopToBottom(boxes: readonly Box[]): Box[] {
  return [...boxes].sort((a, b) => a.bounds.y - b.bounds.y)
}

export function riseInTurn(boxes: readonly Box[], start: Start): Step[] {
  return fromTopToBottom(boxes).flatMap((box, index) => rise([box], RISING_DEPTH, start, RISING_INTERVAL * index))
}

/** The fade-in of what joins a slide a moment after it has arrived. */
export function fadeInLate(...boxes: Boxes): Step {
  return { moves: fadeIn(...boxes), duration: 1, delay: 0.75 }
}

/** Strokes stay hidden until they are drawn: even one of no length shows its round cap. */
export function showStrokes(strokes: Boxes, group: string, start?: Start): Step {
  return { moves: fadeIn(...strokes), start, group, duration: 0, delay: 0.5 }
}

export const BRACES_VISIBLE = 'curlyBracesVisible'
export const BRACES_READY = 'curlyBracesReady'

export function showAndDrawBraces(...strokes: Boxes): Step[] {
  return [
    showStrokes(strokes, BRACES_VISIBLE),
    { moves: draw(...strokes), start: { after: BRACES_VISIBLE }, group: BRACES_READY, duration: 1 },
  ]
}

/** On the first list slide of a topic with one subtopic: the line is drawn while the subtopic fades in. */
export function addSeparatedChildEntrance(slide: SlideDraft, childId: BoxId, separatorId: BoxId): void {
  const child = requireBox(findBoxById(slide.boxes, childId))
  const separator = requireBox(findBoxById(slide.boxes, separatorId))
  if (!isListSlideNumber(slide, 0)) return
  addEntrance(slide, [
    fadeInLate(child),
    showStrokes([separator], 'separatorVisible'),
    { moves: draw(separator), start: { after: 'separatorVisible' }, duration: 1 },
  ])
}

/** On a topic's first list slide the whole list fades in. */
export function addSubtopicListFadeIn(slide: SlideDraft): void {
  if (!isListSlideNumber(slide, 0)) return
  addEntrance(slide, [fadeInLate(requireBox(findBoxById(slide.boxes, subtopicListGroupBoxId(slide.topicId))))])
}

export function hasOwnAlias({ aliases = [], topicId }: Slide, kind: SlideAliasKind, index?: number): boolean {
  return aliases.some(alias => alias.kind === kind && alias.topicId === topicId && alias.index === index)
}

export function isListSlideNumber(slide: Slide, index: number): boolean {
  return hasOwnAlias(slide, 'listOfTopic', index)
}

export function forwardWithinTopic({ topicId }: Slide): AnimationCondition {
  return { request: 'forward', sourceSlideTopicId: topicId }
}

/**
 * When a list slide reveals its new subtopic step by step: going forward within the list, or onto its first slide under
 * `onFirstSlide`. Null for the second slide of a list that is drilled into, which repeats the first.
 */
export function drillInCondition(
  slide: Slide,
  content: SlideContent,
  onFirstSlide: AnimationCondition,
): AnimationCondition | null {
  if (content.computedListSlideDelivery === 'one-by-one-drill-in' && isListSlideNumber(slide, 1)) return null
  return isListSlideNumber(slide, 0) ? onFirstSlide : { ...forwardWithinTopic(slide), sourceSlideType: slide.type }
}
