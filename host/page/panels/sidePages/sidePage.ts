import { connectTo, type FramedPage } from '../../connection'
import type { Host } from '../../host'
import { guardFocus } from '../../input/focusBesideMap'
import { element } from '../../shell/elements'
import { closeMenusFrom } from '../../shell/menus'

export type SidePage<Events, Globals> = FramedPage<Events> & {
  /** Loads it, light or dark as the host is. A frame forgets its page whenever its panel goes. */
  open(): Promise<void>
  /** What the page offers to its host; nothing while it isn't loaded. */
  globals(): Partial<Globals>
}

/** The side pages speak the language that the host's own address names, such as "?lang=de". */
export const sidePageLanguage = new URLSearchParams(location.search).get('lang') ?? 'en'

export function makeSidePage<Events, Globals>(
  { editor }: Host,
  title: string,
  path: string,
  options?: { readonly withToken: boolean },
): SidePage<Events, Globals> {
  const frame = element('iframe', { title, style: 'border: 1px solid var(--line); border-radius: 6px' })
  const page = connectTo<Events>(frame, options)
  page.beforeScripts(closeMenusFrom)
  page.beforeScripts(framed => {
    guardFocus(editor, framed)
    framed.addEventListener('keydown', event => {
      // In WebKit even a copy of that key moves the focus.
      if (event.key === 'Tab') return
      if (!frame.dispatchEvent(new KeyboardEvent('keydown', event))) event.preventDefault()
    })
  })
  const theme = () => (matchMedia('(prefers-color-scheme: dark)').matches ? 'dark' : 'light')
  return {
    ...page,
    open() {
      // Or what is typed until the page has loaded would replace the title of the selected topic.
      frame.focus()
      return page.load(path, { lang: sidePageLanguage, theme: theme() })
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
