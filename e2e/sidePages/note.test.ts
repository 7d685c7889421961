/*
 * Tests the note page by itself, opened by its address, through the functions that it offers on
 * `NOTE` and through keys, pastes and taps. A typical test loads a note with `edit`, changes it
 * with `type` or `paste`, and compares the last content that the page has sent. The page is loaded
 * anew before each test, but the host, the browser and the list of console messages last for the
 * whole file. Errors of the page are checked once, after the last test.
 */
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type { NotePage } from '../../src/pages/note/notePage'
import { type OpenHost, openHost } from '../openHost'
import { envelopesOf, keepEvents, payloadsOf, type SideWindow } from './openSidePage'

let host: OpenHost
let page: Page
const logs: string[] = []

beforeAll(async () => {
  host = await openHost()
  page = host.page
  await keepEvents(host)
  // The browser asks for an icon whenever it has time.
  page.on('console', message => message.location().url.endsWith('/favicon.ico') || logs.push(message.text()))
})
beforeEach(async () => {
  await page.goto(`${host.url}note.html?bridgeToken=secret`)
})
afterAll(async () => {
  await host.close()
  // An error reported here may come from any test above, as they all share the host.
  expect(host.errors).toEqual([])
})

/**
 * `evaluate` carries one argument into the page, so name and value travel as a pair. The function
 * is called with null as `this`, so the members of `NOTE` must work without their object.
 */
const call = (name: Exclude<keyof NotePage, 'hrefRange'>, argument?: unknown) =>
  page.evaluate(([member, value]) => Reflect.apply((window as SideWindow).NOTE[member], null, [value]), [
    name,
    argument,
  ] as const)

/**
 * `reset` takes the note as JSON text, and the focus is set afterwards because keys go to whatever
 * has it. Typing then starts at the end of the note.
 */
async function edit(content = ''): Promise<void> {
  await call('reset', JSON.stringify({ realHTML: { content } }))
  await call('focus')
}

/** Types the text, and presses the keys that stand in braces. */
async function type(keys: string): Promise<void> {
  // Splitting at the braces puts text at even places and keys at odd ones: "a{Enter}b" becomes
  // "a", "Enter", "b". Text that itself contains a brace can therefore not be typed this way.
  for (const [index, part] of keys.split(/[{}]/).entries()) {
    await (index % 2 ? page.keyboard.press(part) : page.keyboard.type(part))
  }
}

/**
 * The event is made by script, so the browser inserts nothing of its own, and whatever appears in
 * the note was put there by the page. The clipboard of the system stays out of it.
 */
const paste = (data: Record<string, string>) =>
  page.evaluate(entries => {
    const clipboardData = new DataTransfer()
    for (const [kind, text] of entries) clipboardData.setData(kind, text)
    document.querySelector('#note > *')?.dispatchEvent(new ClipboardEvent('paste', { clipboardData, cancelable: true }))
  }, Object.entries(data))

/**
 * Undefined means that nothing has been sent since the page was loaded, which is how tests prove
 * that a note was left unchanged. An empty `html` is returned as it is, since it could not be
 * parsed.
 */
async function savedHTML(): Promise<string | undefined> {
  const html = (await payloadsOf(page, 'NoteContent')).at(-1)?.html
  return html && JSON.parse(html).realHTML.content
}

const shownText = async () => (await page.innerText('#note')).trim()
const activeKeys = async () => (await payloadsOf(page, 'NoteState')).at(-1)?.active
const autolink = (text: string, href = `http://${text}`) =>
  `<korva-autolink><a href="${href}">${text}</a></korva-autolink>`

// Each row holds the keys and the HTML expected from them. "12. " starts a list at 12 while "1000.
// " stays text, and an undo right after a marker gives back the typed characters. Enter in an
// empty item leaves the list. An address is linked when a space or Enter ends it, without the full
// stop behind it, and a mail address is left alone.
test.each([
  ['a{Control+b}b{Meta+i} {Control+b}{Control+i} c', '<div>a<strong>b<em> </em></strong> c</div>'],
  ['12. a{Enter}- b{Enter}{Enter}c', '<ol start="12"><li>a</li><li>- b</li></ol><div>c</div>'],
  ['1000. a{Shift+Enter}- b', '<div>1000. a</div><ul><li>b</li></ul>'],
  ['12. {Control+z}', '<div>12. </div>'],
  ['- {Control+z}{Control+Shift+Z}a{Enter}b{Home}{Backspace}{Backspace}', '<ul><li>ab</li></ul>'],
  [
    '- {Tab}a{Enter}{Tab}b{Enter}c{Shift+Tab}{Enter}d{Shift+Tab}{Shift+Tab}e{Tab}f',
    '<ul><li>a<ul><li>b</li></ul></li><li>c</li></ul><div>de\tf</div>',
  ],
  ['- a{Enter}b{Control+a}{Tab}{Shift+Tab}', '<div>a</div><div>b</div>'],
  ['- ab{Enter}cd{ArrowLeft}{Shift+ArrowUp}{Enter}e', '<ul><li>a</li><li>ed</li></ul>'],
  ['- {Control+b}a{Enter}b{Shift+ArrowUp}{Enter}c', '<ul><li><strong>a</strong></li><li><strong>c</strong></li></ul>'],
  ['- a{Enter}b{Control+a}{Enter}c', '<div><br></div><div>c</div>'],
  ['a{Shift+Enter}b{Control+a}{Tab}', '<div>a<br>b</div>'],
  ['see a.org. x@b.org c', `<div>see ${autolink('a.org')}. x@b.org c</div>`],
  ['ftp://a.org{Enter}', `<div>${autolink('ftp://a.org', 'ftp://a.org')}</div><div><br></div>`],
  ['a.org/?u=http://b.org ', `<div>${autolink('a.org/?u=http://b.org')} </div>`],
  ['a.org {ArrowLeft}{ArrowLeft}x', '<div>a.orxg </div>'],
  ['a{Backspace}', ''],
  [
    'a{Enter}{Enter}b{Control+a}{Control+c}{ArrowRight}{Control+v}',
    '<div>a</div><div><br></div><div>ba</div><div><br></div><div>b</div>',
  ],
])('typing %s', async (keys, html) => {
  await edit()
  // Emptied after the reset, so that only messages caused by the typing count.
  logs.length = 0
  await type(keys)
  await expect.poll(savedHTML).toBe(html)
  expect(logs).toEqual([])
})

// Each row gives the HTML before and after the picture, the keys, and the two sides expected
// around it. In the first, the caret starts behind "b": two steps left pass "b" and the picture,
// so "c" makes "ac", and one step right passes the picture again, so "d" makes "db".
test.each([
  ['letter by letter', 'a', 'b', '{ArrowLeft}{ArrowLeft}c{ArrowRight}d', 'ac', 'db'],
  ['word by word', 'a', 'b', '{Control+ArrowLeft}{Control+ArrowLeft}c{Control+ArrowRight}d', 'ac', 'db'],
  [
    'on to an empty line',
    'a',
    '</div><div><br></div><div>b',
    '{ArrowLeft}{ArrowLeft}{ArrowLeft}{ArrowRight}c',
    'a',
    '</div><div>c</div><div>b',
  ],
  [
    'selecting on to the next line',
    'a',
    '</div><div>b',
    '{ArrowLeft}{ArrowLeft}{Shift+ArrowRight}{Shift+ArrowRight}c',
    'a',
    'c',
  ],
  ['but not back from the end of the note', 'a<br>', '', '{ArrowRight}b', 'a<br>', 'b'],
  ['from right to left', 'א', 'בג', '{ArrowRight}{ArrowRight}{ArrowRight}c{ArrowLeft}{ArrowLeft}d', 'אc', 'בdג'],
  [
    'selecting from right to left',
    'א',
    'בג',
    '{Shift+ArrowRight}ד{ArrowRight}{ArrowRight}{ArrowRight}{Shift+ArrowRight}ה',
    'ה',
    'בד',
  ],
])(
  'the arrow keys move past a picture, which stays when somebody types on: %s',
  async (_, before, after, keys, ...sides) => {
    // The picture is contained in its address and needs no request, and its fixed size gives it
    // room in the line.
    const picture =
      '<img src="data:image/svg+xml,%3Csvg xmlns=\'http://www.w3.org/2000/svg\'/%3E" width="9" height="9">'
    await edit(`${before}${picture}${after}`)
    await type(keys)
    await expect.poll(savedHTML).toBe(`<div>${sides.join(picture)}</div>`)
  },
)

test('a soft keyboard, which gives no codes, links addresses too', async () => {
  await edit()
  // The caret goes back before the "c", so the addresses arrive in the middle of a line and Enter
  // carries the "c" to the next one.
  await type('see c{ArrowLeft}')
  // `insertText` puts text in without any key events, so linking cannot depend on them.
  for (const text of ['a.org', ' ', 'b.org']) await page.keyboard.insertText(text)
  const session = await page.context().newCDPSession(page)
  // The event is sent by hand because `press` would fill in the `code` that has to be absent here.
  await session.send('Input.dispatchKeyEvent', { type: 'keyDown', key: 'Enter', windowsVirtualKeyCode: 13, text: '\r' })
  await expect.poll(savedHTML).toBe(`<div>see ${autolink('a.org')} ${autolink('b.org')}</div><div>c</div>`)
})

test('on Android, Enter takes the place of several selected lines too', async () => {
  const userAgent = 'Mozilla/5.0 (Linux; Android 14) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/140.0.0.0 Mobile'
  // The user agent is fixed when a page is created, so this needs a page of its own, which is
  // closed at the end.
  const phone = await page.context().browser()!.newPage({ userAgent })
  await phone.goto(`${host.url}note.html`)
  await phone.evaluate(() => {
    const { NOTE } = window as SideWindow
    NOTE.reset('{"realHTML":{"content":"<p>ab</p><p>cd</p>"}}')
    NOTE.focus()
  })
  // The caret goes from the end to between "c" and "d", and the selection reaches up to between
  // "a" and "b". Enter replaces "b", the line break and "c", which leaves "a" and "d".
  for (const key of ['ArrowLeft', 'Shift+ArrowUp', 'Enter']) await phone.keyboard.press(key)
  await expect.poll(() => phone.innerText('#note')).toBe('a\nd')
  await phone.close()
})

// The rows are the forms in which a note may arrive: HTML, a list of inserts, paragraphs of spans
// with a null among them, and plain text whose angle brackets are no tags. Text that is no JSON
// gives an empty note. The last space of the plain text is missing because `shownText` trims.
test.each([
  [{ realHTML: { content: '<p>a</p><p>b</p>' } }, 'a\nb'],
  [{ ops: { ops: [{ insert: 'a\nb\n' }] } }, 'a\nb'],
  [{ html: { content: { paragraphs: [{ spans: [{ text: 'a' }] }, null, { spans: [{ text: 'b' }] }] } } }, 'a\nb'],
  [{ realHTML: { content: '' }, plain: { content: '1 <b and c>  2\n- ' } }, '1 <b and c>  2\n-'],
  ['no JSON', ''],
])('opening %j shows all of it and saves nothing', async (data, text) => {
  expect(await page.isVisible('#note')).toBe(false)
  // A note is loaded first, so that an empty result shows that the old text was really replaced.
  await edit('before')
  await call('reset', typeof data === 'string' ? data : JSON.stringify(data))
  expect([await shownText(), await page.isVisible('#note'), await savedHTML()]).toEqual([text, true, undefined])
})

test('a tap anywhere focuses an empty note, which takes an input method and pasted text, and sends no token', async () => {
  await call('reset', '{}')
  await page.mouse.click(900, 780)
  const session = await page.context().newCDPSession(page)
  // The input method first shows "ni" as a draft, which the finished character must replace
  // instead of following it.
  await session.send('Input.imeSetComposition', { text: 'ni', selectionStart: 2, selectionEnd: 2 })
  await session.send('Input.insertText', { text: '你' })
  await expect.poll(savedHTML).toBe('<div>你</div>')
  await paste({ 'text/plain': 'a\n\nb' })
  await paste({ 'text/html': '<p> <b>c</b></p>\n<ul><li>d</li></ul>' })
  const { html = '' } = (await payloadsOf(page, 'NoteContent')).at(-1) ?? {}
  expect(JSON.parse(html)).toEqual({
    realHTML: { content: '<div>你a</div><div><br></div><div>b <strong>c</strong></div><ul><li>d</li></ul>' },
    plain: { content: '你a\n\nb c\nd\n' },
  })
  // The address of the page does carry a token, yet none of its messages may have one.
  expect((await envelopesOf(page)).filter(({ token }) => token)).toEqual([])
})

const [block, flex] = ['block', 'flex'].map(display => `style="display: ${display};"`)
/**
 * Word copies a list item as a paragraph whose level stands in `mso-list` and whose sign is
 * ordinary text in a span marked to be ignored. The sign tells the kind of list: "·" means
 * bullets, "1." numbers.
 */
const wordItem = (level: number, sign: string, text: string) =>
  `<p style='mso-list:l0 level${level} lfo1'><span style='mso-list:Ignore'>${sign}<span>&nbsp; </span></span>${text}</p>`

// Each row names a source, the HTML pasted and the HTML saved. In the table, cells are parted by
// tabs, so the empty first cell of the second row leaves "\td". In the lists from Word, "h"
// follows a plain line with the sign "2.", so its list starts at 2.
test.each([
  [
    'the rows of a table as lines',
    '<table><tr>\n<td><p>a</p></td>\n<td>b<br>c</td></tr>\n<tr><td><i><br></i></td><td>d</td></tr></table>',
    '<div>a\tb<br>c</div><div>\td</div>',
  ],
  [
    'what a web page shows side by side, without what it hides',
    `<div ${flex}><a>a</a><b>b</b><p>c</p></div><a ${flex}><i>d</i>e</a><i style="display:none">f</i>`,
    '<div>a <strong>b</strong></div><div>c</div><div><em>d</em> e</div>',
  ],
  [
    'the letters of formulas, once',
    'a <math><mi>x</mi><mo>=</mo><mn>1</mn></math> b <i class="katex-mathml"><math><mi>y</mi></math></i><i>y</i>',
    '<div>a x=1 b <em>y</em></div>',
  ],
  [
    'what a web page shows as lines',
    `<span ${block}>a</span><details><summary>b</summary>c</details>`,
    '<div>a</div><div>b</div><div>c</div>',
  ],
  [
    'the line breaks of chats, and of copied topics and titles',
    '<p>a\nb</p><p style="white-space: pre-wrap;">c\n<b>d\n</b>e</p><ul korva-vk-document-fragment-id="1">\n<li><p>f\ng</p></li></ul><div korva-vk-rich-text-fragment-id="1">h\ni</div>',
    '<div>a b</div><div>c<br><strong>d<br></strong>e</div><ul><li>f<br>g</li></ul><div>h<br>i</div>',
  ],
  [
    'lists from Word',
    `<p>a</p>${wordItem(1, '·', 'b')}${wordItem(2, '1.', 'c')}${wordItem(2, '2.', 'd')}${wordItem(1, '·', 'e')}${wordItem(1, '1.', 'f')}<p>g</p>${wordItem(1, '2.', 'h')}`,
    '<div>a</div><ul><li>b<ol><li>c</li><li>d</li></ol></li><li>e</li></ul><ol><li>f</li></ol><div>g</div><ol start="2"><li>h</li></ol>',
  ],
])('a note takes %s', async (_, pasted, html) => {
  await edit()
  await paste({ 'text/html': pasted })
  await expect.poll(savedHTML).toBe(html)
})

test('the host styles and links the selection, also after the focus has gone', async () => {
  await edit('<ol><li>a <a href="https://a.org">link</a></li></ol>')
  await type('{ArrowLeft}{Shift}')
  await call('getHref')
  expect(await payloadsOf(page, 'NoteHref')).toEqual([{ href: 'https://a.org' }])
  // Only a caret stands in the link, yet the whole link is expected to be underlined, and so is
  // the space typed behind it later.
  await call('toggle', 'underline')
  await expect.poll(activeKeys).toBe('underline,numbers,href')
  await call('toggle', 'numbers')
  await expect.poll(activeKeys).toBe('underline,href')
  await type('{Home}')
  await call('blurFocus')
  await call('setHref', ' b.org ')
  await type('{End} ')
  await expect.poll(savedHTML).toBe('<div>a <u><a href="http://b.org">link</a> </u></div>')
  // A blank address removes the link and keeps its text and underline.
  await call('setHref', ' ')
  expect(await savedHTML()).toBe('<div>a <u>link </u></div>')
})

test('a line that is tapped in a scrolled note is still shown when the soft keyboard takes room, and left when it goes', async () => {
  // A hundred lines above the tapped one make sure that the note has to scroll to show it.
  await edit(`${'<p>a</p>'.repeat(100)}<p>tapped</p>${'<p>b</p>'.repeat(9)}`)
  const line = page.getByText('tapped')
  await line.click()
  await page.setViewportSize({ width: 400, height: 150 })
  const isWhole = () =>
    line.evaluate(element => {
      const { top, bottom } = element.getBoundingClientRect()
      return top >= 0 && bottom <= innerHeight
    })
  await expect.poll(isWhole).toBe(true)
  await page.evaluate(() => scrollTo(0, 0))
  // The listener is in place before the window grows, and reports the scroll position at that very
  // moment. It must be 0, because the person has scrolled away and the note must not jump back to
  // the line.
  const resized = page.evaluate(() => new Promise(resolve => addEventListener('resize', () => resolve(scrollY))))
  await page.setViewportSize({ width: 1200, height: 800 })
  expect(await resized).toBe(0)
})

// ArrowUp leads from the end of "c" to the end of "b". After "x" the caret stands behind the "b",
// so the "y" typed after the reset gives "by"; after a list marker at the start of the line it
// stands before it, which gives "yb".
test.each([
  ['x', 'by'],
  ['{Home}- ', 'yb'],
])('who has typed %s goes on there when the host resets the note, as after an undo in the map', async (keys, line) => {
  const html = '<div>a</div><div>b</div><div>c</div>'
  await edit(html)
  await type(`{ArrowUp}${keys}`)
  await call('reset', JSON.stringify({ realHTML: { content: html } }))
  await type('y')
  await expect.poll(savedHTML).toBe(html.replace('b', line))
})

test('undo does not bring back the note of another topic', async () => {
  // Deleting the first note leaves a step that could be undone, and loading the second must
  // discard it.
  await edit('first')
  await type('{Control+a}{Backspace}')
  await edit('second')
  await type('{Control+z}')
  expect(await shownText()).toBe('second')
})

test('a read-only note stays as it is, and its links open in a window of their own', async () => {
  // The link leads to the test's own server, so no other site is needed.
  await edit(`<a href="${host.url}maps">a.org</a>`)
  await call('setEditable', false)
  const [opened] = await Promise.all([page.context().waitForEvent('page'), page.click('a')])
  // The new window must have no `opener`, which would give it a hold on this page, and the note
  // itself must stay where it is.
  expect([await opened.evaluate(() => window.opener), page.url()]).toEqual([null, expect.stringContaining('note.html')])
  await opened.close()
  await type('{Control+a}{Control+b}x {Backspace}')
  await paste({ 'text/plain': 'x' })
  expect(await savedHTML()).toBeUndefined()
  // Once the note can be edited again, the same kind of typing works, which shows that the silence
  // before came from the setting.
  await call('setEditable', true)
  await call('focus')
  await type('{Control+a}x')
  await expect.poll(shownText).toBe('x')
})

test('a pasted or dropped file does nothing', async () => {
  await edit('a')
  const wasLeftToBrowser = await page.evaluate(() => {
    const files = new DataTransfer()
    files.items.add(new File(['picture'], 'a.png', { type: 'image/png' }))
    const options = {
      bubbles: true,
      cancelable: true,
      clientX: 20,
      clientY: 20,
      clipboardData: files,
      dataTransfer: files,
    }
    const events = [new ClipboardEvent('paste', options), new DragEvent('drop', options)]
    // `dispatchEvent` gives false when a listener has called `preventDefault`, so two times false
    // means that the browser was kept from handling the file itself.
    return events.map(event => document.querySelector('#note > *')?.dispatchEvent(event))
  })
  expect([wasLeftToBrowser, await savedHTML()]).toEqual([[false, false], undefined])
})

test('a hostile note runs nothing and fetches only its picture, loaded, pasted or searched', async () => {
  // A script that ran would add "ran" to `sent`, where the last check looks for it, and each
  // element that could load something has a path of its own, so a request tells where it came
  // from.
  const hostile = `<img src="/picture" onerror="sent.push('ran')"><a href="javascript://%0asent.push('ran')">link</a>
    <iframe src="/frame"></iframe><link rel="stylesheet" href="/sheet"><style>@import "/import";</style>
    <form action="/form"><input autofocus onfocus="sent.push('ran')"></form><p style="background: url(/style)">text</p>`
  const fetched = new Set<string>()
  // Listening starts after the page has loaded, so its own files are not counted.
  page.on('request', request => fetched.add(new URL(request.url()).pathname))
  await page.evaluate(
    content => {
      // Searching and converting get the same note with another picture path, so a request caused
      // by them would appear as "/searched".
      const { Finder, Converter } = (window as SideWindow).Notes
      Finder.replace({ realHTML: { content } }, 'text', 'other')
      Converter.HTMLtoKorva8(content)
    },
    hostile.replace('/picture', '/searched'),
  )
  await edit(hostile)
  await paste({ 'text/html': hostile })
  // Requests for pictures may start late, so the paths are compared only after each image has
  // loaded or failed.
  await page.waitForFunction(() => [...document.images].every(image => image.complete))
  // The content appears twice, once as loaded and once as pasted behind its last word, "text".
  expect(await savedHTML()).toBe(
    '<div><img src="/picture">link</div><div>text<img src="/picture">link</div><div>text</div>',
  )
  expect([...fetched].filter(path => path !== '/favicon.ico')).toEqual(['/picture'])
  expect(await envelopesOf(page)).not.toContain('ran')
})
