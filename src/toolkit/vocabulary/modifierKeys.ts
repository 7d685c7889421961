/** The keys held down with a pointer or key event; `ctrl` stands for the platform's command key. */
export interface ModifierKeys {
  readonly ctrl: boolean
  readonly shift: boolean
  readonly alt: boolean
}

export function emptyModifierKeys(): ModifierKeys {
  return { ctrl: false, shift: false, alt: false }
}
