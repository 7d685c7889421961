import type { HistoryEntry } from '../../basics/historyEntry'

/** Which entries of the editor's own history are steps of the assistant. */
export interface LocalUndoAnchors {
  /** Is told the present entry whenever that is another, or holds another value. */
  observe(entry: HistoryEntry<unknown>): void
  /** Marks the present entry, until it is undone, takes in another change, or its history is replaced. */
  anchorHead(id: string): void
  /** Whether these are the last steps, in this order. False for none. */
  canUndo(ids: readonly string[]): boolean
}

interface Anchor {
  readonly entry: HistoryEntry<unknown>
  readonly value: unknown
}

export function makeLocalUndoAnchors(onChange: () => void): LocalUndoAnchors {
  const anchors = new Map<string, Anchor>()
  let head: Anchor | null = null

  function drop(isLost: (anchor: Anchor) => boolean): void {
    for (const [id, anchor] of anchors) if (isLost(anchor)) anchors.delete(id)
  }

  return {
    observe(entry) {
      const former = head
      head = { entry, value: entry.value }
      if (!former || anchors.size === 0) return
      const isUnchanged = entry === former.entry && entry.value === former.value
      const isAdded = entry.previous === former.entry && former.entry.next === entry
      if (entry === former.entry || entry === former.entry.previous) {
        if (!isUnchanged) drop(anchor => anchor.entry === former.entry)
      } else if (!isAdded) anchors.clear()
      onChange()
    },

    anchorHead(id) {
      if (!head) return
      anchors.set(id, head)
      onChange()
    },

    canUndo(ids) {
      let entry = head?.entry ?? null
      for (const id of [...ids].reverse()) {
        const anchor = anchors.get(id)
        if (!entry || anchor?.entry !== entry || anchor.value !== entry.value) return false
        entry = entry.previous
      }
      return ids.length > 0
    },
  }
}
