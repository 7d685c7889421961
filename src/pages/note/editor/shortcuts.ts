import { latinKeyOf } from '../../../toolkit/text/latinKeys'
import type { TextStyle } from '../document/schema'

export const ActionNames = {
  ToggleStyleAttribute: 'ToggleStyleAttribute',
  SetStyleAttribute: 'SetStyleAttribute',
  RemoveStyleAttribute: 'RemoveStyleAttribute',
  Undo: 'Undo',
  Redo: 'Redo',
  CleanContent: 'CleanContent',
  Reset: 'Reset',
} as const

export interface Shortcut {
  /** Blanks and case don't count. "Ctrl" is also the Meta key. */
  readonly key: string
  readonly action: keyof typeof ActionNames
  readonly style?: TextStyle
}

export const defaultShortcuts: readonly Shortcut[] = [
  { key: 'Ctrl + Z', action: 'Undo' },
  { key: 'Ctrl + Shift + Z', action: 'Redo' },
  { key: 'Ctrl + I', action: 'ToggleStyleAttribute', style: 'italic' },
  { key: 'Ctrl + B', action: 'ToggleStyleAttribute', style: 'bold' },
]

export function shortcutFor(event: KeyboardEvent, shortcuts: readonly Shortcut[]): Shortcut | null {
  const name = latinKeyOf(event).toLowerCase()
  const parts = [
    (event.ctrlKey || event.metaKey) && 'ctrl',
    event.altKey && 'alt',
    event.shiftKey && 'shift',
    name !== 'control' && name !== 'shift' && name,
  ]
  const combination = parts.filter(Boolean).join('+')
  return shortcuts.find(({ key }) => key.replaceAll(' ', '').toLowerCase() === combination) ?? null
}

const browserShortcutCodes = new Set(['KeyB', 'KeyI', 'KeyK', 'KeyZ'])

/** Whether the browser would do something of its own with the key, which it must not in a note. */
export function isBrowserShortcut({ ctrlKey, metaKey, code }: KeyboardEvent): boolean {
  return (ctrlKey || metaKey) && browserShortcutCodes.has(code)
}
