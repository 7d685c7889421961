/*
 * Feeds `asShown` a preformatted text of 130,000 lines and expects a break for each line end.
 */
import { expect, test } from 'vitest'
import { asShown } from './pastedHTML'

test('a long log keeps all its lines', () => {
  const html = asShown(`<pre>${'a\n'.repeat(130_000)}</pre>`)
  expect(html === `<pre>${'a<br>'.repeat(130_000)}</pre>`).toBe(true)
})
