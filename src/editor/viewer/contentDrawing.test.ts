/*
 * Checks the drawing of figures without a browser page: real layouts go through `startDrawing`,
 * while the layer and the callbacks are mocks that record what reaches them. Drawing is put off to
 * a later turn, so the tests poll for its outcome instead of reading it at once.
 */
import { BehaviorSubject, type Observable, of } from 'rxjs'
import { expect, test, vi } from 'vitest'
import type { TopicPatch } from '../../document/repository/patches'
import { createRepositoryFromPatch } from '../../document/repository/transaction'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { makeTestLayout, sheetOf } from '../../layout/sheet/layoutOnce.fixture'
import type { ViewRecord } from '../../toolkit/view/viewRecord'
import { initialViewportMetricsWith } from '../../toolkit/viewport/viewportMetrics'
import { startDrawing } from './contentDrawing'

const sheetWith = (rootTopic: TopicPatch) =>
  sheetOf(createRepositoryFromPatch({ sheets: [{ id: 'sheet', rootTopic }] }))

/** In a window around the sheet's origin. */
function drawFigures($sheetFigure: Observable<SheetFigure>) {
  // `render` always gets a plain array, since the layer below unwraps views that come as a
  // function.
  const [render, onDrawn, onFailed] = [vi.fn<(views: readonly ViewRecord[]) => void>(), vi.fn(), vi.fn()]
  const zero = { x: 0, y: 0, width: 0, height: 0 }
  const insets = { top: 0, right: 0, bottom: 0, left: 0 }
  const { dispose } = startDrawing({
    layer: { render: views => render(typeof views === 'function' ? views() : views) },
    sheetElement: { style: {} } as HTMLElement,
    $sheetFigure,
    $viewportMetrics: of(initialViewportMetricsWith({ width: 800, height: 600 }, insets, zero, 1, { x: 0, y: 0 })),
    setContentBounds() {},
    onDrawn,
    onFailed,
  })
  return { render, onDrawn, onFailed, dispose }
}

test('a figure that fails only while it is drawn is told, and the next one is drawn', async () => {
  const sheet = sheetWith({ id: 'root', title: 'Root' })
  const sound = makeTestLayout().layOut({ sheet })
  // Laying out succeeds here. The background views are computed only when the content is composed
  // for drawing, so the error comes up there.
  const broken = makeTestLayout([
    {
      topicExtensions: {
        supplementaries: {
          backgroundViews() {
            throw new Error('broken')
          },
        },
      },
    },
  ]).layOut({ sheet })

  // A subject with a current value hands over the broken figure on subscription; the sound one
  // must follow on the same stream to show that the failure didn't end it.
  const $sheetFigure = new BehaviorSubject<SheetFigure>(broken)
  const { render, onDrawn, onFailed, dispose } = drawFigures($sheetFigure)
  await expect.poll(() => onFailed.mock.calls).toEqual([[new Error('broken')]])
  expect(onDrawn).not.toHaveBeenCalled()

  $sheetFigure.next(sound)
  await expect.poll(() => onDrawn.mock.calls.length).toBe(1)
  // Once for two figures: composing the broken one throws before anything is handed to the layer.
  expect(render).toHaveBeenCalledOnce()
  dispose()
})

test('of thousands of siblings, only those around the window are in the page', async () => {
  const children = Array.from({ length: 1000 }, (_, index) => ({ id: `${index}`, title: 'title' }))
  const figure = makeTestLayout().layOut({ sheet: sheetWith({ id: 'root', children }) })
  const { render, dispose } = drawFigures(of(figure))
  await expect.poll(() => render.mock.calls.length).toBe(1)
  const ids = render.mock.calls[0]?.[0].map(({ id }) => id)
  expect(ids).toEqual(expect.arrayContaining(['topic-node:root', 'topic-node:0', 'topic-node:1']))
  // Views stay up to 2000 content units around the drawn tiles. A thousand siblings reach far
  // beyond that, so the first ones are kept and the last is filtered out.
  expect(ids).not.toContain('topic-node:999')
  dispose()
})
