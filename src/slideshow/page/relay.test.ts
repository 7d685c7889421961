/*
 * Connects a slideshow to a guest's proxy through JSON texts, as a host would, but holds the calls
 * back and releases them in one burst. The list of what the view played then shows the order and
 * the dropped preloads.
 */
import { expect, it } from 'vitest'
import type { Presenter } from '../deck/presenter'
import { nameOf, slideshowOf, topic } from '../deck/talk.fixture'
import { sleep } from '../deck/waiting'
import { type HostProxy, makeGuestProxy, makeHostRelayPresenter } from './relay'

it('lets a guest play calls that come all at once in their order, without the preloads that it has no time for', async () => {
  const played: string[] = []
  const view: Partial<Presenter> = {
    // Takes a hundredth of the duration, long enough for calls to overlap if they weren't queued.
    async performTransition({ targetSlide, duration }) {
      await sleep(duration / 100)
      played.push(nameOf(targetSlide))
    },
    performStateChange: async () => void played.push('state'),
    preloadTransition: ({ targetSlide }) => void played.push(`preload ${nameOf(targetSlide)}`),
  }
  const guest = makeGuestProxy(view as Presenter, async () => {})
  const calls: (() => Promise<void>)[] = []
  let proxy: HostProxy | undefined
  const slideshow = slideshowOf(topic('R', [topic('A'), topic('B')]))
  slideshow.addPresenter(makeHostRelayPresenter(() => proxy))

  await slideshow.present()
  await sleep(1)
  // Until here the relay found no proxy, so the first slide, R, never reaches the guest.
  proxy = {
    performTransition: text => calls.push(() => guest.performTransition(JSON.parse(text))),
    preloadTransition: text => calls.push(() => guest.preloadTransition(JSON.parse(text))),
    performStateChange: (text, options) =>
      calls.push(() => guest.performStateChange(JSON.parse(text), JSON.parse(options))),
  }
  await slideshow.forward()
  await slideshow.forward()
  await sleep(1)
  await Promise.all(calls.map(call => call()))
  // Earlier preloads found jobs waiting behind them and were skipped; that of R2 is last in the
  // queue, so it is played.
  expect(played).toEqual(['R0', 'state', 'R1', 'A', 'state', 'preload R2'])
})
