import { isRawObject } from '../../basics/rawJson'
import type { SheetView } from '../../document/views/sheetView'

// A map that the assistant has written into says so in its metadata. The host makes the label; the page checks and
// stores it.

const AIGC_METADATA_KEY = 'AIGC'

/** Printable ASCII without the space, the double quote and the backslash. */
const anyText = /^[!#-[\]-~]*$/
const someText = /^[!#-[\]-~]+$/

const labelMembers = Object.entries({
  Label: /^[123]$/,
  ContentProducer: someText,
  ProduceID: someText,
  ReservedCode1: anyText,
  ContentPropagator: anyText,
  PropagateID: anyText,
  ReservedCode2: anyText,
})

export function hasValidAigc(text: string | null | undefined): text is string {
  let label: unknown
  try {
    label = JSON.parse(text ?? '')
  } catch {
    return false
  }
  if (!isRawObject(label) || Object.keys(label).length !== labelMembers.length) return false
  return labelMembers.every(([name, pattern]) => typeof label[name] === 'string' && pattern.test(label[name]))
}

/** The same sheet in a document that carries the label. One that it has already stays. */
export function withContentLabel(sheet: SheetView, label: string): SheetView {
  const document = sheet.ownerDocument
  if (hasValidAigc(document.metadataFor(AIGC_METADATA_KEY))) return sheet
  const labelled = document.asMutable().metadataFor(AIGC_METADATA_KEY, label).commit()
  return labelled.sheets.find(({ id }) => id === sheet.id) ?? sheet
}
