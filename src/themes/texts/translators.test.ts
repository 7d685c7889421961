// biome-ignore-all lint/suspicious/noTemplateCurlyInString: the translator fills these placeholders
import { readdirSync, readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { afterEach, expect, test, vi } from 'vitest'
import { parseLangFromLocation } from './languages'
import { makeStringTranslator, makeViewerStringTranslator } from './translators'
import { viewerTexts } from './viewerTexts'

// A stubbed location would otherwise last into the test that needs a page to be absent.
afterEach(() => vi.unstubAllGlobals())

// Codes must match exactly, including case. "de" is a code while "de-DE" is not, and zh-HK has
// none, so both of these end in English. "constructor" checks that inherited property names don't
// count as codes.
test.each([
  ['', 'en-US'],
  ['?lang=en', 'en-US'],
  ['?lang=EN', 'en-US'],
  ['?lang=zh-HK', 'en-US'],
  ['?version=1&lang=zh-TW', 'zh-TW'],
  ['?lang=de', 'de-DE'],
  ['?lang=de-DE', 'en-US'],
  ['?lang=constructor', 'en-US'],
])('a page at %j is in %s', (search, language) => {
  vi.stubGlobal('location', { search })
  expect(parseLangFromLocation()).toBe(language)
})

test('without a page the language is English', () => {
  expect(parseLangFromLocation()).toBe('en-US')
})

// An empty string is a translation and is shown as such, while null counts as absent and leaves
// the key. The last two texts would find inherited members if the lookup didn't keep to own
// properties.
test.each([
  ['texts first', { Sheet: { 'de-DE': 'Blatt' }, Empty: { 'de-DE': '' }, Old: { 'de-DE': null } }],
  ['languages first', { 'de-DE': { Sheet: 'Blatt', Empty: '', Old: null } }],
])('a dictionary with %s translates only what it has in the language', (_, dictionary) => {
  const translate = makeStringTranslator(dictionary, 'de-DE')
  const texts = ['Sheet', 'Empty', 'Old', 'Other', 'constructor', '__proto__']
  expect(texts.map(text => translate(text))).toEqual(['Blatt', '', 'Old', 'Other', 'constructor', '__proto__'])
  expect(makeStringTranslator(dictionary, 'fr-FR')('Sheet')).toBe('Sheet')
})

test('placeholders are filled with the values that are there', () => {
  const translate = makeStringTranslator({})
  // Zero is a value and gets filled in, but null isn't. "$&" must come out literally, although a
  // plain replacement string would turn it into the matched text.
  const values = { n: 2, zero: 0, $a1: '$&', none: null }
  expect(translate('${n} ${n} ${zero} ${$a1}', values)).toBe('2 2 0 $&')
  // Each of these stays for a reason: a null value, no value, two names that the pattern doesn't
  // accept, and an inherited member.
  const unfilled = '${none} ${other} ${a-b} ${1a} ${toString}'
  expect(translate(unfilled, values)).toBe(unfilled)
  expect(translate('${n}')).toBe('${n}')
})

// An array is refused even if it holds a dictionary. The text then comes back whole, with its
// placeholder unfilled despite the value given.
test.each([[null], [[{ Sheet: { 'en-US': 'Page' } }]], ['Sheet'], [3]])('%j is no dictionary', dictionary => {
  expect(makeStringTranslator(dictionary)('Sheet ${n}', { n: 2 })).toBe('Sheet ${n}')
})

test('languages without a translation of their own show English names, not keys', () => {
  expect(makeViewerStringTranslator('de-DE')('Main Topic ${index}', { index: 3 })).toBe('Hauptthema 3')
  // Hong Kong shares the column of traditional Chinese with Taiwan.
  expect(makeViewerStringTranslator('zh-HK')('Legend')).toBe('圖例')
  expect(makeViewerStringTranslator('kk')('Main Topic ${index}', { index: 3 })).toBe('Main Topic 3')
})

test('every text that maps ask for is translated', () => {
  const source = fileURLToPath(new URL('../../', import.meta.url))
  const files = readdirSync(source, { recursive: true, encoding: 'utf8' }).filter(name => /(?<!\.test)\.ts$/.test(name))
  // Finds only keys written as single-quoted literals right after the bracket. A key from a
  // variable or in other quotes goes unchecked.
  const asked = files.flatMap(name => [...readFileSync(source + name, 'utf8').matchAll(/\$T\('(.+?)'/g)])
  const texts = new Set(asked.map(([, text]) => text))
  // Shows that the search still finds calls; with no matches the next check would pass without
  // testing anything.
  expect(texts).toContain('Legend')
  expect([...texts].filter(text => !Object.hasOwn(viewerTexts, text ?? ''))).toEqual([])
})
