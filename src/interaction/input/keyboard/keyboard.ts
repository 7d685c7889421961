import type { EditRequest } from '../../../editing/context/editRequest'
import type { EventInterpreter } from '../eventInterpretation'
import { followFocus } from './focus'
import { interpretCanvasKeyDown, type TextInputKeyOptions } from './keyMaps'
import { makeModifierMemory } from './modifierMemory'
import { interpretTyping } from './typing'

export type KeyboardInterpreterOptions = TextInputKeyOptions & {
  /** The canvas keeps the focus while no title is edited. Otherwise the text input that waits for a key has it. */
  readonly preventAutoFocusInputElement?: boolean
}

/** Arrows and Escape on the canvas, and all that is typed, deleted, pasted and composed in a title. */
export function makeKeyboardInterpreter(options: KeyboardInterpreterOptions = {}): EventInterpreter {
  return context => {
    const { viewport, observeEvents, onEditRequest, textInputManager } = context
    if (!onEditRequest) return () => {}
    const emit = (request: EditRequest) => onEditRequest(request)
    const modifiers = makeModifierMemory(() => Date.now())
    const stops = [
      ...followFocus(context, options.preventAutoFocusInputElement === true),
      // The keys of the text input pass here too, on their way down.
      observeEvents(viewport, ['keydown', 'keyup'], modifiers.note, { capture: true }),
      observeEvents(viewport, ['blur'], modifiers.clear, { capture: true }),
      observeEvents(
        viewport,
        ['keydown'],
        event => {
          if (!textInputManager?.isActive()) interpretCanvasKeyDown(event, emit)
        },
        { capture: true },
      ),
      ...(textInputManager ? interpretTyping(context, { textInputManager, emit, modifiers, options }) : []),
    ]
    return () => {
      for (const stop of stops) stop()
    }
  }
}
