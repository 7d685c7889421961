import { isHistoryTransaction, redo, redoDepth, undo, undoDepth } from 'prosemirror-history'
import type { Node } from 'prosemirror-model'
import { EditorState, Selection, type Transaction } from 'prosemirror-state'
import { EditorView } from 'prosemirror-view'
import { documentOf, isEmptyNote } from '../document/lines'
import { type OffsetRange, offsetAt, selectedRangeOf, selectionOf } from '../document/offsets'
import { markRangeAt, stylesIn } from '../document/pieces'
import { replaceDocument } from '../document/replaceDocument'
import { isTextStyle, noteSchema, type TextStyle } from '../document/schema'
import { NoteAutolinker } from './autolinker'
import { makeClipboardProps } from './clipboard'
import { directions } from './directions'
import { makeEditingKeys } from './editingKeys'
import { linkAround, singleLinkIn, targetOfEnteredLink } from './links'
import { startTypedList } from './lists'
import { appendOverrideStyles } from './overrideStyles'
import { makePictureView } from './pictures'
import { splitRowsOfTabs } from './rowsOfTabs'
import { removeStyle, type StyleValue, selectionStylesOf, setStyle } from './selectionStyles'
import { defaultShortcuts, isBrowserShortcut, type Shortcut, shortcutFor } from './shortcuts'
import { asNewUndoStep, emptyUndoList, inLastUndoStep, makeUndoHistory, outsideUndoHistory } from './undoHistory'

export interface NoteEditorOptions {
  readonly container: HTMLElement
  readonly placeholder?: string
  readonly isShortcutsEnabled?: boolean
}

interface StyleOptions {
  /** False makes the change part of the last undo step. */
  readonly isCanUndo?: boolean
}

/**
 * A rich-text editor in a container. Ranges count characters of the document text. On the container it dispatches
 * "ready", "focus", "blur", "change", "selectionchange", and "link-activated" with the detail `{ href }`.
 */
export class NoteTextEditor {
  readonly container: HTMLElement
  readonly autolinker: NoteAutolinker
  shortcuts: readonly Shortcut[]
  /** Where `focus` puts the selection. */
  lastSelectedRange: OffsetRange | null = null
  private readonly view: EditorView
  private readonly history = makeUndoHistory()

  constructor({ container, placeholder = '', isShortcutsEnabled = true }: NoteEditorOptions) {
    this.container = container
    this.shortcuts = isShortcutsEnabled ? defaultShortcuts : []
    this.view = new EditorView(container, {
      ...makeClipboardProps(),
      state: EditorState.create({ schema: noteSchema, plugins: [this.history, splitRowsOfTabs, ...makeEditingKeys()] }),
      attributes: ({ doc }) => ({
        class: isEmptyNote(doc) ? 'notes-editor notes-editor-empty' : 'notes-editor',
        role: 'textbox',
        'aria-multiline': 'true',
      }),
      decorations: directions,
      nodeViews: { picture: makePictureView },
      dispatchTransaction: transaction => this.apply(transaction),
      handleKeyDown: (_view, event) => this.runShortcut(event),
      // On Android, Enter is read from what the browser makes of it. Where lines are selected, the library would stop it.
      handleDOMEvents: { keypress: (_view, { key }) => key === 'Enter' },
    })
    this.placeholder = placeholder
    this.listen()
    appendOverrideStyles()
    this.autolinker = new NoteAutolinker(container, this.view)
    this.autolinker.start()
    queueMicrotask(() => this.emit('ready'))
  }

  /** The link target of the element, or of the nearest one around it that has one. */
  static getHref(element: Element): string | null {
    return element.closest('[href]')?.getAttribute('href') ?? null
  }

  getDocument(): Node {
    return this.view.state.doc
  }

  getSelectedRange(): OffsetRange {
    return selectedRangeOf(this.view.state)
  }

  setSelectedRange(range: OffsetRange): void {
    this.focus()
    this.select(range)
  }

  getSelectionStyles(): string[] {
    return selectionStylesOf(this.view.state)
  }

  getRangeStyles(start: number, length: number): TextStyle[] {
    return stylesIn(this.getDocument(), [start, start + length])
  }

  /** The run of text with that style around the position; null where the text doesn't have it. */
  getStyleRange(style?: string, position = this.getSelectedRange()[0]): OffsetRange | null {
    if (!style) console.warn('Style key required!')
    const type = noteSchema.marks[style ?? '']
    return type ? markRangeAt(this.getDocument(), type, position) : null
  }

  toggleSelectionStyle(style: string, value?: StyleValue): void {
    if (this.getSelectionStyles().includes(style)) this.removeSelectionStyle(style)
    else this.setSelectionStyle(style, value)
  }

  setSelectionStyle(style: string, value?: StyleValue, options: StyleOptions = {}): void {
    this.changeStyle(style, options, (transaction, known) => setStyle(transaction, known, value))
  }

  removeSelectionStyle(style: string, options: StyleOptions = {}): void {
    this.changeStyle(style, options, removeStyle)
  }

  /**
   * Links the range; at a cursor, the address itself is inserted, and selected, as hosts show and change the link of the
   * selection. An empty address removes the link.
   */
  setLink(enteredHref: string, range: OffsetRange = this.getSelectedRange()): void {
    const href = enteredHref.trim()
    this.setSelectedRange(range)
    if (!href) {
      this.removeLink()
      return
    }
    const [start, end] = this.getSelectedRange()
    if (start === end) {
      this.view.dispatch(asNewUndoStep(this.view.state.tr).insertText(href))
      this.select([start, start + href.length])
    }
    const target = targetOfEnteredLink(href)
    if (target) this.setSelectionStyle('href', target)
  }

  getLink(): string | null {
    return this.getSingleWholeLink()
  }

  /** The target that all of the selection leads to. */
  getSingleWholeLink(): string | null {
    return singleLinkIn(this.getDocument(), this.getSelectedRange())
  }

  removeLink(): void {
    this.removeSelectionStyle('href')
    this.focus()
  }

  /** Selects the whole link in which the range lies. */
  autoFitLinkSelectedRange(range: OffsetRange = this.getSelectedRange()): void {
    const link = linkAround(this.getDocument(), range)
    if (link) this.setSelectedRange(link)
  }

  undo(): void {
    undo(this.view.state, this.view.dispatch)
  }

  redo(): void {
    redo(this.view.state, this.view.dispatch)
  }

  canUndo(): boolean {
    return undoDepth(this.view.state) > 0
  }

  canRedo(): boolean {
    return redoDepth(this.view.state) > 0
  }

  cleanUndo(): void {
    this.view.dispatch(emptyUndoList(this.view.state, this.history, 'undo'))
  }

  cleanRedo(): void {
    this.view.dispatch(emptyUndoList(this.view.state, this.history, 'redo'))
  }

  /** Goes on where the selection was last, or else at the end of the text. */
  focus(): void {
    if (this.isFocused) return
    const doc = this.getDocument()
    const end = offsetAt(doc, doc.content.size)
    this.select(this.lastSelectedRange ?? [end, end])
    this.view.focus()
  }

  blur(): void {
    this.view.dom.blur()
  }

  get isFocused(): boolean {
    return this.view.hasFocus()
  }

  reset(): void {
    this.cleanContent()
  }

  cleanContent(): void {
    this.load(documentOf([]))
    this.lastSelectedRange = null
  }

  get isDisabled(): boolean {
    return !this.view.editable
  }

  set isDisabled(isDisabled: boolean) {
    this.view.setProps({ editable: () => !isDisabled })
  }

  get placeholder(): string {
    return this.view.dom.getAttribute('placeholder') ?? ''
  }

  set placeholder(placeholder: string) {
    this.view.dom.setAttribute('placeholder', placeholder)
  }

  setEditorStyles(styles: Partial<CSSStyleDeclaration>): void {
    Object.assign(this.view.dom.style, styles)
  }

  /** By its name in CSS or in scripts. */
  getEditorStyle(name: string): string {
    return getComputedStyle(this.view.dom).getPropertyValue(name.replace(/[A-Z]/g, '-$&').toLowerCase())
  }

  /** Shows another document. That is a change, but no undo step, and it starts no list. */
  protected load(doc: Node): void {
    const { state } = this.view
    const transaction = replaceDocument(outsideUndoHistory(state.tr), doc)
    if (isEmptyNote(state.doc)) transaction.setSelection(Selection.atEnd(transaction.doc))
    this.view.updateState(state.apply(transaction))
    this.announceChangesSince(state)
  }

  private apply(transaction: Transaction): void {
    const before = this.view.state
    const state = before.apply(transaction)
    const typedList = transaction.docChanged && !isHistoryTransaction(transaction) ? startTypedList(state) : null
    this.view.updateState(typedList ? state.apply(asNewUndoStep(typedList)) : state)
    if (!this.view.state.selection.eq(before.selection)) this.lastSelectedRange = this.getSelectedRange()
    this.announceChangesSince(before)
  }

  private announceChangesSince(before: EditorState): void {
    const { doc, selection } = this.view.state
    if (doc !== before.doc) this.emit('change')
    if (!selection.eq(before.selection)) this.emit('selectionchange')
  }

  private select(range: OffsetRange): void {
    const { state } = this.view
    const selection = selectionOf(state.doc, range)
    // Setting it again would forget the styles that were chosen for the next typed text.
    if (!selection.eq(state.selection)) this.view.dispatch(state.tr.setSelection(selection))
  }

  private changeStyle(
    style: string,
    { isCanUndo = true }: StyleOptions,
    change: (transaction: Transaction, style: TextStyle) => Transaction,
  ): void {
    if (!isTextStyle(style)) {
      console.warn(`Style Not Found: ${style}`)
      return
    }
    const { state } = this.view
    this.view.dispatch(change(isCanUndo ? asNewUndoStep(state.tr) : inLastUndoStep(state, state.tr), style))
  }

  private runShortcut(event: KeyboardEvent): boolean {
    const shortcut = shortcutFor(event, this.shortcuts)
    if (shortcut?.action === 'ToggleStyleAttribute' && shortcut.style) {
      this.toggleSelectionStyle(shortcut.style)
      // The selection is where it was, but whoever shows its styles must look again.
      this.emit('selectionchange')
    } else if (shortcut?.action === 'Undo') this.undo()
    else if (shortcut?.action === 'Redo') this.redo()
    else if (shortcut?.action === 'CleanContent') this.cleanContent()
    return shortcut !== null || isBrowserShortcut(event)
  }

  private listen(): void {
    const { container, view } = this
    view.dom.addEventListener('focus', () => this.emit('focus'))
    view.dom.addEventListener('blur', () => {
      this.lastSelectedRange = this.getSelectedRange()
      this.emit('blur')
    })
    // Browsers tell of a moved cursor late. A key that follows at once must not act where the cursor was before.
    container.addEventListener('keydown', () => document.dispatchEvent(new Event('selectionchange')), { capture: true })
    container.addEventListener('click', event => {
      const href = event.target instanceof Element && NoteTextEditor.getHref(event.target)
      if (!href) return
      event.preventDefault()
      container.dispatchEvent(new CustomEvent('link-activated', { detail: { href } }))
    })
    // A file or a link that is dropped and not taken would be opened in place of the page.
    for (const type of ['dragover', 'drop']) container.addEventListener(type, event => event.preventDefault())
    // What couldn't be read, or is pasted while an input method composes, the browser would put into the page uncleaned.
    container.addEventListener('paste', event => {
      if (event.defaultPrevented || !view.editable) return
      event.preventDefault()
      view.pasteText(event.clipboardData?.getData('text/plain') ?? '', event)
    })
  }

  private emit(type: 'ready' | 'focus' | 'blur' | 'change' | 'selectionchange'): void {
    this.container.dispatchEvent(new Event(type))
  }
}
