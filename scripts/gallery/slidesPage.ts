/*
 * Draws slide cells into the browser page when drawSlides is called on the window. Each cell goes
 * through slideOf, which finds the sample and lays it out, and then through draw, which appends a
 * scaled figure to the main element. Themes, fonts and the text measurer are made once and shared
 * by all cells. Figures are added and not cleared, so a second call puts its slides after those of
 * the first.
 */
import { requireValue } from '../../src/basics/existence'
import { providerOf } from '../../src/slides/content/outlineProvider'
import { buildSlideContent } from '../../src/slides/content/slideContent'
import { layOutTemplateSlide, presentationalSlideOf } from '../../src/slides/layouts/slideComposer'
import type { Slide } from '../../src/slides/records/slide'
import { SLIDE_SIZES } from '../../src/slides/records/slideGeometry'
import { makeTextMeasurer } from '../../src/slides/text/textMeasurer'
import { makeSlideThemes, slideThemeFor } from '../../src/slides/themes/slideThemes'
import { makeThemeFonts } from '../../src/slideshow/page/themeFonts'
import { SlideView } from '../../src/slideshow/views/slideView'
import { reworded, slideSamples } from './slideSamples'
import type { SlideCell } from './slideSheets'

export interface SlidesWindow {
  readonly drawSlides: (cells: readonly SlideCell[]) => Promise<void>
}

// Without chance, so that the pictures stay the same.
const themes = makeSlideThemes(() => 0)
const fonts = makeThemeFonts(themes)
const measurer = makeTextMeasurer()

const slidesWindow: SlidesWindow = {
  async drawSlides(cells) {
    // Fonts come before the drawing because the layout measures text, and text measured in a
    // fallback font would get other widths and line breaks.
    await Promise.all(cells.map(cell => fonts.loadForAppearance(cell.appearanceId)))
    for (const cell of cells) draw(slideOf(cell), cell)
    // The promise resolves once the images are decoded, so a picture taken after it doesn't miss
    // them. Images without a source are left out, since decode() rejects for them.
    await Promise.all([...document.images].filter(image => image.src).map(image => image.decode()))
  },
}
Object.assign(window, slidesWindow)

function slideOf({ sampleName, appearanceId, sizeId, wording }: SlideCell): Slide {
  // A sample without a topicId shows its root topic.
  const { type, root, topicId = root.id, revealed } = requireValue(slideSamples.find(({ name }) => name === sampleName))
  const content = requireValue(buildSlideContent(topicId, providerOf(reworded(root, wording)), 'one-by-one'))
  const theme = slideThemeFor(themes, appearanceId, wording === 'chinese' ? 'zh' : 'en')
  const template = layOutTemplateSlide(type, content, { size: SLIDE_SIZES[sizeId], theme, measurer })
  // The ?? keeps a revealed of 0, which shows no subtopics; a sample without the value shows them
  // all.
  const options = { numberOfVisibleTopics: revealed ?? content.subtopics.length }
  return presentationalSlideOf(template, {}, content, true, options)
}

function draw(slide: Slide, { caption, width }: SlideCell): void {
  const scale = width / slide.width
  const figure = requireValue(document.querySelector('main')).appendChild(document.createElement('figure'))
  const frame = figure.appendChild(document.createElement('div'))
  figure.appendChild(document.createElement('figcaption')).textContent = caption
  // A CSS transform doesn't change the space an element takes in the page, so the frame gets the
  // scaled size itself. A slide of 864 by 486 at a width of 432 has the scale 0.5 and a frame of
  // 432 by 243.
  Object.assign(frame.style, { width: `${width}px`, height: `${Math.floor(slide.height * scale)}px` })
  const stage = frame.appendChild(document.createElement('div'))
  // Scaling starts at the top left corner; from the default origin, the middle, the slide would
  // shift within its frame.
  Object.assign(stage.style, { transformOrigin: '0 0', transform: `scale(${scale})` })
  const view = new SlideView()
  stage.append(view.el)
  view.slide = slide
  view.update()
}
