import { makeNameRecord } from '../repository/access'
import type { JsonValue } from '../repository/elements'
import type { ExtensionsPatch } from '../repository/patches'
import { isNumber, isRawObject } from './fieldReading'

/** The extensions of a sheet or topic by provider; entries that hold nothing are left out. Null when none is left. */
export function readExtensions(entries: readonly unknown[]): ExtensionsPatch | null {
  let extensions: ExtensionsPatch | null = null
  for (const entry of entries) {
    if (!isRawObject(entry) || typeof entry.provider !== 'string' || entry.provider === '') continue
    const content = isJsonWithoutNulls(entry.content) ? entry.content : withoutNulls(entry.content)
    const resources = Array.isArray(entry.resourceRefs)
      ? entry.resourceRefs.filter(reference => typeof reference === 'string')
      : []
    if (!content && resources.length === 0) continue
    extensions ??= makeNameRecord()
    extensions[entry.provider] = { content, resources }
  }
  return extensions
}

/** Almost all content is like this and needs no copy, however large it is. */
function isJsonWithoutNulls(value: unknown): value is JsonValue {
  if (typeof value === 'string' || typeof value === 'boolean' || isNumber(value)) return true
  if (Array.isArray(value)) return value.every(isJsonWithoutNulls)
  return isRawObject(value) && Object.values(value).every(isJsonWithoutNulls)
}

/** Drops null members at any depth. */
function withoutNulls(value: unknown): JsonValue {
  if (typeof value === 'string' || typeof value === 'boolean' || isNumber(value)) return value
  if (Array.isArray(value)) return value.map(withoutNulls).filter(member => member !== null)
  if (!isRawObject(value)) return null
  const entries = Object.entries(value).map(([key, member]) => [key, withoutNulls(member)] as const)
  return Object.fromEntries(entries.filter(([, member]) => member !== null))
}
