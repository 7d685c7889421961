/*
 * Starts the page's side of the editor as soon as it is loaded. Language and fonts are set up
 * first, then functions are hung on `window` for the host to call. Commands come in through
 * `toReedchime`, events go out through `toNative`, and the editor made on the way is kept in
 * `window.crumb`, which also tells the rehearsal whether there is still something to wait for.
 */
import { type Rect, rectOf } from '../basics/geometry/rect'
import { roundRect } from '../basics/geometry/rounding'
import { getTemplatesI18nDictionary } from '../themes/templates/templateTexts'
import { fernwingLang, Language, setLanguageOfDocument } from '../themes/texts/languages'
import { makeViewerStringTranslator } from '../themes/texts/translators'
import { toNative } from '../toolkit/bridge/hostBridge'
import type { EditorCore } from './editorCore'
import { declarePageFonts } from './fonts/fontCatalogue'
import { preloadDefaultFonts } from './fonts/fontProvider'
import { makeHostEntry } from './hostEntry'
import { rehearseWhileWaiting } from './loading/rehearsal'
import { createViewer } from './viewer/sheetViewer'
import { rectOfShownView } from './viewer/shownViews'

declare global {
  interface Window {
    /** The editor of the shown document. */
    crumb?: EditorCore
    /** Runs a command of the host. */
    toReedchime: (name: string, payload?: unknown) => void
    /** Where an element is in the viewport, in whole pixels. */
    getCrumbRect: (element: Element) => Rect
  }
}

window.addEventListener('error', event => console.error(event.message))
console.log('Creating crumb...')
setLanguageOfDocument()
declarePageFonts(document)
preloadDefaultFonts()
window.toReedchime = makeHostEntry({
  createViewer,
  send: toNative,
  crumbVersion: new URLSearchParams(location.search).get('version') ?? '23.07.12 (213)',
  fitMapToViewport: () => void window.dispatchEvent(new Event('fitMapToViewport')),
  rectOfShownView,
  onEditorCreated(editor) {
    window.crumb = editor
  },
  translate: makeViewerStringTranslator(fernwingLang),
  loadTemplateTranslator,
})
// The rectangle is relative to the viewport, so it holds only until the page scrolls or lays
// itself out anew.
window.getCrumbRect = element => roundRect(rectOf(element.getBoundingClientRect()))
console.log('Crumb created.')
// Read from `window` at each call, so the answer turns false once `onEditorCreated` has run.
rehearseWhileWaiting(() => !window.crumb)

/** What the language of the page lacks stays English, and a person's own text as it is. */
async function loadTemplateTranslator(): Promise<(text: string) => string> {
  const dictionary = await getTemplatesI18nDictionary()
  // Later entries win: a text in both dictionaries gets the page's language, one that only English
  // has keeps the English.
  const texts = new Map([...Object.entries(dictionary[Language.EN_US]), ...Object.entries(dictionary[fernwingLang])])
  return text => texts.get(text) ?? text
}
