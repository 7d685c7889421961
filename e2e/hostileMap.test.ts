/*
 * Sends the editor a map whose titles, ids, links, images, styles, formulas and watermark carry
 * markup, scripts or addresses of another site. Each attack string becomes two topics of its own
 * and one more for each style key. A listener for requests and a flag on the top window tell what
 * got out, and counts in the editor's document tell what was drawn.
 */
import { expect, test } from 'vitest'
import { styleKeys } from '../src/document/content/styleKeys'
import { openHost } from './openHost'

const elsewhere = 'http://elsewhere.test'
const markup = `</style></svg><img src=${elsewhere}/image onerror=top.attacked=1><script>top.attacked=1</script>`
/**
 * Each goes further than the one before: a plain value, one that ends its declaration, and one
 * that also closes the quote, the rule and the element around it.
 */
const attacks = [
  `url(${elsewhere}/style)`,
  `#ff0000; background: url(${elsewhere}/style)`,
  `x"); background: url(${elsewhere}/style); } * { background: url(${elsewhere}/style) } ${markup}`,
]
const formulas = [`\\texttip{x}{${markup}}`, '\\href{javascript:top.attacked=1}{x}', `\\style{${attacks[1]}}{x}`]

/**
 * The index keeps the ids of different attacks apart. Each style key has a topic to itself, with
 * the attack both in a run of the title and in the topic's style.
 */
const topicsOfAttack = (attack: string, index: number) => [
  { id: `${attack} ${index}`, title: attack, labels: [attack], href: attack, markers: [{ markerId: attack }] },
  { id: `image-${index}`, title: '', image: { src: `javascript:top.attacked=1;${markup}`, borderColor: attack } },
  ...styleKeys.map(([key]) => ({
    id: `${key}-${index}`,
    title: key,
    attributedTitle: [{ text: key, [key]: attack }, { text: ' ' }],
    style: { properties: { [key]: attack } },
  })),
]
// Seven lines that draw ten million squares.
const copies = Array.from(
  { length: 7 },
  (_, level) => `<g id="l${level + 1}">${`<use href="#l${level}"/>`.repeat(10)}</g>`,
)
/**
 * Only l0 is a shape. Each group uses the one before it ten times, so l7 alone stands for 10 to
 * the power of 7 of them.
 */
const endlessPicture = `<svg xmlns="http://www.w3.org/2000/svg"><path id="l0" d="M0 0h9v9"/>${copies.join('')}</svg>`

const topics = [
  { id: 'endless', title: '', image: { src: `data:image/svg+xml,${encodeURIComponent(endlessPicture)}` } },
  ...attacks.flatMap(topicsOfAttack),
  ...formulas.map((content, index) => ({
    id: `formula-${index}`,
    title: '',
    image: { src: 'zuq:resources/none.png', isMathJaxImage: true },
    extensions: [{ provider: 'org.korva.ui.mathJax', content: { content } }],
  })),
]
const watermark = { kind: 'text', text: markup, fontFamily: attacks[2], color: attacks[0] }
const sheet = {
  id: `sheet ${markup}`,
  class: 'sheet',
  title: markup,
  rootTopic: { id: 'root', class: 'topic', title: 'Attacks', children: { attached: topics } },
  extensions: [{ provider: 'org.korva.ui.watermark', content: watermark }],
}

test('a hostile map brings no script, no request and no style of its own into the page', async () => {
  const host = await openHost()
  const foreignRequests: string[] = []
  // Listens before the map is sent, so that early requests count too.
  host.page.on('request', request => {
    if (request.url().startsWith(elsewhere)) foreignRequests.push(request.url())
  })
  await host.open('samples/plain')
  await host.forgetEvents()
  await host.send('Init', { sheets: [sheet], metadata: '{ "dataStructureVersion": "3" }' })
  await host.shown()
  for (let step = 0; step < 10; step++) await host.send('ZoomOut')
  // Without this wait the counts below could be taken before the topics are drawn, and zeros would
  // prove nothing.
  await expect.poll(() => host.placeOf('alignment-by-level')).not.toBeNull()
  await host.picture()

  // The flag is looked for on the top window, because that is where the scripts in the map would
  // set it. The formulas are counted to show that they were drawn at all.
  const found = await host.editor().evaluate(() => ({
    formulas: document.querySelectorAll('image[href^="data:image/svg+xml"]').length,
    attacked: 'attacked' in top!,
    // The title's input brings a style sheet of its own.
    markup: [...document.querySelectorAll('#container :is(script, style, img, a)')].filter(
      ({ textContent }) => !textContent.startsWith('textarea[data-vk-text-input'),
    ).length,
    styled: [...document.querySelectorAll('*')].filter(element => getComputedStyle(element).backgroundImage !== 'none')
      .length,
  }))
  // Closed before the checks, so that a failed one leaves no browser behind.
  await host.close()
  expect(found).toEqual({ formulas: formulas.length, attacked: false, markup: 0, styled: 0 })
  expect(foreignRequests).toEqual([])
})
