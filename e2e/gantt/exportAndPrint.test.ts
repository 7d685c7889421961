/*
 * Takes pictures and print pages from the built chart and examines the results themselves: pixels
 * of the image, and size and number of pages of the PDF. Each test opens the same two-task plan in
 * a page of its own. Counting the page's elements before and after shows whether the copies made
 * for a job are gone again.
 */
import { execFileSync } from 'node:child_process'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { needPrograms } from '../../scripts/outsidePrograms'
import type { PrintOptions } from '../../src/tasks/gantt/export/preparePrint'
import { startOf, task } from '../../src/tasks/graph/plans.fixture'
import { type OpenHost, openHost } from '../openHost'
import { type ChartWindow, openChart, setToday } from './chartPage'

/**
 * The clean-up is a function and cannot be handed back to the test, so it waits on the window
 * until the PDF is made.
 */
declare const window: ChartWindow & { cleanup: () => void }

let host: OpenHost
beforeAll(async () => {
  host = await openHost()
  // The axis includes today, so the width of the picture would otherwise grow with the calendar.
  await setToday(host.page, startOf(1))
})
afterEach(() => expect(host.errors).toEqual([]))
afterAll(() => host.close())

/**
 * One visible sign made of several joined characters, which a shortened name must not cut apart.
 */
const family = '👩‍👩‍👧'
const plan = [
  { ...task('a', 1, 2), progress: 100 },
  { ...task('b', 6, 3, 'a'), name: family.repeat(40) },
]
const elementCount = () => host.page.locator('*').count()

test('the picture has bars and links where the chart has them, in its own theme', async () => {
  await openChart(host, plan, { dark: true })
  const picture = await host.page.evaluate(async () => {
    // The limiter is asked while the copy stands.
    let name: Element | undefined
    // Returning 1 makes a pixel of the picture a pixel of the page, which the coordinates below
    // rely on. The element found here can still be read once it has left the page.
    const canvasScaleLimiter = async () => {
      name = document.querySelector('.is-export [data-row-id="b"] .truncate') ?? undefined
      return 1
    }
    const { blob, ...result } = await window.gantt.exportChart({
      format: 'png',
      dark: false,
      padding: 10,
      canvasScaleLimiter,
    })
    const context = new OffscreenCanvas(result.width, result.height).getContext('2d')!
    context.drawImage(await createImageBitmap(blob), 0, 0)
    // Padding, grid, gap and borders lie before the body; the header lies above it.
    const at = (x: number, y: number) => [...context.getImageData(505 + x, 99 + y, 1, 1).data].slice(0, 3)
    // A day is 126 pixels wide and a row 44 high: the fourth column ends at 504, so its line is
    // read at 503, and 55 lies in the second row.
    const colors = { a: at(250, 21), b: at(1100, 55), empty: at(560, 10), line: at(503, 10), link: at(396, 35) }
    return { ...result, ...colors, name: name?.textContent }
  })
  expect(picture).toMatchObject({
    mimeType: 'image/png',
    width: 10 * 126 + 480 + 12 + 4 + 20,
    height: 5 * 44 + 20,
    warnings: ['Scale adjusted from 2 to 1 by canvasScaleLimiter'],
    a: [0x35, 0x67, 0xc6],
    b: [0xe1, 0xeb, 0xfc],
    empty: [255, 255, 255],
    line: [0xe4, 0xe7, 0xeb],
  })
  // Even the brightest channel is well below white, so there is a line at this point.
  expect(Math.max(...picture.link)).toBeLessThan(215)
  expect(picture.name).toMatch(new RegExp(`^(${family})+…$`))

  // JPEG has no transparency, and unpainted ground would come out black. The white corner shows
  // that the padding is painted as well.
  const corner = await host.page.evaluate(async () => {
    const { blob } = await window.gantt.exportChart({ dark: false, padding: 10, scale: 0.5 })
    const context = new OffscreenCanvas(1, 1).getContext('2d')!
    context.drawImage(await createImageBitmap(blob), 0, 0)
    return [blob.type, context.getImageData(0, 0, 1, 1).data[0]]
  })
  expect(corner).toEqual(['image/jpeg', 255])
})

// The full page is as large as the chart: 1,756 pixels and twice the padding of 91 make 1,938,
// which at 96 to the inch are 512.8 millimetres, rounded up to 513.
test.for<[PrintOptions, pages: number, millimetres: number[]]>([
  [{ scaleMode: 'fit', pageSize: 'A4', orientation: 'portrait' }, 1, [210, 297]],
  [{ scaleMode: 'actual', pageSize: 'Letter', orientation: 'landscape' }, 2, [279, 216]],
  [{ scaleMode: 'custom', customRows: 2, pageSize: { width: 200, height: 60 }, orientation: 'portrait' }, 8, [200, 60]],
  // 402 pixels are 106.4 millimetres.
  [{ scaleMode: 'fullPage', padding: 91 }, 1, [513, 107]],
])('%j prints %i pages', async ([options, pages, millimetres], context) => {
  needPrograms(context, 'pdfinfo')
  await openChart(host, plan)
  const before = await elementCount()
  const job = await host.page.evaluate(async given => {
    const previewContainer = document.body.appendChild(document.createElement('div'))
    previewContainer.style.height = '100px'
    const { printElement, totalPages, goToPage, currentPage, cleanup } = await window.gantt.preparePrint({
      ...given,
      previewContainer,
    })
    document.body.append(printElement)
    // Far beyond the end, so it must stop at the last page, whose index is one less than the
    // number of pages.
    goToPage?.(99)
    window.cleanup = cleanup
    return { totalPages, shown: currentPage?.value, previewed: previewContainer.childElementCount }
  }, options as object)
  expect(job).toEqual({ totalPages: pages, shown: pages - 1, previewed: 1 })

  const info = execFileSync('pdfinfo', ['-'], { input: await host.page.pdf({ preferCSSPageSize: true }) }).toString()
  expect(Number(/Pages: +(\d+)/.exec(info)?.[1])).toBe(pages)
  // The sizes come in points, 72 to the inch: 842 points are 297 millimetres.
  const points = /Page size: +([\d.]+) x ([\d.]+)/.exec(info)?.slice(1) ?? []
  expect(points.map(side => Math.round((Number(side) / 72) * 25.4))).toEqual(millimetres)
  await host.page.evaluate(() => window.cleanup())
  // The one element more is the preview container, which the test itself added.
  expect(await elementCount()).toBe(before + 1)
})

test('a failed export or print rejects with its reason, and leaves nothing in the page', async () => {
  await openChart(host, plan)
  const before = await elementCount()
  const reasons = await host.page.evaluate(async () => {
    const { gantt, module } = window
    // From today at the start of 2024 to 2040 the axis would span over 5,800 days.
    const taskGraph = module.TaskGraph.fromJson({ id: 'far', startDate: new Date(2040, 0, 1).getTime() })
    // All five jobs are under way at once, so none may disturb another's copy. At scale 100 the
    // canvas would be more than 170,000 pixels wide, too large for the browser to encode.
    const jobs = [
      gantt.exportChart({ format: 'png', scale: 100 }),
      gantt.exportChart({ canvasScaleLimiter: () => Promise.reject(new Error('No limit')) }),
      gantt.exportChart({ taskGraph }),
      gantt.preparePrint({ pageSize: 'A4' }),
      gantt.preparePrint({ pageSize: 'A4', orientation: 'portrait', scaleMode: 'custom', customColumns: 200 }),
    ]
    return Promise.all(jobs.map(job => job.catch(error => error.message)))
  })
  expect(reasons).toEqual([
    'Failed to create PNG blob',
    'No limit',
    expect.stringContaining('more than 4000 days'),
    'pageSize and orientation are required when scaleMode is not fullPage',
    'The chart is too large to print on 4600 pages',
  ])
  expect(await elementCount()).toBe(before)
})
