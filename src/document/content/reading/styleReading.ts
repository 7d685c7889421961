/*
 * Reads style objects and formatted titles into patches. Tables built once from the key lists in
 * styleKeys pair each content key with a field and a reader, and readFields applies them. Whole
 * styles are unwrapped from their properties object first, while the spans of a title carry their
 * formatting directly beside their text.
 */
import { isRawObject, type RawObject } from '../../../basics/rawJson'
import type { StyleFields, TextStyleFields, TitleSpan } from '../../repository/elements'
import {
  CALLOUT_SHAPE_KEY,
  numericStyleKeys,
  shapeOfCalloutShape,
  styleFlagKeys,
  styleKeys,
  textStyleKeys,
} from '../styleKeys'
import { boolean, type FieldReader, type FieldTable, readFields, text, textOrNumber, warn } from './fieldReading'

/**
 * Fields become writable, optional and nullable, so a patch can be filled step by step.
 */
type StylePatch<Fields> = { -readonly [Field in keyof Fields]?: Fields[Field] | null }

/**
 * The key decides the reader: "fo:font-size" also accepts a number, while "fo:color" accepts texts
 * only.
 */
const textStyleFields: FieldTable<StylePatch<TextStyleFields>> = textStyleKeys.map(([key, field]) => [
  key,
  numericStyleKeys.has(key) ? textOrNumber(field) : text(field),
])

/**
 * Writes the same field as the plain shape, under the topic's name for it: the balloon.rectangle
 * shape becomes topicShape.rect. Names outside the mapping are kept unchanged.
 */
const calloutShape: FieldReader<StylePatch<StyleFields>> = (patch, value, key, owner) => {
  if (typeof value === 'string') patch.shapeClass = shapeOfCalloutShape(value)
  else warn(owner, 'INVALID_FIELD', key, value)
}

const styleFields: FieldTable<StylePatch<StyleFields>> = [
  ...styleKeys.map(([key, field]) => [key, numericStyleKeys.has(key) ? textOrNumber(field) : text(field)] as const),
  // After the plain shape, which it overrides.
  [CALLOUT_SHAPE_KEY, calloutShape],
  ...styleFlagKeys.map(([key, field]) => [key, boolean(field)] as const),
]

/** A style without properties says nothing and is no fault. */
export const style: FieldReader<StylePatch<StyleFields>> = (patch, value, _key, owner) => {
  const properties = stylePropertiesOf(value)
  if (properties) readFields(patch, properties, owner, styleFields)
}

export const stylePropertiesOf = (value: unknown): RawObject | null =>
  isRawObject(value) && isRawObject(value.properties) ? value.properties : null

export const attributedTitle: FieldReader<{ attributedTitle?: readonly TitleSpan[] | null }> = (
  patch,
  value,
  key,
  owner,
) => {
  if (!Array.isArray(value)) {
    warn(owner, 'INVALID_ATTRIBUTED_TITLE', key, value)
    return
  }
  const spans: TitleSpan[] = []
  value.forEach((member: unknown, index) => {
    if (!isRawObject(member)) warn(owner, 'INVALID_TEXT', `${key}[${index}]`, member)
    else if (typeof member.text !== 'string') warn(owner, 'INVALID_TEXT', `${key}[${index}].text`, member.text)
    else {
      const span: StylePatch<TextStyleFields> & { readonly text: string } = { text: member.text }
      // Only text formatting is looked up, so other keys of the member don't reach the span.
      readFields(span, member, owner, textStyleFields)
      spans.push(span)
    }
  })
  // If every member was dropped, the title is an empty list, not unset.
  patch.attributedTitle = spans
}
