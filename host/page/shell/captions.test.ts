/*
 * Looks up a caption for each registered structure; the second check fails if the list is empty,
 * which the first would let pass.
 */
import { expect, test } from 'vitest'
import { makeDefaultLayoutExtensions } from '../../../src/plugins/defaultLayoutExtensions'
import { findCaption } from './captions'

test('every structure that is offered has a name', () => {
  const offered = makeDefaultLayoutExtensions().registeredTopicStructureClasses ?? []
  expect(offered.filter(id => findCaption(id) === null)).toEqual([])
  expect(findCaption(offered[0] ?? '')).not.toBeNull()
})
