/*
 * Builds a chart of ten rows and ten bars in a real browser layout, cuts one slice from it, and
 * checks both which parts are kept and that they haven't moved.
 */
import { expect, test } from 'vitest'
import { chartSlicer } from './chartSlices'

test('a slice holds the parts that show in it, where the chart has them', () => {
  const chart = document.createElement('div')
  chart.style.cssText = 'position: absolute; inset: 7px auto auto 5px; width: 400px; height: 400px'
  for (let row = 0; row < 10; row++) {
    chart.innerHTML += `<div class="gantt-grid-row-container" style="height: 40px"><b>${row}</b></div>
      <div class="gantt-task" style="position: absolute; top: ${40 * row}px; left: ${60 * (row % 4)}px; width: 50px;
        height: 39px"><b>bar ${row}</b></div>`
  }
  document.body.append(chart)
  const placesOf = (element: HTMLElement) =>
    Array.from(element.querySelectorAll('b'), part => {
      const { x, y } = part.getBoundingClientRect()
      return `${part.textContent} at ${x} ${y}`
    })
  // Measured before the slice takes the chart's place, as a detached element has no layout.
  const places = placesOf(chart)

  const slice = chartSlicer(chart)({ x: 70, y: 130, width: 100, height: 105 })
  chart.replaceWith(slice)
  const shown = placesOf(slice)
  // The slice spans 130 to 235 down and 70 to 170 across: bar 3 starts at 180 and bar 4 ends at
  // 50, so only bar 5 shows.
  expect(shown.map(place => place.split(' at ')[0])).toEqual(['3', '4', '5', 'bar 5'])
  expect(places).toEqual(expect.arrayContaining(shown))
})
