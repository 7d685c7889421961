import { BehaviorSubject, of } from 'rxjs'
import { expect, test, vi } from 'vitest'
import { createRepositoryFromPatch } from '../../document/repository/transaction'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { makeTestLayout, sheetOf } from '../../layout/sheet/layoutOnce.fixture'
import { initialViewportMetricsWith } from '../../toolkit/viewport/viewportMetrics'
import { startDrawing } from './contentDrawing'

test('a figure that fails only while it is drawn is told, and the next one is drawn', async () => {
  const repository = createRepositoryFromPatch({ sheets: [{ id: 'sheet', rootTopic: { id: 'root', title: 'Root' } }] })
  const sound = makeTestLayout().layOut({ sheet: sheetOf(repository) })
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
  ]).layOut({ sheet: sheetOf(repository) })

  const $sheetFigure = new BehaviorSubject<SheetFigure>(broken)
  const [render, onDrawn, onFailed] = [vi.fn(), vi.fn(), vi.fn()]
  const zero = { x: 0, y: 0, width: 0, height: 0 }
  const insets = { top: 0, right: 0, bottom: 0, left: 0 }
  const drawing = startDrawing({
    layer: { render },
    sheetElement: { style: {} } as HTMLElement,
    $sheetFigure,
    $viewportMetrics: of(initialViewportMetricsWith({ width: 800, height: 600 }, insets, zero, 1, { x: 0, y: 0 })),
    setContentBounds() {},
    onDrawn,
    onFailed,
  })
  await expect.poll(() => onFailed.mock.calls).toEqual([[new Error('broken')]])
  expect(onDrawn).not.toHaveBeenCalled()

  $sheetFigure.next(sound)
  await expect.poll(() => onDrawn.mock.calls.length).toBe(1)
  expect(render).toHaveBeenCalledOnce()
  drawing.dispose()
})
