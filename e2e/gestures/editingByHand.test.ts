/*
 * Plays edits on the map with a mouse and with a finger and checks the sheet stored afterwards. A
 * table gives each edit a sheet to start from, its gestures and a check; one parameterized test
 * loads the sheet, plays the gestures, checks the result and undoes once, which must restore the
 * sheet. Positions are read from the views as they are drawn, since selecting, zooming and
 * scrolling can shift them. The cases share one host and a growing list of errors, so an error
 * fails later cases too. Two further tests cover a drag cut off by a change of sheet and pinching.
 */
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Point, translate } from '../../src/basics/geometry/point'
import { bottomMiddleOf, centerOf, leftMiddleOf, rightMiddleOf } from '../../src/basics/geometry/rect'
import { DefaultMetadata } from '../../src/document/content/documentTexts'
import { type OpenHost, openHost } from '../openHost'
import { boundsOfView, collectErrors, fingerOf, type Hand, mouseOf, viewOf } from './hands'

let host: OpenHost
let errors: readonly string[]
beforeAll(async () => {
  host = await openHost()
  errors = collectErrors(host)
  await host.open('samples/elements')
})
afterAll(() => host.close())

interface StoredTopic {
  readonly id: string
  readonly children?: Record<string, StoredTopic[]>
  [field: string]: unknown
}
interface StoredSheet {
  readonly rootTopic: StoredTopic
  [field: string]: unknown
}

/**
 * The title equals the id, so a check can read the order of topics from their titles even where a
 * copy has an id of its own. The fields are spread last and win: children given there replace the
 * attached ones.
 */
const topic = (id: string, fields: object = {}, ...attached: StoredTopic[]): StoredTopic => ({
  id,
  title: id,
  ...(attached.length > 0 && { children: { attached } }),
  ...fields,
})

/** Small enough for a phone. */
function sheetWith(root: object = {}, sheet: object = {}, a: object = {}): StoredSheet {
  // Only b has a child, which gives the folding case something to fold.
  const children = [topic('a', a), topic('b', {}, topic('b1')), topic('c')]
  return {
    id: 'sheet',
    rootTopic: topic('r', { structureClass: 'org.korva.ui.logic.right', ...root }, ...children),
    ...sheet,
  }
}

const childrenOf = ({ rootTopic }: StoredSheet, list = 'attached') => rootTopic.children?.[list] ?? []
const orderOf = (sheet: StoredSheet) =>
  childrenOf(sheet)
    .map(({ title }) => title)
    .join(' ')

const bounds = (id: string) => boundsOfView(host, id)
const middle = async (id: string) => centerOf(await bounds(id))
const node = (id: string) => bounds(`topic-node:${id}`)

/**
 * The event is dispatched by script instead of tapping, so no pointer touches the map and the
 * selection isn't disturbed.
 */
const closeMenu = () => host.page.locator('#status').dispatchEvent('pointerdown')

function gesturesOf(hand: Hand, isFinger: boolean) {
  async function lift(point: Point): Promise<void> {
    // Older events are dropped first, so that the wait below can't be met by a lift from an
    // earlier gesture.
    await host.forgetEvents()
    await hand.press(point)
    // A finger lifts most things only by resting on them.
    if (isFinger) await host.event('OnLiftView')
  }
  return {
    hand,
    lift,
    async drag(from: Point, to: Point): Promise<void> {
      await lift(from)
      // A short step comes first, so that the page sees movement close to the start before the
      // pointer goes to its target.
      await hand.move(translate(from, 12, 12))
      await hand.move(to)
      await hand.release()
    },
    tap: hand.tap,
    /** Until the page has taken it for a single tap. A finger's tap opens the host's menu: an item is chosen, or it is closed. */
    async select(point: Point, menuItem?: string): Promise<void> {
      await host.forgetEvents()
      await hand.tap(point)
      await host.event('OnTapView')
      const item = host.page.getByRole('menuitem', { name: menuItem })
      // A finger picks the item from the menu that its own tap has opened; with the mouse the same
      // command comes from the host's Insert menu.
      if (menuItem) await (isFinger ? item.click() : host.menu('Insert', menuItem))
      else await closeMenu()
    },
  }
}

/**
 * The check throws if the stored sheet is wrong. Whatever play does has to add up to a single step
 * for undo, so selecting may be part of it but a second edit may not.
 */
type Edit = readonly [
  name: string,
  before: StoredSheet,
  play: (gestures: ReturnType<typeof gesturesOf>) => Promise<void>,
  check: (sheet: StoredSheet) => void,
]

const withRelationship = sheetWith({}, { relationships: [{ id: 'rel', end1Id: 'r', end2Id: 'c', title: 'why' }] })
const matrix = sheetWith(
  { structureClass: 'org.korva.ui.spreadsheet' },
  {},
  { children: { attached: [topic('x', { labels: ['p'] })] } },
)
const columnsOf = (sheet: StoredSheet) => JSON.stringify(sheet.rootTopic.extensions)
/**
 * Uses the code of the first character only, in hexadecimal: p is 112, so the id ends in _70.
 * Labels must therefore be one character long here.
 */
const headId = (label: string) => `matrix-head:r:matrix-secondary-head:r:_${label.charCodeAt(0).toString(16)}`

/**
 * Drop points are relative to other topics. In the first case a is dropped 12 pixels below c, the
 * last child, which turns a b c into b c a.
 */
const edits: readonly Edit[] = [
  [
    'reorders',
    sheetWith(),
    async ({ drag }) => drag(centerOf(await node('a')), translate(bottomMiddleOf(await node('c')), -10, 12)),
    sheet => expect(orderOf(sheet)).toBe('b c a'),
  ],
  [
    'detaches beyond the edge, while the map follows',
    sheetWith(),
    async ({ lift, hand }) => {
      const root = await node('r')
      await lift(centerOf(await node('a')))
      const frame = await host.page.locator('#page').boundingBox()
      // Goes left of the root, away from its children, then down to 3 pixels above the lower edge
      // of the page, where the pointer stays while the map scrolls.
      await hand.move(translate(root, -20, 150))
      await hand.move({ x: root.x - 20, y: (frame?.y ?? 0) + (frame?.height ?? 0) - 3 })
      // Asks for the position directly, since bounds would wait for the root to come to rest. The
      // release must come only after the map has moved up by more than 100 pixels.
      await expect.poll(async () => (await viewOf(host, 'topic-node:r').boundingBox())?.y).toBeLessThan(root.y - 100)
      await hand.release()
    },
    sheet => expect(childrenOf(sheet, 'detached')).toMatchObject([{ id: 'a' }]),
  ],
  [
    'folds',
    sheetWith(),
    async gestures => {
      await gestures.select(centerOf(await node('b')))
      await gestures.tap(await middle('topic-fold-button:b'))
    },
    sheet => expect(childrenOf(sheet)[1]).toMatchObject({ branch: 'folded' }),
  ],
  [
    'changes a width',
    sheetWith(),
    async gestures => {
      await gestures.select(centerOf(await node('a')))
      // Measured after the selection, once the node has come to rest, so that the drag starts
      // exactly on the edge.
      const edge = rightMiddleOf(await node('a'))
      await gestures.drag(edge, translate(edge, 40, 0))
    },
    sheet => expect(childrenOf(sheet)[0]?.customWidth).toBeGreaterThan(70),
  ],
  [
    'resizes a picture',
    sheetWith({}, {}, { image: { src: 'zuq:resources/landscape.svg', width: 80, height: 50 } }),
    async gestures => {
      await gestures.select(await middle('topic-image:a'))
      await gestures.select(translate(await middle('topic-image:a'), 0, -12))
      const handle = await middle('topic-image-resize-handle-down-right:a')
      // At the zoomed-out scale of 0.8, 24 pixels on the screen are 30 in the map, which takes the
      // width from 80 to about 50. The check allows for less than 5 to either side of 51.
      await gestures.drag(handle, translate(handle, -24, -16))
    },
    sheet => expect(childrenOf(sheet)[0]).toMatchObject({ image: { width: expect.closeTo(51, -1) } }),
  ],
  [
    'widens a boundary',
    sheetWith({ boundaries: [{ id: 'bd', range: '(0,0)', title: 'T' }] }),
    async gestures => {
      await gestures.select(await middle('boundary-title:bd'))
      // The range holds the first and last index of the children covered. Pulling the end from a
      // down to b turns (0,0) into (0,1).
      await gestures.drag(await middle('boundary-resize-handle-end:bd'), bottomMiddleOf(await node('b')))
    },
    sheet => expect(sheet.rootTopic.boundaries).toMatchObject([{ range: '(0,1)' }]),
  ],
  [
    'widens a summary',
    sheetWith({
      summaries: [{ id: 'sm', range: '(0,0)', topicId: 's' }],
      children: { attached: [topic('a'), topic('b')], summary: [topic('s')] },
    }),
    async gestures => {
      await host.send('SelectTopic', { id: 's' })
      // The handle goes by the id of the summary's topic, s, and not by that of the summary, sm.
      await gestures.drag(await middle('summary-resize-handle-end:s'), bottomMiddleOf(await node('b')))
    },
    sheet => expect(sheet.rootTopic.summaries).toMatchObject([{ range: '(0,1)' }]),
  ],
  [
    'draws a relationship',
    sheetWith(),
    async gestures => {
      await gestures.select(centerOf(await node('a')), 'Relationship')
      // The second tap counts as the other end only once the page asks for it. The topic selected
      // first becomes end1, the one tapped next end2.
      await host.page.getByText('Tap the other end').waitFor()
      await gestures.tap(centerOf(await node('r')))
    },
    sheet => expect(sheet.relationships).toMatchObject([{ end1Id: 'a', end2Id: 'r' }]),
  ],
  [
    'draws one to a new topic, and gets no menu for that tap',
    sheetWith(),
    async gestures => {
      await gestures.select(centerOf(await node('a')), 'Relationship')
      await host.page.getByText('Tap the other end').waitFor()
      await gestures.tap(translate(bottomMiddleOf(await node('c')), 0, 120))
      // Makes sure that the tap has been handled. Without this wait the count could be zero just
      // because a menu had not opened yet.
      await host.event('OnTapBlankArea')
      expect(await host.page.getByRole('menuitem').count()).toBe(0)
    },
    sheet => expect(sheet.relationships).toMatchObject([{ end1Id: 'a', end2Id: childrenOf(sheet, 'detached')[0]?.id }]),
  ],
  [
    'bends it',
    withRelationship,
    async gestures => {
      await gestures.select(await middle('relationship-title:rel'))
      // The relationship is selected by its title first; middle then waits until the control point
      // is there and at rest.
      const handle = await middle('relationship-control-point:control-point-1:rel')
      await gestures.drag(handle, translate(handle, -40, 60))
    },
    sheet => expect(sheet.relationships).toMatchObject([{ controlPoints: { 0: { x: expect.any(Number) } } }]),
  ],
  [
    'reattaches it',
    withRelationship,
    async gestures => {
      await gestures.select(await middle('relationship-title:rel'))
      await gestures.drag(
        await middle('relationship-control-point:target-point:rel'),
        translate(leftMiddleOf(await node('a')), -8, 0),
      )
    },
    sheet => expect(sheet.relationships).toMatchObject([{ end2Id: 'a' }]),
  ],
  [
    'moves the legend',
    sheetWith({}, { legend: { visibility: 'visible', position: { x: -60, y: 200 } } }),
    async ({ drag }) => {
      // The map is shown at 0.8 of its size, so 32 by 24 pixels are 40 by 30 in the map: x goes
      // from -60 to -20 and y from 200 to 230.
      const title = await middle('legend-title')
      await drag(title, translate(title, 32, 24))
    },
    sheet => expect(sheet.legend).toMatchObject({ position: { x: expect.closeTo(-20, 0), y: expect.closeTo(230, 0) } }),
  ],
  [
    'adds a column',
    matrix,
    async ({ tap }) => {
      await host.send('SelectTopic', { id: 'r' })
      await tap(await middle('matrix-plus-button:column:r'))
    },
    sheet => expect(columnsOf(sheet)).toContain('Label 1'),
  ],
  [
    'moves a column',
    matrix,
    async ({ drag }) => {
      // The check looks at the order within the serialized extensions, where p must now come
      // behind another column.
      const head = await middle(headId('p'))
      await drag(head, translate(head, 60, 0))
    },
    sheet => expect(columnsOf(sheet)).toMatch(/"content":"".*"content":"p"/),
  ],
  [
    'ticks a to-do',
    sheetWith({}, {}, { extensions: [{ provider: 'org.korva.ui.task', content: { status: 'todo' } }] }),
    async ({ tap }) => tap(await middle('topic-task-button:a')),
    sheet => expect(JSON.stringify(childrenOf(sheet)[0])).toContain('"done"'),
  ],
]

/**
 * Kept apart from the other edits because it needs a held key, so it is played with the mouse
 * only. The copy lands behind c while the original stays in front.
 */
const copies: Edit = [
  'copies',
  sheetWith(),
  async ({ drag }) => {
    await host.page.keyboard.down('Alt')
    await drag(centerOf(await node('a')), translate(bottomMiddleOf(await node('c')), -10, 12))
    await host.page.keyboard.up('Alt')
  },
  sheet => expect(orderOf(sheet)).toBe('a b c a'),
]

async function nextSheet(): Promise<StoredSheet> {
  const content = await host.content()
  // The revision is left out, so that a sheet can equal its former self after an undo whatever its
  // revision says. Only the first sheet is read.
  const { revisionId: _, ...sheet } = JSON.parse(String(content))[0]
  return sheet
}

const cases = [
  ...[...edits, copies].map(edit => ['mouse', ...edit] as const),
  ...edits.map(edit => ['finger', ...edit] as const),
]

test.each(cases)('a %s %s in one step', async (device, _, before, play, check) => {
  const isFinger = device === 'finger'
  await host.page.setViewportSize({ width: isFinger ? 390 : 1200, height: 800 })
  await host.forgetEvents()
  await host.send('Init', { sheets: JSON.stringify([before]), metadata: DefaultMetadata, isCreating: false })
  await host.shown()
  // The state to return to is what the editor stores after loading, not the sheet passed in, so
  // anything filled in on loading doesn't count as a difference.
  const original = await nextSheet()
  // All of the map shows, so that it doesn't move by itself to reveal what is selected.
  await host.send('ZoomOut')
  // Shifts the map 100 pixels to the left, which leaves more room on the right, where the branches
  // grow.
  await host
    .editor()
    .locator('.sheet.active')
    .evaluate(sheet => sheet.scrollBy(100, 0))
  // The last tap of the case before may have opened one, which would lie over the map.
  await closeMenu()
  // Events from loading and zooming must not be taken for results of the gestures.
  await host.forgetEvents()

  await play(gesturesOf(isFinger ? await fingerOf(host) : mouseOf(host), isFinger))
  check(await nextSheet())

  await host.forgetEvents()
  // Exactly one undo is sent. An edit that had been recorded as two steps would leave a difference
  // from the original.
  await host.send('Undo')
  expect(await nextSheet()).toEqual(original)
  expect(errors).toEqual([])
})

test('a drag ends when its sheet is left', async () => {
  const sheets = [sheetWith(), { id: 'other', rootTopic: topic('o') }]
  await host.forgetEvents()
  await host.send('Init', { sheets: JSON.stringify(sheets), metadata: DefaultMetadata })
  await host.shown()
  const mouse = mouseOf(host)
  const preview = viewOf(host, 'drag-preview:topic-node:a')
  await mouse.press(centerOf(await node('a')))
  await mouse.move({ x: 200, y: 600 })
  // Proves that the drag is really under way before the sheet changes; otherwise the test could
  // pass without any drag.
  await preview.waitFor({ state: 'attached' })
  await host.send('SwitchSheet', { id: 'other' })
  // The button is let go only after the switch, while the other sheet shows, so the drag can't
  // have ended by an ordinary drop.
  await mouse.release()
  await host.send('SwitchSheet', { id: 'sheet' })
  // Waits until the first sheet is drawn again. The preview is looked for in the active sheet
  // only, so counting earlier could give zero for the wrong reason.
  await node('a')
  expect(await preview.count()).toBe(0)
})

test('two fingers, one of them beside the map, don’t enlarge the whole page', async () => {
  const phone = { viewport: { width: 390, height: 800 }, hasTouch: true, isMobile: true }
  // Takes away one of two protections against zooming, the viewport setting or the style, so that
  // each has to hold alone.
  async function scaleAfterPinchWithout(take: (page: Page) => Promise<unknown>): Promise<number | undefined> {
    const page = await host.page.context().browser()!.newPage(phone)
    await page.goto(`${host.url}?map=samples/plain`)
    await take(page)
    const head = await page.locator('header').boundingBox()
    const devTools = await page.context().newCDPSession(page)
    // Each height stands for one finger, and its index serves as the id, which keeps the fingers
    // apart from one event to the next. The end of the touch is sent without any points.
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...heights: readonly number[]) =>
      devTools.send('Input.dispatchTouchEvent', { type, touchPoints: heights.map((y, id) => ({ x: 200, y, id })) })
    const below = (head?.height ?? 0) + 20
    // One finger rests on the header at height 10, the other starts 20 pixels below the header's
    // height. In 20 steps it moves 400 pixels down, a wide pinch.
    await touch('touchStart', 10, below)
    for (let step = 1; step <= 20; step++) await touch('touchMove', 10, below + 20 * step)
    await touch('touchEnd')
    // Gives the browser time to apply a zoom, which would otherwise be missed. A scale of 1 means
    // that the page is not enlarged.
    await page.waitForTimeout(200)
    const scale = await page.evaluate(() => visualViewport?.scale)
    await page.close()
    return scale
  }
  // Leaves only the width in the setting, so that any limit on zooming it held is gone.
  const takeSetting = (page: Page) =>
    page.locator('meta[name=viewport]').evaluate(meta => meta.setAttribute('content', 'width=device-width'))
  const takeStyle = (page: Page) => page.addStyleTag({ content: ':root { touch-action: auto !important }' })
  // Safari heeds only the style. Chromium forgets the setting once two fingers were on an embedded page.
  expect(await scaleAfterPinchWithout(takeSetting)).toBe(1)
  expect(await scaleAfterPinchWithout(takeStyle)).toBe(1)
})
