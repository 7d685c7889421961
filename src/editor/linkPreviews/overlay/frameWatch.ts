/** "escape": the page has led to one of the editor's own origin. "focusTheft": it takes the keys again and again. */
export type FrameMisuse = 'escape' | 'focusTheft'

/** In milliseconds. */
const CHECK_INTERVAL = 1000
/** In one interval nobody presses in a page more often. */
const MOST_PRESSES = 8
/** What one interval forgives a page that nobody can press in: it may ask for the keys now and then. */
const FORGIVEN_CALLS = 0.1

export interface FrameWatch {
  /** To be called once the page may no longer have the focus, and when somebody else claims it. */
  checkFocus(): void
  /** To be called before the frame is removed. */
  stop(): void
}

export interface FrameGuard {
  /** Asked whenever the page has taken the focus. */
  mayKeepFocus(): boolean
  /** Whether the page gets presses although it isn't in use. */
  canBePressed(): boolean
  /**
   * Gives the focus to whom it belongs. False if the page mustn't try again: nothing tells when it takes the focus from
   * another embedded page.
   */
  returnFocus(): boolean
  onMisuse(misuse: FrameMisuse): void
}

export function watchFrame(frame: HTMLIFrameElement, guard: FrameGuard): FrameWatch {
  const { mayKeepFocus, canBePressed, returnFocus, onMisuse } = guard
  const document = frame.ownerDocument
  let thefts = 0

  const hasFocus = () => document.activeElement === frame && document.hasFocus()

  function checkFocus(): void {
    if (!hasFocus()) return
    if (mayKeepFocus()) {
      thefts = 0
      return
    }
    const mayTryAgain = returnFocus()
    thefts++
    if (!mayTryAgain || thefts > MOST_PRESSES) onMisuse('focusTheft')
  }

  function checkOrigin(): void {
    if (frame.contentWindow && holdsReadablePage(frame.contentWindow)) onMisuse('escape')
  }

  // The browser is still moving the focus, and would not heed another wish meanwhile.
  const noteBlur = () => setTimeout(checkFocus)

  frame.addEventListener('load', checkOrigin)
  // Or the keys would change the map behind it.
  frame.addEventListener('fullscreenchange', () => document.fullscreenElement === frame && frame.focus())
  window.addEventListener('blur', noteBlur)
  // No event tells of the frames that the page adds later, nor of a focus that was in another page.
  const watching = setInterval(() => {
    thefts = Math.max(0, thefts - (canBePressed() ? MOST_PRESSES : FORGIVEN_CALLS))
    checkOrigin()
    checkFocus()
  }, CHECK_INTERVAL)
  return {
    checkFocus,
    stop() {
      clearInterval(watching)
      window.removeEventListener('blur', noteBlur)
      // Without the frame nobody would have it.
      if (hasFocus()) returnFocus()
    },
  }
}

/**
 * Whether a page in the window, or in a frame of it, has the editor's own origin. Nothing of the map's files should run
 * there, as the host serves them; but if it does, it can act as the editor.
 */
function holdsReadablePage(window: Window): boolean {
  try {
    // Before its first page, and after one that can't be reached, a frame has an empty one of its parent's origin.
    if (window.document.URL !== 'about:blank') return true
  } catch {
    // Another origin, as it should be.
  }
  return Array.from({ length: window.length }, (_, index) => window[index]).some(
    frame => frame !== undefined && holdsReadablePage(frame),
  )
}
