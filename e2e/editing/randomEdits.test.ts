/*
 * Edits a map at random in one page, opens the resulting content in a second page and expects both
 * to draw the same. This shows whether drawing after many small changes agrees with drawing from
 * scratch. The two hosts must stay apart, since the second may know nothing but the content.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { seededRandom } from '../../samples/generated'
import { DefaultMetadata } from '../../src/document/content/documentTexts'
import { type OpenHost, openHost } from '../openHost'
import { showMap, topic } from '../typing/typingHost'
import { drawingOf, editAtRandom } from './randomEditing'

let edited: OpenHost
let opened: OpenHost
beforeAll(async () => {
  const hosts = await Promise.all([openHost(), openHost()])
  edited = hosts[0]
  opened = hosts[1]
})
afterAll(() => Promise.all([edited.close(), opened.close()]))

/** What only one of the two pages draws, or in another place. */
async function differences(): Promise<readonly string[]> {
  // Lines are compared by place, so one missing view also reports those that follow it.
  const [drawn, expected] = await Promise.all([drawingOf(edited), drawingOf(opened)])
  return [
    ...drawn.filter((line, index) => line !== expected[index]).map(line => `edited: ${line}`),
    ...expected.filter((line, index) => line !== drawn[index]).map(line => `opened: ${line}`),
  ]
}

test('a map looks after random edits as it does when it is opened', async () => {
  await Promise.all([edited.open('samples/plain'), opened.open('samples/plain')])
  // `branch('a', 3)` holds the topics a0, a1 and a2.
  const branch = (id: string, count: number) => topic(id, ...Array.from({ length: count }, (_, at) => topic(id + at)))
  await showMap(edited, topic('root', branch('a', 3), branch('b', 2), branch('c', 0), branch('d', 2)))
  const edits = await editAtRandom(edited, seededRandom(3), 25)

  // The page tells the host of its last change a little later.
  await edited.editor().evaluate(() => new Promise(resolve => setTimeout(resolve, 200)))
  const content = await edited.content()
  await opened.forgetEvents()
  await opened.send('Init', { sheets: content, metadata: DefaultMetadata })
  await opened.shown()
  // Polled because either page may still be settling; on failure the message lists the edits that
  // led there.
  await expect.poll(differences, { message: edits.join('\n') }).toEqual([])
  expect([...edited.errors, ...opened.errors]).toEqual([])
})
