import { addressOfPicture } from '../../document/archive/entryPaths'
import { type CallbackPromise, fromPlatformPromise, resolvedPromise } from '../async/callbackPromise'

/**
 * Answers the address of a picture, or null for one that would freeze the page: an SVG of a few lines can have its
 * parts copied millions of times. All but SVGs of the page's own site are answered at once, and what can't be read passes.
 */
export function drawablePicture(address: string): CallbackPromise<string | null> {
  // A name may write its letters as codes.
  if (!/^\s*data:image\/svg|^(?!\s*(\w+:|\/\/)).*(\.svg|%)/i.test(address)) return resolvedPromise(address)
  return callback => {
    const isTooMuch = isTooMuchToDraw(address).catch(() => false)
    fromPlatformPromise(isTooMuch)(refused => callback(refused ? null : address))
  }
}

/** More than the trees and houses of any honest map. To draw so many takes browsers some seconds. */
const MOST_COPIED_ELEMENTS = 200_000

async function isTooMuchToDraw(address: string): Promise<boolean> {
  const response = await fetch(addressOfPicture(address))
  const markup = markupOf(await response.arrayBuffer())
  // Most drawings have nothing that could be drawn twice, and no HTML.
  if (!/<([^\s<>]*:)?(!ENTITY|use|clipPath|mask|marker|pattern|foreignObject)\b/.test(markup)) return false
  const svg = new DOMParser().parseFromString(markup, 'image/svg+xml')
  const parts = new Map(Array.from(svg.querySelectorAll('*'), element => [element, partsDrawnWith(element)]))
  let room = parts.size + MOST_COPIED_ELEMENTS
  // Nobody nests a thousand groups. The page crashes at some hundred levels of HTML, of which honest texts have dozens.
  const mostLevels = svg.querySelector('foreignObject') ? 200 : 1000
  const around = new Set<Element>()
  function draw(element: Element): void {
    room = around.size < mostLevels ? room - 1 : -1
    // Browsers leave out a part within itself.
    if (room < 0 || around.has(element)) return
    around.add(element)
    parts.get(element)?.forEach(draw)
    around.delete(element)
  }
  draw(svg.documentElement)
  return room < 0
}

/** Browsers read a picture as UTF-8, or as UTF-16 if it begins with that byte-order mark. */
function markupOf(picture: ArrayBuffer): string {
  const [first, second] = new Uint8Array(picture)
  if (first === 0xff && second === 0xfe) return new TextDecoder('utf-16le').decode(picture)
  if (first === 0xfe && second === 0xff) return new TextDecoder('utf-16be').decode(picture)
  return new TextDecoder().decode(picture)
}

/** What the element contains, the original of a copy, and what the element is cut, filled or marked with. */
function partsDrawnWith(element: Element): readonly Element[] {
  const parts = [...element.children]
  for (const { localName, value } of element.attributes) {
    const kinds = localName === 'href' && element.localName === 'use' ? '*' : 'clipPath, mask, marker, pattern'
    for (const [, linked, named = ''] of value.matchAll(/^\s*#(\S+)|url\(\s*["']?#([^"')\s]+)/g)) {
      const part = element.ownerDocument.getElementById(linked ?? named)
      if (part?.matches(kinds)) parts.push(part)
    }
  }
  return parts
}
