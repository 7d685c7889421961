import { addressOfPicture } from '../../document/archive/entryPaths'
import { type CallbackPromise, fromPlatformPromise, resolvedPromise } from '../async/callbackPromise'

/**
 * Answers the address of a picture, or null for one that would freeze the page: an SVG of a few lines can have its
 * parts copied millions of times. All but SVGs of the page's own site are answered at once, and what can't be read passes.
 */
export function drawablePicture(address: string): CallbackPromise<string | null> {
  // A name may write its letters as codes.
  if (!/^\s*data:image\/svg|^(?!\s*(\w+:|\/\/)).*(\.svg|%)/i.test(address)) return resolvedPromise(address)
  return callback => fromPlatformPromise(isTooMuchToDraw(address))(isTooMuch => callback(isTooMuch ? null : address))
}

/** More than the trees and houses of any honest map. To draw so many takes browsers some seconds. */
const MOST_COPIED_ELEMENTS = 200_000

/** What has others drawn along with an element, and what names the original of a copy. */
const additions = ['clip-path', 'mask', 'marker-start', 'marker-mid', 'marker-end']
const copies = ['href', 'xlink:href', ...additions]

async function isTooMuchToDraw(address: string): Promise<boolean> {
  const response = await fetch(addressOfPicture(address)).catch(() => null)
  const markup = (await response?.text().catch(() => '')) ?? ''
  // Most drawings have nothing that could be drawn twice.
  if (!/<(\w+:)?(use|clipPath|mask|marker)\b/.test(markup)) return false
  const svg = new DOMParser().parseFromString(markup, 'image/svg+xml')
  const limit = svg.getElementsByTagName('*').length + MOST_COPIED_ELEMENTS
  const drawn: Element[] = [svg.documentElement]
  // The list grows while it is read.
  for (const element of drawn) {
    if (drawn.length > limit) return true
    for (let child = element.firstElementChild; child; child = child.nextElementSibling) drawn.push(child)
    const style = element instanceof SVGElement && element.hasAttribute('style') ? element.style : null
    for (const name of element.localName === 'use' ? copies : additions) {
      const reference = style?.getPropertyValue(name) || element.getAttribute(name)
      const id = reference?.match(/#([^"')]+)/)?.[1]
      const part = id && svg.getElementById(id)
      if (part) drawn.push(part)
    }
  }
  return false
}
