/*
 * Runs the rehearsal in a browser and checks what it drew and left behind.
 */
import { expect, test } from 'vitest'
import { rehearseOpening } from './rehearsal'

test('a whole map is drawn, and nothing stays in the page', async () => {
  const page = document.body.innerHTML
  const drawing = await rehearseOpening()
  // Three branches on three levels: 1 + 3 + 9 + 27 = 40 titles.
  expect(drawing.textContent?.match(/topic(-\d)*/g)).toHaveLength(40)
  expect(document.body.innerHTML).toBe(page)
})
