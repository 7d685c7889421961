/*
 * Draws the current slide in a content element scaled to fit the view, and replaces or reuses its
 * slide view at each transition. The host drives it through performTransition, performStateChange
 * and the calls for modals and the ending screen. Clicks and hits go the other way, to the
 * delegate, and the host decides what follows from them. What the view lays over the shared slide
 * state sits in presentationState, which update() completes before it redraws the slide. A magic
 * move can be measured beforehand by preloadTransition, whose results the next matching transition
 * picks up.
 */
import { isStructurallyEqual } from '../../../basics/equality'
import type { Size } from '../../../basics/geometry/size'
import type { EndingScreenContent } from '../../../slides/content/topicContentProvider'
import type { BoxId } from '../../../slides/records/box'
import type { Slide } from '../../../slides/records/slide'
import type { SlideState } from '../../../slides/records/slideState'
import type {
  EndingScreenOptions,
  ModalContentType,
  PointerInteraction,
  Presenter,
  PresenterDelegate,
  StateChangeOptions,
} from '../../deck/presenter'
import { SerialJobQueue } from '../../deck/queues'
import { areOfOneTemplate, type Transition } from '../../deck/transition'
import { StageAnimationRunner } from '../../effects/stageAnimations'
import {
  computeTransitionEffectData,
  performTransitionEffect,
  type TransitionEffectData,
} from '../../effects/transitionEffects'
import { animateChanges } from '../animation/animationTransaction'
import type { BoxView } from '../boxes/boxView'
import type { GroupBoxView } from '../boxes/groupBoxView'
import { ImageBoxView } from '../boxes/pictureBoxViews'
import { makeElement, placeAt, UNSELECTABLE } from '../elements'
import { SlideView } from '../slideView'
import { type BoxAction, type Responder, View } from '../view'
import { EndingScreenView } from './endingScreenView'
import { imageZoomOf } from './imageZoom'
import { type ModalOptions, ModalView } from './modalView'
import type { PresentationMode, PresentationState, StateChange } from './presentationState'
import { type PerspectiveOwner, PresenterPerspective } from './presenterPerspective'

const VIEW_CLASS = 'muffin-presentation-view-stage'
const ENDING_SCREEN_DURATION = 1000
const MODAL_DURATION = 300

/** The presenter that draws a slideshow in the page, scaled to fit its element. Hosts call its members by name. */
export class PresentationView
  extends View<HTMLDivElement>
  implements Presenter, PerspectiveOwner, Omit<Responder, 'slideState'>
{
  /**
   * Without a delegate, reports and events are dropped and clicks are left to the surrounding
   * page.
   */
  delegate?: PresenterDelegate
  allowsActivatingPresenterPerspectiveMode = false
  /**
   * Matters only when the presenter's perspective is allowed; otherwise the minimized slide is
   * shown regardless.
   */
  allowMinimizedEpilogueSlide = true
  presentationState: PresentationState = {}
  /** As large as the slide; later children lie above earlier ones. */
  readonly contentEl = makeElement('div', {
    position: 'absolute',
    transformOrigin: '0 0',
    background: '#000',
    overflow: 'hidden',
  })
  slideView: SlideView
  modalView: ModalView | null = null
  isInTransition = false

  /**
   * Created before the constructor body sets slideView, so the perspective can't use the slide
   * view while it is being constructed.
   */
  private readonly perspective = new PresenterPerspective(this)
  private readonly modeChanges = new SerialJobQueue()
  private endingScreenView: EndingScreenView | null = null
  /**
   * The last measured effect, kept with its transition, because it holds for an equal transition
   * only.
   */
  private cachedEffect: { readonly transition: Transition; readonly data: TransitionEffectData } | null = null
  /** Built ahead of time, and out of the page until its transition plays. */
  private preloadedTarget: { readonly transition: Transition; readonly view: SlideView } | null = null
  private contentSize: Size | null = null

  constructor({ initialSlide }: { readonly initialSlide?: Slide } = {}) {
    super()
    // The view isn't connected yet, so neither is this slide view; connect() does that later and
    // lays the slide out again at the real size.
    this.slideView = this.createSlideView(initialSlide ?? null)
  }

  get mode(): PresentationMode {
    return this.presentationState.mode ?? 'presentation'
  }

  set mode(mode: PresentationMode) {
    // Changes are queued to run one after another, so the getter, which reads presentationState,
    // may still give the old mode right after an assignment.
    void this.modeChanges.enqueue(async () => this.perspective.setMode(mode))
  }

  override update(): void {
    const { slideView, perspective, allowsActivatingPresenterPerspectiveMode: showCursor } = this
    if (slideView.slide) this.layout(slideView.slide.width, slideView.slide.height)
    // Filled in after the layout and before slideView.update(), so that the slide is drawn with
    // the current hit regions. Unlike changePresentationState(), this emits no events.
    this.presentationState = { ...this.presentationState, showCursor, hitRegions: perspective.hitRegions }
    slideView.update()
    if (this.connected) this.el.style.cursor = perspective.isOn && showCursor ? 'default' : 'none'
  }

  /** Scales content of this size to fit the view, between black bars. */
  layout(width: number, height: number): void {
    const { clientWidth, clientHeight } = this.el
    // Rounded to four places. For a slide of 1600 by 900 in a view of 1366 by 768, the smaller of
    // 0.85375 and 0.85333 becomes 0.8533; the slide is then 1365.28 wide and starts at x 0.36.
    const scale = Math.round(Math.min(clientWidth / width, clientHeight / height) * 10000) / 10000
    placeAt(this.contentEl, {
      x: (clientWidth - width * scale) / 2,
      y: (clientHeight - height * scale) / 2,
      width,
      height,
    })
    // The position is in pixels of the view, but width and height are in slide units. That fits
    // together because the transform's origin is the top left corner, which scaling leaves in
    // place.
    this.contentEl.style.transform = `scale(${scale})`
    // Whatever was laid out last, slide or ending screen, is what didResize() fits again.
    this.contentSize = { width, height }
  }

  /** To be called when the view's element has another size. */
  didResize(): void {
    if (this.contentSize) this.layout(this.contentSize.width, this.contentSize.height)
  }

  override connect(): void {
    super.connect()
    const { el, perspective } = this
    this.listen(el, 'click', click => {
      if (!this.delegate) return
      click.stopPropagation()
      // Without a boxId this is a hit on the slide as a whole.
      this.report({ kind: 'hit' })
      perspective.startCountdown()
    })
    this.listen(el, 'pointermove', ({ pointerType, clientX, clientY }) => {
      // From one tap to the next nothing travels: the second would hit a title that it brings into view itself.
      if (pointerType === 'mouse') perspective.pointerDidMove({ x: clientX, y: clientY })
    })
    this.listen(el, 'mouseenter', () => perspective.startCountdown())
    this.listen(el, 'mouseleave', () => perspective.startCountdown())
    this.slideView.connect()
    // The element can be measured by now, so this replaces the layout made in the constructor.
    this.update()
  }

  override disconnect(): void {
    // First of all, so that no countdown runs on for a view that is being taken down.
    this.perspective.stopCountdown()
    this.slideView.disconnect()
    super.disconnect()
    this.update()
  }

  async performTransition(transition: Transition): Promise<void> {
    // Keeps preloadTransition() from starting to measure while slide views are being exchanged.
    this.isInTransition = true
    // Not awaited: with a duration of 0 there is no animation, and the modal goes without holding
    // up the transition.
    void this.closeModal(0)
    this.perspective.stopCountdown()
    this.perspective.forgetBoxUnderPointer()
    // Drops the mode and the overlaid box states, so the transition starts from the plain slide.
    // The update() within puts the cursor flag and hit regions back.
    this.changePresentationState(() => ({}))
    try {
      await this.playTransition(transition)
    } finally {
      // Cleared after a failure too, or preloading would stay blocked. The error itself goes on to
      // the caller.
      this.isInTransition = false
    }
    if (this.perspective.isOn) this.perspective.startCountdown()
  }

  /** Measures on copies beneath the live slide, so that the transition itself starts at once. */
  async preloadTransition(transition: Transition): Promise<void> {
    // No other effect has anything to measure.
    if (transition.effect !== 'magicMove' || this.isInTransition) return
    const copy = this.createSlideView(this.slideView.slide, this.slideView.slideState, 'belowAll')
    const target = this.createSlideView(transition.targetSlide, transition.targetSlideEnteringState, 'belowAll')
    // The transform of a highlight would stay on the target after the highlight has gone.
    const isUntouched = !this.presentationState.boxes?.length
    try {
      // Run with no duration, this brings the copy to the state in which the live slide will be
      // when the effect begins.
      await new StageAnimationRunner(transition.sourceSlideAnimations).performAnimationsOnStage(
        0,
        'preTransition',
        copy,
      )
      // Forced, because an equal transition may have been measured earlier, before the slide
      // changed.
      this.computeTransitionEffect(transition, copy, target, { force: true })
      this.preloadedTarget = isUntouched ? { transition, view: target } : null
    } finally {
      // The target leaves the page as well, but its view object is kept in preloadedTarget, and
      // showTargetOf() inserts and connects it later.
      for (const view of [copy, target]) destroySlideView(view)
    }
  }

  /**
   * When the cached transition is equal, source and target are ignored and the earlier
   * measurements are returned, even though they were taken on other views.
   */
  computeTransitionEffect(transition: Transition, source: SlideView, target: SlideView, { force = false } = {}) {
    if (force || !this.cachedEffect || !isStructurallyEqual(this.cachedEffect.transition, transition)) {
      this.cachedEffect = { transition, data: computeTransitionEffectData(transition, source, target) }
    }
    return this.cachedEffect.data
  }

  async performStateChange(slideState: SlideState, { duration = 0, easing }: StateChangeOptions = {}): Promise<void> {
    this.perspective.stopCountdown()
    // What was measured ahead of time stands elsewhere once a group has been scrolled.
    if (slideState.boxes?.some(({ scrollOffset }) => scrollOffset !== undefined)) this.cachedEffect = null
    this.slideView.slideState = slideState
    // The styles change in update(), which therefore has to run inside the animated block. With
    // the default duration of 0 nothing is drawn out.
    await animateChanges({ duration, easing }, () => this.update())
    if (this.perspective.isOn) this.perspective.startCountdown()
  }

  async presentEndingScreen(
    content: EndingScreenContent,
    size: Size,
    epilogueSlide: Slide | undefined,
    backgroundColor: string,
    { duration = ENDING_SCREEN_DURATION }: EndingScreenOptions = {},
  ): Promise<void> {
    // A second call while the ending screen is up reuses its view, which is why the size is
    // assigned again below.
    this.endingScreenView ??= new EndingScreenView({ superview: this, size })
    const view = this.endingScreenView
    // Appended last, so it lies above the slide; showSlide() inserts later slides beneath it.
    this.contentEl.append(view.el)
    this.layout(size.width, size.height)
    view.size = size
    view.content = content
    view.epilogueSlide = epilogueSlide ?? null
    // False only when the perspective is allowed and allowMinimizedEpilogueSlide is off.
    view.showMinimizedEpilogueSlide = !this.allowsActivatingPresenterPerspectiveMode || this.allowMinimizedEpilogueSlide
    view.backgroundColor = backgroundColor
    view.update()
    view.connect()
    await view.present(duration)
  }

  async dismissEndingScreen({ animated, duration = ENDING_SCREEN_DURATION }: EndingScreenOptions = {}): Promise<void> {
    const view = this.endingScreenView
    if (!view) return
    // Leaving out animated means animating; only an explicit false skips it.
    if (animated !== false) await view.dismiss(duration)
    view.disconnect()
    view.el.remove()
    // Cleared after the animation, so that a slide shown in the meantime is still inserted beneath
    // the ending screen.
    this.endingScreenView = null
  }

  presentModalDisplay({ contentType }: { readonly contentType: ModalContentType }, boxId: BoxId): void {
    if (contentType === 'image') this.presentImageZoomDisplay(MODAL_DURATION, boxId)
  }

  /** Doesn't wait for the modal to go. */
  async dismissModalDisplay(contentType: ModalContentType): Promise<void> {
    if (contentType === 'image') void this.closeModal(MODAL_DURATION)
  }

  presentImageZoomDisplay(duration: number, boxId: BoxId): void {
    const { slide } = this.slideView
    const imageView = this.slideView.getBoxViewById(boxId)
    // Does nothing without a slide, for an unknown box, or for a box that isn't an image.
    if (!slide || !(imageView instanceof ImageBoxView)) return
    const options = {
      ...imageZoomOf(imageView, slide),
      superview: this,
      slideBackgroundColor: slide.backgroundColor,
      showCloseButton: this.allowsActivatingPresenterPerspectiveMode,
    }
    const modal = this.openModal(options, duration)
    // Only reports the wish to close. The modal stays until the host calls dismissModalDisplay()
    // or starts a transition.
    const close = () => this.report({ kind: 'hit', modal: { toggle: 'close', contentType: 'image' } })
    // The modal is null when another one was open already, and that one has its callbacks.
    modal?.on('containerClicked', close)
    modal?.on('closeButtonClicked', close)
  }

  /** Null while another one is open. */
  openModal(options: ModalOptions, duration: number): ModalView | null {
    // This also holds while a modal is fading out, since closeModal() clears the field only after
    // the animation.
    if (this.modalView) return null
    const modal = new ModalView(options)
    this.modalView = modal
    this.contentEl.append(modal.el)
    modal.update()
    modal.connect()
    // Not awaited, so the caller gets the modal at once and can register its callbacks during the
    // animation.
    void modal.present(duration)
    return modal
  }

  async closeModal(duration: number): Promise<void> {
    const modal = this.modalView
    if (!modal) return
    await modal.dismiss(duration)
    modal.disconnect()
    modal.el.remove()
    // Two closings can overlap, as when a transition closes a modal that is already fading. The
    // faster one clears the field, and a new modal may be open by the time the slower one ends;
    // the comparison keeps that new one.
    if (this.modalView === modal) this.modalView = null
  }

  onTwoFingerTap(): void {
    this.perspective.twoFingersDidTap()
  }

  /**
   * Reports the hit and leaves the rest to the host: after 'zoomImage', for instance, it is
   * expected to answer with presentModalDisplay(). A condition that is false spreads to nothing,
   * so a plain hit carries no modal or isPlayVideo key.
   */
  boxViewDidGetHit({ box }: BoxView, action?: BoxAction): void {
    this.report({
      kind: 'hit',
      boxId: box.id,
      ...(action === 'zoomImage' && { modal: { toggle: 'show', contentType: 'image' } }),
      ...(action === 'playVideo' && { isPlayVideo: true }),
    })
  }
  boxViewDidGetPointerEntered(view: BoxView): void {
    this.perspective.pointerDidEnter(view)
  }
  boxViewDidGetPointerLeft(view: BoxView): void {
    this.perspective.pointerDidLeave(view)
  }
  boxViewDidGetPointerCaptured(view: BoxView): void {
    this.perspective.pointerDidCapture(view)
  }
  boxViewDidGetPointerReleased(view: BoxView): void {
    this.perspective.pointerDidRelease(view)
  }
  groupViewDidGetScrolled(view: GroupBoxView): void {
    this.perspective.groupDidScroll(view)
  }

  changePresentationState(...changes: readonly StateChange[]): void {
    this.emit('stateWillChange')
    // Applied from left to right, each change to the result of the one before, with a single
    // redraw at the end. The events enclose both steps, so stateDidChange comes when the new state
    // has been drawn.
    this.presentationState = changes.reduce((state, change) => change(state), this.presentationState)
    this.update()
    this.emit('stateDidChange')
  }

  report(interaction: PointerInteraction): void {
    this.delegate?.presenterDidReceivePointerInteraction(this, interaction)
  }

  emit(name: string): void {
    this.delegate?.emitEvent(name)
  }

  protected createViewElement(): HTMLDivElement {
    // Hides the scrollbars of scrolling elements within this view only, as the rule is bound to
    // its class.
    const style = makeElement('style', {}, `.${VIEW_CLASS} ::-webkit-scrollbar { display: none; }`)
    const el = makeElement('div', { position: 'relative', background: '#000', ...UNSELECTABLE }, style, this.contentEl)
    el.className = VIEW_CLASS
    return el
  }

  private async playTransition(transition: Transition): Promise<void> {
    const { duration, baseDuration, targetSlide } = transition
    const leaving = new StageAnimationRunner(transition.sourceSlideAnimations)
    const entering = new StageAnimationRunner(transition.targetSlideAnimations)
    const source = this.slideView
    // Must be over before the target is shown, since the effect is measured from where these
    // animations leave the source.
    await leaving.performAnimationsOnStage(baseDuration, 'preTransition', source)

    const target = reusesSourceView(transition) ? source : this.showTargetOf(transition)
    try {
      // The effect is computed while the arguments are evaluated, so any measuring is done before
      // one of the three animations starts.
      await Promise.all([
        performTransitionEffect(duration, this.computeTransitionEffect(transition, source, target), source, target),
        leaving.performAnimationsOnStage(duration, 'transition', source),
        entering.performAnimationsOnStage(duration, 'transition', target),
      ])
    } finally {
      // Also after a failure, so that one slide view remains and slideView refers to it. A reused
      // view is both source and target and must not be destroyed.
      if (target !== source) destroySlideView(source)
      this.slideView = target
    }
    await entering.performAnimationsOnStage(baseDuration, 'postTransition', target)
    // A reused view was created for the source slide, so it is given the target slide here at the
    // latest; update() then lays it out and draws it.
    target.slide = targetSlide
    this.update()
  }

  private showTargetOf(transition: Transition): SlideView {
    const preloaded = this.preloadedTarget
    // Given up whether it matches or not, so a preloaded view is shown at most once.
    this.preloadedTarget = null
    const isPreloaded = preloaded && isStructurallyEqual(preloaded.transition, transition)
    const view = isPreloaded ? preloaded.view : new SlideView({ superview: this })
    return this.showSlide(view, transition.targetSlide, transition.targetSlideEnteringState)
  }

  private createSlideView(slide: Slide | null, state?: SlideState, place?: 'belowAll'): SlideView {
    return this.showSlide(new SlideView({ superview: this }), slide, state, place)
  }

  private showSlide(view: SlideView, slide: Slide | null, state: SlideState = {}, place?: 'belowAll'): SlideView {
    view.positionMode = 'manual'
    // Without a slide the former layout stays.
    if (slide) this.layout(slide.width, slide.height)
    // The ending screen comes up while the last slide goes, and stays above what follows that.
    if (place === 'belowAll') this.contentEl.prepend(view.el)
    else this.contentEl.insertBefore(view.el, this.endingScreenView?.el ?? null)
    view.slide = slide
    view.slideState = state
    view.update()
    // Copies for measuring have a place and stay unconnected, so they don't react to the pointer.
    // Before the presentation view is connected, this is left to its connect().
    if (this.connected && !place) view.connect()
    return view
  }
}

/**
 * With the effect 'none', the view is kept only between two existing slides of one template; the
 * first slide, whose source is null, gets a new view. Of the other effects only 'animateInSlide'
 * plays within the same view.
 */
function reusesSourceView({ effect, sourceSlide, targetSlide }: Transition): boolean {
  if (effect !== 'none') return effect === 'animateInSlide'
  return sourceSlide !== null && targetSlide !== null && areOfOneTemplate(sourceSlide, targetSlide)
}

function destroySlideView(view: SlideView): void {
  view.disconnect()
  view.el.remove()
}
