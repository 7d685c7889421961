/*
 * Draws a slide and the state laid over it into two stacked layers, with the hit regions between
 * them. An update sets sizes, then the values that concern the whole slide, then reconciles the
 * box views of both layers, and last fetches the hit regions from the nearest view above that has
 * a presentation state. Setting `slide` or `slideState` changes nothing on the page until `update`
 * runs. Box views are reused between updates, so they can glide from their old look to the new
 * one.
 */
import type { BoxId } from '../../slides/records/box'
import type { Slide } from '../../slides/records/slide'
import { edgesOverlap } from '../../slides/records/slideGeometry'
import type { SlideState, SlideWideValues } from '../../slides/records/slideState'
import { cssPx } from '../../toolkit/svg/cssText'
import { AnimationTransaction } from './animation/animationTransaction'
import { Timeline } from './animation/tweenEngine'
import { type BoxView, boxViewsById, walkBoxViews } from './boxes/boxView'
import { GroupBoxView } from './boxes/groupBoxView'
import { makeBoxView } from './boxes/makeBoxView'
import { reconcileBoxViews } from './boxes/reconciliation'
import { AT_ORIGIN, blurBehind, makeElement, setStyles, sizeStylesOf, UNSELECTABLE } from './elements'
import type { HitRegion } from './presenting/presentationState'
import { findResponder, View } from './view'

const HIT_REGION_FILL = 'rgba(0,0,0,0.5)'

/** Shows one slide under one state, in slide units: a background layer, the hit regions, and a content layer. */
export class SlideView extends View<HTMLDivElement> {
  /** `update` must follow a change, as for `slideState`. */
  slide: Slide | null = null
  slideState: SlideState = {}
  readonly backgroundEl = makeElement('div', AT_ORIGIN)
  readonly contentEl = makeElement('div', AT_ORIGIN)
  boxViews: readonly BoxView[] = []
  backgroundBoxViews: readonly BoxView[] = []
  hitRegionEls: readonly HTMLElement[] = []
  /**
   * The values last applied, which may be undefined where neither state nor slide gives one.
   */
  private rendered: SlideWideValues = {}

  /** "auto" stands in the flow of the page; "manual" lies on top of what else is in its parent. */
  get positionMode(): 'auto' | 'manual' {
    return this.el.style.position === 'absolute' ? 'manual' : 'auto'
  }

  set positionMode(mode: 'auto' | 'manual') {
    this.el.style.position = mode === 'manual' ? 'absolute' : 'relative'
  }

  get contentClipPath(): string {
    return this.slide?.contentClipPath ?? 'none'
  }

  override update(): void {
    // Reading `el` creates it on first use and puts the content layer into it. `updateHitRegions`
    // relies on that, as `before` does nothing on an element without a parent.
    const { slide, el, backgroundEl, contentEl } = this
    const size = sizeStylesOf(slide ?? { width: 1, height: 1 })
    for (const element of [el, backgroundEl, contentEl]) setStyles(element, size)
    contentEl.style.clipPath = this.contentClipPath

    // The default values bring an element back when a state goes: after an opacity of 0.5 the
    // value is undefined again, and 1 is applied.
    this.updateValue('opacity', (opacity = 1) => AnimationTransaction.perform(el, { opacity }))
    this.updateValue('backgroundOpacity', (opacity = 1) => AnimationTransaction.perform(backgroundEl, { opacity }))
    this.updateValue('backgroundColor', (backgroundColor = 'transparent') =>
      AnimationTransaction.perform(backgroundEl, { backgroundColor }),
    )

    const { boxes = [], backgroundBoxes = [] } = slide ?? {}
    this.boxViews = reconcileBoxViews(this, contentEl, this.boxViews, boxes, makeBoxView)
    this.backgroundBoxViews = reconcileBoxViews(
      this,
      backgroundEl,
      this.backgroundBoxViews,
      backgroundBoxes,
      makeBoxView,
    )
    // This view has no `presentationState` of its own, so the search goes on to its superviews. A
    // view without any, such as a clone, shows no regions.
    this.updateHitRegions(findResponder(this, 'presentationState')?.presentationState.hitRegions ?? [])
  }

  override connect(): void {
    super.connect()
    for (const view of this.boxViews) view.connect()
  }

  override disconnect(): void {
    // Covers both layers, while `connect` goes through the content views alone.
    for (const view of [...this.boxViews, ...this.backgroundBoxViews]) view.disconnect()
    super.disconnect()
  }

  /** To be called when the content has been put into the page after its update, or moved: groups scroll again. */
  didEnterDocument(): void {
    for (const view of this.boxViews) view.didEnterDocument()
  }

  /** Like the two below, it looks at the content layer alone. */
  getBoxViewById(id: BoxId): BoxView | null {
    return this.findBoxView(view => view.box.id === id)
  }

  findBoxView(test: (view: BoxView) => boolean): BoxView | null {
    for (const view of walkBoxViews(this.boxViews)) if (test(view)) return view
    return null
  }

  forEachBoxView(visit: (view: BoxView) => void): void {
    for (const view of walkBoxViews(this.boxViews)) visit(view)
  }

  /** A view of the same slide without any state, but scrolled like this one. */
  clone(): SlideView {
    const clone = new SlideView()
    clone.slide = this.slide
    clone.update()
    const originals = boxViewsById(this.boxViews)
    // Offsets are matched by box id, because the clone has views of its own. A group without a
    // counterpart keeps the offset it was made with.
    clone.forEachBoxView(view => {
      const original = originals.get(view.box.id)
      if (view instanceof GroupBoxView && original instanceof GroupBoxView) view.scrollOffset = original.scrollOffset
    })
    return clone
  }

  /** Presses the box and its hit region in. */
  enterHitRegionActiveEffect(boxView: BoxView, duration = 200): Promise<void> {
    const fill = this.slide?.hitRegionActiveFillColor ?? 'rgba(196, 196, 196, 0.3)'
    return this.animateHitRegion(boxView, fill, 0.97, duration)
  }

  cancelHitRegionActiveEffect(boxView: BoxView, duration = 100): Promise<void> {
    return this.animateHitRegion(boxView, this.slide?.hitRegionFillColor ?? HIT_REGION_FILL, 1, duration)
  }

  protected createViewElement(): HTMLDivElement {
    // The layers are fields of this class and exist by now only because the element is made on
    // first use, not in the constructor of `View`. Later children lie on top, so the background
    // comes first.
    return makeElement('div', { position: 'relative', overflow: 'hidden' }, this.backgroundEl, this.contentEl)
  }

  private valueOfSlide<Name extends keyof SlideWideValues>(name: Name): SlideWideValues[Name] {
    const own: SlideWideValues = this.slide ?? {}
    // Only null and undefined fall through to the slide; an opacity of 0 in the state counts.
    return this.slideState[name] ?? own[name]
  }

  private updateValue<Name extends keyof SlideWideValues>(name: Name, apply: (value: SlideWideValues[Name]) => void) {
    const value = this.valueOfSlide(name)
    // An unchanged value must not reach `apply`, which could start an animation for nothing. On
    // the first update a value given nowhere is skipped too, as nothing has been rendered yet.
    if (value === this.rendered[name]) return
    apply(value)
    this.rendered = { ...this.rendered, [name]: value }
  }

  private updateHitRegions(regions: readonly HitRegion[]): void {
    // A single region keeps its element, so that a change of its opacity fades.
    if (regions.length !== 1 || this.hitRegionEls.length !== 1) {
      for (const element of this.hitRegionEls) element.remove()
      this.hitRegionEls = regions.map(makeHitRegionElement)
      // Placed just before the content, so the regions lie over the background and under the
      // boxes. Going from one region to two, or to none, replaces all elements; from one to one
      // reaches only the styles below.
      this.contentEl.before(...this.hitRegionEls)
    }
    regions.forEach((region, index) => {
      setStyles(this.hitRegionEls[index]!, {
        opacity: String(region.opacity),
        backgroundColor: this.valueOfSlide('hitRegionFillColor') ?? HIT_REGION_FILL,
        borderRadius: cssPx(this.valueOfSlide('hitRegionCornerRadius')),
        borderWidth: cssPx(this.valueOfSlide('hitRegionLineWidth')),
        borderColor: this.valueOfSlide('hitRegionStrokeColor') ?? 'rgba(0,0,0,0.6)',
        boxShadow: this.valueOfSlide('hitRegionBoxShadow') ?? 'none',
        transform: `translate(${cssPx(region.x)}, ${cssPx(region.y)})`,
        ...sizeStylesOf(region),
      })
    })
  }

  /**
   * Regions carry no box id, so the one to animate is found by where it lies: the first whose
   * rectangle on the screen overlaps that of the box. If there is none, the box isn't scaled
   * either, and the promise resolves at once.
   */
  private async animateHitRegion(boxView: BoxView, backgroundColor: string, scale: number, duration: number) {
    const boxEdges = boxView.el.getBoundingClientRect()
    const region = this.hitRegionEls.find(element => edgesOverlap(element.getBoundingClientRect(), boxEdges))
    if (!region) return
    const timeline = new Timeline({ duration, easing: 'easeOutQuad' })
    await timeline.add(region, { backgroundColor, scale }).add(boxView.el, { scale }).play()
  }
}

function makeHitRegionElement(): HTMLElement {
  // The border counts within the size of the region, and pointer events pass through to what lies
  // below. The transition covers opacity alone, so a kept element jumps to a new place without
  // gliding.
  const element = makeElement('div', {
    ...AT_ORIGIN,
    ...UNSELECTABLE,
    boxSizing: 'border-box',
    borderStyle: 'solid',
    transition: 'opacity 0.15s ease-in-out',
    pointerEvents: 'none',
    opacity: '0',
  })
  element.className = 'muffin-view-hit-region'
  blurBehind(element, 20)
  return element
}
