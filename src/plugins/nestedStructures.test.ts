/*
 * Nests structures in one another at random and checks two things: that a kept layout function
 * agrees with a new one after each edit, and that leaving settled branches out of the later passes
 * doesn't change the figure. Edits come from `restructure` or from the fixture's `editAtRandom`,
 * and each result is the start of the next step. The seeds make a failing run repeatable.
 */
import { expect, it } from 'vitest'
import { seededRandom } from '../../samples/generated'
import { isStructurallyEqual } from '../basics/equality'
import type { Repository } from '../document/repository/elements'
import { commitTopicPatch } from '../document/repository/patchTransactions'
import { ExtensionProviders } from '../document/vocabulary/extensionIds'
import type { LayoutExtensions } from '../layout/extensions/layoutExtensions'
import { makeTestLayout, measureWrapped, sheetOf } from '../layout/sheet/layoutOnce.fixture'
import { makeRandomSheets } from '../layout/sheet/randomSheets.fixture'
import { makeDefaultLayoutExtensions } from './defaultLayoutExtensions'

const extensions = makeDefaultLayoutExtensions()
const structureClasses = extensions.registeredTopicStructureClasses ?? []

/** Gives a few topics another structure, and what structures read besides. */
function restructure(repository: Repository, random: () => number): Repository {
  // With three items and a draw of 0.7, `Math.floor(2.1)` takes index 2. An empty list gives
  // `undefined`.
  const oneOf = <Item>(items: readonly Item[]): Item | undefined => items[Math.floor(random() * items.length)]
  // The ids are collected once, from the repository passed in, and other elements than topics are
  // skipped.
  const topicIds = Array.from(repository.elements.entries()).flatMap(([id, { record }]) =>
    record.type === 'topic' ? [id] : [],
  )
  let next = repository
  for (let count = 0; count < 3; count++) {
    // The same topic may be drawn more than once; the later structure and labels then win. Each
    // `oneOf` uses up one random number, so adding, removing or reordering them changes all that
    // follows for a given seed.
    next = commitTopicPatch(next, {
      id: oneOf(topicIds) ?? '',
      structureClass: oneOf(structureClasses),
      labels: oneOf([[], ['a'], ['b', 'a'], ['10'], ['a', 'b']]),
      extensions: {
        [ExtensionProviders.ExtendedStyle]: {
          content: { 'matrix-cell-merging': oneOf(['merged', 'unmerged']) ?? 'merged' },
          resources: [],
        },
      },
    })
  }
  return next
}

it('lays out any structure in any other, and edits as a fresh run does', () => {
  // As long as something is still to come, maps don't keep their main topics on the sides where they have put them.
  const sources = { measureText: measureWrapped, loadMarkerAsset: () => () => {} }
  for (let seed = 1; seed <= 5; seed++) {
    const random = seededRandom(seed)
    const sheets = makeRandomSheets(seed, { depth: 3 })
    const { layOut } = makeTestLayout([extensions], sources)
    const { id } = sheetOf(sheets.first).rootTopic
    let repository = commitTopicPatch(sheets.first, { id, markers: ['never loaded'] })
    for (let step = 0; step < 12; step++) {
      // About six steps in ten change structures, the others edit at random. `restructure` draws
      // from the same sequence, so each choice depends on all those before it.
      repository = random() < 0.6 ? restructure(repository, random) : sheets.editAtRandom(repository)
      const sheet = sheetOf(repository)
      const stepwise = layOut({ sheet, language: 'en-US' })
      const fresh = makeTestLayout([extensions], sources).layOut({ sheet, language: 'en-US' })
      // The new function has seen nothing but this sheet, so a difference means that the kept one
      // took over something from an earlier step.
      expect(isStructurallyEqual(stepwise, fresh), `seed ${seed}, step ${step}`).toBe(true)
    }
  }
})

it('comes to the same figure whether or not the later passes leave settled branches out', () => {
  // Stands first in its list and doesn't call `next`, so its `false` holds for every topic and no
  // branch counts as settled.
  const nothingSettles: LayoutExtensions = { topicExtensions: { isSameInAllPasses: () => false } }
  for (let seed = 1; seed <= 8; seed++) {
    const random = seededRandom(seed)
    // Even seeds make sheets with every kind of element, odd ones go without.
    const sheets = makeRandomSheets(seed, { depth: 3, hasEveryElement: seed % 2 === 0 })
    const leavingOut = makeTestLayout([extensions])
    const thorough = makeTestLayout([nothingSettles, extensions])
    let repository = sheets.first
    for (let step = 0; step < 16; step++) {
      // Both functions get the same input and keep their own state over all 16 steps, so the
      // shortcut is also checked after edits and not just on a first layout.
      const input = { sheet: sheetOf(repository), language: 'en-US' }
      const isSame = isStructurallyEqual(leavingOut.layOut(input), thorough.layOut(input))
      expect(isSame, `seed ${seed}, step ${step}`).toBe(true)
      repository = random() < 0.3 ? restructure(repository, random) : sheets.editAtRandom(repository)
    }
  }
})
