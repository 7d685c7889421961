import type { Point } from '../../../basics/geometry/point'
import type { BackgroundColorBrickBox, BackgroundShapeBox } from '../../../slides/records/box'
import { decomposeTransformList } from '../../../slides/records/transformList'
import { AnimationTransaction } from '../animation/animationTransaction'
import { isTweening, setValues, Timeline } from '../animation/tweenEngine'
import { clipByPath, makeDrawing } from '../drawings'
import { AT_ORIGIN, makeElement, placeAt, setStyles, UNSELECTABLE } from '../elements'
import { BoxView } from './boxView'

/** A bouncing shape grows by this many slide units and shrinks back. */
const BOUNCE = { growth: 25, duration: 2000, easing: 'easeInQuart' }

/** A drawing of the theme. Its markup gives its size and its transform its place. */
export class BackgroundShapeBoxView extends BoxView<BackgroundShapeBox, SVGSVGElement> {
  protected readonly className = 'muffin-view-background-shape'
  private bounce: Timeline | null = null

  get pathEl(): Element | null {
    return this.el.firstElementChild
  }

  override update(): void {
    this.beginUpdate()
    const { box, el } = this
    setStyles(el, { stroke: box.strokeColor ?? 'transparent', fill: box.fillColor ?? 'transparent' })
    this.updateStyle(this.state, 'opacity', (opacity = 1) => AnimationTransaction.perform(el, { opacity }))
    // A launch or a bounce goes on undisturbed by the updates that the slide's own animations bring.
    if (isTweening(el)) return
    const { translate, rotate, scale } = decomposeTransformList(box.transform)
    setValues(el, { translateX: translate.x, translateY: translate.y, rotate, scaleX: scale.x, scaleY: scale.y })
  }

  override connect(): void {
    super.connect()
    if (this.box.privilegedAnimation !== 'bouncing' || this.bounce) return
    const [rest, peak] = [this.scaleAt(0), this.scaleAt(1)]
    this.bounce = new Timeline(BOUNCE)
    this.bounce.add(this.el, { scaleX: [rest.x, peak.x], scaleY: [rest.y, peak.y] }, { returns: true })
    void this.bounce.play()
  }

  override disconnect(): void {
    this.bounce?.stop()
    super.disconnect()
  }

  /** The scale so many milliseconds after the view was connected: where a stand-in must arrive. */
  scaleAfter(time: number): Point {
    const progress = this.bounce ? Math.max(1 - Math.abs(time / BOUNCE.duration - 1), 0) : 0
    // The fourth power is the bounce's easing.
    return this.scaleAt(progress ** 4)
  }

  private scaleAt(swing: number): Point {
    const { scale } = decomposeTransformList(this.box.transform)
    const grown = (factor: number, length: number) => factor + (swing && (swing * BOUNCE.growth) / (length * factor))
    return { x: grown(scale.x, this.box.bounds.width), y: grown(scale.y, this.box.bounds.height) }
  }

  protected createViewElement(): SVGSVGElement {
    const { content, clipPath } = this.box
    const el = makeDrawing(content)
    setStyles(el, { ...AT_ORIGIN, display: 'block', transformOrigin: '50% 50%', pointerEvents: 'none' })
    if (clipPath && el.firstElementChild) clipByPath(el, el.firstElementChild, clipPath)
    return el
  }
}

/** A colored rectangle of the theme. States don't change it. */
export class BackgroundColorBrickBoxView extends BoxView<BackgroundColorBrickBox, HTMLDivElement> {
  protected readonly className = 'muffin-view-background-color-brick'

  override update(): void {
    this.beginUpdate()
    placeAt(this.el, this.box.bounds)
    this.el.style.backgroundColor = this.box.color ?? 'transparent'
  }

  protected createViewElement(): HTMLDivElement {
    return makeElement('div', { position: 'absolute', opacity: '1', ...UNSELECTABLE })
  }
}
