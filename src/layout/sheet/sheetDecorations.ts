/*
 * Reads the watermark and the background texture of a sheet from stored extension content, and
 * derives how the text of a watermark is written. Both readers first check the member that tells
 * the variant, then copy the optional members that pass a type check. What is missing afterwards
 * is left to whoever resolves the settings, as watermarkTextOf does through
 * resolveWatermarkSettings.
 */
import type { JsonObject, JsonValue } from '../../document/repository/elements'
import { isTextureDensity } from '../../toolkit/vocabulary/sheetSettings'
import { recordContentOf } from '../../toolkit/vocabulary/topicContent/extensionContents'
import { resolveWatermarkSettings } from '../composition/watermark'
import type { SheetBackgroundTexture, SheetWatermark } from '../figures/sheetFigure'

type StoredExtension = { readonly content: JsonValue } | null

/** Null for content that is no watermark; members of a wrong type are left out. */
export function watermarkFromExtension(extension: StoredExtension): SheetWatermark | null {
  const content = recordContentOf(extension)
  const kind = content?.kind
  if (!content || (kind !== 'text' && kind !== 'image')) return null
  // Content with kind text, text Draft and fontSize '12' gives just kind and text, because a size
  // stored as a string fails isNumber.
  return {
    kind,
    ...membersOf(content, ['text', 'fontFamily', 'color', 'src'], isText),
    ...membersOf(
      content,
      ['fontSize', 'fontWeight', 'imageWidth', 'imageHeight', 'imageScale', 'opacity', 'rotationDegrees'],
      isNumber,
    ),
    ...membersOf(content, ['density'], isTextureDensity),
  }
}

export function backgroundTextureFromExtension(extension: StoredExtension): SheetBackgroundTexture | null {
  const content = recordContentOf(extension)
  const style = content?.style
  // Without a known style there is nothing to draw, so the other members are not even looked at.
  if (!content || (style !== 'grid' && style !== 'dots')) return null
  return {
    style,
    ...membersOf(content, ['color'], isText),
    ...membersOf(content, ['opacity'], isNumber),
    ...membersOf(content, ['density'], isTextureDensity),
  }
}

function membersOf<Name extends string, Value extends JsonValue>(
  content: JsonObject,
  names: readonly Name[],
  isValid: (value: JsonValue | undefined) => value is Value,
): { [Key in Name]?: Value } {
  const members: { [Key in Name]?: Value } = {}
  for (const name of names) {
    const value = content[name]
    // A rejected member gets no key at all, rather than one that holds undefined, so spreading the
    // result cannot overwrite anything with undefined.
    if (isValid(value)) members[name] = value
  }
  return members
}

function isText(value: JsonValue | undefined): value is string {
  return typeof value === 'string'
}

function isNumber(value: JsonValue | undefined): value is number {
  // Ranges are not checked here: 0 and negative numbers pass.
  return typeof value === 'number'
}

export interface WatermarkText {
  readonly text: string
  readonly fontFamily: string
  readonly fontSize: number
  readonly fontWeight: number
}

/** How the text of a watermark is written; null for an image watermark and for a blank text. */
export function watermarkTextOf(
  watermark: SheetWatermark | null,
  sheetFontFamily: string | null,
): WatermarkText | null {
  const { resolved } = resolveWatermarkSettings(watermark, { backgroundColor: null, fontFamily: sheetFontFamily })
  const { kind, fontFamily, fontSize, fontWeight } = resolved
  // Trimmed before the test for emptiness, so three spaces count as blank, and ' Draft ' is
  // written as 'Draft'.
  const text = resolved.text.trim()
  return kind === 'text' && text !== '' ? { text, fontFamily, fontSize, fontWeight } : null
}
