/*
 * Checks what becomes of HTML and rich text from the clipboard: the outline of topics, the lines
 * and styles of their titles, and the way of styled spans to the clipboard and back. Outlines are
 * compared as short strings from `sketchOf`, and small helpers write the markup of word processors
 * and slides, so that a case fits on a line or two. One test compares running times instead of
 * results. The code under test works on DOM elements, so these tests need a browser.
 */
import { expect, test } from 'vitest'
import { rgba } from '../../../toolkit/color/rgba'
import type { TextSpan } from '../../../toolkit/text/textSpan'
import { htmlItem, plainTextItem } from './clipboardItems'
import { topicTreeFromHTML } from './htmlOutline'
import type { OutlineNode } from './outline'
import { clipboardItemsForRichText, richTextFromClipboardItems } from './richTextFragments'

/** "#" marks what is numbered. */
function sketchOf(nodes: readonly OutlineNode[]): string {
  // Children stand in parentheses behind their topic, and siblings are separated by a blank: a
  // topic "a" with the numbered children "b" and "c", followed by "d", gives "a(#b #c) d". Titles
  // may hold blanks too, so "a b" can be one topic or two.
  return nodes
    .map(({ title, numberingPattern, children }) => {
      const head = (numberingPattern ? '#' : '') + title
      return children.length > 0 ? `${head}(${sketchOf(children)})` : head
    })
    .join(' ')
}

/** An item of a list, or a numbered heading, as Word writes it. */
const wordItem = (level: number, sign: string, text: string, tag = 'p') =>
  `<${tag} class=MsoListParagraph style='text-indent:-.25in;mso-list:l0 level${level} lfo1'><![if !supportLists]><span
style='font-family:Symbol'><span style='mso-list:Ignore'>${sign}<span>&nbsp;&nbsp;
</span></span></span><![endif]>${text}<o:p></o:p></${tag}>`

/** An item of a list on a slide. */
const slideItem = (indentation: string, text: string) =>
  `<p style='margin-left:${indentation}in;text-indent:-.25in'><span style='mso-special-format:bullet;font-family:Arial'>•</span>${text}</p>`

// Two cases traced. In "a(b c d(e))", the h1 has depth 0 and the h2 "d" depth 1, so the text "e"
// behind it gets depth 2 and hangs on "d"; "c", an h3, has depth 2 but is expected beside the
// paragraph "b", not below it. In "a\tb(d) e", the cell of three rows puts the next two rows one
// level deeper. The hidden row uses up one of them, so "d" hangs on the first row and "e" doesn't.
test.each([
  ['<ul><li><p>a</p><ol><li>b</li><li>c</li></ol></li><li>\n d \n</li></ul>', 'a(#b #c) d'],
  ['<ul>a<li>b<div><ul><li>c</li></ul></div></li></ul>', 'a b(c)'],
  ['<h1>a</h1><p>b</p><h3>c</h3><h2>d</h2>e', 'a(b c d(e))'],
  ['<header><h1>a</h1><p>b</p></header><p>c</p>', 'a(b c)'],
  ['<h1>a</h1><p>b</p><h2><img></h2><p>c</p><h2>d</h2><p>e</p><h1>&nbsp;</h1><p>f</p>', 'a(b c d(e) f)'],
  ['<p>a</p><ul><li>b</li></ul><ul><li>c</li></ul><hr><ul><li>d</li></ul>', 'a(b c) d'],
  [
    '<html><body><!--x--><meta><div><div>a <b>b</b></div>c <i>d</i><ul><li>e</li></ul></div></body></html>',
    'a b c d(e)',
  ],
  ['<ul><li><b>a</b> <i>b</i></li></ul>', 'a b'],
  ['<meta><b><h1>a</h1><ul><li>b</li><ol><li>c</li></ol><li>d</li></ul></b><br>', 'a(b(#c) d)'],
  ['<p>a<style>p {}</style><script>b</script><select><option>b</select></p>\n<p>\n  c\r\n d </p>', 'a c d'],
  ['<main><article><h1>a</h1><p>b</p></article></main><footer>c <i>d</i></footer>', 'a(b) c d'],
  ['<h1>a</h1><div><h2>b</h2><a></a></div><ul><li>c</li></ul><div><h2>d</h2></div><p>e</p>', 'a(b(c) d(e))'],
  ['<h1>a</h1><div><aside><h2>b</h2><div><video></video></div></aside></div><p>c</p>', 'a(b c)'],
  ['<h1>a</h1><h2>b</h2><p>c</p><aside>d<h2>e</h2><p>f</p></aside><p>g</p><h2>h</h2>', 'a(b(c d e(f) g) h)'],
  ['<meta><div style="white-space: pre;"><div><span># a</span></div><br><div>  b</div></div>', ''],
  [`<p>a</p>${wordItem(1, '·', 'b')}${wordItem(2, '1.', 'c')}${wordItem(1, '·', 'd')}<p>e</p>`, 'a(b(#c) d) e'],
  [`${wordItem(1, '1', 'a', 'h1')}<p>b</p>${wordItem(2, 'a)', 'c')}${wordItem(2, '1.1', 'd', 'h2')}`, '#a(b(#c) #d)'],
  [
    [1, 2, 3, 1].map(level => `<div><ul><li data-aria-level="${level}"><p>${level}</p></li></ul></div>`).join(''),
    '1(2(3)) 1',
  ],
  ['<ul><li data-stringify-indent=0>a</ul><ul><li data-stringify-indent=1>b</ul>', 'a(b)'],
  ['<ul><li>a<li class="ql-indent-1">b<li>c', 'a(b) c'],
  ["<p>a<span style='color:windowtext;display:none'>. 3</span></p>", 'a'],
  ['<ul><li>a<ul style="display:none"><li>b</ul></ul><div style="display: none"><p>c</p><p>d</p></div>', 'a'],
  [`<p>a</p>${slideItem('.25', 'b')}${slideItem('.75', 'c')}${slideItem('.25', 'd')}`, 'a(b(c) d)'],
  ['<p>&amp;lt;a&gt; &amp; b</p><p> </p>', '<a> & b'],
  ['<head><noframes>a</noframes></head><body style="white-space: pre-wrap">b\n  c</body>', 'b\n  c'],
  ['<p>a</p><span style="display: block;">b</span><a style="display: flex;"><i>c</i><b>d</b></a>', 'a b c d'],
  ['<div style="display: flex;"><i>a</i><b>b</b><p>c</p></div>', 'a b c'],
  [
    '<x-cells><style></style><table><tr><td>-<td>a<tr><td><td>b<br>c<tr><td>1<td>d</table></x-cells>',
    '-\ta(b\nc) 1\td',
  ],
  ['<table><caption>a</caption><tr><td rowspan=3>b<td>c<tr><td>d<tr><td>e<tr><td>f<td>g</table>', 'a b\tc(d e) f\tg'],
  ['<table><tr><td rowspan=3>a<td>b<tr style="display:none"><td>c<tr><td>d<tr><td>e</table>', 'a\tb(d) e'],
  ['<table><tr style="display:none"><td>a<tr><td><h1>b</h1></table><p>c</p>', 'b(c)'],
  ['<table><tbody><tr><td>&nbsp;<tbody><tr><td><h1>a</h1><div></div></table><p>b</p>', 'a(b)'],
  ['<table><thead><tr><td><ul></ul><tbody><tr><td>a<td>b<tr><td>c<td>d</table><p>&nbsp;</p>', 'a\tb c\td'],
  ['<table><tr><td>a<tr><td>  b<tr><td>\n  c</table>', 'a(b) c'],
  ['<table><tr><td><a class="comment-indicator"></a><comment>a</comment>b<tr><td>c</table>', 'b c'],
  ['<table><tr><td>a<td>1<tr><td><span>&nbsp; </span>b<td>2</table>', 'a\t1(b\t2)'],
  ['<table><tr><td><table><tr><td><h1>a</h1><tr><td><p>b</p>c<ul><li>d</table></table>', 'a(b c(d))'],
  ['a<table><tr><td><td></table>', 'a'],
  ['<p>a</p><table><tr><td>b<td>c<tr><td>d<td>e</table>', 'a b\tc\nd\te'],
  ['<table><tr><td>a<td>b<tr><td><p>c</p><td><ul><li>d<li>e</table>', 'a\tb c(d e)'],
  ['a:<blockquote><div>b</div><p>c</p><ul><li>d</li></ul></blockquote>', 'a: b c(d)'],
  ['<dl><dt>a</dt><dd>b</dd><dd><p>c</p></dd><dt>d</dt></dl>', 'a(b c) d'],
  ['<dl><dt>a</dt><dd><h3>b</h3><p>c</p></dd></dl>', 'a(b(c))'],
  ['<form><input name="children"><p>a</form>', 'a'],
  ['<p>a <img alt="😀"> b <img alt=":wave:"><img alt="A photo"></p>', 'a 😀 b :wave:'],
])('%j', (html, outline) => {
  // The sketch shows titles, nesting and numbering only. Styles of the runs are compared in a test
  // of their own below.
  expect(sketchOf(topicTreeFromHTML(html))).toBe(outline)
})

// Blanks around a line break go, but a second break in a row keeps its empty line. Empty cells
// still count: a row with a blank first cell starts with a tab, and one with a blank last cell
// ends with it.
test.each([
  ['<li>a<br>b <br><br> c', 'a\nb\n\nc'],
  ['<li> <p>a</p>\n<p>&nbsp;b <b> c</b></p><div>d<br></div>e', 'a\n\u00a0b c\nd\ne'],
  ['<li>a<ul><li>b</li></ul>c', 'a\nc'],
  [
    '<li><table> <caption>a</caption><tr><th>b</th><td><p>c</p></td></tr> <tr><td></td> <td>d</td></tr></table>',
    'a\nb\tc\n\td',
  ],
  ['<li><table><tr>\n<td>a</td>\n<td></td>\n</tr>\n<tr><td>b</td></tr></table>', 'a\t\nb'],
  ['<pre>a\n  b\n</pre>', 'a\n  b'],
  ['<p style="white-space:pre-wrap">a\n<i>b\vc</i></p>', 'a\nb\nc'],
  ['<div korva-vk-document-fragment-id="1"><ul><li><p>a\nb</p></li></ul></div>', 'a\nb'],
])('the title of %j has the lines that a browser shows', (html, title) => {
  // Only the first topic is looked at. If there is none, the title is undefined and the case
  // fails.
  expect(topicTreeFromHTML(html)[0]?.title).toBe(title)
})

test('tables that nest deep are read in good time', () => {
  // Each call parses elements of its own, so what the outline code remembers by element can't
  // speed up the next call.
  const timeFor = (levels: number, count: number) => {
    const html = `${'<table><tr><td>'.repeat(levels)}a${'</table>'.repeat(levels)}`.repeat(count)
    // The clock starts when the text is complete, so that building it doesn't count.
    const start = performance.now()
    expect(topicTreeFromHTML(html)).toHaveLength(count)
    return performance.now() - start
  }
  const timeSideBySide = timeFor(1, 7000)
  // Both runs read 7000 tables, 70 × 100 nested against 7000 side by side, so the limit doesn't
  // depend on the speed of the machine. A search that began anew at each level would visit 70 + 69
  // + … + 1 = 2485 tables per nest instead of 70, about 35 times the work and far above the factor
  // of 8.
  expect(timeFor(70, 100)).toBeLessThan(8 * timeSideBySide)
})

test('runs keep their styles, and the outer element wins', () => {
  const html =
    '<p><s><u>a</u></s><mark>b</mark><span style="font-size: 12px;color:red; font-family: \'A B\', serif">c</span>' +
    '<span style="color: red; -webkit-text-stroke-width: 0px;">d</span><span style="color: transparent">e</span></p>'
  // The size keeps its number and gets another unit, and only the first font of the list is kept.
  // The colours of "c", "d" and "e" are expected to be left out; "d" and "e" then have the same
  // style and come back as one run.
  expect(topicTreeFromHTML(html)[0]?.attributedTitle).toEqual([
    { text: 'a', textDecoration: 'line-through' },
    { text: 'b', textBackgroundColor: '#FFFF00' },
    { text: 'c', fontSize: '12pt', fontFamily: 'A B' },
    { text: 'de' },
  ])
})

test("copied text comes back in its styles as long as they spell the clipboard's text", () => {
  // The first text holds what escaping could spoil: a leading blank, an entity that is spelled
  // out, a tag and a line break. The entity has to come back as these same characters, not as a
  // bare ampersand.
  const spans: TextSpan[] = [
    { text: ' a &amp; <b>\n', fontFamily: ['Indie Flower'], fontWeight: 700, textColor: rgba(1, 2, 3) },
    { text: 'c', fontItalic: true, textDecoration: 'line-through underline' },
  ]
  // Relies on the order of the items: plain text first, then HTML.
  const [text, html] = clipboardItemsForRichText(spans).map(({ content = '' }) => content)
  // Wrapped in a page, the fragment no longer starts the text, and its attributes must be found
  // all the same.
  const wrapped = htmlItem(`<html><body>${html}</body></html>`)
  expect(richTextFromClipboardItems([plainTextItem(text ?? ''), wrapped])).toEqual(spans)
  // With a plain text that differs, the HTML counts for nothing: one span without styles is left.
  expect(richTextFromClipboardItems([plainTextItem('other'), wrapped])).toEqual([{ text: 'other' }])
})
