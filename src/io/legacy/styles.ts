/*
 * Resolves the style references of legacy elements against the styles document. That document is
 * indexed by id once, and the returned functions share the indexes. A lookup goes from the owner's
 * reference to the style element, and from there to the element inside it that holds the
 * properties for a type. With a null document the indexes are empty and every lookup gives
 * undefined.
 */
import { allInside, attributeOf, attributesOf, firstInside, groupedBy } from './xml'

export interface LegacyStyle {
  readonly type?: string
  readonly properties?: Readonly<Record<string, string>>
}

/** The style that an element names by its "style-id", as the content holds it; undefined where it has none. */
export type LegacyStyles = Readonly<
  Record<
    'ofTopic' | 'ofBoundary' | 'ofRelationship' | 'ofSheet' | 'ofNoteText',
    (owner: Element) => LegacyStyle | undefined
  >
> & {
  /** The styles of the sheet's theme, by the family that each is for. */
  themeOf(sheet: Element): Readonly<Record<string, LegacyStyle>> | undefined
}

export function makeLegacyStyles(stylesDOM: XMLDocument | null): LegacyStyles {
  const root = firstInside(stylesDOM, 'vorl-styles')
  const elementsById = groupedBy(allInside(stylesDOM, '*'), 'id')
  const stylesInRootById = groupedBy(allInside(root, 'style'), 'id')
  // An owner without the attribute asks for the key null, which groupedBy never stores, so it gets
  // undefined. Of several elements with the same id the first in the document counts.
  const styleElementOf = (owner: Element, index = elementsById) => index.get(owner.getAttribute('style-id'))?.[0]

  function propertiesOf(style: Element | undefined, type: string | undefined) {
    // The type "topic" leads to the element "topic-properties", for example.
    const element = type ? firstInside(style, `${type}-properties`) : null
    return element ? attributesOf(element) : undefined
  }

  /** Whatever type the style says it has. */
  function styleAs(type: string, owner: Element): LegacyStyle | undefined {
    const properties = propertiesOf(styleElementOf(owner), type)
    return properties && { type, properties }
  }

  function styleOfItsOwnType(owner: Element): LegacyStyle | undefined {
    const style = styleElementOf(owner)
    const type = attributeOf(style, 'type') || undefined
    // A style that is found but has no type, or no properties for it, still gives an object,
    // unlike in styleAs.
    return style && { type, properties: propertiesOf(style, type) }
  }

  return {
    ofTopic: topic => styleAs('topic', topic),
    ofBoundary: boundary => (root ? styleAs('boundary', boundary) : undefined),
    ofSheet: sheet => (root ? styleOfItsOwnType(sheet) : undefined),
    ofNoteText: styleOfItsOwnType,
    ofRelationship(relationship) {
      // Only "style" elements inside the root count here, whereas the other lookups accept an
      // element of any name.
      const properties = propertiesOf(styleElementOf(relationship, stylesInRootById), 'relationship')
      return properties && { properties }
    },
    themeOf(sheet) {
      const theme = elementsById.get(sheet.getAttribute('theme'))?.[0]
      const members = allInside(theme, 'default-style').flatMap(member => {
        const style = styleOfItsOwnType(member)
        // A member whose style isn't found is dropped, while one without properties gets an empty
        // record. For a family that occurs twice the later member stays.
        return style
          ? [[member.getAttribute('style-family') ?? '', { ...style, properties: style.properties ?? {} }]]
          : []
      })
      return theme && Object.fromEntries(members)
    },
  }
}
