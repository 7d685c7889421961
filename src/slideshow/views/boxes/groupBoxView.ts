/*
 * Shows a group as two nested elements, a clip that scrolls and a content element that holds the
 * children's elements. An update reconciles the child views with the box's children, sizes both
 * elements and then moves to the offset that the state or the box asks for. The rounded offset
 * recorded here is shared: tweens write it through the setter, scrolling by hand writes it from
 * the scroll event, and the fader mask is computed from it.
 */
import type { GroupBox } from '../../../slides/records/box'
import { cssPx } from '../../../toolkit/svg/cssText'
import { scrollExtentOf } from '../../deck/groupScrolling'
import { AnimationTransaction } from '../animation/animationTransaction'
import { makeElement, setMaskImage, setStyles, sizeStylesOf } from '../elements'
import { findResponder } from '../view'
import { BoxView, type BoxViewOptions } from './boxView'
import { type BoxViewMaker, reconcileBoxViews } from './reconciliation'
import { scrollFaderMask } from './scrollFader'

/** Holds the views of a group's children, and clips and scrolls them. */
export class GroupBoxView extends BoxView<GroupBox, HTMLDivElement> {
  protected readonly className = 'muffin-view-group'
  private readonly contentEl = makeElement('div', { position: 'relative' })
  /** The element that scrolls. */
  private readonly clipEl = makeElement('div', { position: 'relative', width: '100%' }, this.contentEl)
  private children: readonly BoxView[] = []
  private renderedOffset = 0
  private lastMaskImage = ''

  constructor(
    options: BoxViewOptions<GroupBox>,
    private readonly makeBoxView: BoxViewMaker,
  ) {
    super(options)
  }

  override get subviews(): readonly BoxView[] {
    return this.children
  }

  /** In whole slide units. Tweens write it. */
  get scrollOffset(): number {
    return this.renderedOffset
  }

  /**
   * Compares after rounding, since tweens pass fractions: from 10, an offset of 10.4 changes
   * nothing and 10.6 scrolls to 11. The offset is recorded before the element scrolls, so the
   * scroll event that follows finds no jump to report.
   */
  set scrollOffset(offset: number) {
    if (Math.round(offset) === this.renderedOffset) return
    this.renderedOffset = Math.round(offset)
    this.scrollClip()
    this.updateMask()
  }

  override update(): void {
    super.update()
    const { box } = this
    this.children = reconcileBoxViews(this, this.contentEl, this.children, box.children, this.makeBoxView)
    setStyles(this.clipEl, { height: cssPx(box.bounds.height), overflow: this.clipOverflow })
    setStyles(this.contentEl, sizeStylesOf({ width: box.contentWidth, height: box.contentHeight }))
    // The state wins over the box. The target is rounded like the recorded offset, as a fraction
    // would never equal it and would start a transaction at every update.
    const scrollOffset = Math.round(this.state.scrollOffset ?? box.scrollOffset ?? 0)
    if (scrollOffset !== this.renderedOffset) AnimationTransaction.perform(this, { scrollOffset })
    // The setter renews the mask only with a new offset, but a new box can change the extent or
    // the fader at the same one.
    this.updateMask()
  }

  override connect(): void {
    super.connect()
    for (const view of this.children) view.connect()
  }

  override disconnect(): void {
    for (const view of this.children) view.disconnect()
    super.disconnect()
  }

  override didEnterDocument(): void {
    // An element loses its scroll position when it is taken out of the document or moved within
    // it, so the recorded one is written back.
    if (this.renderedOffset !== 0) this.scrollClip()
    for (const view of this.children) view.didEnterDocument()
  }

  /** The group's fader as a mask for an element that covers its visible part. */
  computeMaskImage(): string {
    // The start is 0 because the element to be masked does not scroll. The content element does,
    // so updateMask passes the offset as the start: at offset 50, a viewport of 200 spans 50 to
    // 250 in the content.
    return scrollFaderMask(this.box, this.renderedOffset, 0)
  }

  protected override get takesPointer(): boolean {
    return super.takesPointer && this.box.mouseInteraction !== false
  }

  protected createViewElement(): HTMLDivElement {
    this.clipEl.className = 'muffin-view-group-clip'
    this.clipEl.addEventListener('wheel', event => event.stopPropagation(), { passive: true })
    this.clipEl.addEventListener('scroll', event => {
      event.stopPropagation()
      this.onScrollUpdate()
    })
    return makeElement('div', { position: 'absolute' }, this.clipEl)
  }

  /** Only the presenter scrolls by hand. */
  private get clipOverflow(): string {
    const { overflow = 'hidden' } = this.box
    if (overflow !== 'scroll') return overflow
    if (!scrollExtentOf(this.box)) return 'visible'
    // Hidden overflow can still be scrolled by script, so the recorded offset takes effect for the
    // guests too.
    return this.isInPresenterPerspective ? 'scroll' : 'hidden'
  }

  private scrollClip(): void {
    const axis = scrollExtentOf(this.box)?.axis
    if (axis) this.clipEl[axis === 'y' ? 'scrollTop' : 'scrollLeft'] = this.renderedOffset
  }

  /** The view's own scrolling is on record already, so only that by hand is reported. */
  private onScrollUpdate(): void {
    const previous = this.renderedOffset
    const isVertical = scrollExtentOf(this.box)?.axis === 'y'
    this.renderedOffset = Math.round(isVertical ? this.clipEl.scrollTop : this.clipEl.scrollLeft)
    this.updateMask()
    // A change of one unit is let pass as rounding: with 120 recorded, reading 121 stays silent
    // and 123 is reported.
    if (!this.connected || Math.abs(this.renderedOffset - previous) <= 1) return
    findResponder(this, 'groupViewDidGetScrolled')?.groupViewDidGetScrolled(this)
  }

  private updateMask(): void {
    const mask = scrollFaderMask(this.box, this.renderedOffset, this.renderedOffset)
    if (mask !== this.lastMaskImage) setMaskImage(this.contentEl, mask)
    this.lastMaskImage = mask
  }
}
