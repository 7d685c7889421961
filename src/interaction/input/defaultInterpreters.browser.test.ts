/*
 * Checks in a real browser that the default interpreters turn a key, a mouse press and a touch
 * into edit requests.
 */
import { expect, test } from 'vitest'
import { startInput } from './inputSteps.fixture'

test('a viewport whose maker names no interpreters hears keys, the mouse and fingers', () => {
  const kinds: string[] = []
  // The undefined entry overrides the fixture's own interpreter list, so that the default
  // parameter of startInterpretingEvents takes effect.
  const { viewport } = startInput(() => () => {}, {
    eventInterpreters: undefined,
    onEditRequest: request => kinds.push('pointerType' in request ? request.pointerType : request.kind),
  })
  viewport.dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowUp' }))
  for (const pointerType of ['mouse', 'touch']) {
    viewport.dispatchEvent(new PointerEvent('pointerdown', { pointerType, buttons: 1, bubbles: true }))
    viewport.dispatchEvent(new PointerEvent('pointerup', { pointerType, bubbles: true }))
  }
  expect([...new Set(kinds)]).toEqual(expect.arrayContaining(['moveUp', 'mouse', 'touch']))
})
