import type { Size } from '../../basics/geometry/size'
import { setStyles, sizeStylesOf } from '../views/elements'
import { PresentationView } from '../views/presenting/presentationView'
import type { PresentationWindow } from './pageGlobals'

/** A new view in place of the page's last one, as large as the web view. A preview reaches a little beyond it. */
export function createPresentationView(page: PresentationWindow, { hasPreviewScale = false } = {}): PresentationView {
  const view = new PresentationView()
  page.document.getElementById('preview-view-container')?.replaceChildren(view.el)
  const { documentElement } = page.document
  page.checkPresentationSize = makeSizePoll(
    () => ({ width: documentElement.clientWidth, height: documentElement.clientHeight }),
    ({ width, height }) => applySize(view, { width: width + 1, height: height + 1 }, hasPreviewScale),
  )
  page.checkPresentationSize()
  return view
}

function applySize(view: PresentationView, size: Size, hasPreviewScale: boolean): void {
  console.info(`apply presentation size as ${size.width}px ${size.height}px`)
  setStyles(view.el, sizeStylesOf(size))
  if (hasPreviewScale) {
    view.el.style.transform = `scale(${1 + Math.max(4 / size.width, 4 / size.height)})`
    console.info(`apply presentation scale as ${view.el.style.transform}`)
  }
  view.didResize()
}

const POLL = { mostChecks: 50, confirmations: 5, interval: 100, intervalWithoutSize: 15 }

/**
 * A web view has no size at first, and several while it turns. Answers the function that starts watching the size
 * until it has settled.
 */
export function makeSizePoll(readSize: () => Size, apply: (size: Size) => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined
  return () => {
    let last: Size | null = null
    let checksLeft = POLL.mostChecks
    let confirmationsLeft = POLL.confirmations
    const check = () => {
      const size = readSize()
      const hasSize = size.width > 0 && size.height > 0
      const isNew = size.width !== last?.width || size.height !== last.height
      confirmationsLeft = hasSize && !isNew ? confirmationsLeft - 1 : POLL.confirmations
      if (hasSize && isNew) {
        console.info(`presentation size changed, clientWidth: ${size.width}, clientHeight: ${size.height}`)
        last = size
        apply(size)
      }
      if (--checksLeft > 0 && confirmationsLeft > 0)
        timer = setTimeout(check, hasSize ? POLL.interval : POLL.intervalWithoutSize)
    }
    clearTimeout(timer)
    check()
  }
}
