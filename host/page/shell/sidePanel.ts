import { resumeWork } from '../input/focusBesideMap'
import { button, element, place } from './elements'
import type { MenuItem } from './menus'

export interface Panel {
  /** What it shows: a column that scrolls. It is in the document only while the panel is shown. */
  readonly content: HTMLElement
  /** Shows it, and hides it again unless there is a text to write in it. */
  readonly menuItem: MenuItem
  isShown(): boolean
  /** The text in one that is shown already gets the keys. */
  show(): void
  hide(): void
}

let shown: Panel | null = null

const editingContents: HTMLElement[] = []

/** While the map may only be read, so may the panels that change it. */
export function allowEditingInPanels(isAllowed: boolean): void {
  for (const content of editingContents) content.inert = !isAllowed
}

/** The side of the window shows one panel at a time. `onToggle` hears when this one comes and, before it, when it goes. */
export function makePanel(
  title: string,
  onToggle: (isShown: boolean) => void = () => {},
  { changesMap = true, focusText }: { readonly changesMap?: boolean; readonly focusText?: () => void } = {},
): Panel {
  const side = place('panel')
  const content = element('div', { className: 'panel-content' })
  if (changesMap) editingContents.push(content)
  const isShown = () => shown === panel
  const panel: Panel = {
    content,
    isShown,
    menuItem: { label: title, isChecked: isShown, run: () => (isShown() && !focusText ? panel.hide() : panel.show()) },
    show() {
      if (isShown()) return focusText?.()
      shown?.hide()
      shown = panel
      const close = button('✕', panel.hide, { ariaLabel: 'Close' })
      side.replaceChildren(element('div', { className: 'panel-title' }, element('h2', {}, title), close), content)
      side.hidden = false
      onToggle(true)
    },
    hide() {
      if (!isShown()) return
      shown = null
      onToggle(false)
      side.hidden = true
      side.replaceChildren()
      if (document.activeElement === document.body) resumeWork()
    },
  }
  return panel
}
