// Reading legacy XML. Names are matched with their prefixes, as they are written.

import { requireReadableXml } from '../../document/archive/textLimits'

/** As far as the text can be read: the parser marks damage and doesn't throw. Only what is too large fails. */
export function parseXML(text: string): XMLDocument {
  requireReadableXml(text)
  // The parser repeats what a text declares: a few letters would become millions of elements. Maps declare nothing.
  if (text.includes('<!DOCTYPE') && /<!(ENTITY|ATTLIST)/.test(text)) throw new Error('The map is too large.')
  return new DOMParser().parseFromString(text, 'application/xml')
}

export function requireWellFormed(document: XMLDocument, name: string): void {
  if (firstInside(document, 'parsererror')) throw new Error(`${name} is damaged`)
}

/** Without the references to control characters that old programs wrote and XML forbids. */
export function sanitizeXMLString(text: string): string {
  return text.replace(/&#(x?)([0-9a-fA-F]+);/g, (reference, x: string, digits: string) => {
    const code = Number.parseInt(digits, x ? 16 : 10)
    return code < 32 && code !== 9 && code !== 10 && code !== 13 ? '' : reference
  })
}

type Container = Element | XMLDocument | null | undefined

/** At any depth, in document order. */
export const allInside = (container: Container, name: string): Element[] =>
  container ? Array.from(container.getElementsByTagName(name)) : []

export const firstInside = (container: Container, name: string): Element | null =>
  container?.getElementsByTagName(name).item(0) ?? null

/** The direct children; with a name in lower case those that have it, in whatever case. */
export function childrenOf(parent: Element | null | undefined, name?: string): Element[] {
  const children: Element[] = []
  for (let child = parent?.firstElementChild; child; child = child.nextElementSibling) {
    if (name === undefined || child.tagName.toLowerCase() === name) children.push(child)
  }
  return children
}

export const firstTextOf = (element: Element | null | undefined): string | undefined =>
  element?.firstChild?.textContent ?? undefined

/** Undefined for an attribute that is missing. */
export const attributeOf = (element: Element | null | undefined, name: string): string | undefined =>
  element?.getAttribute(name) ?? undefined

/** 0 for an attribute that is missing or empty. */
export const numberOf = (element: Element, name: string): number => Number(element.getAttribute(name))

export const attributesOf = (element: Element): Record<string, string> =>
  Object.fromEntries(Array.from(element.attributes, ({ name, value }) => [name, value]))

export const pointOf = (position: Element | null | undefined) =>
  position ? { x: numberOf(position, 'svg:x'), y: numberOf(position, 'svg:y') } : undefined

/** The elements by the value of an attribute; those without it are left out. */
export function groupedBy(elements: readonly Element[], attribute: string): ReadonlyMap<string | null, Element[]> {
  const groups = new Map<string | null, Element[]>()
  for (const element of elements) {
    const value = element.getAttribute(attribute)
    if (value !== null && !groups.get(value)?.push(element)) groups.set(value, [element])
  }
  return groups
}
