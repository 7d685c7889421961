/*
 * Checks which pictures drawablePicture refuses: drawings that cost far more to draw than their
 * length suggests must answer null, big but ordinary ones their own address. Small helpers write
 * the markup and put it into a data address, so that no server is needed. What drawablePicture
 * returns takes a callback and can therefore be handed to Promise as its executor.
 */
import { expect, it, vi } from 'vitest'
import { drawablePicture } from './drawablePictures'

const svgOf = (content: string) => `<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9">${content}</svg>`
const addressOf = (svg: string) => `data:image/svg+xml,${encodeURIComponent(svg)}`

/** Each level shows the one below ten times. */
const nested = (levels: number, partOf: (id: string) => string, group = 'g') =>
  Array.from({ length: levels }, (_, level) => {
    // Level 1 refers to l0, which the caller supplies. With six levels, l6 alone leads to a
    // million references to l0, above the limit of 500,000; with three levels it is a thousand.
    return `<${group} id="l${level + 1}">${partOf(`l${level}`).repeat(10)}</${group}>`
  }).join('')

const copying = (id: string) => `<use href="#${id}"/>`

const deep = (levels: number) => '<i>'.repeat(levels) + '</i>'.repeat(levels)

it.each([
  ['copies of copies', nested(6, copying)],
  ['copies of what has brackets in its name', nested(6, copying).replaceAll('l', '(l)')],
  ['nested arrow heads', nested(6, id => `<path marker-end="url('#${id}')"/>`, 'marker')],
  ['arrow heads in styles', nested(6, id => `<path style="marker: url(#${id})"/>`, 'marker')],
  ['nested patterns', nested(6, id => `<path fill="url(#${id})"/>`, 'pattern')],
  [
    'a picture that has copies of copies',
    `<image href="${addressOf(svgOf(`<path id="l0"/>${nested(6, copying)}`))}"/>`,
  ],
  [
    'names of namespaces',
    `<g ${Array.from({ length: 2000 }, (_, n) => `xmlns:n${n}="u"`).join(' ')}>${'<g/>'.repeat(5000)}</g>`,
  ],
  ['deep HTML', `<a-b:foreignObject xmlns:a-b="http://www.w3.org/2000/svg">${deep(300)}</a-b:foreignObject>`],
])('does not draw %s without end', async (_, content) => {
  expect(await new Promise(drawablePicture(addressOf(svgOf(`<path id="l0"/>${content}`))))).toBeNull()
})

it('does not draw without end what only a name stands for', async () => {
  // The brackets are written as character codes, so the raw text shows no copies; they become
  // elements only where the parser puts in the entity.
  const entity = `<!ENTITY a "${nested(6, copying).replaceAll('"', "'").replaceAll('<', '&#60;')}">`
  const address = addressOf(`<!DOCTYPE svg [${entity}]>${svgOf('<path id="l0"/>&a;')}`)
  expect(await new Promise(drawablePicture(address))).toBeNull()
})

it('does not draw without end what is written in UTF-16', async () => {
  const markup = `\ufeff${svgOf(`<path id="l0"/>${nested(6, copying)}`)}`
  const letters = new Uint8Array(Uint16Array.from(markup, letter => letter.charCodeAt(0)).buffer)
  // Flipping the lowest bit of the index swaps the two bytes of each letter, which gives the other
  // byte order: ff fe becomes fe ff.
  for (const bytes of [letters, letters.map((_, index) => letters[index ^ 1]!)]) {
    const address = `data:image/svg+xml;base64,${btoa(String.fromCharCode(...bytes))}`
    expect(await new Promise(drawablePicture(address))).toBeNull()
  }
})

// The theatre counts 9000 times 27 elements (use, symbol, 25 paths), 243,000 in all. The map would
// come to 800,000, but outside other patterns the content of a pattern counts once.
it.each([
  ['a few copies of copies', nested(3, copying)],
  ['a theatre', `<symbol id="seat">${'<path/>'.repeat(25)}</symbol>${'<use href="#seat"/>'.repeat(9000)}`],
  ['a map', `<pattern id="wood">${'<path/>'.repeat(100)}</pattern>${'<path fill="url(#wood)"/>'.repeat(8000)}`],
  ['an arrow head that has itself', '<marker id="a"><path marker-end="url(#a)"/><path marker-end="url(#a)"/></marker>'],
  ['labels that each name their namespace', '<g xmlns="http://www.w3.org/2000/svg" data-a=">"></g>'.repeat(20_000)],
  ['a text of HTML', `<foreignObject>${deep(100)}</foreignObject>`],
  ['what cannot be read', '<'],
])('draws %s', async (_, content) => {
  const address = addressOf(svgOf(content))
  expect(await new Promise(drawablePicture(address))).toBe(address)
})

it.each([
  ['zuq/resources/100% #1.svg', 'zuq/resources/100%25 %231.svg'],
  ['zuq/resources/a.%73vg', 'zuq/resources/a.%73vg'],
  ['http:zuq/resources/a.svg', 'http:zuq/resources/a.svg'],
  ['\x01da\tta:image/svg+xml,', '\x01da\tta:image/svg+xml,'],
])('reads the picture of the map %s', async (picture, address) => {
  // Each case gets the same overgrown drawing, so null shows that the address was recognized as
  // one to fetch.
  const ask = vi.spyOn(window, 'fetch').mockResolvedValue(new Response(svgOf(`<path id="l0"/>${nested(6, copying)}`)))
  expect(await new Promise(drawablePicture(picture))).toBeNull()
  expect(ask).toHaveBeenCalledWith(address)
  ask.mockRestore()
})
