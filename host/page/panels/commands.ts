/*
 * Builds a panel for sending commands by hand and watching events. Events are kept in
 * window.receivedEvents even while the panel is hidden; the rows are only a view of that array,
 * rebuilt at opening and extended while shown.
 */
import type { Message } from '../connection'
import type { Host } from '../host'
import { element } from '../shell/elements'
import { guarded } from '../shell/messages'
import { makePanel, type Panel } from '../shell/sidePanel'
import { commandNames } from './commandNames'

declare global {
  interface Window {
    /** The newest events of the editor page, oldest first, for tests and for a look around. */
    receivedEvents: Message[]
  }
}

const keptEvents = 5000
/** Large ones hold a whole map. */
const [largeSize, keptLargeEvents] = [200_000, 10]
const listedEvents = 200

/** For those who build a host: sends any command, and lists what the page sends. */
export function offerCommands({ editor, menus }: Host): Panel {
  const name = element('input', { placeholder: 'Command', autocomplete: 'off', required: true })
  name.setAttribute('list', 'command-names')
  const names = element('datalist', { id: 'command-names' }, ...commandNames.map(each => new Option(each)))
  const payload = element('textarea', { rows: 3, placeholder: '{ }', spellcheck: false })
  const form = element('form', { className: 'stack' }, name, names, payload, element('button', {}, 'Send'))
  form.onsubmit = guarded((event: Event) => {
    event.preventDefault()
    // An empty payload counts as an empty object. Malformed JSON throws here, before anything is
    // sent.
    editor.sendAny(name.value, JSON.parse(payload.value || '{}'))
  })
  const events = element('div', { className: 'events' })
  const panel = makePanel(
    'Commands and events',
    isShown => {
      // The slice is a copy, so reversing it leaves the kept events oldest first.
      events.replaceChildren(...(isShown ? window.receivedEvents.slice(-listedEvents).reverse().map(rowOf) : []))
    },
    { changesMap: false },
  )
  panel.content.append(form, events)
  menus.View.add(panel.menuItem)

  window.receivedEvents = []
  editor.onAny(message => {
    // Trims in blocks, not at each event: the 10,001st makes the oldest 5,000 go, and 5,001 stay.
    if (window.receivedEvents.push(message) > 2 * keptEvents) window.receivedEvents.splice(0, keptEvents)
    if (message.size > largeSize) forgetOldLargeEvents()
    if (!panel.isShown()) return
    events.prepend(rowOf(message))
    // New rows come in at the top, so the last one is the oldest.
    while (events.children.length > listedEvents) events.lastChild?.remove()
  })
  return panel
}

function forgetOldLargeEvents(): void {
  const large = window.receivedEvents.filter(({ size }) => size > largeSize)
  // Spares the newest ten: of 12 large events the 2 oldest go, of ten or fewer none. `large` is a
  // separate array, so removing from the kept events doesn't disturb the loop.
  for (const event of large.slice(0, -keptLargeEvents)) {
    window.receivedEvents.splice(window.receivedEvents.indexOf(event), 1)
  }
}

const rowOf = ({ name, payload }: Message) =>
  element('div', {}, name, element('code', {}, JSON.stringify(payload).slice(0, 500)))
