import type { CommandName } from '../../../src/editor/commands/commandTable'
import { latinKeyOf } from '../../../src/toolkit/text/latinKeys'
import { saveMap } from '../files/fileMenu'
import type { Host } from '../host'
import { guarded } from '../shell/messages'
import { handInTypedWithoutPress } from './focusBesideMap'
import { isReadOnly, isSelectingSeveral } from './modes'
import { followTitleEditing, titleInputOf } from './titleEditing'

const extending = (direction: string) => ['MultiSelectingTopicsByDirection', { direction }] as const

/** The keys of a native app's menu bar. Ctrl is Cmd on a Mac. The page itself knows only the arrows and Escape. */
const commandsByKeys = new Map<string, readonly [name: CommandName, payload?: object]>([
  ['Tab', ['AddSubTopic']],
  ['Enter', ['AddTopicAfter']],
  ['Shift+Enter', ['AddTopicBefore']],
  ['Delete', ['Delete']],
  ['Backspace', ['Delete']],
  ['F2', ['StartEditingTitle']],
  [' ', ['StartEditingTitle']],
  ['Shift+ArrowUp', extending('up')],
  ['Shift+ArrowDown', extending('down')],
  ['Shift+ArrowLeft', extending('left')],
  ['Shift+ArrowRight', extending('right')],
  ['Ctrl+a', ['SelectAll']],
  ['Ctrl+d', ['Duplicate']],
  ['Ctrl+z', ['Undo']],
  ['Ctrl+y', ['Redo']],
  ['Ctrl+Shift+z', ['Redo']],
  ['Ctrl+c', ['Copy']],
  ['Ctrl+x', ['Cut']],
])

/** Hears the keys before the page does. Inside a title all of them are the page's, except the one that saves. */
export function offerKeys(host: Host): void {
  const { editor } = host
  const isEditingTitle = followTitleEditing(editor)

  function hear(event: KeyboardEvent): void {
    const keys = keysOf(event)
    const command = commandsByKeys.get(keys)
    if (keys === 'Ctrl+s') {
      take(event)
      void guarded(saveMap)(host)
    } else if (isEditingTitle() || event.isComposing || isReadOnly(host)) return
    else if (command) {
      take(event)
      editor.sendAny(...command)
    } else if (isCharacter(event) && !isSelectingSeveral(host)) {
      // The key goes on, lands in the input that waits over the selected title, and starts the edit there.
      titleInputOf(editor)?.focus({ preventScroll: true })
    }
  }

  /**
   * Where nothing was typed into an open title, the last step is what came before it, such as the new topic itself. Who
   * holds the key takes back a typed text, and no more.
   */
  function hearLeftOver(event: KeyboardEvent): void {
    if (keysOf(event) !== 'Ctrl+z' || event.defaultPrevented || event.isComposing || event.repeat) return
    if (!isEditingTitle() || isReadOnly(host)) return
    take(event)
    editor.sendAny('Undo')
  }

  editor.beforeScripts(page => {
    page.addEventListener(
      'keydown',
      // One that comes just when an embedded page has given the focus away was meant for that page.
      event => (event.target as Element).matches('iframe') || hear(event),
      true,
    )
    page.addEventListener('keydown', hearLeftOver)
  })
  window.addEventListener('keydown', event => {
    const { target } = event
    const [, keys] = keysForMap.find(([focused]) => target instanceof Element && target.matches(focused)) ?? []
    if (!keys?.test(keysOf(event)) || document.querySelector('dialog[open]')) return
    // What is typed in a field belongs to what is saved, and to the task that is shown before a step is taken back.
    handInTypedWithoutPress()
    hear(event)
  })
}

/** The keys that are the map's while something beside it has the focus. The first line that fits counts. */
const keysForMap: readonly (readonly [focused: string, keys: RegExp])[] = [
  // A text undoes its own typing. A side page's frame hands its keys on.
  ['textarea, input:not([type]), [type=text], [type=number], [type=search], [contenteditable], iframe', /^Ctrl\+s$/],
  // The chart's selected task is the map's selected topic. A selected cell is none, nor is one whose date is chosen.
  ['#gantt:has(.gantt-grid-row.is-selected)', /^(Ctrl\+([acsxyz]|Shift\+z)|Delete|Backspace)$/],
  // Lists, switches and pickers have no use for these.
  ['input, select', /^Ctrl\+([syz]|Shift\+z)$/],
  // The browser would select the texts of the bars.
  ['*', /^Ctrl\+([asyz]|Shift\+z)$/],
]

function take(event: KeyboardEvent): void {
  event.preventDefault()
  event.stopImmediatePropagation()
}

function keysOf(event: KeyboardEvent): string {
  const { ctrlKey, metaKey, altKey, shiftKey } = event
  const key = latinKeyOf(event)
  const [command, other] = /^mac/i.test(navigator.platform) ? [metaKey, ctrlKey] : [ctrlKey, metaKey]
  const modifiers = [command && 'Ctrl', other && 'Other', altKey && 'Alt', shiftKey && 'Shift']
  return [...modifiers.filter(Boolean), key.length === 1 ? key.toLowerCase() : key].join('+')
}

/** Also a dead key, and the first key of an input method. AltGr is reported as Ctrl and Alt on some systems. */
export function isCharacter({ key, ctrlKey, metaKey, altKey }: KeyboardEvent): boolean {
  const isChord = metaKey || (ctrlKey && !altKey)
  return !isChord && ([...key].length === 1 || key === 'Dead' || key === 'Process')
}
