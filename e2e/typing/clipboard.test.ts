/*
 * Drives the editor in a real browser and checks what copying, pasting and dropping files make of
 * the map. One host and one DevTools session serve all tests in turn, so a test first shows or
 * opens a map of its own and then acts by keys, menus, touches or messages to the page. The
 * outcome is mostly read as a sketch, in which a topic's children follow it in parentheses. The
 * later tests put themselves between page and host: they catch the page's request for files,
 * change something while the paste or drop is pending, and then send the answer.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { CDPSession } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { type OpenHost, openHost } from '../openHost'
import { click, expectEditing, expectMap, middleOf, rootOf, showMap, textInputOf, topic } from './typingHost'

let host: OpenHost
/**
 * A raw protocol session, since the drops here name files by their path on disk and the taps are
 * made of single touch events.
 */
let devTools: CDPSession
const desktop = mkdtempSync(join(tmpdir(), 'desktop-'))
/**
 * The texts serve twice: they are written to the desktop folder, and the first test compares them
 * with what the host serves once the second map has been opened again.
 */
const files = {
  'picture.svg': '<svg xmlns="http://www.w3.org/2000/svg" width="40" height="30"><rect width="40" height="30"/></svg>',
  'paper.pdf': '%PDF-1.4',
  empty: '',
}

// The files have to lie on disk before a drop names them. The permissions come before the first
// test because copy() reads the clipboard from within the page and others write to it there. The
// session belongs to host.page, so it can't be made before the host is open.
beforeAll(async () => {
  for (const [name, text] of Object.entries(files)) writeFileSync(join(desktop, name), text)
  mkdirSync(join(desktop, 'folder'))
  host = await openHost()
  await host.page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await host.open('samples/plain')
  devTools = await host.page.context().newCDPSession(host.page)
})
// An error that the host has noted fails the test even if its map came out right.
afterEach(() => expect(host.errors).toEqual([]))
afterAll(async () => {
  await host.close()
  rmSync(desktop, { recursive: true })
})

const press = (keys: string) => host.page.keyboard.press(keys)
/**
 * Turns a link into a path on the page's own origin: "zuq:resources/a.svg" is fetched as
 * "/zuq/resources/a.svg". The request is made inside the page, so it gets what the editor would
 * get.
 */
const fileOf = (link = '') => host.page.evaluate(async path => (await fetch(path)).text(), `/${link.replace(':', '/')}`)

/** As from the desktop: no "dragend" follows. */
async function dropFile(name: string, onto: string): Promise<void> {
  // The browser is given an absolute path and no items, so name must be an entry of the desktop
  // folder that beforeAll has filled.
  const data = { items: [], files: [join(desktop, name)], dragOperationsMask: 1 }
  const point = await middleOf(host, onto)
  // Each event is awaited before the next, and all of them happen at the same point, the middle of
  // the topic.
  for (const type of ['dragEnter', 'dragOver', 'drop'] as const) {
    await devTools.send('Input.dispatchDragEvent', { type, data, ...point })
  }
}

/**
 * The key press returns before the clipboard is filled, so this polls until the text is there.
 * Without that, a paste right behind it could still find the former content. It asks for
 * "contains" because a branch brings the titles below it along.
 */
async function copy(text: string): Promise<void> {
  await click(host, text)
  await press('Control+c')
  await expect.poll(() => host.page.evaluate(() => navigator.clipboard.readText())).toContain(text)
}

test('dropped files go with their branch into another map, and are there when that is opened again', async () => {
  await showMap(host, topic('root', topic('branch', topic('leaf'))))
  await dropFile('picture.svg', 'leaf')
  // The sketch shows no pictures, so the drawing has to tell when the first drop is done.
  await host.editor().locator('.sheet.active image[href*="resources"]').waitFor()
  // Of these three only the PDF becomes a topic: the expected children of "branch" are "leaf" and
  // "paper.pdf", with nothing for the empty file or the folder.
  for (const name of ['empty', 'folder', 'paper.pdf']) await dropFile(name, 'branch')
  await expectMap(host, 'root(branch(leaf paper.pdf))')
  await copy('branch')

  await host.save('first')
  await host.forgetEvents()
  await host.menu('File', 'New')
  await host.shown()
  await click(host, 'Main Topic 1')
  await press('Control+v')
  const pasted = 'Central Topic(Main Topic 1(branch(leaf paper.pdf)) Main Topic 2 Main Topic 3 Main Topic 4)'
  await expectMap(host, pasted)
  await host.save('second')
  await host.open('maps/second')
  await expectMap(host, pasted)
  // Goes down by first children: the root's first is "Main Topic 1", whose first is the pasted
  // "branch", whose two children are "leaf" with the picture and "paper.pdf" with the link.
  const [leaf, paper] = (await rootOf(host)).children?.attached?.[0]?.children?.attached?.[0]?.children?.attached ?? []
  expect([await fileOf(leaf?.image?.src), await fileOf(paper?.href)]).toEqual([
    files['picture.svg'],
    files['paper.pdf'],
  ])
})

// "one" replaces the title of the selected topic and leaves it open. The drop gives "other" a
// child, but the title must stay open with its caret behind "one", so that "two" makes it "onetwo"
// and doesn't name the new topic.
test('who drops a file elsewhere in the middle of a title types on there', async () => {
  await showMap(host, topic('root', topic('old'), topic('other')))
  await host.send('SelectTopic', { id: 'old' })
  await host.page.keyboard.type('one')
  await dropFile('paper.pdf', 'other')
  await expectMap(host, 'root(one other(paper.pdf))')
  await host.page.keyboard.type('two')
  await press('Enter')
  await expectMap(host, 'root(onetwo other(paper.pdf))')
})

test('a picture is pasted with its file in other windows, whether they were opened before the copy or after', async () => {
  const openWindow = async () => {
    // The wait for the popup starts before the window is opened, or the event could be missed. The
    // "void" keeps evaluate from trying to hand the Window object back to the test.
    const [page] = await Promise.all([
      host.page.waitForEvent('popup'),
      host.page.evaluate(() => void window.open('/?map=samples/plain')),
    ])
    // The window can take a paste once its content has arrived. The list of events may not exist
    // yet while the page loads, hence the "?.".
    await page.waitForFunction(() => window.receivedEvents?.some(({ name }) => name === 'UpdateContentJson'))
    return page
  }
  await host.open('samples/elements')
  const picture = await fileOf('zuq:resources/landscape.svg')
  // Gives a newer map a different file under the very same path. The path alone then doesn't tell
  // which file is meant, and a paste that took the wrong one would show in the comparison below.
  await host.page.evaluate(async () => {
    const { id } = await (await fetch('/new', { method: 'POST', body: '{}' })).json()
    await fetch(`/resource?id=${id}&path=resources/landscape.svg`, { method: 'POST', body: "another map's" })
  })
  const former = await openWindow()
  await host.page.bringToFront()
  await host.send('SelectTopic', { id: 'all-1' })
  await press('Control+c')
  // The array is built before the loop starts, so "former" was opened before the copy and the
  // second window after it.
  for (const page of [former, await openWindow()]) {
    await page.bringToFront()
    // Listens before the key is pressed, since the request for the file may leave at once.
    const stored = page.waitForRequest(request => /\/resource\?.*landscape/.test(request.url()))
    await page.keyboard.press('Control+v')
    await stored
    await page.waitForFunction(() =>
      window.receivedEvents.some(({ payload }) => String(payload.content).includes('zuq:resources/landscape.svg')),
    )
    // Of several maps that have one, the newest answers.
    expect(await fileOf('zuq:resources/landscape.svg')).toBe(picture)
    await page.close()
  }
})

test('a branch is a nested list in another page, and a list from there is a branch', async () => {
  await showMap(host, topic('root', topic('fruit', topic('apple'), topic('pear')), topic('target')))
  await copy('fruit')
  // A separate browser context shares no storage with the editor's page, so what arrives there has
  // come by the clipboard.
  const other = await (await host.page.context().browser()!.newContext()).newPage()
  await other.setContent(
    '<div contenteditable></div><div contenteditable><ul><li>x<ol><li>y</li></ol></li><li>z</li></ul></div>',
  )
  await other.locator('[contenteditable]').first().focus()
  await other.keyboard.press('Control+v')
  // "ul ul li" matches items from the second level down. That just "apple" and "pear" are found
  // shows that they are nested below "fruit" and not beside it.
  expect(await other.locator('[contenteditable]').first().locator('ul ul li').allTextContents()).toEqual([
    'apple',
    'pear',
  ])
  await other.locator('[contenteditable]').last().focus()
  await other.keyboard.press('Control+a')
  await other.keyboard.press('Control+c')
  await other.close()
  await click(host, 'target')
  await host.menu('Edit', 'Paste')
  await expectMap(host, 'root(fruit(apple pear) target(x(y) z))')
})

// Headings, list marks and tabs give the levels. A quote keeps its mark in the title, and a
// heading that follows it goes below it. The table becomes a topic without a title, holding the
// row "c" with the cell "d"; its header cells "a" and "b" make no topics.
test.each([
  ['# A\n- b\n  - c', 'root(A(b(c)))'],
  ['A\n\tb\nC', 'root(A(b) C)'],
  ['> quoted', 'root(> quoted)'],
  ['a|b\n-|-\nc|d', 'root((c(d)))'],
  ['> quoted\n# A\n- b\n- c', 'root(> quoted(A(b c)))'],
])('the text %j from the system becomes topics', async (text, sketch) => {
  await showMap(host, topic('root'))
  await click(host, 'root')
  // writeText offers plain text and no HTML, so the structure has to be found in the text itself.
  await host.page.evaluate(copied => navigator.clipboard.writeText(copied), text)
  await press('Control+v')
  await expectMap(host, sketch)
})

// Here the plain text and the HTML come together and have to be weighed against each other. "- a"
// in a cell keeps its dash, though the text alone would be a list. The quotes around the cell of
// two lines go, and its "1." stays. An unquoted text that fills one cell is read as an outline, so
// "- b" becomes a child.
test.each([
  ['a cell as it stands', '- a\r\n', '<table><tr><td>- a</table>', 'root(- a)'],
  ['a cell of two lines', '"1. a\nb"\r\n', '<table><tr><td>1. a<br>b</table>', 'root(1. a\nb)'],
  ['a cell with a whole text', 'a\n- b', '<table><tr><td>a<br>- b</table>', 'root(a(b))'],
  ['a paragraph without its plain text', '', '<p>a</p>', 'root(a)'],
])('%s becomes topics', async (_, plainText, html, sketch) => {
  await showMap(host, topic('root'))
  await host.send('SelectTopic', { id: 'root' })
  await host.send('SyncClipboard', { plainText, html })
  await host.send('Paste')
  await expectMap(host, sketch)
})

test('the menu pastes into the title that is being typed, as the keys do', async () => {
  await showMap(host, topic('root', topic('ad')))
  await host.page.evaluate(() => navigator.clipboard.writeText('b\nc'))
  await click(host, 'ad')
  // F2 puts the caret at the end of "ad" and the arrow moves it between the letters. The paste
  // makes that "ab", a line break and "cd", with the caret behind "c", where the "!" then goes.
  for (const key of ['F2', 'ArrowLeft']) await press(key)
  await host.menu('Edit', 'Paste')
  // The paste from the menu takes effect later than the click on it. Typed too early, the "!"
  // would stand in front of the pasted text.
  await expect.poll(() => textInputOf(host).textContent()).toContain('b')
  await host.page.keyboard.type('!\n')
  await expectMap(host, 'root(ab\nc!d)')
})

test.each([
  ['selected topic', 1],
  ['topic whose title is edited', 2],
])('a picture from the system is stored whole, and goes onto the %s', async (_, clickCount) => {
  await showMap(host, topic('root'))
  await click(host, 'root', clickCount)
  await expectEditing(host, clickCount === 2)
  await host.page.evaluate(async () => {
    // The filled part is 50 by 30 and the rest of the 60 by 40 canvas stays transparent. A picture
    // that was cropped to what is visible in it would fail the size check below.
    const canvas = new OffscreenCanvas(60, 40)
    canvas.getContext('2d')?.fillRect(0, 0, 50, 30)
    await navigator.clipboard.write([new ClipboardItem({ 'image/png': await canvas.convertToBlob() })])
  })
  await press('Control+v')
  const picture = host.editor().locator('.sheet.active image[href*="resources"]')
  await expect.poll(() => picture.boundingBox()).toMatchObject({ width: 60, height: 40 })
})

test('a finger copies and pastes by the menu at a tap', async () => {
  await showMap(host, topic('root', topic('source'), topic('target')))
  for (const [title, name] of [
    ['source', 'Copy'],
    ['target', 'Paste'],
  ] as const) {
    const touchPoints = [await middleOf(host, title)]
    // Both touches are sent without waiting in between, so that a slow machine doesn't turn the
    // tap into a long press. The end lists no points because no finger is left.
    await Promise.all([
      devTools.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints }),
      devTools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] }),
    ])
    await host.page.getByRole('menuitem', { name, exact: true }).click()
  }
  await expectMap(host, 'root(source target(source))')
})

test('hostile HTML runs nothing, loads nothing and ends', async () => {
  await showMap(host, topic('root'))
  const loads: string[] = []
  host.page.on('request', request => loads.push(request.url()))
  // The script and the handlers set their flag on the parent, as the editor runs in a frame of the
  // page, and the test looks for it on that page.
  const hostile =
    '<script>parent.isHacked = true</script><link rel="stylesheet" href="/hostile.css">' +
    '<p onclick="parent.isHacked = true">a<img src="/hostile.png" onerror="parent.isHacked = true"></p><p>b</p>'
  // The second round adds 100,000 nested elements that are never closed, which has to end as well.
  // Both rounds must give "a" and "b", so neither falls back to the text "plain". The root is
  // selected anew each time, so that the topics of both rounds become its children.
  for (const html of [hostile, hostile + '<div>'.repeat(100_000)]) {
    await host.send('SelectTopic', { id: 'root' })
    await host.send('SyncClipboard', { plainText: 'plain', html })
    await host.send('Paste')
  }
  await expectMap(host, 'root(a b a b)')
  expect(await host.page.evaluate(() => 'isHacked' in window)).toBe(false)
  expect(loads.filter(url => url.includes('hostile'))).toEqual([])
})

/** Takes the page's requests for files away from the host, so that the test can answer them when it likes. */
async function holdImports() {
  // Puts a wrapper in place of the page's bridge to the host: requests for files are noted and
  // everything else passes through. It has to be in place before the action that asks for files.
  // The handle keeps the list alive in the page, so requests() reads its current state at each
  // call.
  const held = await host.editor().evaluateHandle(() => {
    const page = window as unknown as { Native: { toNative(text: string): void } }
    const { Native } = page
    const requests: { id: string; identifiers: string[] }[] = []
    page.Native = {
      toNative(text) {
        const { name, param } = JSON.parse(text)
        if (name === 'ImportResources') requests.push(JSON.parse(param))
        else Native.toNative(text)
      },
    }
    return { requests, release: () => void Object.assign(page, { Native }) }
  })
  const requests = () => held.evaluate(({ requests }) => requests)
  return {
    requests,
    asked: () => expect.poll(requests).not.toEqual([]),
    // Answers the first request by its id, so asked() has to be awaited before. The original
    // bridge comes back only afterwards, and later requests reach the host again.
    async answer(details: object[] | null[]) {
      await host.send('ImportResourcesFinished', { id: (await requests())[0]?.id, details })
      await held.evaluate(({ release }) => release())
    },
  }
}

const attaching = (title: string, path: string) => ({ ...topic(title), href: `zuq:${path}` })
const otherSheet = { id: 'second', title: 'Second', rootTopic: topic('elsewhere') }

/**
 * Leaves a paste of "a" into "b" pending and hands its request to the test. The second
 * attachment's path leads out of the resources folder: its topic is pasted like the others, but
 * its file isn't asked for.
 */
async function pasteAndWait() {
  const source = topic('a', attaching('file', 'resources/f.pdf'), attaching('bad', '../secret'))
  await showMap(host, topic('root', source, topic('b'), topic('c')), {}, otherSheet)
  const imports = await holdImports()
  for (const [id, command] of [
    ['a', 'Copy'],
    ['b', 'Paste'],
  ] as const) {
    await host.send('SelectTopic', { id })
    await host.send(command)
  }
  await imports.asked()
  return imports
}

test('a paste that waits for the host keeps what has changed meanwhile', async () => {
  const imports = await pasteAndWait()
  await host.send('SelectTopic', { id: 'c' })
  await host.send('Delete')
  // An answer without any file still lets the paste land, with its topics and without "c", which
  // was deleted in the meantime.
  await imports.answer([])
  await expectMap(host, 'root(a(file bad) b(a(file bad)))')
  expect((await imports.requests()).map(({ identifiers }) => identifiers)).toEqual([['resources/f.pdf']])
})

test('a paste that arrives in the middle of a title tears no word apart', async () => {
  const imports = await pasteAndWait()
  await click(host, 'c')
  await host.page.keyboard.type('half')
  await imports.answer([])
  // The pasted branch is in the map while "c" still has its old title: "half" stays in the open
  // editor and isn't committed by the paste.
  await expectMap(host, 'root(a(file bad) b(a(file bad)) c)')
  await host.page.keyboard.type('way\n')
  await expectMap(host, 'root(a(file bad) b(a(file bad)) halfway)')
  // The title is one step and the paste another, although the paste arrived in the middle of the
  // typing. The first undo brings "c" back, the second removes the branch below "b".
  for (const sketch of ['root(a(file bad) b(a(file bad)) c)', 'root(a(file bad) b c)']) {
    await press('Control+z')
    await expectMap(host, sketch)
  }
})

// The other document has topics with the same ids "b" and "c", so a paste that just looked for its
// target by id would land in the wrong map.
test.each<[string, () => Promise<void>, string, string]>([
  ['sheet', () => host.send('SwitchSheet', { id: 'second' }), 'c', 'root(a(file bad) b)'],
  ['document', () => showMap(host, topic('next', topic('b'), topic('c'))), 'c', 'next(b)'],
])('a paste is dropped when another %s shows by the time of the answer', async (_, leave, deleted, sketch) => {
  const imports = await pasteAndWait()
  await leave()
  await imports.answer([])
  await host.send('SwitchSheet', { id: 'sheet' })
  // Deleting a topic gives the map a change to wait for. The sketch without it can't match until
  // the messages sent after the answer have been dealt with, so a paste that still came would be
  // seen.
  await host.send('SelectTopic', { id: deleted })
  await host.send('Delete')
  await expectMap(host, sketch)
})

const stored = { name: 'stored.pdf', resourcePath: 'resources/stored.pdf', mimeType: 'application/pdf' }

test.each([
  ['the host refuses', false, [null]],
  ['Escape has ended', true, [stored]],
])('a drop that %s changes nothing and blocks nothing', async (_, escapes, details) => {
  await showMap(host, topic('root', topic('target')))
  const imports = await holdImports()
  await dropFile('paper.pdf', 'target')
  await imports.asked()
  // Escape comes before the answer, so the file that the host has stored by then must no longer
  // become a topic.
  if (escapes) await press('Escape')
  await imports.answer(details)
  // Typing afterwards shows that the pending drop has let go of the editor, and that "target" got
  // no child.
  await click(host, 'target')
  await host.page.keyboard.type('typed\n')
  await expectMap(host, 'root(typed)')
})

test('while a dropped picture is still loading, the person goes on, and nothing is lost', async () => {
  await showMap(host, topic('root', topic('a'), topic('b')))
  const imports = await holdImports()
  await dropFile('picture.svg', 'a')
  await imports.asked()
  await click(host, 'b')
  await host.page.keyboard.type('half')
  // The answer comes while the title of "b" is open. The picture has to be in the content at once,
  // and the word must still end as "halfway".
  await imports.answer([{ name: 'p.svg', resourcePath: 'resources/p.svg', mimeType: 'image/svg+xml' }])
  const pictureOf = async () => (await rootOf(host)).children?.attached?.[0]?.image?.src
  await expect.poll(pictureOf).toBe('zuq:resources/p.svg')
  await host.page.keyboard.type('way\n')
  await expectMap(host, 'root(a halfway)')
  // The title was finished last and is undone first, which must leave the picture alone. The
  // second undo takes the picture away.
  await press('Control+z')
  await expectMap(host, 'root(a b)')
  expect(await pictureOf()).toBe('zuq:resources/p.svg')
  await press('Control+z')
  await expect.poll(pictureOf).toBeUndefined()
})

test("a drop that the host has caught lands like the browser's own", async () => {
  await showMap(host, topic('root', topic('target')))
  const place = await host.placeOf('target')
  // The item already has a resource path, so the page has nothing left to ask the host for, which
  // the missing "ImportResources" confirms.
  await host.send('NativeExternalDrop', { x: (place?.x ?? 0) + 5, y: (place?.y ?? 0) + 5, item: stored })
  await expectMap(host, 'root(target(stored.pdf))')
  expect(await host.eventNames()).not.toContain('ImportResources')
})

test('a drag that the host plays event by event drops its files', async () => {
  await showMap(host, topic('root', topic('target')))
  const place = await host.placeOf('target')
  const drag = { files: ['a.txt'], mimeType: 'text/plain', clientX: (place?.x ?? 0) + 5, clientY: (place?.y ?? 0) + 5 }
  for (const type of ['dragenter', 'drop']) await host.send('OnDragEvent', { type, ...drag })
  await expectMap(host, 'root(target(a.txt))')
})

test("a copy and a style that another page has sent are pasted like this page's own", async () => {
  const style = { id: 'style', properties: { 'svg:fill': '#123456' } }
  await showMap(host, topic('root', { ...topic('styled', topic('below')), style }, topic('plain')))
  await host.send('SelectTopic', { id: 'styled' })
  for (const command of ['Copy', 'CopyStyle']) await host.send(command)
  const [copied, copiedStyle] = [await host.event('UpdateClipboard'), await host.event('UpdatePortableStyle')]
  // The content is JSON whose values are JSON texts themselves, so each entry has to be parsed
  // once more.
  const entries = JSON.parse(String(copied.content))
  expect(Object.keys(entries)).toEqual(['content.json', 'metadata.json', 'manifest.json'])
  expect(JSON.parse(entries['metadata.json']).creator.name).toBe('CrumbClipboardExport')

  await host.open('samples/plain')
  await showMap(host, topic('other'))
  await host.send('ImportSharedPastePayload', copied)
  await host.send('ImportPortableStyle', copiedStyle)
  await host.send('SelectTopic', { id: 'other' })
  // The style goes first, while "other" is still the selected topic. In the end both the root and
  // the pasted topic have the fill.
  for (const command of ['PasteStyle', 'Paste']) await host.send(command)
  await expectMap(host, 'other(styled(below))')
  const filled = { style: { properties: { 'svg:fill': expect.stringContaining('#123456') } } }
  expect(await rootOf(host)).toMatchObject({ ...filled, children: { attached: [filled] } })
})
