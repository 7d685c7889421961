import { element } from '../shell/elements'

export interface DateField {
  readonly input: HTMLInputElement
  /** Shows a date and the limits of what may be chosen, all as "2027-03-01"; but not while another is being typed. */
  show(dates: Readonly<Record<'value' | 'min' | 'max', string>>): void
}

/**
 * Typing reports a date at every figure. `onChange` gets it, or the empty text, once the person has done, and one that is
 * picked at once.
 */
export function makeDateField(onChange: (date: string) => void): DateField {
  const input = element('input', { type: 'date' })
  let isTyping = false
  let isChanged = false
  function complete(): void {
    if (!isChanged) return
    isChanged = false
    if (input.checkValidity()) onChange(input.value)
    else input.value = input.defaultValue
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
  return {
    input,
    show({ value, min, max }) {
      if (isChanged) return
      // A field that is set starts over with what is being typed, also if it gets what it has.
      const texts = { min, max, defaultValue: value, value }
      for (const key of ['min', 'max', 'defaultValue', 'value'] as const) {
        if (input[key] !== texts[key]) input[key] = texts[key]
      }
    },
  }
}
