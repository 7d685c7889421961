/*
 * Runs note and drawing markup through the cleaner and compares the serialized result with an
 * exact string, so attribute order, blanks and closing tags count as well. The first table holds
 * markup that comes out unchanged, the second pairs markup with what is left of it. Two long
 * inputs and a deeply nested drawing are there for their size rather than their content.
 */
import { expect, test } from 'vitest'
import { cleanNoteHTML, parseCleanSVG } from './cleaner'

test.each([
  '<table><thead><tr><th>a</th></tr></thead></table><ol start="3"><li>b</li></ol>',
  '<korva-autolink><a href="notes-app://open">a</a></korva-autolink>',
  '<img src="zuq:resources/a.png"><img src="data:image/png;base64,AAAA">',
  ' <span style="font-weight: bold; color: red;">a  b</span>',
])('a note keeps %s', html => {
  // The style is rebuilt in the order of NOTE_STYLE_PROPERTIES, so a sample must name font-weight
  // before color to come out as it went in.
  expect(cleanNoteHTML(html)).toBe(html)
})

test.each([
  ['<img src="a" onerror="b()" srcset="c 2x" id="d" class="e">', '<img src="a">'],
  ['<a href="java\nscript:a()">a</a><a href="blob:b" target="_top">b</a>', '<a>a</a><a>b</a>'],
  ['a<style>*{color:red}</style><iframe src="b"></iframe><svg><image href="c"/></svg>', 'a'],
  ['<img src="zuq:../../secret.png"><img src="zuq/../../x.svg">', '<img><img>'],
  ['<form action="a"><input><button>b</button></form>', 'b'],
  ['<form><input name="childNodes"><img id="attributes">a</form>', '<img>a'],
  ['<p style="position:fixed;background-image:url(a)">a</p>', '<p>a</p>'],
  ['<video controls><source src="a">No video? <a href="a">Load it</a></video>b', 'b'],
  ['<frameset><frame></frameset>', ''],
  ['</i><template><p>hidden</template>a', 'a'],
  ['<!---->&lt;a&gt;', '&lt;a&gt;'],
  ['<p>&lt;a&gt;<!----></p>', '<p>&lt;a&gt;</p>'],
])('a note loses what is harmful in %s', (html, cleaned) => {
  // An unlisted form or button leaves its text behind, while style, iframe, svg and video take
  // their content with them.
  expect(cleanNoteHTML(html)).toBe(cleaned)
})

test.each([`</html>${'<!---->'.repeat(140_000)}`, '<template><i></i></template>'.repeat(20_000)])(
  'much that nobody sees takes seconds, not minutes',
  { timeout: 15_000 },
  hidden => {
    // The visible letter comes last, so it is found only if the text after all the hidden markup
    // survives.
    expect(cleanNoteHTML(`${hidden}a`)).toBe('a')
  },
)

test('a drawing keeps its shapes and refers to nothing outside', () => {
  const gradient = '<linearGradient id="g"><stop offset="1" stop-color="red"></stop></linearGradient>'
  const drawing = parseCleanSVG(
    `<svg viewBox="0 0 1 1" onload="a()">${gradient}<path d="M0 0" fill="url(#g)" mask="url(//b)" style="top:0"/>` +
      '<image href="//c"/><style>*{}</style><foreignObject><p>d</p></foreignObject><script>e()</script></svg>',
  )
  // The fill stays because it points to "#g" inside the drawing. The style goes as a whole, since
  // "top" is no paint property and nothing else is in it.
  expect(drawing?.outerHTML).toBe(
    `<svg viewBox="0 0 1 1">${gradient}<path d="M0 0" fill="url(#g)"></path><image></image></svg>`,
  )
  expect(parseCleanSVG('<p>a</p>')).toBeNull()
  // It would hold up the page for seconds.
  expect(parseCleanSVG(`<svg>${'<g>'.repeat(30_000)}`)).toBeNull()
})
