import { assertExists } from '../../toolkit/basics/existence'
import { makeEquationEditor } from './equationEditor'

const input = assertExists(document.querySelector<HTMLTextAreaElement>('#input'))
Object.assign(window, makeEquationEditor(input, assertExists(document.getElementById('previewer'))))
