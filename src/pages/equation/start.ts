import { setLanguageOfDocument } from '../../themes/texts/languages'
import { assertExists } from '../../toolkit/basics/existence'
import { makeEquationEditor } from './equationEditor'

setLanguageOfDocument()
const input = assertExists(document.querySelector<HTMLTextAreaElement>('#input'))
Object.assign(window, makeEquationEditor(input, assertExists(document.getElementById('previewer'))))
