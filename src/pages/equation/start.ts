/*
 * Starts the equation page: sets the document's language, then puts the editor's `resetEquation`
 * on `window` for the host.
 */
import { requireValue } from '../../basics/existence'
import { setLanguageOfDocument } from '../../themes/texts/languages'
import { makeEquationEditor } from './equationEditor'

setLanguageOfDocument()
const input = requireValue(document.querySelector<HTMLTextAreaElement>('#input'))
Object.assign(window, makeEquationEditor(input, requireValue(document.getElementById('previewer'))))
