/**
 * Whether an input method has taken the key, as to confirm or to cancel what it has composed, and nothing else is to
 * come of it. Apple's web views tell of the key that ends a composition only after that end, with the code 229.
 *
 * In Korean such a key is also meant for the text. For a bare Enter a "beforeinput" then follows; Tab and keys with a
 * modifier never belong to the input method alone.
 */
export function isKeyOfInputMethod(event: KeyboardEvent): boolean {
  const hasModifier = event.shiftKey || event.ctrlKey || event.metaKey
  return event.isComposing || (event.keyCode === 229 && event.key !== 'Tab' && !hasModifier)
}
