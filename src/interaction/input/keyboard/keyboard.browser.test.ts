/*
 * Types into titles through the keyboard interpreter and a text input manager, and compares the
 * requests, the editor's text and the element. Input comes in two ways. With userEvent the browser
 * carries out the keys itself, caret moves and clipboard included. Events made by script have no
 * default action, so what follows from them is the work of the listeners, and a test that needs
 * the browser's part has to play it. The tests take the place of the host: show tells which title
 * there is and whether it is being edited.
 */
import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { emptyViewportMetrics } from '../../../toolkit/viewport/viewportMetrics'
import { makeTextInputManager, type TextInputManager } from '../../text/textInputManager'
import type { TextInputView } from '../../text/textInputView'
import type { InterpretationOptions } from '../eventInterpretation'
import { startInput } from '../inputSteps.fixture'
import { type KeyboardInterpreterOptions, makeKeyboardInterpreter } from './keyboard'

/**
 * Answers a focused viewport that contains the input element, with no title rendered yet. A test
 * that passes its own onEditRequest gets the requests there, and the list of lines stays empty.
 */
function startTyping(options: KeyboardInterpreterOptions = {}, receivers: Partial<InterpretationOptions> = {}) {
  const onTypingAttributes = vi.fn()
  const manager = makeTextInputManager(document, onTypingAttributes)
  const requests: string[] = []
  // Control stands for undo and for the line break, whatever platform the tests run on.
  const interpreter = makeKeyboardInterpreter({
    preventAutoFocusInputElement: true,
    translatesCtrlEnterAsInsertingLineBreak: true,
    translatesCtrlZAsUndo: true,
    ...options,
  })
  const { viewport } = startInput(interpreter, {
    textInputManager: manager,
    onEditRequest(request) {
      const line = request.kind === 'input' ? `"${request.text}"` : request.kind
      // Changes of the selection are left out, and a line that equals the one before it is written
      // once. So a report that only repeats the text doesn't show, and neither does a change of
      // format alone.
      if (line !== 'selectionChange' && line !== requests.at(-1)) requests.push(line)
    },
    ...receivers,
  })
  // startInput leaves a clock that moves only by hand. From here on delayed work, such as the
  // focus report after 10 ms, has to happen by itself.
  vi.useRealTimers()
  // A div takes the focus only with a tab index.
  viewport.tabIndex = 0
  viewport.append(manager.container)
  viewport.focus()
  // The text serves as the id too. The same text again updates the title, for example to end its
  // edit with active false, while another text opens another title. Where content is given, the
  // first argument is just the id.
  const show = (text: string, changes: Partial<TextInputView> = {}) =>
    manager.render({
      id: text,
      type: 'text',
      x: 10,
      y: 20,
      width: 200,
      height: 40,
      content: [{ text }],
      active: true,
      ...changes,
    })
  return { manager, viewport, requests, show, onTypingAttributes }
}

/**
 * Timeouts of 0 that were set before this one have run when it resolves.
 */
const nextTimer = () => new Promise(resolve => setTimeout(resolve))

// The caret starts behind "ab". In the first row c gives "abc", two steps to the left put the
// caret behind the a, X goes there, and Delete takes the b. In the fourth, Control+Z takes back
// the c, Y brings it again, and Control+Backspace deletes the whole word. In the fifth nothing has
// been typed, so there is no step to undo. In the last the b is selected, cut, and pasted twice.
test.each<[string, string[]]>([
  ['c{ArrowLeft}{ArrowLeft}X{Delete}{Enter}', ['"abc"', '"aXbc"', '"aXc"', 'finish']],
  ['{Shift>}{Enter}{/Shift}c{Control>}{Enter}{/Control}', ['"ab\n"', '"ab\nc"', '"ab\nc\n"']],
  ['{Tab}', ['finish']],
  ['c{Control>}zy{Backspace}{/Control}{Escape}', ['"abc"', '"ab"', '"abc"', '""', 'cancel']],
  ['{Control>}abiuzy{/Control}', []],
  ['{Shift>}{ArrowLeft}{/Shift}{Control>}xvv{/Control}', ['"a"', '"ab"', '"abb"']],
])('in the title "ab", the keys %s', async (keys, expected) => {
  const { requests, show, manager } = startTyping()
  show('ab')
  await userEvent.keyboard(keys)
  expect(requests).toEqual(expected)
  // The element and the editor must agree after any row, since either can be changed without the
  // other.
  expect(manager.container.textContent).toBe(manager.currentText().text)
})

test('the canvas knows the arrows and Escape, and has the focus again when an edit is over', async () => {
  const onFocusChange = vi.fn()
  const { requests, show } = startTyping({}, { onFocusChange })
  show('ab')
  // The report comes with a delay, and several changes of the focus within it make one report.
  await expect.poll(() => onFocusChange.mock.lastCall).toEqual(['textInput'])
  show('ab', { active: false })
  // The x is no canvas key. Space and Home are, but they have no request: they are only kept from
  // scrolling the page.
  await userEvent.keyboard('{ArrowUp}{ArrowRight}x {Home}{Escape}')
  expect(requests).toEqual(['moveUp', 'moveRight', 'cancel'])
  await expect.poll(() => onFocusChange.mock.lastCall).toEqual(['canvas'])
})

test('an input that only waits takes the focus from nobody', () => {
  const { show, viewport } = startTyping()
  const field = viewport.appendChild(document.createElement('input'))
  field.focus()
  show('ab', { active: false })
  expect(document.activeElement).toBe(field)
})

test('a key that starts no edit is forgotten', async () => {
  const { requests, show, manager } = startTyping()
  show('', { active: false })
  manager.focus()
  await userEvent.keyboard('x')
  // Nobody answers the x by showing the title as active, so by the next timer the letter is
  // dropped. If it stayed, the y would give "xy".
  await nextTimer()
  await userEvent.keyboard('y')
  expect(requests).toEqual(['"x"', '"y"'])
})

test('there are typing attributes only during an edit, also when it ends in the turn of a change', async () => {
  const { show, manager, onTypingAttributes } = startTyping()
  show('ab', { fontSize: 20 })
  expect(onTypingAttributes).toHaveBeenLastCalledWith({ fontSize: 20 })
  manager.insertText('c')
  show('ab', { fontSize: 20, active: false })
  // Leaves time for a call that was put off when the text changed. It would come last and bring
  // the font size back after the edit.
  await nextTimer()
  expect(onTypingAttributes).toHaveBeenLastCalledWith({})
})

test('a letter looks like the text in front of it, or as was chosen for it', async () => {
  const { show, manager } = startTyping()
  const spans = () => manager.currentText().textSpans
  show('', { content: [{ text: 'ab' }, { text: 'c', fontWeight: 700 }] })
  // The bold c and the plain b go, so the x stands behind the plain a and joins its span.
  await userEvent.keyboard('{Backspace}{Backspace}x')
  expect(spans()).toEqual([{ text: 'ax' }])
  manager.applyTextAttributes(() => ({ fontItalic: true }))
  await userEvent.keyboard('y')
  expect(spans()).toEqual([{ text: 'ax' }, { text: 'y', fontItalic: true }])
})

test("what is typed follows the title's style when somebody else changes that", async () => {
  const { show, manager } = startTyping()
  const looks = (fontSize: number, red: number) => ({ fontSize, textBackgroundColor: { r: red, g: 0, b: 0, a: 1 } })
  show('ab', looks(20, 255))
  manager.applyTextAttributes(() => ({ fontWeight: 700 }))
  // The bold was chosen for the next letter and outlasts this update. The size and the background
  // belong to the title, so they turn up in its default attributes and not in the span of the c.
  show('ab', looks(30, 0))
  await userEvent.keyboard('c')
  const { textSpans, defaultAttributes } = manager.currentText()
  expect(textSpans).toEqual([{ text: 'ab' }, { text: 'c', fontWeight: 700 }])
  expect(defaultAttributes).toEqual(looks(30, 0))
})

test('a letter over a selected title has the style that the title got after it was selected', async () => {
  const onEditRequest = vi.fn()
  const { show, manager } = startTyping({}, { onEditRequest })
  show('ab', { fontSize: 20, active: false })
  manager.focus()
  show('ab', { fontSize: 30, active: false })
  await userEvent.keyboard('c')
  // The text is "c" alone because the first key takes the place of a title that is only selected.
  expect(onEditRequest.mock.lastCall).toMatchObject([{ text: 'c', defaultAttributes: { fontSize: 30 } }])
})

test.each([
  ['a cell', '<table><tr><td>Loaf</td></tr></table>', ['"abLoaf"', '"aLoafbLoaf"']],
  ['a paragraph', '<p>Loaf</p>', ['"abLoaf"', '"aLoaf\nbLoaf"']],
])(
  'the line breaks behind %s make no empty line, and join no paragraph to the next word',
  async (_, html, expected) => {
    const { requests, show, manager } = startTyping()
    show('ab')
    const dataTransfer = new DataTransfer()
    // The plain text is the same for the cell and the paragraph. Only the HTML can tell whether a
    // break belongs between the pasted words and what follows.
    dataTransfer.setData('text/plain', 'Loaf\r\n\r\n')
    dataTransfer.setData('text/html', html)
    const paste = () =>
      manager.container.dispatchEvent(new InputEvent('beforeinput', { inputType: 'insertFromPaste', dataTransfer }))
    paste()
    await userEvent.keyboard('{Home}{ArrowRight}')
    // Now the b follows the caret. A paragraph keeps one break in front of it, a cell none; in the
    // first paste, at the end of the title, both lost all their breaks.
    paste()
    expect(requests).toEqual(expected)
  },
)

test('of HTML without a plain text, a title takes the words alone', () => {
  const { show, manager } = startTyping()
  show('ab')
  const dataTransfer = new DataTransfer()
  dataTransfer.setData('text/html', '<style>p {}</style><p>Lo<b>af</b></p><p>x</p>')
  manager.container.dispatchEvent(new InputEvent('beforeinput', { inputType: 'insertFromPaste', dataTransfer }))
  // The style sheet's text is left out, the bold part makes no span of its own, and the two
  // paragraphs are parted by one break with none at the end.
  expect(manager.currentText().textSpans).toEqual([{ text: 'abLoaf\nx' }])
})

test('the first key replaces a placeholder', async () => {
  const { requests, show } = startTyping()
  show('', { titleUnedited: true, placeholder: 'Main Topic' })
  await userEvent.keyboard('x')
  expect(requests).toEqual(['"x"'])
})

test('a line break leaves a title alone that is only selected', async () => {
  const { requests, show, manager } = startTyping()
  show('ab', { active: false })
  manager.focus()
  // Without an active title the key handler skips the line break, which would replace "ab", and
  // cancels Enter without a request.
  await userEvent.keyboard('{Control>}{Enter}{/Control}{Shift>}{Enter}{/Shift}')
  expect(requests).toEqual([])
})

test.each([
  [400, '"ab\n"'],
  [600, 'finish'],
])("a soft keyboard's Enter, %i ms after its Shift", (delay, expected) => {
  const { requests, show, manager } = startTyping()
  show('ab')
  vi.useFakeTimers()
  // These events have an empty code and no modifier flags, as breaksLine expects of a soft
  // keyboard. It then asks the modifier memory, where the Shift still counts after 400 ms but no
  // longer after 600.
  const press = (key: string) => manager.container.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }))
  press('Shift')
  vi.advanceTimersByTime(delay)
  press('Enter')
  expect(requests).toEqual([expected])
})

test('the history of one edit reaches nothing of the next, and a title that is not open takes no edit', () => {
  const { requests, show, manager } = startTyping()
  show('ab')
  manager.insertText('c')
  show('other')
  // The c was typed into "ab". If its step were still there, this would bring the text of the
  // former title into the new one.
  manager.editor.undo()
  expect(manager.currentText().text).toBe('other')
  show('other', { active: false })
  manager.insertText('c')
  expect(requests).toEqual(['"abc"'])
})

test('a word that the web view selects to compose it anew is replaced', () => {
  const { requests, show, manager } = startTyping()
  const { container } = manager
  show('one two')
  const text = container.firstChild!.firstChild!
  // The composition takes this range over as what it replaces, because the page's selected text
  // equals the editor's. Without that the word would be added at the caret.
  getSelection()?.setBaseAndExtent(text, 0, text, 3)
  container.dispatchEvent(new CompositionEvent('compositionstart'))
  container.dispatchEvent(new CompositionEvent('compositionupdate', { data: 'one' }))
  container.dispatchEvent(new InputEvent('beforeinput', { inputType: 'insertCompositionText', data: 'one' }))
  // The final text differs from what was composed last, and the final one counts.
  container.dispatchEvent(new CompositionEvent('compositionend', { data: 'once' }))
  expect(requests).toEqual(['"once two"'])
})

test('composed text stays where somebody else changes the look of the title, which shows at its end', () => {
  const { requests, show, manager } = startTyping()
  const { container } = manager
  show('one ')
  container.dispatchEvent(new CompositionEvent('compositionstart'))
  container.dispatchEvent(new InputEvent('beforeinput', { inputType: 'insertCompositionText', data: 'two' }))
  // As the browser does.
  container.firstChild!.firstChild!.nodeValue = 'one two'
  // A redraw at this moment would take away the node that the input method is writing to. The new
  // weight has to wait for the end of the composition.
  show('one ', { fontWeight: 700 })
  expect(container.textContent).toBe('one two')
  container.dispatchEvent(new CompositionEvent('compositionend', { data: 'two' }))
  expect(requests).toEqual(['"one two"'])
  expect(container.querySelector('span')?.style.fontWeight).toBe('700')
})

test('a format that is chosen in the middle of a composed word holds for what follows, also before the end', async () => {
  const onEditRequest = vi.fn()
  const { show, manager } = startTyping({}, { onEditRequest })
  const { container } = manager
  show('', { content: [{ text: 'one t' }, { text: 'wo', fontItalic: true }] })
  // Selects "two" across both spans, from offset 4 of "one t" to the end of the italic "wo".
  getSelection()?.setBaseAndExtent(container.firstChild!.firstChild!, 4, container.lastChild!.firstChild!, 2)
  const compose = (data: string) => {
    container.dispatchEvent(new InputEvent('beforeinput', { inputType: 'insertCompositionText', data }))
    container.dispatchEvent(new InputEvent('input'))
  }
  container.dispatchEvent(new CompositionEvent('compositionstart'))
  compose('th')
  manager.applyTextAttributes(() => ({ fontWeight: 700 }))
  compose('three')
  // "th" was settled when the bold was chosen. "three" begins with it, so only the rest, "ree", is
  // bold, and the caret stands behind its three letters in the second span.
  const end = { index: 1, offset: 3 }
  const textSpans = [{ text: 'one th' }, { text: 'ree', fontWeight: 700 }]
  expect(onEditRequest.mock.lastCall).toMatchObject([{ textSpans, selection: { anchor: end, focus: end } }])
  // The word shrinks to its settled part and no bold letter is left. The chosen weight must
  // survive all the same, which the next letter shows.
  container.dispatchEvent(new CompositionEvent('compositionend', { data: 'th' }))
  await userEvent.keyboard('!')
  expect(manager.currentText().textSpans).toEqual([{ text: 'one th' }, { text: '!', fontWeight: 700 }])
})

const makeBold = (manager: TextInputManager) => manager.applyTextAttributes(() => ({ fontWeight: 700 }))

// Brackets mark bold text. After the format "two" is still selected, so the letter replaces it and
// is bold. After the cut the caret stands between the two spaces.
test.each<[string, (manager: TextInputManager) => void, string, string]>([
  ['a format', makeBold, 'one two three', 'one [!] three'],
  ['a cut', manager => manager.deleteText(), 'one  three', 'one ! three'],
])('%s is drawn at once, and the next letter goes where the person sees the caret', (_, edit, drawn, expected) => {
  const { show, manager } = startTyping()
  const { container } = manager
  const sketch = () =>
    manager
      .currentText()
      .textSpans.map(({ text, fontWeight }) => (fontWeight ? `[${text}]` : text))
      .join('')
  show('one two three')
  const text = container.firstChild!.firstChild!
  getSelection()?.setBaseAndExtent(text, 4, text, 7)
  // The browser tells of a changed selection only in a later turn, but the edit follows at once.
  manager.syncSelectionFromDOM()
  edit(manager)
  expect(container.textContent).toBe(drawn)
  container.dispatchEvent(new InputEvent('beforeinput', { inputType: 'insertText', data: '!' }))
  expect(sketch()).toBe(expected)
})

test('a format is told before the title is left, by a key or by a press elsewhere', () => {
  const { requests, show, manager, viewport } = startTyping()
  show('one')
  makeBold(manager)
  manager.container.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }))
  show('two')
  makeBold(manager)
  viewport.dispatchEvent(new PointerEvent('pointerdown'))
  // The lines don't show the bold, just that the text was reported before the request to finish.
  // No timer runs before this check, so a report that came later would be missing.
  expect(requests).toEqual(['"one"', 'finish', '"two"'])
})

test('what is composed when the next title opens does not turn up in that one', () => {
  const { requests, show, manager } = startTyping()
  show('one')
  manager.container.dispatchEvent(new CompositionEvent('compositionstart'))
  manager.container.dispatchEvent(new InputEvent('beforeinput', { inputType: 'insertCompositionText', data: 'two' }))
  show('next')
  manager.container.dispatchEvent(new InputEvent('beforeinput', { inputType: 'insertText', data: '!' }))
  // The composed "two" reaches neither title: it is not reported for the first one either.
  expect(requests).toEqual(['"next!"'])
})

test('composed text stays when a page in a frame takes the focus, of which the browser tells nothing else', () => {
  const { requests, show, manager } = startTyping()
  show('one ')
  manager.container.dispatchEvent(new CompositionEvent('compositionstart'))
  manager.container.dispatchEvent(new InputEvent('beforeinput', { inputType: 'insertCompositionText', data: 'two' }))
  // No "compositionend" follows here. The blur alone has to type what has been composed so far.
  manager.container.dispatchEvent(new FocusEvent('blur'))
  expect(requests).toEqual(['"one two"'])
})

// Browsers give the key code 229 to keys that went through an input method. Enter and Escape do
// nothing more then, unless an "insertParagraph" shows that the Enter was also meant for the
// title. Shift+Enter and Tab act without such a sign.
test.each<[KeyboardEventInit, string | null, string[]]>([
  [{ key: 'Enter' }, null, []],
  [{ key: 'Escape' }, null, []],
  [{ key: 'Enter' }, 'insertParagraph', ['finish']],
  [{ key: 'Enter', shiftKey: true }, null, ['"ab한\n"']],
  [{ key: 'Tab' }, null, ['finish']],
])('a key reported behind the composition that it ended: %o, followed by %s', (key, inputType, expected) => {
  const { requests, show, manager } = startTyping()
  show('ab')
  const events = [
    new CompositionEvent('compositionstart'),
    new InputEvent('beforeinput', { inputType: 'insertFromComposition', data: '한' }),
    new CompositionEvent('compositionend', { data: '한' }),
    new KeyboardEvent('keydown', { ...key, keyCode: 229 }),
    ...(inputType ? [new InputEvent('beforeinput', { inputType })] : []),
  ]
  for (const event of events) manager.container.dispatchEvent(event)
  // The syllable comes twice, with the "beforeinput" and with the end of the composition, but is
  // typed once.
  expect(requests).toEqual(['"ab한"', ...expected])
})

test('the input keeps the focus while the map can only be read for a time', () => {
  const { show, manager } = startTyping()
  show('ab', { active: false })
  manager.focus()
  // The focus is checked after each switch, since an element that stops being editable may lose
  // it.
  for (const isReadonly of [true, false]) {
    manager.setReadonly(isReadonly)
    expect(document.activeElement).toBe(manager.container)
  }
})

test('the input follows the zoom, and a map that is only read takes no edit', () => {
  const { show, manager } = startTyping()
  manager.setReadonly(true)
  show('ab')
  manager.insertText('c')
  expect(manager.currentText().text).toBe('ab')
  manager.updateForMetricsChange({
    ...emptyViewportMetrics(),
    zoomScale: 2,
    contentMargins: { left: 800, top: 600, right: 0, bottom: 0 },
    contentBounds: { x: -100, y: -50, width: 0, height: 0 },
  })
  // The title at 10,20 lies 110 and 70 from the corner of the content bounds at -100,-50. Doubled
  // by the zoom and added to the margins, that makes 800 + 220 = 1020 and 600 + 140 = 740.
  expect(manager.container.style).toMatchObject({ left: '1020px', top: '740px', transform: 'scale(2)' })
})
