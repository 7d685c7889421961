import { newElementId } from '../../../basics/randomId'
import type { JsonObject, StyleFields, TextStyleFields } from '../../repository/elements'
import type { CompleteTitleSpan } from '../../views/attributedTitle'
import { styleFlagKeys, styleKeys, textStyleKeys } from '../styleKeys'

/** A view or a record with any of the style fields. */
export type StyleSource<Fields> = { readonly [Field in keyof Fields]?: Fields[Field] | null }

/** The stored properties of a style, or null when it has none. */
export function serializeStyleProperties(source: StyleSource<StyleFields>): JsonObject | null {
  const properties: Record<string, string | boolean> = {}
  let isEmpty = true
  for (const [key, field] of styleKeys) {
    const value = source[field]
    if (!value) continue
    properties[key] = value
    isEmpty = false
  }
  for (const [key, field] of styleFlagKeys) {
    if (!source[field]) continue
    properties[key] = true
    isEmpty = false
  }
  return isEmpty ? null : properties
}

export function serializeTextStyleProperties(source: StyleSource<TextStyleFields>): JsonObject | null {
  const properties: Record<string, string> = {}
  for (const [key, field] of textStyleKeys) {
    const value = source[field]
    if (value) properties[key] = value
  }
  return Object.keys(properties).length > 0 ? properties : null
}

/** The style object of an element, with an id of its own, or null. */
export function styleObjectOf(source: StyleSource<StyleFields>): JsonObject | null {
  const properties = serializeStyleProperties(source)
  return properties && { id: newElementId(), properties }
}

/** The styled pieces of a title; null when the title alone says the same. */
export function attributedTitleOf(element: {
  readonly title: string | null
  readonly attributedTitle: readonly CompleteTitleSpan[]
}): readonly JsonObject[] | null {
  const spans = element.attributedTitle
  if (spans.length === 0) return null
  const written = spans.map(span => ({ text: span.text, ...serializeTextStyleProperties(span) }))
  const [only] = written
  const isPlain = written.length === 1 && only?.text === element.title && Object.keys(only).length === 1
  return isPlain ? null : written
}
