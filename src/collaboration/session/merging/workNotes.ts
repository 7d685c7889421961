/** What became of noted work. "Waiting" is what stands in something that is missing too, and may return. */
export type Fate = 'present' | 'removed' | 'buried' | 'waiting'

/** What a page has noted of one kind of its own work. */
export interface WorkNotes<Note> {
  readonly notes: Map<string, Note>
  /** Forgets what was removed. Answers what forgets the notes that are present now, if they aren't by then. */
  watch(): () => void
  confirm(): void
  forgetConfirmed(): void
}

export function makeWorkNotes<Note extends { isConfirmed: boolean }>(
  fateOf: (key: string, note: Note) => Fate,
): WorkNotes<Note> {
  const notes = new Map<string, Note>()
  return {
    notes,
    watch() {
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
    },
    confirm() {
      for (const note of notes.values()) note.isConfirmed = true
    },
    forgetConfirmed() {
      for (const [key, { isConfirmed }] of notes) if (isConfirmed) notes.delete(key)
    },
  }
}
