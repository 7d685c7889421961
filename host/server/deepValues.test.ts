import { OutgoingMessage } from '@hocuspocus/server'
import { expect, test } from 'vitest'
import * as Y from 'yjs'
import { bringsDeepValue } from './deepValues'

test.each([
  [2, false],
  [1000, true],
])('a value of %i levels in a message is too deep: %s', (levels, isTooDeep) => {
  const document = new Y.Doc()
  const value = Array.from({ length: levels }).reduce<object>(inner => ({ inner }), {})
  document.getMap('metadata').set('key', value)
  const message = new OutgoingMessage('doc.id').createSyncMessage().writeUpdate(Y.encodeStateAsUpdate(document))
  expect(bringsDeepValue(message.toUint8Array())).toBe(isTooDeep)
})
