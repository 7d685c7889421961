/*
 * Checks the Markdown written for a sheet in two ways. The first tests compare the exact text for
 * small maps, blanks and line ends included. The later ones write a map, import the text again and
 * compare sketches of both trees, so they depend on the importer as much as on the exporter. A
 * failure there alone can come from either side.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { numbered, sheetOf, topic } from '../sheets.fixture'
import { exportMarkdown, exportTextBundle } from './exportMarkdown'
import { imported, sketchOf } from './markdown.fixture'

const bold = { 'fo:font-weight': '700' }
const italic = { 'fo:font-style': 'italic' }
const underlined = { 'fo:text-decoration': 'underline' }
const struck = { 'fo:text-decoration': 'line-through' }
/**
 * The title must be the joined text of the runs: as the case of the new title below shows, runs
 * that don't add up to the title are ignored in favour of the plain title.
 */
const styled = (...spans: readonly { text: string }[]) =>
  topic(spans.map(span => span.text).join(''), { attributedTitle: spans })

// Each case is a name, a root topic and the whole expected text. Three levels become headings and
// the fourth starts a list, but a numbered topic turns its siblings into items at a higher level
// too. Its index counts from zero, so fixedIndex 4 is written as "5.". The cases with marks expect
// blanks and some punctuation to move outside, since Markdown wouldn't read asterisks next to them
// as the start or end of bold text.
test.each([
  ['an empty root', topic(''), '# (empty)\n\n'],
  [
    'lists from the fourth level on',
    topic('a', {}, topic('b', {}, topic('c', {}, topic('d', {}, topic('e'))))),
    '# a\n\n## b\n\n### c\n\n- d\n  \n    - e\n      \n',
  ],
  [
    'siblings of a numbered topic as items',
    topic('a', {}, topic('b\nc'), topic('d', numbered({ fixedIndex: 4 }))),
    '# a\n\n- b  \n  c\n  \n5. d\n   \n',
  ],
  ['no links into the map', topic('a', { href: 'zuq:resources/f', image: { src: 'zuq:resources/p' } }), '# a\n\n'],
  ['no blanks in addresses', topic('a', { href: 'file:///my notes.txt' }), '# [a](file:///my%20notes.txt)\n\n'],
  [
    'unpaired parentheses of addresses escaped',
    topic('a', { href: 'https://a.b/c_(d)', image: { src: 'https://a.b/:)' } }),
    '# [a](https://a.b/c_(d))\n\n![image](https://a.b/:\\))\n\n',
  ],
  [
    'links that end with no bracket of the title, and not across a blank line',
    topic('a', {}, topic('b] c\n\nd\\', { href: 'https://a.b' })),
    '# a\n\n- [b\\] c](https://a.b)  \n    \n  [d\\\\](https://a.b)\n  \n',
  ],
  ['blanks outside the marks', styled({ text: 'Hello ', ...bold }, { text: 'world' }), '# **Hello** world\n\n'],
  [
    'punctuation outside the marks where a letter follows',
    styled({ text: '(注意)：', ...bold }, { text: '内容 ' }, { text: '「a」', ...bold }, { text: 'b' }),
    '# **(注意)**：内容 **「a**」b\n\n',
  ],
  [
    'no asterisks between other marks and text',
    styled({ text: 'a', ...bold, ...underlined }, { text: 'b' }, { text: 'c', ...bold, ...struck }),
    '# <u>**a**</u>b~~c~~\n\n',
  ],
  [
    'italics that go on behind bold ones',
    styled({ text: 'a', ...bold, ...italic }, { text: 'b', ...italic }, { text: 'c' }),
    '# ***a**b*c\n\n',
  ],
  ['a new title without the runs of the old one', topic('new', { attributedTitle: [{ text: 'old' }] }), '# new\n\n'],
  [
    'equal neighbours as one',
    styled({ text: 'a', ...bold }, { text: 'b', ...bold, ...{ 'fo:color': '#f00' } }),
    '# **ab**\n\n',
  ],
  ['bold outermost', styled({ text: 'a', ...bold, ...struck, ...italic }), '# ***~~a~~***\n\n'],
])('writes %s', async (_, root, expected) => {
  expect(exportMarkdown(await sheetOf(root))).toBe(expected)
})

test('zones come first among what floats, at whole coordinates', async () => {
  // The free topic comes first in the list and is still expected last, which shows that the zone
  // goes ahead of it.
  const detached = [topic('free'), topic('held', { id: 'held', position: { x: 10.4, y: 20 } })]
  // The halves are chosen for the rounding away from zero: 12.5 becomes 13 and -3.5 becomes -4,
  // where a plain Math.round would give -3. The zone has neither title nor size, hence the
  // placeholder and the zeros.
  const zones = [{ id: 'zone', items: ['held'], position: { x: 12.5, y: -3.5 } }]
  expect(exportMarkdown(await sheetOf(topic('a', { children: { detached } }), { zones }))).toBe(
    '# a\n\n\n\n<!-- Zone: (untitled zone) -->\n<!-- ::korva-zone:{"x":13,"y":-4,"w":0,"h":0} -->\n\n' +
      '## held\n<!-- ::korva-pos:{"x":10,"y":20} -->\n\n<!-- Zone End: (untitled zone) -->\n\n## free\n\n',
  )
})

test('a bundle names the files of the map', async () => {
  const sheet = await sheetOf(topic('a', { href: 'zuq:resources/f.txt', image: { src: 'zuq:resources/p.png' } }))
  // The same kind of address is left out by exportMarkdown, as a case above shows; here it points
  // into the assets folder, and the file is listed by its bare name. The type is added to the info
  // that the caller passes.
  expect(exportTextBundle(sheet, { infoJson: { version: 3 } })).toEqual({
    mdText: '# [a](assets/f.txt)\n\n![image](assets/p.png)\n\n',
    assets: ['f.txt', 'p.png'],
    infoJson: '{"version":3,"type":"net.daringfireball.markdown"}',
  })
})

test('all that the dialect holds comes back, in headings, items and floating topics', async () => {
  const plan = { progress: 0.25, start: 1.8e12, due: 1.9e12, priority: 3, creator: 'ida', assignees: ['bo'] }
  const planned = { provider: 'org.korva.ui.task', content: plan }
  // Nearly each piece would mean something in Markdown if written bare: the asterisk, the tag, the
  // indented line, the backslash at a line end and the hash at a line start.
  const notes = { plain: { content: '5 * 3 <b>\n\n  C:\\\n# last' } }
  const pictured = { href: 'https://a.b/c', image: { src: 'https://a.b/p.png' }, notes, extensions: [planned] }
  const formula = {
    notes,
    extensions: [{ provider: 'org.korva.ui.mathJax', content: { content: 'a \\\\\nb' } }, planned],
  }
  const ticked = { extensions: [{ provider: 'org.korva.ui.task', content: { status: 'done' } }] }
  const attached = [
    topic('heading', pictured),
    topic('formula', formula),
    topic(
      'items',
      {},
      topic('two\nlines', pictured),
      topic('formula', formula),
      topic('one', numbered(), topic('tick', ticked)),
    ),
    styled({ text: 'Hello ', ...bold }, { text: 'world' }),
  ]
  // One floating topic lies in the zone and has a child, the other lies outside without a
  // position, so both forms are written.
  const detached = [topic('held', { ...pictured, id: 'held', position: { x: 1, y: 2 } }, topic('below')), topic('free')]
  const zone = { title: 'Later', position: { x: 3, y: 4 }, size: { width: 50, height: 60 } }
  const sheet = await sheetOf(topic('root', { children: { attached, detached } }), {
    zones: [{ ...zone, id: 'z', items: ['held'] }],
  })

  const { sheet: again } = await imported(exportMarkdown(sheet))
  expect(sketchOf(again.rootTopic)).toBe(sketchOf(sheet.rootTopic))
  // The expected id is that of the topic just read, not "held", so the link from zone to topic is
  // checked without relying on ids to survive. The list must have exactly one entry: the topic
  // below isn't an item of the zone.
  expect(again.zones).toMatchObject([{ ...zone, associatedItems: [again.rootTopic.detachedChildren[0]?.id] }])
  expect(again.rootTopic.children[0]?.extensionBy(planned.provider)?.content).toMatchObject(plan)
  // The blank has moved from the bold run to the plain one, because the writer puts blanks outside
  // the marks. The text as a whole is unchanged.
  expect(again.rootTopic.children[3]?.attributedTitle).toMatchObject([
    { text: 'Hello', fontWeight: '700' },
    { text: ' world' },
  ])
})

/**
 * Titles that a parser would take for a block if written bare: a quote, an item, a heading, a
 * rule, a fence, a formula, a link definition or a comment. The last one also has a blank line,
 * which would end a paragraph or an item's text.
 */
const blockLike = [
  '> q',
  '- a',
  '# h',
  'C #',
  '1.',
  '---',
  '```',
  '$$',
  '[x] y',
  '[a]: b',
  '<!-- c',
  '```js\nx\n\ny\n```',
]
// The two added titles have their marks in later lines: items and an underline that would make a
// heading, and the second row of a table.
test.each([...blockLike, 'a\n- b\n2. c\n===', 'a|b\n-|-'])('the title %j takes no other topic along', async title => {
  const ticked = { extensions: [{ provider: 'org.korva.ui.task', content: { status: 'done' } }] }
  // The numbered child below shows whether the title swallowed what follows it or changed its
  // level.
  const titled = (members: object) => topic(title, members, topic('below', numbered()))
  const linked = { href: 'https://a.b' }
  // The same title is tried as a plain, a numbered, a ticked and a linked item, as each puts
  // something else in front of it. The topic after them would show a block that runs on past its
  // item.
  const items = topic('items', {}, titled({}), titled(numbered()), titled(ticked), titled(linked), topic('after'))
  const headings = topic('headings', {}, titled({}), topic('after'))
  const sheet = await sheetOf(topic('root', {}, headings, items))
  const { sheet: again } = await imported(exportMarkdown(sheet))
  expect(sketchOf(again.rootTopic)).toBe(sketchOf(sheet.rootTopic))
})

test('the sample is written the same after a second import', async () => {
  // The sample itself isn't the measure, since it may spell things differently from the writer.
  // The first export sets the form, and a second round must not change it. The path is relative to
  // the directory in which the tests are run.
  const first = exportMarkdown((await imported(readFileSync('samples/garden.md', 'utf8'))).sheet)
  expect(exportMarkdown((await imported(first)).sheet)).toBe(first)
})
