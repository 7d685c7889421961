import { lengthOf, rangesOfIndexes } from './indexRange'

/** A run of words. A deleted one has no new index (-1), an inserted one no old index. */
export interface WordDiff {
  readonly oldIndex: number
  readonly newIndex: number
  readonly length: number
}

/** Where a word stands in the two lists and has no partner yet, ascending. */
interface WordOccurrences {
  readonly oldIndices: Set<number>
  readonly newIndices: Set<number>
}

/**
 * Pairs the words of two lists in runs that are as long as can be, wherever they stand: moved words are found too.
 * Answers the deleted runs, then the inserted ones, then the matched ones.
 */
export function diffWordsWithMoves(oldWords: readonly string[], newWords: readonly string[]): WordDiff[] {
  const occurrences = new Map<string, WordOccurrences>()
  newWords.forEach((word, index) => {
    if (!occurrences.has(word)) occurrences.set(word, { oldIndices: new Set(), newIndices: new Set() })
    occurrences.get(word)?.newIndices.add(index)
  })
  const ofOldWord = oldWords.map((word, index) => {
    occurrences.get(word)?.oldIndices.add(index)
    return occurrences.get(word)
  })
  const isPending = (oldIndex: number) => ofOldWord[oldIndex]?.oldIndices.has(oldIndex) ?? false

  const runFrom = (oldIndex: number, { newIndices }: WordOccurrences): WordDiff => {
    let starts = [...newIndices]
    let length = 1
    for (; isPending(oldIndex + length); length++) {
      const continuing = starts.filter(start => ofOldWord[oldIndex + length]?.newIndices.has(start + length))
      if (continuing.length === 0) break
      starts = continuing
    }
    return { oldIndex, newIndex: starts[0]!, length }
  }

  const deleted: number[] = []
  const matched: WordDiff[] = []
  ofOldWord.forEach((word, index) => {
    // The longest run of this word may begin at a later place; then this place has another turn.
    while (word?.oldIndices.has(index) && word.newIndices.size > 0) {
      let longest: WordDiff = { oldIndex: index, newIndex: -1, length: 0 }
      for (const oldIndex of word.oldIndices) {
        if (oldWords.length - oldIndex <= longest.length) break
        const run = runFrom(oldIndex, word)
        if (run.length > longest.length) longest = run
      }
      for (let i = 0; i < longest.length; i++) {
        ofOldWord[longest.oldIndex + i]?.oldIndices.delete(longest.oldIndex + i)
        ofOldWord[longest.oldIndex + i]?.newIndices.delete(longest.newIndex + i)
      }
      matched.push(longest)
    }
    if (!word || word.oldIndices.delete(index)) deleted.push(index)
  })
  const inserted = [...occurrences.values()].flatMap(({ newIndices }) => [...newIndices])

  return [
    ...rangesOfIndexes(deleted).map(range => ({ oldIndex: range.start, newIndex: -1, length: lengthOf(range) })),
    ...rangesOfIndexes(inserted).map(range => ({ oldIndex: -1, newIndex: range.start, length: lengthOf(range) })),
    ...matched,
  ]
}
