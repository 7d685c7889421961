/*
 * Times two parts of the toolkit in a real page: measuring texts and redrawing an SVG layer. For
 * redrawing, `timeOfRedrawing` draws the views of `manyViews` once and then lets a row's `change`
 * derive each next list from the one before. Only the render of the changed list is the work.
 */
import { seededRandom } from '../../samples/generated'
import { pathForRect } from '../../src/basics/geometry/path'
import { makeSVGLayer } from '../../src/toolkit/svg/svgLayer'
import { makeTextMeasurerForSVG } from '../../src/toolkit/svg/textMeasurer'
import type { ViewRecord } from '../../src/toolkit/view/viewRecord'
import { medianTime, type Row } from '../row'

async function timeOfMeasuring(count: number): Promise<number> {
  // The seed is fixed, so each benchmark gets the same texts, yet the numbers go on from run to
  // run and nearly every text is a new one.
  const random = seededRandom(1)
  const measureText = makeTextMeasurerForSVG(document.body)
  return medianTime(
    () => Array.from({ length: count }, () => `text ${Math.floor(random() * 1e6)} of a few words`),
    texts =>
      Promise.all(
        texts.map(text => {
          const view = {
            id: text,
            type: 'text',
            content: [{ text }],
            fontSize: 14,
            fontFamily: ['sans-serif'],
          } as const
          // `measureText(view)` answers a function that takes `resolve`. All texts are asked for
          // before any is awaited.
          return new Promise(measureText(view))
        }),
      ),
  )
}

/** Half of the views are boxes, half are texts. */
function manyViews(): readonly ViewRecord[] {
  return Array.from({ length: 10_000 }, (_, index): ViewRecord => {
    // A grid of 100 by 100: view 250 lies at x 5000 and y 40.
    const place = {
      id: `view-${index}`,
      x: 100 * (index % 100),
      y: 20 * Math.floor(index / 100),
      width: 90,
      height: 18,
    }
    return index % 2 === 0
      ? { ...place, type: 'shape', path: BOX, fillColor: { r: 220, g: 230, b: 240, a: 1 } }
      : { ...place, type: 'text', content: [{ text: `text ${index}` }], fontSize: 12 }
  })
}

/**
 * Read only when `manyViews` runs. A call while this module is still loading, above this line,
 * would throw.
 */
const BOX = pathForRect({ x: 0, y: 0, width: 90, height: 18 })

async function timeOfRedrawing(
  change: (views: readonly ViewRecord[], run: number) => readonly ViewRecord[],
): Promise<number> {
  const layer = makeSVGLayer(document)
  document.body.append(layer.element)
  let views = manyViews()
  // The first drawing is not timed, so that the runs measure changes alone.
  layer.render(views)
  const time = await medianTime(
    run => {
      views = change(views, run)
      return views
    },
    changed => layer.render(changed),
  )
  // The rows of a file share one page, and the next should not carry these 10,000 views along.
  layer.element.remove()
  return time
}

const rows: readonly Row[] = [
  { name: 'measure 3,000 new texts together', measure: () => timeOfMeasuring(3000) },
  {
    name: 'redraw 10,000 views of which one changed',
    goal: 4,
    measure: () =>
      timeOfRedrawing((views, run) =>
        views.map((view, index) => (index === 5000 ? { ...view, opacity: 1 / (run + 2) } : view)),
      ),
  },
  {
    name: 'redraw 10,000 views after a scroll: a row goes, a row comes',
    goal: 4,
    measure: () =>
      timeOfRedrawing((views, run) => [
        ...views.slice(100),
        ...views.slice(0, 100).map(view => ({ ...view, id: `${view.id}-${run}`, y: 20 * (run + 100) })),
      ]),
  },
]
export default rows
