import type { Slide } from '../../slides/records/slide'
import type { SlideState } from '../../slides/records/slideState'
import type { Presenter, StateChangeOptions } from '../deck/presenter'
import { SerialJobQueue } from '../deck/queues'
import type { Transition } from '../deck/transition'

//   presenting page ── JSON texts ──▶ the host's proxy ┄┄▶ a guest's proxy ── records ──▶ its view

/** The host's object on a presenting page. Each argument is the JSON text of what a guest's proxy takes. */
export interface HostProxy {
  performStateChange(slideState: string, options: string): void
  performTransition(transition: string): void
  preloadTransition(transition: string): void
}

/** The page's object on a guest. A call answers when it has been played. */
export interface GuestProxy {
  performStateChange(slideState: SlideState, options?: StateChangeOptions | null): Promise<void>
  performTransition(transition: Transition): Promise<void>
  preloadTransition(transition: Transition): Promise<void>
}

/** A presenter that hands everything to the host's proxy, whenever there is one, and never waits for it. */
export function makeHostRelayPresenter(findProxy: () => HostProxy | undefined): Presenter {
  const send = async (call: (proxy: HostProxy) => void) => {
    try {
      const proxy = findProxy()
      if (proxy) call(proxy)
    } catch (error) {
      // The talk goes on without its guests.
      console.error(error)
    }
  }
  return {
    performStateChange: (state, options = {}) =>
      send(proxy => proxy.performStateChange(JSON.stringify(state), JSON.stringify(options))),
    performTransition: transition => send(proxy => proxy.performTransition(JSON.stringify(transition))),
    preloadTransition: transition => send(proxy => proxy.preloadTransition(JSON.stringify(transition))),
    presentModalDisplay() {},
    async dismissModalDisplay() {},
  }
}

/** Plays the calls one after another, however they arrive: of two at once, the one that ended last would win. */
export function makeGuestProxy(view: Presenter, prepareSlide: (slide: Slide) => Promise<unknown>): GuestProxy {
  const calls = new SerialJobQueue()
  const inTurn = (call: () => Promise<void>) => calls.enqueue(call).catch(console.error)
  const prepare = ({ targetSlide }: Transition) => targetSlide && prepareSlide(targetSlide)
  return {
    performStateChange: (state, options) => inTurn(async () => view.performStateChange(state, options ?? undefined)),
    performTransition: transition =>
      inTurn(async () => {
        await prepare(transition)
        await view.performTransition(transition)
      }),
    preloadTransition: transition =>
      inTurn(async () => {
        await prepare(transition)
        // A guest that lags behind has no time to prepare.
        if (!calls.hasWaitingJobs) await view.preloadTransition?.(transition)
      }),
  }
}
