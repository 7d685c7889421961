/*
 * Sets the document's language first, then puts `Notes` and the page made from the `note` element
 * on `window`.
 */
import { requireValue } from '../../basics/existence'
import { setLanguageOfDocument } from '../../themes/texts/languages'
import { makeNotePage } from './notePage'
import { Notes } from './notesLibrary'

setLanguageOfDocument()
Object.assign(window, { Notes, NOTE: makeNotePage(requireValue(document.getElementById('note'))) })
