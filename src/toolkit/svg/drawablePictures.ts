import { type CallbackPromise, fromPlatformPromise, resolvedPromise } from '../async/callbackPromise'
import { XLinkNamespace } from './elements'

/**
 * Answers the address of a picture, or null for one that would freeze the page: an SVG of a few lines can have its
 * parts copied millions of times. Only SVGs of the page's own site are looked at, and those that can't be read pass.
 * All others are answered at once.
 */
export function drawablePicture(address: string): CallbackPromise<string | null> {
  if (!isOwnSVG(address)) return resolvedPromise(address)
  return callback => fromPlatformPromise(isTooMuchToDraw(address))(isTooMuch => callback(isTooMuch ? null : address))
}

function isOwnSVG(address: string): boolean {
  if (!/svg|%/i.test(address)) return false
  const { protocol, host, pathname } = linkTo(address)
  if (protocol === 'data:') return /^image\/svg/i.test(pathname)
  return protocol === location.protocol && host === location.host && /\.svg/i.test(decoded(pathname))
}

/** Any file may have so many elements drawn, which takes browsers a few seconds. */
const FREE_ELEMENTS = 100_000

/** Files that write out most of what they show have fewer. */
const FREE_ELEMENTS_PER_BYTE = 0.2

async function isTooMuchToDraw(address: string): Promise<boolean> {
  const { svg, size } = await loadSVG(address)
  // Most drawings have nothing that could be copied.
  if (!svg?.querySelector('use, clipPath, mask, marker, image')) return false
  return (await countDrawnElements(svg)) > FREE_ELEMENTS + FREE_ELEMENTS_PER_BYTE * size
}

/** A document that runs nothing and loads nothing; null for what browsers don't draw either. */
function loadSVG(address: string): Promise<{ readonly svg: Document | null; readonly size: number }> {
  return new Promise(resolve => {
    const request = new XMLHttpRequest()
    request.onloadend = ({ loaded }) => resolve({ svg: request.responseXML, size: loaded })
    request.open('GET', address)
    request.responseType = 'document'
    request.overrideMimeType('image/svg+xml')
    request.send()
  })
}

/** Deeper than any drawing is nested, so that parts which contain themselves come to an end. */
const DEEPEST_LEVEL = 1000

/** With all copies, and with what pictures inside the picture draw. */
async function countDrawnElements(svg: Document | null): Promise<number> {
  if (!svg) return 0
  const counts = new Map<Element, number>()
  for (const image of svg.querySelectorAll('image')) {
    // Browsers load no others inside a picture.
    const address = hrefOf(image).trim()
    if (/^data:image\/svg/i.test(address)) counts.set(image, await countDrawnElements((await loadSVG(address)).svg))
  }
  function countOf(element: Element, level: number): number {
    if (level > DEEPEST_LEVEL) return Number.POSITIVE_INFINITY
    let count = counts.get(element)
    if (count === undefined) {
      count = 1
      for (let child = element.firstElementChild; child; child = child.nextElementSibling) {
        count += countOf(child, level + 1)
      }
      for (const id of referencesOf(element)) {
        const part = svg!.getElementById(id)
        if (part) count += countOf(part, level + 1)
      }
      counts.set(element, count)
    }
    return count
  }
  return countOf(svg.documentElement, 0)
}

/** What cuts an element out or marks its corners, and how an animation can change what is copied. */
const referring = 'clip-path mask marker marker-start marker-mid marker-end style from to by values'.split(' ')

/** The ids of what is drawn along with the element, or in its place. */
function referencesOf(element: Element): string[] {
  const ids = element.localName === 'use' ? [idIn(hrefOf(element))] : []
  // To go through all attributes takes seven times as long.
  for (const name of referring) {
    const value = element.getAttribute(name)
    if (!value?.includes('#')) continue
    for (const [reference] of value.matchAll(/#[^;"')]+/g)) ids.push(idIn(reference))
  }
  return ids
}

const hrefOf = (element: Element): string =>
  element.getAttribute('href') ?? element.getAttributeNS(XLinkNamespace, 'href') ?? ''

const idIn = (reference: string): string =>
  /^#[\w-]+$/.test(reference) ? reference.slice(1) : decoded(linkTo(reference).hash.slice(1))

/** Reads an address as the browser does. Unlike a URL, a link takes any text. */
const linkTo = (address: string): HTMLAnchorElement => Object.assign(document.createElement('a'), { href: address })

/** Leaves alone what is no code of a character. */
const decoded = (text: string): string =>
  text.replace(/(?:%[\da-f]{2})+/gi, codes =>
    new TextDecoder().decode(Uint8Array.from(codes.slice(1).split('%'), code => Number.parseInt(code, 16))),
  )
