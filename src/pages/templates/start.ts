/*
 * Loads the template catalogue, then posts it once to the parent frame as JSON text.
 */
import { fernwingLang } from '../../themes/texts/languages'
import { loadTemplateCatalogue, makeTemplatesInitMessage } from './templateList'

void loadTemplateCatalogue().then(catalogue => {
  parent.postMessage(JSON.stringify(makeTemplatesInitMessage(catalogue, fernwingLang)), '*')
})
