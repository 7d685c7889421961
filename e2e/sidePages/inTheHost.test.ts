/*
 * Drives the note and equation panels inside the whole app, where each is an iframe beside the
 * editor, and checks what reaches the map. The tests share one page, and each opens its map anew.
 * Input goes through the page's keyboard or the fields of the panel, while commands go to the
 * editor through the host. Most results are polled, because the panel, the editor and the making
 * of pictures do not finish together with the action that starts them.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type OpenHost, openHost } from '../openHost'
import { click } from '../typing/typingHost'

let host: OpenHost
beforeAll(async () => {
  host = await openHost()
})
afterAll(() => host.close())

const shownCount = (selector: string) => host.editor().locator(selector).count()

/**
 * The topic is selected before the panel opens, so that the panel starts with it. The frame
 * locator that is returned finds the iframe anew at each use, so it still serves after another map
 * has been opened.
 */
async function openPanel(map: string, topicId: string, name: 'Note' | 'Equation') {
  await host.open(map)
  await host.send('SelectTopic', { id: topicId })
  await host.menu('Insert', name)
  return host.page.frameLocator(`iframe[title="${name}"]`)
}

test('a note that is written in the panel belongs to its topic, and is the same after saving and opening', async () => {
  const { page } = host
  const note = (await openPanel('samples/plain', 'plain-2', 'Note')).getByRole('textbox')
  const icon = '[data-view-id="topic-info-button:plain-2"]'
  await note.click()
  // A click into the empty note must not yet count as a note, so the topic shows no icon.
  expect(await shownCount(icon)).toBe(0)
  await page.getByRole('button', { name: 'Bold' }).click()
  // The letters that follow are to be bold, so typing waits until the button shows that the style
  // is on.
  await page.getByRole('button', { name: 'Bold', pressed: true }).waitFor()
  await page.keyboard.type('Buy')
  await page.keyboard.press('Control+b')
  // The line break after "a.org" ends the address and links it, "3. " starts a list that counts
  // from 3, the empty item leaves that list, and "- " starts the bullets that take the next link.
  await page.keyboard.type(' at a.org\n3. bread\n\n- ')
  await page.getByRole('button', { name: 'Link', exact: true }).click()
  await page.locator('dialog input').fill('b.org')
  await page.keyboard.press('Enter')
  await note.locator('ul a[href="http://b.org"]').waitFor()
  await expect.poll(() => shownCount(icon)).toBe(1)
  const written = await note.innerHTML()
  expect(written).toMatch(/<strong>Buy<\/strong> at .*"http:\/\/a.org".*<ol start="3"[^>]*>.*bread/)

  await host.send('SelectTopic', { id: 'plain-5' })
  // The other topic has no note, so the panel must empty itself instead of carrying the text
  // along.
  await expect.poll(() => note.textContent()).toBe('')
  await host.save('With a note')
  await openPanel('maps/With a note', 'plain-2', 'Note')
  await expect.poll(() => note.innerHTML()).toBe(written)

  await note.press('x')
  await expect.poll(() => note.textContent()).toContain('x')
  await host.send('Undo')
  await expect.poll(() => note.innerHTML(), { message: 'the panel follows an undo in the map' }).toBe(written)
  expect(host.errors).toEqual([])
})

test('what is typed before the note has loaded is in the note, and so is what is typed after choosing it again', async () => {
  const { page } = host
  // The handler types while the request for the note page is held, so the keys arrive before the
  // panel can take them. It serves one request, and later ones pass as usual.
  await page.route(
    '**/note.html?*',
    async route => {
      await page.keyboard.type('early\n')
      await route.continue()
    },
    { times: 1 },
  )
  const note = (await openPanel('samples/plain', 'plain-2', 'Note')).getByRole('textbox')
  // The line break does not show here, because `textContent` joins lines without a separator.
  await expect.poll(() => note.textContent()).toBe('early')
  // With the focus in the map, choosing the note again has to bring the keys back to it.
  await host.editor().locator('.sheet.active').focus()
  await host.menu('Insert', 'Note')
  await page.keyboard.type('afterwards')
  await host.save('Typed early')
  const content = await host.content()
  // The content is JSON, so the line break between the two words is matched as a backslash and an
  // n.
  expect(content).toMatch(/"title":"Now".*early\\nafterwards/)
})

test('what is typed before the note has loaded stays with its topic if another one is pressed meanwhile', async () => {
  const { page } = host
  await page.route(
    '**/note.html?*',
    async route => {
      await page.keyboard.type('early')
      // From here the keys belong to the title of the other topic, although the note page is still
      // held: "early" must end up in the first topic's note, and "Mimi" as a title.
      await click(host, 'Momo')
      await page.keyboard.type('Mimi')
      await route.continue()
    },
    { times: 1 },
  )
  const note = (await openPanel('samples/plain', 'plain-2', 'Note')).getByRole('textbox')
  await note.waitFor()
  await click(host, 'Now')
  await expect.poll(() => note.textContent()).toBe('early')
  await expect.poll(host.content).toContain('"title":"Mimi"')
})

test('a reload asks before it takes an equation away that is typed and not applied', async () => {
  const panel = await openPanel('samples/plain', 'plain-2', 'Equation')
  // The formula is filled in without pressing Apply, and that is what makes the page ask.
  await panel.locator('#input').fill('x^2')
  const question = host.page.waitForEvent('dialog')
  await host.page.reload()
  expect((await question).type()).toBe('beforeunload')
})

test('what is written in a note up to a pause is one step, and what is done in the map after it another', async () => {
  const { page } = host
  const note = (await openPanel('samples/plain', 'plain-2', 'Note')).getByRole('textbox')
  await note.click()
  await page.keyboard.type('Buy bread\nand milk', { delay: 10 })
  // The pause has to be long enough to end the step, or both pieces of text would be undone
  // together.
  await page.waitForTimeout(3500)
  await page.keyboard.type(' now', { delay: 10 })
  await host.menu('Insert', 'To-do')
  const undo = page.locator('#tools').getByRole('button', { name: 'Undo' })
  // The first undo takes away only the to-do and leaves the text whole, the second removes " now",
  // and the third the rest. "breadand" has no space because the two lines are joined.
  for (const text of ['Buy breadand milk now', 'Buy breadand milk', '']) {
    await undo.click()
    await expect.poll(() => note.textContent()).toBe(text)
  }
  await expect.poll(() => undo.isEnabled()).toBe(false)
})

test('the note of another topic shows its beginning, and is written on at its end when an undo leads there', async () => {
  const { page } = host
  await host.open('samples/plain')
  for (const [topic, fruit] of ['Momo pears', 'Now apples'].map(each => each.split(' '))) {
    await click(host, topic!)
    // The 99 short lines push the fruit below the visible part, so that the scroll position tells
    // whether the beginning or the end is shown.
    await host.send('ChangeNotes', { realHTML: { content: `${'<div>a</div>'.repeat(99)}<div>${fruit}</div>` } })
  }
  await host.menu('Insert', 'Note')
  const note = page.frameLocator('iframe[title="Note"]').getByRole('textbox')
  await note.getByText('apples').click()
  await page.keyboard.type('!')
  await click(host, 'Momo')
  const pears = note.getByText('pears')
  await pears.waitFor()
  expect(await note.evaluate(() => scrollY)).toBe(0)
  // A click at the left edge puts the caret before the word, so a caret at the end later on cannot
  // be left over from here.
  await pears.click({ position: { x: 1, y: 9 } })
  await page.keyboard.type('1')
  const undo = page.locator('#tools').getByRole('button', { name: 'Undo' })
  // One undo takes back the "1", and the other the "!" in the note of the other topic, which leads
  // the selection there. The "?" must then follow "apples" directly.
  await undo.click()
  await undo.click()
  await note.getByText('apples').waitFor()
  await page.keyboard.type('?')
  await note.getByText('apples?').waitFor()
})

test('who writes a note goes on with it after a press on the bars, unless that has opened a title', async () => {
  const { page } = host
  const note = (await openPanel('samples/plain', 'plain-2', 'Note')).getByRole('textbox')
  await note.click()
  await page.keyboard.type('Buy')
  await page.getByRole('button', { name: 'Zoom in' }).click()
  await page.keyboard.type(' bread')
  await page.getByRole('button', { name: 'Edit', exact: true }).click()
  await page.keyboard.press('Escape')
  await page.keyboard.type(' today')
  await page.getByRole('button', { name: 'Gantt' }).click()
  // The chart has to be there before typing goes on, as it could take the focus while it is built.
  // Being attached is enough, since scroll bars may be invisible.
  await page.locator('#gantt .os-scrollbar').first().waitFor({ state: 'attached' })
  await page.keyboard.type(' at six')
  await expect.poll(() => note.textContent()).toBe('Buy bread today at six')
  // A new subtopic opens its title, so this time the keys must go to the map and not back to the
  // note.
  await host.menu('Insert', 'Subtopic')
  await page.keyboard.type('White')
  await page.keyboard.press('Enter')
  await expect.poll(() => host.placeOf('White')).not.toBeNull()
})

test('while several topics are selected, their note takes no text, and the map has the keys', async () => {
  const { page } = host
  const note = (await openPanel('samples/plain', 'plain-2', 'Note')).getByRole('textbox')
  await note.click()
  await page.getByRole('button', { name: 'Edit', exact: true }).press('Enter')
  await page.getByRole('menuitem', { name: 'Select all' }).press('Enter')
  // Asked inside the editor's own document, this is true only while the keys go to the map.
  const hasMapKeys = () => host.editor().evaluate(() => document.hasFocus())
  await expect.poll(hasMapKeys).toBe(true)
  await page.getByRole('button', { name: 'Close' }).click()
  // Opening the panel normally moves the keys into the note, but with several topics selected they
  // must stay in the map.
  await host.menu('Insert', 'Note')
  await expect.poll(hasMapKeys).toBe(true)
})

test('an equation that is closed before it is applied can still be applied to its topic', async () => {
  const { page } = host
  const picture = (topicId: string) => shownCount(`[data-view-id="topic-image:${topicId}"]`)
  const panel = await openPanel('samples/plain', 'plain-2', 'Equation')
  await panel.locator('#input').fill('x^2')
  await page.getByRole('button', { name: 'Close' }).click()
  // Another topic is selected before applying, to show that the equation keeps the topic for which
  // it was typed.
  await host.send('SelectTopic', { id: 'plain-3' })
  await page.locator('#status').getByRole('button', { name: 'Apply' }).click()
  await expect.poll(() => picture('plain-2')).toBe(1)
  expect(await picture('plain-3')).toBe(0)

  // One that was typed for no topic waits for one to be selected.
  await host.send('DeselectAll')
  await host.menu('Insert', 'Equation')
  await panel.locator('#input').fill('y^2')
  await page.getByRole('button', { name: 'Close' }).click()
  await page.locator('#status').getByRole('button', { name: 'Apply' }).click()
  await page.getByText('Select a topic first.').waitFor()
  await host.send('SelectTopic', { id: 'plain-3' })
  await page.locator('#status').getByRole('button', { name: 'Apply' }).click()
  await expect.poll(() => picture('plain-3')).toBe(1)
})

test('an equation whose topic is deleted while its picture is made waits for another topic', async () => {
  const { page } = host
  const pictures = () => shownCount('[data-view-id^="topic-image:"]')
  const panel = await openPanel('samples/plain', 'plain-2', 'Equation')
  await panel.locator('#input').fill('x^2')
  // The wait begins before Apply is pressed. The topic is then deleted while the picture is still
  // on its way, and the checks come after it has been stored.
  const stored = page.waitForResponse('**/resource?*')
  await page.getByRole('button', { name: 'Apply' }).click()
  await host.send('Delete')
  await host.send('SelectTopic', { id: 'plain-5' })
  await stored
  await page.getByText('The topic of this equation is gone.').waitFor()
  // The topic selected meanwhile must not receive the picture by itself, but only through the
  // second Apply.
  expect(await pictures()).toBe(0)
  await page.locator('#status').getByRole('button', { name: 'Apply' }).click()
  await expect.poll(pictures).toBe(1)
})

test('an equation that is applied in the panel is drawn, and is the same after saving and opening', async () => {
  // The condition on `href` counts the picture only once it is an SVG, not as soon as its element
  // exists.
  const picture = '[data-view-id="topic-image:plain-2"][href^="data:image/svg+xml"]'
  const tex = '\\frac{a}{b}'
  const panel = await openPanel('samples/plain', 'plain-2', 'Equation')
  await panel.locator('#input').fill(tex)
  await panel.locator('#previewer [data-mml-node="mfrac"]').waitFor()
  await host.page.getByRole('button', { name: 'Apply' }).click()
  // Its picture takes a moment, and the person goes on meanwhile.
  await host.send('SelectTopic', { id: 'plain-3' })
  await expect.poll(() => shownCount(picture)).toBe(1)
  // The picture that arrives late must leave the selection where the person has moved it.
  expect((await host.event('UpdateSelectedTopics')).ids).toEqual(['plain-3'])
  await expect.poll(() => host.page.getByRole('button', { name: 'Undo' }).isEnabled()).toBe(true)

  await host.save('With an equation')
  await openPanel('maps/With an equation', 'plain-2', 'Equation')
  await expect.poll(() => panel.locator('#input').inputValue()).toBe(tex)
  await expect.poll(() => shownCount(picture)).toBe(1)
  expect(host.errors).toEqual([])
})

test('a map opens as a whole, with an equation that is drawn later', async () => {
  // Sixty rows make the picture so tall that a view fitted before it was drawn would cut the map
  // off.
  const text = `\\begin{matrix}${'a\\\\'.repeat(60)}\\end{matrix}`
  await host.open('samples/plain')
  await host.send('SelectTopic', { id: 'plain-2' })
  await host.send('SubmitEquation', { text, fallbackImageResourcePath: 'resources/none.png' })
  await expect.poll(host.content).toContain('matrix')
  await host.save('Tall')
  await host.page.goto(`${host.url}?map=maps/Tall`)
  const isWhole = () =>
    host.editor().evaluate(() => {
      const picture = document.querySelector('[data-view-id="topic-image:plain-2"]')?.getAttribute('href') ?? ''
      const { top, bottom } = document.querySelector('.sheet.active svg > g')!.getBoundingClientRect()
      // While there is no picture, the empty string decodes to nothing and the poll goes on. Once
      // the table is drawn, the whole map must lie between the top and bottom of the window.
      return atob(picture.split(',')[1] ?? '').includes('mtable') && top >= 0 && bottom <= innerHeight
    })
  await expect.poll(isWhole).toBe(true)
})

test('an equation and a sticker go to the topic for which they were chosen, also when another is selected at once', async () => {
  await host.open('samples/plain')
  await host.send('SelectTopic', { id: 'plain-2' })
  await host.menu('Insert', 'Equation')
  const input = host.page.frameLocator('iframe[title=Equation]').locator('#input')
  const apply = host.page.getByRole('button', { name: 'Apply', exact: true })
  await input.fill('x^2')
  await apply.click()
  // Selecting the next topic right after Apply, without waiting for the picture, is the point
  // here: "x^2" belongs to plain-2 and "y^2" to plain-9, while plain-5 gets nothing.
  await host.send('SelectTopic', { id: 'plain-9' })
  await input.fill('y^2')
  await apply.click()
  await host.send('SelectTopic', { id: 'plain-5' })
  const pictures = host.editor().locator('[data-view-id^="topic-image:"]')
  await expect
    .poll(() => pictures.evaluateAll(all => all.map(each => each.getAttribute('data-view-id'))))
    .toEqual(['topic-image:plain-2', 'topic-image:plain-9'])

  await host.menu('Insert', 'Stickers')
  // This topic already has the equation "x^2", so the sticker replaces it, and Undo in the status
  // bar must bring it back.
  await host.send('SelectTopic', { id: 'plain-2' })
  await host.page.locator('#panel .tiles button').first().click()
  await host.send('DeselectAll')
  await host.page.getByText('has taken the place of the equation').waitFor()
  expect((await host.event('UpdateSelectedTopics')).ids).toEqual([])
  await host.page.locator('#status').getByRole('button', { name: 'Undo' }).click()
  await expect.poll(host.content).toContain('x^2')
  expect(host.errors).toEqual([])
})
