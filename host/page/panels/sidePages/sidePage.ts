import { connectTo, type FramedPage } from '../../connection'
import type { Host } from '../../host'
import { focusedBesideMap, guardFocus, resumeWork, tellOfPress } from '../../input/focusBesideMap'
import { element } from '../../shell/elements'
import { closeMenusFrom } from '../../shell/menus'

export type SidePage<Events, Globals> = FramedPage<Events> & {
  /**
   * Loads it, light or dark as the host is, and calls `show`, which asks the map for its text. Then that gets the keys, and
   * what was typed meanwhile. `keep` gets that as soon as the person goes elsewhere, as to another topic. A frame forgets
   * its page whenever its panel goes.
   */
  open(show: () => void, keep: (typed: string) => void): Promise<void>
  /** What the page offers to its host; nothing while it isn't loaded. */
  globals(): Partial<Globals>
}

/** The side pages speak the language that the host's own address names, such as "?lang=de". */
export const sidePageLanguage = new URLSearchParams(location.search).get('lang') ?? 'en'

export function makeSidePage<Events, Globals>(
  { editor }: Host,
  title: string,
  path: string,
  focusText: () => void,
  options?: { readonly withToken: boolean },
): SidePage<Events, Globals> {
  const frame = element('iframe', { title, style: 'border: 1px solid var(--line); border-radius: 6px' })
  const page = connectTo<Events>(frame, options)
  page.beforeScripts(closeMenusFrom)
  page.beforeScripts(framed => {
    guardFocus(editor, framed)
    framed.addEventListener('pointerdown', tellOfPress, true)
    framed.addEventListener('keydown', event => {
      // In WebKit even a copy of that key moves the focus.
      if (event.key === 'Tab') return
      if (!frame.dispatchEvent(new KeyboardEvent('keydown', event))) event.preventDefault()
    })
  })
  const theme = () => (matchMedia('(prefers-color-scheme: dark)').matches ? 'dark' : 'light')
  return {
    ...page,
    async open(show, keep) {
      const early = element('textarea', { ariaLabel: title, style: 'position: absolute; opacity: 0' })
      early.onchange = () => {
        keep(early.value)
        early.value = ''
      }
      frame.before(early)
      early.focus()
      await page.load(path, { lang: sidePageLanguage, theme: theme() })
      show()
      // The map's answer is heard in this turn.
      await Promise.resolve()
      const isAwaited = focusedBesideMap() === early
      early.onchange = null
      early.remove()
      if (!isAwaited) return
      focusText()
      // A note takes no text while several topics are selected, or none.
      if (document.activeElement === document.body) resumeWork()
      frame.contentDocument?.execCommand('insertText', false, early.value)
    },
    globals: () => (frame.contentWindow ?? {}) as Partial<Globals>,
  }
}

/** Calls the listener when other topics are selected, and not when only their titles change. */
export function onOtherTopics({ editor }: Host, listener: () => void): void {
  let selected = ''
  editor.on('UpdateSelectedTopics', ({ ids }) => {
    if (selected === ids.join()) return
    selected = ids.join()
    listener()
  })
}
