/*
 * Plays co-editing through whole pages: one person starts it from the menu, another opens the
 * address of the first page, and each one's work is looked for in the other's page. The tests
 * share one host with its page and server and run in order, while further pages are opened and
 * mostly closed within a test. Connections, requests and timers are held back, cut or counted at
 * chosen moments, so that states that usually pass quickly can be checked.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { documentOf } from '../../src/collaboration/session/team.fixture'
import { type OpenHost, openHost } from '../openHost'
import { holdConnection, openTab, share, soon, tabOf, untilJoined } from './tabs'

let host: OpenHost
beforeAll(async () => {
  host = await openHost()
})
afterAll(() => host.close())

test('a page that only edits a file fetches no library for co-editing, and opens no socket', async () => {
  // Texts of scripts are kept as promises, because a listener cannot wait for a body; they are
  // awaited when a sign is looked for.
  const scripts: Promise<string>[] = []
  const sockets: string[] = []
  // The blank page gives time to attach the listeners. On a page that was already loading the map,
  // the first scripts would be missed.
  const tab = await openTab(host, 'about:blank')
  tab.page.on('response', response => /\/editor\/.*\.js$/.test(response.url()) && scripts.push(response.text()))
  tab.page.on('websocket', socket => sockets.push(socket.url()))
  await tab.page.goto(`${host.url}?map=samples/travel&actualSize`)
  await tab.text('Packing').click({ force: true })
  await tab.send(['Delete'])
  await tab.text('Packing').waitFor({ state: 'detached' })
  const fetched = async (sign: string) => (await Promise.all(scripts)).some(text => text.includes(sign))
  const [yjs, provider] = ['Yjs was already imported', 'messageReconnectTimeout']
  expect([await fetched(yjs), await fetched(provider), sockets]).toEqual([false, false, []])

  await tab.menu('Map', 'Assistant: apply a patch')
  await tab.page.getByText('has added three questions').waitFor()
  // The assistant's patch brings in the first library but neither the provider nor a socket. This
  // also proves that the sign searched for is really found once its script is there, so the
  // earlier false meant something.
  expect([await fetched(yjs), await fetched(provider), sockets]).toEqual([true, false, []])
  await tab.page.close()
})

test('two tabs see each other’s work, and undo is each one’s own', async () => {
  await host.open('samples/travel')
  const ann = tabOf(host.page)
  await ann.menu('File', 'Co-edit…')
  await ann.page.getByLabel('Password').fill('secret')
  await ann.page.click('dialog .primary')
  // Narrowed by the autocomplete attribute, so that the field of this second dialog is filled and
  // not one with the same label that lacks it.
  await ann.page
    .getByRole('textbox', { name: 'Password', exact: true })
    .and(ann.page.locator('[autocomplete=off]'))
    .fill('secret')
  await ann.page.click('dialog .primary')
  await untilJoined(ann)

  const bob = await openTab(host, ann.page.url())
  // Cancelling the password must leave a page that says so, and a reload must ask again.
  await bob.page.getByRole('button', { name: 'Cancel' }).click()
  await bob.page.getByText('could not be opened').waitFor()
  await bob.page.reload()
  await bob.page.getByLabel('Password').fill('secret')
  await bob.page.click('dialog .primary')
  await untilJoined(bob)
  await soon(() => ann.page.locator('#presence .person').count()).toBe(2)

  await bob.text('Packing').click({ force: true })
  await ann.view('topic-collaborative-decorator:').waitFor()
  await ann.view('collaborator-name-view:').waitFor()
  await bob.send(['StartEditingTitle'])
  // Each poll types one more x, so the editing goes on until the third bubble is drawn at Ann's.
  // How many letters that takes does not matter: Control+A below replaces them all.
  await soon(async () => {
    await bob.page.keyboard.type('x')
    return ann.view('collaborator-bubble-view:').count()
  }).toBe(3)
  // While Bob edits this title, Ann's click must not select the topic. The check also holds if her
  // page has sent no selection at all.
  await ann.text('Packing').click({ force: true })
  expect((await ann.payloadsOf('UpdateSelectedTopics')).at(-1)?.ids ?? []).toEqual([])
  await bob.page.keyboard.press('Control+A')
  await bob.page.keyboard.type('Luggage')
  await bob.send(['FinishEditingTitle'])
  await ann.text('Luggage').waitFor()

  await bob.menu('Insert', 'Comment…')
  await bob.page.getByLabel('Comment').fill('One bag only')
  await bob.page.click('dialog .primary')
  await ann.view('comment-thread-bg:').click({ force: true })
  await ann.page.getByText('One bag only').waitFor()
  await ann.page.click('dialog .primary')

  await ann.text('Budget').click({ force: true })
  await ann.send(['Delete'])
  await bob.text('Budget').waitFor({ state: 'detached' })
  // Ann's deletion is newer than Bob's renaming, yet his Undo turns Luggage back into Packing and
  // leaves Budget deleted.
  await bob.send(['Undo'])
  await ann.text('Packing').waitFor()
  expect(await ann.text('Budget').count()).toBe(0)

  await ann.text('Packing').click({ force: true })
  await ann.menu('Insert', 'Note')
  await ann.page.frameLocator('iframe[title=Note]').getByRole('textbox').pressSequentially('Bring the tent')
  // Each round selects Lisbon first, so that the click on Packing is a fresh attempt. The last
  // selection becomes empty once Bob's page knows that Ann is writing in the note of Packing.
  await soon(async () => {
    for (const title of ['Lisbon', 'Packing']) await bob.text(title).click({ force: true })
    return (await bob.payloadsOf('UpdateSelectedTopics')).at(-1)?.ids
  }).toEqual([])
  expect(host.errors).toEqual([])
  await bob.page.close()
})

test('a map can’t be edited while it is on its way to the server, whose copy replaces it', async () => {
  const ann = await openTab(host, `${host.url}?map=samples/travel`)
  await ann.text('Packing').waitFor()
  const isEditable = async () => (await ann.payloadsOf('SetEditorMode')).at(-1)?.editable
  // Replaced at once by the function that resolves the promise; calling it lets the held request
  // go on to the server.
  let answer = () => {}
  const mayAnswer = new Promise<void>(resolve => {
    answer = resolve
  })
  await ann.page.route('**/co-editing/share', route => mayAnswer.then(() => route.continue()))
  await ann.menu('File', 'Co-edit…')
  await ann.page.click('dialog .primary')
  // The request is still held here, so the lock is seen while the map is on its way and not by
  // luck of timing.
  await soon(isEditable).toBe(false)
  answer()
  await untilJoined(ann)
  await soon(isEditable).toBe(true)
  await ann.page.close()
})

test('who starts co-editing goes on at the selected topic of the shown sheet', async () => {
  await host.open('samples/plain')
  const ann = tabOf(host.page)
  await ann.menu('Map', 'New sheet')
  await soon(async () => (await ann.payloadsOf('UpdateSelectedTopics')).at(-1)?.titles).toEqual(['Central Topic'])
  // The new sheet has index 1. Going back to 0 before the start makes the later switch to 1 a
  // change during the start, which the joined map has to keep.
  await ann.page.selectOption('#sheets', { index: 0 })
  const letThrough = await holdConnection(ann.page)
  await ann.menu('File', 'Co-edit…')
  await ann.page.click('dialog .primary')
  await ann.page.getByText('Co-editing starts…').waitFor()
  await ann.page.selectOption('#sheets', { index: 1 })
  letThrough()
  await untilJoined(ann)
  // No key does anything before the map is drawn and fitted to the window.
  for (const [name, payload] of [
    ['SheetFigurePending', { pending: false }],
    ['UpdateZoomScale', { isZooming: false, scale: 1 }],
  ] as const) {
    // Compares the last event of each name, because earlier ones may report a figure still pending
    // or a zoom under way.
    await soon(async () => (await ann.payloadsOf(name)).at(-1)).toEqual(payload)
  }
  // As from an input method, whose keys no page hears.
  await ann.page.keyboard.insertText('Mine')
  // The text can only become a title if the central topic of the second sheet is still selected
  // after joining.
  await ann.page.keyboard.press('Enter')
  await ann.text('Mine').waitFor()
})

test('who starts co-editing in the middle of a title goes on typing it', async () => {
  await host.open('samples/plain')
  const ann = tabOf(host.page)
  // The title is "Now". Typing " and" before the start and "roid" after joining gives "Now
  // android", so both the open title field and the place of the cursor have to survive.
  await ann.send(['SelectTopic', { id: 'plain-2' }])
  await ann.page.keyboard.press('F2')
  await ann.page.keyboard.type(' and')
  await ann.menu('File', 'Co-edit…')
  await ann.page.click('dialog .primary')
  await untilJoined(ann)
  await ann.page.keyboard.type('roid')
  await ann.page.keyboard.press('Enter')
  await ann.text('Now android').waitFor()
})

test('while no server answers, the start can be stopped, and another map that is opened is not the one co-edited', async () => {
  const ann = await openTab(host, `${host.url}?map=samples/travel`)
  // Closes each socket opened from here on, so a start never gets beyond its waiting message.
  await ann.page.routeWebSocket(/\/connection\//, socket => socket.close())
  await ann.text('Packing').waitFor()
  const start = async () => {
    await ann.menu('File', 'Co-edit…')
    await ann.page.click('dialog .primary')
    await ann.page.getByText('Co-editing starts…').waitFor()
  }
  await start()
  await ann.menu('File', 'Stop co-editing')
  await soon(async () => (await ann.payloadsOf('SetEditorMode')).at(-1)?.editable).toBe(true)

  await start()
  await ann.menu('File', 'New')
  await soon(async () => (await ann.payloadsOf('InitCollaboration')).length).toBe(2)
  // This works only if the menu offers to start again, that is, if opening the new map has ended
  // the start before it.
  await start()
  await ann.page.close()
})

test('after a restart of the server everybody can save the map, with the pictures of all and the password of its owner', async () => {
  await host.open('samples/elements')
  await host.save('Locked', 'secret')
  const ann = tabOf(host.page)
  await ann.menu('File', 'Co-edit…')
  await ann.page.click('dialog .primary')
  await untilJoined(ann)
  const bob = await openTab(host, ann.page.url())
  await untilJoined(bob)
  await bob.menu('Insert', 'Stickers')
  await bob.send(['SelectTopic', { id: 'all-19' }])
  // Waiting begins before the click, since a response that came earlier would be missed. Ann's
  // page fetches the sticker that Bob inserts, and its body must have arrived before the server
  // restarts.
  const sticker = ann.page.waitForResponse(/resources%2F\w{64}/)
  await bob.page.locator('#panel .tiles button').first().click()
  await (await sticker).finished()

  await host.restartServer()
  // Both pages have to notice the loss first, so that the saving below happens without co-editing.
  for (const { page } of [ann, bob]) await page.getByText('nobody gets your changes any more').waitFor()
  await host.menu('File', 'Save')
  await ann.page.getByLabel('This map needs its password').fill('secret')
  await ann.page.keyboard.press('Enter')
  await ann.page.getByText('Saved as Locked').waitFor()
  await bob.menu('File', 'Save as…')
  await bob.page.getByLabel('Name', { exact: true }).fill('Copy')
  await bob.page.click('dialog .primary')
  await bob.page.getByText('Saved as Copy').waitFor()
  await bob.page.close()

  // Ann's map keeps the password it was first saved with, while Bob's copy is opened with an empty
  // one.
  for (const [name, password] of Object.entries({ Locked: 'secret', Copy: '' })) {
    const body = JSON.stringify({ folder: 'maps', name, password })
    const { id, content } = await (await fetch(`${host.url}open`, { method: 'POST', body })).json()
    // Cuts the paths out of the raw content: "zuq:resources/a.svg" gives "resources/a.svg".
    const paths = [...content.matchAll(/"zuq:(resources\/\w+\.\w+)"/g)].map(([, path]) => path)
    const statuses = await Promise.all(paths.map(async path => (await fetch(`${host.url}zuq/${path}`)).status))
    // "resources/" has 10 characters, so a name of 64 makes a path longer than 64 and shows that
    // the sticker is among the files. An empty list fails too, as some() is then false.
    expect([paths.some(path => path.length > 64), ...statuses]).toEqual([true, ...paths.map(() => 200)])
    await fetch(`${host.url}close`, { method: 'POST', body: id })
  }
})

test('a co-edited map that changes while its files are fetched fetches none of them twice', async () => {
  await host.open('samples/elements')
  const tab = tabOf(host.page)
  const asked: string[] = []
  await tab.page.route(/resources%2F/, async route => {
    asked.push(route.request().url())
    // The first request is held while a topic is deleted and the exchange about files that follows
    // has finished. The change thus surely falls into the fetching.
    if (asked.length === 1) {
      const exchange = tab.page.waitForResponse(/co-editing\/files/)
      await tab.send(['SelectTopic', { id: 'all-19' }], ['Delete'])
      await (await exchange).finished()
    }
    await route.continue()
  })
  await tab.menu('File', 'Co-edit…')
  await tab.page.click('dialog .primary')
  await soon(() => asked.length).toBeGreaterThan(2)
  // A set drops repeated addresses, so the lists differ as soon as one file is asked for twice.
  expect(asked).toEqual([...new Set(asked)])
  await tab.page.unroute(/resources%2F/)
})

test('after twenty sessions no socket or timer is left', async () => {
  const fileId = await share(host, documentOf('r(a b)'))
  const tab = await openTab(host, 'about:blank')
  // Has to come before the page is loaded: the script then runs in each frame ahead of the frame's
  // own scripts, and no timer escapes the count.
  await tab.page.addInitScript(countTimers)
  let sockets = 0
  tab.page.on('websocket', socket => {
    // Counts the sockets open now, not those ever opened.
    sockets++
    socket.on('close', () => sockets--)
  })
  await tab.page.goto(`${host.url}?join=${fileId}&actualSize`)
  await untilJoined(tab)
  const request = { fileId, token: '', host: new URL(host.url).host, user: {} }
  // Joining by the address was the first session, so the loop begins with the second. Waiting for
  // the matching number of events keeps one request from overtaking the next.
  for (let sessions = 2; sessions <= 20; sessions++) {
    await tab.send(['InitCollaboration', request])
    await soon(() => tab.payloadsOf('InitCollaboration')).toHaveLength(sessions)
  }
  const timers = () => tab.editor().evaluate(() => (window as unknown as { timers: Set<number> }).timers.size)
  await soon(() => sockets).toBe(2)
  // A count above zero while connected shows that the counting works, without which the zero at
  // the end would prove nothing.
  expect(await timers()).toBeGreaterThan(0)
  await tab.menu('File', 'Work offline')
  await tab.send(['PrepareQuitingCollaborationEditor'])
  // Both numbers are read in one poll, so they have to be zero together.
  await soon(async () => [sockets, await timers()]).toEqual([0, 0])
})

test('a lost connection hides the address for joining only for what a person asks of the server', async () => {
  const fileId = await share(host, documentOf('root(a b)'))
  const { page, ...tab } = await openTab(host, `${host.url}?join=${fileId}`)
  await untilJoined({ page, ...tab })
  // The quotes make this match a whole string "b" and not a word that contains the letter.
  const isPushed = async () => JSON.stringify(await tab.content()).includes('"b"')
  await soon(isPushed).toBe(true)
  await page.context().setOffline(true)
  await tab.send(['SelectTopic', { id: 'b' }], ['Delete'])
  // The deletion reaches the host though the network is gone, so editing goes on offline.
  await soon(isPushed).toBe(false)
  // Gives a wrong message time to appear; read at once, the status would still be the old one.
  await page.waitForTimeout(200)
  const status = () => page.locator('#status').textContent()
  expect(await status()).toContain('Others join at')
  // Unlike the deletion, this asks the server for something, so its failure is shown in place of
  // the address.
  await tab.menu('File', 'Open…')
  await soon(status).toBe('The server cannot be reached.')
  await page.context().setOffline(false)
  await soon(status).toBe('')
  await page.close()
})

test('a crowd of colleagues leaves room for the map', async () => {
  const fileId = await share(host, documentOf('root(a b)'))
  const { page, ...tab } = await openTab(host, `${host.url}?join=${fileId}`)
  await untilJoined({ page, ...tab })
  // The locator must match exactly one element here, the only person present. The clones then make
  // it 501.
  await page.locator('#presence .person').evaluate(person => {
    for (let count = 0; count < 500; count++) person.after(person.cloneNode(true))
  })
  // The window is 800 high, so the list of people and everything else may take less than 300.
  expect((await page.locator('#page').boundingBox())?.height).toBeGreaterThan(500)
  await page.close()
})

/** Runs in the page. */
function countTimers(): void {
  // Holds the ids of timers that may still run. The function is sent to the page as text, so it
  // can use nothing declared outside it.
  const timers = new Set<unknown>()
  // The originals are taken before they are replaced below, or the counting functions would call
  // themselves.
  const { setTimeout, setInterval, clearTimeout } = window
  function clear(id: number): void {
    timers.delete(id)
    // Browsers number timeouts and intervals from one pool, so this clears either kind.
    clearTimeout(id)
  }
  const counted =
    (start: (run: () => void, delay: number) => number) =>
    (run: (...values: unknown[]) => void, delay: number, ...values: unknown[]) => {
      const id = start(() => {
        // A timeout is over once it fires and leaves the set before its callback, even if that
        // throws. An interval stays until it is cleared.
        if (start === setTimeout) timers.delete(id)
        run(...values)
      }, delay)
      timers.add(id)
      return id
    }
  const starters = { setTimeout: counted(setTimeout), setInterval: counted(setInterval) }
  Object.assign(window, { timers, ...starters, clearTimeout: clear, clearInterval: clear })
}
