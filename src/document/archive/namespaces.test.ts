/*
 * Checks that isSlowByNamespaces judges by how many elements stand where many namespaces are in
 * force, not by either number alone or by the length of the text.
 */
import { expect, test } from 'vitest'
import { isSlowByNamespaces } from './namespaces'

const namespaces = (count: number) => Array.from({ length: count }, (_, n) => `xmlns:n${n}="u"`).join(' ')
const elements = '<g/>'.repeat(20_000)

test.each([
  ['in one element', `<g ${namespaces(300)}>${elements}</g>`],
  ['of many levels', `${'<g xmlns="u">'.repeat(300)}${elements}`],
  [
    'behind what looks like tags',
    `<g ${namespaces(300)} a=">"><!--</g><a "--><![CDATA[</g>]]>${elements}<!--">--></g>`,
  ],
  ['that hold for all elements', `<!DOCTYPE a [<!--'--><!ATTLIST g ${namespaces(300)}>]><a>${elements}</a>`],
])('thousands of elements in hundreds of namespaces %s are slow', (_, xml) => {
  expect(isSlowByNamespaces(xml)).toBe(true)
})

// In the first case each element closes before the next one opens, so the declarations of all
// 200,000 never pile up.
test.each([
  ['elements that each declare their own', '<g xmlns="u" xmlns:a="u"></g>'.repeat(200_000)],
  ['a few namespaces around many elements', `<g ${namespaces(60)}>${elements}</g>`],
  ['quotes that are no tags', `<g ${namespaces(60)}>${'<""'.repeat(200_000)}`],
  ['a tag of megabytes', `<g ${namespaces(60)}><a ${' '.repeat(1e7)}/></g>`],
])('%s are not, and are looked through at once', (_, xml) => {
  expect(isSlowByNamespaces(xml)).toBe(false)
})
