/*
 * Loads the ending picture and has all presenters show or dismiss it together. The content is kept
 * between showings, and slideBefore tells whether the screen is up.
 */
import type { AppearanceTheme, EndingScreenContent } from '../../slides/content/topicContentProvider'
import type { Slide } from '../../slides/records/slide'
import type { SlideDeck } from './order/slideDeck'
import type { EndingScreenOptions, Presenter } from './presenter'

/** The picture that stays after the last slide, where the provider has one and a presenter can show it. */
export class EndingScreen {
  /** The slide that was left for it; null while it doesn't show. */
  slideBefore: Slide | null = null
  isInTransition = false
  /**
   * Null also when the provider has none, so the next load asks again.
   */
  private content: EndingScreenContent | null = null

  constructor(
    private readonly deck: SlideDeck,
    private readonly presenters: readonly Presenter[],
  ) {}

  async loadContent(): Promise<EndingScreenContent | null> {
    this.content ??= (await this.deck.contentProvider.getEndingScreenContent?.(this.appearanceTheme)) ?? null
    return this.content
  }

  /**
   * Content is requested for the theme's background, so a new theme needs a new request.
   */
  forgetContent(): void {
    this.content = null
  }

  async present(slideBefore: Slide, options: EndingScreenOptions): Promise<void> {
    // Nothing is loaded when no presenter could show it.
    const content = this.presenters.some(presenter => presenter.presentEndingScreen) && (await this.loadContent())
    if (!content) return
    // Set before playing, so that it is known during the transition.
    this.slideBefore = slideBefore
    const epilogue = slideBefore.type === 'epilogue' ? slideBefore : undefined
    const { slideSize } = this.deck.settings
    const { background } = this.appearanceTheme.map
    await this.play(presenter => presenter.presentEndingScreen?.(content, slideSize, epilogue, background, options))
  }

  async dismiss(options: EndingScreenOptions): Promise<void> {
    await this.play(presenter => presenter.dismissEndingScreen?.(options))
    // Cleared only once all presenters are done; if one fails, it stays set.
    this.slideBefore = null
  }

  private get appearanceTheme(): AppearanceTheme {
    return { map: { background: this.deck.theme.slideStyles.slide.backgroundColor } }
  }

  private async play(perform: (presenter: Presenter) => Promise<void> | undefined): Promise<void> {
    this.isInTransition = true
    try {
      // Presenters without the method return undefined, which counts as done.
      await Promise.all(this.presenters.map(perform))
    } finally {
      this.isInTransition = false
    }
  }
}
