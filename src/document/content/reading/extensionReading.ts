import { isRawObject, listOf } from '../../../basics/rawJson'
import { makeNameRecord } from '../../repository/access'
import type { JsonValue } from '../../repository/elements'
import type { ExtensionsPatch } from '../../repository/patches'
import { isNumber } from './fieldReading'

/** The extensions of a sheet or topic by provider; entries that hold nothing are left out. Null when none is left. */
export function readExtensions(entries: readonly unknown[]): ExtensionsPatch | null {
  let extensions: ExtensionsPatch | null = null
  for (const entry of entries) {
    if (!isRawObject(entry) || typeof entry.provider !== 'string' || entry.provider === '') continue
    const content = isJsonWithoutNulls(entry.content) ? entry.content : withoutNulls(entry.content)
    const resources = listOf(entry.resourceRefs).filter(reference => typeof reference === 'string')
    if (!content && resources.length === 0) continue
    extensions ??= makeNameRecord()
    extensions[entry.provider] = { content, resources }
  }
  return extensions
}

// Both functions walk a list that grows meanwhile: content may be nested deeper than the call stack.

/** Almost all content is like this and needs no copy, however large it is. */
function isJsonWithoutNulls(content: unknown): content is JsonValue {
  const values = [content]
  for (const value of values) {
    if (typeof value === 'object' && value !== null) for (const member of Object.values(value)) values.push(member)
    else if (!isPlainValue(value)) return false
  }
  return true
}

/** Drops null members at any depth. */
function withoutNulls(content: unknown): JsonValue {
  const copies: (unknown[] | Record<string, unknown>)[] = []
  const copyOf = (value: unknown): unknown => {
    if (typeof value !== 'object' || value === null) return isPlainValue(value) ? value : null
    const copy = Array.isArray(value)
      ? value.filter(isKept)
      : Object.fromEntries(Object.entries(value).filter(([, member]) => isKept(member)))
    copies.push(copy)
    return copy
  }
  const cleaned = copyOf(content)
  for (const copy of copies) {
    if (Array.isArray(copy)) for (const [index, member] of copy.entries()) copy[index] = copyOf(member)
    else for (const [key, member] of Object.entries(copy)) copy[key] = copyOf(member)
  }
  return cleaned as JsonValue
}

const isPlainValue = (value: unknown) => typeof value === 'string' || typeof value === 'boolean' || isNumber(value)

const isKept = (value: unknown) => (typeof value === 'object' ? value !== null : isPlainValue(value))
