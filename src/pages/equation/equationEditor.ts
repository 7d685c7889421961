import { fernwingLang } from '../../themes/texts/languages'
import { makeViewerStringTranslator } from '../../themes/texts/translators'
import { toNative } from '../../toolkit/bridge/hostBridge'
import { makeFallbackSVG } from '../../toolkit/equation/fallbackSVG'
import { makeEquationSVG } from '../../toolkit/equation/typesetter'
import { loadTypesetter } from '../../toolkit/equation/typesetterLoading'
import { equationTextsIn } from './equationTexts'

/** What the host calls in the equation page. */
export interface EquationPage {
  /** Shows a TeX text for editing. Each change comes back trimmed, as `EquationContent` with `text`. */
  readonly resetEquation: (text: string) => void
}

/** The text area, which the style sheet hides, shows once the host has filled it. */
export function makeEquationEditor(input: HTMLTextAreaElement, previewer: HTMLElement): EquationPage {
  const texts = equationTextsIn(fernwingLang)
  const translate = makeViewerStringTranslator(fernwingLang)
  let lastSent = ''
  let isLoading = true

  function showPreview(tex: string): void {
    if (tex === '') {
      previewer.replaceChildren(Object.assign(document.createElement('span'), { textContent: texts.preview }))
    } else if (isLoading) {
      // Whether the formula is good, only the typesetter can tell.
      previewer.replaceChildren()
    } else {
      previewer.innerHTML = makeEquationSVG(tex) ?? makeFallbackSVG(translate)
    }
  }

  input.placeholder = texts.placeholder
  input.addEventListener('input', () => {
    const text = input.value.trim()
    if (text !== lastSent) toNative('EquationContent', { text })
    lastSent = text
    showPreview(text)
  })
  void loadTypesetter()
    .catch(error => console.warn('Failed to load the equation typesetter:', error))
    .then(() => {
      isLoading = false
      if (lastSent !== '') showPreview(lastSent)
    })

  return {
    resetEquation(text) {
      lastSent = text
      input.value = text
      input.style.visibility = 'visible'
      input.dispatchEvent(new Event('input'))
    },
  }
}
