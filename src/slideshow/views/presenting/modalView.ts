/*
 * Builds a cover over the slide with one content element on it and, on request, a close button.
 * The owner calls update() and connect(), then present(), which animates cover and content from
 * their dismissed look to their presented look; dismiss() runs the way back. Clicks reach the
 * owner through callbacks registered with on(). The modal doesn't close itself on a click, and
 * taking it out of the page is left to the owner.
 */
import type { Point } from '../../../basics/geometry/point'
import type { Size } from '../../../basics/geometry/size'
import { slideSizeKeyOf } from '../../../slides/records/slideGeometry'
import { parseHexColor } from '../../../toolkit/color/colorMath'
import { blackColor } from '../../../toolkit/color/rgba'
import { AnimationTransaction, animateChanges } from '../animation/animationTransaction'
import { closeButtonImage } from '../buttonImages'
import { AT_ORIGIN, makeElement, setStyles, sizeStylesOf } from '../elements'
import { View, type ViewOptions } from '../view'

/** The content is scaled about its centre. */
export interface ContentTransform {
  readonly scale: number
  readonly translate: Point
}

export interface ModalOptions extends ViewOptions {
  /** Placed by the caller; it belongs to the modal from now on. */
  readonly contentEl: HTMLElement
  /**
   * Without a transform for a phase, the content keeps its current one and only the cover changes.
   */
  readonly contentTransformBeforePresent?: ContentTransform
  readonly contentTransformAfterPresent?: ContentTransform
  readonly containerSize: Size
  /** Hexadecimal. */
  readonly slideBackgroundColor?: string
  readonly showCloseButton?: boolean
}

type ModalEvent = 'containerClicked' | 'closeButtonClicked'

const COVER_ALPHA = { dismissed: 0.01, presented: 0.2 }

/** Dims the slide and brings one element to the fore. It is presented and dismissed once. */
export class ModalView extends View<HTMLDivElement> {
  /**
   * Set after super() returns, as is options. createViewElement() reads both, so the element must
   * not be built within the base constructor.
   */
  private readonly closeButton = makeElement('img', {
    position: 'absolute',
    top: '20px',
    right: '25px',
    cursor: 'pointer',
  })
  private readonly isDark: boolean
  private isCloseButtonHovered = false
  private callbacks: readonly { readonly name: ModalEvent; readonly callback: () => void }[] = []

  constructor(private readonly options: ModalOptions) {
    super(options)
    const { r, g, b } = parseHexColor(options.slideBackgroundColor ?? '') ?? blackColor()
    // A weighted brightness against half of 255: g alone at 255 gives 182.4, a light slide, while
    // r alone gives 54.2, a dark one. When the parser yields nothing, black counts as dark.
    this.isDark = 0.2126 * r + 0.7152 * g + 0.0722 * b < 127.5
  }

  override update(): void {
    const { containerSize } = this.options
    const side = ['3:4', '9:16'].includes(slideSizeKeyOf(containerSize) ?? '') ? 50 : 30
    setStyles(this.el, sizeStylesOf(containerSize))
    setStyles(this.closeButton, sizeStylesOf({ width: side, height: side }))
    this.closeButton.src = closeButtonImage(
      `${this.isDark ? 'dark' : 'light'}${this.isCloseButtonHovered ? 'Hovered' : ''}`,
    )
  }

  override connect(): void {
    super.connect()
    const reportAs = (name: ModalEvent) => (click: MouseEvent) => {
      // Otherwise a click on the button would bubble to this.el and be reported as
      // containerClicked too, and then reach the presentation view as a hit on the slide.
      click.stopPropagation()
      this.emit(name)
    }
    const setHovered = (isHovered: boolean) => () => {
      this.isCloseButtonHovered = isHovered
      this.update()
    }
    this.listen(this.el, 'click', reportAs('containerClicked'))
    this.listen(this.closeButton, 'click', reportAs('closeButtonClicked'))
    this.listen(this.closeButton, 'mouseenter', setHovered(true))
    this.listen(this.closeButton, 'mouseleave', setHovered(false))
  }

  on(name: ModalEvent, callback: () => void): void {
    // The list is replaced, not changed, so a callback that calls on() or off() doesn't disturb an
    // emit() in progress.
    this.callbacks = [...this.callbacks, { name, callback }]
  }

  off(name: ModalEvent, callback: () => void): void {
    this.callbacks = this.callbacks.filter(entry => entry.name !== name || entry.callback !== callback)
  }

  emit(name: ModalEvent): void {
    for (const entry of this.callbacks) if (entry.name === name) entry.callback()
  }

  present(duration: number): Promise<void> {
    // Set outside the animated block, so that the animation has this look to start from.
    this.showDismissed()
    return animateChanges({ duration, easing: 'easeInCubic' }, () =>
      this.show(COVER_ALPHA.presented, this.options.contentTransformAfterPresent),
    )
  }

  async dismiss(duration: number): Promise<void> {
    this.closeButton.remove()
    // A duration of 0 changes no styles, since the owner removes the element right afterwards.
    if (duration > 0) await animateChanges({ duration, easing: 'easeOutCubic' }, () => this.showDismissed())
  }

  setContainerBackgroundColor(backgroundColor: string): void {
    AnimationTransaction.perform(this.el, { backgroundColor })
  }

  setContentElTransform(transform: ContentTransform): void {
    AnimationTransaction.perform(this.options.contentEl, { transform: [transform] })
  }

  protected createViewElement(): HTMLDivElement {
    const { contentEl, showCloseButton } = this.options
    // The button comes after the content, so it is painted above it.
    const el = makeElement('div', AT_ORIGIN, contentEl, ...(showCloseButton ? [this.closeButton] : []))
    el.className = 'muffin-view-modal'
    return el
  }

  private showDismissed(): void {
    this.show(COVER_ALPHA.dismissed, this.options.contentTransformBeforePresent)
  }

  private show(coverAlpha: number, transform: ContentTransform | undefined): void {
    this.setContainerBackgroundColor(`rgba(${this.isDark ? '0,0,0' : '255,255,255'},${coverAlpha})`)
    if (transform) this.setContentElTransform(transform)
  }
}
