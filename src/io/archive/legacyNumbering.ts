/*
 * Rewrites numbering that a topic declares for its children as extensions on those children. The
 * walk yields parents before children, so a parent's pattern and remaining tiers are already noted
 * when its children come up. Only attached topics are numbered, and one that already has a
 * numbering extension is left alone, so a second run adds nothing.
 */
import { isRawObject, listOf, type RawObject } from '../../basics/rawJson'
import { ExtensionProviders } from '../../document/vocabulary/extensionIds'
import type { NumberingPattern } from '../../document/vocabulary/numberingPatterns'
import { allTopicsWithin } from './contentJson'
import { KorvaNumberFormat } from './vocabulary/numbering'

const DEFAULT_NUMBER_DEPTH = 3
const DEFAULT_NUMBERING_PATTERN = 'numeral-arabic'
const EXTENSION_PROVIDER_NUMBERING = ExtensionProviders.Numbering

const patternsByFormat = new Map<unknown, NumberingPattern>([
  [KorvaNumberFormat.ARABIC, 'numeral-arabic'],
  [KorvaNumberFormat.ROMAN, 'numeral-roman'],
  [KorvaNumberFormat.UPPERCASE, 'alphabet-uppercase'],
  [KorvaNumberFormat.LOWERCASE, 'alphabet-lowercase'],
])

/**
 * In the legacy format a topic's `numbering` numbers its children and, in tiers of some depth, all below them. This
 * gives each numbered topic an extension of its own instead. The sheets are changed in place.
 */
export function validateNumberingAttributesForKorva8Document<Data extends { readonly sheets: unknown }>(
  document: Data,
): Data {
  for (const sheet of listOf(document.sheets)) if (isRawObject(sheet)) numberTopicsBelow(sheet.rootTopic)
  return document
}

/**
 * The topic's own format wins, then the fallback, then Arabic numerals; an unknown or absent
 * format counts as none given.
 */
export function numberFormatToNumberingPattern(format: unknown, fallback?: NumberingPattern | null): NumberingPattern {
  return patternsByFormat.get(format) ?? fallback ?? DEFAULT_NUMBERING_PATTERN
}

function numberTopicsBelow(rootTopic: unknown): void {
  // Keyed by the topic object itself. A topic skipped below gets no entry, so its children are
  // numbered only if it has a `numbering` of its own.
  const numbered = new Map<RawObject, { readonly pattern: NumberingPattern; readonly tiersLeft: number }>()
  for (const { topic, parentTopic, isAttached } of allTopicsWithin([rootTopic])) {
    const extensions = listOf(topic.extensions)
    if (!isAttached || !parentTopic || extensions.some(isNumberingExtension)) continue
    const numbering = isRawObject(parentTopic.numbering) ? parentTopic.numbering : null
    const inherited = numbered.get(parentTopic)
    const numbersChildren = numbering !== null && numbering.numberFormat !== KorvaNumberFormat.NONE
    if (!numbersChildren && !inherited) continue

    const tiersLeft = (inherited?.tiersLeft ?? 0) - 1
    const depth = Number(numbering?.numberDepth ?? 0)
    // A tier starts when the inherited count is used up or the parent names a depth. With no depth
    // given, a child stores 3, its child gets 2 and the next 1, both tiered; the fourth level
    // reaches 0, starts afresh untiered and stores 3 again.
    const startsTier = tiersLeft <= 0 || depth !== 0
    const pattern = numberFormatToNumberingPattern(numbering?.numberFormat, inherited?.pattern)
    const tiered = !startsTier && numbering?.prependingNumbers !== 'none'
    topic.extensions = [...extensions, { provider: EXTENSION_PROVIDER_NUMBERING, content: { pattern, tiered } }]
    numbered.set(topic, { pattern, tiersLeft: startsTier ? depth || DEFAULT_NUMBER_DEPTH : tiersLeft })
  }
}

const isNumberingExtension = (extension: unknown) =>
  isRawObject(extension) && extension.provider === EXTENSION_PROVIDER_NUMBERING
