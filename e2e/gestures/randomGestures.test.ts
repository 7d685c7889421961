/*
 * Plays 200 random steps of mouse, finger and commands on one map, with numbers drawn from a fixed
 * seed. After each step the previews that a gesture draws have to be gone, and every 25 steps a
 * selection box has to open, which shows that the map still answers. At the end, each content that
 * the editor has sent on the way is read back, and neither the reader nor the page may have
 * complained.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { seededRandom } from '../../samples/generated'
import { type Point, translate } from '../../src/basics/geometry/point'
import { centerOf } from '../../src/basics/geometry/rect'
import { deserializeDocumentContent } from '../../src/document/content/reading/contentReader'
import { type OpenHost, openHost } from '../openHost'
import { collectErrors, fingerOf, mouseOf, viewOf } from './hands'

let host: OpenHost
beforeAll(async () => {
  host = await openHost()
})
afterAll(() => host.close())

/**
 * The joined list matches a view that begins with one of the prefixes: 'a:' and 'b' give two full
 * selectors with a comma between them.
 */
const viewsNamed = (...prefixes: string[]) => prefixes.map(prefix => `.sheet.active [data-view-id^="${prefix}"]`).join()

const previews = viewsNamed(
  'drag-preview:',
  'multi-selection-box',
  'topic-snap-guideline:',
  'image-drop-indicator:',
  'dragged-topic-',
  'relationship-reconnect-',
)
const objects = viewsNamed(
  'topic-node:',
  'topic-image:',
  'boundary-title:',
  'relationship-title:',
  'legend-title',
  'topic-unfold-button:',
)
const handles = viewsNamed(
  'topic-image-resize-handle',
  'boundary-resize-handle',
  'summary-resize-handle',
  'relationship-control-point',
  'topic-fold-button:',
  'topic-outline:',
)

test('random presses, drags, cancelled touches and undos leave a sound map and no gesture behind', async () => {
  const errors = collectErrors(host)
  await host.open('samples/elements')
  // What the host opens for a tap would take the presses that are meant for the map.
  await host.page.addStyleTag({ content: '.menu, dialog, #panel { display: none !important }' })
  // Hiding a dialog by style is not enough, for an open modal one makes the rest of the page
  // inert.
  await host.page.evaluate(() => void Object.assign(HTMLDialogElement.prototype, { showModal() {} }))
  await host.send('SetShouldShowGuideline', { show: true })
  await host.send('ZoomOut')
  const random = seededRandom(15)
  const [mouse, finger] = [mouseOf(host), await fingerOf(host)]
  // Gives x from 100 up to 1100 and y from 120 up to 680.
  const anywhere = (): Point => ({ x: 100 + 1000 * random(), y: 120 + 560 * random() })

  /** The middle or the right edge of one of the views that are well inside the window. */
  async function somewhereOn(selector: string): Promise<Point> {
    const rects = await host
      .editor()
      .locator(selector)
      .evaluateAll(elements => elements.map(element => element.getBoundingClientRect().toJSON()))
    const visible = rects.filter(
      ({ left, right, top, bottom }) => left > 60 && right < 1140 && top > 60 && bottom < 660,
    )
    // With no view in sight the index is 0 and the result undefined, which leads to the random
    // point below.
    const rect = visible[Math.floor(random() * visible.length)]
    const frame = await host.page.locator('#page').boundingBox()
    // Both are drawn even if they are not used, so that each call takes the same count of random
    // numbers whatever is on the screen.
    const [atEdge, elsewhere] = [random() < 0.2, anywhere()]
    // The rectangles count from the corner of the editor's frame, but the hands work in the host's
    // page, hence the shift by the frame's place.
    return rect && frame ? translate(centerOf(rect), frame.x + (atEdge ? rect.width / 2 : 0), frame.y) : elsewhere
  }
  // About 15 of 100 points lie anywhere, 34 on a handle (0.85 × 0.4) and 51 on an object.
  const somewhere = async () => (random() < 0.15 ? anywhere() : somewhereOn(random() < 0.4 ? handles : objects))

  async function drag(hand: typeof mouse, end: () => Promise<void>): Promise<void> {
    // The target is off the view's middle by up to 30 pixels sideways and 20 up or down, so that
    // drops also land beside things.
    const [from, to] = [await somewhere(), translate(await somewhere(), 60 * random() - 30, 40 * random() - 20)]
    await hand.press(from)
    await hand.move(to)
    await end()
  }
  async function dragWith(key: string): Promise<void> {
    await host.page.keyboard.down(key)
    await drag(mouse, mouse.release)
    await host.page.keyboard.up(key)
  }
  // Each entry has one chance in ten, so what is listed twice comes twice as often. Undo is also
  // sent while the mouse is still down, before its release.
  const moves = [
    async () => mouse.tap(await somewhere()),
    async () => mouse.tap(await somewhere()),
    async () => finger.tap(await somewhere()),
    () => drag(mouse, mouse.release),
    () => drag(mouse, mouse.release),
    () => dragWith(['Alt', 'Shift', 'Control'][Math.floor(3 * random())] ?? ''),
    () => drag(mouse, () => host.send('Undo').then(mouse.release)),
    () => drag(finger, finger.release),
    () => drag(finger, finger.cancel),
    () => host.send('Undo').then(() => host.send('FocusCenter')),
  ]

  /** In the corner of the scrolled area, which is empty wherever things have been dragged. */
  async function dragSelectionBox(): Promise<void> {
    // Two clicks in a row may have opened a title.
    await host.send('FinishEditingTitle')
    await host.send('DeselectAll')
    await host
      .editor()
      .locator('.sheet.active')
      .evaluate(sheet => sheet.scrollTo(0, 0))
    // The second callback runs a frame after the first, so the scrolled sheet has had a frame to
    // settle before the press.
    await host
      .editor()
      .evaluate(() => new Promise(resolve => requestAnimationFrame(() => requestAnimationFrame(resolve))))
    await mouse.press({ x: 200, y: 200 })
    await mouse.move({ x: 300, y: 300 })
    // Waiting for the box proves that a drag still has an effect. A map that had gone deaf would
    // otherwise pass the check for leftover previews.
    await viewOf(host, 'multi-selection-box').waitFor({ state: 'attached' })
    await mouse.release()
    // Brings the map back from the corner, for the next steps pick only views well inside the
    // window.
    await host.send('FocusCenter')
  }

  for (let step = 1; step <= 200; step++) {
    await moves[Math.floor(random() * moves.length)]?.()
    // Polled, since a preview may go a moment after the hand lets go. The step in the message
    // tells where in the sequence it stayed.
    await expect.poll(() => host.editor().locator(previews).count(), { message: `step ${step}`, interval: 10 }).toBe(0)
    if (step % 25 === 0) await dragSelectionBox()
  }

  const pushes = await host.page.evaluate(() =>
    window.receivedEvents.filter(({ name }) => name === 'UpdateContentJson'),
  )
  // Guards against a run in which the gestures changed next to nothing and the checks below had
  // little to look at.
  expect(pushes.length).toBeGreaterThan(20)
  const warnings: unknown[] = []
  for (const { payload } of pushes) {
    deserializeDocumentContent(JSON.parse(String(payload.content)), {}, undefined, {
      onWarning: warning => warnings.push(warning),
    })
  }
  expect(warnings).toEqual([])
  expect(errors).toEqual([])
})
