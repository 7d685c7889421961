import { addressOfPicture, decodedPathOf } from '../../document/archive/entryPaths'
import { isSlowByNamespaces } from '../../document/archive/namespaces'
import { type CallbackPromise, fromPlatformPromise, resolvedPromise } from '../async/callbackPromise'

/**
 * Answers the address of a picture, or null for one that would freeze the page: an SVG of a few lines can have its
 * parts copied millions of times. All but SVGs of the page's own site are answered at once, and what can't be read passes.
 */
export function drawablePicture(address: string): CallbackPromise<string | null> {
  if (!isSVGData(address) && !isOwnSVG(address)) return resolvedPromise(address)
  return callback => {
    const isTooMuch = isTooMuchToDraw(address).catch(() => false)
    fromPlatformPromise(isTooMuch)(refused => callback(refused ? null : address))
  }
}

/** Browsers pass over line breaks and tabs in an address, and over blanks and control characters before it. */
const isSVGData = (address: string) => /^data:\s*image\/svg/i.test(address.replace(/^[^!-\uffff]+|[\t\r\n]/g, ''))

/** However its address is written: that may name the site in full, and have codes for letters. */
function isOwnSVG(address: string): boolean {
  try {
    const { protocol, host, pathname } = new URL(addressOfPicture(address), location.href)
    return protocol === location.protocol && host === location.host && /\.svg/i.test(decodedPathOf(pathname))
  } catch {
    return false
  }
}

/** More than the trees and houses of any honest map. To draw so many takes browsers some seconds. */
const MOST_COPIED_ELEMENTS = 500_000

async function isTooMuchToDraw(address: string): Promise<boolean> {
  const markup = await markupAt(addressOfPicture(address))
  if (isSlowByNamespaces(markup)) return true
  // Most drawings have nothing that could be drawn twice, no HTML and no pictures.
  if (!/<([^\s<>]*:)?(!ENTITY|use|clipPath|mask|marker|pattern|foreignObject|image|feImage)\b/.test(markup))
    return false
  const parts = new Map<Element, readonly Element[]>()
  const svg = await addParts(markup, parts)
  let room = parts.size + MOST_COPIED_ELEMENTS
  // Nobody nests a thousand groups. The page crashes at some hundred levels of HTML, of which honest texts have dozens.
  const mostLevels = [...parts.keys()].some(({ localName }) => localName === 'foreignObject') ? 200 : 1000
  const around = new Set<Element>()
  const patterns = new Set<Element>()
  function draw(element: Element, isInPattern: boolean): void {
    room = around.size < mostLevels ? room - 1 : -1
    // Browsers leave out a part within itself.
    if (room < 0 || around.has(element)) return
    const isPattern = element.localName === 'pattern'
    // What thousands of areas are filled with takes little time, unless patterns repeat each other.
    if (isPattern && !isInPattern && patterns.has(element)) return
    if (isPattern) patterns.add(element)
    around.add(element)
    for (const part of parts.get(element) ?? []) draw(part, isInPattern || isPattern)
    around.delete(element)
  }
  draw(svg, false)
  return room < 0
}

/** Adds what each element of an SVG is drawn with, also of the SVGs that it holds as pictures. Answers its root. */
async function addParts(markup: string, parts: Map<Element, readonly Element[]>): Promise<Element> {
  const svg = new DOMParser().parseFromString(markup, 'image/svg+xml')
  for (const element of svg.querySelectorAll('*')) {
    const pictures: Element[] = []
    for (const { value } of element.attributes) {
      if (isSVGData(value)) pictures.push(await addParts(await markupAt(value).catch(() => ''), parts))
    }
    parts.set(element, [...partsDrawnWith(element), ...pictures])
  }
  return svg.documentElement
}

/** Browsers read a picture as UTF-8, or as UTF-16 if it begins with that byte-order mark. */
async function markupAt(address: string): Promise<string> {
  const response = await fetch(address)
  const picture = await response.arrayBuffer()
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
