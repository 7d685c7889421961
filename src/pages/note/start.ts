import { setLanguageOfDocument } from '../../themes/texts/languages'
import { assertExists } from '../../toolkit/basics/existence'
import { makeNotePage } from './notePage'
import { Notes } from './notesLibrary'

setLanguageOfDocument()
Object.assign(window, { Notes, NOTE: makeNotePage(assertExists(document.getElementById('note'))) })
