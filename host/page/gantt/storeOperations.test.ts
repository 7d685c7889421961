/*
 * Runs sendPatches against a fake editor whose selection stays as it was when the missing task is
 * to be selected.
 */
import { expect, test } from 'vitest'
import type { EditorConnection } from '../connection'
import { sendPatches } from './storeOperations'

test('what the chart changed of a task that is gone by now changes no other task', () => {
  let selected = 'other'
  const progressById = new Map<string, unknown>()
  const editor = {
    send(name: string, { id, progress }: { id: string; progress: number }) {
      if (name === 'ChangeTopicsTaskInfo') progressById.set(selected, progress)
      else if (id !== 'gone') selected = id
    },
    last: () => ({ ids: [selected] }),
  } as unknown as EditorConnection
  sendPatches(
    editor,
    new Map([
      ['there', { progress: 0.1 }],
      ['gone', { progress: 0.2 }],
    ]),
  )
  // 'there' is still selected when the turn of 'gone' comes, so a patch sent regardless would turn
  // its 0.1 into 0.2.
  expect([...progressById]).toEqual([['there', 0.1]])
})
