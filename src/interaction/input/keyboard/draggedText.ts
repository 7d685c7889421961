import type { TextLocation, TextRange } from '../../../toolkit/text/textRange'
import type { InterpreterContext } from '../eventInterpretation'
import { showAndReportText, type Typing } from './keyMaps'

export interface DraggedTextMover {
  /** To be told of each "beforeinput" outside a composition. Answers whether it belongs to such a move. */
  interpretInput(event: InputEvent): boolean
  readonly stops: readonly (() => void)[]
}

/**
 * Moves selected text that is dragged to another place in its title. The browser asks twice, for the removal and for the
 * insertion; an element that was redrawn in between would have lost the place to insert at.
 */
export function makeDraggedTextMover(
  { observeEvents, schedule }: InterpreterContext,
  typing: Typing,
): DraggedTextMover {
  const { textInputManager } = typing
  const { container, editor } = textInputManager
  let dropLocation: TextLocation | null = null
  let removedRange: TextRange | null = null

  return {
    interpretInput(event) {
      const { inputType } = event
      if (inputType === 'deleteByDrag') removedRange = textInputManager.rangeOfDOMSelection()
      else if (inputType !== 'insertFromDrop' || !removedRange || !dropLocation) return false
      else {
        editor.moveText(removedRange, dropLocation)
        showAndReportText(typing)
      }
      event.preventDefault()
      return true
    },
    stops: [
      observeEvents(container, ['drop'], ({ clientX, clientY }) => {
        // Not all web views move the selection there before they ask.
        dropLocation = textInputManager.locationAtPoint({ x: clientX, y: clientY })
        // Both questions come in the turn of the drop.
        schedule(() => {
          dropLocation = null
          removedRange = null
        })
      }),
    ],
  }
}
