import { expect, it } from 'vitest'
import { drawablePicture } from './drawablePictures'

const svgOf = (content: string) => `<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9">${content}</svg>`
const addressOf = (svg: string) => `data:image/svg+xml,${encodeURIComponent(svg)}`

/** Each level shows the one below ten times. */
const nested = (levels: number, partOf: (id: string) => string, group = 'g') =>
  Array.from({ length: levels }, (_, level) => {
    return `<${group} id="é${level + 1}">${partOf(`é${level}`).repeat(10)}</${group}>`
  }).join('')

const copying = (id: string) => `<use href="#${id}"/>`
const thousandTimes = (part: string) => svgOf(`<g id="é0">${part}</g>${nested(3, copying)}`)

it.each([
  ['copies of copies', nested(6, copying)],
  ['copies by encoded names', nested(6, id => `<use href="#${encodeURIComponent(id)}"/>`)],
  ['copies that an animation makes', nested(6, id => `<use><set attributeName="href" to="#${id}"/></use>`)],
  ['nested outlines', nested(6, id => `<path clip-path="url(#${id})"/>`, 'clipPath')],
  ['nested arrow heads', nested(6, id => `<path style="marker-end: url('#${id}')"/>`, 'marker')],
  [
    'pictures in pictures',
    `<image href="${addressOf(thousandTimes(`<image href="${addressOf(thousandTimes(''))}"/>`))}"/>`,
  ],
  ['parts that contain themselves', '<g id="a"><use href="#a"/></g>'],
])('does not draw %s without end', async (_, content) => {
  expect(await new Promise(drawablePicture(addressOf(svgOf(`<path id="é0"/>${content}`))))).toBeNull()
})

it.each([
  ['a few copies of copies', nested(3, copying)],
  ['a point for each of many values', `<path id="point"/>${'<use href="#point" x="1" y="1"/>'.repeat(60_000)}`],
  ['what cannot be read', '<'],
])('draws %s', async (_, content) => {
  const address = addressOf(svgOf(content))
  expect(await new Promise(drawablePicture(address))).toBe(address)
})
