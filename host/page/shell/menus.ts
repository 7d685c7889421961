import { handInTyped } from '../input/focusBesideMap'
import { button, element, place } from './elements'
import { guarded, say } from './messages'

export interface MenuItem {
  readonly label: string
  readonly run: () => unknown
  /** The keys that do the same, as a reminder. */
  readonly keys?: string
  readonly isEnabled?: () => boolean
  /** Asked whenever the menu opens. */
  readonly isChecked?: () => boolean
}

/** Items that belong together; a line separates them from the next ones. */
export type MenuGroup = readonly MenuItem[]

const menuNames = ['File', 'Edit', 'Insert', 'Map', 'View', 'Export'] as const

export interface Menu {
  add(...group: MenuGroup): void
  enable(isEnabled: boolean): void
}

export type MenuBar = Readonly<Record<(typeof menuNames)[number], Menu>>

export function makeMenuBar(): MenuBar {
  const makeMenu = (name: string) => {
    const groups: MenuGroup[] = []
    const open = () => {
      const { left, bottom } = title.getBoundingClientRect()
      showMenu(groups, { x: left, y: bottom + 2 }, title)
    }
    const title = button(name, () => (shown?.owner === title ? closeMenu() : open()), { ariaHasPopup: 'menu' })
    place('menus').append(title)
    const enable = (isEnabled: boolean) => {
      title.disabled = !isEnabled
    }
    return [name, { add: (...group: MenuGroup) => void groups.push(group), enable }]
  }
  closeMenusFrom(window)
  return Object.fromEntries(menuNames.map(makeMenu))
}

/** A press beside a menu closes it, and so does any key that isn't meant for it. Escape then does nothing else. */
export function closeMenusFrom(page: Window): void {
  const isInMenus = ({ target }: Event) => target instanceof Element && target.closest('.menu, #menus') !== null
  function hearKey(event: KeyboardEvent): void {
    if (shown && event.key === 'Escape') event.stopImmediatePropagation()
    if (event.key === 'Escape' || !isInMenus(event)) closeMenu()
  }
  page.addEventListener('pointerdown', event => isInMenus(event) || closeMenu(), true)
  page.addEventListener('keydown', hearKey, true)
}

let shown: { readonly menu: HTMLElement; readonly items: MenuGroup; readonly owner: HTMLElement | null } | null = null
let nextOpening: ReturnType<typeof setTimeout> | undefined

/** Runs what opens a menu after so many milliseconds, unless the person does before what closes menus. */
export function openMenuLater(open: () => void, delay: number): void {
  closeMenu()
  nextOpening = setTimeout(open, delay)
}

/** A menu with less room than that covers what it belongs to, which fills the window. */
const smallestHeight = 120

/**
 * Shows a menu at a point of the window, moved so that it stays inside. Without room below, it ends at `orAbove` if there
 * is more; it never covers what lies between, but scrolls. It leaves the keyboard's focus where it is.
 */
export function showMenu(
  groups: readonly MenuGroup[],
  at: { readonly x: number; readonly y: number; readonly orAbove?: number },
  owner: HTMLElement | null = null,
): void {
  closeMenu()
  const rows = groups
    .filter(group => group.length > 0)
    .flatMap((group, index) => [...(index > 0 ? [element('hr')] : []), ...group.map(makeItem)])
  const menu = element('div', { className: 'menu', role: 'menu' }, ...rows)
  keepFocus(menu)
  // After its title, so that the Tab key leads into it.
  if (owner) owner.after(menu)
  else document.body.append(menu)
  const margin = 6
  const roomBelow = innerHeight - at.y - margin
  const roomAbove = (at.orAbove ?? 0) - margin
  const isAbove = menu.offsetHeight > roomBelow && roomAbove > roomBelow
  menu.style.maxHeight = `${isAbove ? roomAbove : Math.max(roomBelow, smallestHeight)}px`
  menu.style.left = `${Math.max(margin, Math.min(at.x, innerWidth - menu.offsetWidth - margin))}px`
  const lowest = innerHeight - menu.offsetHeight - margin
  const top = isAbove ? margin + roomAbove - menu.offsetHeight : at.y
  menu.style.top = `${Math.max(margin, Math.min(top, lowest))}px`
  owner?.setAttribute('aria-expanded', 'true')
  shown = { menu, items: groups.flat(), owner }
  greyOutItems()
}

/** Greys out what can't be done now: the page tells it a moment after a selection, when a menu may be open already. */
export function greyOutItems(): void {
  shown?.menu.querySelectorAll('button').forEach((row, index) => {
    row.disabled = shown?.items[index]?.isEnabled?.() === false
  })
}

export function closeMenu(): void {
  clearTimeout(nextOpening)
  shown?.menu.remove()
  shown?.owner?.removeAttribute('aria-expanded')
  shown = null
}

/** A press on one of these buttons leaves the keyboard with whoever has it. */
export function keepFocus(controls: HTMLElement): void {
  controls.addEventListener('mousedown', event => {
    // A press on one that is greyed out comes to what it lies in.
    const isOnButton = (event.target as Element).matches('button, button *, :has(> button:disabled)')
    if (!isOnButton) return
    event.preventDefault()
    handInTyped()
  })
}

function makeItem({ label, run, keys, isChecked }: MenuItem): HTMLElement {
  const choose = () => {
    closeMenu()
    say('')
    void guarded(run)()
  }
  const item = button(element('span', {}, label), choose, {
    role: 'menuitem',
    ariaLabel: label,
    ariaChecked: isChecked ? String(isChecked()) : null,
  })
  if (keys) item.append(element('kbd', { className: 'faint', style: 'font: inherit' }, keys))
  return item
}
