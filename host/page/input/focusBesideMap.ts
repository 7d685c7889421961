import type { EditorConnection } from '../connection'
import type { Host } from '../host'
import { place } from '../shell/elements'

/** What has the keys beside the map; null while the map has them. */
let keeper: HTMLElement | Window | null = null

/** Where the person has worked since he was in the map, the latest first. */
let workplaces: readonly (HTMLElement | Window)[] = []

export const focusedBesideMap = () => keeper

/** Many a field hands in what was typed only when it loses the keys. It gets them again. */
export function handInTyped(): void {
  const writtenIn = keeper
  writtenIn?.blur()
  writtenIn?.focus()
}

/** The chart's cells and dates take what is typed at a press beside them, and learn of none in another frame. */
export function tellOfPress(): void {
  document.dispatchEvent(new MouseEvent('mousedown'))
}

export function handInTypedWithoutPress(): void {
  tellOfPress()
  handInTyped()
}

/** `first` gets the keys; once it is gone, who had them last and is still there: the map, if nothing beside it is. */
export function resumeWork(first = keeper): void {
  // A frame may be the focused element while its page has lost the keys.
  ;(document.activeElement as HTMLElement | null)?.blur()
  for (const workplace of [first, ...workplaces, place('page')]) {
    if (document.activeElement === document.body) workplace?.focus({ preventScroll: true })
  }
}

/** Who was at a control that `redraw` takes away is then at the one in its place, or where he worked before. */
export function keepPlaceIn(panel: HTMLElement, redraw: () => void): void {
  const focused = document.activeElement as HTMLElement
  const controls = () => [...panel.querySelectorAll<HTMLElement>('button, input, select')]
  const index = panel.contains(focused) ? controls().indexOf(focused) : -1
  redraw()
  if (index < 0 || document.activeElement === focused) return
  // The next key would change what a box stands for, unseen.
  const left = controls().filter(control => control === focused || !control.matches('[type=checkbox]'))
  resumeWork(left.includes(focused) ? focused : (left[index] ?? left.at(-1)))
}

function enterMap(): void {
  keeper = null
  workplaces = []
}

/**
 * What gets the keys beside the map has them until the person presses in the map or Tab, or the host gives them to the map:
 * web pages that are embedded in it can take them by themselves.
 */
export function keepFocusBesideMap({ editor }: Host): void {
  editor.beforeScripts(map => {
    map.addEventListener('mousedown', enterMap, true)
    // Tab has led there.
    map.addEventListener('focus', () => keeper || enterMap())
  })
  guardFocus(editor, window)
}

/** The same for a page that the host frames. */
export function guardFocus(editor: EditorConnection, page: Window): void {
  function hearFocus({ target, isTrusted }: Event): void {
    if (target === editor.frame && editor.frame.contentDocument?.hasFocus()) enterMap()
    if (target === window) handBack()
    // The pages of other frames hear it for themselves. The note's also makes an event of this name.
    if (target === window || target instanceof HTMLIFrameElement || !isTrusted) return
    // A cell of the chart is no longer there once it has lost the keys.
    const chart = (target as Partial<Element>).closest?.('#gantt') as HTMLElement | null | undefined
    keeper = chart ?? (target as HTMLElement | Window)
    const isTool = (target as Partial<Element>).matches?.('button, select, [type=checkbox], [type=color]')
    if (!isTool) workplaces = [keeper, ...workplaces.filter(each => each !== keeper && each !== page)]
    const holder = page.frameElement ?? (target as HTMLElement)
    // Who closes a dialog goes on where he was, also in an embedded page.
    if (!holder.closest('dialog')) claimKeys(editor)
  }
  page.addEventListener('focus', hearFocus, true)
  // In a note that key writes.
  page.addEventListener('keydown', ({ key, defaultPrevented }) => {
    if (key === 'Tab' && !defaultPrevented) keeper = null
  })
  page.addEventListener('blur', () => takeBack(editor), true)
}

/** From then on an embedded page may have the keys only once it is tapped. The map ends one that goes on taking them. */
function claimKeys(editor: EditorConnection): void {
  editor.send('StartContiguousEditing', { type: 'focus' })
  editor.send('FinishContiguousEditing', { type: 'focus' })
}

function takeBack(editor: EditorConnection): void {
  // The browser is still moving the focus, and would not heed another wish meanwhile.
  setTimeout(() => {
    if (!keeper || !editor.frame.contentDocument?.hasFocus()) return
    claimKeys(editor)
    resumeWork()
  })
}

/** An embedded page can also give the keys to the host's own window, where nobody has them. */
function handBack(): void {
  // Who presses beside the frames, as to select a text, leaves them.
  if (document.querySelector(':active')) return
  setTimeout(() => {
    const frames = [...document.querySelectorAll('iframe')]
    if (frames.some(({ contentDocument }) => contentDocument?.hasFocus())) return
    if (document.activeElement?.matches('body, iframe')) resumeWork()
  })
}
