/**
 * "escape": the page has led to one of the editor's own origin.
 * "focusTheft": it takes the keys again and again, or while the person types in the host's own page.
 */
export type FrameMisuse = 'escape' | 'focusTheft'

/** In milliseconds. */
const CHECK_INTERVAL = 1000

export interface FrameWatch {
  /** To be called once the page may no longer have the focus: it may have got it while it could. */
  takeFocusBack(): void
  stop(): void
}

/** Gives the focus back where the page may not have it. */
export function watchFrame(
  frame: HTMLIFrameElement,
  mayHaveFocus: () => boolean,
  onMisuse: (misuse: FrameMisuse) => void,
): FrameWatch {
  const document = frame.ownerDocument
  let formerFocus: EventTarget | null = null
  let isForgiven = false

  const hasStolenFocus = () => !mayHaveFocus() && document.activeElement === frame && document.hasFocus()

  function takeFocusBack(): void {
    if (hasStolenFocus() && formerFocus instanceof HTMLElement) formerFocus.focus({ preventScroll: true })
  }

  function answerTheft(): void {
    if (!hasStolenFocus()) return
    takeFocusBack()
    // Many an honest page puts the cursor into a field of its own once it has loaded.
    if (isForgiven) onMisuse('focusTheft')
    isForgiven = true
  }

  function checkOrigin(): void {
    if (frame.contentWindow && holdsReadablePage(frame.contentWindow)) onMisuse('escape')
  }

  const noteFocus = ({ target }: Event) => {
    formerFocus = target
  }
  // The browser is still moving the focus, and would not heed another wish meanwhile.
  const noteBlur = () => setTimeout(answerTheft)

  frame.addEventListener('load', checkOrigin)
  document.addEventListener('focusout', noteFocus)
  window.addEventListener('blur', noteBlur)
  // No event tells of the frames that the page adds later, nor of a focus that was in the host's own page.
  const watching = setInterval(() => {
    checkOrigin()
    if (hasStolenFocus()) onMisuse('focusTheft')
  }, CHECK_INTERVAL)
  return {
    takeFocusBack,
    stop() {
      clearInterval(watching)
      document.removeEventListener('focusout', noteFocus)
      window.removeEventListener('blur', noteBlur)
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
