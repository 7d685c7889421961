/*
 * Checks that what the format panel changes reaches the page's reports, the saved content and the
 * panel's own fields. All tests share one host and run in order, with the panel's reports switched
 * on before the first. The table test makes a sheet, selects something in it, changes the
 * properties that belong to that selection and collects their keys, which the test after it
 * counts. The remaining tests work the panel by mouse and keyboard.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { PropertyValue } from '../../src/editing/properties/propertiesRegistration'
import type { HostEvents } from '../../src/editor/hostEvents'
import type { PropertyRecord } from '../../src/editor/panels/formatPanel'
import { type OpenHost, openHost } from '../openHost'

let host: OpenHost
beforeAll(async () => {
  host = await openHost()
  await host.open('samples/elements')
  await host.send('ToggleFormatPanel', { isShowing: true })
})
afterAll(() => host.close())

const topic = (id: string, rest: object = {}) => ({ id, class: 'topic', title: id, ...rest })
/**
 * `rest` is spread last, so a `children` in it would replace the two topics made here.
 */
const parent = (id: string, rest: object = {}) =>
  topic(id, { children: { attached: [topic(`${id} 1`), topic(`${id} 2`)] }, ...rest })
const at = (x: number, y: number) => ({ position: { x, y } })

/**
 * Holds one thing of each kind that the table below selects. Titles of topics equal their ids, so
 * a topic can be found by command and by its text alike. The relationship and the summary refer to
 * `float`, `main` and `sum` by id, so these have to keep their names.
 */
const sheetWith = (properties: object) => ({
  id: 'sheet',
  class: 'sheet',
  title: 'Sheet',
  style: { properties },
  rootTopic: topic('root', {
    structureClass: 'org.korva.ui.map.unbalanced',
    children: {
      attached: [parent('main', { image: { src: 'zuq:resources/lake.svg', width: 80, height: 50 } }), topic('other')],
      summary: [topic('sum')],
      detached: [
        topic('float', at(-300, -250)),
        parent('matrix', { ...at(-400, 250), structureClass: 'org.korva.ui.spreadsheet' }),
        parent('grid', { ...at(300, 250), structureClass: 'org.korva.ui.grid' }),
      ],
    },
    boundaries: [{ id: 'boundary', class: 'boundary', range: '(1,1)', title: 'The boundary' }],
    summaries: [{ id: 'summary', class: 'summary', range: '(0,0)', topicId: 'sum' }],
  }),
  relationships: [{ id: 'line', class: 'relationship', end1Id: 'float', end2Id: 'main', title: 'The line' }],
})

const coloredBranches = { 'multi-line-colors': '#F9423A #F6A04D' }

/**
 * Events are forgotten before the new sheets go in, so that reports read later don't stem from the
 * map before. `sheets` may be an array, as from `sheetWith`, or the text that `host.content()`
 * gave.
 */
async function show(sheets: unknown): Promise<void> {
  await host.forgetEvents()
  await host.send('Init', { sheets, metadata: '{ "dataStructureVersion": "3", "layoutEngineVersion": "5" }' })
  await host.shown()
}

/**
 * Clicks by coordinates in the middle of the first match, so whatever lies on top at that point
 * gets the click. Something that is not visible has no box, and the test then fails here.
 */
async function click(selector: string): Promise<void> {
  const box = await host.editor().locator(`.sheet.active ${selector}`).first().boundingBox()
  await host.page.mouse.click(box!.x + box!.width / 2, box!.y + box!.height / 2)
}

/**
 * These return functions because the table below is built before `beforeAll` has set `host`; it is
 * read only when a row runs.
 */
const selectTopic = (id: string) => () => host.send('SelectTopic', { id })
const selectByTitle = (title: string) => () => click(`foreignObject:has-text("${title}")`)
async function selectPicture(): Promise<void> {
  await host.send('SelectTopic', { id: 'main' })
  await click('image[href*="lake"]')
}

type Report = HostEvents['OnPropertyChanged']['data']

/** The newest report of every key, in the page's order. */
const reports = async (): Promise<Report[]> =>
  host.page.evaluate(() =>
    window.receivedEvents
      .filter(({ name }) => name === 'OnPropertyChanged')
      .slice(-100)
      .map(({ payload }) => payload.data as Report),
  )

/**
 * Polls until the newest report of the key has the value. Numbers may differ by less than 0.05, so
 * 29.04 passes for 29 and 29.06 does not; other values, such as the object of a font, have to be
 * equal in full.
 */
async function shows(key: string, value: PropertyValue): Promise<void> {
  const shown = async () => (await reports()).find(report => report.key === key)?.property?.value
  const expected = expect.poll(shown, { message: key, interval: 10 })
  await (typeof value === 'number' ? expected.toBeCloseTo(value, 1) : expected.toEqual(value))
}

/**
 * Looked up by the `type` in a report. Colors go as strings, while a font with its weight and
 * slant has a command of its own.
 */
const commands = {
  string: 'ChangeStringProperty',
  boolean: 'ChangeBooleanProperty',
  number: 'ChangeNumberProperty',
  FontAttributesProperty: 'ChangeFontAttributesOrFontFamilyProperty',
}

/**
 * Picks a value that differs from the present one, since setting the same value again would prove
 * nothing. A size of 13.6 becomes 16: rounded to 14, plus 2. The fill '#33AABBCC' of a boundary
 * becomes '#33123456', which keeps its opacity.
 */
function otherValueOf(key: string, { value, possibleValues = [] }: PropertyRecord): PropertyValue {
  if (typeof value === 'boolean') return !value
  if (typeof value === 'number')
    return { globalLineColor: 0.4, globalLineWidth: 4, topicImageOpacity: 29 }[key] ?? Math.round(value) + 2
  if (typeof value === 'object') return { family: 'Arvo', weight: 700, italic: true }
  if (key.endsWith('FontFamily')) return 'Arvo'
  if (key === 'topicQuickStyle') return 'importantTopic'
  // A boundary's fill is never more opaque than the boundary.
  if (key.endsWith('Color')) return key === 'boundaryFillColor' ? `${value.slice(0, 3)}123456` : '#FF123456'
  // The last choice that isn't the present one: of a, b and c it gives c, or b where c is set.
  // With no other choice it gives null.
  return possibleValues.filter(choice => choice !== value).at(-1) ?? null
}

/**
 * Filled by all rows of the table. Being a set, it counts a key once even if the patterns of two
 * rows match it.
 */
const seenKeys = new Set<string>()

// Each row pairs a selection with the keys that are tested under it. Lookaheads divide keys with a
// common beginning: `topicX` is left out for the main topic and tested on the floating one, and
// `topicImage…` is left to the picture. A row without a style gets the colored branches.
test.each<[what: string, keys: RegExp, select: () => Promise<void>, sheetStyle?: object]>([
  [
    'the map',
    /^(map|multi|tapered|mainBranch|floating|compact|topicOverl|justify|auto|global(?!LineColor)|cjk|relationshipAuto)/,
    async () => {},
  ],
  ['a map with one color', /^globalLineColor/, async () => {}, { 'multi-line-colors': 'none' }],
  ['the central topic', /^topic(Multi|Tapered)|Structure/, selectTopic('root')],
  ['a main topic', /^topic(?!Overl|Multi|Tapered|Image|X|Y)|^(list|summary)Slide/, selectTopic('main')],
  ['a floating topic', /^topic[XY]$/, selectTopic('float')],
  ['a matrix', /^cellMerging/, selectTopic('matrix')],
  ['a grid', /^numberOfColumns/, selectTopic('grid')],
  ['a summary', /^summary(?!Slide)/, selectTopic('sum')],
  ['a picture', /^topicImage/, selectPicture],
  ['a relationship', /^relationship(?!Auto)/, selectByTitle('The line')],
  ['a boundary', /^boundary/, selectByTitle('The boundary')],
])('every property of %s is changed, reported, saved and taken back', async (_, keys, select, style) => {
  // The pattern of the central topic finds `Structure` anywhere, so it would also take
  // `numberOfColumnsForGridStructure`. That key is kept for the row whose pattern starts with
  // `^number`, where a grid is selected.
  const wanted = async () =>
    (await reports()).filter(
      ({ key }) => keys.test(key) && (key !== 'numberOfColumnsForGridStructure' || keys.source.startsWith('^number')),
    )
  const open = async (sheets: unknown) => {
    await show(sheets)
    await select()
    await expect
      .poll(async () => (await wanted()).filter(({ key, property }) => !property?.mutable && key !== 'topicHeight'), {})
      .toEqual([])
  }
  await open([sheetWith(style ?? coloredBranches)])

  const saved: { key: string; value: PropertyValue; content: unknown }[] = []
  // The list is read once, before the first change. Each round ends with an undo, so
  // `property.value` is still the value to come back to.
  for (const { key, type, property } of await wanted()) {
    seenKeys.add(key)
    // Such a key has been counted above, but there is nothing to change.
    if (!property?.mutable) continue
    const value = otherValueOf(key, property)
    await host.forgetEvents()
    await host.send(commands[type], { key, value })
    await shows(key, value)
    saved.push({ key, value, content: await host.content() })
    // Without this, the content event of the change itself could pass for that of the undo.
    await host.forgetEvents()
    await host.send('Undo')
    await host.event('UpdateContentJson')
    await shows(key, property.value)
  }
  // The saved contents are loaded only now, because each replaces the map on which the loop above
  // makes and undoes its changes.
  for (const { key, value, content } of saved) {
    await show(content)
    await select()
    await shows(key, value)
  }
  expect(host.errors).toEqual([])
})

// Needs all rows of the table to have run before. The same hundred is the number of reports that
// `reports` looks back on, so a new property changes both.
test('those were all hundred', () => expect(seenKeys.size).toBe(100))

const control = (key: string) => host.page.locator(`#panel [name="${key}"]`)

test('all steps of a slider, and all colors tried in a picker, are taken back at once', async () => {
  // Opens the panel for the next three tests too, which use its fields without opening it
  // themselves.
  await host.menu('View', 'Format')
  await show([sheetWith(coloredBranches)])
  await host.send('SelectTopic', { id: 'other' })
  await host.send('ChangeNumberProperty', { key: 'topicFontSize', value: 20 })
  await host.send('ChangeStringProperty', { key: 'topicFillColor', value: '#33000001' })
  await shows('topicFontSize', 20)
  await shows('topicFillColor', '#33000001')

  // The three sizes up to the finish make one step for the undo.
  await host.send('StartContiguousEditing', { type: 'slider' })
  for (const value of [21, 22, 23]) {
    await host.send('ChangeNumberProperty', { key: 'topicFontSize', value })
    await shows('topicFontSize', value)
  }
  await host.send('FinishContiguousEditing', { type: 'slider' })

  await control('topicFillColor').focus()
  for (const color of ['110000', '220000']) {
    // Setting a value by script fires no event, so the input event is sent by hand.
    await control('topicFillColor').evaluate((picker: HTMLInputElement, value) => {
      picker.value = value
      picker.dispatchEvent(new Event('input', { bubbles: true }))
    }, `#${color}`)
    await shows('topicFillColor', `#FF${color}`)
  }
  await control('topicFontItalic').click()
  await shows('topicFontItalic', true)

  // The first undo takes back the italics, the second both picked colors, so the fill is #33000001
  // again while the size is still 23. The third goes from 23 past 22 and 21 to 20.
  await host.send('Undo')
  await host.send('Undo')
  await shows('topicFillColor', '#33000001')
  await shows('topicFontSize', 23)
  await host.send('Undo')
  await shows('topicFontSize', 20)
  await expect.poll(() => control('topicFontSize').inputValue()).toBe('20')
})

test('who turns on italics in the middle of a title types on in italics', async () => {
  await show([sheetWith(coloredBranches)])
  await click('foreignObject:has-text("other")')
  await host.page.keyboard.type('so ')
  await control('topicFontItalic').click()
  await host.page.keyboard.type('much\n')
  // Only the word typed after the click carries the style, in a run of its own.
  await expect.poll(host.content).toContain('{"text":"much","fo:font-style":"italic"}')
})

test('who chooses a font or a color by mouse in the middle of a title types on, and the arrow keys walk through the fonts', async () => {
  const { page } = host
  await show([sheetWith(coloredBranches)])
  await click('foreignObject:has-text("other")')
  await page.keyboard.type('so ')
  const font = control('topicFontFamily')
  await font.click()
  // In a list that is open, the browser doesn't tell the page of the keys, nor of the mouse.
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  await page.keyboard.type('very ')
  // Without a click: an open picker that a script closes takes the next letter with it.
  await control('topicTextColor').dispatchEvent('pointerdown')
  await control('topicTextColor').fill('#112233')
  await page.keyboard.type('much\n')
  // The whole title is there only if no letter went to the list or the picker instead.
  await expect.poll(() => host.placeOf('so very much')).not.toBeNull()
  const families = await font.evaluate((list: HTMLSelectElement) => Array.from(list.options, ({ value }) => value))
  await font.focus()
  // Home leads to the first font, and the two arrows to the second and third.
  for (const [index, key] of ['Home', 'ArrowDown', 'ArrowDown'].entries()) {
    await page.keyboard.press(key)
    // What the page reports of one key would set the list back after the next.
    await shows('topicFontFamily', families[index]!)
  }
})

test('a size that is typed in the panel counts once something else is pressed, and is typed on; one that is emptied comes back', async () => {
  const { page } = host
  await show([sheetWith(coloredBranches)])
  await host.send('SelectTopic', { id: 'other' })
  const panel = page.locator('#panel')
  const tool = page.getByRole('button', { name: 'Zoom in' })
  // Backspace turns 33 into 3 only if the field has the focus again, with the cursor at its end,
  // after each press.
  for (const pressed of [tool, panel.getByRole('checkbox').first(), panel.getByRole('heading').first()]) {
    await control('topicFontSize').fill('33')
    await pressed.click()
    await shows('topicFontSize', 33)
    await page.keyboard.press('Backspace')
    expect(await control('topicFontSize').inputValue()).toBe('3')
  }
  // The field still shows 3 from the last round, so this empties it. Leaving it brings back 33,
  // the last size that counted, and not the 3.
  await page.keyboard.press('Backspace')
  await page.keyboard.press('Tab')
  expect(await control('topicFontSize').inputValue()).toBe('33')
})

test('a selected picture stays selected when the panel opens, which changes its size', async () => {
  await host.open('samples/elements')
  await show([sheetWith(coloredBranches)])
  await selectPicture()
  await host.menu('View', 'Format')
  // The map takes its new size in the next frames.
  await host.picture()
  await control('topicImageWidth').fill('60')
  await host.page.keyboard.press('Enter')
  await shows('topicImageWidth', 60)
})

test('on a phone the selected topic stays in view when the panel opens', async () => {
  const { page } = host
  await page.setViewportSize({ width: 390, height: 760 })
  await host.open('samples/travel')
  await host.send('SelectTopic', { id: 'trip-16' })
  const isInView = async () => (await host.placeOf('Lisbon'))!.y < (await page.locator('#page').boundingBox())!.height
  await expect.poll(isInView).toBe(true)
  await host.menu('View', 'Format')
  // Waits until the panel has taken its share of the height of 760. Checked earlier, the topic
  // could still be in view merely because the map had its old size.
  await expect
    .poll(() =>
      page
        .locator('#page')
        .boundingBox()
        .then(box => box!.height),
    )
    .toBeLessThan(400)
  await expect.poll(isInView).toBe(true)
})
