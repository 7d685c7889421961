/*
 * Checks what Markdown turns into when it is imported. Most cases send a short text through the
 * importer and compare the whole map, flattened to one line by sketchOf, with an expected string.
 * Others look at styles, notes, the report and warnings, or feed in texts built to be slow and
 * rely on the time limit of the test. The last part searches for losses: it parses a text into
 * nodes, imports the same text, and demands that the words and pictures of the nodes turn up
 * somewhere in the topics.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { join } from 'node:path'
import type { Nodes } from 'mdast'
import { expect, test, vi } from 'vitest'
import { allTopicsWithin } from '../../document/views/queries/traversal'
import { texOf } from '../archive/formulas'
import { imported, sketchOf } from './markdown.fixture'
import { allNodesWithin, parseMarkdown } from './parsing/syntaxTree'

const task = (json: string) => `\`\`\`korva-task-info\n${json}\n\`\`\``
/**
 * Two columns, h and i, and one row. In a sketch it shows as "matrix h,i" on the topic that holds
 * it, with a child r and below that c, labelled with its column i.
 */
const table = '|h|i|\n|-|-|\n|r|c|'

// Each row has a name, the text and its sketch, where brackets show what a topic holds and
// parentheses its children. In the first row B skips a level and still goes below A, and C, though
// of a higher rank than B, becomes its sibling. As A and D are both at the top, neither can be the
// root, which gets the title "Central Topic".
test.each([
  ['headings that skip a level', '# A\n### B\n## C\n# D', 'Central Topic(A(B, C), D)'],
  ['several such headings', '# A\n### B\n### C\n###### D\n#### E\n## F', 'A(B, C(D, E), F)'],
  ['headings of a higher rank than the first', '### A\n## B\n# C\n## D', 'Central Topic(A, B, C(D))'],
  ['a first paragraph', 'Root\n\nmore\n\n## A\ntext', 'Root(more, A(text))'],
  ['plain lines, whatever ends them', 'a\r\nb\rc', 'Central Topic(a, b, c)'],
  ['links of plain lines', 'a\n[b](u)\nc https://d.e', 'Central Topic(a, b[link u], c https://d.e[link https://d.e])'],
  ['prices', '- **$5** or **$6**\n- 5$, [6](u)\n  $ b', 'Central Topic($5 or $6, 5$, 6\n$ b[link u])'],
  [
    'a fence and dollar signs that nobody closes',
    '- a\n- $$\n- b\n~~~sh\n# c\n- d',
    'Central Topic(a, $$, b, ```sh\n# c\n- d\n```)',
  ],
  ['a text below a list', '- a\n- b\n\nc', 'Central Topic(a, b, c)'],
  ['a list below a text', '# A\nb:\n- c', 'A(b:, c)'],
  ['underlined headings', 'A\n=\nb\n\nC\n-\nd', 'A(b, C(d))'],
  ['all marks', '# **/a/** *b*c', '/a/ bc'],
  [
    'signs within words',
    '# Kund*innen und **alle** [Gäst*innen](u)\n2*3*4, 2**3**4, a*b*c, r**ea**d, er/*sie*/es',
    'Kund*innen und alle Gäst*innen[link u](2*3*4, 2**3**4, a*b*c, read, er/sie/es)',
  ],
  ['links of lines with such signs', 'a\n[B*c und D*e](u)\n[f](v)', 'Central Topic(a, B*c und D*e[link u], f[link v])'],
  ['indented lines', '# A\n\n        deep', 'A(deep)'],
  ['lists', '# A\n1. [x] b\n   - [ ] c\n2. [d](u)', 'A(b[1.; done](c[todo]), d[2.; link u])'],
  ['headings as numbered items', '1. # A\n2. b\n3. # C', 'Central Topic(A[1.](b[1.]), C[2.])'],
  ['code and inline formulas', '# `a` $b$\n```js x\nc\n```', '`a` $b$(```js x\nc\n```)'],
  ['code as an item', '# A\n- ```\n  b\n  ```\n  - c\n- d\n  ```\n  e\n  ```', 'A(```\nb\n```(c), d(```\ne\n```))'],
  ['a heading with only a table', `# A\n${table}`, 'A[matrix h,i](r(c[#i]))'],
  ['a quote before the first heading', '> q\n# A', 'Central Topic[notes q](A)'],
  [
    'a quote, as it was typed',
    '# A\n  > 5 * 3\\\n> <b>  \nlazy\n>\n> > c:\\\n\n> d',
    'A[notes 5 * 3\n<b>\nlazy\n\n> c:\\\n\nd]',
  ],
  ['a task in place of a tick', `# A\n- [ ] b\n  ${task('{"progress":7}').replaceAll('\n', '\n  ')}`, 'A(b[task 1])'],
  ['all that follows a picture', `# A\n\n![](p)\n\n${task('{"progress":0.5}')}\n> q`, 'A[task 0.5; image p; notes q]'],
  ['all that follows a formula', `# A\n$$\nx\n$$\n${task('{"progress":0}')}\n> q`, 'A[task 0; tex x; notes q]'],
  [
    'dollar signs before a text',
    '# A\n$$x\n+1$$\n# B\n$$$ c\n$$ \ny\n$$',
    'Central Topic(A($$x\n+1$$), B($$$ c[tex y]))',
  ],
  ['a second formula', '# A\n$$\nx\n$$\n$$\ny\n$$', 'A[tex x]([tex y])'],
  ['pictures in heads', '# A\n|![](p)|![](q)|\n|-|-|\n\nb', 'A([image p; matrix ,]([image q]), b)'],
  ['a wrapper item', '# A\n1. - - b\n       > q', 'A(b[1.; notes q])'],
  ['numbers that do not just count', '# A\n3. May\n5. June\n6. July', 'A(May[3.], June[5.], July[6.])'],
  [
    'dates in items',
    '# A\n- 24. 12. 2026. b\n- 5. 6.\n- 3. c\n  - d\n- 1. e\n  2. f',
    'A(24. 12. 2026. b, 5. 6., 3. c(d), (e[1.], f[2.]))',
  ],
  [
    'a ticked item that holds a table',
    `# A\n- [x] b\n\n  ${table.replaceAll('\n', '\n  ')}`,
    'A(b[done; matrix h,i](r(c[#i])))',
  ],
  [
    'pictures with children and links',
    '# A\n- ![](p)\n  - b\n# C\n[![](q)](u)',
    'Central Topic(A([image p](b)), C([link u; image q]))',
  ],
  ['addresses that stand elsewhere', '# [A][1]\n![b][2]\n\n[1]: u\n[2]: p\n[1]: v', 'A[link u; image p]'],
  [
    'addresses that nobody names',
    '# A\n\n[Ann]: hello!\n[b]: <c.d>\n[//]: # (e)\n\n![](p)\nf',
    'A([Ann]: hello!, [b]: <c.d>, f[image p])',
  ],
  ['a zone below a title of its own', 'A\n\n# B\n<!-- Zone: z -->\n## C\n<!-- Zone End: z -->', 'A(B, ~C)'],
  ['HTML before any topic', '<!-- c -->\n<p>a</p>\n\n# B\n<hr>', 'Central Topic(<p>a</p>, B<hr>)'],
  ['the blocks of an item', '# A\n1. **b**\n\n   c\n   ## d', 'A(b\n\nc\n\n## d[1.])'],
])('reads %s', async (_, markdown, expected) => {
  expect(sketchOf((await imported(markdown)).sheet.rootTopic)).toBe(expected)
})

test('one run styles its topic, several runs style themselves', async () => {
  const [one, several] = (await imported('- **a**\n- b *c* <u>~~d~~</u>')).sheet.rootTopic.children
  expect(one).toMatchObject({ fontWeight: '700', attributedTitle: [{ text: 'a', fontWeight: null }] })
  // The second item splits into "b ", "c", a blank and "d", so plain runs stand between the styled
  // ones. The strike and the underline around "d" meet in one decoration.
  expect(several?.attributedTitle.map(span => span.fontStyle ?? span.textDecoration)).toEqual([
    null,
    'italic',
    null,
    'line-through underline',
  ])
})

test('what looks like HTML in a quote is text in the notes, and lines stay lines', async () => {
  const { notes } = (await imported('> <img src=x onerror=y>\n> b\n\n> &')).sheet.rootTopic
  expect(notes?.html).toBe('&lt;img src=x onerror=y&gt;<br>b<br><br>&amp;')
})

test.each([
  ['', false, true],
  ['---', false, true],
  ['a\nb', true, true],
  ['# a\n## b', false, false],
  ['## a\n## b', true, false],
])(
  '%j: the root is a placeholder %s, it is no Markdown %s',
  async (text, isRootTopicPlaceholder, isInputNonMarkdown) => {
    // An empty text and a lone rule give no content, so there is nothing for a placeholder to hold
    // together. "# a\n## b" has a single top heading that becomes the root itself, while "## a\n##
    // b" leaves two equals that need a placeholder above them.
    expect((await imported(text)).report).toEqual({ isRootTopicPlaceholder, isInputNonMarkdown })
  },
)

test.each([
  ['emphasis', 'a**b'.repeat(50_000)],
  ['brackets', '[a]'.repeat(50_000)],
  ['quotes', '>'.repeat(50_000)],
  ['dashes', `${'- '.repeat(50_000)}a`],
  ['lines that go on with a quote', `> a\n${'b\n'.repeat(20_000)}`],
  ['a list of 400 levels', Array.from({ length: 400 }, (_, level) => `${'  '.repeat(level)}- a`).join('\n')],
])('a text that would take minutes is plain lines: %s', async (_, markdown) => {
  const { sheet, report } = await imported(markdown)
  expect(report?.isInputNonMarkdown).toBe(true)
  // A text of one line becomes the root itself, and several lines become its children. Joined
  // again, the titles must give the whole text, including the indentation of the deep list; only
  // blanks at the very end may go.
  const lines = sheet.rootTopic.children.length > 0 ? sheet.rootTopic.children : [sheet.rootTopic]
  expect(lines.map(({ title }) => title).join('\n')).toBe(markdown.trimEnd())
})

test.each([
  ['heading', 'a\n---\n'.repeat(3000)],
  ['code', `\`\`\`diff\n${'-a\n'.repeat(10_000)}\`\`\``],
])('thousands of lines that begin with a dash are no reason to give up: %s', (type, markdown) => {
  // The first node is enough to tell: "a" above dashes is an underlined heading, and the lines
  // "-a" stay within their fence instead of becoming a list.
  expect(parseMarkdown(markdown).children[0]?.type).toBe(type)
})

test('an outline of many thousand items is read in time', () => {
  const [list] = parseMarkdown('- a\n  - b\n- c\n'.repeat(5000)).children
  // Each of the 5000 repetitions adds two items at the top, a and c, and b is nested in a. So a
  // nested list ends 5000 times, the case that editInPlace is for.
  expect(list).toMatchObject({ type: 'list', children: { length: 10_000 } })
}, 20_000)

test.each([
  ['comments', '<!-- '.repeat(250_000)],
  ['indented fences', `${' '.repeat(10_000)}a\`\`\``],
])(
  '%s that nobody closes are read in time',
  async (_, markdown) => {
    // The whole text ends up as the title of the root. Comparing lengths also shows that neither
    // the blank at the end of the comments nor the 10,000 before the fence are cut off.
    expect((await imported(markdown)).sheet.rootTopic.title?.length).toBe(markdown.length)
  },
  20_000,
)

test('JSON that cannot be read is skipped with a warning, and an empty zone is not made', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const zone = '<!-- Zone: z -->\n<!-- ::korva-zone:null -->\n<!-- Zone End: z -->'
  const { sheet } = await imported(`# A\n<!-- ::korva-pos:{ -->\n${task('no')}\n${zone}`)
  // The parentheses of "A()" hold one child with neither title nor content: readTaskInfo asks for
  // its holder before it parses the JSON.
  expect([sketchOf(sheet.rootTopic), sheet.zones]).toEqual(['A()', []])
  expect(warn.mock.calls.map(([text]) => text)).toEqual(
    ['::korva-pos', 'task info JSON', '::korva-zone'].map(what => `Failed to parse ${what}:`),
  )
  warn.mockRestore()
})

const wordsOf = (text: string) => text.match(/[\p{L}\p{N}]+/gu) ?? []

/** The words and pictures of the text that are nowhere in its map. */
async function lostOf(markdown: string): Promise<string[]> {
  const nodes = allNodesWithin(parseMarkdown(markdown))
  // A quote becomes notes, which hold text alone, so pictures within quotes are not looked for
  // among the topics.
  const quoted = new Set(
    nodes.flatMap((node): readonly Nodes[] => (node.type === 'blockquote' ? allNodesWithin(node) : [])),
  )
  const topics = [...allTopicsWithin([(await imported(markdown)).sheet.rootTopic])]
  // All text goes into one string, with the matrix as JSON so that its labels are found too. A
  // word counts as kept wherever it occurs in that string, even inside a longer word.
  const kept = topics
    .map(topic => [topic.title, topic.notes?.text, texOf(topic), JSON.stringify(topic.matrix)])
    .join(' ')
  const pictures = new Set(topics.map(topic => topic.imageSource))
  return nodes.flatMap(node => {
    if (node.type === 'image') return quoted.has(node) || pictures.has(node.url) ? [] : [node.url]
    // Nodes without a value are containers, whose text comes with their own children in the list.
    // Comments and bare tags for underlining are markup, so their words need not appear in the
    // map.
    if (!('value' in node) || (node.type === 'html' && /^\s*<(!--|\/?(u|ins)>$)/.test(node.value))) return []
    return wordsOf(node.value).filter(word => !kept.includes(word))
  })
}

async function lossesIn(texts: readonly (readonly [name: string, markdown: string])[]): Promise<string[]> {
  const losses: string[] = []
  for (const [name, markdown] of texts) {
    const lost = await lostOf(markdown)
    if (lost.length > 0) losses.push(`${name}: ${lost.join(' ')}`)
  }
  return losses
}

test('no example of CommonMark loses a word or a picture', async () => {
  const examples: { number: number; markdown: string }[] = createRequire(import.meta.url)('commonmark-spec').tests
  // A fixed count keeps the test from passing on an empty or shortened list. The examples write a
  // tab as an arrow, which is turned back before the import.
  expect(examples).toHaveLength(652)
  expect(await lossesIn(examples.map(({ number, markdown }) => [`${number}`, markdown.replaceAll('→', '\t')]))).toEqual(
    [],
  )
})

test('no README of our libraries loses a word or a picture', async () => {
  const within = (folder: string) => readdirSync(folder).map(name => join(folder, name))
  // Entries with a leading dot are no packages. A folder with "@" holds packages one level further
  // down, so it is opened first and the next step lists the files of real packages.
  const readmes = within('node_modules')
    .filter(path => !path.includes('/.'))
    .flatMap(path => (path.includes('/@') ? within(path) : [path]))
    .flatMap(within)
    .filter(path => /\/readme\.md$/i.test(path))
  // Without this, a run that found no files would pass with nothing checked.
  expect(readmes.length).toBeGreaterThan(100)
  expect(await lossesIn(readmes.map(path => [path, readFileSync(path, 'utf8')]))).toEqual([])
})
