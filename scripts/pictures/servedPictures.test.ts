/*
 * Compares each stored SVG file with a fresh drawing and lists the names that differ, so changed
 * drawings need their files written again.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { pictures } from './servedPictures'

test('the pictures that the host serves are the drawn ones', () => {
  const served = ({ folder, name }: (typeof pictures)[number]) =>
    readFileSync(`resources/fernwing/${folder}/${name}.svg`, 'utf8')
  expect(pictures.filter(picture => served(picture) !== picture.svg).map(({ name }) => name)).toEqual([])
})
