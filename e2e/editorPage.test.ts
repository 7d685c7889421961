/*
 * Runs the editor in its host page through what a user does: opening, saving, panning, zooming,
 * switching sheets, following links and choosing maps. One host serves all tests, and the travel
 * sample is opened before each, so a test starts from a known map even if the last one left the
 * page elsewhere. Tests forget past events before they send a command and then wait for what it
 * causes. Much happens a little later in the page, so many expectations are polled.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { DefaultMetadata } from '../src/document/content/documentTexts'
import { type OpenHost, openHost } from './openHost'

let host: OpenHost
beforeAll(async () => {
  host = await openHost()
})
afterAll(() => host.close())
beforeEach(() => host.open('samples/travel'))

const placeOf = (text: string) => host.placeOf(text)
/**
 * Answers the parsed sheets of the whole map, from which the tests take the titles.
 */
const titles = async () => JSON.parse(await host.content())

test('a map opens, and what is changed by command can be undone, redone, saved and reopened', async () => {
  const place = await placeOf('Two weeks in Portugal')
  expect(place).not.toBeNull()

  // The events are forgotten before each command, so that the content read afterwards is the one
  // which that command caused.
  await host.forgetEvents()
  await host.send('RenameSheet', { id: 'trip-sheet', title: 'Next summer' })
  expect((await titles())[0].title).toBe('Next summer')
  await host.forgetEvents()
  await host.send('Undo')
  expect((await titles())[0].title).toBe('Portugal')
  await host.forgetEvents()
  await host.send('Redo')
  const saved = await titles()
  expect(saved[0].title).toBe('Next summer')

  await host.save('Our trip')
  await host.open('maps/Our trip')
  const reopened = await titles()
  // Each writing makes new ids for revisions and styles.
  const withoutFreshIds = (content: unknown) =>
    JSON.parse(JSON.stringify(content), function (this: object, key, value) {
      // Ids are dropped only beside `properties`, so the others must survive saving and reopening
      // unchanged.
      return key === 'revisionId' || (key === 'id' && 'properties' in this) ? undefined : value
    })
  expect(withoutFreshIds(reopened)).toEqual(withoutFreshIds(saved))
  expect(await placeOf('Two weeks in Portugal')).toEqual(place)
  expect(host.errors).toEqual([])
})

test.each(['plain', 'travel', 'elements'])('the sample "%s" looks the same after saving and reopening', async name => {
  await host.open(`samples/${name}`)
  const picture = await host.picture()
  await host.save(`Copy of ${name}`)
  await host.open(`maps/Copy of ${name}`)
  // The bytes of the two pictures must be equal, so a single differing pixel fails.
  expect((await host.picture()).equals(picture)).toBe(true)
})

test('the page global `crumb` is the editor of the map that is shown', async () => {
  // Read inside the page, where the global lives; `File`, `New` must make it lead to the new map
  // and not the former one.
  const rootTitle = () => host.editor().evaluate(() => window.crumb?.$doc.value.sheets[0]?.rootTopic.title)
  expect(await rootTitle()).toBe('Two weeks in Portugal')
  await host.menu('File', 'New')
  await expect.poll(rootTitle).toBe('Central Topic')
})

test.each(['editor', 'presentation', 'note', 'equation'])(
  'the document of the page "%s" has the language that its address names',
  async name => {
    await host.page.goto(`${host.url}${name}.html?lang=zh-TW`)
    await expect.poll(() => host.page.getAttribute('html', 'lang')).toBe('zh-TW')
  },
)

test('a map whose layout fails keeps no host waiting, and is drawn after its next change', async () => {
  // No map is known to do this: here the platform refuses to compare the labels.
  await host.editor().evaluate(() => {
    // `compare` is a getter on the prototype, so its descriptor has to be replaced; a plain
    // assignment wouldn't do.
    const compare = Object.getOwnPropertyDescriptor(Intl.Collator.prototype, 'compare')!
    // Puts the real getter back before it throws, so exactly one comparison fails and the layout
    // after the next change succeeds.
    const refuse = () => {
      Object.defineProperty(Intl.Collator.prototype, 'compare', compare)
      throw new Error('Refused')
    }
    Object.defineProperty(Intl.Collator.prototype, 'compare', { ...compare, get: refuse })
  })
  // It takes two labels and automatic sorting for a comparison to happen at all.
  const rootTopic = { id: 'root', title: 'Labelled', labels: ['b', 'a'] }
  // The wait begins before the map is sent, or the message could pass unheard.
  const failure = host.page.waitForEvent('console', log => log.text().startsWith('The sheet could not be laid out'))
  await host.forgetEvents()
  await host.send('Init', {
    sheets: [{ id: 'sheet', class: 'sheet', labelSortOrder: 'auto', rootTopic }],
    metadata: '{ "dataStructureVersion": "3" }',
  })
  await failure
  // Even after the failure the host must be told that nothing is pending any more.
  await expect.poll(() => host.event('SheetFigurePending')).toEqual({ pending: false })

  await host.send('RenameSheet', { id: 'sheet', title: 'Changed' })
  await expect.poll(() => placeOf('Labelled')).not.toBeNull()
})

test('one finger pans the map, two zoom it', async () => {
  const session = await host.page.context().newCDPSession(host.page)
  // The index serves as the id of a finger, so each stays the same finger from one event to the
  // next. No fingers at the end means that all were lifted.
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...fingers: readonly number[]) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints: fingers.map((x, id) => ({ x, y: 200, id })) })
  const before = (await placeOf('Two weeks in Portugal'))!
  await touch('touchStart', 300)
  for (const x of [320, 340, 360]) await touch('touchMove', x)
  await touch('touchEnd')
  // How far depends on which moves a busy browser leaves out, and on the glide that follows.
  await expect.poll(async () => (await placeOf('Two weeks in Portugal'))?.x).toBeGreaterThanOrEqual(before.x + 20)

  await touch('touchStart', 300, 400)
  // The fingers go from 100 to 200 apart, which would double the map; 1.5 leaves room for moves
  // that are dropped.
  for (const step of [10, 30, 50]) await touch('touchMove', 300 - step, 400 + step)
  await touch('touchEnd')
  await expect.poll(async () => (await placeOf('Two weeks in Portugal'))?.width).toBeGreaterThan(before.width * 1.5)
  expect(host.errors).toEqual([])
})

test('the wheel pans and zooms the map, the bar switches sheets', async () => {
  const before = (await placeOf('Two weeks in Portugal'))!
  const frame = (await host.page.locator('#page').boundingBox())!
  // The wheel acts where the pointer is, so it must be over the map first.
  await host.page.mouse.move(frame.x + 600, frame.y + 300)
  await host.page.mouse.wheel(0, 100)
  await expect.poll(async () => (await placeOf('Two weeks in Portugal'))?.y).toBe(before.y - 100)
  await host.page.getByLabel('Zoom in').click()
  await expect.poll(async () => (await placeOf('Two weeks in Portugal'))?.width).toBeGreaterThan(before.width)
  const zoom = () => host.page.textContent('#zoom')
  await expect.poll(zoom).not.toBe('100 %')
  const enlarged = await zoom()

  await host.page.selectOption('#sheets', { label: 'Kitchen' })
  await expect.poll(() => placeOf('A new kitchen')).not.toBeNull()
  // The zoom belongs to the sheet: the other one starts at 100 %, and going back brings the
  // enlarged value again.
  await expect.poll(zoom).toBe('100 %')
  await host.page.selectOption('#sheets', { index: 0 })
  await expect.poll(zoom).toBe(enlarged)
  expect(host.errors).toEqual([])
})

test('a sheet stays as it was enlarged while another one is looked at for a moment', async () => {
  // Loads the page anew with the map in its address, so that the fitting after the first showing
  // is still to come while the test zooms.
  await host.page.goto(`${host.url}?map=samples/travel`)
  await host.shown()
  await host.page.getByLabel('Zoom in').click({ clickCount: 2 })
  const zoom = () => host.page.textContent('#zoom')
  const enlarged = await zoom()
  await host.page.selectOption('#sheets', { label: 'Kitchen' })
  await expect.poll(() => placeOf('A new kitchen')).not.toBeNull()
  await host.page.selectOption('#sheets', { index: 0 })
  // A sheet is fitted to the window again a little after it was first shown.
  await host.page.waitForTimeout(1000)
  expect(await zoom()).toBe(enlarged)
})

test('a topic that is picked in the outline right after a large map was opened stays in view', async () => {
  await host.page.goto(`${host.url}?map=samples/plain`)
  await host.shown()
  const attached = Array.from({ length: 200 }, (_, index) => ({ id: `${index}`, title: `Topic ${index}` }))
  const rootTopic = { id: 'r', structureClass: 'org.korva.ui.logic.right', children: { attached } }
  await host.forgetEvents()
  await host.send('Init', { sheets: JSON.stringify([{ id: 's', rootTopic }]), metadata: DefaultMetadata })
  await host.shown()
  await host.send('TapTopicInOutline', { id: '190' })
  // A topic that isn't drawn has no place; 800 then stands in for it and counts as out of view.
  const isInView = async () => ((await placeOf('Topic 190'))?.y ?? 800) < 700
  await expect.poll(isInView).toBe(true)
  // A map is fitted to the window again a little after it was first shown.
  await host.page.waitForTimeout(1000)
  expect(await isInView()).toBe(true)
})

test('a click on the icon beside a title opens the note, and follows the link', async () => {
  const { page } = host
  await host.open('samples/elements')
  // `force` skips Playwright's check that the icon itself would receive the click.
  const clickIcon = (topicId: string) =>
    host.editor().locator(`[data-view-id="topic-info-button:${topicId}"]`).click({ force: true })
  await clickIcon('all-6')
  await page.getByRole('heading', { name: 'Note' }).waitFor()
  // The map may move to keep the topic in view beside the panel.
  await host.picture()
  // The wait for the new page starts together with the click, so its opening can't be missed.
  const [opened] = await Promise.all([page.context().waitForEvent('page'), clickIcon('all-15')])
  await opened.close()
  // This link leads to a topic of the same map, so a selection is expected instead of a new page.
  await clickIcon('all-16')
  await expect.poll(() => host.event('UpdateSelectedTopics')).toMatchObject({ ids: ['all-signs'] })
})

test('a choice of a map that comes late replaces nothing newer', async () => {
  await host.open('samples/plain')
  // The promise's function runs at once, so `release` is the real one before the route can need
  // it.
  let release = () => {}
  const isReleased = new Promise<void>(resolve => {
    release = resolve
  })
  // Holds the request for the chosen map back until the new map is shown, which makes the older
  // choice arrive last.
  await host.page.route('**/open', async route => {
    await isReleased
    await route.continue()
  })
  await host.menu('File', 'Open…')
  const isAsked = host.page.waitForRequest('**/open')
  await host.page.click('#panel >> text=elements')
  await isAsked
  await host.menu('File', 'New')
  await expect.poll(() => placeOf('Central Topic')).not.toBeNull()
  // Listening starts before the release. The closing request tells that the late map was dealt
  // with, and only then does the title prove that it replaced nothing.
  const isClosed = host.page.waitForRequest('**/close')
  release()
  await isClosed
  expect(await host.page.title()).toBe('Untitled')
  // The page is shared, so a route left behind would also catch the requests of later tests.
  await host.page.unroute('**/open')
})
