/** How long a press counts as the browser's user activation, in milliseconds. */
const ACTIVATION_TIME = 5000

export interface PagePresses {
  /** Whether the person may just have pressed in an embedded page: then its focus is his wish. */
  isLikely(): boolean
  /** To be called when he does something in the map. */
  noteMapInput(): void
}

/** Browsers tell nothing of a press in an embedded page but that it has the focus, which a page can also take by itself. */
export function watchPagePresses(sheetElement: HTMLElement): PagePresses {
  let latestInput = 0
  /** Whether the mouse has gone from the map to a page since. */
  let isMouseInPage = false
  sheetElement.addEventListener('mouseover', ({ target }) => {
    isMouseInPage = target instanceof HTMLIFrameElement
  })
  return {
    isLikely() {
      // Of a finger some browsers tell only that it has pressed lately, and not where. Here it can't be in the map.
      const isTouched = navigator.userActivation?.isActive && performance.now() - latestInput > ACTIVATION_TIME
      return isMouseInPage || isTouched || document.fullscreenElement !== null
    },
    noteMapInput() {
      latestInput = performance.now()
      isMouseInPage = false
    },
  }
}
