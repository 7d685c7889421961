/*
 * Builds pointer requests from browser events, with the modifier keys of the event unless the
 * caller hands over others, as for a click that is reported late.
 */
import type { Point } from '../../basics/geometry/point'
import type { PointerRequest, PointerType } from '../../editing/context/editRequest'
import type { ModifierKeys } from '../../toolkit/vocabulary/modifierKeys'

export function pointerRequestOf(
  kind: PointerRequest['kind'],
  event: PointerEvent,
  { x, y }: Point,
  { ctrl, shift, alt }: ModifierKeys = translatedModifierKeysOfEvent(event),
): PointerRequest {
  return { kind, pointerType: pointerTypeOf(event), x, y, ctrl, shift, alt }
}

function pointerTypeOf({ pointerType }: PointerEvent): PointerType {
  return pointerType === 'touch' || pointerType === 'pen' ? pointerType : 'mouse'
}

/** `ctrl` stands for the Meta key as well. With `isControlKeyOnItsOwn`, a held Control key never counts as the chord. */
export function translatedModifierKeysOfEvent(
  { ctrlKey, metaKey, shiftKey, altKey }: MouseEvent | KeyboardEvent,
  isControlKeyOnItsOwn = false,
): ModifierKeys {
  // Control wins over Meta when it stands on its own: both held give false, Meta alone gives true.
  return { ctrl: isControlKeyOnItsOwn && ctrlKey ? false : metaKey || ctrlKey, shift: shiftKey, alt: altKey }
}
