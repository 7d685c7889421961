export interface HeldModifiers {
  readonly shiftKey: boolean
  readonly ctrlKey: boolean
  readonly metaKey: boolean
}

/** Soft keyboards send a modifier and Enter as two keys that know nothing of each other. */
export interface ModifierMemory {
  /** To be told of every "keydown" and "keyup". */
  note(event: KeyboardEvent): void
  /** Those that went down a moment ago and haven't come up. Reading keeps them for another such moment. */
  read(): HeldModifiers
  clear(): void
}

/** In milliseconds. */
const MEMORY_SPAN = 500

const MODIFIER_OF_KEY = new Map<string, keyof HeldModifiers>([
  ['Shift', 'shiftKey'],
  ['Control', 'ctrlKey'],
  ['Meta', 'metaKey'],
  ['OS', 'metaKey'],
])

export function makeModifierMemory(now: () => number): ModifierMemory {
  const pressTimes = new Map<keyof HeldModifiers, number>()

  function isHeld(modifier: keyof HeldModifiers): boolean {
    const time = pressTimes.get(modifier)
    if (time === undefined || now() - time >= MEMORY_SPAN) return false
    pressTimes.set(modifier, now())
    return true
  }

  return {
    note({ type, key }) {
      const modifier = MODIFIER_OF_KEY.get(key)
      if (!modifier) return
      if (type === 'keydown') pressTimes.set(modifier, now())
      else pressTimes.delete(modifier)
    },
    read: () => ({ shiftKey: isHeld('shiftKey'), ctrlKey: isHeld('ctrlKey'), metaKey: isHeld('metaKey') }),
    clear: () => pressTimes.clear(),
  }
}
