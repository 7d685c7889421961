/*
 * Shows the picture that follows the last slide and, on top of it, the closing slide if there is
 * one. The public fields take effect at the next update, which resets the element, places the
 * picture and builds the slide's view. That update has to come before present, which looks for the
 * slide's view to decide what to animate. The thumbnail's place is computed apart from the
 * animation that moves the slide there.
 */
import type { Point } from '../../../basics/geometry/point'
import type { Size } from '../../../basics/geometry/size'
import type { EndingScreenContent } from '../../../slides/content/topicContentProvider'
import type { Slide } from '../../../slides/records/slide'
import { slideSizeKeyOf } from '../../../slides/records/slideGeometry'
import { AnimationTransaction, animateChanges } from '../animation/animationTransaction'
import { setValues } from '../animation/tweenEngine'
import { makeDrawing } from '../drawings'
import { AT_ORIGIN, makeElement, placeAt, setStyles, sizeStylesOf } from '../elements'
import { SlideView } from '../slideView'
import { View, type ViewOptions } from '../view'

const THUMBNAIL_MARGIN = 30

/** A picture after the last slide. The closing slide shrinks into its top right corner. */
export class EndingScreenView extends View<HTMLDivElement> {
  size: Size
  content: EndingScreenContent | null = null
  epilogueSlide: Slide | null = null
  showMinimizedEpilogueSlide = true
  backgroundColor: string | undefined
  private picture: { readonly markup: string; readonly el: SVGSVGElement } | null = null
  /**
   * The container is kept from update to update, while the slide's view in it is made anew each
   * time.
   */
  private epilogue: { readonly container: HTMLElement; readonly view: SlideView } | null = null

  constructor(options: ViewOptions & { readonly size: Size }) {
    super(options)
    this.size = options.size
  }

  override update(): void {
    setStyles(this.el, { ...sizeStylesOf(this.size), backgroundColor: this.backgroundColor ?? '' })
    // Puts back the opacity and scale that present and dismiss change, so that the screen can be
    // shown again.
    setValues(this.el, { opacity: 1, scaleX: 1, scaleY: 1 })
    this.updatePicture()
    if (this.epilogueSlide) this.showEpilogue(this.epilogueSlide)
  }

  override disconnect(): void {
    // The slide's view is made without a superview, so it is disconnected by hand.
    this.epilogue?.view.disconnect()
    super.disconnect()
  }

  present(duration: number): Promise<void> {
    return animateChanges({ duration, easing: 'easeInOutCubic' }, () => {
      if (!this.epilogue) {
        this.setOpacity(0)
        this.setScale(1.3)
      } else if (this.showMinimizedEpilogueSlide) this.minimizeEpilogueSlide()
    })
  }

  dismiss(duration: number): Promise<void> {
    return animateChanges({ duration }, () => this.setOpacity(0))
  }

  setOpacity(opacity: number): void {
    AnimationTransaction.perform(this.el, { opacity })
  }

  setScale(scale: number): void {
    AnimationTransaction.perform(this.el, { transform: [{ scale }] })
  }

  minimizeEpilogueSlide(): void {
    if (!this.epilogue) return
    const { container, view } = this.epilogue
    const { width, height } = this.size
    const { scale, translate } = this.computeMinimizedEpilogueSlideTransform()
    setStyles(container, {
      border: '1px solid #FFFFFF25',
      borderRadius: '14px',
      boxShadow: '0px 0px 1px 0px #00000026, 0px 0px 1.5px 0px #00000015, 0px 0px 30px 0px #00000012',
      overflow: 'hidden',
    })
    // Writes the start of the animation, since a new container has no width or height of its own
    // to shrink from.
    setValues(container, { width, height, translateX: 0, translateY: 0 })
    // The container shrinks by width and height, as a scale would shrink its border and rounded
    // corners too. The slide inside is scaled by the same factor, and as both have their origin at
    // the top left, it goes on filling the container.
    AnimationTransaction.perform(container, {
      width: width * scale,
      height: height * scale,
      transform: [{ translate }],
    })
    AnimationTransaction.perform(view.el, { transform: [{ scale }] })
  }

  /**
   * The thumbnail keeps the same margin to the top and to the right. On a screen of 1920 by 1080
   * with a scale of 0.2 it is 384 wide, which puts it at x = 1920 - 384 - 30 = 1506 and y = 30.
   */
  computeMinimizedEpilogueSlideTransform(): { readonly scale: number; readonly translate: Point } {
    const { width } = this.size
    const scale = slideSizeKeyOf(this.size) === '4:3' ? 0.233 : 0.2
    return { scale, translate: { x: width - width * scale - THUMBNAIL_MARGIN, y: THUMBNAIL_MARGIN } }
  }

  protected createViewElement(): HTMLDivElement {
    return makeElement('div', { ...AT_ORIGIN, transformOrigin: 'center center', willChange: 'transform, opacity' })
  }

  private updatePicture(): void {
    const { content, size } = this
    // The drawing is kept while its markup stays the same. When the content is gone, the old
    // drawing is removed and the field becomes null.
    if (this.picture?.markup !== content?.svgString) {
      this.picture?.el.remove()
      this.picture = content && { markup: content.svgString, el: makeDrawing(content.svgString) }
    }
    if (!content || !this.picture) return
    // The smaller ratio lets the whole picture fit. Content of 1600 by 1200 on a screen of 1920 by
    // 1080 has the ratios 1.2 and 0.9, so it becomes 1440 by 1080 and starts at x = 240.
    const factor = Math.min(size.width / content.width, size.height / content.height)
    const [width, height] = [Math.floor(content.width * factor), Math.floor(content.height * factor)]
    this.picture.el.style.position = 'absolute'
    placeAt(this.picture.el, { x: (size.width - width) / 2, y: (size.height - height) / 2, width, height })
    // Being first among the children, the picture is painted below the closing slide.
    this.el.prepend(this.picture.el)
  }

  private showEpilogue(slide: Slide): void {
    const container = this.epilogue?.container ?? makeElement('div', { ...AT_ORIGIN, transformOrigin: '0% 0%' })
    // The old view is disconnected before its element is replaced below.
    this.epilogue?.view.disconnect()
    const view = new SlideView()
    view.slide = slide
    view.el.style.transformOrigin = '0% 0%'
    container.replaceChildren(view.el)
    this.el.append(container)
    view.connect()
    view.update()
    this.epilogue = { container, view }
  }
}
