/*
 * Plays sample maps in the built presentation page, without an editor, and compares what shows
 * with and without animations, going back, and on a guest. `walk` gathers what is seen and relayed
 * at each stop, and `mirror` plays such calls on a guest page. The server hands out the map it
 * opened last, so a sample has to be served before its page opens. Pages go through `open`, which
 * notes them to be closed after the test, while the host lasts for all tests.
 */
import { readdirSync } from 'node:fs'
import { afterAll, afterEach, beforeAll, describe, expect, it } from 'vitest'
import type { GuestProxy } from '../../src/slideshow/page/relay'
import { type OpenHost, openHost } from '../openHost'
import { type OpenTalk, openTalk, type RelayedCall, type Seen, serveSample, type TalkOptions } from './openTalk'

let host: OpenHost
const talks: OpenTalk[] = []
beforeAll(async () => {
  host = await openHost()
})
afterEach(async () => {
  // `splice(0)` empties the list as well, so no page is closed a second time after a later test.
  for (const talk of talks.splice(0)) await talk.page.close()
})
afterAll(() => host.close())

async function open(options?: TalkOptions): Promise<OpenTalk> {
  const talk = await openTalk(host, options)
  talks.push(talk)
  return talk
}

/**
 * Time speeds up only once the page is prepared; from then on a timer of 1000 ms takes 5. `hurry`
 * also makes the whole document transparent, which `seen` doesn't notice, as it multiplies
 * opacities only below the stage.
 */
async function start(options?: TalkOptions): Promise<OpenTalk> {
  const talk = await open(options)
  await talk.started()
  await talk.run(page => page.hurry(200))
  return talk
}

interface Stop {
  readonly seen: Seen[]
  readonly calls: RelayedCall[]
}

/** Steps to the closing slide or back to the first, and answers what showed and was relayed at each stop. */
const walk = (talk: OpenTalk, move: 'forward' | 'backward') =>
  talk
    .run(async ({ slideshow, relayedCalls, seen }, name) => {
      // This function travels to the page as text and can use only what it is handed there.
      // `splice(0)` removes the calls it reads, so each stop has just those made since the stop
      // before.
      const stops: Stop[] = [{ seen: seen(), calls: relayedCalls.splice(0) }]
      while (name === 'forward' ? slideshow.currentSlide?.nextSlide : slideshow.currentSlide?.previousSlide) {
        await slideshow[name]()
        stops.push({ seen: seen(), calls: relayedCalls.splice(0) })
      }
      // As one text, which leaves the browser much faster than many records.
      return JSON.stringify(stops)
    }, move)
    .then((text): Stop[] => JSON.parse(text))

/** Hands the guest all the calls at once, and answers what it shows when it has played them. */
const mirror = (guest: OpenTalk, relayed: readonly RelayedCall[]) =>
  guest.run(async ({ presenterProxy, seen }, calls) => {
    // The arguments were relayed as JSON texts. A second one may be absent and becomes null, but
    // the first has to be there, since `JSON.parse` throws on an empty text.
    const play = ([name, first = '', second = 'null']: RelayedCall) =>
      (presenterProxy as GuestProxy)[name](JSON.parse(first), JSON.parse(second))
    // The calls are made in their order, but none waits for the one before to finish.
    await Promise.all(calls.map(play))
    return seen()
  }, relayed)

/**
 * Turns what was seen into an expectation that is exact in all but the rectangles. A precision of
 * -0.5 lets each length differ by less than 10^0.5 / 2, about 1.58 slide units.
 */
const alike = (seen: readonly Seen[]) =>
  seen.map(({ rect, ...rest }) => ({ ...rest, rect: rect.map(length => expect.closeTo(length, -0.5)) }))

/**
 * Read while the tests are being collected, since `it.each` needs its cases before any hook has
 * run. A new folder among the samples becomes a case by itself.
 */
const samples = readdirSync(new URL('../../samples', import.meta.url), { withFileTypes: true })
  .filter(entry => entry.isDirectory())
  .map(({ name }) => name)

it.each(samples)('plays the sample %s to its closing slide and back, with all text on its slides', async sample => {
  await serveSample(host, sample)
  const talk = await start({ isAnimated: false, isRelayed: false })
  // The elements are evaluated in order, so the way back begins at the closing slide, where the
  // way there ended.
  const [there, back] = [await walk(talk, 'forward'), await walk(talk, 'backward')]
  expect([...there, ...back].flatMap(({ seen }) => seen.filter(({ overflows }) => overflows))).toEqual([])
  expect(there.at(-1)!.seen.map(({ what }) => what)).toContain('Thank you')
  expect(back.at(-1)!.seen).toEqual(alike(there[0]!.seen))
  expect(talk.errors).toEqual([])
})

describe('the sample talk', () => {
  // Runs after the tests above, which leave the server at another sample. Once is enough, as no
  // test in this group serves a different one.
  beforeAll(() => serveSample(host, 'talk'))

  it('looks the same with animations, without, and on a guest whose calls come late', async () => {
    const appearance = 'innocence'
    // The guest isn't given the appearance, so it can look like the others only through what the
    // calls bring.
    const [animated, still, guest] = await Promise.all([
      start({ appearance }),
      start({ appearance, isAnimated: false, isRelayed: false }),
      start({ mode: 'guest', hasFrames: false }),
    ])
    const [stops, stillStops] = await Promise.all([walk(animated, 'forward'), walk(still, 'forward')])
    expect(stops).toHaveLength(stillStops.length)
    for (const [index, { seen }] of stops.entries())
      expect(seen, `stop ${index}`).toEqual(alike(stillStops[index]!.seen))

    // The guest gets the calls of up to six stops together and is compared only at the last of
    // them. With 14 stops the batches would be 6, 6 and 2.
    while (stops.length > 0) {
      const late = stops.splice(0, 6)
      expect(
        await mirror(
          guest,
          late.flatMap(({ calls }) => calls),
        ),
      ).toEqual(alike(late.at(-1)!.seen))
    }
    expect([...animated.errors, ...guest.errors]).toEqual([])
  })

  it('goes on without animation frames, and leaves no element and no timer behind', async () => {
    const talk = await start({ hasFrames: false, appearance: 'hubble-bubble' })
    const countAfterRounds = (rounds: number) =>
      talk.run(async ({ slideshow }, count) => {
        for (let round = 0; round < count; round++) {
          for (let steps = 0; steps < 3; steps++) await slideshow.forward()
          await slideshow.present()
        }
        await new Promise(resolve => setTimeout(resolve))
        return document.querySelectorAll('*').length
      }, rounds)
    // The first round may create elements that are kept for good, so its count is what the 35
    // further rounds are measured against.
    const count = await countAfterRounds(1)
    expect(await countAfterRounds(35)).toBe(count)
    await talk.run(page => page.dispatchToWebView('onTwoFingersTap'))
    // Without frames only timers are counted here. An interval stays in the count until it is
    // cancelled.
    await expect.poll(() => talk.run(page => page.pendingCount())).toBe(0)
    // Equal counts would mean little if hardly anything had played, so this makes sure that many
    // transitions ran.
    expect(
      await talk.run(page => page.relayedCalls.filter(([name]) => name === 'performTransition').length),
    ).toBeGreaterThan(200)
  })

  it('previews a topic round after round in as many elements', async () => {
    const talk = await start({ mode: 'preview', hasFrames: false })
    const counts = await talk.run(
      ({ slideshow, slideState, dispatchToWebView }) =>
        new Promise<number[]>(resolve => {
          // Holds the number of elements at each `present` transition, which begins a round.
          // `push` answers the new length, so the promise resolves at the 51st.
          const atRoundStart: number[] = []
          slideshow.on('transitionStart', ({ request }) => {
            if (request.kind === 'present' && atRoundStart.push(document.querySelectorAll('*').length) > 50)
              resolve(atRoundStart)
          })
          dispatchToWebView('preview', { topicId: slideState.getRootTopic().id, slideType: 'topic' })
        }),
    )
    expect(new Set(counts.slice(1)).size).toBe(1)

    // A handle stays with the element that it was made for, whereas a locator would search again
    // after `start` and could find the new view.
    const oldView = await talk.page.locator('#preview-view-container > div').elementHandle()
    await talk.run(page => page.dispatchToWebView('start'))
    expect(await oldView?.isVisible()).toBe(false)
    await expect.poll(() => talk.run(page => page.seen().length)).toBeGreaterThan(0)
    expect(talk.errors).toEqual([])
  })

  it('loads as a guest neither the document nor the typesetter, and shows a slide only in its fonts', async () => {
    const requests: string[] = []
    const presenter = await start({ appearance: 'hand-drawn', isAnimated: false })
    const guest = await open({
      mode: 'guest',
      prepare: async page => page.on('request', request => requests.push(request.url())),
    })
    const shown = await mirror(guest, await presenter.run(page => page.relayedCalls))
    expect(shown).toEqual(alike(await presenter.run(page => page.seen())))
    expect(requests.filter(url => url.endsWith('.js'))).toHaveLength(1)
    expect(requests.filter(url => url.includes('document_cache/content'))).toEqual([])

    // The slide is 16:9, so in a window of 400 by 800 the width is the limit, and the stage comes
    // out about as wide as the window.
    await guest.page.setViewportSize({ width: 400, height: 800 })
    await guest.run(page => page.dispatchToWebView('checkPresentationSize'))
    const stage = await guest.page.locator('#preview-view-container > div > div').boundingBox()
    expect([Math.round(stage!.width), guest.errors]).toEqual([401, []])
  })

  it('plays without its pictures, and gives up fonts that never come', async () => {
    const talk = await start({
      isAnimated: false,
      isRelayed: false,
      isImpatient: true,
      // Pictures fail at once, but the font requests are never answered. `isImpatient` lets the
      // page's font timer fire right away, where it would otherwise take 100 seconds.
      prepare: page =>
        Promise.all([page.route(/resources\//, route => route.abort()), page.route(/fonts\//, () => {})]),
    })
    expect((await walk(talk, 'forward')).at(-1)!.seen.map(({ what }) => what)).toContain('Thank you')
    expect(await talk.run(() => document.fonts.size)).toBe(0)
    expect(talk.errors).toEqual([])
  })

  it('starts in the appearance that the host has come to while the document was loading', async () => {
    const talk = await start({
      isAnimated: false,
      // The answer of the host changes while the document's request is held, after the page has
      // already started with `default` available.
      prepare: page =>
        page.route('**/content.json', async route => {
          await page.evaluate(`void (slideActions.getSlideAppearance = () => 'light')`)
          await route.continue()
        }),
    })
    expect(await talk.run(page => page.slideshow.slideAppearanceId)).toBe('light')
  })

  it('says why it cannot read a document, and never gets prepared', async () => {
    // `start` would wait without end here, as the page never gets prepared and `openTalk` turns
    // the default timeout off.
    const talk = await open({
      mode: 'preview',
      prepare: page => page.route('**/content.json', route => route.fulfill({ status: 404 })),
    })
    await expect.poll(() => talk.errors).toEqual([expect.stringContaining('404 for content.json')])
    expect(await talk.run(page => page.isPrepared)).toBe(false)
  })
})
