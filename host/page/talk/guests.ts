/*
 * Mirrors a talk into popup windows. The presenting page calls the proxy, which remembers the last
 * transition and state and posts each call as JSON texts on a channel. A window that opens loads
 * the presentation page as a guest, listens to that channel and first replays what was remembered.
 */
import type { GuestProxy, HostProxy } from '../../../src/slideshow/page/relay'
import { element } from '../shell/elements'
import { connectToTalk } from './talkFrame'

type Call = readonly [name: keyof HostProxy, ...texts: string[]]

/** The audience's screens of one talk. A channel between windows stands in for the network. */
export interface Guests {
  /** For the presenting page. */
  readonly proxy: HostProxy
  /** Opens a window that mirrors the talk from the slide that shows now. */
  open(): Promise<void>
  closeAll(): void
}

export function makeGuests(mapId: string): Guests {
  // The random name keeps two talks in the same browser apart.
  const channel = new BroadcastChannel(`talk-${crypto.randomUUID()}`)
  const windows: Window[] = []
  let lastTransition = '{}'
  let lastState = '{}'
  const send = (...call: Call) => channel.postMessage(call)

  async function open(): Promise<void> {
    // Opened before any await, while the click still counts: browsers block popups that come
    // later.
    const guestWindow = window.open('', '', 'popup,width=800,height=450')
    if (!guestWindow) throw new Error('The browser has blocked the window of the guest.')
    windows.push(guestWindow)
    const frame = element('iframe', { style: 'position: fixed; inset: 0; width: 100%; height: 100%; border: 0' })
    guestWindow.document.title = 'Guest'
    guestWindow.document.body.style.background = '#000'
    guestWindow.document.body.append(frame)
    const guest = connectToTalk(frame, mapId)
    await guest.load(page => Object.assign(page, { slideActions: { presenterType: () => 'guest' } }))

    const page = guest.page()
    const proxy = page.presenterProxy as GuestProxy
    // Parsed with the guest page's own JSON, so that the objects belong to its window. A call
    // without a second text passes null.
    const play = ([name, first = '', second = 'null']: Call) =>
      proxy[name](page.JSON.parse(first), page.JSON.parse(second))
    // Messages sent during the load were missed, but the remembered texts hold their outcome.
    // Later ones wait until the synchronous replay below has started.
    new page.BroadcastChannel(channel.name).onmessage = ({ data }) => play(data)
    // Who comes late has missed how the slide came in.
    const { targetSlide = null } = JSON.parse(lastTransition)
    const cut = { effect: 'none', duration: 0, baseDuration: 0, sourceSlide: null, targetSlide }
    void play(['performTransition', JSON.stringify(cut)])
    void play(['performStateChange', lastState])
  }

  return {
    open,
    proxy: {
      // A state belongs to its slide, so a new transition drops the old one.
      performTransition(transition) {
        ;[lastTransition, lastState] = [transition, '{}']
        send('performTransition', transition)
      },
      performStateChange(state, options) {
        lastState = state
        send('performStateChange', state, options)
      },
      preloadTransition: transition => send('preloadTransition', transition),
    },
    closeAll() {
      for (const guestWindow of windows) guestWindow.close()
      channel.close()
    },
  }
}
