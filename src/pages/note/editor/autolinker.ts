import { test as isLinkOfKind } from 'linkifyjs'
import type { Node } from 'prosemirror-model'
import type { EditorView } from 'prosemirror-view'
import { AutolinkFlag } from '../../../toolkit/notes/noteStyles'
import { documentTextOf, type OffsetRange, selectedRangeOf } from '../document/offsets'
import { linkTargetOf, markRangeAt, piecesIn } from '../document/pieces'
import { markTypes } from '../document/schema'
import { targetOfTypedAddress, writeLink } from './links'
import { asNewUndoStep, inLastUndoStep } from './undoHistory'

const unlinkingKeys = new Set(['Backspace', 'NumpadEnter', 'Enter', 'Tab'])
const linkingKeys = new Set(['NumpadEnter', 'Enter', 'Space', 'Tab'])

/** Links a typed web address when its word ends, and unlinks it while it is being changed. */
export class NoteAutolinker {
  private readonly container: HTMLElement
  private readonly view: EditorView
  private listening: AbortController | null = null
  private hasKeyEndedWord = false

  constructor(container: HTMLElement, view: EditorView) {
    this.container = container
    this.view = view
  }

  /** Listens anew. */
  start(): void {
    this.listening?.abort()
    this.listening = new AbortController()
    // On the way down: before the key has done its own work.
    const options = { capture: true, signal: this.listening.signal }
    this.container.addEventListener('keydown', event => this.beforeKey(event), options)
    this.container.addEventListener('input', event => event instanceof InputEvent && this.afterInput(event), options)
  }

  private beforeKey({ code, key, isComposing }: KeyboardEvent): void {
    if (isComposing) return
    // Soft keyboards give no codes.
    const name = code || key
    const unlinking = unlinkingKeys.has(name) && this.unlinkAtCursor()
    if (unlinking) this.view.dispatch(unlinking)
    this.hasKeyEndedWord = linkingKeys.has(name)
    if (this.hasKeyEndedWord) this.updateBeforeCursor()
  }

  private afterInput({ inputType, isComposing, data }: InputEvent): void {
    if (!data || !inputType.startsWith('insert') || (isComposing && inputType !== 'insertCompositionText')) return
    // Nor do they name the key of a blank.
    const isUnnamedBlank = data === ' ' && !this.hasKeyEndedWord
    // By then the view has read what was typed.
    queueMicrotask(() => {
      const unlinking = this.unlinkAtCursor()
      if (unlinking) this.view.dispatch(inLastUndoStep(this.view.state, unlinking))
      if (isUnnamedBlank) this.updateBeforeCursor(data.length)
    })
  }

  private cursor(): number | null {
    const { editable, state } = this.view
    return editable && state.selection.empty ? selectedRangeOf(state)[0] : null
  }

  private unlinkAtCursor() {
    const { state } = this.view
    const cursor = this.cursor()
    const range = cursor === null ? null : markRangeAt(state.doc, markTypes[AutolinkFlag], cursor)
    return range && writeLink(state.tr, range, null)
  }

  private updateBeforeCursor(distance = 0): void {
    const { state } = this.view
    const cursor = this.cursor()
    if (cursor === null) return
    const text = documentTextOf(state.doc)
    const range = candidateBefore(state.doc, text, cursor - distance)
    if (range[0] >= range[1]) return
    const candidate = text.slice(...range)
    const href = isLinkOfKind(candidate, 'url') ? targetOfTypedAddress(candidate) : null
    this.view.dispatch(writeLink(asNewUndoStep(state.tr), range, href ? { href, isAutolink: true } : null))
  }
}

const trailingCharacter = /[\s@~!#$%^&*()\-=+_{}[\]:;<>.?"'/\\|,]/
const addressCharacter = /[\p{L}\w@~!#$%^&*\-=+:;<>,.?/\\|]/u
/** These put no blank before an address, so their letters end it. */
const scriptWithoutBlanks = /[\p{scx=Han}\p{scx=Hiragana}\p{scx=Katakana}\p{scx=Thai}]/u

/** The last word before the cursor, without the punctuation after it and without what was linked by hand. */
function candidateBefore(doc: Node, text: string, cursor: number): OffsetRange {
  let index = cursor
  while (index >= 0 && trailingCharacter.test(text.charAt(index))) index--
  const end = Math.min(cursor, index + 1)
  let start = index + 1
  while (addressCharacter.test(text.charAt(start - 1)) && !scriptWithoutBlanks.test(text.charAt(start - 1))) start--
  const linkedByHand = piecesIn(doc, [start, index + 1]).filter(
    piece => linkTargetOf(piece) && !markTypes[AutolinkFlag].isInSet(piece.marks),
  )
  return [linkedByHand.at(-1)?.end ?? start, end]
}
