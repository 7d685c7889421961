import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { isStructurallyEqual } from '../../basics/equality'
import { isRawObject, type RawObject } from '../../basics/rawJson'
import type { ContentEdit } from '../binding/contentEdit'
import {
  type Element,
  insertElement,
  isAlive,
  type JsonElement,
  jsonElementsOf,
  listAt,
  ownJsonOf,
  type SharedElement,
  type SharedPlace,
  type Slot,
  sheetOf,
} from '../binding/elements'
import type { MainDocument } from '../binding/mainDocument'
import { holderOf, isHolderFirst, readValue, smallestChanges, type ValueChange, writeValue } from '../binding/ownValues'
import { jsonOf, type SharedList, type SharedMap } from '../binding/sharedJson'

/**
 * A move deletes a shared map and inserts a copy; a first child sets a new list, and a first colour a new style. What
 * somebody else writes into the old one at that moment is buried with it, though nobody deleted it. So each page notes
 * its own work, and writes it again by one rule:
 *
 *     What is missing from the same shared map was removed on purpose; what is missing from a copy of it was buried.
 *
 * Nothing is ever deleted or moved here, so two pages cannot keep each other writing.
 *
 * It also guards the last copy of what several people have moved. Each page removes all copies but one, and while it
 * does, somebody may be removing or moving that one. The page whose removal reaches the server last hears of this before
 * the server confirms it, and puts the element back.
 */
export interface BuriedWork {
  /** Every write that the page means goes through here: what it takes away is not to come back. */
  aroundOwnWrite(write: () => void): void
  /** Inside an own write, right before the edit is written. */
  noteValues(edit: ContentEdit): void
  /** Inside an own write, with the elements that were moved as they stood before. */
  noteElements(edit: ContentEdit, moved: ReadonlyMap<string, SharedElement>): void
  /** After the page has removed these copies of elements that are still there. */
  noteDoubles(doubles: readonly SharedElement[]): void
  /** After each update from the server. */
  noteRemoteUpdate(): void
  /** Inside a transaction. */
  writeAgain(): void
  /** Brings the notes up to date for all that is present, wherever it stands now. */
  refresh(): void
  /** The server has all that the page has written. */
  confirm(): void
  /** For a page that has missed so much that it would take deletions for burials. */
  forgetConfirmed(): void
}

/** An element that the page has added or moved, or of which it has removed a copy. */
interface ElementNote {
  branch: RawObject
  /** Null for a sheet. */
  parentId: string | null
  slot: Slot
  /** Where it was seen last; null while it could not be written. */
  seen: { readonly node: SharedMap; readonly parent: SharedMap | null; readonly list: SharedList | null } | null
  readonly movedFrom: { readonly parentId: string; readonly slot: Slot; readonly sheetId: string } | null
  isConfirmed: boolean
  /** The page has removed another copy of it, or left one out: the author of its removal may have kept that one. */
  readonly wasDoubled: boolean
  /** It vanished before the server confirmed what the page had written. */
  hasVanishedUnseen: boolean
}

/** A value that the page has changed. */
interface ValueNote {
  change: ValueChange & { readonly id: string }
  /** The traces of all that was seen there before. */
  readonly replaced: Set<unknown>
  /** The element that was seen to hold it; null while it could not be written. */
  node: SharedMap | null
  /** The map or list in there that was seen to hold it, as the style of a topic. */
  holder: unknown
  isConfirmed: boolean
}

/** "Waiting" is what stands in something that is missing too, and may return. */
type Fate = 'present' | 'removed' | 'buried' | 'waiting'

export function makeBuriedWork(main: MainDocument): BuriedWork {
  const elementNotes = new Map<string, ElementNote>()
  const valueNotes = new Map<string, ValueNote>()
  /** What the page's edits have removed. The note of a branch that was missing at the time still holds it. */
  const removedIds = new Set<string>()

  function fateOfElement(id: string, note: ElementNote): Fate {
    const { parentId, slot, seen } = note
    const mayBeLastCopy = note.wasDoubled && note.hasVanishedUnseen
    if (main.index().has(id)) return 'present'
    if (parentId === null) return mayBeLastCopy ? 'buried' : 'removed'
    const parent = main.index().get(parentId)
    if (!parent) return 'waiting'
    const list = listAt(main.shared, { parent, slot })
    const isWhereItWas = parent.node === seen?.parent && (list === null || list === seen.list)
    return isWhereItWas && !mayBeLastCopy ? 'removed' : 'buried'
  }

  function fateOfValue(_key: string, { change, replaced, node, holder }: ValueNote): Fate {
    const element = main.index().get(change.id)
    if (!element) return 'waiting'
    const held = readValue(element.node, change.path)
    if (isStructurallyEqual(held, change.after)) return 'present'
    const isCopy = element.node !== node
    const present = holderOf(element.node, change.path)
    // Of two first styles that a topic gets at once, one stays.
    const isRival = present !== holder && isHolderFirst(element.node, change.path)
    if (isCopy || isRival) {
      const heldTrace = traceOf(held)
      if ([...replaced].some(trace => isStructurallyEqual(trace, heldTrace))) return 'buried'
    }
    // Whoever has put a note there may bring it back, without the last words that others have added.
    if (isCopy && present === undefined) return 'waiting'
    // A note that is written on, or a picture that gets another size, is still the one that was put there.
    return isRawObject(held) && isRawObject(change.after) ? 'present' : 'removed'
  }

  /** Forgets what was removed. Answers what forgets the notes that are present now, if they aren't by then. */
  function watch<Note>(notes: Map<string, Note>, fateOf: (key: string, note: Note) => Fate): () => void {
    const present = new Map<string, Note>()
    for (const [key, note] of notes) {
      const fate = fateOf(key, note)
      if (fate === 'removed') notes.delete(key)
      else if (fate === 'present') present.set(key, note)
    }
    return () => {
      for (const [key, note] of present)
        if (notes.get(key) === note && fateOf(key, note) !== 'present') notes.delete(key)
    }
  }

  function noteElement(
    { id, parent, slot }: Element<unknown>,
    branch: RawObject,
    formerPlace?: SharedPlace,
    wasDoubled = false,
  ): void {
    elementNotes.set(id, {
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

  function refresh(): void {
    for (const [id, note] of elementNotes) {
      const element = main.index().get(id)
      if (!element) continue
      const { node, parent, slot } = element
      note.branch = main.jsonOf(node)
      note.parentId = parent?.id ?? null
      note.slot = slot
      note.seen = { node, parent: parent?.node ?? null, list: listAt(main.shared, element) }
      note.hasVanishedUnseen = false
    }
    for (const [key, note] of valueNotes) {
      const element = main.index().get(note.change.id)
      // When a boundary or summary that was removed is brought back, other topics may have its places.
      if (!element && note.change.path[0] === 'range') valueNotes.delete(key)
      if (!element || fateOfValue(key, note) !== 'present') continue
      const { change, replaced } = note
      const after = readValue(element.node, change.path)
      if (!isStructurallyEqual(after, change.after)) replaced.add(traceOf(change.after))
      note.change = { ...change, after }
      note.node = element.node
      note.holder = holderOf(element.node, change.path)
    }
    for (const id of removedIds) if (main.index().has(id)) removedIds.delete(id)
  }

  /** Answers whether it wrote anything. */
  function writeBuriedElements(): boolean {
    let hasWritten = false
    for (const [id, note] of elementNotes) {
      const fate = fateOfElement(id, note)
      const parent = main.index().get(note.parentId ?? '') ?? null
      if (fate === 'removed') elementNotes.delete(id)
      else if (fate === 'buried') {
        appendBranch(note, { parent, slot: note.slot })
        hasWritten = true
      }
    }
    return hasWritten
  }

  /** A topic that was moved into what has vanished goes back. One at a time: it may bring the parent of the next. */
  function takeBackOneMove(): boolean {
    for (const [id, note] of elementNotes) {
      const { movedFrom, hasVanishedUnseen } = note
      if (!movedFrom || !hasVanishedUnseen || fateOfElement(id, note) !== 'waiting') continue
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

  function writeBuriedValues(): void {
    for (const [key, note] of valueNotes) {
      const fate = fateOfValue(key, note)
      const element = main.index().get(note.change.id)
      if (fate === 'removed') valueNotes.delete(key)
      else if (fate === 'buried' && element) {
        // A colleague may be writing on in the same note.
        const before = readValue(element.node, note.change.path)
        for (const change of smallestChanges({ ...note.change, before })) writeValue(element.node, change)
        note.node = element.node
        note.holder = holderOf(element.node, note.change.path)
        note.isConfirmed = false
      }
    }
  }

  return {
    refresh,

    aroundOwnWrite(write) {
      // What a colleague has just removed is forgotten first: in a copy that this write makes it would seem buried.
      const watches = [watch(elementNotes, fateOfElement), watch(valueNotes, fateOfValue)]
      write()
      for (const forgetWhatIsGone of watches) forgetWhatIsGone()
      refresh()
    },

    noteValues({ values }) {
      for (const change of values) {
        const key = JSON.stringify([change.id, change.path])
        const node = main.index().get(change.id)?.node ?? null
        const holder = node && holderOf(node, change.path)
        const replaced = valueNotes.get(key)?.replaced ?? new Set()
        replaced.add(traceOf(change.before))
        if (node) replaced.add(traceOf(readValue(node, change.path)))
        valueNotes.set(key, { change, replaced, node, holder, isConfirmed: false })
      }
    },

    noteElements({ placements, removals }, moved) {
      for (const { kind, element } of placements) {
        const { id, node, slot } = element
        const former = moved.get(id)
        if (slot === 'rootTopic' || (kind === 'moved' && !former)) continue
        removedIds.delete(id)
        noteElement(element, node, former)
      }
      for (const { id } of removals) {
        elementNotes.delete(id)
        removedIds.add(id)
      }
    },

    noteDoubles(doubles) {
      for (const double of doubles) {
        const kept = main.index().get(double.id)
        if (kept) noteKeptCopy(kept, double)
      }
    },

    noteRemoteUpdate() {
      for (const note of elementNotes.values()) {
        if (!note.isConfirmed && note.seen && !isAlive(note.seen.node)) note.hasVanishedUnseen = true
      }
    },

    writeAgain() {
      while (writeBuriedElements() || takeBackOneMove());
      writeBuriedValues()
    },

    confirm() {
      for (const note of [...elementNotes.values(), ...valueNotes.values()]) note.isConfirmed = true
    },

    forgetConfirmed() {
      for (const notes of [elementNotes, valueNotes]) {
        for (const [key, { isConfirmed }] of notes) if (isConfirmed) notes.delete(key)
      }
    },
  }
}

/**
 * Enough of a value to recognise it by, without its long texts: who writes a note leaves thousands of earlier ones. They
 * stand no deeper than in `notes.plain.content`.
 */
function traceOf(value: unknown, depth = 0): unknown {
  if (typeof value === 'string' && value.length > 64) return bytesToHex(sha256(utf8ToBytes(value)))
  if (!isRawObject(value) || depth === 2) return value
  return Object.fromEntries(Object.entries(value).map(([key, member]) => [key, traceOf(member, depth + 1)]))
}

/** Null for what cannot stand just anywhere, as a boundary or the topic of a summary. */
function originOfTopic({ parent, slot }: SharedPlace): ElementNote['movedFrom'] {
  if (!parent || (slot !== 'attached' && slot !== 'detached')) return null
  return { parentId: parent.id, slot, sheetId: sheetOf(parent).id }
}
