import { setLanguageOfDocument } from '../../themes/texts/languages'
import type { PresentationWindow } from './pageGlobals'
import { bootPresentationPage } from './presentationPage'

setLanguageOfDocument()
// The globals are not declared for all of the code base, in which each page has its own.
bootPresentationPage(window as unknown as PresentationWindow).catch(error =>
  console.error(`The presentation cannot start: ${error}`),
)
