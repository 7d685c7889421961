/**
 * Answers the function that shows a value in a field. The page reports all values after any change of the map, also a
 * colleague's: what is half typed outlasts that. If it doesn't count in the end, the newest value shows.
 */
export function showingIn(input: HTMLInputElement): (value: string) => void {
  let reported = input.value
  let isBeingTyped = false
  function show(): void {
    isBeingTyped = false
    if (input.value === reported) return
    input.value = reported
    // Who has selected the number to type another one would add to the new one.
    if (document.activeElement === input) input.select()
  }
  input.addEventListener('input', () => (isBeingTyped = true), true)
  input.addEventListener('change', () => (isBeingTyped = !input.checkValidity()), true)
  input.addEventListener('blur', () => isBeingTyped && show(), true)
  return value => {
    reported = value
    // A field that goes together with its topic may not hear that it loses the keys.
    if (!isBeingTyped || document.activeElement !== input) show()
  }
}
