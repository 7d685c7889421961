/*
 * Deflates an empty drawing of 900 by 600 at scale 2 while a spy watches the page's Worker
 * constructor, and expects 1800 by 1200 pixels without a single call of it.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { deflatePixels } from './deflatedPixels'

it('starts no worker for a small picture: that takes longer than to compress it', async () => {
  const startWorker = vi.spyOn(window, 'Worker')
  onTestFinished(() => startWorker.mockRestore())
  const contents = { x: 0, y: 0, width: 900, height: 600 }
  const draw = async () => '<svg xmlns="http://www.w3.org/2000/svg" width="900" height="600"/>'
  const { width, height } = await deflatePixels([[{ draw, contents }]], 2, 'rgb')
  expect([width, height, startWorker.mock.calls]).toEqual([1800, 1200, []])
})
