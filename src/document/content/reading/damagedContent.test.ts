/*
 * Replaces random parts of a sample document and checks that it can still be read, if need be
 * after a repair, and that writing and reading it again changes nothing more. Each seed stands for
 * one repeatable pattern of damage, and failures name it.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { seededRandom } from '../../../../samples/generated'
import { randomId } from '../../../basics/randomId'
import { isRawObject } from '../../../basics/rawJson'
import { repairContent } from '../../archive/contentRepair'
import type { Document } from '../../views/document'
import { serializeDocumentContent } from '../writing/contentWriter'
import { deserializeDocumentContent } from './contentReader'

/**
 * Kept as text because the damage is done in place: each round parses a fresh copy.
 */
const sample = readFileSync(new URL('../../../../samples/elements/content.json', import.meta.url), 'utf8')

/**
 * Mostly wrong kinds and extremes: 1e300 is finite but beyond the greatest length, and 400 nines
 * overflow to Infinity when read as a number.
 */
const oddValues = [
  ...[
    null,
    true,
    -1,
    1e300,
    0.5,
    '',
    ' ',
    'master',
    '(9,1)',
    '(1e9,99999999999)',
    `(0,${'9'.repeat(400)})`,
    'zuq:../x',
    '__proto__',
    'constructor',
  ],
  ...[[], {}, [[]], [null], [{}], { x: 1, y: '2' }, { id: 'constructor' }, { id: '' }, { properties: [] }],
]

/** Puts odd values, or copies of other parts, in place of some parts of the content. */
function damage(content: unknown, random: () => number): void {
  const below = (count: number) => Math.floor(random() * count)
  const places: { readonly holder: object; readonly key: string }[] = []
  const holders = [content]
  // The list grows while it is walked, so this reaches every depth without recursion.
  for (const holder of holders) {
    if (!isRawObject(holder) && !Array.isArray(holder)) continue
    for (const [key, value] of Object.entries(holder)) {
      places.push({ holder, key })
      holders.push(value)
    }
  }
  const valueAt = ({ holder, key }: (typeof places)[number]): unknown => Reflect.get(holder, key)
  // Counts down to 0 inclusive, which makes 1 to 12 replacements.
  for (let count = below(12); count >= 0; count--) {
    const place = places[below(places.length)]
    const other = places[below(places.length)]
    if (!place || !other) continue
    const value = random() < 0.5 ? oddValues[below(oddValues.length)] : valueAt(other)
    // The copy prevents cycles: the other part may contain this very place. Copied elements bring
    // their ids along, which is how duplicates arise.
    Reflect.set(place.holder, place.key, JSON.parse(JSON.stringify(value)))
  }
}

/** What is written of a document, without what every reading or writing makes anew: tasks complete their dates. */
const textOf = (document: Document) =>
  JSON.stringify(serializeDocumentContent(document), (key, value) =>
    ['revisionId', 'style', 'theme', 'start', 'due', 'duration'].includes(key) ? undefined : value,
  )

test('content that is damaged anywhere is read, or else mended and read, and stays the same from then on', () => {
  for (let seed = 0; seed < 300; seed++) {
    const content: unknown = JSON.parse(sample)
    damage(content, seededRandom(seed))
    let document: Document
    try {
      document = deserializeDocumentContent(content, {})
    } catch (error) {
      // Only repeated ids may stop a reading; any other error fails the test.
      expect(error, `seed ${seed}`).toMatchObject({ message: 'Duplicated ID found during deserialization process.' })
      document = deserializeDocumentContent(repairContent(content, randomId), {})
    }
    // The comparison starts from the first reading, not from the damaged input, because that
    // reading already dropped what was unusable.
    const again = deserializeDocumentContent(serializeDocumentContent(document).content, {})
    expect(textOf(again), `seed ${seed}`).toBe(textOf(document))
  }
})
