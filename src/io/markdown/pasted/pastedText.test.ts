import { expect, test } from 'vitest'
import { seededRandom } from '../../../../samples/generated'
import { pasteInto } from '../../../interaction/clipboard/clipboard.fixture'
import { plainTextItem } from '../../../interaction/clipboard/formats/clipboardItems'
import { makeMarkdownV3TextAsDocumentImporter } from '../importMarkdown'
import { sketchOf } from '../markdown.fixture'

const outline = (...lines: string[]) => lines.join('\n')

async function pasted(text: string): Promise<string> {
  const importMarkdown = makeMarkdownV3TextAsDocumentImporter(new TextEncoder(), { isPasted: true })
  const { sheet } = await pasteInto('root*', { items: [plainTextItem(text)], importMarkdown })
  return sheet.rootTopic.children.map(sketchOf).join(', ')
}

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
  ['# A\nb | c\n--- | ---\nd | e\n\nf:\n- g', 'A([matrix b,c](d(e[#c])), f:(g))'],
  ['# A\n2 | b\n:-- | --\n3 | c\n- d', 'A([matrix 2,b](3(c[#b])), d)'],
  ['Plan\n---\nAnn | Bob:\n- c\n- d\nShop:\n- e', 'Plan(Ann | Bob:(c, d), Shop:(e))'],
  ['---\ndate: 1\n---\n## Today\n- [ ] tidy\n- [x] eat', 'date: 1, Today(tidy[todo], eat[done])'],
  ['Today\n- [ ] tidy\nLater', 'Today(tidy[todo]), Later'],
  ['**Mon**\nRun\n**Tue**', 'Mon(Run), Tue'],
  ['- **时间：**3点\n- 参观**“故宫”**吧', '时间：3点, 参观“故宫”吧'],
  // Signs that are there by accident
  ['Sushi Bar\n$$\nOpen till 10\nPizza Place', 'Sushi Bar, $$, Open till 10, Pizza Place'],
  ['Sushi Bar\n$$\nOpen till 10\n$$\nPizza Place', 'Sushi Bar, $$, Open till 10, $$, Pizza Place'],
  ['Try:\n```npm i\nnpm start```\nthen tell me', 'Try:, ```npm i, npm start```, then tell me'],
  ['Try:\n```\nnpm i', 'Try:, ```, npm i'],
  ['# Report\n1. Costs\n1.1 Travel\n1.2 Hotel', '# Report, 1. Costs, 1.1 Travel, 1.2 Hotel'],
  ['12\n- \n15\n--\n16\n---\n17', '12, - , 15, --, 16, ---, 17'],
  ['Rent\t500\n-\t-\nFood\t300\n-\t-', 'Rent\t500, -\t-, Food\t300, -\t-'],
  ['-\n5\n-', '-, 5, -'],
  ['+ cheap\n- loud\n- far', '+ cheap, - loud, - far'],
  ['24. 12. Dinner\n31. 12. Party', '24. 12. Dinner, 31. 12. Party'],
  ['1. May\n5. May', '1. May, 5. May'],
  ['x**2 + 2*3*4, __init__.py', 'x**2 + 2*3*4, __init__.py'],
  ['a*b + c*d, a/**/b c/**/d', 'a*b + c*d, a/**/b c/**/d'],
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
  ['1. Ask\n- Ann\n- Bob\n2. Wait', 'Ask[1.](Ann, Bob), Wait[2.]'],
  ['* Work\n** Ask Ann\n* Home', 'Work(Ask Ann), Home'],
  ['a:\n- b\n```\nc\n- d\n```\ne:\n- f\n- g', 'a:(b), ```\nc\n- d\n```, e:(f, g)'],
  ['# Trip\nWhat\nto pack:\n\n- socks\n- ties\n\nGo', 'Trip(What\nto pack:(socks, ties), Go)'],
  ['Cake\n- flour\n- eggs\n\n1. Mix\n2. Bake\nEnjoy', 'Cake(flour, eggs, Mix[1.], Bake[2.]), Enjoy'],
  ['> a\n\n**b** c\n> d', 'a, b c[notes d]'],
  ['Hi,\n* a\n* b\n\n---\nBye\n  Ann\n> c', 'Hi,(a, b), Bye(Ann), > c'],
  [
    outline('Ann,', '- send the contract with all the pages that were missing', 'before', '- call', 'Bob'),
    'Ann,(send the contract with all the pages that were missing\nbefore, call), Bob',
  ],
  ['1. **Plan**\n  - goals\n2. Do\n\n**Tips**\n- rest', 'Plan[1.](goals), Do[2.], Tips(rest)'],
  ['a:\n- b\n  1. c\n    - d\n- e', 'a:(b(c[1.](d)), e)'],
  ['a\n\n   ```\n   b\n   ```\n\nC:\n- d', 'a(```\nb\n```), C:(d)'],
  ['1. a\n   ```\n   b\n   ```\n\nC:\n- d', 'a[1.](```\nb\n```), C:(d)'],
  ['## A\n\n![](b)\n\n> c\n\n**D**\n- e', 'A[image b; notes c](D(e))'],
  [
    'How to:\n1. **Get** it\n```\nnpm i\n```\n2. Run it\n```\nnpm t\n```\nDone!',
    'How to:(Get it[1.](```\nnpm i\n```), Run it[2.](```\nnpm t\n```)), Done!',
  ],
  [
    'Tips:\n1. **Sleep**\nAt least eight hours.\n2. **Eat**\n\n**More**\n- rest',
    'Tips:(Sleep[1.](At least eight hours.), Eat[2.]), More(rest)',
  ],
  ['## Top\n9. Rome\nIt is old.\n10. Bonn\nIt rains.', 'Top(Rome[9.](It is old.), Bonn[10.](It rains.))'],
  ['1. **Ann**\n\n- tall\n- old\n\n2. **Bob**\n\n- small', 'Ann[1.](tall, old), Bob[2.](small)'],
  ['1. **A**\n\nb.\n\n2. **C**\n\n- d\n\n3. **E**\n\nf.\n\ng', 'A[1.](b.), C[2.](d), E[3.](f.), g'],
  ['1. **A**\n\nb.\n\n2. C\n\nOut\n\n1. D\n2. E', 'A[1.](b.), C[2.], Out(D[1.], E[2.])'],
  ['Morning\n1. wake\n2. eat\nEvening\n3. eat\n4. sleep', 'Morning(wake[1.], eat[2.]), Evening(eat[3.], sleep[4.])'],
  ['- a\nNext:\n- b', 'a, Next:(b)'],
  ['• tea\n• milk\n\n– cake', 'tea, milk, cake'],
  ['•\ta\n\to\tb\n\t\t\uf0a7\tc\n\to\td\n•\te', 'a(b(c), d), e'],
  ['1. Name?\n2. Home?\na) house\nb) flat\n3. Pets?', 'Name?[1.], Home?[2.](a) house, b) flat), Pets?[3.]'],
  ['1. **Get** it:\n   ```\n   a\n   ```\n   Use it.', 'Get it:[1.](```\na\n```, Use it.)'],
  ['1. **Get** it\n\nRun:\n> a\n\n2. Use it\n\nRun:\n- b\n- c', 'Get it[1.](Run:[notes a]), Use it[2.](Run:(b, c))'],
  [
    outline(
      '1. Bus',
      '**Pro:**',
      '- cheap',
      '- green',
      '**Con:**',
      '- slow',
      '2. Car',
      '**Pro:**',
      '- fast',
      '**Con:**',
      '- loud',
    ),
    'Bus[1.](Pro:(cheap, green), Con:(slow)), Car[2.](Pro:(fast), Con:(loud))',
  ],
  ['Ann\n1. *run*\nBob\n1. swim', 'Ann(run[1.]), Bob(swim[1.])'],
  // An exported map
  ['# a\n\n- b  \n    \n  c\n  \n    1. d\n       \n    - e\n      \n', 'a(b\n\nc(d[1.], e))'],
  ['a\n\n**B**\n\nc\n\nd:\n- e\n\nf\n\n**G**\n\n- h\n\ni', 'a, B(c, d:(e), f), G(h), i'],
  ['持ち物\n・薬\n・靴', '持ち物(薬, 靴)'],
  ['1. Rome\n\nIt is *old*.\n\n2. Paris', 'Rome[1.](It is old.), Paris[2.]'],
  ['a:\n  - b', 'a:(b)'],
  ['a:\n  - b\n\nc:\n  - d', 'a:(b), c:(d)'],
  ['a:\n - b\n  - c\nd:\n - e', 'a:(b(c)), d:(e)'],
  [
    outline('# ports', '', 'web:', '  ports:', '    - 80', '    - 81', 'db: {}'),
    '# ports, web:(ports:(- 80, - 81)), db: {}',
  ],
  [outline('a', '\t*b* https://c.d', '\t\t1. e', '\t> f', 'g'), 'a(*b* https://c.d(1. e), > f), g'],
])('the pasted text %j', async (text, expected) => {
  expect(await pasted(text)).toBe(expected)
})

test('no random text loses a word or the order of its words, or makes a topic without one', async () => {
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
  const anyNumber = seededRandom(1)
  const random = (end: number) => Math.floor(anyNumber() * end)
  for (let count = 0; count < 300; count++) {
    let last = 10
    const written = Array.from({ length: 2 + random(7) }, () => lines[random(lines.length)]).join('\n')
    const text = written.replace(/W/g, () => `w${last++}`)
    const sketch = await pasted(text)
    expect(sketch.match(/w\d+/g) ?? [], text).toEqual(text.match(/w\d+/g) ?? [])
    expect(sketch, text).not.toMatch(/(^|[(] ?|, )[(]/) // A topic without a title
  }
})
