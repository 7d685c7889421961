/** The class of an element, followed by those of its states that hold. */
export function classNames(base: string, states: Readonly<Record<string, boolean>>): string {
  return [base, ...Object.keys(states).filter(name => states[name])].join(' ')
}

export const px = (length: number): string => `${length}px`
