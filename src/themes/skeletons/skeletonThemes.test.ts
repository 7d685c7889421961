/*
 * Holds the built-in skeletons to rules that span all of them: which are offered and in what
 * order, that each gives a topic class the same set of traits, and that no two look the same. The
 * groups and their full records are fetched once, and the tests share them.
 */
import { expect, test } from 'vitest'
import { getSkeletonThemeDataById, getSkeletonThemeGroups } from '../builtinThemes'
import { THEME_CLASS_KEYS } from '../themeRecords'

const groups = getSkeletonThemeGroups()
/**
 * An id without a record would drop out here unnoticed, which is why the tests below count to 60.
 */
const themes = groups.flatMap(({ items }) => items.flatMap(({ id }) => getSkeletonThemeDataById(id) ?? []))

test('the offered skeletons, hand-drawn ones as h', () => {
  const patterns = groups.map(({ id, items }) => [id, items.map(item => item.pattern.at(0)).join('')])
  expect(Object.fromEntries(patterns)).toEqual({
    'Mind Map': 'ssssshssshhh',
    'Logic Chart': 'sssssshhh',
    'Brace Map': 'sssssh',
    'Org Chart': 'sssssh',
    'Tree Chart': 'sssssh',
    Timeline: 'sssssh',
    Fishbone: 'ssh',
    'Tree Table': 'ssh',
    Matrix: 'sss',
    Grid: 'sssshs',
  })
  expect(new Set(themes.map(theme => theme.id)).size).toBe(60)
})

// A sheet keeps the values of its former skeleton that the new one doesn't replace.
test.each(THEME_CLASS_KEYS)('all skeletons give %s the same traits', name => {
  const traits = themes.map(({ theme }) =>
    Object.keys(theme[name] ?? {})
      .sort()
      .join(' '),
  )
  expect([...new Set(traits)]).toHaveLength(1)
})

test('no two skeletons look alike', () => {
  const forms = themes.map(({ theme, structureStyle }) => JSON.stringify([theme, structureStyle]))
  expect(new Set(forms).size).toBe(60)
})
