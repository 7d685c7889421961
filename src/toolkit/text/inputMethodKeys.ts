/**
 * Whether an input method has taken the key, as to confirm or to cancel what it has composed, and nothing else is to
 * come of it. Apple's web views tell of the key that ends a composition only after that end, with the code 229.
 *
 * In Korean such a key is also meant for the text. For a bare Enter a "beforeinput" then follows; Tab and keys with a
 * modifier never belong to the input method alone.
 *
 * Some leave Tab alone while they compose. Unanswered, it would take the focus out of the page.
 */
export function isKeyOfInputMethod(event: KeyboardEvent): boolean {
  const isTaken = event.keyCode === 229
  if (event.key === 'Tab') return isTaken && event.isComposing
  return event.isComposing || (isTaken && !(event.shiftKey || event.ctrlKey || event.metaKey))
}
