import { element } from '../shell/elements'

type Dates = Readonly<Record<'value' | 'min' | 'max', string>>

export interface DateField {
  readonly input: HTMLInputElement
  /** Shows a date and the limits of what may be chosen, all as "2027-03-01"; but not while another is being typed. */
  show(dates: Dates): void
}

/**
 * Typing reports a date at every figure. `onChange` gets it, or the empty text, once the person has done, and one that is
 * picked at once.
 */
export function makeDateField(onChange: (date: string) => void): DateField {
  const input = element('input', { type: 'date' })
  let isTyping = false
  let isChanged = false
  let reported: Dates = { value: '', min: '', max: '' }
  function showReported(): void {
    // A field that is set starts over with what is being typed, also if it gets what it has.
    for (const key of ['min', 'max', 'value'] as const) {
      if (input[key] !== reported[key]) input[key] = reported[key]
    }
  }
  function complete(): void {
    if (!isChanged) return
    isChanged = false
    if (input.checkValidity()) onChange(input.value)
    else showReported()
  }
  input.onpointerdown = () => {
    isTyping = false
  }
  input.onkeydown = ({ key }) => {
    isTyping = /^(\d|Backspace|Delete|Arrow.*)$/.test(key)
    if (key === 'Enter') complete()
  }
  input.onchange = () => {
    isChanged = true
    if (!isTyping) complete()
  }
  input.onblur = complete
  // After Tab the browser doesn't blur it before the map selects what is pressed there.
  document.addEventListener('mousedown', ({ target }) => target !== input && complete())
  return {
    input,
    show(dates) {
      reported = dates
      if (!isChanged) showReported()
    },
  }
}
