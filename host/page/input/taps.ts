import type { Point } from '../../../src/basics/geometry/point'
import type { EditorConnection } from '../connection'
import { type MenuGroup, showMenu } from '../shell/menus'

/** Taps the map as the mouse does, at a point of the editor's window. */
export function tapMap(editor: EditorConnection, { x, y }: Point): void {
  const tap = { pointerType: 'mouse', clientX: x, clientY: y, bubbles: true }
  editor.send('OnTouch', { ...tap, name: 'pointerdown', buttons: 1 })
  editor.send('OnTouch', { ...tap, name: 'pointerup' })
}

/** In the editor's window; a menu leaves free what lies within the height below the point. */
export type TappedPlace = Point & { readonly height?: number }

/**
 * Answers the function that shows a menu beside what was tapped. The page tells of a tap only when it knows that no second
 * one follows, and that may be at the next press: then no menu shows. It would come under the finger, which would choose
 * one of its items.
 */
export function menusBesideTaps(editor: EditorConnection): (groups: readonly MenuGroup[], place: TappedPlace) => void {
  let hasGoneOn = false
  const notePointer = ({ isTrusted, type }: Event) => {
    if (isTrusted) hasGoneOn = type === 'pointerdown'
  }
  editor.beforeScripts(page => {
    page.addEventListener('pointerdown', notePointer, true)
    page.addEventListener('pointerup', notePointer, true)
  })
  addEventListener('pointerdown', notePointer, true)
  return (groups, { x, y, height = 0 }) => {
    if (hasGoneOn) return
    const frame = editor.frame.getBoundingClientRect()
    showMenu(groups, { x: frame.x + x, y: frame.y + y + height + 8, orAbove: frame.y + y - 8 })
  }
}
