import { effect, untracked } from '@preact/signals'
import { listen } from '../pointer/domEvents'
import { type Stop, stopAll } from './observable'
import type { GanttStore, Scroller } from './store'

/** Keeps an element's vertical position in step with the store, and so with the other scroller. */
export function syncScroll(element: HTMLElement, name: Scroller, store: GanttStore): Stop {
  // The event of a position that was only followed comes a frame late. Reported, it would pull the other scroller back.
  let followedTop: number | null = null

  const stopFollowing = effect(() => {
    const { scrollTop } = store
    if (untracked(() => store.scrollBy) === name || element.scrollTop === scrollTop) return
    const before = element.scrollTop
    element.scrollTop = scrollTop
    if (element.scrollTop !== before) followedTop = element.scrollTop
  })
  const stopReporting = listen(element, 'scroll', () => {
    if (element.scrollTop !== followedTop) reportScroll(element, name, store)
    followedTop = null
  })
  return stopAll(stopFollowing, stopReporting)
}

export function reportScroll({ scrollTop, scrollLeft }: HTMLElement, scrollBy: Scroller, store: GanttStore): void {
  store.setScroll({ scrollTop, scrollLeft, scrollBy })
}
