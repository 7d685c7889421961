/*
 * Checks that the measurers foresee the size that a text takes when the SVG layer draws it. The
 * synchronous measurer is compared with drawings in many scripts, fonts and looks. The batching
 * one is then compared with the synchronous one, so its results rest on the same proof, and its
 * layouts are counted through the browser's debugging protocol.
 */
import { afterEach, describe, expect, it, onTestFinished } from 'vitest'
import { cdp } from 'vitest/browser'
import type { Size } from '../../basics/geometry/size'
import type { TextView } from '../view/viewRecord'
import { makeSVGLayer } from './svgLayer'
import { makeSyncTextMeasurerForSVG, makeTextMeasurerForSVG } from './textMeasurer'

/**
 * The scripts differ in what makes measuring hard: joined letters, lines that break without
 * blanks, right-to-left runs, emoji of several code points. The mixed text adds an empty line and
 * blanks at line ends.
 */
const scripts = {
  Latin: 'The quick brown fox jumps over the lazy dog, AVATAR fi fl',
  Chinese: '思维导图可以帮助你整理想法，并且把它们画出来。',
  Arabic: 'الخرائط الذهنية تساعدك على ترتيب أفكارك',
  Hindi: 'माइंड मैप आपके विचारों को व्यवस्थित करता है',
  emoji: '👩‍👩‍👧‍👦 🎉🎉 🇩🇪 done ✅',
  mixed: 'Plan תכנית 2024 (خطة) 计划, v1.0\nsecond line  \n\nlast  ',
}
const fonts = [['serif'], ['sans-serif'], ['monospace'], ['No Such "Font"', 'Arial']]
const looks: readonly Partial<TextView>[] = [
  {},
  { textAlignment: 'center', textDecoration: 'underline' },
  { textAlignment: 'right', textDecoration: 'line-through', fontWeight: 700, fontItalic: true },
  { lineHeight: 1.6, letterSpacing: 1.5 },
  { lineWrap: 'nowrap' },
  { clampedLines: 2, maxWidth: 90 },
]

/** The room that a text takes where it is drawn. */
function drawnSizeOf(view: TextView): Size {
  const layer = makeSVGLayer(document)
  document.body.append(layer.element)
  layer.render([view])
  const container = layer.getElementById(view.id)?.firstElementChild
  const holder = container?.firstElementChild
  if (!container || !holder) throw new Error('The text was not drawn')
  // A clamped text is judged by the width of its container, any other by the element within, since
  // the container is given the measured width and could hide a difference.
  const width = view.clampedLines ? container.getBoundingClientRect().width : holder.getBoundingClientRect().width
  const { height } = container.getBoundingClientRect()
  layer.element.remove()
  return { width, height }
}

/**
 * Neighbouring text nodes stay separate strings here, which is how a test can see into what pieces
 * a text was cut.
 */
function piecesOf(root: Node): readonly string[] {
  return root instanceof Text ? [root.data] : [...root.childNodes].flatMap(piecesOf)
}

afterEach(() => document.body.replaceChildren())

describe('a measured text', () => {
  const measure = makeSyncTextMeasurerForSVG(document.createElement('div'))

  it.each(Object.entries(scripts))('has the size that it is drawn in: %s', (_script, text) => {
    for (const fontFamily of fonts) {
      for (const fontSize of [9, 14.5, 40]) {
        for (const maxWidth of [undefined, 150]) {
          for (const look of looks) {
            // The look is spread last, so the clamped one replaces a maxWidth of 150 by its own
            // 90. Each script goes through 4 * 3 * 2 * 6 = 144 combinations.
            const view: TextView = {
              id: 'text',
              type: 'text',
              content: [{ text }],
              fontFamily,
              fontSize,
              ...(maxWidth && { maxWidth }),
              ...look,
            }
            const size = measure(view)
            const drawn = drawnSizeOf({ ...view, ...size })
            // Positive numbers mean that the drawing needs more room than was measured. Half a
            // pixel is tolerated; a height may also be measured too large, but by less than one
            // pixel.
            const misfit = { wider: drawn.width - size.width, higher: drawn.height - size.height }
            const message = JSON.stringify({ fontFamily, fontSize, maxWidth, look, size, drawn })
            expect(misfit.wider, message).toBeLessThanOrEqual(0.5)
            expect(misfit.higher, message).toBeLessThanOrEqual(0.5)
            expect(misfit.higher, message).toBeGreaterThan(-1)
          }
        }
      }
    }
  })

  it('counts an empty text and a last empty line as a line', () => {
    // Heights are compared with those of other texts and not with numbers, which would depend on
    // the fonts of the machine: "x" and a line break must be as high as two full lines.
    const heightOf = (text: string) => measure({ id: 'a', type: 'text', content: [{ text }], fontSize: 20 }).height
    expect(measure({ id: 'a', type: 'text', content: [], fontSize: 20 }).height).toBe(heightOf('x'))
    expect(heightOf('x\n')).toBe(heightOf('x\ny'))
  })

  it('never gives the browser thousands of joined letters in one piece, and looks as if it did', () => {
    const text = 'سهمك'.repeat(1000)
    const view: TextView = { id: 'a', type: 'text', content: [{ text }], fontSize: 20, maxWidth: 300 }
    // Just direct children of the body are observed, so each record stands for one whole tree that
    // is laid out: first the measurer's, then the layer's. Their pieces are read after the render,
    // when the layer is filled.
    const additions = new MutationObserver(() => {})
    additions.observe(document.body, { childList: true })
    const size = measure(view)
    const layer = makeSVGLayer(document)
    document.body.append(layer.element)
    layer.render([{ ...view, ...size }])
    const laidOut = additions.takeRecords().flatMap(({ addedNodes }) => [...addedNodes].map(piecesOf))
    expect(laidOut.map(pieces => pieces.join(''))).toEqual([text, text])
    expect(Math.max(...laidOut.flat().map(piece => piece.length))).toBeLessThan(200)

    const container = layer.getElementById('a')!.firstElementChild!
    // Joining the text nodes gives the browser the 4000 letters in one piece after all. If the
    // cuts had changed the shapes of letters or the line breaks, the height would now differ from
    // the measured one.
    container.normalize()
    expect(piecesOf(container)).toEqual([text])
    expect(container.getBoundingClientRect().height).toBeCloseTo(size.height, 0)
  })

  it('is freed of the enlargement that the page gives to texts', () => {
    const view: TextView = { id: 'a', type: 'text', content: [{ text: 'enlarged' }], fontSize: 20 }
    const element = Object.assign(document.createElement('div'), { textScalingProvider: () => 2 })
    // The page is not really enlarged here; the provider only claims a factor of 2, so the result
    // has to be exactly half.
    expect(makeSyncTextMeasurerForSVG(element)(view).width).toBe(measure(view).width / 2)
  })
})

describe('a batch of texts', () => {
  async function layoutCount(): Promise<number> {
    const { metrics } = await cdp().send('Performance.getMetrics')
    // A missing metric becomes NaN, which fails the comparison below instead of passing as zero.
    return metrics.find(({ name }) => name === 'LayoutCount')?.value ?? Number.NaN
  }

  it.each([1, 1.25, 1.75, 3])('gives each text the size that it has alone, %d times enlarged', async zoom => {
    document.body.style.zoom = String(zoom)
    // The zoom is a style of the body itself, which emptying the body does not reset. This hook
    // also runs when the test fails.
    onTestFinished(() => void document.body.style.removeProperty('zoom'))
    const texts = [...Object.values(scripts), 'a', ' blank ', 'two words', 'last line\n', '', 'line\n'.repeat(40)]
    const views = looks.flatMap(look =>
      Array.from({ length: 130 }, (_, index): TextView => {
        const content = [{ text: texts[index % texts.length] ?? '' }]
        return { id: 'text', type: 'text', content, fontFamily: ['sans-serif'], fontSize: 14, maxWidth: 300, ...look }
      }),
    )
    const measure = makeTextMeasurerForSVG(document.createElement('div'))
    // All callbacks are handed over before anything is awaited, so the 6 * 130 = 780 views can be
    // measured together. The results must equal those of single measurements exactly, without
    // tolerance.
    const together = await Promise.all(views.map(view => new Promise<Size>(measure(view))))
    expect(together).toEqual(views.map(makeSyncTextMeasurerForSVG(document.createElement('div'))))
  })

  it('is measured with few layouts of the page, however many there are', async () => {
    await cdp().send('Performance.enable')
    const measure = makeTextMeasurerForSVG(document.createElement('div'))
    const texts = Array.from({ length: 3000 }, (_, index) => `Topic number ${index}`)
    const before = await layoutCount()
    const sizes = await Promise.all(
      texts.map(text => new Promise<Size>(measure({ id: text, type: 'text', content: [{ text }], fontSize: 14 }))),
    )
    const after = await layoutCount()
    // Few layouts would be easy to reach with empty results, so the sizes have to be plausible,
    // and the longer label of the last topic wider than that of the first.
    expect(sizes.every(({ width, height }) => width > 50 && height > 10)).toBe(true)
    expect(sizes[2999]!.width).toBeGreaterThan(sizes[0]!.width)
    expect(after - before).toBeLessThan(20)
  })
})
