/*
 * Shows two kinds of picture: an image element with two buttons over its corner, and SVG markup
 * drawn inline. At each update the state's colors win over those of the box, and a color that both
 * leave out falls back to a default. Clicks on the buttons are listened for from connecting on and
 * go to reportHit with the name of the action.
 */
import type { ImageBox, SvgTemplateBox } from '../../../slides/records/box'
import { cssPx } from '../../../toolkit/svg/cssText'
import { playButtonImage, zoomButtonImage } from '../buttonImages'
import { makeDrawing } from '../drawings'
import { blurBehind, makeElement, setAttributes, setStyles, sizeStylesOf, UNSELECTABLE } from '../elements'
import { BoxView } from './boxView'

/** A photo, a marker or an equation, with a button to zoom it or to play its video. */
export class ImageBoxView extends BoxView<ImageBox, HTMLDivElement> {
  readonly imageEl = Object.assign(makeElement('img', { display: 'block' }), { alt: '', draggable: false })
  protected readonly className = 'muffin-view-image'
  private readonly zoomButton = makeButton(zoomButtonImage())
  private readonly playButton = makeButton(playButtonImage())

  override update(): void {
    super.update()
    const { box, state, imageEl } = this
    const outlineWidth = state.outlineWidth ?? box.outlineWidth ?? 0
    setStyles(imageEl, {
      ...sizeStylesOf(box.bounds),
      outlineWidth: cssPx(outlineWidth),
      outlineStyle: outlineWidth === 0 ? 'none' : 'solid',
      outlineColor: state.outlineColor ?? box.outlineColor ?? 'transparent',
      outlineOffset: cssPx(state.outlineOffset),
      filter: box.filter ?? '',
    })
    // The attribute is compared because the property returns a resolved address, which a relative
    // source would never equal. The check matters, as setting even the same source makes the
    // browser load the image again.
    if (imageEl.getAttribute('src') !== box.imageSource) imageEl.src = box.imageSource

    // A video rules out zooming, so the two buttons, which share a corner, never show together.
    const isZoomOffered =
      box.zoomable && !box.videoSource && state.isZoomButtonVisible && !box.roles.includes('pending')
    const cursor = this.isHitAllowed ? 'pointer' : ''
    setStyles(this.zoomButton, { display: isZoomOffered ? 'block' : 'none', cursor })
    setStyles(this.playButton, { display: box.videoSource ? 'block' : 'none', cursor })
  }

  override connect(): void {
    super.connect()
    this.listen(this.zoomButton, 'click', event => this.reportHit(event, 'zoomImage'))
    this.listen(this.playButton, 'click', event => this.reportHit(event, 'playVideo'))
  }

  protected createViewElement(): HTMLDivElement {
    return makeElement('div', { position: 'absolute', ...UNSELECTABLE }, this.imageEl, this.zoomButton, this.playButton)
  }
}

/**
 * The offsets count from the view's element, which is the nearest positioned one, so a button
 * keeps its distance to the corner whatever the size of the box.
 */
function makeButton(source: string): HTMLImageElement {
  const button = makeElement('img', {
    position: 'absolute',
    right: '20px',
    bottom: '20px',
    borderRadius: '50%',
    boxShadow: '0px 4px 30px 0px rgba(0,0,0,0.15), 0px 0px 1px 0px rgba(0,0,0,0.2)',
  })
  blurBehind(button, 4)
  return Object.assign(button, { src: source, draggable: false })
}

/** An icon that takes the color of its box. */
export class SvgTemplateBoxView extends BoxView<SvgTemplateBox, HTMLDivElement> {
  protected readonly className = 'muffin-view-svg-template'
  /**
   * The view's element is built around this drawing, so it can't be made before the field
   * initializers have run.
   */
  private readonly drawing = makeDrawing(this.box.svg)

  override update(): void {
    super.update()
    const { box, state, drawing } = this
    const { width, height } = box.bounds
    const fill = state.fillColor ?? box.fillColor ?? 'none'
    // The fill goes on the root, and the shapes inside inherit it unless they set their own.
    setAttributes(drawing, { width, height, preserveAspectRatio: 'xMidYMid meet', fill })
    // The border keeps its width while it is transparent, so the drawing does not shift when the
    // state gives it a color.
    setStyles(this.el, {
      border: `${cssPx(box.borderWidth ?? 0)} solid ${state.borderColor ?? 'transparent'}`,
      borderRadius: cssPx(box.borderRadius ?? 0),
    })
  }

  protected createViewElement(): HTMLDivElement {
    this.drawing.style.display = 'block'
    return makeElement('div', { position: 'absolute', ...UNSELECTABLE }, this.drawing)
  }
}
