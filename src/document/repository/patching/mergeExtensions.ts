import { doesExist } from '../../../basics/existence'
import { isRawObject } from '../../../basics/rawJson'
import { makeNameRecord } from '../access'
import type { ExtensionRecord, JsonValue, NameRecord } from '../elements'
import type { ExtensionsPatch } from '../patches'

/**
 * The present extensions with those of the patch in their place; null where none is left. Contents are replaced as a
 * whole. An extension with neither content nor resources counts as removed.
 */
export function mergeExtensions(
  present: NameRecord<ExtensionRecord> | null | undefined,
  patch: ExtensionsPatch | null | undefined,
): NameRecord<ExtensionRecord> | null {
  const merged = makeNameRecord(present)
  for (const [provider, extension] of Object.entries(patch ?? {})) {
    const content = cleanedContent(extension?.content ?? null)
    const resources = (extension?.resources ?? []).filter(resource => resource !== null)
    if (hasContent(content) || resources.length > 0) merged[provider] = { content, resources }
    else delete merged[provider]
  }
  return Object.keys(merged).length > 0 ? merged : null
}

function cleanedContent(content: JsonValue): JsonValue {
  if (!isRawObject(content)) return content
  const values = Object.values(content)
  if (values.length > 0 && values.every(doesExist)) return content
  // From entries, not by assignment: a member may be called "__proto__".
  const members = Object.entries(content).filter(([, value]) => doesExist(value))
  return members.length > 0 ? Object.fromEntries(members) : null
}

function hasContent(content: JsonValue): boolean {
  return Array.isArray(content) ? content.length > 0 : content !== null
}
