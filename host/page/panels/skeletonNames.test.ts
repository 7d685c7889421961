/*
 * Compares the number of distinct names with the number of items in each group, so a repeated name
 * shows as a shortfall.
 */
import { expect, test } from 'vitest'
import { getSkeletonThemeGroups } from '../../../src/themes/builtinThemes'
import { skeletonNames } from './skeletonNames'

test('every skeleton that the page lists has a name of its own', () => {
  for (const { name, items } of getSkeletonThemeGroups()) {
    expect([name, new Set(skeletonNames[name]).size]).toEqual([name, items.length])
  }
})
