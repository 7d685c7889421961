/** What became of noted work. "Waiting" is what stands in something that is missing too, and may return. */
export type Fate = 'present' | 'removed' | 'buried' | 'waiting'

/** What a page has noted of one kind of its own work. */
export interface WorkNotes<Note> {
  readonly byKey: Map<string, Note>
  /** Forgets what was removed. Answers what forgets the notes that are present now, if they aren't by then. */
  watch(): () => void
  confirm(): void
  forgetConfirmed(): void
}

export function makeWorkNotes<Note extends { isConfirmed: boolean }>(
  fateOf: (key: string, note: Note) => Fate,
): WorkNotes<Note> {
  const byKey = new Map<string, Note>()
  return {
    byKey,
    watch() {
      const present = new Map<string, Note>()
      for (const [key, note] of byKey) {
        const fate = fateOf(key, note)
        if (fate === 'removed') byKey.delete(key)
        else if (fate === 'present') present.set(key, note)
      }
      return () => {
        for (const [key, note] of present)
          if (byKey.get(key) === note && fateOf(key, note) !== 'present') byKey.delete(key)
      }
    },
    confirm() {
      for (const note of byKey.values()) note.isConfirmed = true
    },
    forgetConfirmed() {
      for (const [key, { isConfirmed }] of byKey) if (isConfirmed) byKey.delete(key)
    },
  }
}
