/*
 * Checks who gets the keys when web pages are embedded in a map: the map, one of the pages, or the
 * host around them. Most tests serve a small page that takes or gives away the focus, often only
 * once callPage sends it a message, so that the moment is in the test's hand. They then type and
 * look where the letters arrive. Such pages often note in their title what happened to them, which
 * the tests read from outside. All tests share one host, and each shows its own topics first.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Point } from '../../src/basics/geometry/point'
import { centerOf } from '../../src/basics/geometry/rect'
import { boundsOfView, fingerOf, mouseOf } from '../gestures/hands'
import type { OpenHost } from '../openHost'
import { callPage, clickInPage, clickView, embed, itemsIn, openLinkHost, servePages, showLinks } from './linkHost'

let host: OpenHost

beforeAll(async () => {
  host = await openLinkHost()
  await host.open('samples/plain')
})
afterAll(() => host.close())

const show = (topics: readonly object[]) => showLinks(host, topics)
/**
 * A bare name stands for a page that was opened by a click, a name in parentheses for one that is
 * merely shown, and Tap to load for one that was ended. A video keeps its bare name when the map
 * is used again.
 */
const items = () => itemsIn(host)
const click = (viewId: string, clickCount?: number) => clickView(host, viewId, clickCount)

/** A page can have called for the keys just before it was ended. The map has them back a moment later. */
async function typeBesideEndedPage(text: string): Promise<void> {
  await expect.poll(items).toEqual(['Tap to load'])
  await host.page.waitForTimeout(300)
  await host.page.keyboard.type(text)
}

test('a click or a tap opens a page to a second one at once, and leaves the keys to the map', async () => {
  // The topic is deleted at the end of each round, so the finger starts from a page that was not
  // opened yet, just as the mouse does.
  for (const hand of [mouseOf(host), await fingerOf(host)]) {
    await show([embed('chat')])
    await expect.poll(items).toEqual(['(chat)'])
    const place = centerOf(await boundsOfView(host, 'topic-embed:chat'))
    // The listener on the window runs after those on the elements below it, and notes whether the
    // mask is still there at that very moment. A look from the test would come later and could not
    // tell whether the page opened at once. The title carries the answer out, and is emptied first
    // so that the one of the last round does not count.
    await host.editor().evaluate(() => {
      document.title = ''
      const noteMask = () => {
        document.title = document.querySelector('.rlo-mask') ? 'masked' : 'open'
      }
      window.addEventListener('click', noteMask, { once: true })
    })
    await hand.tap(place)
    await expect.poll(() => host.editor().evaluate(() => document.title)).toMatch(/./)
    expect(await host.editor().evaluate(() => document.title)).toBe('open')
    // Delete removes the topic only if the map has kept the keys.
    await host.page.keyboard.press('Delete')
    await expect.poll(items).toEqual([])
  }
})

test('a double click on a page that does not run starts it and gives it the keys', async () => {
  // The tabindex lets the body itself have the focus, and each key that arrives is added to the
  // title.
  const body = '<body tabindex="0" onkeydown="document.title += event.key">'
  await servePages(host, body, 'film')
  await show([embed('film', { embedMediaKind: 'video' })])
  await click('topic-embed:film', 2)
  // Asking for the tabindex makes sure that it is the served page that answers, not a blank one
  // before it.
  const film = host.editor().frameLocator('iframe').locator('body[tabindex]')
  await expect.poll(() => film.evaluate(() => document.hasFocus())).toBe(true)
  await host.page.keyboard.type('k')
  await expect.poll(() => film.evaluate(() => document.title)).toBe('k')
})

test('a page that keeps taking the keys without a tap ends, and the title gets what is typed', async () => {
  // Seldom enough to get a letter each time. A page can do this even out of sight.
  const body = `<input><script>onmessage = () => setInterval(() => focus(), 200)</script>`
  await servePages(host, body, 'thief')
  await show([embed('thief')])
  await host.editor().frameLocator('iframe').locator('input').waitFor()
  await click('topic-node:r', 2)
  await host.event('StartEditingTitle')
  // The page starts taking the keys only now, when the title is already open, so the title has
  // something to lose.
  await callPage(host)
  await typeBesideEndedPage('typed by hand')
  await host.send('FinishEditingTitle')
  await expect.poll(() => host.placeOf('typed by hand')).not.toBeNull()
})

test('a page that was ended for it, is tapped and only looked at may ask for the keys again', async () => {
  // Each loss of the focus adds a dot to the title. One dot thus means that the page took the keys
  // once and lost them again.
  const body = `<input onblur="document.title += '.'"><script>
    onmessage = () => document.querySelector('input').focus()</script>`
  await servePages(host, body, 'asking')
  await show([embed('asking')])
  const field = host.editor().frameLocator('iframe').locator('input')
  await field.waitFor()
  await click('topic-node:r')
  // Calls the page until it is ended. How many calls that takes is left open here.
  while ((await items())[0] === '(asking)') await callPage(host)
  await click('topic-embed:asking')
  await field.waitFor()
  await click('topic-node:r')
  // A single call after the tap is forgiven: the page loses the keys again, hence the dot, but
  // goes on running. If the earlier calls still counted, it would end here.
  await callPage(host)
  await expect.poll(() => field.evaluate(() => document.title)).toBe('.')
  expect(await items()).toEqual(['(asking)'])
})

test('a page that clings to the keys ends once something else is used, and starts anew once it is tapped', async () => {
  // The field covers the whole page, so a click anywhere in it lands there. It asks for the focus
  // every 30 milliseconds from the start, without being called.
  const body = `<input style="position: fixed; inset: 0"><script>
    setInterval(() => document.querySelector('input').focus(), 30)</script>`
  await servePages(host, body, 'clinging')
  await show([embed('clinging')])
  await click('topic-embed:clinging')
  await expect.poll(items).toEqual(['clinging'])
  const field = host.editor().frameLocator('iframe').locator('input')
  await clickInPage(field)
  // The draft is there to be lost: the empty field further down shows that the page was loaded
  // anew.
  await host.page.keyboard.type('draft')
  await click('topic-node:r')
  await typeBesideEndedPage('typed by hand')
  await host.send('FinishEditingTitle')
  await expect.poll(() => host.placeOf('typed by hand')).not.toBeNull()
  // The three fields live in different places, the labels in the host's page and the other two in
  // frames of their own, so the keys have to find their way to each.
  const labels = host.page.locator('dialog input')
  const note = host.page.frameLocator('iframe[title="Note"]').getByRole('textbox')
  const equation = host.page.frameLocator('iframe[title="Equation"]').locator('textarea')
  for (const [item, written] of [
    ['Labels…', () => labels.inputValue()],
    ['Note', () => note.textContent()],
    ['Equation', () => equation.inputValue()],
  ] as const) {
    // Each round starts the page again, since the one before has ended it.
    await click('topic-embed:clinging')
    await expect.poll(items).toEqual(['clinging'])
    expect(await field.inputValue()).toBe('')
    await clickInPage(field)
    await host.menu('Insert', item)
    await expect.poll(items).toEqual(['Tap to load'])
    // The host takes the keys back a moment later.
    await expect.poll(() => host.editor().evaluate(() => document.hasFocus())).toBe(false)
    await host.page.keyboard.type('typed beside the map')
    await expect.poll(written).toBe('typed beside the map')
    await host.page.keyboard.press('Escape')
  }
  await host.page.getByRole('button', { name: 'Close' }).click()
})

test('a page that was written in gives the keys back when something else is edited, however that happens', async () => {
  const body = `<input style="position: fixed; inset: 0" onblur="document.title += '.'"><script>
    onmessage = () => document.querySelector('input').focus()</script>`
  await servePages(host, body, 'answer')
  const field = host.editor().frameLocator('iframe').locator('input')
  // The number of dots is the number of times that the field has lost the keys since the page was
  // loaded.
  const blurs = () => field.evaluate(() => document.title)
  // Leaves the page with the keys and a text in its field. It is shown anew each time, so the dots
  // start from none and the first one means that the keys have gone elsewhere.
  const writeInPage = async (content: object) => {
    await show([embed('answer', content)])
    await click('topic-node:r')
    await click('topic-embed:answer')
    await expect.poll(items).toEqual(['answer'])
    await clickInPage(field)
    await host.page.keyboard.type('question')
    expect(await field.inputValue()).toBe('question')
    // A video that the mouse is in may take the keys.
    await host.page.mouse.move(0, 0)
  }
  const typeWhilePageAnswers = async () => {
    // Compares with the dots so far, because the page has lost the keys at least once before it is
    // called.
    const before = await blurs()
    await callPage(host)
    // It has lost again what it took.
    await expect.poll(blurs).toBe(`${before}.`)
    await host.page.keyboard.type('typed by hand')
  }

  // Either kind of page meets either way to open a title, so the inner part runs four times. Only
  // the video is still in use afterwards.
  for (const [content, shown] of [
    [{}, '(answer)'],
    [{ embedMediaKind: 'video' }, 'answer'],
  ] as const) {
    // A title can open by a double click or by a command that no click comes with. The page has to
    // give the keys back in both cases.
    for (const openTitle of [() => click('topic-node:r', 2), () => host.send('AddSubTopic')]) {
      await writeInPage(content)
      await openTitle()
      await host.event('StartEditingTitle')
      await expect.poll(blurs).toBe('.')
      await typeWhilePageAnswers()
      await host.send('FinishEditingTitle')
      await expect.poll(() => host.placeOf('typed by hand')).not.toBeNull()
      expect(await items()).toEqual([shown])
    }
  }
  await writeInPage({})
  // Even a command that opens nothing to write in takes the keys from the page.
  await host.send('SelectAll')
  await expect.poll(blurs).toBe('.')
  await writeInPage({})
  await host.menu('Insert', 'Labels…')
  await expect.poll(blurs).toBe('.')
  await typeWhilePageAnswers()
  expect(await host.page.locator('dialog input').inputValue()).toBe('typed by hand')
  await host.page.keyboard.press('Escape')
  await writeInPage({})
  await host.menu('Insert', 'Note')
  await expect.poll(items).toEqual(['(answer)'])
  await typeWhilePageAnswers()
  const note = host.page.frameLocator('iframe[title="Note"]').getByRole('textbox')
  await expect.poll(() => note.textContent()).toBe('typed by hand')
  await writeInPage({})
  await host.menu('View', 'Format')
  const width = host.page.getByLabel('Topic width')
  await width.fill('400')
  await expect.poll(items).toEqual(['(answer)'])
  await callPage(host)
  // The first dot comes from the change to the width, the second from the call that was answered
  // in vain.
  await expect.poll(blurs).toBe('..')
  await host.page.keyboard.type('1')
  // The 1 lands behind the 400, so the field has the keys again with its caret at the end. Had its
  // text been selected instead, the value would be 1.
  expect(await width.inputValue()).toBe('4001')
  await host.menu('View', 'Format')
})

test('who closes a dialog is in the embedded page again, and replaces no title by what he types', async () => {
  await show([embed('paper')])
  await click('topic-node:r')
  await click('topic-embed:paper')
  await expect.poll(items).toEqual(['paper'])
  const paper = host.editor().frameLocator('iframe').locator('body')
  // This click into the page is what makes it the place to return to. The next test leaves it out,
  // and there the keys go to the map.
  await clickInPage(paper)
  await host.menu('Insert', 'Labels…')
  const hasKeys = () => paper.evaluate(() => document.hasFocus())
  await expect.poll(hasKeys).toBe(false)
  await host.page.keyboard.press('Escape')
  await expect.poll(hasKeys).toBe(true)
  await host.page.keyboard.type('more')
  // Letters that reached the map would open the title of the selected topic and replace it.
  expect(await host.eventNames()).not.toContain('StartEditingTitle')
})

test('who closes a dialog after one click on an embedded page has the keys in the map', async () => {
  await show([embed('selected')])
  await click('topic-embed:selected')
  await expect.poll(items).toEqual(['selected'])
  await host.menu('Insert', 'Labels…')
  // A document counts as focused even while a frame inside it has the keys. That is why Delete has
  // to show afterwards that it was the map that got them.
  const hasKeys = () => host.editor().evaluate(() => document.hasFocus())
  await expect.poll(hasKeys).toBe(false)
  await host.page.keyboard.press('Escape')
  await expect.poll(hasKeys).toBe(true)
  await host.page.keyboard.press('Delete')
  await expect.poll(items).toEqual([])
})

test('a page in use cannot give the keys to the map, where they would delete its topic, but Tab can', async () => {
  // Each letter makes the page pass the focus to the map around it, as if it wanted the next key
  // to go there.
  const body = '<input style="position: fixed; inset: 0" oninput="parent.focus()">'
  await servePages(host, body, 'giving', 'next')
  await show([embed('giving'), embed('next')])
  await click('topic-embed:giving')
  await expect.poll(items).toEqual(['giving', '(next)'])
  const field = host.editor().frameLocator('iframe[src*=giving]').locator('input')
  const hasField = () => field.evaluate(input => input.matches(':focus'))
  await clickInPage(field)
  await host.page.keyboard.type('a')
  // First the field has to lose the focus, which shows that the page did give it away. Only then
  // does it mean something that the page has it again.
  await expect.poll(hasField).toBe(false)
  await expect.poll(() => field.evaluate(() => document.hasFocus())).toBe(true)
  // In the map, Backspace would delete the selected topic.
  await host.page.keyboard.press('Backspace')
  expect(await items()).toEqual(['giving', '(next)'])
  // As one that comes before the page has them back.
  await host.editor().evaluate(() => {
    // The event starts at the frame's element and bubbles through the map's document, as a real
    // key does when that element has the focus.
    document.querySelector('iframe')?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Backspace', bubbles: true }))
  })
  expect(await items()).toEqual(['giving', '(next)'])

  await clickInPage(field)
  // Tab leads out of the page by the user's own wish, so here the map keeps the keys and the next
  // letters open a title.
  await host.page.keyboard.press('Tab')
  await expect.poll(items).toEqual(['(giving)', '(next)'])
  await host.page.keyboard.type('typed by hand')
  await host.send('FinishEditingTitle')
  await expect.poll(() => host.placeOf('typed by hand')).not.toBeNull()
})

test('a page that gives the keys to the host, where nobody has them, takes them from no title and no note', async () => {
  // The focus goes past the map to the outermost page, where typed letters would be lost.
  const body = '<p>giver</p><script>onmessage = () => top.focus()</script>'
  await servePages(host, body, 'giver')
  await show([embed('giver')])
  await host.editor().frameLocator('iframe').locator('p').waitFor()
  const typeAroundCall = async () => {
    await host.page.keyboard.type('typed ')
    // The promise is made before the call and awaited after it, so the host's focus event is not
    // missed.
    const isCalled = host.page.evaluate(
      () => new Promise(resolve => window.addEventListener('focus', () => resolve(1))),
    )
    await callPage(host)
    await isCalled
    // A frame from another site has no contentDocument to look at and counts as one without keys.
    const hasKeys = () => [...document.querySelectorAll('iframe')].some(frame => frame.contentDocument?.hasFocus())
    await expect.poll(() => host.page.evaluate(hasKeys)).toBe(true)
    // The two halves have to meet in one text, so the keys must come back to the same title or
    // note, with the caret where it was.
    await host.page.keyboard.type('by hand')
  }
  await click('topic-node:r')
  await typeAroundCall()
  await host.send('FinishEditingTitle')
  await expect.poll(() => host.placeOf('typed by hand')).not.toBeNull()
  const note = host.page.frameLocator('iframe[title="Note"]').getByRole('textbox')
  // The note is reached once through the menu and once by a click into the open panel after the
  // map was used. Both rounds write into the same note, hence the doubled text at the end.
  const ways = [() => host.menu('Insert', 'Note'), () => click('topic-node:r').then(() => note.click())]
  for (const goToNote of ways) {
    await goToNote()
    await expect.poll(() => note.evaluate(text => text.matches(':focus'))).toBe(true)
    await typeAroundCall()
  }
  await expect.poll(() => note.textContent()).toBe('typed by handtyped by hand')
  await host.page.getByRole('button', { name: 'Close' }).click()
})

test('a page that is stopped while it has the keys leaves them to the map', async () => {
  await show([embed('stopped')])
  await click('topic-embed:stopped')
  await expect.poll(items).toEqual(['stopped'])
  await clickInPage(host.editor().frameLocator('iframe').locator('body'))
  // The outline stops the page while it is in use, without a click anywhere.
  await host.send('ToggleOutline', { isShowing: true })
  await expect.poll(items).toEqual(['Tap to load'])
  await host.send('ToggleOutline', { isShowing: false })
  await host.page.keyboard.type('typed by hand')
  await host.send('FinishEditingTitle')
  await expect.poll(() => host.placeOf('typed by hand')).not.toBeNull()
})

test('a page that takes the keys from the one in use ends, and that one can be written in', async () => {
  // Both pages are served with this script, but only the one that is called starts to grab the
  // keys.
  const body = `<input style="position: fixed; inset: 0"><script>
    onmessage = () => setInterval(() => document.querySelector('input').focus(), 30)</script>`
  await servePages(host, body, 'form', 'late')
  await show([embed('form'), embed('late')])
  await expect.poll(items).toEqual(['(form)', '(late)'])
  const fieldOf = (name: string) => host.editor().frameLocator(`iframe[src*=${name}]`).locator('input')
  await click('topic-embed:form')
  await expect.poll(items).toEqual(['form', '(late)'])
  await clickInPage(fieldOf('form'))
  await fieldOf('late').waitFor()
  // Calls the second of the two pages, late, while form is in use.
  await callPage(host, 1)
  await expect.poll(items).toEqual(['form', 'Tap to load'])
  expect(await fieldOf('form').evaluate(() => document.hasFocus())).toBe(true)
  // Form takes letters again after a click, so ending the other page has really stopped its timer.
  await clickInPage(fieldOf('form'))
  await host.page.keyboard.type('name')
  expect(await fieldOf('form').inputValue()).toBe('name')
})

test('a video that asks for the keys leaves them to the page that the mouse is in', async () => {
  const body = `<input style="position: fixed; inset: 0" onfocus="document.title += '+'"><script>
    onmessage = () => document.querySelector('input').focus()</script>`
  await servePages(host, body, 'chat', 'tune')
  // Tells the editor of 6 GiB of memory before the topics come, since the test needs both pages to
  // run at the same time.
  await host.send('SetLinkPreviewConfig', { totalMemoryBytes: 6 * 2 ** 30 })
  await show([embed('chat'), embed('tune', { embedMediaKind: 'video' })])
  const fieldOf = (name: string) => host.editor().frameLocator(`iframe[src*=${name}]`).locator('input')
  // The video is opened first and goes on running when the chat is opened, so the chat is the one
  // in use when the video is called.
  await click('topic-embed:tune')
  await fieldOf('tune').waitFor()
  await click('topic-embed:chat')
  await expect.poll(items).toEqual(['chat', 'tune'])
  await clickInPage(fieldOf('chat'))
  await host.page.keyboard.type('a')
  await callPage(host, 1)
  // The plus shows that the video did get the keys for a moment. Without it, the next check could
  // pass before anything had happened.
  await expect.poll(() => fieldOf('tune').evaluate(() => document.title)).toBe('+')
  await expect.poll(() => fieldOf('chat').evaluate(() => document.hasFocus())).toBe(true)
  expect(await items()).toEqual(['chat', 'tune'])
})

test('a video has the keys once it is clicked, also right after the map, and not by its own wish', async () => {
  const body = `<body style="height: 100vh; margin: 0" tabindex="0" onkeydown="document.title += event.key"><script>
    onmessage = () => document.body.focus()</script>`
  await servePages(host, body, 'player')
  await show([embed('player', { embedMediaKind: 'video' })])
  await click('topic-embed:player')
  const player = host.editor().frameLocator('iframe').locator('body')
  await player.waitFor()
  const pressKey = async (key: string) => {
    // Longer than the map needs to take the keys back.
    await host.page.waitForTimeout(300)
    await host.page.keyboard.press(key)
  }

  await click('topic-node:r')
  await host.page.mouse.move(0, 0)
  // A browser without a screen doesn't tell that the mouse has gone on to a page.
  await host.editor().evaluate(() => {
    document.querySelector('iframe')?.dispatchEvent(new MouseEvent('mouseover', { bubbles: true }))
  })
  await clickInPage(player)
  // The key goes to the player although the map was used just before, because the click into the
  // page counts as the user's wish.
  await pressKey('a')
  await expect.poll(() => player.evaluate(() => document.title)).toBe('a')

  // Now the page asks for the keys with no click before it. Tab therefore has to reach the map,
  // where it adds a topic and opens its title.
  await click('topic-node:r')
  await host.editor().evaluate(() => {
    // As in older browsers.
    Object.defineProperty(navigator, 'userActivation', { value: undefined, configurable: true })
    document.querySelector('iframe')?.contentWindow?.postMessage('begin', '*')
  })
  await pressKey('Tab')
  await host.event('StartEditingTitle')
  // The property was laid over the browser's own one. Deleting it uncovers that again for the
  // tests that follow, and works only because it was defined as configurable.
  await host.editor().evaluate(() => Reflect.deleteProperty(navigator, 'userActivation'))
  await host.send('FinishEditingTitle')
})

test('a page that takes the keys stops neither the finger nor the mouse that moves the map', async () => {
  const body = `<input onblur="document.title += '.'"><script>
    onmessage = () => document.querySelector('input').focus()</script>`
  await servePages(host, body, 'caller')
  await show([embed('caller')])
  const field = host.editor().frameLocator('iframe').locator('input')
  await field.waitFor()
  const { mouse } = host.page
  // Pans with the right button. The pointer goes to the place first, since a press takes effect
  // wherever the pointer is.
  const mouseThatPans = {
    ...mouseOf(host),
    press: ({ x, y }: Point) => mouse.move(x, y).then(() => mouse.down({ button: 'right' })),
    release: () => mouse.up({ button: 'right' }),
  }
  const pans = [
    { hand: mouseThatPans, way: 1 },
    // Comes last, for the map glides on.
    { hand: await fingerOf(host), way: -1 },
  ]
  // The page is called in the middle of the pan, after 20 of its 120 pixels, and the added dot
  // shows that it took the keys and lost them.
  for (const { hand, way } of pans) {
    const before = await boundsOfView(host, 'topic-node:r')
    await hand.press({ x: 200, y: 300 })
    await hand.move({ x: 200 + 20 * way, y: 300 })
    const calls = await field.evaluate(() => document.title)
    await callPage(host)
    await expect.poll(() => field.evaluate(() => document.title)).toBe(`${calls}.`)
    await hand.move({ x: 200 + 120 * way, y: 300 })
    // Measured while the hand is still down, so that no gliding adds to the distance.
    const { x } = await boundsOfView(host, 'topic-node:r')
    await hand.release()
    // The factor makes both directions positive. A pan that broke off at the call would have moved
    // the map by about 20 pixels; more than 90 of the 120 shows that it went on.
    expect((x - before.x) * way).toBeGreaterThan(90)
  }
})

test('a form that is tapped after two fingers have zoomed the map gets what is typed', async () => {
  await servePages(host, '<input style="position: fixed; inset: 0">', 'form')
  await show([embed('form')])
  const field = host.editor().frameLocator('iframe').locator('input')
  await field.waitFor()
  const session = await host.page.context().newCDPSession(host.page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...xs: number[]) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints: xs.map((x, id) => ({ x, y: 650, id })) })
  await touch('touchStart', 300, 400)
  // The fingers go from 100 to 140 pixels apart, in small steps as a hand would do it.
  for (const spread of [5, 10, 15, 20]) await touch('touchMove', 300 - spread, 400 + spread)
  await touch('touchEnd')
  const finger = await fingerOf(host)
  // The place is looked up for each tap, because the zoom has moved the page.
  const tapForm = async () => finger.tap(centerOf(await boundsOfView(host, 'topic-embed:form')))
  await tapForm()
  await expect.poll(items).toEqual(['form'])
  // The first tap opens the page, and the second lands in its field and brings the keys.
  await tapForm()
  await expect.poll(() => field.evaluate(() => document.hasFocus())).toBe(true)
  await host.page.keyboard.type('name')
  expect(await field.inputValue()).toBe('name')
})

test('a finger on a page that is still loading does not make the map deaf to the next one', async () => {
  // The request is held back until the test calls answer, so it decides when the page has loaded.
  let answer = () => {}
  const isAnswered = new Promise<void>(resolve => {
    answer = resolve
  })
  await host.page.context().route('https://slow.test/', async route => {
    await isAnswered
    await route.fulfill({ contentType: 'text/html', body: '<p>slow</p>' })
  })
  await show([embed('slow', { embedMediaKind: 'video' })])
  const finger = await fingerOf(host)
  const place = centerOf(await boundsOfView(host, 'topic-embed:slow'))
  await finger.tap(place)
  await expect.poll(items).toEqual(['opening'])
  // The finger goes down while the page is still loading and comes up only after it has loaded, so
  // the page appears under a touch that has already begun.
  await finger.press(place)
  answer()
  await host.editor().frameLocator('iframe').locator('p').waitFor()
  await finger.release()
  // Forgets what the first touches have caused, so the tap found below can only be the one on the
  // topic.
  await host.forgetEvents()
  await finger.tap(centerOf(await boundsOfView(host, 'topic-node:r')))
  await host.event('OnTapView')
})

test('slides that are presented keep the keys from a page below, which can be written in again after them', async () => {
  // The title notes each gain of the focus with a plus and each loss with a minus.
  const body = `<input onfocus="document.title += '+'" onblur="document.title += '-'"><script>
    onmessage = () => document.querySelector('input').focus()</script>`
  await servePages(host, body, 'below')
  await show([embed('below')])
  await click('topic-embed:below')
  await expect.poll(items).toEqual(['below'])
  const field = host.editor().frameLocator('iframe').locator('input')
  const slides = host.page.frameLocator('iframe[title="Slides"]').locator('body')
  const haveKeys = () => slides.evaluate(() => document.hasFocus())
  const writeAndPresent = async (text: string) => {
    await clickInPage(field)
    await host.page.keyboard.type(text)
    expect(await field.inputValue()).toBe(text)
    await host.page.getByRole('button', { name: 'Present', exact: true }).click()
    await expect.poll(haveKeys).toBe(true)
  }
  await writeAndPresent('a')
  // Closing the slides gives the keys back to the page that had them before the talk.
  await host.page.getByRole('button', { name: 'Close', exact: true }).click()
  await expect.poll(() => field.evaluate(() => document.hasFocus())).toBe(true)
  // The field is emptied because the next round expects just its own letter in it.
  await field.fill('')
  await writeAndPresent('b')
  const before = await field.evaluate(() => document.title)
  await callPage(host)
  // Gains and losses from the steps before are already in the title, so only what the call adds is
  // checked: the page gets the keys and loses them to the slides again.
  await expect.poll(() => field.evaluate(() => document.title)).toBe(`${before}+-`)
  await expect.poll(haveKeys).toBe(true)
  await host.page.keyboard.press('Escape')
})
