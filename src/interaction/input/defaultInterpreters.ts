/*
 * Puts together the interpreters that startInterpretingEvents falls back on when its options name
 * none.
 */
import { makeExternalDragDropInterpreter } from '../drops/dropInterpreter'
import { makeViewportBrowsingInterpreter } from './browsing'
import type { EventInterpreter } from './eventInterpretation'
import { makeKeyboardInterpreter } from './keyboard/keyboard'
import { makeMouseInterpreter } from './mouse'
import { makeTouchInterpreter } from './touch/touch'

/** What a viewport listens with when its maker names nothing. */
export function makeDefaultEventInterpreters(): readonly EventInterpreter[] {
  // Interpretation starts and stops them in this order. Each call makes new ones, so two viewports
  // share no interpreter.
  return [
    makeViewportBrowsingInterpreter(),
    makeKeyboardInterpreter(),
    makeExternalDragDropInterpreter(),
    makeMouseInterpreter(),
    makeTouchInterpreter(),
  ]
}
