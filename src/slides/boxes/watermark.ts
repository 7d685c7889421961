/*
 * Draws a mark as SVG and puts it on a slide whose other boxes are already laid out. The placement
 * is chosen first, from the slide's shape and the absolute bounds of its boxes, and the box is
 * then made for it. The choice makes a trial box with the same function, so it judges the very
 * spot the mark would take. Adding the mark before the other boxes are in place would make both
 * the choice and the position wrong.
 */
import type { Point } from '../../basics/geometry/point'
import type { Size } from '../../basics/geometry/size'
import type { SvgTemplateBox } from '../records/box'
import { contentGroupBoxId, imageBoxId, labelListBoxId, titleTextBoxId, WATERMARK_BOX_ID } from '../records/boxIds'
import { findBoxById } from '../records/boxTree'
import type { Slide } from '../records/slide'
import type { SlideDraft } from '../records/slideDraft'
import { isPortrait, rectsOverlap } from '../records/slideGeometry'
import { svgIntrinsicSize } from '../text/svgMarkup'
import { applyBoxStyles } from '../themes/slideStyles'
import { type ResolvedMetrics, resolveMetrics, type SlideTheme } from '../themes/slideTheme'

/** "right" is turned upright along the right edge, at half the size. */
export type WatermarkPlacement = 'bottom-center' | 'bottom-left' | 'bottom-right' | 'right'

/** Above all other boxes. */
export function addWatermarkBox(slide: SlideDraft, { theme }: { readonly theme: SlideTheme }): void {
  const metrics = resolveMetrics(theme, slide)
  const placement = chooseWatermarkPlacement(slide, metrics, theme)
  // Nothing looks for an earlier mark, so a second call on the same draft would add another box
  // with the same id.
  slide.boxes = [...slide.boxes, makeWatermarkBox(placement, slide, metrics, theme)]
}

/** Under the title of the opening slide, if there is room; on all other slides out of the way. */
export function chooseWatermarkPlacement(
  slide: Slide,
  metrics: ResolvedMetrics,
  theme: SlideTheme,
): WatermarkPlacement {
  const { boxes, topicId } = slide
  const aside = isPortrait(slide) ? 'bottom-right' : 'right'
  if (slide.type !== 'topic' || slide.topicLevel !== 'centralTopic') return aside
  const title = findBoxById(boxes, titleTextBoxId(topicId), 'text')
  const group = findBoxById(boxes, contentGroupBoxId(topicId), 'group')
  if (!title || !group) return aside

  // Its absBounds can be compared directly because this placement isn't turned; those of "right"
  // describe the mark before its rotation.
  const trial = makeWatermarkBox('bottom-center', slide, metrics, theme)
  const isCrowded =
    group.contentHeight > group.bounds.height ||
    [imageBoxId, labelListBoxId].some(idOf =>
      rectsOverlap(findBoxById(boxes, idOf(topicId))?.absBounds, trial.absBounds),
    )
  if (isCrowded) return aside
  // A title without a line count is treated like one of a single line.
  if ((title.lineCount ?? 0) <= 1) return 'bottom-center'
  return isPortrait(slide) ? 'bottom-right' : 'bottom-left'
}

export function makeWatermarkBox(
  placement: WatermarkPlacement,
  slide: Slide,
  metrics: ResolvedMetrics,
  theme: SlideTheme,
): SvgTemplateBox {
  const svg = watermarkSvg(slide.watermarkColor ?? 'black')
  const size = svgIntrinsicSize(svg)
  const bounds = { ...watermarkPosition(slide, placement, size, metrics), ...size }
  // Turning about the top right corner leaves the mark above and to the left of that point. At 292
  // by 27 it ends up about 150 high and 14 wide.
  const upright = { transformOrigin: '100% 0%', transform: [{ rotate: 90, scale: { x: 0.52, y: 0.5 } }] }
  const box: SvgTemplateBox = {
    id: WATERMARK_BOX_ID,
    roles: ['watermark'],
    contentType: 'svg-template',
    bounds,
    absBounds: bounds,
    svg,
    ...(placement === 'right' && upright),
  }
  return applyBoxStyles(box, slide, theme)
}

/** Its top left corner, before it is turned. */
export function watermarkPosition(
  slide: Slide,
  placement: WatermarkPlacement,
  size: Size,
  metrics: ResolvedMetrics,
): Point {
  // The furthest x and y at which the unturned mark still lies within the slide. On a slide 1920
  // wide, a mark of 292 gives 1628, and half of that, 814, centres it.
  const [right, bottom] = [slide.width - size.width, slide.height - size.height]
  const y = bottom - metrics.bottomEdgeWatermarkVerticalMargin
  switch (placement) {
    case 'bottom-center':
      return { x: right / 2, y: bottom - metrics.bottomCenterWatermarkVerticalMargin }
    case 'bottom-left': {
      const title = findBoxById(slide.boxes, titleTextBoxId(slide.topicId))
      return { x: title?.absBounds.x ?? metrics.bottomEdgeWatermarkHorizontalMargin, y }
    }
    case 'bottom-right':
      return { x: right - metrics.bottomEdgeWatermarkHorizontalMargin, y }
    // The corner it turns about becomes its lower right end, so y is counted from the slide's
    // bottom edge without taking off the mark's height.
    case 'right':
      return {
        x: right - metrics.verticalWatermarkHorizontalMargin,
        y: slide.height - metrics.verticalWatermarkVerticalMargin,
      }
  }
}

const MARK_DOTS =
  'M1.5 6a2.5 2.5 0 1 0 5 0a2.5 2.5 0 1 0-5 0zM13.1 2.2a1.4 1.4 0 1 0 2.8 0a1.4 1.4 0 1 0-2.8 0zM13.1 9.8a1.4 1.4 0 1 0 2.8 0a1.4 1.4 0 1 0-2.8 0z'
/**
 * The ends lie just inside the dots, so that no gap shows where they meet.
 */
const MARK_LINES = 'M6 6h3M13.5 2.2H11a2 2 0 0 0-2 2v3.6a2 2 0 0 0 2 2h2.5'
const LETTERING =
  'M23.31 9.25V2.75L25.35 6.65 27.39 2.75V9.25M31.49 9.25L33.35 2.75 35.21 9.25M32.24 7.11H34.46M39.31 2.75V9.25H40.42C42.09 9.25 42.93 8.14 42.93 6S42.09 2.75 40.42 2.75zM50 2.75H47.03V9.25H50M47.03 5.91H49.63' +
  'M59.59 2.75L60.8 9.25 62.01 4.42 63.21 9.25 64.42 2.75M68.52 2.75V9.25M72.62 2.75H76.15M74.39 2.75V9.25M80.25 2.75V9.25M83.78 2.75V9.25M80.25 6H83.78' +
  'M93.37 2.75V9.25M96.71 2.75L93.37 6.46M94.67 5.16L96.71 9.25M102.76 2.75C101.56 2.75 100.81 3.96 100.81 6S101.56 9.25 102.76 9.25 104.71 8.04 104.71 6 103.97 2.75 102.76 2.75zM108.81 9.25V2.75H110.39A1.81 1.81 0 0 1 110.39 6.37H108.81M110.39 6.37L112.25 9.25M116.35 2.75L118.11 9.25 119.88 2.75M123.98 9.25L125.84 2.75 127.69 9.25M124.72 7.11H126.95'

/** The mark that printed maps carry too. */
export function watermarkSvg(color: string): string {
  // Width and height set the size of the box, so they must keep the viewBox's proportions: 292 /
  // 130 and 27 / 12 are both about 2.25. The opacity is on the group, as separate ones would show
  // darker spots where lines and dots overlap.
  return [
    '<svg xmlns="http://www.w3.org/2000/svg" width="292" height="27" viewBox="0 0 130 12"><g opacity="0.65">',
    `<path fill="${color}" d="${MARK_DOTS}"/>`,
    `<path fill="none" stroke="${color}" stroke-width="1.1" stroke-linecap="round" stroke-linejoin="round" d="${MARK_LINES}${LETTERING}"/>`,
    '</g></svg>',
  ].join('')
}
