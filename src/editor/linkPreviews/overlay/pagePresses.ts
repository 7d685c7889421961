/** How long a press counts as the browser's user activation, in milliseconds. */
const ACTIVATION_TIME = 5000

export interface PagePresses {
  /** Whether the person may just have pressed in the embedded page that has the focus: then that is his wish. */
  isLikely(): boolean
  /** To be called when he does something in the map. */
  noteMapInput(): void
}

/** Browsers tell nothing of a press in an embedded page but that it has the focus, which a page can also take by itself. */
export function watchPagePresses(sheetElement: HTMLElement): PagePresses {
  let latestInput = 0
  /** The page that the mouse has entered since. */
  let pageUnderMouse: HTMLIFrameElement | null = null
  sheetElement.addEventListener('mouseover', ({ target }) => {
    pageUnderMouse = target instanceof HTMLIFrameElement ? target : null
  })
  return {
    isLikely() {
      if (document.fullscreenElement) return true
      if (pageUnderMouse) return pageUnderMouse === document.activeElement
      // Of a finger some browsers tell only that it has pressed lately, and not where. Here it can't be in the map.
      return navigator.userActivation?.isActive === true && performance.now() - latestInput > ACTIVATION_TIME
    },
    noteMapInput() {
      latestInput = performance.now()
      pageUnderMouse = null
    },
  }
}
