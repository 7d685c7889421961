/*
 * Turns commands and taps into requests, runs them one at a time, and keeps the presenters in step
 * with the current slide and the state laid over it. A request goes through the queue to
 * handleRequest, which changes a setting, leaves the ending screen, scrolls within the slide, or
 * moves from slide to slide until one is fit to rest at. Which slide comes next is worked out from
 * the deck; this code only carries it out. The current slide changes after the presenters have
 * finished, the state before they start. When a request ends, listeners hear of it and the next
 * forward move is preloaded.
 */
import type { Size } from '../../basics/geometry/size'
import type { SlideContent } from '../../slides/content/slideContent'
import type { TopicContentProvider } from '../../slides/content/topicContentProvider'
import { findBoxById } from '../../slides/records/boxTree'
import type { SlideType, TransitionRequest } from '../../slides/records/requests'
import type { Slide } from '../../slides/records/slide'
import type { SlideAlias } from '../../slides/records/slideAlias'
import { DEFAULT_SLIDE_SIZE, SLIDE_SIZES } from '../../slides/records/slideGeometry'
import { mergeSlideStates, type SlideState } from '../../slides/records/slideState'
import {
  type ListSlideDelivery,
  type SlideAppearanceId,
  sanitySlideSizeId,
} from '../../toolkit/vocabulary/topicContent/slideSettings'
import { EndingScreen } from './endingScreen'
import { computeInSlideScrollState } from './groupScrolling'
import { computeHitBoxStates } from './hitHighlight'
import { goesBackward, shouldAutoTransition } from './order/navigation'
import { type ComposingTools, type DeckSettings, SlideDeck, type SlideLookups } from './order/slideDeck'
import { findAlias } from './order/slideLinks'
import { isSlideSkipped, type VisibilityOptions } from './order/visibility'
import type { HitInteraction, ModalContentType, PointerInteraction, Presenter, PresenterDelegate } from './presenter'
import type { PreviewOptions, PreviewSteps } from './preview'
import { IGNORED, RequestQueue, type RequestResult } from './queues'
import { SlideshowEmitter } from './slideshowEvents'
import { computeTransition, type Transition, type TransitionEffect } from './transition'
import { sleep } from './waiting'

/**
 * Only the provider is required; deckSettingsOf fills in the rest. The constructor knows options
 * from a bare provider by the key contentProvider.
 */
export interface SlideshowOptions {
  readonly contentProvider: TopicContentProvider
  /** A size, or a ratio such as "4:3"; an unknown ratio counts as "16:9". */
  readonly slideSize?: Size | string
  readonly slideTheme?: SlideAppearanceId
  /** For topics without a choice of their own. */
  readonly listSlideDelivery?: ListSlideDelivery
  readonly disablesWatermark?: boolean
  readonly preferredLanguage?: string
}

/**
 * A running talk: the current slide, the state laid over it, and the presenters that show both. Every command is a
 * request; one runs, one may wait, and any further one is answered as ignored. Hosts call its members by name.
 */
export class Slideshow extends SlideshowEmitter implements SlideLookups, PresenterDelegate {
  /** In milliseconds. All durations are multiples of it. */
  baseDuration = 400
  /**
   * Applies to clearing the slide state after a requested move: 1 times 400 gives 400 ms.
   */
  restoreSlideDurationMultiplier = 1
  inSlideAnimationDurationMultiplier = 1
  presentEndingScreenDurationMultiplier = 2.5
  dismissEndingScreenDurationMultiplier = 1
  /** Makes the deck stop also at the slides from which it would move on by itself. */
  disablesAutoTransition = false

  private readonly deck: SlideDeck
  /**
   * The ending screen holds this same array, so presenters must be added and removed in place. A
   * new array here would leave it with the old list.
   */
  private readonly presenters: Presenter[] = []
  private readonly endingScreen: EndingScreen
  private readonly requests = new RequestQueue()
  /**
   * Set by performTransition alone. Null before the first slide and again once the talk has gone
   * past its closing slide.
   */
  private slide: Slide | null = null
  /**
   * Scroll offsets and highlights over the current slide. It is replaced as a whole and not
   * changed in place, so a caller that wants to keep earlier entries must merge them first.
   */
  private state: SlideState = {}
  private modalType: ModalContentType | null = null
  private isInTransition = false
  /**
   * True from the start of a request until its transitionEnd has been emitted, across all the
   * transitions it makes. isInTransition, in contrast, falls back to false between two of them.
   */
  private isHandlingRequest = false

  constructor(source: SlideshowOptions | TopicContentProvider, tools: ComposingTools) {
    super()
    const options = 'contentProvider' in source ? source : { contentProvider: source }
    this.deck = new SlideDeck(options.contentProvider, deckSettingsOf(options), tools)
    this.endingScreen = new EndingScreen(this.deck, this.presenters)
  }

  get contentProvider(): TopicContentProvider {
    return this.deck.contentProvider
  }
  get slideSize(): Size {
    return this.deck.settings.slideSize
  }
  get slideAppearanceId(): SlideAppearanceId {
    return this.deck.settings.appearanceId
  }
  get disablesWatermark(): boolean {
    return this.deck.settings.disablesWatermark
  }
  get defaultListSlideDelivery(): ListSlideDelivery {
    return this.deck.settings.listSlideDelivery
  }
  /** During a transition, still the slide that is being left. */
  get currentSlide(): Slide | null {
    return this.slide
  }
  get currentTopicId(): string | null {
    return this.slide?.topicId ?? null
  }
  get slideState(): SlideState {
    return this.state
  }
  get isPerformingTransition(): boolean {
    return this.isInTransition || this.endingScreen.isInTransition
  }
  get isShowingEndingScreen(): boolean {
    return this.endingScreen.slideBefore !== null
  }
  get isShowingModal(): boolean {
    return this.modalType !== null
  }
  get isShowingImageZoomDisplay(): boolean {
    return this.modalType === 'image'
  }
  /**
   * Before the first slide this is true as well, not only after the talk. On the ending screen the
   * slide is already null, so that screen has to be asked too.
   */
  get isShowingNothing(): boolean {
    return !this.slide && !this.isShowingEndingScreen
  }
  get disablesAnimations(): boolean {
    return this.deck.disablesAnimations
  }
  set disablesAnimations(disables: boolean) {
    this.deck.disablesAnimations = disables
    // Only this theme's slides differ without animations: its shapes bounce.
    if (this.slideAppearanceId === 'hubble-bubble') this.deck.forgetSlides()
    // The transition preloaded earlier may differ from the one that would now run.
    this.preloadNextTransition()
  }

  getSlideContent(topicId: string): SlideContent | null {
    return this.deck.getSlideContent(topicId)
  }
  getTemplateSlide(type: SlideType, topicId: string): Slide | null {
    return this.deck.getTemplateSlide(type, topicId)
  }
  getSlideByAlias(alias: SlideAlias): Slide | null {
    return this.deck.getSlideByAlias(alias)
  }
  getStartingSlide(topicId?: string | null): Slide | null {
    return this.deck.getStartingSlide(topicId)
  }
  isSlideSkipped(slide: Slide, options?: VisibilityOptions): boolean {
    return isSlideSkipped(slide, this.deck, options)
  }
  computeSlideAutoTransitionFor(request: TransitionRequest, slide: Slide): boolean {
    return shouldAutoTransition(request, slide, this.deck)
  }
  getTransition(request: TransitionRequest, fromSlide: Slide | null): Transition | null {
    return computeTransition(request, fromSlide, this.deck, this)
  }

  /** Where the deck would come to rest after the request; null when it would show nothing, or stay. */
  computeNextStoppedSlide(
    request: TransitionRequest,
    fromSlide = this.slide,
    ignoresInSlideSteps = false,
  ): Slide | null {
    // When the slide still has something to scroll to, the request stays on it, so the answer is
    // the slide itself and not the one after it.
    if (fromSlide && !ignoresInSlideSteps && computeInSlideScrollState(request, fromSlide, this.state)) return fromSlide
    let slide = this.getTransition(request, fromSlide)?.targetSlide ?? null
    // Follows the same chain as a real request without showing anything. Forward from a topic
    // slide R may first reach R0, from which the deck moves on by itself, so the answer is R1.
    while (slide && this.computeSlideAutoTransitionFor(request, slide)) {
      const onward = this.getTransition(followUpOf(request), slide)
      // With nowhere to go on to, the deck rests at the slide it has reached.
      if (!onward) break
      slide = onward.targetSlide
    }
    return slide
  }

  clearSlideCache(): void {
    this.deck.forgetContent()
    this.endingScreen.forgetContent()
  }

  /** Without a topic, the starting slide. */
  present(topicId?: string, slideType?: SlideType): Promise<RequestResult> {
    return this.request({ kind: 'present', topicId, slideType })
  }
  forward(): Promise<RequestResult> {
    return this.request({ kind: 'forward' })
  }
  backward(): Promise<RequestResult> {
    return this.request({ kind: 'backward' })
  }
  /** Leaves the current topic for the slide after it. */
  fastForward(): Promise<RequestResult> {
    return this.request({ kind: 'fastForward' })
  }
  fastBackward(): Promise<RequestResult> {
    return this.request({ kind: 'fastBackward' })
  }
  changeSlideSize(slideSize: Size): Promise<RequestResult> {
    return this.request({ kind: 'changeSlideSize', slideSize })
  }
  changeSlideTheme(appearanceId: SlideAppearanceId): Promise<RequestResult> {
    return this.request({ kind: 'changeAppearance', appearanceId })
  }
  changeWatermarkDisabled(disabled: boolean): Promise<RequestResult> {
    return this.request({ kind: 'changeWatermarkDisabled', disabled })
  }
  /** Reads the topic anew from the provider; without one, all topics. */
  forceUpdateSlideContent(topicId?: string): Promise<RequestResult> {
    return this.request({ kind: 'forceUpdateSlideContent', topicId })
  }
  /** The request that runs goes on to its end. */
  cancelPendingTransitions(): void {
    // A request that waits is answered as ignored, so its caller isn't left hanging.
    this.requests.cancelWaiting()
  }

  /** Runs the steps, lets the last slide stand for a while, and fades it out. */
  async preview(
    topicId: string,
    steps: PreviewSteps,
    slideType?: SlideType,
    options: PreviewOptions = {},
  ): Promise<void> {
    const { interval = 0, signal, skipDissolve } = options
    // The steps make ordinary requests through this slideshow, so they share the queue with those
    // of other callers.
    await steps(this, topicId, slideType, options)
    await sleep(interval, signal)
    // The fade bypasses the queue: the slide becomes null, but neither transitionEnd nor finish is
    // emitted. After an abort the last slide stays.
    if (!signal?.aborted && !skipDissolve) await this.switchTo(null, 'dissolve')
  }

  addPresenter(presenter: Presenter): void {
    presenter.delegate = this
    this.presenters.push(presenter)
  }

  removePresenter(presenter: Presenter): void {
    if (!this.presenters.includes(presenter)) return
    // Splice at index -1 would remove the last presenter, hence the check above for one that was
    // never added.
    this.presenters.splice(this.presenters.indexOf(presenter), 1)
    delete presenter.delegate
  }

  emitEvent(type: string): void {
    if (type === 'stateWillChange' || type === 'stateDidChange') this.emit({ type, slideshow: this })
  }

  presenterDidReceivePointerInteraction(_presenter: Presenter, interaction: PointerInteraction): void {
    // Interactions during a request are dropped, not queued. Presenters get no promise back, so a
    // failure is only logged.
    if (!this.isHandlingRequest) this.handlePointerInteraction(interaction).catch(console.error)
  }

  private async handlePointerInteraction(interaction: PointerInteraction): Promise<unknown> {
    if (interaction.kind === 'hit') return this.handleHit(interaction)
    if (!this.slide || interaction.kind === 'released') return
    // A scroll records the offset that the presenter reports; the other kinds compute a highlight
    // for the box under the pointer. Merging keeps what other boxes already have.
    const change =
      interaction.kind === 'scroll'
        ? { boxes: [{ id: interaction.boxId, scrollOffset: interaction.scrollOffset }] }
        : computeHitBoxStates(this.slide, interaction.boxId, interaction.kind)
    return this.changeSlideState(mergeSlideStates(this.state, change))
  }

  private async handleHit({ boxId, modal, isPlayVideo }: HitInteraction): Promise<unknown> {
    // The order matters: opening or closing a modal comes before the box's own request, so a tap
    // that zooms a picture doesn't also move the deck.
    if (modal?.toggle === 'close') return this.closeModal(modal.contentType)
    if (modal) return boxId !== undefined && this.openModal(modal.contentType, boxId)
    const box = boxId === undefined ? null : findBoxById(this.slide?.boxes ?? [], boxId)
    // A tap to play never moves the deck, even when the box is no image or has no video; it then
    // does nothing.
    if (isPlayVideo) {
      const videoSource = box?.contentType === 'image' && box.videoSource
      return videoSource && this.emit({ type: 'playWebVideo', slideshow: this, request: { videoSource } })
    }
    // A tap beside all boxes, or on one without a request, counts as forward. Requests with a kind
    // move the deck; the others, such as a link, are only told to listeners.
    const request = box?.requestForHit ?? { kind: 'forward' }
    return 'kind' in request ? this.request(request) : this.emit({ type: 'reveal', slideshow: this, request })
  }

  private openModal(contentType: ModalContentType, boxId: string): void {
    for (const presenter of this.presenters) presenter.presentModalDisplay({ contentType }, boxId)
    this.modalType = contentType
    this.emit({ type: 'modalOpened', slideshow: this })
  }

  private async closeModal(contentType: ModalContentType): Promise<void> {
    // The modal counts as open until the last presenter has dismissed it, so requests made while a
    // zoomed image closes are still ignored. It is cleared before the event, so a listener may
    // make a request at once.
    await Promise.all(this.presenters.map(presenter => presenter.dismissModalDisplay(contentType)))
    this.modalType = null
    this.emit({ type: 'modalClosed', slideshow: this })
  }

  private request(request: TransitionRequest): Promise<RequestResult> {
    if (this.isShowingImageZoomDisplay) return Promise.resolve(IGNORED)
    const handle = async () => {
      // Set when the request starts, not when it is queued, and before the first await, so that a
      // second tap right after the first already finds it true.
      this.isHandlingRequest = true
      this.emit({ type: 'transitionStart', slideshow: this, request })
      await this.handleRequest(request)
    }
    return this.requests.enqueue(handle, () => {
      // A listener that throws must not leave the flag set, or pointer interactions would be
      // dropped until another request has ended.
      try {
        this.emit({ type: 'transitionEnd', slideshow: this, request })
      } finally {
        this.isHandlingRequest = false
      }
      this.preloadNextTransition()
      // Going past the closing slide finishes the talk at once only if no ending screen shows;
      // otherwise this comes when that screen is left.
      if (this.isShowingNothing) this.emit({ type: 'finish', slideshow: this })
    })
  }

  private async handleRequest(request: TransitionRequest): Promise<void> {
    // Changes of settings and content come first, since they must also work while the ending
    // screen shows. All other requests go to that screen as long as it is there.
    switch (request.kind) {
      case 'changeSlideSize':
        return this.changeSetting('slideSize', request.slideSize)
      case 'changeAppearance':
        return this.changeSetting('appearanceId', request.appearanceId)
      case 'changeWatermarkDisabled':
        return this.changeSetting('disablesWatermark', request.disabled)
      case 'forceUpdateSlideContent':
        this.deck.forgetContent(request.topicId)
        return this.showRemadeSlide()
    }
    if (this.endingScreen.slideBefore) return this.leaveEndingScreen(request, this.endingScreen.slideBefore)
    // Scrolling goes before leaving: a slide that overflows takes several forward requests, and
    // only the one that finds no further step moves to the next slide.
    const scrollStep = this.slide && computeInSlideScrollState(request, this.slide, this.state)
    if (scrollStep) {
      return this.changeSlideState(mergeSlideStates(this.state, scrollStep), this.inSlideAnimationDurationMultiplier)
    }
    let next: TransitionRequest | null = request
    // The first pass runs the request that was made and each later one a follow-up, which is told
    // apart by identity. From R, forward performs R0, gets a new forward back, performs R1 and
    // then gets null.
    while (next) next = await this.performSlideTransition(next, next !== request)
  }

  /** Answers the request by which the deck then moves on by itself. */
  private async performSlideTransition(
    request: TransitionRequest,
    isAutomatic: boolean,
  ): Promise<TransitionRequest | null> {
    const transition = this.getTransition(request, this.slide)
    // There is nowhere to go: the slide and its state stay as they are, and the request still
    // counts as carried out.
    if (!transition) return null
    const { sourceSlide, targetSlide } = transition
    // When no slide follows, the closing slide leaves and the ending screen comes in at the same
    // time.
    await Promise.all([
      this.performTransition(transition),
      !targetSlide && sourceSlide && this.presentEndingScreen(sourceSlide),
    ])
    // Clears offsets and highlights once the new slide is there. Follow-ups can skip this, as the
    // first move of the chain has already done it.
    if (!isAutomatic) await this.changeSlideState({}, this.restoreSlideDurationMultiplier)
    if (!targetSlide) return null
    // The first move may have landed on a slide that leads into the topic. A second present
    // without viaIntro then goes to the topic itself, and since it lacks that mark it can't
    // repeat. This happens even when automatic moves are disabled.
    if (request.kind === 'present' && request.viaIntro && !findAlias(targetSlide, 'startOfTopic', request.topicId)) {
      return { kind: 'present', topicId: request.topicId }
    }
    const movesOn = !this.disablesAutoTransition && this.computeSlideAutoTransitionFor(request, targetSlide)
    return movesOn ? followUpOf(request) : null
  }

  private async performTransition(transition: Transition): Promise<void> {
    this.isInTransition = true
    try {
      await Promise.all(this.presenters.map(presenter => presenter.performTransition(transition)))
    } finally {
      // Cleared also when a presenter fails. The line that sets the new slide is then not reached,
      // so the old one stays current and the next request starts from it.
      this.isInTransition = false
    }
    this.slide = transition.targetSlide
  }

  /** A transition without the slides' own animations. */
  private switchTo(targetSlide: Slide | null, effect: Extract<TransitionEffect, 'none' | 'dissolve'>): Promise<void> {
    const { baseDuration, slide: sourceSlide } = this
    const duration = effect === 'none' || this.disablesAnimations ? 0 : baseDuration
    return this.performTransition({ effect, duration, baseDuration, sourceSlide, targetSlide })
  }

  private async changeSlideState(state: SlideState, durationMultiplier = 0): Promise<void> {
    // Without a multiplier the change is immediate, as for pointer feedback. A multiplier of 1
    // gives 400 ms, or 0 when animations are disabled.
    const duration = this.disablesAnimations ? 0 : this.baseDuration * durationMultiplier
    this.emitEvent('stateWillChange')
    // The state changes between the two events, so a listener to stateWillChange still reads the
    // old one. Presenters that read it back during their animation get the new one.
    this.state = state
    const options = { duration, easing: 'easeInOutCubic' }
    await Promise.all(this.presenters.map(presenter => presenter.performStateChange(state, options)))
    this.emitEvent('stateDidChange')
  }

  private async changeSetting<Name extends keyof DeckSettings>(name: Name, value: DeckSettings[Name]): Promise<void> {
    // Sizes are compared as objects: a new size with equal numbers counts as a change and remakes
    // the slides.
    if (value === this.deck.settings[name]) return
    this.deck.changeSettings({ [name]: value })
    await this.showRemadeSlide()
  }

  /** After the deck has forgotten its slides, the one that shows gives way to what it has become. */
  private async showRemadeSlide(): Promise<void> {
    this.endingScreen.forgetContent()
    const { slideBefore } = this.endingScreen
    // The slide kept for going back must be the remade one, too. If it can't be found again the
    // old one is kept, as the ending screen hides it anyway.
    if (slideBefore) return this.presentEndingScreen(this.deck.findAgain(slideBefore) ?? slideBefore)
    if (!this.slide) return
    const remade = this.deck.findAgain(this.slide)
    if (!remade) throw new Error('Failed to find the target slide after changing slide theme.')
    await this.switchTo(remade, 'dissolve')
    // The state was laid over the old slide, so it is dropped instead of being carried over to the
    // remade one.
    await this.changeSlideState({})
  }

  private presentEndingScreen(slideBefore: Slide): Promise<void> {
    const duration = this.baseDuration * this.presentEndingScreenDurationMultiplier
    return this.endingScreen.present(slideBefore, { duration })
  }

  private async leaveEndingScreen({ kind }: TransitionRequest, slideBefore: Slide): Promise<void> {
    // Forward fades the screen out and leaves nothing, which finishes the talk. Backward takes it
    // away at once and puts the slide before it back without an effect. Other kinds leave the
    // screen standing.
    if (kind === 'forward') {
      const duration = this.baseDuration * this.dismissEndingScreenDurationMultiplier
      await this.endingScreen.dismiss({ animated: true, duration })
    } else if (kind === 'backward') {
      await this.endingScreen.dismiss({ animated: false, duration: 0 })
      await this.switchTo(this.deck.findAgain(slideBefore), 'none')
    }
  }

  private preloadNextTransition(): void {
    const preload = async () => {
      // Forward is taken as the likely next move. Before the first slide there is nothing to
      // preload.
      const transition = this.slide && this.getTransition({ kind: 'forward' }, this.slide)
      if (!transition) return
      if (!transition.targetSlide && this.contentProvider.getEndingScreenContent) await this.endingScreen.loadContent()
      else await Promise.all(this.presenters.map(presenter => presenter.preloadTransition?.(transition)))
    }
    // Nobody waits for the preloading, so a failure is logged and the request that has just ended
    // isn't affected.
    preload().catch(console.error)
  }
}

function deckSettingsOf({ slideSize, ...options }: SlideshowOptions): DeckSettings {
  // A ratio wins over the size as given. Without one, a size object is used as it is, and anything
  // else falls back to the default size.
  const ratio = sanitySlideSizeId(slideSize)
  const ownSize = typeof slideSize === 'object' ? slideSize : null
  return {
    slideSize: ratio ? SLIDE_SIZES[ratio] : (ownSize ?? DEFAULT_SLIDE_SIZE),
    appearanceId: options.slideTheme ?? 'default',
    disablesWatermark: options.disablesWatermark ?? false,
    preferredLanguage: options.preferredLanguage ?? 'en',
    listSlideDelivery: options.listSlideDelivery ?? 'one-by-one-drill-in',
  }
}

/**
 * Moves that the deck makes by itself keep the direction but not the speed: after fastBackward it
 * goes on with plain backward steps, so it can rest at the first slide that is fit for it.
 */
function followUpOf(request: TransitionRequest): TransitionRequest {
  return { kind: goesBackward(request) ? 'backward' : 'forward' }
}
