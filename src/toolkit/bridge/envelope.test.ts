/*
 * Checks that an envelope put together from remembered escaped pieces equals the one made by
 * escaping the whole payload.
 */
import { expect, test } from 'vitest'
import { envelopeOf, joinForHost } from './envelope'

test('a text that was joined from pieces travels as any other does', () => {
  const kept = '{"title":"a \\"word\\"\n$& 🌱\u2028"}'
  // The second list reuses the escaped form of `kept` from the first; the empty list leaves
  // nothing to insert between the envelope's two halves.
  const texts = [['[', kept, ',', kept, ']'], ['[', '"new"', ',', kept, ']'], []]
  for (const pieces of texts) {
    const joined = joinForHost(pieces)
    expect(joined).toBe(pieces.join(''))
    for (const content of [joined, 'another text']) {
      const payload = { content, topicCount: 2 }
      expect(envelopeOf('Update', payload, 'token')).toBe(
        JSON.stringify({ name: 'Update', param: JSON.stringify(payload), token: 'token' }),
      )
    }
  }
})
