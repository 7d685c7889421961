/*
 * Pins down the numbering text at two levels: the default translator turns a zero-based index into
 * one label, and `computeNumberingTextForTopic` puts the labels of the topics above in front of
 * it. The first tests call the translator directly, the last one reads topics from a deserialized
 * document.
 */
import { expect, test } from 'vitest'
import { deserializeDocumentContent } from '../content/reading/contentReader'
import { computeNumberingTextForTopic, makeDefaultNumberingTextTranslator } from './numberingText'

const translate = makeDefaultNumberingTextTranslator()

// The rows sit where the alphabet gains a letter: index 701 is number 702, "ZZ", and index 702 is
// "AAA".
test.each([
  [0, '1.', 'I.', 'A.', 'a.'],
  [3, '4.', 'IV.', 'D.', 'd.'],
  [25, '26.', 'XXVI.', 'Z.', 'z.'],
  [26, '27.', 'XXVII.', 'AA.', 'aa.'],
  [701, '702.', 'DCCII.', 'ZZ.', 'zz.'],
  [702, '703.', 'DCCIII.', 'AAA.', 'aaa.'],
  [3998, '3999.', 'MMMCMXCIX.', 'EWU.', 'ewu.'],
])('labels of index %i', (index, ...labels) => {
  const patterns = ['numeral-arabic', 'numeral-roman', 'alphabet-uppercase', 'alphabet-lowercase']
  expect(patterns.map(pattern => translate(pattern, index))).toEqual(labels)
})

test('what cannot be written', () => {
  expect(() => translate('numeral-roman', 3999)).toThrow('requires a max value of 3999 or less')
  expect(() => translate('numeral-roman', -1)).toThrow('requires an unsigned integer')
  // Index -1 is number 0: Arabic writes it, while the alphabet has no letter for it and leaves the
  // bare dot.
  expect([translate('numeral-arabic', -1), translate('alphabet-uppercase', -1)]).toEqual(['0.', '.'])
  // The patterns are looked up in a Map, so names inherited from objects aren't found.
  expect(translate('toString', 0)).toBeNull()
})

test('tiered labels begin with those of the topics above', () => {
  const numbered = (id: string, tiered: boolean, ...attached: object[]) => ({
    id,
    extensions: [{ provider: 'org.korva.ui.numbering', content: { pattern: 'numeral-arabic', tiered } }],
    children: { attached },
  })
  // "e" isn't tiered and so shows "3." alone, although its parent is numbered. The climb from "b"
  // ends at the root, which has no label.
  const inner = numbered('b', true, numbered('c', true), numbered('d', true), numbered('e', false))
  const rootTopic = { id: 'r', children: { attached: [numbered('a', false), inner, { id: 'f' }] } }
  const document = deserializeDocumentContent([{ id: 's', rootTopic }], {})
  const textOf = (id: string) => {
    const topic = document.query({ id })?.asTopic()
    return topic && computeNumberingTextForTopic(topic, translate)
  }
  expect(['a', 'b', 'c', 'd', 'e', 'f', 'r'].map(textOf)).toEqual(['1.', '2.', '2.1.', '2.2.', '3.', null, null])
})
