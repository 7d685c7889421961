import { hasRightToLeftLetters } from '../../toolkit/text/direction'
import { drawnTextOf, textPiecesOf } from '../../toolkit/text/drawnText'
import type { TextAlignment, TextBox } from '../records/box'

// A text box is measured and shown through these same functions, so that both break its lines alike.

export function fontShorthandForTextBox({
  fontStyle = 'normal',
  fontWeight = 'normal',
  fontSize = '12px',
  lineHeight = '1em',
  fontFamily = ['sans-serif'],
}: Partial<TextBox>): string {
  const families = fontFamily.map(family => (family.includes(' ') ? `'${family}'` : family))
  return `${fontStyle} ${fontWeight} ${fontSize}/${lineHeight} ${families.join(', ')}`
}

const CSS_ALIGNMENTS = { leading: 'left', center: 'center', trailing: 'right' } as const

export function cssTextAlign(alignment: TextAlignment | undefined): 'left' | 'center' | 'right' | undefined {
  return alignment && CSS_ALIGNMENTS[alignment]
}

export function appendTextWithLineBreaks(element: Element, text: string): void {
  for (const [index, line] of drawnTextOf(text)
    .split(/\r\n|\r|\n/)
    .entries()) {
    if (index > 0) element.append(element.ownerDocument.createElement('br'))
    // The line goes by its own direction, and the block by the page's, which keeps the first word beside its markers.
    element.append(...textPiecesOf(hasRightToLeftLetters(line) ? `\u2068${line}\u2069` : line))
  }
}

/** The marks around a line with a direction of its own. They have no width. */
export const isolatingMark = /[\u2068\u2069]/

const NOTE_BLOCKS = 'div, p, li, dt, dd, td, th, h1, h2, h3, h4, h5, h6, blockquote, pre'

/** Dresses a note's markup, once it is in its element, in what the markup itself can't say. */
export function applyNoteStyles(note: HTMLElement): void {
  // As plain text does, each line goes by its own direction.
  for (const block of [note, ...note.querySelectorAll<HTMLElement>(NOTE_BLOCKS)]) block.style.unicodeBidi = 'plaintext'
  for (const code of note.querySelectorAll('pre')) code.style.whiteSpace = 'pre-wrap'
  for (const { style } of note.querySelectorAll('img')) Object.assign(style, { maxWidth: '100%', objectFit: 'contain' })
}
