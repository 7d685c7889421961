import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Point } from '../../src/basics/geometry/point'
import { centerOf } from '../../src/basics/geometry/rect'
import { DefaultMetadata } from '../../src/document/content/documentTexts'
import { ExtensionProviders } from '../../src/document/vocabulary/extensionIds'
import type { LinkPreviewResult } from '../../src/editor/linkPreviews/runtime'
import { boundsOfView, collectErrors, fingerOf, mouseOf } from '../gestures/hands'
import { type OpenHost, openHost } from '../openHost'

type FirstAnswers = Readonly<Record<string, LinkPreviewResult['info']>>

let host: OpenHost
let errors: readonly string[]
const requested: string[] = []

beforeAll(async () => {
  host = await openHost()
  errors = collectErrors(host)
  // In GiB: enough for two running pages.
  await host.page.addInitScript(() => Object.defineProperty(navigator, 'deviceMemory', { value: 6 }))
  await host.page.context().route(/\/\/\w+\.test\//, route => {
    const { hostname } = new URL(route.request().url())
    requested.push(hostname)
    const body = `<body style="height: 100vh; margin: 0; background: gold" onclick="this.textContent = 'clicked'">${hostname}`
    return route.fulfill({ contentType: 'text/html', body })
  })
  await host.open('samples/plain')
})
afterAll(() => host.close())

const linked = (id: string, content: object, href = `https://${id}.test/`) => ({
  id,
  title: id,
  href,
  extensions: [{ provider: ExtensionProviders.LinkPreview, content }],
})
const embed = (id: string, content = {}, href?: string) =>
  linked(id, { mode: 'embed', embedWidth: 260, embedHeight: 110, ...content }, href)

function initOf(...attached: readonly object[]) {
  const rootTopic = { id: 'r', title: 'r', structureClass: 'org.korva.ui.logic.right', children: { attached } }
  const sheets = [
    { id: 'links', rootTopic },
    { id: 'other', rootTopic: { id: 'o', title: 'o' } },
  ]
  return { sheets: JSON.stringify(sheets), metadata: DefaultMetadata }
}

/** `firstAnswers`, by topic id, take the place of what the host answers at the first attempt. */
async function show(topics: readonly object[], firstAnswers: FirstAnswers = {}): Promise<void> {
  await host.editor().evaluate(answers => {
    const run = window.toReedchime
    const replaced = (result: LinkPreviewResult) => {
      const id = /\/\/(\w+)/.exec(result.key)?.[1] ?? ''
      return result.attempt === 0 ? { ...result, info: answers[id] ?? result.info } : result
    }
    window.toReedchime = (name, payload) => {
      const { results } = payload as { results?: LinkPreviewResult[] }
      run(name, results ? { results: results.map(replaced) } : payload)
    }
  }, firstAnswers)
  requested.length = 0
  await host.forgetEvents()
  await host.send('Init', initOf(...topics))
  await host.shown()
}

/** What each item shows: the name of its page, in brackets under a mask, or the texts of its cover. */
const items = () =>
  host.editor().evaluate(() =>
    [...document.querySelectorAll('.rlo-item')].map(item => {
      const frame = item.querySelector('iframe')
      const name = frame?.src.replace(/^https:..|\.test.$/g, '')
      if (frame?.checkVisibility()) return item.querySelector('.rlo-mask') ? `(${name})` : name
      return [...item.querySelectorAll('.rlo-cover > *')].map(part => part.textContent || part.className).join(' | ')
    }),
  )

async function click(viewId: string, clickCount = 1): Promise<void> {
  const { x, y } = centerOf(await boundsOfView(host, viewId))
  await host.page.mouse.click(x, y, { clickCount })
}

test('embeds load, give way to a tapped one, and stop while their sheet is not seen', async () => {
  await show([embed('a'), embed('b'), embed('c'), embed('film', { embedMediaKind: 'video' })])
  await expect.poll(items).toEqual(['(a)', '(b)', 'Tap to load', 'rlo-play'])
  await host.send('SetLinkPreviewConfig', { strings: { tapToLoad: 'Load' } })
  await expect.poll(items).toEqual(['(a)', '(b)', 'Load', 'rlo-play'])

  await host.forgetEvents()
  await click('topic-embed:c')
  await expect.poll(items).toEqual(['Load', '(b)', 'c', 'rlo-play'])
  expect(await host.eventNames()).not.toContain('OnTapView')
  const page = host.editor().frameLocator('iframe[src*="c.test"]').locator('body')
  await page.click()
  await expect.poll(() => page.textContent()).toBe('clicked')

  // The page goes on running through a zoom and an edit, and the keys come back to the map.
  await host.send('ZoomOut')
  await click('topic-node:r')
  await expect.poll(items).toEqual(['Load', '(b)', '(c)', 'rlo-play'])
  await host.page.keyboard.press('Tab')
  await host.event('StartEditingTitle')
  await host.send('FinishEditingTitle')
  const drawn = await boundsOfView(host, 'topic-embed:c')
  const framed = await host.editor().locator('.rlo-item').nth(2).boundingBox()
  for (const side of ['x', 'y', 'width', 'height'] as const) expect(framed?.[side]).toBeCloseTo(drawn[side], 0)
  expect(await page.textContent()).toBe('clicked')

  const suspensions = [
    ['ToggleOutline', { isShowing: true }, { isShowing: false }],
    ['SwitchSheet', { id: 'other' }, { id: 'links' }],
  ] as const
  for (const [command, away, back] of suspensions) {
    await host.send(command, away)
    await expect.poll(items).toEqual(['Load', 'Load', 'Load', 'rlo-play'])
    await host.send(command, back)
    await expect.poll(items).toEqual(['Load', '(b)', '(c)', 'rlo-play'])
  }
  expect(requested).not.toContain('film.test')
  await click('topic-embed:film')
  await expect.poll(items).toEqual(['Load', 'Load', '(c)', 'film'])
  expect(errors).toEqual([])
})

test('failures show as text and can be retried, and are not printed; only https is framed', async () => {
  const markup = '<img src=x onerror=alert(1)>'
  const plain = embed('plain', {}, 'http://plain.test/')
  await show([linked('card', { mode: 'preview' }), embed('refused'), plain, embed('http', {}, 'http://http.test/')], {
    card: { status: 'failed', failureMessage: markup },
    refused: { status: 'failed', failureCode: 'unsupported-embed-domain' },
    plain: { embedUrl: 'http://plain.test/' },
  })
  const embeds = ['Load failed, please try again.', 'Loading…', 'Only pages with https can be embedded.']
  await expect.poll(items).toEqual([`${markup} | Retry`, ...embeds])

  await host.send('PreparePrinting')
  await host.event('OnPrintPrepared')
  const printed = await host.editor().locator('div.printing').textContent()
  // The stored card has the host name for its title; a failed one has no text of its own.
  expect(printed).toContain('card.test')
  await host.send('ClearPrinting')

  await click('topic-embed:refused')
  await host.event('OnTapView')
  await click('topic-node:card')
  await expect.poll(items).toEqual(embeds)
  expect(await host.placeOf('card.test')).not.toBeNull()
  expect(requested).toEqual([])
  expect(errors).toEqual([])
})

test('a page that leads to one of the own origin is dropped, for it could act as the editor', async () => {
  const file = `${host.url}zuq/resources/page.svg`
  // As a host would serve it that forgets the header.
  const ownPage = { contentType: 'image/svg+xml', body: '<svg xmlns="http://www.w3.org/2000/svg"/>' }
  const frame = `<iframe src="${file}"></iframe>`
  const pages = {
    leaving: `<script>location = '${file}'</script>`,
    framing: frame,
    waiting: `<body><script>setTimeout(() => { document.body.innerHTML = '${frame}' }, 1000)</script>`,
  }
  const context = host.page.context()
  await context.route(file, route => route.fulfill(ownPage))
  for (const [name, body] of Object.entries(pages)) {
    await context.route(`https://${name}.test/`, route => route.fulfill({ contentType: 'text/html', body }))
  }
  for (const name of Object.keys(pages)) {
    await show([embed(name)])
    await expect.poll(items).toEqual(['Load failed, please try again.'])
  }
})

test('a page that keeps taking the keys without a tap is hidden, and the title gets what is typed', async () => {
  // Seldom enough to get a letter each time.
  const body = `<input><script>
    onmessage = () => setInterval(() => document.querySelector('input').focus(), 200)</script>`
  await host.page.context().route('https://thief.test/', route => route.fulfill({ contentType: 'text/html', body }))
  await show([embed('thief')])
  await host.editor().frameLocator('iframe').locator('input').waitFor()
  await click('topic-node:r', 2)
  await host.event('StartEditingTitle')
  await host.editor().evaluate(() => document.querySelector('iframe')?.contentWindow?.postMessage('begin', '*'))
  await expect.poll(items).toEqual(['Load'])
  await host.page.keyboard.type('typed by hand')
  await host.send('FinishEditingTitle')
  await expect.poll(() => host.placeOf('typed by hand')).not.toBeNull()
})

test('a hidden page that is tapped and only looked at may ask for the keys again', async () => {
  const body = `<input onblur="document.title += '.'"><script>
    onmessage = () => document.querySelector('input').focus()</script>`
  await host.page.context().route('https://asking.test/', route => route.fulfill({ contentType: 'text/html', body }))
  await show([embed('asking')])
  const field = host.editor().frameLocator('iframe').locator('input')
  await field.waitFor()
  const ask = async () => {
    const before = await field.evaluate(() => document.title)
    await host.editor().evaluate(() => document.querySelector('iframe')?.contentWindow?.postMessage('ask', '*'))
    await expect.poll(() => field.evaluate(() => document.title)).toBe(`${before}.`)
  }
  await click('topic-node:r')
  while ((await items())[0] === '(asking)') await ask()
  await click('topic-embed:asking')
  await expect.poll(items).toEqual(['asking'])
  await click('topic-node:r')
  await ask()
  expect(await items()).toEqual(['(asking)'])
})

test('a page that scrolls to something of its own leaves the map where it is', async () => {
  const body = `<p id="end">chat</p><script>setInterval(() => document.getElementById('end').scrollIntoView(), 100)</script>`
  await host.page.context().route('https://chat.test/', route => route.fulfill({ contentType: 'text/html', body }))
  const topics = Array.from({ length: 9 }, (_, index) => ({ id: `t${index}`, title: `t${index}` }))
  await show([...topics, embed('chat')])
  await expect.poll(items).toEqual(['(chat)'])
  const page = host.editor().frameLocator('iframe[src*="chat.test"]').locator('body')
  await expect.poll(() => page.textContent()).toContain('chat')
  // As painted: between two frames the map may be elsewhere.
  const height = () =>
    host
      .editor()
      .locator('.sheet.active')
      .evaluate(sheet => new Promise<number>(resolve => requestAnimationFrame(() => resolve(sheet.scrollTop))))
  const before = await height()
  await host.page.mouse.move(100, 300)
  await host.page.mouse.wheel(0, -200)
  // Longer than the page needs.
  await host.page.waitForTimeout(500)
  expect(await height()).toBe(before - 200)
})

test('a page that clings to the keys is hidden once something else is used, and is as it was once it is tapped', async () => {
  const body = `<input style="position: fixed; inset: 0"><script>
    setInterval(() => document.querySelector('input').focus(), 30)</script>`
  await host.page.context().route('https://clinging.test/', route => route.fulfill({ contentType: 'text/html', body }))
  await show([embed('clinging')])
  await click('topic-embed:clinging')
  await expect.poll(items).toEqual(['clinging'])
  const field = host.editor().frameLocator('iframe').locator('input')
  await field.click()
  await host.page.keyboard.type('draft')
  await click('topic-node:r')
  await expect.poll(items).toEqual(['Load'])
  await host.page.keyboard.type('typed by hand')
  await host.send('FinishEditingTitle')
  await expect.poll(() => host.placeOf('typed by hand')).not.toBeNull()
  const labels = host.page.locator('dialog input')
  const note = host.page.frameLocator('iframe[title="Note"]').getByRole('textbox')
  const equation = host.page.frameLocator('iframe[title="Equation"]').locator('textarea')
  for (const [item, written] of [
    ['Labels…', () => labels.inputValue()],
    ['Note', () => note.textContent()],
    ['Equation', () => equation.inputValue()],
  ] as const) {
    await click('topic-embed:clinging')
    await expect.poll(items).toEqual(['clinging'])
    expect(await field.inputValue()).toBe('draft')
    await field.click()
    await host.menu('Insert', item)
    await expect.poll(items).toEqual(['Load'])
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
  await host.page.context().route('https://answer.test/', route => route.fulfill({ contentType: 'text/html', body }))
  const field = host.editor().frameLocator('iframe').locator('input')
  const blurs = () => field.evaluate(() => document.title)
  const writeInPage = async (content: object) => {
    await show([embed('answer', content)])
    await click('topic-node:r')
    await click('topic-embed:answer')
    await expect.poll(items).toEqual(['answer'])
    await field.click()
    await host.page.keyboard.type('question')
    expect(await field.inputValue()).toBe('question')
  }
  const typeWhilePageAnswers = async () => {
    const before = await blurs()
    await host.editor().evaluate(() => document.querySelector('iframe')?.contentWindow?.postMessage('answer', '*'))
    // It has lost again what it took.
    await expect.poll(blurs).toBe(`${before}.`)
    await host.page.keyboard.type('typed by hand')
  }

  for (const [content, shown] of [
    [{}, '(answer)'],
    [{ embedMediaKind: 'video' }, 'answer'],
  ] as const) {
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
  await host.editor().evaluate(() => document.querySelector('iframe')?.contentWindow?.postMessage('answer', '*'))
  await expect.poll(blurs).toBe('..')
  await host.page.keyboard.type('1')
  expect(await width.inputValue()).toBe('4001')
  await host.menu('View', 'Format')
})

test('who closes a dialog is in the embedded page again, and replaces no title by what he types', async () => {
  await show([embed('paper')])
  await click('topic-node:r')
  await click('topic-embed:paper')
  await expect.poll(items).toEqual(['paper'])
  const paper = host.editor().frameLocator('iframe').locator('body')
  await paper.click()
  await host.menu('Insert', 'Labels…')
  const hasKeys = () => paper.evaluate(() => document.hasFocus())
  await expect.poll(hasKeys).toBe(false)
  await host.page.keyboard.press('Escape')
  await expect.poll(hasKeys).toBe(true)
  await host.page.keyboard.type('more')
  expect(await host.eventNames()).not.toContain('StartEditingTitle')
})

test('a page in use cannot give the keys to the map, where they would delete its topic, but Tab can', async () => {
  const body = '<input style="position: fixed; inset: 0" oninput="parent.focus()">'
  await host.page.context().route(/(giving|next).test/, route => route.fulfill({ contentType: 'text/html', body }))
  await show([embed('giving'), embed('next')])
  await click('topic-embed:giving')
  await expect.poll(items).toEqual(['giving', '(next)'])
  const field = host.editor().frameLocator('iframe[src*=giving]').locator('input')
  const hasField = () => field.evaluate(input => input.matches(':focus'))
  await field.click()
  await host.page.keyboard.type('a')
  await expect.poll(hasField).toBe(false)
  await expect.poll(() => field.evaluate(() => document.hasFocus())).toBe(true)
  await host.page.keyboard.press('Backspace')
  expect(await items()).toEqual(['giving', '(next)'])
  // As one that comes before the page has them back.
  await host.editor().evaluate(() => {
    document.querySelector('iframe')?.dispatchEvent(new KeyboardEvent('keydown', { key: 'Backspace', bubbles: true }))
  })
  expect(await items()).toEqual(['giving', '(next)'])

  await field.click()
  await host.page.keyboard.press('Tab')
  await expect.poll(items).toEqual(['(giving)', '(next)'])
  await host.page.keyboard.type('typed by hand')
  await host.send('FinishEditingTitle')
  await expect.poll(() => host.placeOf('typed by hand')).not.toBeNull()
})

test('a page that gives the keys to the host, where nobody has them, takes them from no title and no note', async () => {
  const body = '<p>giver</p><script>onmessage = () => top.focus()</script>'
  await host.page.context().route('https://giver.test/', route => route.fulfill({ contentType: 'text/html', body }))
  await show([embed('giver')])
  await host.editor().frameLocator('iframe').locator('p').waitFor()
  const typeAroundCall = async () => {
    await host.page.keyboard.type('typed ')
    const isCalled = host.page.evaluate(
      () => new Promise(resolve => window.addEventListener('focus', () => resolve(1))),
    )
    await host.editor().evaluate(() => document.querySelector('iframe')?.contentWindow?.postMessage('call', '*'))
    await isCalled
    const hasKeys = () => [...document.querySelectorAll('iframe')].some(frame => frame.contentDocument?.hasFocus())
    await expect.poll(() => host.page.evaluate(hasKeys)).toBe(true)
    await host.page.keyboard.type('by hand')
  }
  await click('topic-node:r')
  await typeAroundCall()
  await host.send('FinishEditingTitle')
  await expect.poll(() => host.placeOf('typed by hand')).not.toBeNull()
  const note = host.page.frameLocator('iframe[title="Note"]').getByRole('textbox')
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
  await host.editor().frameLocator('iframe').locator('body').click()
  await host.send('ToggleOutline', { isShowing: true })
  await expect.poll(items).toEqual(['Load'])
  await host.send('ToggleOutline', { isShowing: false })
  await host.page.keyboard.type('typed by hand')
  await host.send('FinishEditingTitle')
  await expect.poll(() => host.placeOf('typed by hand')).not.toBeNull()
})

test('a page that takes the keys from the one in use is hidden, and that one can be written in', async () => {
  const body = `<input style="position: fixed; inset: 0"><script>
    onmessage = () => setInterval(() => document.querySelector('input').focus(), 30)</script>`
  await host.page.context().route(/(form|late).test/, route => route.fulfill({ contentType: 'text/html', body }))
  await show([embed('form'), embed('late')])
  await expect.poll(items).toEqual(['(form)', '(late)'])
  const fieldOf = (name: string) => host.editor().frameLocator(`iframe[src*=${name}]`).locator('input')
  await click('topic-embed:form')
  await expect.poll(items).toEqual(['form', '(late)'])
  await fieldOf('form').click()
  await fieldOf('late').waitFor()
  await host.editor().evaluate(() => document.querySelectorAll('iframe')[1]?.contentWindow?.postMessage('call', '*'))
  await expect.poll(items).toEqual(['form', 'Load'])
  expect(await fieldOf('form').evaluate(() => document.hasFocus())).toBe(true)
  await fieldOf('form').click()
  await host.page.keyboard.type('name')
  expect(await fieldOf('form').inputValue()).toBe('name')
})

test('a video that asks for the keys leaves them to the page that the mouse is in', async () => {
  const body = `<input style="position: fixed; inset: 0" onfocus="document.title += '+'"><script>
    onmessage = () => document.querySelector('input').focus()</script>`
  await host.page.context().route(/(chat|tune).test/, route => route.fulfill({ contentType: 'text/html', body }))
  await host.send('SetLinkPreviewConfig', { totalMemoryBytes: 6 * 2 ** 30 })
  await show([embed('chat'), embed('tune', { embedMediaKind: 'video' })])
  const fieldOf = (name: string) => host.editor().frameLocator(`iframe[src*=${name}]`).locator('input')
  await click('topic-embed:tune')
  await fieldOf('tune').waitFor()
  await click('topic-embed:chat')
  await expect.poll(items).toEqual(['chat', 'tune'])
  await fieldOf('chat').click()
  await host.page.keyboard.type('a')
  await host.editor().evaluate(() => document.querySelectorAll('iframe')[1]?.contentWindow?.postMessage('call', '*'))
  await expect.poll(() => fieldOf('tune').evaluate(() => document.title)).toBe('+')
  await expect.poll(() => fieldOf('chat').evaluate(() => document.hasFocus())).toBe(true)
  expect(await items()).toEqual(['chat', 'tune'])
})

test('a video has the keys once it is clicked, also right after the map, and not by its own wish', async () => {
  const body = `<body style="height: 100vh; margin: 0" tabindex="0" onkeydown="document.title += event.key"><script>
    onmessage = () => document.body.focus()</script>`
  await host.page.context().route('https://player.test/', route => route.fulfill({ contentType: 'text/html', body }))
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
  await player.click()
  await pressKey('a')
  await expect.poll(() => player.evaluate(() => document.title)).toBe('a')

  await click('topic-node:r')
  await host.editor().evaluate(() => {
    // As in older browsers.
    Object.defineProperty(navigator, 'userActivation', { value: undefined, configurable: true })
    document.querySelector('iframe')?.contentWindow?.postMessage('begin', '*')
  })
  await pressKey('Tab')
  await host.event('StartEditingTitle')
  await host.editor().evaluate(() => Reflect.deleteProperty(navigator, 'userActivation'))
  await host.send('FinishEditingTitle')
})

test('a page that takes the keys stops neither the finger nor the mouse that moves the map', async () => {
  const body = `<input onblur="document.title += '.'"><script>
    onmessage = () => document.querySelector('input').focus()</script>`
  await host.page.context().route('https://caller.test/', route => route.fulfill({ contentType: 'text/html', body }))
  await show([embed('caller')])
  const field = host.editor().frameLocator('iframe').locator('input')
  await field.waitFor()
  const { mouse } = host.page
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
  for (const { hand, way } of pans) {
    const before = await boundsOfView(host, 'topic-node:r')
    await hand.press({ x: 200, y: 300 })
    await hand.move({ x: 200 + 20 * way, y: 300 })
    const calls = await field.evaluate(() => document.title)
    await host.editor().evaluate(() => document.querySelector('iframe')?.contentWindow?.postMessage('call', '*'))
    await expect.poll(() => field.evaluate(() => document.title)).toBe(`${calls}.`)
    await hand.move({ x: 200 + 120 * way, y: 300 })
    const { x } = await boundsOfView(host, 'topic-node:r')
    await hand.release()
    expect((x - before.x) * way).toBeGreaterThan(90)
  }
})

test('a form that is tapped after two fingers have zoomed the map gets what is typed', async () => {
  await host.page
    .context()
    .route('https://form.test/', route =>
      route.fulfill({ contentType: 'text/html', body: '<input style="position: fixed; inset: 0">' }),
    )
  await show([embed('form')])
  const field = host.editor().frameLocator('iframe').locator('input')
  await field.waitFor()
  const session = await host.page.context().newCDPSession(host.page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...xs: number[]) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints: xs.map((x, id) => ({ x, y: 650, id })) })
  await touch('touchStart', 300, 400)
  for (const spread of [5, 10, 15, 20]) await touch('touchMove', 300 - spread, 400 + spread)
  await touch('touchEnd')
  const finger = await fingerOf(host)
  const tapForm = async () => finger.tap(centerOf(await boundsOfView(host, 'topic-embed:form')))
  await tapForm()
  await expect.poll(items).toEqual(['form'])
  await tapForm()
  await expect.poll(() => field.evaluate(() => document.hasFocus())).toBe(true)
  await host.page.keyboard.type('name')
  expect(await field.inputValue()).toBe('name')
})

test('a page is started by one click, though that ends a title and so moves the page away', async () => {
  await show([embed('moved')])
  await expect.poll(items).toEqual(['(moved)'])
  await click('topic-node:r', 2)
  await host.event('StartEditingTitle')
  await host.page.keyboard.type('a longer title')
  const { x, y } = await boundsOfView(host, 'topic-embed:moved')
  await host.page.mouse.click(x + 20, y + 20)
  await expect.poll(items).toEqual(['moved'])
})

test('slides that are presented keep the keys from a page below, which can be written in again after them', async () => {
  const body = `<input onfocus="document.title += '+'" onblur="document.title += '-'"><script>
    onmessage = () => document.querySelector('input').focus()</script>`
  await host.page.context().route('https://below.test/', route => route.fulfill({ contentType: 'text/html', body }))
  await show([embed('below')])
  await click('topic-embed:below')
  await expect.poll(items).toEqual(['below'])
  const field = host.editor().frameLocator('iframe').locator('input')
  const slides = host.page.frameLocator('iframe[title="Slides"]').locator('body')
  const haveKeys = () => slides.evaluate(() => document.hasFocus())
  const writeAndPresent = async (text: string) => {
    await field.click()
    await host.page.keyboard.type(text)
    expect(await field.inputValue()).toBe(text)
    await host.page.getByRole('button', { name: 'Present', exact: true }).click()
    await expect.poll(haveKeys).toBe(true)
  }
  await writeAndPresent('a')
  await host.page.getByRole('button', { name: 'Close', exact: true }).click()
  await expect.poll(() => field.evaluate(() => document.hasFocus())).toBe(true)
  await field.fill('')
  await writeAndPresent('b')
  const before = await field.evaluate(() => document.title)
  await host.editor().evaluate(() => document.querySelector('iframe')?.contentWindow?.postMessage('answer', '*'))
  await expect.poll(() => field.evaluate(() => document.title)).toBe(`${before}+-`)
  await expect.poll(haveKeys).toBe(true)
  await host.page.keyboard.press('Escape')
})

test('a double click on a card opens its link in a new tab, and does not fit the map', async () => {
  await show([linked('card', { mode: 'preview', title: 'Stored title' })])
  await host.send('SetNetworkReadOnly', { readOnly: true })
  await host.send('ZoomOut')
  const before = await boundsOfView(host, 'topic-node:card')
  const [tab] = await Promise.all([host.page.context().waitForEvent('page'), click('topic-node:card', 2)])
  await tab.waitForURL('https://card.test/')
  await tab.close()
  expect(await boundsOfView(host, 'topic-node:card')).toEqual(before)
})

test('a page without a bridge token frames nothing, by itself or at a tap', async () => {
  const { page } = host
  await page.addInitScript(() => {
    const toNative = (envelope: string) => {
      const { name, param } = JSON.parse(envelope)
      if (name !== 'ResolveLinkPreviews') return
      const { pageSession, wanted } = JSON.parse(param)
      const results = wanted.map((link: { href: string }) => ({ ...link, pageSession, info: { embedUrl: link.href } }))
      setTimeout(() => window.toReedchime('ApplyLinkPreviewResults', { results }))
    }
    Object.assign(window, { Native: { toNative } })
  })
  await page.goto(`${host.url}editor.html`)
  await host.send('Init', initOf(embed('a'), embed('b', {}, 'http://b.test/')))
  await expect.poll(items).toEqual(['', 'Loading…'])
  // A click elsewhere ends the wait for a second one at once.
  await click('topic-embed:a')
  await click('topic-node:r')
  expect(await items()).toEqual(['', 'Loading…'])
})
