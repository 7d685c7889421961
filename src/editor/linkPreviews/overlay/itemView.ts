import type { Rect } from '../../../basics/geometry/rect'
import { topicEmbedViewCornerRadius } from '../../../drawing/node/linkPreview/embed'
import { cssPx } from '../../../toolkit/svg/cssText'
import { makeCover, type OverlayCover } from './covers'
import { type FrameGuard, type FrameWatch, watchFrame } from './frameWatch'
import type { OverlayItem } from './overlayItems'
import { makeBlock } from './overlayLayer'

/** The elements of one item. They never change their place in the page: a frame that is moved loads anew. */
export interface ItemView {
  render(item: OverlayItem, look: ItemLook): void
  /** Gives the keys to its page. */
  focus(): void
  remove(): void
}

export interface ItemLook {
  /** Null while no page runs. */
  readonly frameUrl: string | null
  /** Whether the page gets the pointer. If not, it lies under a mask and the map does. */
  readonly takesInput: boolean
  /** Whether it may have the keys. */
  readonly takesKeys: boolean
  readonly cover: OverlayCover | null
}

export function makeItemView(
  parent: HTMLElement,
  mode: OverlayItem['mode'],
  guardOf: (url: string) => FrameGuard,
): ItemView {
  const document = parent.ownerDocument
  const root = makeBlock(document, 'rlo-item')
  const content = makeBlock(document, `rlo-${mode}`)
  const mask = makeBlock(document, 'rlo-mask')
  content.style.borderRadius = cssPx(mode === 'embed' ? topicEmbedViewCornerRadius : 0)
  root.append(content)
  parent.append(root)
  let frame: HTMLIFrameElement | null = null
  let watch: FrameWatch | null = null
  let coverElement: HTMLElement | null = null
  let coverSignature = ''

  function showFrame(url: string | null): void {
    if (url && !frame) {
      const added = makeIframe(document, url)
      watch = watchFrame(added, guardOf(url))
      content.prepend(added)
      frame = added
    } else if (!url && frame) {
      watch?.stop()
      releaseIframe(frame)
      frame = null
    }
  }

  function showCover(cover: OverlayCover | null): void {
    const signature = cover ? JSON.stringify(cover) : ''
    if (signature === coverSignature) return
    coverSignature = signature
    coverElement?.remove()
    coverElement = cover && content.appendChild(makeCover(document, cover))
  }

  return {
    render({ bounds, contentRect, visibleRects }, { frameUrl, takesInput, takesKeys, cover }) {
      place(root, bounds)
      root.style.clipPath = clipPathOf(visibleRects)
      place(content, contentRect)
      showFrame(frameUrl)
      if (frame) {
        frame.style.pointerEvents = takesInput ? '' : 'none'
        // Who leaves another page by Tab is to come to the map.
        frame.tabIndex = takesKeys ? 0 : -1
      }
      if (!frame || takesInput) mask.remove()
      else if (!mask.parentNode) content.append(mask)
      showCover(cover)
      if (frame && !takesKeys) watch?.checkFocus()
    },
    focus() {
      // It may be the focused element while its page has lost the keys.
      frame?.blur()
      frame?.focus()
    },
    remove() {
      showFrame(null)
      root.remove()
    },
  }
}

function place({ style }: HTMLElement, { x, y, width, height }: Rect): void {
  Object.assign(style, { left: cssPx(x), top: cssPx(y), width: cssPx(width), height: cssPx(height) })
}

function clipPathOf(rects: readonly Rect[]): string {
  if (rects.length === 0) return 'inset(50%)'
  return `path('${rects.map(({ x, y, width, height }) => `M${x} ${y}h${width}v${height}h${-width}Z`).join('')}')`
}

function makeIframe(document: Document, url: string): HTMLIFrameElement {
  const frame = document.createElement('iframe')
  frame.setAttribute('sandbox', 'allow-scripts allow-same-origin allow-forms allow-presentation')
  // The page's full address holds the bridge token.
  frame.setAttribute('referrerpolicy', 'origin')
  frame.setAttribute('allow', 'autoplay; encrypted-media; picture-in-picture; fullscreen')
  frame.className = 'rlo-iframe rlo-opening'
  frame.src = url
  // Only the empty page that it begins with can be read from here.
  const opening = setInterval(() => {
    if (frame.contentDocument) return
    clearInterval(opening)
    frame.classList.remove('rlo-opening')
  }, 50)
  return frame
}

/** Leaving the page first stops its sound and its scripts at once. */
function releaseIframe(frame: HTMLIFrameElement): void {
  frame.src = 'about:blank'
  frame.remove()
}
