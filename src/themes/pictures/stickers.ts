/*
 * Turns a fixed table of sticker ids into the groups that pickers take, with group names
 * translated on each call. The order of the table is the order of the result.
 */
import { fernwingLang } from '../texts/languages'
import { makeStickerGroupStringTranslator } from '../texts/translators'
import type { PickerGroup } from './markers'

export interface StickerGroup {
  readonly id: string
  /** A sticker's name is its id and that of its picture. */
  readonly items: readonly { readonly name: string }[]
}

/**
 * Wraps bare names as items, so that a row of the table stays one line.
 */
const groupOf = (id: string, ...names: readonly string[]): StickerGroup => ({
  id,
  items: names.map(name => ({ name })),
})

const stickerGroups: readonly StickerGroup[] = [
  groupOf('work', 'idea', 'rocket', 'target', 'megaphone', 'laptop', 'magnifier', 'books', 'puzzle'),
  groupOf('animals', 'cat', 'dog', 'fox', 'panda', 'frog', 'penguin', 'owl', 'whale'),
  groupOf('food', 'coffee', 'pizza', 'sushi', 'avocado', 'watermelon', 'icecream', 'cupcake', 'cookie'),
  groupOf('nature', 'sun', 'moon', 'rain', 'rainbow', 'tree', 'flower', 'cactus', 'mushroom'),
  groupOf('travel', 'suitcase', 'camera', 'compass', 'globe', 'car', 'sailboat', 'balloon', 'tent'),
]

/**
 * One string serves as id and file name: 'idea' becomes the resource stickers/idea.svg. A new name
 * therefore needs a picture of that name.
 */
export function getStickerGroups(): readonly PickerGroup[] {
  const translate = makeStickerGroupStringTranslator(fernwingLang)
  return stickerGroups.map(({ id, items }) => ({
    name: translate(id),
    items: items.map(({ name }) => ({ id: name, resource: `stickers/${name}.svg` })),
  }))
}
