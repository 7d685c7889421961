import { sha256 } from '@noble/hashes/sha2.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { isStructurallyEqual } from '../../../basics/equality'
import { isRawObject } from '../../../basics/rawJson'
import type { ContentEdit } from '../../binding/contentEdit'
import type { MainDocument } from '../../binding/mainDocument'
import {
  holderOf,
  isHolderFirst,
  readValue,
  smallestChanges,
  type ValueChange,
  writeValue,
} from '../../binding/ownValues'
import type { SharedMap } from '../../binding/sharedJson'
import { type Fate, makeWorkNotes } from './workNotes'

/** A value that the page has changed. */
interface ValueNote {
  change: ValueChange & { readonly id: string }
  /** Where the element stood. */
  readonly parentId: string | undefined
  /** The traces of all that was seen there before. */
  readonly replaced: Set<unknown>
  /** The element that was seen to hold it; null while it could not be written. */
  node: SharedMap | null
  /** The map or list in there that was seen to hold it, as the style of a topic. */
  holder: unknown
  isConfirmed: boolean
}

/** The part of buried work that elements hold themselves: titles, notes, colours. */
export function makeBuriedValues(main: MainDocument) {
  const { notes, ...upkeep } = makeWorkNotes(fateOf)

  function fateOf(_key: string, { change, parentId, replaced, node, holder }: ValueNote): Fate {
    const element = main.index().get(change.id)
    // A boundary or summary that was moved, or is brought back after its removal, may have other topics at its places.
    if (change.path[0] === 'range' && element?.parent?.id !== parentId) return 'removed'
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

  return {
    ...upkeep,

    note({ values }: ContentEdit): void {
      for (const change of values) {
        const key = JSON.stringify([change.id, change.path])
        const element = main.index().get(change.id)
        const node = element?.node ?? null
        const holder = node && holderOf(node, change.path)
        const replaced = notes.get(key)?.replaced ?? new Set()
        replaced.add(traceOf(change.before))
        if (node) replaced.add(traceOf(readValue(node, change.path)))
        notes.set(key, { change, parentId: element?.parent?.id, replaced, node, holder, isConfirmed: false })
      }
    },

    refresh(): void {
      for (const [key, note] of notes) {
        const element = main.index().get(note.change.id)
        const fate = fateOf(key, note)
        if (fate === 'removed') notes.delete(key)
        if (!element || fate !== 'present') continue
        const { change, replaced } = note
        const after = readValue(element.node, change.path)
        if (!isStructurallyEqual(after, change.after)) replaced.add(traceOf(change.after))
        note.change = { ...change, after }
        note.node = element.node
        note.holder = holderOf(element.node, change.path)
      }
    },

    writeAgain(): void {
      for (const [key, note] of notes) {
        const fate = fateOf(key, note)
        const element = main.index().get(note.change.id)
        if (fate === 'removed') notes.delete(key)
        else if (fate === 'buried' && element) {
          // A colleague may be writing on in the same note.
          const before = readValue(element.node, note.change.path)
          for (const change of smallestChanges({ ...note.change, before })) writeValue(element.node, change)
          note.node = element.node
          note.holder = holderOf(element.node, note.change.path)
          note.isConfirmed = false
        }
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
