/*
 * Types into the map in a real browser, by keys, input methods, fingers and mouse, and checks that
 * no letter is lost or ends up in the wrong topic. All tests use one host and one page in turn, so
 * those that resize the window set it back at the end. A typical test shows a small map, selects
 * or clicks a topic, types, and compares the map with a sketch in which children stand in
 * parentheses. Later tests measure letters on the screen to see that the open title covers the
 * drawn one. Where timing is the point, events are sent together without waiting for each other.
 */
import type { CDPSession } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { fingerOf } from '../gestures/hands'
import { type OpenHost, openHost } from '../openHost'
import { click, expectEditing, expectMap, middleOf, showMap, textInputOf, titleOf, topic } from './typingHost'

let host: OpenHost
/**
 * Compositions, touches and bare key events go through this session, bypassing the keyboard
 * helper.
 */
let devTools: CDPSession

beforeAll(async () => {
  host = await openHost()
  await host.open('samples/plain')
  devTools = await host.page.context().newCDPSession(host.page)
})
afterEach(() => expect(host.errors).toEqual([]))
afterAll(() => host.close())

/** Keys as fast as the browser takes them; names of keys stand in braces. */
async function press(keys: string): Promise<void> {
  // A match is either a name in braces or one single character: "a{Shift+Tab}" presses "a" and
  // then "Shift+Tab". The dot matches no line break, so Enter has to be written as a name.
  for (const [character, name] of keys.matchAll(/\{(.+?)\}|./g)) await host.page.keyboard.press(name ?? character)
}

test('a map is written with the keyboard alone, without a lost letter', async () => {
  await showMap(host, topic('root'))
  await host.send('SelectTopic', { id: 'root' })
  // Typing on a topic that is just selected replaces its title, so no F2 is needed here.
  await press('Plan{Enter}')
  const branches = ['one', 'two', 'three', 'four', 'five']
  // The first branch is made from the root with Tab, the others with Enter from the branch before,
  // to which the last arrow returns. "a b" is one title with a space in it. The Tab after "c" just
  // ends the edit, and the Enter behind it makes the sibling "d".
  for (const [index, name] of branches.entries()) {
    await press(
      `{${index === 0 ? 'Tab' : 'Enter'}}${name}{Enter}{Tab}a b{Enter}{Enter}c{Tab}{Enter}d{Enter}{ArrowLeft}`,
    )
  }
  // Adds "!" to the last branch, then makes one more topic and deletes it again, so that it must
  // not show in the sketch.
  await press('{F2}!{Enter}{Enter}{Escape}{Delete}')
  await expectMap(host, `Plan(${branches.map(name => `${name.replace('five', 'five!')}(a b c d)`).join(' ')})`)
  expect(await host.eventNames()).toContain('ShowSoftInput')
})

test('a title that is far too long for a map is drawn and edited at its beginning, and kept whole', async () => {
  // The title has 5 + 50,000 × 10 = 500,005 characters, of which fewer than 11,000 may be drawn.
  const title = `Words${' and words'.repeat(50_000)}`
  await showMap(host, topic('root', { id: 'long', title }))
  const drawn = (await titleOf(host, 'Words').textContent())!
  expect(drawn.length).toBeLessThan(11_000)
  await host.send('SelectTopic', { id: 'long' })
  // In front of the dots that stand for the rest.
  await press('{F2}{ArrowLeft}-in-{Control+Home}More {Enter}')
  // The last drawn character stands for the rest, so one less than the drawn length is the place
  // in the whole title where "-in-" was typed. What follows that place has to come back unharmed
  // although the editor never showed it.
  const cut = drawn.length - 1
  await expectMap(host, `root(More ${title.slice(0, cut)}-in-${title.slice(cut)})`)
  // Selecting all stands for the whole title here, including the part that isn't shown: nothing of
  // it may remain behind "Short".
  await press('{F2}{Control+a}Short{Enter}')
  await expectMap(host, 'root(Short)')
})

/**
 * Each step replaces the text of the composition so far and puts the caret at its end. An empty
 * step takes the composition away without leaving text.
 */
async function compose(...steps: readonly string[]): Promise<void> {
  for (const text of steps) {
    await devTools.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
  }
}
/**
 * Ends the composition with this text in its place, as a choice in an input method does.
 */
const confirm = (text: string) => devTools.send('Input.insertText', { text })

test.each<[string, () => Promise<unknown>, string]>([
  [
    'Chinese over a placeholder',
    async () => {
      // Tab gives "old" a child whose placeholder is open for editing. The composition must wait
      // for that, or its first letters could go elsewhere.
      await press('{Tab}')
      await expectEditing(host, true)
      await compose('n', 'ni', 'ni hao')
      await confirm('你好')
      await press('{Enter}')
    },
    'root(old(你好) other)',
  ],
  [
    'Korean, a syllable at a time, right over a selected topic',
    async () => {
      // No F2 comes first, so the composition itself has to open the title. Its first syllable
      // replaces "old" and the second one is added behind it.
      await compose('ㅎ', '하', '한')
      await confirm('한')
      await compose('ㄱ', '그', '글')
      await confirm('글')
      await press('{Enter}')
    },
    'root(한글 other)',
  ],
  [
    'a dead key over a selection',
    async () => {
      // The caret goes from the end to between "l" and "d", and the "l" is then selected. The
      // accented letter replaces it and "!" follows, which gives "oé!d".
      await press('{F2}{ArrowLeft}{Shift+ArrowLeft}')
      await compose('´')
      await confirm('é')
      await press('!{Enter}')
    },
    'root(oé!d other)',
  ],
  [
    'an accent in place of a letter',
    async () => {
      // "old" becomes "ol" and then "olu". The range from 2 to 3 is the "u", which the composition
      // replaces although it was typed before as an ordinary letter.
      await press('{F2}{Backspace}u')
      const replaced = { replacementStart: 2, replacementEnd: 3 }
      await devTools.send('Input.imeSetComposition', { text: 'ü', selectionStart: 1, selectionEnd: 1, ...replaced })
      await confirm('ü')
      await press('{Enter}')
    },
    'root(olü other)',
  ],
  [
    'cancelled',
    async () => {
      await press('{F2}')
      await compose('ni', '')
      await press('!{Enter}')
    },
    'root(old! other)',
  ],
  [
    'with Ctrl+Z in the middle',
    async () => {
      await press('{F2}')
      await compose('ni')
      // The undo must not reach into the title while a composition is open. After that is
      // cancelled, "old" is still whole.
      await press('{Control+z}')
      await compose('')
      await press('!{Enter}')
    },
    'root(old! other)',
  ],
  [
    'with a key that it leaves alone',
    async () => {
      await press('{F2}')
      // Nothing is confirmed here: the key that follows has to keep the letters composed so far
      // and put its own behind them.
      await compose('ni')
      await press('!{Enter}')
    },
    'root(oldni! other)',
  ],
  [
    'with a Tab that it leaves alone',
    async () => {
      await press('{F2}')
      await compose('ni')
      await press('{Tab}')
    },
    'root(oldni other)',
  ],
  [
    'with another format in the middle',
    async () => {
      await press('{F2}!')
      await compose('ni')
      // A command from outside changes the title while the composition is open. The next step must
      // still replace "ni", not come on top of it.
      await host.send('ChangeBooleanProperty', { key: 'topicFontBold', value: true })
      await compose('nih')
      await confirm('nihao')
      await press('?{Enter}')
    },
    'root(old!nihao? other)',
  ],
  [
    'cut short by a click elsewhere',
    async () => {
      await press('{F2}')
      await compose('하')
      // The click ends both the composition and the edit, and the syllable stays in "old". The F2
      // that follows opens "other".
      await click(host, 'other')
      await expectEditing(host, false)
      await press('{F2}!{Enter}')
    },
    'root(old하 other!)',
  ],
])('an input method: %s', async (_, type, sketch) => {
  await showMap(host, topic('root', topic('old'), topic('other')))
  await host.send('SelectTopic', { id: 'old' })
  await type()
  await expectMap(host, sketch)
})

test('a text waits for the keys after a click, but not after a tap, which would bring up a soft keyboard', async () => {
  await showMap(host, topic('root', topic('old')))
  // Whether a text input is there is not the question, but whether it has the focus, since that is
  // what brings up a soft keyboard.
  const hasFocus = () => textInputOf(host).evaluate(input => input === document.activeElement)
  const finger = await fingerOf(host)
  await finger.tap(await middleOf(host, 'old'))
  await expect.poll(hasFocus).toBe(false)
  await click(host, 'old')
  await expect.poll(hasFocus).toBe(true)
})

test('Shift+Tab leaves the map for the bar above it, and Tab comes back', async () => {
  await showMap(host, topic('root', topic('old')))
  await click(host, 'old')
  await press('{Shift+Tab}')
  // The count tells that one of the bar's buttons has the focus. The selection stays on "old", so
  // after the Tab back the letters replace its title.
  expect(await host.page.locator('header button:focus').count()).toBe(1)
  await press('{Tab}new{Enter}')
  await expectMap(host, 'root(new)')
})

test('after a dialog the map gets the keys, though the bar had them before the map was clicked', async () => {
  await showMap(host, topic('root', topic('old')))
  // The bar gets the focus first and the click moves it to the map. What the dialog gives the
  // focus back to must be the latter.
  await host.page.locator('header button').first().focus()
  await click(host, 'old')
  await host.menu('Insert', 'Labels…')
  await press('label{Enter}')
  // Letters typed while the dialog is still there would go into it and not into the map.
  await host.page.locator('dialog').waitFor({ state: 'detached' })
  await press('new{Enter}')
  await expectMap(host, 'root(new)')
})

// The menu takes the focus, and afterwards the title must be as it was, with caret and selection.
// In the first row "on" is selected and " more" replaces it, which leaves two spaces. In the
// second "older" loses its "r" and gets "st". In the fourth the first undo takes the to-do back
// and the second the writing, so the topic is merely selected again.
test.each([
  ['goes on where the person was', '{F2} and on{Shift+ArrowLeft}{Shift+ArrowLeft}', ' more', 'root(old and  more)'],
  ['goes on with Backspace', '{F2}er', '{Backspace}st', 'root(oldest)'],
  ['goes on when the command is undone', '{F2} and ', '{Control+z}on', 'root(old and on)'],
  ['is replaced when the writing is undone, too', 'typed', '{Control+z}{Control+z}new', 'root(new)'],
  ['is replaced after Escape', '{F2} and ', '{Escape}new', 'root(new)'],
  ['is replaced if it was only selected', '', 'new', 'root(new)'],
])('a title in which a command was chosen from a menu %s', async (_, before, after, map) => {
  await showMap(host, topic('root', topic('old')))
  await host.send('SelectTopic', { id: 'old' })
  await press(before)
  await host.menu('Insert', 'To-do')
  await press(`${after}{Enter}`)
  await expectMap(host, map)
})

test('a word that is dragged to another place in its title is moved', async () => {
  await showMap(host, topic('root', topic('one two')))
  await host.send('SelectTopic', { id: 'one two' })
  await press('{F2}')
  await expectEditing(host, true)
  const { x, y, width, height } = (await textInputOf(host).boundingBox())!
  const { mouse } = host.page
  // The double click selects "one". Pressing again on the selected word starts a drag instead of a
  // new selection, and releasing at the right edge drops it behind "two". The space in front of
  // "two" stays, and the caret is behind the dropped word.
  await mouse.dblclick(x + 5, y + height / 2)
  await mouse.down()
  await mouse.move(x + width - 1, y + height / 2, { steps: 5 })
  await mouse.up()
  await press('!{Enter}')
  await expectMap(host, 'root( twoone!)')
})

test('a title keeps what is typed, whether it was open before several topics are selected or opens then', async () => {
  await showMap(host, topic('root', topic('one'), topic('two')))
  await click(host, 'one')
  await press('{F2}{End}!')
  await host.menu('View', 'Select several')
  await click(host, 'two')
  await click(host, 'root')
  // The click on "two" ends the edit of "one", which isn't among the selected topics.
  await expect.poll(() => host.event('UpdateSelectedTopics')).toMatchObject({ ids: ['two', 'root'] })
  // A second click takes "two" out of the selection. The root alone is left, so Tab makes the new
  // topic a child of the root.
  await click(host, 'two')
  await press('{Tab}new')
  await expectEditing(host, true)
  await click(host, 'two')
  await expectMap(host, 'root(one! two new)')
})

test('what is typed right behind a drop is the title of the dropped topic', async () => {
  await showMap(host, topic('root', topic('one', topic('kid')), topic('two')))
  const [from, onto] = [await middleOf(host, 'two'), await middleOf(host, 'one')]
  const { mouse, keyboard } = host.page
  await mouse.move(from.x, from.y)
  await mouse.down()
  // Moves past the middle of "one" to its right, where a drop makes the topic a child, behind
  // "kid".
  await mouse.move(onto.x + 60, onto.y, { steps: 5 })
  // Sent without waiting, as on a busy machine.
  await Promise.all([mouse.up(), keyboard.press('n'), keyboard.press('e'), keyboard.press('w')])
  await press('{Enter}')
  await expectMap(host, 'root(one(kid new))')
})

test.each([
  ['a copy', 'd', 'root(one new)'],
  ['the undo of a deletion', 'z', 'root(new)'],
])('what is typed right behind %s is the title of what has come', async (_, key, map) => {
  await showMap(host, topic('root', topic('one')))
  await click(host, 'one')
  // The deletion is finished and checked beforehand, so that only the undo and the letters race
  // each other.
  if (key === 'z') {
    await press('{Delete}')
    await expectMap(host, 'root')
  }
  // Sent without waiting, as on a busy machine.
  const keys = [{ key, modifiers: 2 }, ...[...'new'].map(letter => ({ key: letter, text: letter }))]
  await Promise.all(keys.map(each => devTools.send('Input.dispatchKeyEvent', { type: 'keyDown', ...each })))
  await press('{Enter}')
  await expectMap(host, map)
})

test('Ctrl+Z right after Enter takes back the new topic, and that alone', async () => {
  await showMap(host, topic('root', topic('one')))
  await click(host, 'one')
  // Ctrl+D puts a copy beside the topic, and Enter makes a further topic whose title opens at
  // once. The undo has to remove just that one, and a second undo the copy.
  await press('{Control+d}{Enter}')
  await expectEditing(host, true)
  await press('{Control+z}')
  await expectMap(host, 'root(one one)')
  await press('{Control+z}')
  await expectMap(host, 'root(one)')
})

test('a Ctrl+Z that is held in a title takes back what was typed there, and nothing of the map', async () => {
  await showMap(host, topic('root', topic('one')))
  await click(host, 'one')
  await press('{Control+d}{F2}ab')
  await host.page.keyboard.down('Control')
  // Pressing a key that is already down counts as its repetition. Six undos meet two typed
  // letters, so some find nothing left to undo in the title, and they must not go on to the copy
  // made before.
  for (let times = 0; times < 6; times++) await host.page.keyboard.down('z')
  await host.page.keyboard.up('z')
  await host.page.keyboard.up('Control')
  await press('{Enter}')
  await expectMap(host, 'root(one one)')
})

test('a Hebrew keyboard copies and undoes, on the map and in a title', async () => {
  await showMap(host, topic('root', topic('one')))
  await click(host, 'one')
  // The key gives the Hebrew letter and the code the place on the keyboard, so the commands have
  // to be found by the code.
  const pressWithCtrl = (key: string, code: string) =>
    devTools.send('Input.dispatchKeyEvent', { type: 'keyDown', key, code, modifiers: 2 })
  await pressWithCtrl('ג', 'KeyD')
  await expectMap(host, 'root(one one)')
  await pressWithCtrl('ז', 'KeyZ')
  await expectMap(host, 'root(one)')
  await press('{F2}ab')
  // In an open title the undo takes back one letter, so "oneab" becomes "onea".
  await pressWithCtrl('ז', 'KeyZ')
  await press('{Enter}')
  await expectMap(host, 'root(onea)')
})

test.each([
  ['on', 0],
  ['beside', 3],
])('after a double tap %s a placeholder, typing replaces it', async (_, distance) => {
  await showMap(host, topic('root', { ...topic('Main Topic'), titleUnedited: true }))
  const { x, y } = await middleOf(host, 'Main Topic')
  // The second case taps 3 pixels above the upper edge of the drawn title, the first in its
  // middle.
  const top = (await titleOf(host, 'Main Topic').boundingBox())?.y ?? y
  const point = { x, y: distance ? top - distance : y }
  // Sent without waiting, so that a busy machine doesn't make two taps of it.
  const tap = () => [
    devTools.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [point] }),
    devTools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] }),
  ]
  await Promise.all([...tap(), ...tap()])
  await expectEditing(host, true)
  await press('new{Enter}')
  await expectMap(host, 'root(new)')
})

test('a format and a Cut in an open title are kept when the edit ends in the same turn', async () => {
  await showMap(host, topic('root', topic('abcd')))
  await host.send('SelectTopic', { id: 'abcd' })
  // Selects the last letter and sends the command and the end of the edit within one evaluate, so
  // the page gets no turn in between. A change that was put off until later would be lost with the
  // editor.
  const changeLast = async (name: string, payload = {}) => {
    await press('{F2}{Shift+ArrowLeft}')
    await host.editor().evaluate(
      ([command, value]) => {
        window.toReedchime(command, value)
        window.toReedchime('FinishEditingTitle')
      },
      [name, payload] as const,
    )
    await expectEditing(host, false)
  }
  await changeLast('Cut')
  await expectMap(host, 'root(abc)')
  expect((await host.event('UpdateClipboard')).plainText).toBe('d')
  // By now the title is "abc", so the "c" gets the weight, and the content has to hold two pieces,
  // "ab" without a weight and "c" with 700.
  await changeLast('ChangeBooleanProperty', { key: 'topicFontBold', value: true })
  await expect.poll(() => host.content()).toContain('[{"text":"ab"},{"text":"c","fo:font-weight":"700"}]')
})

const styled = (title: string, properties: object) => ({ ...topic(title), style: { id: title, properties } })
const WRAPPED = 'Wrapped over more than one line, since it is so very much longer than all the others'
/**
 * Two arguments for showMap: the root topic, and what else belongs to the sheet. Each kind of
 * title has a text of its own, by which the test finds it. The range "(0,0)" puts the boundary
 * around the first branch, and the relationship joins two branches by their ids.
 */
const everyKindOfTitle = [
  {
    ...topic(
      'root',
      styled('Bold', { 'fo:font-weight': '700' }),
      { ...styled('Centred\nin two lines', { 'fo:text-align': 'center' }), customWidth: 260 },
      { ...topic(WRAPPED), markers: [{ markerId: 'priority-1' }] },
      topic('שלום עולם'),
      {
        ...topic('Table', topic('row', { ...topic('cell'), labels: ['Head'] })),
        structureClass: 'org.korva.ui.spreadsheet',
      },
    ),
    boundaries: [{ id: 'boundary', range: '(0,0)', title: 'Boundary' }],
  },
  {
    relationships: [{ id: 'line', end1Id: 'Bold', end2Id: 'שלום עולם', title: 'Relationship' }],
    legend: { visibility: 'visible', position: { x: -300, y: -100 }, markers: { 'priority-1': { name: 'Urgent' } } },
  },
] as const

/** Where each letter of the element's text is. */
function lettersOf(element: Element): number[] {
  // This runs inside the page, handed to evaluate, so it can use nothing from outside its own
  // body.
  const texts = document.createTreeWalker(element, NodeFilter.SHOW_TEXT)
  const places: number[] = []
  for (let text = texts.nextNode(); text; text = texts.nextNode()) {
    // White space is left out, since the space at which a line wraps has no dependable place. Each
    // other character adds four numbers, in the order left, top, right, bottom.
    for (const { index } of text.textContent?.matchAll(/\S/g) ?? []) {
      const letter = new Range()
      letter.setStart(text, index)
      letter.setEnd(text, index + 1)
      const { left, top, right, bottom } = letter.getBoundingClientRect()
      places.push(left, top, right, bottom)
    }
  }
  return places
}

/** The drawn title is still there while it is edited, unseen. */
async function expectTypedTextOver(text: string): Promise<void> {
  const drawn = await titleOf(host, text).evaluate(lettersOf)
  const typed = await textInputOf(host).evaluate(lettersOf)
  // The letters are compared by their index, so the counts must agree first. After that no edge
  // may be off by more than one pixel.
  expect(typed, text).toHaveLength(drawn.length)
  expect(Math.max(...typed.map((place, index) => Math.abs(place - drawn[index]!))), text).toBeLessThanOrEqual(1)
}

test.each([
  [0.5, ['ZoomOut', 'ZoomOut']],
  [1, []],
  [3, ['ZoomIn', 'ZoomIn', 'ZoomIn', 'ZoomIn']],
])('at zoom %d the typed text stands where the drawn title stood', async (_, steps) => {
  await showMap(host, ...everyKindOfTitle)
  for (const text of ['Bold', 'Centred', 'Wrapped', 'שלום', 'Head', 'Boundary', 'Relationship', 'Urgent']) {
    const title = titleOf(host, text)
    // The titles are tried one after the other in the same map, so selection, zoom and position
    // are set back before each.
    for (const command of ['DeselectAll', 'ZoomInit', 'FocusCenter']) await host.send(command)
    await title.evaluate(element => {
      const { x, y, width, height } = element.getBoundingClientRect()
      // Scrolls the title to the middle of the window, so that it is still in view after zooming.
      // With x = 700, a width of 100 and a window of 1200 this scrolls by 700 − 550 = 150, which
      // leaves 550 on either side.
      element.closest('.sheet')?.scrollBy(x + (width - innerWidth) / 2, y + (height - innerHeight) / 2)
      return new Promise(resolve => requestAnimationFrame(resolve))
    })
    for (const step of steps) await host.send(step)
    await click(host, text, 2)
    await expectEditing(host, true)
    await expectTypedTextOver(text)
    await press('{Escape}')
    await expectEditing(host, false)
  }
})

test('on a small screen what is typed stays in view, and where there is no room for all of it, the caret', async () => {
  await host.page.setViewportSize({ width: 390, height: 700 })
  await showMap(host, { ...topic('root', topic('old')), structureClass: 'org.korva.ui.logic.left' })
  await host.send('SelectTopic', { id: 'old' })
  // Also checks that the situation is the one meant: for "title" the input has to fit into the
  // window, and for "caret" it has to be wider than the window. Otherwise a text of the wrong size
  // could pass unnoticed.
  const expectInView = (what: 'title' | 'caret') =>
    expect
      .poll(() =>
        textInputOf(host).evaluate((input, isTitle) => {
          const { left, right } = (isTitle ? input : getSelection()!.getRangeAt(0)).getBoundingClientRect()
          return left > 0 && right < innerWidth && input.getBoundingClientRect().width > innerWidth === !isTitle
        }, what === 'title'),
      )
      .toBe(true)
  await press(`{F2}${WRAPPED}`)
  await expectInView('title')
  // Enlarges the open title until it no longer fits into the 390 pixels of the window.
  for (let step = 0; step < 4; step++) await host.send('ZoomIn')
  await press(' and on and on')
  await expectInView('caret')
  await press('{Enter}')
  await host.send('SelectTopic', { id: 'old' })
  await host.picture()
  await press('{F2}')
  await expectInView('caret')
  await press('{Enter}')
  // The page is shared, so the tests that follow need the large window back.
  await host.page.setViewportSize({ width: 1200, height: 800 })
})

test('a title that is being typed stays in view when a phone is turned', async () => {
  await host.page.setViewportSize({ width: 390, height: 800 })
  // Eight branches put "h" far down, where the lower window after the turn would cut it off.
  const siblings = [...'abcdefgh'].map(name => topic(name))
  await showMap(host, { ...topic('root', ...siblings), structureClass: 'org.korva.ui.logic.right' })
  await host.send('SelectTopic', { id: 'h' })
  await press('{F2}')
  await expectEditing(host, true)
  await host.picture()
  await host.page.setViewportSize({ width: 800, height: 390 })
  // The distance from the lower edge of the input to that of the window: below zero, the title
  // reaches out of view.
  const roomBelow = () => textInputOf(host).evaluate(input => innerHeight - input.getBoundingClientRect().bottom)
  await host.picture()
  expect(await roomBelow()).toBeGreaterThan(0)
  // Who looks elsewhere stays there.
  await host.editor().evaluate(() => document.querySelector('.sheet')!.scrollBy(0, -300))
  await host.picture()
  // The window changes its size once more after the person has scrolled away. This time the title
  // must stay out of view, since following it would pull the person back.
  await host.page.setViewportSize({ width: 800, height: 380 })
  await host.picture()
  expect(await roomBelow()).toBeLessThan(0)
  await press('{Enter}')
  await host.page.setViewportSize({ width: 1200, height: 800 })
})

test("the typed text stands where a zone's title stood", async () => {
  await showMap(host, topic('root'))
  // Only a paste selects a zone.
  const zones = [
    { id: 'zone', title: 'Zone', position: { x: 0, y: 0 }, size: { width: 200, height: 100 }, items: ['item'] },
  ]
  const rootTopic = { id: 'holder', children: { detached: [{ ...topic('item'), position: { x: 100, y: 50 } }] } }
  // The payload has the form of a copy from another page, with JSON texts inside a JSON object.
  // The metadata names the zone that is to be pasted.
  const content = JSON.stringify({
    'content.json': JSON.stringify([{ id: 'copy', rootTopic, zones }]),
    'metadata.json': JSON.stringify({ dataStructureVersion: '3', _VKPortableZones: 'zone' }),
    'manifest.json': JSON.stringify({ 'file-entries': {} }),
  })
  const items = JSON.stringify([{ kind: 'string', mimeType: 'text/plain', content: 'Zone' }])
  await host.send('ImportSharedPastePayload', { content, items })
  await host.send('Paste')
  await expectMap(host, 'root(~item)')
  // Types the very title that the zone already has, so the typed letters can be compared with the
  // drawn ones.
  await press('Zone')
  await expectTypedTextOver('Zone')
})

test('the commit shows no frame with the old title', async () => {
  await showMap(host, topic('root', topic('before')))
  await host.send('SelectTopic', { id: 'before' })
  await press('after')
  const oldTitleShowed = host.editor().evaluate(async () => {
    // The edit ends in the same evaluate that then watches the frames, so the first frame after it
    // can't be missed.
    window.toReedchime('FinishEditingTitle')
    for (;;) {
      await new Promise(resolve => requestAnimationFrame(resolve))
      const old = [...document.querySelectorAll('foreignObject')].find(({ textContent }) => textContent === 'before')
      // Stops when the old title is gone, which is the good end, or when it can be seen. While it
      // is there but hidden the loop looks at the next frame; without the opacity option a title
      // of opacity 0 would count as visible.
      if (!old || old.checkVisibility({ opacityProperty: true })) return old !== undefined
    }
  })
  expect(await oldTitleShowed).toBe(false)
})
