/*
 * Converts between HTML and the paragraphs of the legacy desktop format, in both directions.
 * Towards HTML, items become elements of the inert document, and groups and links recurse into
 * their spans. Towards the legacy form, a node first becomes either a bare string or a structured
 * item; the string is wrapped only by the caller, which knows what style to give it. Both ways
 * pass on only the styles listed for notes.
 */
import { compactMap } from '../../basics/existence'
import { safeLinkTarget } from '../svg/safeLink'
import { inertDocument, parseInertHTML } from './inertHTML'
import { NOTE_STYLE_PROPERTIES } from './noteStyles'
import type { LegacyNoteParagraph, LegacyNoteStyle, NotesData } from './notesData'

type Items = readonly (LegacyNoteParagraph | null)[]

/** The HTML of a note in the legacy desktop form. Fails when the data doesn't have that form. */
export function Korva8ToHTML(data: NotesData): string {
  const content = data.html?.content
  if (!content) throw new Error('[NotesData] not found in data')
  // The outer "div" merely collects the paragraphs and isn't part of the result; absent paragraphs
  // give an empty string.
  return elementHolding('div', content.paragraphs ?? []).innerHTML
}

function elementHolding(name: string, items: Items): HTMLElement {
  const element = inertDocument().createElement(name)
  for (const child of compactMap(items, elementOfItem)) element.append(child)
  return element
}

function elementOfItem(item: LegacyNoteParagraph | null): HTMLElement | null {
  if (!item || typeof item !== 'object') return null
  // This comes before the styling, so a line break gets no style even when its item has one.
  if ('text' in item && item.text === '') return inertDocument().createElement('br')
  const element = unstyledElementOf(item)
  for (const name of NOTE_STYLE_PROPERTIES) {
    // For the property "color" the key is "fo:color". An entry such as "fo:position" is never
    // looked up, since the loop goes by the list.
    const value = item.style?.properties?.[`fo:${name}`]
    if (value) element?.style.setProperty(name, value)
  }
  return element
}

function unstyledElementOf(item: LegacyNoteParagraph): HTMLElement | null {
  // Set as text content, so that a stored "<b>" shows as these characters and makes no element.
  if ('text' in item) return Object.assign(inertDocument().createElement('span'), { textContent: item.text })
  if ('image' in item) return Object.assign(inertDocument().createElement('img'), { src: item.image })
  if (!('spans' in item)) return null
  // The kind of element depends on whether there is an address, not on whether it is allowed:
  // "javascript:b" still gives an "a", but one without "href".
  const element = elementHolding(typeof item.href === 'string' ? 'a' : 'div', item.spans ?? [])
  const target = safeLinkTarget(item.href)
  if (target) element.setAttribute('href', target)
  return element
}

export interface LegacyNotesData {
  readonly plain: { readonly content: string }
  readonly html: { readonly content: { readonly paragraphs: readonly LegacyNoteParagraph[] } }
}

/** A note in the legacy desktop form. */
export function HTMLtoKorva8(html: string): LegacyNotesData {
  const container = parseInertHTML(html)
  const paragraphs = compactMap(container.childNodes, node => {
    const converted = convertNode(node)
    // The empty string is dropped here, so line breaks and empty elements between paragraphs
    // vanish. Inside a paragraph, childItemsOf compares with null and keeps them as empty texts.
    return converted ? asItem(converted) : null
  })
  return { plain: { content: container.textContent }, html: { content: { paragraphs } } }
}

interface Styled {
  readonly style?: LegacyNoteStyle
}

/** A bare text for what has no structure of its own; the empty one is a line break. */
function convertNode(node: Node): LegacyNoteParagraph | string | null {
  if (node instanceof Text) return node.data
  if (!(node instanceof Element)) return null
  if (node.localName === 'br') return ''
  const style = styleOf(node)
  if (node.localName === 'img') return { image: node.getAttribute('src') ?? '', ...style }

  // This also holds for an element without children, which then comes down to an empty text.
  const isTextOnly = [...node.childNodes].every(child => child instanceof Text)
  const href = node.getAttribute('href')
  if (href !== null) {
    // A link keeps its style itself, so mixed content gets none from it; a link of mere text has
    // the style on both the link and its one span.
    return { ...style, href, spans: isTextOnly ? [{ ...style, text: node.textContent }] : childItemsOf(node, {}) }
  }
  if (isTextOnly) return node.textContent
  const spans = childItemsOf(node, style)
  // A single child takes the place of its parent, so "<p><img></p>" becomes just the picture. With
  // no usable child the result is null.
  return spans.length > 1 ? { ...style, spans } : (spans[0] ?? null)
}

/** The style goes to the child elements that come down to a bare text. */
function childItemsOf(element: Element, style: Styled): LegacyNoteParagraph[] {
  return compactMap(element.childNodes, child => {
    const converted = convertNode(child)
    // Text nodes that lie directly in the element get no style of their own, as the group around
    // them already has it.
    return converted === null ? null : asItem(converted, child instanceof Element ? style : {})
  })
}

function asItem(converted: LegacyNoteParagraph | string, style: Styled = {}): LegacyNoteParagraph {
  return typeof converted === 'string' ? { text: converted, ...style } : converted
}

function styleOf(element: Element): Styled {
  const entries = compactMap((element.getAttribute('style') ?? '').split(';'), declaration => {
    // The piece after a final semicolon has no colon, so its value is undefined and it is skipped.
    const [name = '', value] = declaration.split(':').map(part => part.trim())
    return value !== undefined && NOTE_STYLE_PROPERTIES.includes(name) ? ([`fo:${name}`, value] as const) : null
  })
  // Without listed properties this is an empty object, so spreading it into an item adds no
  // "style" key.
  return entries.length > 0 ? { style: { properties: Object.fromEntries(entries) } } : {}
}
