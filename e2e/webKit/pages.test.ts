/*
 * Checks in WebKit what is really painted and where clicks and keys end up. Elements are found by
 * queries into the host's page or one of its frames, and results are read from the editor's
 * events, from rectangles or from counted pixels. One host is opened by the first test that gets
 * that far and serves the rest; after each test, the errors its pages have collected must be none.
 */
import { afterAll, afterEach, beforeEach, expect, test } from 'vitest'
import type { TalkWindow } from '../../host/page/talk/talkFrame'
import { needPrograms } from '../../scripts/outsidePrograms'
import type { Rect } from '../../src/basics/geometry/rect'
import { DefaultMetadata } from '../../src/document/content/documentTexts'
import { type HostInWebKit, openHostInWebKit } from './hostInWebKit'
import { countPixels, type Rgb } from './pixels'
import { keys } from './webKit'

let host: HostInWebKit
beforeEach(async context => {
  // Comes before the host is opened, since opening it starts WebKit.
  needPrograms(context, 'WebKitWebDriver', 'Xvfb')
  host ??= await openHostInWebKit()
})
// Without an opened host there are no errors to ask for, and the check is passed over.
afterEach(async () => host && expect(await host.errors()).toEqual([]))
afterAll(() => host?.close())

const magenta: Rgb = [255, 0, 255]
const white: Rgb = [255, 255, 255]
const sunInLandscape: Rgb = [244, 201, 93]

/**
 * An empty text matches every element of the selector; any other must equal the element's trimmed
 * text.
 */
const inMap = (selector: string, text = '') => ({ frame: 'Map', selector: `.sheet.active ${selector}`, text })
const button = (text: string) => ({ selector: 'button', text })
/**
 * Takes the newest content that has arrived, which can be older than the change just made. That is
 * why the tests poll it.
 */
const storedContent = async () => String((await host.event('UpdateContentJson')).content)
const countOnScreen = async (color: Rgb, areas: readonly Rect[]) =>
  countPixels(host.browser, await host.browser.screenshot(), color, areas)

// WebKit can paint a text far from its place while the text's client rectangle says that all is well.
test.for(['plain', 'travel', 'elements', 'plan', 'talk'])('"%s" has its texts painted in their places', async name => {
  await host.open(`samples/${name}`)
  await host.browser.run(() => {
    // Letters and background get the same colour, so each text becomes a solid magenta block. A
    // place without a single magenta pixel then has its text painted elsewhere or not at all.
    const dye = '<style>foreignObject span { color: #f0f !important; background: #f0f !important }</style>'
    document.querySelector('iframe')!.contentDocument!.head.insertAdjacentHTML('beforeend', dye)
  })
  const view = await host.find({ selector: '#page' })
  // Only texts that lie wholly inside the page area count, as one that is cut off or scrolled away
  // may rightly show no pixels.
  const isInView = ({ x, y, width, height }: Rect) =>
    width > 2 && x > view.x && y > view.y && x + width < view.x + view.width && y + height < view.y + view.height
  async function paintedTexts() {
    const places = (await host.rectsOf(inMap('foreignObject > * > span'))).filter(isInView)
    const counts = await countOnScreen(magenta, places)
    // `areMany` guards against an empty pass: if no text were found, `blank` would be empty as
    // well.
    return { areMany: places.length > 5, blank: places.filter((_, index) => counts[index] === 0) }
  }
  const textWidth = async () => (await host.find(inMap('foreignObject'))).width

  await expect.poll(paintedTexts).toEqual({ areMany: true, blank: [] })
  const fittedWidth = await textWidth()
  await host.browser.run(() => {
    const page = document.querySelector('iframe')!.contentWindow as Window & typeof globalThis
    const [clientX, clientY] = [page.innerWidth / 2, page.innerHeight / 2]
    // Browsers report a trackpad pinch as a wheel event with `ctrlKey` set, and a negative
    // `deltaY` enlarges. The point is the middle of the frame in the frame's own coordinates, and
    // the event is built by the frame's own constructor.
    const pinch = { clientX, clientY, deltaY: -40, ctrlKey: true, bubbles: true, cancelable: true }
    page.document.elementFromPoint(clientX, clientY)!.dispatchEvent(new page.WheelEvent('wheel', pinch))
  })
  // Makes sure that the zoom has taken place before the texts are looked at again: a width of 100
  // must grow past 105. Otherwise the next check could merely repeat the first.
  await expect.poll(textWidth).toBeGreaterThan(1.05 * fittedWidth)
  await expect.poll(paintedTexts).toEqual({ areMany: true, blank: [] })
})

test('a picture has its shadow, and a PNG has the picture and the texts', async () => {
  await host.open('samples/elements')
  const rootTopic = {
    id: 'root',
    title: 'Dyed',
    style: { properties: { 'fo:color': '#FF00FF', 'fo:font-size': '40pt', 'svg:fill': '#FFFFFF' } },
    image: { src: 'zuq:resources/landscape.svg', width: 160, height: 100, shadowVisible: true },
  }
  await host.send('Init', { sheets: [{ id: 'sheet', rootTopic }], metadata: DefaultMetadata })
  async function whiteBesidePicture() {
    const { x, y } = await host.find(inMap('[data-view-id="topic-image:root"]'))
    // Two strips, one pixel wide and ten high, 60 and 2 pixels left of the picture. The far one
    // must be all white, 10 of 10, and the near one must have no pure white left because the
    // shadow tints it.
    const [far, near] = [x - 60, x - 2].map(left => ({ x: left, y: y + 40, width: 1, height: 10 }))
    return countOnScreen(white, [far!, near!])
  }
  await expect.poll(whiteBesidePicture).toEqual([10, 0])

  await host.send('PrepareExport', { kind: 'Png' })
  const png = String((await host.event('OnExportPrepared')).data)
  // A PNG holds its width and height as big-endian numbers at bytes 16 and 20, so the area to
  // count in can be read without decoding the image.
  const header = Buffer.from(png, 'base64')
  const whole = { x: 0, y: 0, width: header.readUInt32BE(16), height: header.readUInt32BE(20) }
  // One colour occurs in the text and the other in the picture, so an export that lacks either
  // falls short of the 500 pixels.
  for (const color of [magenta, sunInLandscape]) {
    expect((await countPixels(host.browser, png, color, [whole]))[0]).toBeGreaterThan(500)
  }
})

test('a topic is selected, and gets a title, a note and a numbered equation', async () => {
  const { browser } = host
  await host.open('samples/plain')
  await host.click(inMap('[data-view-id="topic-node:plain-2"]'))
  await expect.poll(() => host.event('UpdateSelectedTopics')).toMatchObject({ ids: ['plain-2'] })
  // Typing on a selected topic replaces its title, unlike F2, which goes on at its end. The stored
  // title must therefore be exactly these words.
  await browser.type(`On the shelf${keys.enter}`)
  await host.find(inMap('svg foreignObject', 'On the shelf'))
  await expect.poll(storedContent).toContain('"title":"On the shelf"')

  await host.menu('Insert', 'Note')
  await host.event('UpdateNotes')
  await host.click({ frame: 'Note', selector: '[role=textbox]' })
  await browser.type(`- ${keys.tab}bread`)
  await expect.poll(storedContent).toMatch(/<ul>.*bread/)

  await host.menu('Insert', 'Equation')
  await host.event('UpdateEquation')
  await host.click({ frame: 'Equation', selector: '#input' })
  await browser.type('a=b \\tag{1}')
  // The numbered row has to be in the preview before Apply is clicked, so that the picture is not
  // made from an unfinished equation.
  await host.find({ frame: 'Equation', selector: '#previewer [data-mml-node=mlabeledtr]' })
  await host.click(button('Apply'))
  // As in Chromium, whatever the device's default font.
  const equation = inMap('[data-view-id="topic-image:plain-2"][href^="data:image/svg+xml"]')
  await expect.poll(() => host.find(equation)).toMatchObject({ width: 151, height: 23 })
})

test('after a dialog the arrow keys go on from the selected topic, and Escape ends an open title', async () => {
  const { browser } = host
  await host.open('samples/plain')
  await host.click(inMap('[data-view-id="topic-node:plain-2"]'))
  await expect.poll(() => host.event('UpdateSelectedTopics')).toMatchObject({ ids: ['plain-2'] })
  const openAndLeaveDialog = async () => {
    await host.menu('File', 'Save as…')
    await host.find({ selector: 'dialog' })
    await browser.type(keys.escape)
  }
  await openAndLeaveDialog()
  // Nothing is clicked after the dialog, so the selection moves from `plain-2` to `plain-5` only
  // if the focus has gone back to the map.
  await browser.type(keys.arrowDown)
  await expect.poll(() => host.event('UpdateSelectedTopics')).toMatchObject({ ids: ['plain-5'] })
  await browser.type('Later')
  await openAndLeaveDialog()
  // The first Escape, inside the helper, closes the dialog. This second one has to reach the title
  // that was left open.
  await browser.type(keys.escape)
  await host.event('FinishEditingTitle')
})

test('the templates are listed, the chart shows its bars, and the talk goes on by a key', async () => {
  await host.open('samples/plan')
  await host.menu('File', 'From a template…')
  await host.find({ selector: '.tiles button', text: 'Logic Chart' })

  await host.click(button('Gantt'))
  // Two days.
  expect(await host.find({ selector: '.gantt-task[data-id=plan-lease]' })).toMatchObject({ width: 252 })

  await host.click(button('Present'))
  async function restingSlide() {
    await host.find({ frame: 'Slides', selector: '.muffin-view-text-view', text: 'Opening a café' })
    return host.browser.run(() => {
      const { slideshow } = document.querySelector<HTMLIFrameElement>('#talk iframe')!.contentWindow as TalkWindow
      // Null stands for a talk that is not ready or is still handling a request, so the poll goes
      // on until the slide rests and the next key is not pressed too early. `Reflect.get` reads
      // the member without the type check on its access.
      return !slideshow || Reflect.get(slideshow, 'isHandlingRequest') ? null : slideshow.currentSlide?.type
    })
  }
  await expect.poll(restingSlide).toBe('topic')
  // The key is sent without a click into the slides first, so it moves the talk on only if the
  // focus is already there.
  await host.browser.type(' ')
  await expect.poll(restingSlide).toBe('list')
})
