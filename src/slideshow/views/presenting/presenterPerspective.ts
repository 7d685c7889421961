/*
 * Switches a presentation between its plain mode and a fuller one for the speaker, driven by
 * pointer travel, two-finger taps and scrolling. The owner holds the mode and the presentation
 * state; here live just the kind of tracking, the box under the pointer, the start of the travel
 * and two timers. Pointer events pass through `enter` or `handleBoxEvent` and leave as state
 * changes or as reports to the owner. Moves and taps restart a countdown whose end brings the
 * plain mode back.
 */
import type { Point } from '../../../basics/geometry/point'
import type { Box, BoxId } from '../../../slides/records/box'
import { imageBoxId } from '../../../slides/records/boxIds'
import { filterBoxes } from '../../../slides/records/boxTree'
import type { Slide } from '../../../slides/records/slide'
import { mergeSlideStates } from '../../../slides/records/slideState'
import { computeHitBoxStates, type HighlightKind } from '../../deck/hitHighlight'
import type { PointerInteraction } from '../../deck/presenter'
import type { BoxView } from '../boxes/boxView'
import type { GroupBoxView } from '../boxes/groupBoxView'
import type { SlideView } from '../slideView'
import { computeHitRegions } from './hitRegions'
import type { HitRegion, PresentationMode, PresentationState, StateChange } from './presentationState'

/** What the perspective needs of its presentation view. */
export interface PerspectiveOwner {
  readonly allowsActivatingPresenterPerspectiveMode: boolean
  readonly isInTransition: boolean
  readonly mode: PresentationMode
  readonly presentationState: PresentationState
  readonly slideView: SlideView
  update(): void
  changePresentationState(...changes: readonly StateChange[]): void
  report(interaction: PointerInteraction): void
}

const TRAVEL_THRESHOLD = 100
const IDLE_TIME = 5000
const SETTLE_TIME = 600

/** Lets the speaker see more than the audience while the pointer is busy, and takes that back when it rests. */
export class PresenterPerspective {
  /** Whether only the box under the pointer is marked, or, after a two-finger tap, all that a tap acts on. */
  private tracking: 'hovered' | 'all' | null = null
  /**
   * Read when a countdown is about to start, so a new value takes effect at the next
   * `startCountdown`, not at once.
   */
  private boxUnderPointer: BoxId | null = null
  private startPoint: Point | null = null
  private countdown: ReturnType<typeof setTimeout> | undefined
  private settling: ReturnType<typeof setTimeout> | undefined

  constructor(private readonly owner: PerspectiveOwner) {}

  get hitRegions(): readonly HitRegion[] {
    const { slideView, presentationState } = this.owner
    const areShown = this.isOn && this.tracking === 'all' && this.settling === undefined
    if (!areShown || !slideView.slide) return []
    return computeHitRegions(slideView.slide, mergeSlideStates(slideView.slideState, presentationState))
  }

  setMode(mode: PresentationMode, ...further: readonly StateChange[]): void {
    const { slide } = this.owner.slideView
    const states =
      mode === 'presenterPerspective' ? slide?.presenterPerspectiveStates : slide?.revertedPresenterPerspectiveStates
    // The mode comes last, so that a mode among the slide's states can't override it. Without a
    // slide the change holds the mode alone.
    this.owner.changePresentationState(merging({ ...states, mode }), ...further)
  }

  /**
   * Travel is measured per axis from the first move, not along the path: from (10, 10), a move to
   * (60, 100) gives 90 and does nothing, one to (111, 10) gives 101 and enters. If `enter` refuses
   * because of a transition, the start point stays, so the next move that is far enough tries
   * again.
   */
  pointerDidMove(point: Point): void {
    const start = this.startPoint
    if (!this.isAllowed || this.isOn) this.startPoint = null
    else if (!start) this.startPoint = point
    else if (Math.max(Math.abs(point.x - start.x), Math.abs(point.y - start.y)) > TRAVEL_THRESHOLD)
      this.enter('hovered')
    this.startCountdown()
  }

  twoFingersDidTap(): void {
    if (!this.isAllowed) return
    this.enter('all', zoomButtons(this.owner.slideView.slide, true))
    this.startCountdown()
  }

  pointerDidEnter({ box }: BoxView): void {
    if (!this.isOn) return
    this.handleBoxEvent('enter', box)
    this.boxUnderPointer = box.id
  }

  pointerDidLeave({ box }: BoxView): void {
    if (!this.isOn) return
    this.handleBoxEvent('leave', box)
    this.forgetBoxUnderPointer()
  }

  pointerDidCapture(view: BoxView): void {
    if (!this.isOn) return
    if (this.tracking === 'all') void this.owner.slideView.enterHitRegionActiveEffect(view)
    this.handleBoxEvent('captured', view.box)
  }

  /**
   * Doesn't ask for `isOn`, unlike the capture: tracking outlives the mode, so a box pressed
   * before the perspective ended is still let go.
   */
  pointerDidRelease(view: BoxView): void {
    if (this.tracking === 'all') void this.owner.slideView.cancelHitRegionActiveEffect(view)
    else this.owner.report({ kind: 'released', boxId: view.box.id })
  }

  groupDidScroll({ box, scrollOffset }: GroupBoxView): void {
    // The hit regions stay away until the scrolling has settled.
    clearTimeout(this.settling)
    this.settling = setTimeout(() => {
      // Cleared before the update, since `hitRegions` stays empty as long as this is set.
      this.settling = undefined
      this.owner.update()
    }, SETTLE_TIME)
    // Before any update: that would scroll the group back to the offset that the slide state still holds.
    this.owner.report({ kind: 'scroll', boxId: box.id, scrollOffset })
    this.setMode('presenterPerspective')
  }

  forgetBoxUnderPointer(): void {
    this.boxUnderPointer = null
  }

  /** At its end the perspective is left. It doesn't run while the pointer rests on a box. */
  startCountdown(): void {
    this.stopCountdown()
    if (!this.isAllowed || this.boxUnderPointer !== null) return
    this.countdown = setTimeout(() => {
      // Travel must start afresh after a rest; otherwise a small move far from the old start would
      // enter at once.
      this.startPoint = null
      this.setMode('presentation', zoomButtons(this.owner.slideView.slide, false))
    }, IDLE_TIME)
  }

  stopCountdown(): void {
    clearTimeout(this.countdown)
  }

  get isOn(): boolean {
    return this.owner.mode === 'presenterPerspective'
  }

  private get isAllowed(): boolean {
    return this.owner.allowsActivatingPresenterPerspectiveMode
  }

  private enter(tracking: 'hovered' | 'all', ...further: readonly StateChange[]): void {
    if (this.owner.isInTransition) return
    // Set before the mode, so that `hitRegions` already fits if it is read during the change.
    this.tracking = tracking
    this.setMode('presenterPerspective', ...further)
  }

  private handleBoxEvent(kind: HighlightKind, box: Box): void {
    const { owner } = this
    const { slide } = owner.slideView
    if (this.tracking !== 'hovered' || !slide) return
    // A capture leaves the button as it is; the comparison with "enter" below would otherwise hide
    // it on a press.
    if (isZoomable(box) && kind !== 'captured') {
      owner.changePresentationState(merging({ boxes: [{ id: box.id, isZoomButtonVisible: kind === 'enter' }] }))
    }
    // What only the speaker sees is highlighted for him alone.
    const isPrivate = slide.presenterPerspectiveStates?.boxes?.some(({ id }) => id === box.id)
    if (isPrivate) owner.changePresentationState(merging(computeHitBoxStates(slide, box.id, kind)))
    else owner.report({ kind, boxId: box.id })
  }
}

/**
 * Gives a function and not a merged state, so that several changes can be applied in turn, each to
 * the result of the one before.
 */
function merging(later: PresentationState | null): StateChange {
  return state => mergeSlideStates(state, later)
}

/** Shows or hides the buttons of the slide's own images and those of its subtopics. */
function zoomButtons(slide: Slide | null, isZoomButtonVisible: boolean): StateChange {
  // Without a slide both this set and the list of boxes are empty, and the change names no box.
  const subtopicImageIds = new Set(slide?.subtopics.map(id => imageBoxId(id)))
  const boxes = slide?.boxes ?? []
  const images = [...boxes, ...filterBoxes(boxes, ({ id }) => subtopicImageIds.has(id))].filter(isZoomable)
  return merging({ boxes: images.map(({ id }) => ({ id, isZoomButtonVisible })) })
}

function isZoomable(box: Box): boolean {
  return box.contentType === 'image' && box.zoomable === true
}
