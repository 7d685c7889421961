import type { RawObject } from '../../../basics/rawJson'
import type { ContentEdit } from '../../binding/contentEdit'
import {
  type Element,
  insertElement,
  isAlive,
  type JsonElement,
  jsonElementsOf,
  listAt,
  listHolderAt,
  ownJsonOf,
  type SharedElement,
  type SharedPlace,
  type Slot,
  sheetOf,
} from '../../binding/elements'
import type { MainDocument } from '../../binding/mainDocument'
import { jsonOf, type SharedMap } from '../../binding/sharedJson'
import { type Fate, makeWorkNotes } from './workNotes'

/** An element that the page has added or moved, or of which it has removed a copy. */
interface ElementNote {
  branch: RawObject
  /** Null for a sheet. */
  parentId: string | null
  slot: Slot
  /** Where it was seen last; null while it could not be written. */
  seen: { readonly node: SharedMap; readonly holders: readonly unknown[] } | null
  readonly movedFrom: { readonly parentId: string; readonly slot: Slot; readonly sheetId: string } | null
  isConfirmed: boolean
  /** The page has removed another copy of it, or left one out: the author of its removal may have kept that one. */
  readonly wasDoubled: boolean
  /** It vanished before the server confirmed what the page had written. */
  hasVanishedUnseen: boolean
}

/**
 * The part of buried work that stands in lists: topics, boundaries, whole sheets.
 *
 * It also guards the last copy of what several people have moved. Each page removes all copies but one, and while it
 * does, somebody may be removing or moving that one. The page whose removal reaches the server last hears of this before
 * the server confirms it, and puts the element back.
 */
export function makeBuriedElements(main: MainDocument) {
  const { notes, ...upkeep } = makeWorkNotes(fateOf)
  /** What the page's edits have removed. The note of a branch that was missing at the time still holds it. */
  const removedIds = new Set<string>()

  /** What the elements of a place stand in: their parent, its map of lists, and their list. Some may be missing. */
  const holdersAt = (place: SharedPlace): readonly unknown[] => [
    place.parent?.node,
    listHolderAt(place),
    listAt(main.shared, place),
  ]

  function fateOf(id: string, note: ElementNote): Fate {
    const { parentId, slot, seen } = note
    const mayBeLastCopy = note.wasDoubled && note.hasVanishedUnseen
    if (main.index().has(id)) return 'present'
    if (parentId === null) return mayBeLastCopy ? 'buried' : 'removed'
    const parent = main.index().get(parentId)
    if (!parent) return 'waiting'
    const isWhereItWas = holdersAt({ parent, slot }).every(holder => !holder || seen?.holders.includes(holder))
    return isWhereItWas && !mayBeLastCopy ? 'removed' : 'buried'
  }

  function noteElement(
    { id, parent, slot }: Element<unknown>,
    branch: RawObject,
    formerPlace?: SharedPlace,
    wasDoubled = false,
  ): void {
    notes.set(id, {
      branch,
      parentId: parent?.id ?? null,
      slot,
      seen: null,
      movedFrom: formerPlace ? originOfTopic(formerPlace) : null,
      isConfirmed: false,
      wasDoubled,
      hasVanishedUnseen: false,
    })
  }

  function noteKeptCopy(kept: SharedElement, placeOfOther: SharedPlace): void {
    noteElement(kept, jsonOf(kept.node), placeOfOther, true)
  }

  /** Answers whether it wrote anything. */
  function writeBuried(): boolean {
    let hasWritten = false
    for (const [id, note] of notes) {
      const fate = fateOf(id, note)
      const parent = main.index().get(note.parentId ?? '') ?? null
      if (fate === 'removed') notes.delete(id)
      else if (fate === 'buried') {
        appendBranch(note, { parent, slot: note.slot })
        hasWritten = true
      }
    }
    return hasWritten
  }

  /** A topic that was moved into what has vanished goes back. One at a time: it may bring the parent of the next. */
  function takeBackOneMove(): boolean {
    for (const [id, note] of notes) {
      const { movedFrom, hasVanishedUnseen } = note
      if (!movedFrom || !hasVanishedUnseen || fateOf(id, note) !== 'waiting') continue
      const formerParent = main.index().get(movedFrom.parentId)
      const parent = formerParent ?? rootTopicOf(movedFrom.sheetId)
      if (!parent) continue
      appendBranch(note, { parent, slot: formerParent ? movedFrom.slot : 'attached' })
      return true
    }
    return false
  }

  function rootTopicOf(sheetId: string): SharedElement | undefined {
    const roots = main.elements().filter(({ slot }) => slot === 'rootTopic')
    return roots.find(({ parent }) => parent?.id === sheetId) ?? roots[0]
  }

  function appendBranch(note: ElementNote, place: SharedPlace): void {
    const index = main.index()
    const written = new Set<JsonElement>()
    for (const element of jsonElementsOf([note.branch], place.slot)) {
      const { id, node, parent, slot } = element
      if (parent && (!written.has(parent) || removedIds.has(id))) continue
      const at = parent ? { parent: index.get(parent.id) ?? null, slot } : place
      const double = index.get(id)
      if (double) noteKeptCopy(double, at)
      else {
        insertElement(main.shared, index, at, ownJsonOf(node))
        written.add(element)
      }
    }
    note.isConfirmed = false
  }

  return {
    ...upkeep,

    note({ placements, removals }: ContentEdit, moved: ReadonlyMap<string, SharedElement>): void {
      for (const { kind, element } of placements) {
        const { id, node, slot } = element
        const former = moved.get(id)
        if (slot === 'rootTopic' || (kind === 'moved' && !former)) continue
        removedIds.delete(id)
        noteElement(element, node, former)
      }
      for (const { id } of removals) {
        notes.delete(id)
        removedIds.add(id)
      }
    },

    noteDoubles(doubles: readonly SharedElement[]): void {
      for (const double of doubles) {
        const kept = main.index().get(double.id)
        if (kept) noteKeptCopy(kept, double)
      }
    },

    noteRemoteUpdate(): void {
      for (const note of notes.values()) {
        if (!note.isConfirmed && note.seen && !isAlive(note.seen.node)) note.hasVanishedUnseen = true
      }
    },

    refresh(): void {
      for (const [id, note] of notes) {
        const element = main.index().get(id)
        if (!element) continue
        const { node, parent, slot } = element
        note.branch = main.jsonOf(node)
        note.parentId = parent?.id ?? null
        note.slot = slot
        note.seen = { node, holders: holdersAt(element) }
        note.hasVanishedUnseen = false
      }
      for (const id of removedIds) if (main.index().has(id)) removedIds.delete(id)
    },

    writeAgain(): void {
      while (writeBuried() || takeBackOneMove());
    },
  }
}

/** Null for what cannot stand just anywhere, as a boundary or the topic of a summary. */
function originOfTopic({ parent, slot }: SharedPlace): ElementNote['movedFrom'] {
  if (!parent || (slot !== 'attached' && slot !== 'detached')) return null
  return { parentId: parent.id, slot, sheetId: sheetOf(parent).id }
}
