/*
 * Turns a stored record of any form into HTML or plain text, and either of these into the record
 * that is written today. Reading goes from the newest form to the oldest, with plain text last,
 * and stops at the first one present. The other functions build on that order.
 */
import { opsToHTML } from './deltaNotes'
import { Korva8ToHTML } from './legacyNotes'
import type { LatestNotesData, NotesData } from './notesData'
import { htmlToPlainText, plainTextToHTML } from './plainText'

/** The HTML of the newest form that the notes have, even when that is empty. It is not cleaned. */
export function notesDataToHTML(data?: NotesData | null): string {
  if (typeof data?.realHTML?.content === 'string') return data.realHTML.content
  if (data?.ops?.ops) return opsToHTML(data.ops.ops)
  if (data?.html?.content) return Korva8ToHTML(data)
  if (typeof data?.plain?.content === 'string') return plainTextToHTML(data.plain.content)
  const record = JSON.stringify(data ?? {}, null, 2)
  console.warn(`Failed to load content, missing fallback plain text attribute in notes data. \n${record}`)
  return ''
}

export function notesDataToPlainText(data?: NotesData | null): string {
  const plain = data?.plain?.content
  // An empty plain text counts as missing: with "<p>a</p>" as HTML and "" beside it, the result is
  // "a".
  return typeof plain === 'string' && plain !== '' ? plain : htmlToPlainText(notesDataToHTML(data))
}

export function htmlToNotesData(html: string): LatestNotesData {
  return { realHTML: { content: html }, plain: { content: htmlToPlainText(html) } }
}

export function plainTextToNotesData(text: string): LatestNotesData {
  return { realHTML: { content: plainTextToHTML(text) }, plain: { content: text } }
}

export function notesDataToLatestFormat(data?: NotesData | null): LatestNotesData {
  // A stored plain text that isn't empty is kept as it stands, and not derived anew from the HTML.
  return { realHTML: { content: notesDataToHTML(data) }, plain: { content: notesDataToPlainText(data) } }
}
