/*
 * Drives one host page through typing, saving, opening and co-editing, and checks that unsaved
 * work is neither lost nor silently replaced. The tests share that page and each opens a sample
 * first, so a map saved or a window size set in one test can still be there in the next. Many of
 * them start from a title that `typeTitle` leaves open for editing. The outcome is read from
 * `host.content`, from messages on the page, or by opening the saved map again.
 */
import type { Route } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { holdConnection } from './coEditing/tabs'
import { type OpenHost, openHost } from './openHost'

let host: OpenHost
beforeAll(async () => {
  host = await openHost()
})
afterAll(() => host.close())

const press = (name: string) => host.page.getByRole('button', { name, exact: true }).click()

/** Whether the browser asks before the page goes. The question is answered with yes. */
async function asksBeforeLeaving(): Promise<boolean> {
  let isAsked = false
  // The listener has to be in place before the reload, because the question comes up while
  // `reload` is still pending. Where no question comes, nothing sets the flag and the answer is
  // false.
  host.page.once('dialog', () => {
    isAsked = true
  })
  await host.page.reload()
  return isAsked
}

/**
 * Selects by command, then puts the focus into the sheet so that F2 and the letters reach the
 * editor. Enter is not pressed, so the title is still open on return; a caller that wants it
 * finished presses the key itself.
 */
async function typeTitle(id: string, title: string): Promise<void> {
  await host.send('SelectTopic', { id })
  await host.editor().locator('.sheet.active').focus()
  await host.page.keyboard.press('F2')
  await host.page.keyboard.type(title)
}

test('a title that is being typed counts as a change, but not one that was saved since, or a map that nobody touched', async () => {
  await host.open('samples/plain')
  // Browsers ask before leaving only when the user has interacted with the page, so without this
  // click the `false` below would prove nothing.
  await host.page.mouse.click(5, 300)
  expect(await asksBeforeLeaving()).toBe(false)
  await host.shown()
  // In both rounds the title is still open when the page reloads. With `half` saved and nothing
  // typed since, no question is due; with `way` typed after the save, one is.
  for (const goesOn of [false, true]) {
    await typeTitle('plain-2', 'half')
    await host.save('Half')
    if (goesOn) await host.page.keyboard.type('way')
    expect(await asksBeforeLeaving()).toBe(goesOn)
    await host.shown()
  }
})

test('a map that gets co-edited keeps its unsaved changes, its place among the saved maps and its password', async () => {
  const { page } = host
  await host.open('samples/plain')
  await host.save('Diary', 'secret')
  await typeTitle('plain-2', 'Monday')
  await page.keyboard.press('Enter')
  // The change is now in the content but not in the saved map. It is this difference that has to
  // outlast the co-editing.
  await expect.poll(host.content).toContain('Monday')

  await host.menu('File', 'Co-edit…')
  await press('Start')
  await page.getByText('Others join at').waitFor()
  await host.menu('File', 'Stop co-editing')
  await page.getByText('Co-editing has ended.').waitFor()
  await host.menu('File', 'New')
  await page.getByText('This map has unsaved changes.').waitFor()
  await press('Cancel')

  // No name is entered here, so the message below can name Diary only if the map has kept its
  // place through the co-editing.
  await host.menu('File', 'Save')
  await page.getByText('Saved as Diary').waitFor()
  await host.menu('File', 'New')
  await expect.poll(() => page.title()).toBe('Untitled')
  await host.menu('File', 'Open…')
  await press('Diary')
  await page.getByLabel('This map needs its password').fill('secret')
  // Earlier events are dropped before Enter sends the password, so that `shown` waits for the map
  // being opened and not for one shown before.
  await host.forgetEvents()
  await page.keyboard.press('Enter')
  await host.shown()
  expect(await host.content()).toContain('Monday')

  await host.menu('File', 'Save as…')
  await page.getByLabel('Remove the password').check()
  await press('Save')
  await page.getByText('Saved as Diary').waitFor()
  // No password is filled in this time, so reaching the content shows that the saved map no longer
  // needs one.
  await host.open('maps/Diary')
  expect(await host.content()).toContain('Monday')
})

test('who saves or thinks of another map in the middle of a title goes on typing it', async () => {
  const { page } = host
  await host.open('samples/plain')
  await typeTitle('plain-2', 'Mon off')
  // One step left for each of the four characters of ` off` puts the caret right after `Mon`. The
  // letters d, a and y are then typed with a save or a dialog between them, and they make `Monday
  // off` only if the caret stays where it was.
  for (const _ of ' off') await page.keyboard.press('ArrowLeft')
  await host.save('Week')
  await page.keyboard.type('d')
  // The wait starts before the key is pressed, as a response that arrived earlier would be missed.
  const saved = page.waitForResponse('**/save')
  await page.keyboard.press('Control+s')
  await saved
  await page.keyboard.type('a')
  await host.menu('File', 'New')
  await press('Cancel')
  await page.keyboard.type('y')
  await page.keyboard.press('Enter')
  await expect.poll(host.content).toContain('Monday off')
})

test('who saves while naming a sign in the legend goes on typing, and finds the caret of the next title at its end', async () => {
  const { page } = host
  await page.setViewportSize({ width: 1900, height: 1200 })
  await host.open('samples/elements')
  await host.save('Signs')
  // `force` skips Playwright's checks before the click, such as whether another element covers the
  // text.
  await host.editor().getByText('Favourite', { exact: true }).dblclick({ force: true })
  await host.event('StartEditingTitle')
  await page.keyboard.type('s')
  await Promise.all([page.waitForResponse('**/save'), page.keyboard.press('Control+s')])
  await page.keyboard.type('?')
  await typeTitle('all-32', '!')
  await page.keyboard.press('Enter')
  // The legend's title gets no Enter of its own: `Favourite` plus `s` and `?` must be stored when
  // the next topic is chosen. The `!` stands behind `clicked` only if the caret began at the end
  // of that title.
  await expect.poll(host.content).toMatch(/can be clicked!.*Favourites\?/)
})

test('a save that takes long replaces no newer one, and a map that is opened meanwhile none at all', async () => {
  const { page } = host
  await host.open('samples/plain')
  await host.save('Slow')
  // Only the first save is held back, for a second. If the second one did not wait its turn, it
  // would reach the server first and `older` would then replace `newer`.
  await page.route('**/save', route => setTimeout(() => route.continue(), 1000), { times: 1 })
  let savedCount = 0
  page.on('response', response => response.url().endsWith('/save') && savedCount++)
  for (const title of ['older', 'newer']) {
    await typeTitle('plain-2', title)
    await page.keyboard.press('Control+s')
  }
  await expect.poll(() => savedCount).toBe(2)
  await host.open('maps/Slow')
  expect(await host.content()).toContain('newer')

  // Resolves with the route of the next open request, which stays unanswered until `continue` is
  // called below. That leaves time to bring up the save dialog for Slow while travel is still on
  // its way.
  const opening = new Promise<Route>(resolve => page.route('**/open', resolve, { times: 1 }))
  await host.menu('File', 'Open…')
  await press('travel')
  await host.menu('File', 'Save as…')
  await page.getByLabel('Name', { exact: true }).waitFor()
  await (await opening).continue()
  await expect.poll(() => page.title()).toBe('travel')
  // The dialog was opened for Slow, but travel is the open map by now. Saving must be refused, or
  // the content of one would end up under the name of the other.
  await press('Save')
  await page.getByText('no longer open').waitFor()
  await host.open('maps/Slow')
  expect(await host.content()).toContain('newer')
})

test('a map that another window has saved meanwhile is not replaced without a question', async () => {
  const { page } = host
  await host.open('samples/plain')
  await host.save('Shared')
  async function saveInOtherWindow(): Promise<void> {
    // The popup is awaited alongside the call that opens it, so that it cannot be missed. `void`
    // keeps the new window from becoming the result that `evaluate` passes back.
    const [other] = await Promise.all([page.waitForEvent('popup'), page.evaluate(() => void open('/?map=maps/Shared'))])
    await other.waitForFunction(() => document.title === 'Shared')
    await other.keyboard.press('Control+s')
    await other.getByText('Saved as Shared').waitFor()
    await other.close()
  }
  async function saveAfterQuestion(): Promise<void> {
    await page.keyboard.press('Control+s')
    await page.getByText('This replaces the saved map of that name.').waitFor()
    await press('Save')
    await page.getByText('Saved as Shared').waitFor()
  }
  await saveInOtherWindow()
  await saveAfterQuestion()
  // Once the question has been answered, this window's version is the saved one and the next save
  // goes straight through. Another question would hold back the request, and the wait for its
  // response would time out.
  await Promise.all([page.waitForResponse('**/save'), page.keyboard.press('Control+s')])

  // Also not while the start of co-editing waits for the server.
  const letThrough = await holdConnection(page)
  await host.menu('File', 'Co-edit…')
  await press('Start')
  await page.getByText('Co-editing starts…').waitFor()
  await saveInOtherWindow()
  // The other window has saved between the start and this release, so the start must not count
  // that version as known here. The next save has to ask again.
  letThrough()
  await page.getByText('Others join at').waitFor()
  await saveAfterQuestion()
})

test('the list of maps, chosen again while it stands open, has what was saved meanwhile', async () => {
  await host.open('samples/plain')
  await host.menu('File', 'Open…')
  await host.page.getByRole('button', { name: 'travel', exact: true }).waitFor()
  // The list is already filled at this point, so the new name can appear only if choosing the menu
  // item again refreshes it.
  await host.save('Newest')
  await host.menu('File', 'Open…')
  await host.page.getByRole('button', { name: 'Newest', exact: true }).waitFor({ timeout: 3000 })
})

test('who chooses a map by a key that cannot be opened is in the one before', async () => {
  const { page } = host
  await host.open('samples/plain')
  await host.menu('File', 'Open…')
  await page.route('**/open', route => route.abort(), { times: 1 })
  await page.getByRole('button', { name: 'travel', exact: true }).press('Enter')
  await page.getByText('The server cannot be reached.').waitFor()
  await expect.poll(() => host.editor().evaluate(() => document.hasFocus())).toBe(true)
})

test('the key that saves does so in a note, where one goes on writing, and in the chart too', async () => {
  const { page } = host
  await host.open('samples/plan')
  await host.send('SelectTopic', { id: 'plan-lease' })
  await host.menu('Insert', 'Note')
  await page.frameLocator('iframe[title=Note]').getByRole('textbox').click()
  await page.keyboard.type('Ask')
  await page.keyboard.press('Tab')
  await page.keyboard.press('Control+s')
  await page.getByLabel('Name', { exact: true }).fill('Plan')
  await page.keyboard.press('Enter')
  await page.getByText('Saved as Plan').waitFor()
  await page.keyboard.type('the bank')
  const saveByKey = () => Promise.all([page.waitForResponse('**/save'), page.keyboard.press('Control+s')])
  await saveByKey()
  await press('Gantt')
  await page.locator('.gantt-task').first().click()
  await saveByKey()
  await host.open('maps/Plan')
  // The content is JSON text, in which a tab is written as a backslash and a t. Finding it between
  // the words shows that Tab wrote into the note and that typing went on there after the dialog.
  expect(await host.content()).toContain('Ask\\tthe bank')
})

test('a saved map is not replaced without a warning by one whose name ends in a blank', async () => {
  const { page } = host
  await host.open('samples/plain')
  for (const isWarned of [false, true]) {
    await host.menu('File', 'Save as…')
    await page.getByLabel('Name', { exact: true }).fill('Shopping ')
    // `isVisible` does not wait, so the warning must be there as soon as the name is filled in.
    // The first round finds no such map; the second meets the one saved by the first.
    expect(await page.getByText('This replaces the saved map').isVisible()).toBe(isWarned)
    await press('Save')
    await page.getByText('Saved as Shopping').waitFor()
    // Another map is opened so that the second round would replace Shopping with different
    // content, not save the same map again.
    await host.open('samples/travel')
  }
})

test('a title that is being typed is not left without a question, even by a page that is busy right then', async () => {
  const { page } = host
  await host.open('samples/plain')
  await typeTitle('plain-2', 'typed last')
  // Blocks the page's thread for 200 ms, starting about 5 ms after the click on New. Whatever is
  // due in that time is handled late, and the question must come all the same. Listening on the
  // window in the capture phase runs this ahead of the button's own handlers.
  await page.evaluate(() => {
    const keepBusy = () => {
      const end = performance.now() + 200
      while (performance.now() < end);
    }
    addEventListener(
      'click',
      ({ target }) => (target as Element).textContent === 'New' && setTimeout(keepBusy, 5),
      true,
    )
  })
  await host.menu('File', 'New')
  await page.getByText('This map has unsaved changes.').waitFor({ timeout: 5000 })
  await press('Cancel')
})
