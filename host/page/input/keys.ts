import type { CommandName } from '../../../src/editor/commands/commandTable'
import { saveMap } from '../files'
import type { Host } from '../host'
import { guarded } from '../shell/messages'
import { followTitleEditing, titleInputOf } from './focus'
import { isReadOnly } from './modes'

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
    } else if (isCharacter(event) && !editor.last('UpdateDisabledActions')?.includes('EnableMultiSelect')) {
      // The key goes on, lands in the input that waits over the selected title, and starts the edit there.
      titleInputOf(editor)?.focus({ preventScroll: true })
    }
  }

  editor.beforeScripts(page => page.addEventListener('keydown', hear, true))
  // Lists, switches, pickers and the chart have no use for these keys; a text undoes its own typing.
  window.addEventListener('keydown', event => {
    const isInText = event.target instanceof Element && event.target.matches(texts)
    const isForMap = (isInText ? /^Ctrl\+s$/ : /^Ctrl\+(s|z|y|Shift\+z)$/).test(keysOf(event))
    if (isForMap && !document.querySelector('dialog[open]')) hear(event)
  })
}

/** A side page's frame too: it hands its keys on. */
const texts = 'textarea, input:not([type]), [type=text], [type=number], [contenteditable], iframe'

function take(event: KeyboardEvent): void {
  event.preventDefault()
  event.stopImmediatePropagation()
}

function keysOf({ key, ctrlKey, metaKey, altKey, shiftKey }: KeyboardEvent): string {
  const [command, other] = /^mac/i.test(navigator.platform) ? [metaKey, ctrlKey] : [ctrlKey, metaKey]
  const modifiers = [command && 'Ctrl', other && 'Other', altKey && 'Alt', shiftKey && 'Shift']
  return [...modifiers.filter(Boolean), key.length === 1 ? key.toLowerCase() : key].join('+')
}

/** Also a dead key, and the first key of an input method. AltGr is reported as Ctrl and Alt on some systems. */
function isCharacter({ key, ctrlKey, metaKey, altKey }: KeyboardEvent): boolean {
  const isChord = metaKey || (ctrlKey && !altKey)
  return !isChord && ([...key].length === 1 || key === 'Dead' || key === 'Process')
}
