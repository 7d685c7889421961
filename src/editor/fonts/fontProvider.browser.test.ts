import { expect, test, vi } from 'vitest'
import { makePirokFontLoader } from './fontProvider'

test('who measures texts waits for every font that the host may have, and for no other', async () => {
  const load = makePirokFontLoader()
  const arrived: string[] = []
  for (const family of ['Lumenhand Slab', 'Droid Serif', 'Helvetica']) {
    load({ family, weight: 400, italic: false })(() => arrived.push(family))
  }
  expect(arrived).toEqual(['Helvetica'])
  await vi.waitFor(() => expect(arrived).toHaveLength(3))
})
