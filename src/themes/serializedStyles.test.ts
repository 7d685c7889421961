/*
 * Covers the way from serialized style properties to the flat form: what is converted, what is
 * refused and what counts as having no properties.
 */
import { expect, test } from 'vitest'
import { themeStyleFromProperties } from './serializedStyles'

// Unknown keys are dropped and numbers become text. The callout shape is read after the plain one,
// so ellipse replaces rect; a shape without the callout prefix passes unchanged.
test.each([
  [
    { 'svg:fill': '#ffffff', 'line-width': 2, 'fo:font-weight': 700, 'global_line-width': true, unknown: 1 },
    { fillColor: '#ffffff', lineWidth: '2', fontWeight: '700', globalLineWidthDisabled: true },
  ],
  [
    {
      'shape-class': 'org.korva.topicShape.rect',
      'callout-shape-class': 'org.korva.calloutTopicShape.balloon.ellipse',
    },
    { shapeClass: 'org.korva.topicShape.ellipse' },
  ],
  [{ 'callout-shape-class': 'org.korva.topicShape.star' }, { shapeClass: 'org.korva.topicShape.star' }],
])('properties %j', (properties, style) => {
  expect(themeStyleFromProperties({ id: 'a', properties })).toEqual(style)
})

// A number passes only for numeric keys: line-width takes 2, svg:opacity refuses 1.
test.each([
  [{ properties: { 'fo:color': null } }, 'Not a JSON string: null'],
  [{ properties: { 'svg:opacity': 1 } }, 'Not a JSON string: 1'],
  [{ properties: { 'global_line-width': 'true' } }, 'Not a boolean: "true"'],
  [{ properties: [1] }, 'Not a JSON object: [1]'],
  [[], 'Not a JSON object: []'],
])('malformed style %j', (style, message) => {
  expect(() => themeStyleFromProperties(style)).toThrow(new Error(message))
})

test.each([null, undefined, 'text', { fillColor: '#ffffff' }])('%j has no properties', style => {
  expect(themeStyleFromProperties(style)).toBeNull()
})
