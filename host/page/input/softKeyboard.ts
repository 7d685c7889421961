import type { Host } from '../host'

/** Tells the page how much of it a soft keyboard covers, and the dialogs where they can be seen. */
export function reportSoftKeyboard({ editor }: Host): void {
  const root = document.documentElement
  let reported = 0
  function report(): void {
    // A page that is zoomed by two fingers has a smaller view too.
    if (visualViewport?.scale !== 1) return
    const { offsetTop, height } = visualViewport
    root.style.setProperty('--hidden-top', `${offsetTop}px`)
    root.style.setProperty('--hidden-bottom', `${Math.max(0, root.clientHeight - offsetTop - height)}px`)
    const covered = editor.frame.getBoundingClientRect().bottom - offsetTop - height
    const bottom = Math.max(0, Math.round(covered * devicePixelRatio))
    if (bottom !== reported) editor.send('OnViewportInsetsChanged', { left: 0, top: 0, right: 0, bottom })
    reported = bottom
  }
  visualViewport?.addEventListener('resize', report)
  visualViewport?.addEventListener('scroll', report)
}
