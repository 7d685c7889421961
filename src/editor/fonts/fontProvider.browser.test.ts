/*
 * Checks in a real browser that whoever waits for a font is called back, whether its file arrives,
 * is missing or was never declared.
 */
import { expect, test } from 'vitest'
import { declarePageFonts } from './fontCatalogue'
import { makePirokFontLoader } from './fontProvider'

test('who measures texts waits for every font that the host may have, and for no other', async () => {
  const load = makePirokFontLoader()
  const arrived: string[] = []
  for (const family of ['Lumenhand Slab', 'Droid Serif', 'Helvetica']) {
    load({ family, weight: 400, italic: false })(() => arrived.push(family))
  }
  // Helvetica is no page font, so its callback runs within the call. The others wait for a promise
  // of the browser.
  expect(arrived).toEqual(['Helvetica'])
  await expect.poll(() => arrived).toHaveLength(3)
})

test('who waits for a font whose file is missing gets an answer', async () => {
  declarePageFonts(document)
  await new Promise(makePirokFontLoader()({ family: 'Arvo', weight: 700, italic: false }))
  // Declared faces stay `unloaded` until something asks for them, which leaves the one requested
  // here.
  const faces = Array.from(document.fonts).filter(({ status }) => status !== 'unloaded')
  expect(faces).toMatchObject([{ weight: '700', style: 'normal', status: 'error' }])
})
