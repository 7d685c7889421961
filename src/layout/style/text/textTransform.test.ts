/*
 * Checks the case changes of a title, on a plain string and on one cut into spans.
 */
import { expect, test } from 'vitest'
import { applyTextTransform, transformTextSpans } from './textTransform'

// Neither ß nor a bracket begins a word here, so the a after it gets the capital; a digit does, so
// 3D becomes 3d.
test.each([
  ['hello-WORLD', 'Hello-world'],
  ['(abc) École éCOLE', '(Abc) École École'],
  ['ßa 3D _x', 'ßA 3d _x'],
])('capitalizes %s', (text, expected) => {
  expect(applyTextTransform(text, 'capitalize')).toBe(expected)
})

test.each([
  ['uppercase', ['ab', 'cd'], ['AB', 'CD']],
  ['uppercase', ['Straße', ' nach ', 'Gießen'], ['STRASSE', ' NACH ', 'GIESSEN']],
  ['lowercase', ['İS', 'TANBUL'], ['i̇s', 'tanbul']],
  // The second span continues the word of the first.
  ['capitalize', ['he', 'LLO wor', 'ld'], ['He', 'llo Wor', 'ld']],
  ['uppercase', ['', 'a', ''], ['', 'A', '']],
] as const)('%s cuts %j into %j', (transform, texts, expected) => {
  // The index as font size shows that the other fields of a span survive.
  const spans = texts.map((text, index) => ({ text, titleTextFontSize: index }))
  expect(transformTextSpans(spans, transform)).toEqual(
    expected.map((text, index) => ({ text, titleTextFontSize: index })),
  )
})
