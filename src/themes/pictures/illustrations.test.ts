/*
 * Tests loading, browsing and searching of illustrations against a fetch that answers from a plain
 * object. The module under test remembers what it loaded, so each test imports a new copy through
 * openPage. Browsing and searching find something only after getPrimaryIllustrationGroups has run
 * on that copy.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

const image = (id: string, more = {}) => ({
  id,
  name: id,
  type: 'image',
  host: 'local',
  thumbnail: `${id}.svg`,
  ...more,
})

/**
 * One group with subgroups, one with pictures only and one without items, so that each shape
 * passes through the same calls.
 */
const served = [
  {
    id: 'animals',
    name: 'Animals',
    type: 'group',
    illustrationsCount: 12,
    tags: ['zoo'],
    items: [
      {
        id: 'pets',
        name: 'Pets',
        type: 'group',
        items: [
          image('far', { host: 'server', thumbnail2x: '2x' }),
          ...['catalogue', 'cat', 'dog', 'CATS', 'fish'].map(id => image(id)),
        ],
      },
      { id: 'wild', name: 'Wild cats', type: 'group', illustrationsCount: 2, items: [image('lion'), image('wildcat')] },
    ],
  },
  { id: 'plants', name: 'Plants', type: 'group', items: [image('tree', { tags: ['Catalpa'] }), image('moss')] },
  { id: 'empty', name: 'Empty', type: 'group' },
]

/** A page of its own: what was loaded stays with the page. */
async function openPage(answers: Readonly<Record<string, unknown>>) {
  // Must come before the import, which would otherwise return the cached module with the content
  // of an earlier test.
  vi.resetModules()
  // An address without an answer gets a 404, which the loader treats as a failure.
  vi.stubGlobal('fetch', async (address: string) =>
    address in answers ? Response.json(answers[address]) : new Response('', { status: 404 }),
  )
  return import('./illustrations')
}
const host = {
  '/illustrations/illustrations.json': served,
  '/illustrations/i18n.json': { Plants: { 'en-US': 'Flora' } },
}

beforeEach(() => vi.spyOn(console, 'error').mockImplementation(() => {}))
afterEach(() => {
  // Restoring mocks doesn't bring back a stubbed global, hence the second call.
  vi.restoreAllMocks()
  vi.unstubAllGlobals()
})

test('groups show a few local pictures, those with groups from the first one', async () => {
  const page = await openPage(host)
  expect(page.searchIllustrationGroups('')).toEqual([])
  expect(page.getSecondaryIllustrationGroups('animals')).toBeNull()

  const groups = await page.getPrimaryIllustrationGroups()
  // The server picture is dropped before four are taken, so "catalogue" leads and "fish" falls
  // off. The 12 is the count stated by the group, not a sum.
  expect(
    groups.map(({ name, illustrationsCount, items }) => [name, illustrationsCount, items.map(({ id }) => id)]),
  ).toEqual([
    ['Animals', 12, ['catalogue', 'cat', 'dog', 'CATS']],
    ['Flora', 0, ['tree', 'moss']],
    ['Empty', 0, []],
  ])
  const [pets, wild] = page.getSecondaryIllustrationGroups('animals') ?? []
  expect(pets?.items[0]).toMatchObject({ host: 'server', thumbnail2x: '2x', thumbnail3x: '', hash: '' })
  expect(pets?.items[1]).toMatchObject({ thumbnail2x: 'catalogue.svg', thumbnail3x: 'catalogue.svg' })
  expect(wild).toMatchObject({ id: 'wild', illustrationsCount: 2 })
  expect(page.getSecondaryIllustrationGroups('plants')).toHaveLength(1)
  // Only groups of the top level are looked up, and "pets" lies inside one.
  expect(page.getSecondaryIllustrationGroups('pets')).toBeNull()
  expect(console.error).not.toHaveBeenCalled()
})

// For "CAT" the scores are 3/3 for cat, 3/4 for CATS and 3/9 for catalogue. Pictures below a
// matching group aren't scored, so wildcat follows lion in list order.
test.each([
  // The shorter name is the better match; the lion is there only because its group matches.
  ['CAT', { Animals: ['cat', 'CATS', 'catalogue', 'lion', 'wildcat'], Flora: ['tree'] }],
  ['zoo', { Animals: ['far', 'catalogue', 'cat', 'dog', 'CATS', 'fish', 'lion', 'wildcat'] }],
  ['moss', { Flora: ['moss'] }],
  ['unicorn', {}],
])('a search for %s ranks what it finds', async (pattern, expected) => {
  const page = await openPage(host)
  await page.getPrimaryIllustrationGroups()
  const found = page.searchIllustrationGroups(pattern)
  expect(Object.fromEntries(found.map(({ name, items }) => [name, items.map(({ id }) => id)]))).toEqual(expected)
  // A search replaces the stated count with the number of hits: "zoo" gives 8, not 12.
  for (const { illustrationsCount, items } of found) expect(illustrationsCount).toBe(items.length)
})

test('the pictures of the page stand in for both lists when the host lacks one', async () => {
  // The list itself arrives, but the missing translations make the whole load fail.
  const page = await openPage({ '/illustrations/illustrations.json': served })
  const groups = await page.getPrimaryIllustrationGroups()
  expect(groups.map(({ id }) => id)).toEqual(page.getBuiltinIllustrations().map(({ id }) => id))
  expect(console.error).toHaveBeenCalledWith('Failed to fetch illustrations content: ', expect.any(Error))
})
