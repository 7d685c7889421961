/*
 * Shows a text box in an inner element, either as plain text with line breaks or as parsed markup.
 * Color and transition are set at every update, the other text styles when the box is another
 * record, and the content is rebuilt only when its html or text differs. Records are compared by
 * identity, so a changed text has to come in a new one.
 */
import type { TextBox } from '../../../slides/records/box'
import {
  appendTextWithLineBreaks,
  applyNoteStyles,
  cssTextAlign,
  fontShorthandForTextBox,
} from '../../../slides/text/cssText'
import { parseCleanNote } from '../../../toolkit/notes/cleaner'
import { AT_ORIGIN, makeElement, setStyles, sizeStylesOf, UNSELECTABLE } from '../elements'
import { BoxView } from './boxView'

export class TextBoxView extends BoxView<TextBox, HTMLDivElement> {
  readonly textEl = makeElement('div', AT_ORIGIN)
  protected readonly className = 'muffin-view-text-view'
  private renderedBox: TextBox | null = null

  override update(): void {
    super.update()
    const { box, state, textEl } = this
    if (box !== this.renderedBox) this.renderText()
    setStyles(textEl, { transition: state.transition ?? '', color: state.textColor ?? box.textColor ?? '' })
  }

  protected createViewElement(): HTMLDivElement {
    return makeElement('div', { position: 'absolute', ...UNSELECTABLE }, this.textEl)
  }

  private renderText(): void {
    // The last rendered box is read before the field is overwritten, as the comparison below needs
    // it.
    const { box, textEl, renderedBox } = this
    this.renderedBox = box
    setStyles(textEl, {
      ...sizeStylesOf(box.bounds),
      font: fontShorthandForTextBox(box),
      textAlign: cssTextAlign(box.textAlignment) ?? '',
      overflowWrap: box.overflowWrap ?? '',
      textIndent: box.textIndent ?? '',
      textShadow: box.textShadow ?? '',
      letterSpacing: box.letterSpacing ?? '',
    })
    if (renderedBox && renderedBox.html === box.html && renderedBox.text === box.text) return
    textEl.replaceChildren()
    // An empty html counts as none and gives way to the plain text.
    if (!box.html) {
      appendTextWithLineBreaks(textEl, box.text ?? '')
      return
    }
    // On a guest the markup comes from another person's page.
    textEl.append(...parseCleanNote(box.html).childNodes)
    // The links are styled after this, so that their inherited color has the last word.
    applyNoteStyles(textEl)
    for (const link of textEl.querySelectorAll('a')) {
      // Keys reach an address, too, and would open it in place of the slides.
      link.removeAttribute('href')
      setStyles(link, { pointerEvents: 'none', color: 'inherit' })
    }
    if (box.textAlignment !== 'center') return
    // A centred list is centred as a whole: its dots stay beside its texts.
    for (const list of textEl.querySelectorAll<HTMLElement>(':scope > ul, :scope > ol')) {
      // At its content's width the list leaves room for the auto margins to share, and the left
      // alignment undoes the centring it would inherit. Nested lists are not matched and move with
      // their parent.
      setStyles(list, { width: 'fit-content', marginInline: 'auto', textAlign: 'left' })
    }
  }
}
