import type { Point } from '../../../src/basics/geometry/point'
import type { EditorConnection } from '../connection'

/** Taps the map as the mouse does, at a point of the editor's window. */
export function tapMap(editor: EditorConnection, { x, y }: Point): void {
  const tap = { pointerType: 'mouse', clientX: x, clientY: y, bubbles: true }
  editor.send('OnTouch', { ...tap, name: 'pointerdown', buttons: 1 })
  editor.send('OnTouch', { ...tap, name: 'pointerup' })
}
