/*
 * Pastes texts into a small map and compares the topics that come out with short sketches of them.
 * A table pairs fixed texts with the sketch each must give: Markdown, text that only looks like
 * it, and lists whose levels must be worked out. A second test builds texts at random and checks
 * what must hold for any input, as no expected sketch can be written for those. Both go through
 * one helper that makes an importer, pastes the text and sketches what stands below the root.
 */
import { expect, test } from 'vitest'
import { seededRandom } from '../../../../samples/generated'
import { pasteInto } from '../../../interaction/clipboard/clipboard.fixture'
import { plainTextItem } from '../../../interaction/clipboard/formats/clipboardItems'
import { makeMarkdownV3TextAsDocumentImporter } from '../importMarkdown'
import { sketchOf } from '../markdown.fixture'

/**
 * Takes one argument for each line, so that the indentation of a nested case stays readable in the
 * table. Blanks and tabs within the arguments reach the importer unchanged.
 */
const outline = (...lines: string[]) => lines.join('\n')

/**
 * Each call pastes with an importer of its own. The root is left out of the result, so an expected
 * sketch begins with the first topic below it.
 */
async function pasted(text: string): Promise<string> {
  const importMarkdown = makeMarkdownV3TextAsDocumentImporter(new TextEncoder(), { isPasted: true })
  const { sheet } = await pasteInto('root*', { items: [plainTextItem(text)], importMarkdown })
  // Topics side by side are parted by ", ", and those below a topic stand in parentheses after it:
  // "Shop(milk, eggs), Home(tidy)" is two topics with three below them. A text may hold ", "
  // itself, so a comma in a sketch need not part two topics.
  return sheet.rootTopic.children.map(sketchOf).join(', ')
}

// A row is the text and its whole sketch. Near misses matter as much as matches: "+ cheap\n-
// loud\n- far" keeps its signs, because `isOrdinaryText` leaves out lists once a line begins with
// "+", and then nothing that counts as Markdown remains.
test.each([
  // What people write as Markdown
  ['- milk\n- 2 eggs', 'milk, 2 eggs'],
  ['Shopping\n1. milk\n2. bread', 'Shopping(milk[1.], bread[2.])'],
  ['# Plan\nNow: **call** Ann', 'Plan(Now: call Ann)'],
  ['## A\n\ntext\n\n---\n\n## B\n\nmore', 'A(text), B(more)'],
  ['# A\n\ntwo\nlines\n\n## B\n\nc', 'A(two\nlines, B(c))'],
  ['Two\nlines of [text](https://a.b)\n*and* more', 'Two, lines of text[link https://a.b], and more'],
  ['Plan:\n1. **Ask**\n   - Ann\n2. Wait', 'Plan:(Ask[1.](Ann), Wait[2.])'],
  ['a\nhttps://b.c', 'a, https://b.c[link https://b.c]'],
  ['Run\n```\na\n```', 'Run(```\na\n```)'],
  ['1. ```\n   a\n   ```\n2. b', '```\na\n```[1.], b[2.]'],
  ['Run:\n```sh\nnpm i\n\n## b', 'Run:(```sh\nnpm i\n\n## b\n```)'],
  ['# A\nb | c\n--- | ---\nd | e\n\nf:\n- g', 'A([matrix b,c](d(e[#c])), f:(g))'],
  ['a | b\n--- | ---\nc | d', '[matrix a,b](c(d[#b]))'],
  ['# A\n2 | b\n:-- | --\n3 | c\n- d', 'A([matrix 2,b](3(c[#b])), d)'],
  ['# A\n\nOne text of two long\nlines of *b*', 'A(One text of two long\nlines of b)'],
  ['# A\n\n- b\n- c\n\n> d', 'A(b, c[notes d])'],
  ['A\n===\ntwo\nlines\n\nB\n---\nc', 'A(two\nlines, B(c))'],
  ['## A\n**/etc/** 2*b*c:\n- d', 'A(/etc/ 2*b*c:(d))'],
  [
    '## A\n\n**Pros**\n\n- b\n\n*Cons：*  \n- c\n\nDo:\n1. d\n```\ne\n```',
    'A(Pros(b), Cons：(c), Do:, d[1.], ```\ne\n```)',
  ],
  ['# A\nb\nc', 'A(b, c)'],
  ['Plan\n---\nAnn | Bob:\n- c\n- d\nShop:\n- e', 'Plan(Ann | Bob:(c, d), Shop:(e))'],
  ['---\ndate: 1\n---\n## Today\n- [ ] tidy\n- [x] eat', 'date: 1, Today(tidy[todo], eat[done])'],
  ['Today\n- [ ] tidy\nLater', 'Today(tidy[todo]), Later'],
  ['**Mon**\nRun\n**Tue**', 'Mon(Run), Tue'],
  ['- **时间：**3点\n- 参观**“故宫”**吧', '时间：3点, 参观“故宫”吧'],
  // Signs that are there by accident
  ['Sushi Bar\n$$\nOpen till 10\nPizza Place', 'Sushi Bar, $$, Open till 10, Pizza Place'],
  ['Sushi Bar\n$$\nOpen till 10\n$$\nPizza Place', 'Sushi Bar, $$, Open till 10, $$, Pizza Place'],
  ['Try:\n```npm i\nnpm start```\nthen tell me', 'Try:, ```npm i, npm start```, then tell me'],
  ['Аня: ```\nnpm i\n```\nПока', 'Аня: ```, npm i, ```, Пока'],
  ['Try:\n```\nnpm i\nThen look', 'Try:, ```, npm i, Then look'],
  ['Report\n1. Costs\n1.1 Travel\n1.2 Hotel', 'Report, 1. Costs, 1.1 Travel, 1.2 Hotel'],
  ['Rent 500\nFood 300\n===\n800', 'Rent 500, Food 300, ===, 800'],
  ['Swim\n---\n\nRun\nEat', 'Swim, ---, Run, Eat'],
  ['12\n- \n15\n--\n16\n---\n17', '12, - , 15, --, 16, ---, 17'],
  ['Rent\t500\n-\t-\nFood\t300\n-\t-', 'Rent\t500, -\t-, Food\t300, -\t-'],
  ['-\n5\n-', '-, 5, -'],
  ['+ cheap\n- loud\n- far', '+ cheap, - loud, - far'],
  ['24. 12. Dinner\n31. 12. Party', '24. 12. Dinner, 31. 12. Party'],
  ['1. May\n5. May', '1. May, 5. May'],
  ['x**2 + 2*3*4, __init__.py', 'x**2 + 2*3*4, __init__.py'],
  ['a*b + c*d, a/**/b c/**/d /*e f*/', 'a*b + c*d, a/**/b c/**/d /*e f*/'],
  ['**/dist/**\n- a.__init__(*b)\n- c', '**/dist/**(a.__init__(*b), c)'],
  ['- **cat** **/kæt/** a pet\n- dog', 'cat /kæt/ a pet, dog'],
  ['a*b*c = 1\nc/*/d.* **e**', 'a*b*c = 1, c/*/d.* e'],
  ['See [2] and [it][3]\n\n[2]: https://a.b\n[3]: https://c.d', 'See [2] and it[link https://c.d], [2]: https://a.b'],
  ['if __name__ == "__main__":\n    run[0](a)', 'if __name__ == "__main__":(run[0](a))'],
  ['SELECT count(*), sum(*)\nLIKE "%_a_%"\nKEY=*b*', 'SELECT count(*), sum(*), LIKE "%_a_%", KEY=*b*'],
  ['- a&nbsp;b\n- Ann <a@b.c>', 'a&nbsp;b, Ann <a@b.c>[link mailto:a@b.c]'],
  ['- **click** here<https://a.b>\n- c', 'click here<https://a.b>[link https://a.b], c'],
  ['src/*.ts\nsrc/**/*.test.ts', 'src/*.ts, src/**/*.test.ts'],
  ['A=1\n# two\nB=2', 'A=1, # two, B=2'],
  ['Monday:\n> Lunch?\nYes', 'Monday:, > Lunch?, Yes'],
  ['Paths\n- C:\\_a\\*.*\n- \\\\b\\.c `\\d\\.`', 'Paths(C:\\_a\\*.*, \\\\b\\.c `\\d\\.`)'],
  // Levels
  ['Shop\n- milk\n- eggs\nHome\n- tidy', 'Shop(milk, eggs), Home(tidy)'],
  ['# Shop\n\nmilk\neggs', 'Shop(milk, eggs)'],
  ['1. Ask\n- Ann\n- Bob\n2. Wait', 'Ask[1.](Ann, Bob), Wait[2.]'],
  ['* Work\n** Ask Ann\n* Home', 'Work(Ask Ann), Home'],
  ['# Trip\nWhat to pack:\n\n- socks\n- ties\n\nGo', 'Trip(What to pack:(socks, ties), Go)'],
  ['Cake\n- flour\n- eggs\n\n1. Mix\n2. Bake\nEnjoy', 'Cake(flour, eggs, Mix[1.], Bake[2.]), Enjoy'],
  ['> a\n\n**b** c\n> d', 'a, b c[notes d]'],
  ['Hi,\n* a\n* b\n\n---\nBye\n  Ann\n> c', 'Hi,(a, b), Bye(Ann), > c'],
  [
    outline('Ann,', '- send the contract with all the pages that were missing', 'before', '- call', 'Bob'),
    'Ann,(send the contract with all the pages that were missing\nbefore, call), Bob',
  ],
  ['1. **Plan**\n  - goals\n2. Do\n\n**Tips**\n- rest', 'Plan[1.](goals), Do[2.], Tips(rest)'],
  ['a:\n- b\n  1. c\n    - d\n- e', 'a:(b(c[1.](d)), e)'],
  ['1. **A**\nb.\n2. **C**\n- d\n3. **E**', 'A[1.], b., C[2.](d), E[3.]'],
  ['- a\nNext:\n- b', 'a, Next:(b)'],
  ['• tea\n• milk\n\n– cake', 'tea, milk, cake'],
  ['•\ta\n\to\tb\n\t\t\uf0a7\tc\n\to\td\n•\te', 'a(b(c), d), e'],
  ['Ann\n1. *run*\nBob\n1. swim', 'Ann(run[1.]), Bob(swim[1.])'],
  ['## A\n\n![](b)\n\n> c\n\n1. d\n   ```\n   e\n   ```', 'A[image b; notes c](d[1.](```\ne\n```))'],
  // An exported map
  ['# a\n\n- b  \n    \n  c\n  \n    1. d\n       \n    - e\n      \n', 'a(b\n\nc(d[1.], e))'],
  ['a\n\n**B**\n\nc\n\nd:\n- e\n\nf\n\n**G**\n\n- h\n\ni', 'a, B(c, d:(e), f), G(h), i'],
  ['持ち物\n・薬\n・靴', '持ち物(薬, 靴)'],
  ['a:\n  - b', 'a:(b)'],
  ['a:\n  - b\n\nc:\n  - d', 'a:(b), c:(d)'],
  ['a:\n - b\n  - c\nd:\n - e', 'a:(b(c)), d:(e)'],
  [
    outline('# ports', '', 'web:', '  ports:', '    - 80', '    - 81', 'db: {}'),
    '# ports, web:(ports:(80, 81)), db: {}',
  ],
  [outline('a', '\t*b* https://c.d', '\t\t1. e', '\t> f', 'g'), 'a(*b* https://c.d(1. e), > f), g'],
])('the pasted text %j', async (text, expected) => {
  // Compares the whole sketch, so a changed level, number or sign fails as surely as a lost word.
  expect(await pasted(text)).toBe(expected)
})

test('no random text loses a word or the order of its words, or makes a topic without one', async () => {
  // Each "W" becomes a numbered word, so an entry must not hold that letter for another purpose.
  // An entry may span several lines, as the fenced one does, or add no word, as "---" does.
  const lines = [
    'W',
    'W:',
    '  W',
    '- W',
    '* **W**',
    '1. W',
    '2. W',
    '   - W',
    '\t- W',
    '# W',
    '```\nW\n```',
    '• W',
    '---',
    '',
  ]
  // All rounds draw from this one generator. One more draw in a round shifts what the later rounds
  // get.
  const anyNumber = seededRandom(1)
  // A whole number from 0 to `end` - 1, provided the generator stays below 1, so it can serve as
  // an index.
  const random = (end: number) => Math.floor(anyNumber() * end)
  for (let count = 0; count < 300; count++) {
    // Numbers begin anew for each text. With at most eight entries of one word each, they run from
    // w10 to w17.
    let last = 10
    // Two to eight entries, and the same one may come more than once.
    const written = Array.from({ length: 2 + random(7) }, () => lines[random(lines.length)]).join('\n')
    // The function runs for each match from left to right, so "W:\n- W" becomes "w10:\n- w11". A
    // plain string as the replacement would give all words the same number.
    const text = written.replace(/W/g, () => `w${last++}`)
    const sketch = await pasted(text)
    // Equal lists mean that no word is lost, doubled or moved. `match` gives null where there is
    // no word at all, hence the empty lists. The second argument shows the failing text.
    expect(sketch.match(/w\d+/g) ?? [], text).toEqual(text.match(/w\d+/g) ?? [])
    // No entry holds a parenthesis, so each one in the sketch comes from a level. One at the
    // start, after another or after ", " has no title before it, as in "w10((w11))".
    expect(sketch, text).not.toMatch(/(^|[(] ?|, )[(]/) // A topic without a title
  }
})
