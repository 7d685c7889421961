import { type IndexRange, indexRange, lengthOf, textIn } from './indexRange'
import { diffWordsWithMoves } from './wordDiff'

/** A piece of the old text and the equally long piece of the new one that it becomes; one alone fades. */
export interface RangePair {
  readonly from?: IndexRange
  readonly to?: IndexRange
}

/** What moves from one text to the other, what only the old one has, and what only the new one has, in this order. */
export function pairTexts(oldText: string, newText: string): RangePair[] {
  const texts = { oldText, newText }
  const words = handleCJKChange(texts, performDiff(texts, computeWords(oldText), computeWords(newText)))
  const { pairs, deleted, inserted } = pairAcrossEllipsis(texts, {
    pairs: words.pairs,
    deleted: mergeIntoRuns(oldText, words.deleted),
    inserted: mergeIntoRuns(newText, words.inserted),
  })
  return [...pairs, ...deleted.map(from => ({ from })), ...inserted.map(to => ({ to }))]
}

// All but white space, ASCII punctuation and the two Unicode blocks of punctuation.
const WORD = /[^\s!-/:-@[-`{-~\u2000-\u206f\u2e00-\u2e7f]+/g
const BLANKS = /^[ \t\n]*/
const cjkRegex = /[\u4e00-\u9fff\u3400-\u4dbf\u3040-\u30ff\uf900-\ufaff\uff66-\uff9f]/

/** The words of a text and the runs of punctuation between them. */
export function computeWords(text: string): IndexRange[] {
  const wordEdges = [...text.matchAll(WORD)].flatMap(({ index, 0: word }) => [index, index + word.length])
  const boundaries = [0, ...wordEdges, text.length]
  return boundaries.slice(1).flatMap((end, i) => withoutBlankEnds(text, { start: boundaries[i]!, end: end - 1 }) ?? [])
}

/** Null when only spaces, tabs and line feeds are in the range. */
export function withoutBlankEnds(text: string, range: IndexRange): IndexRange | null {
  const start = range.start + BLANKS.exec(textIn(text, range))![0].length
  let { end } = range
  while (end >= start && ' \t\n'.includes(text.charAt(end))) end--
  return start <= end ? indexRange(start, end) : null
}

export function hasCJKChar(text: string): boolean {
  return cjkRegex.test(text)
}

interface Texts {
  readonly oldText: string
  readonly newText: string
}

interface Difference {
  readonly pairs: readonly Required<RangePair>[]
  readonly deleted: readonly IndexRange[]
  readonly inserted: readonly IndexRange[]
}

function performDiff(texts: Texts, oldWords: readonly IndexRange[], newWords: readonly IndexRange[]): Difference {
  const { oldText, newText } = texts
  const runs = diffWordsWithMoves(
    oldWords.map(word => textIn(oldText, word)),
    newWords.map(word => textIn(newText, word)),
  )
  const pairs: Required<RangePair>[] = []
  const deleted: IndexRange[] = []
  const inserted: IndexRange[] = []
  for (const { oldIndex, newIndex, length } of runs) {
    for (let i = 0; i < length; i++) {
      if (newIndex < 0) deleted.push(oldWords[oldIndex + i]!)
      else if (oldIndex < 0) inserted.push(newWords[newIndex + i]!)
      else {
        const pair = { from: oldWords[oldIndex + i]!, to: newWords[newIndex + i]! }
        const joined = i > 0 && joinPairs(texts, pairs.at(-1)!, pair)
        if (joined) pairs[pairs.length - 1] = joined
        else pairs.push(pair)
      }
    }
  }
  return { pairs, deleted, inserted }
}

/** Words travel as one when they are spaced alike in both texts, and no other word stands between them. */
function joinPairs({ oldText, newText }: Texts, first: Required<RangePair>, second: Required<RangePair>) {
  const from = joinAcrossBlanks(oldText, first.from, second.from)
  const to = joinAcrossBlanks(newText, first.to, second.to)
  return from && to && lengthOf(from) === lengthOf(to) ? { from, to } : null
}

function joinAcrossBlanks(text: string, first: IndexRange, second: IndexRange): IndexRange | null {
  const between = withoutBlankEnds(text, { start: first.end + 1, end: second.start - 1 })
  return between ? null : indexRange(first.start, second.end)
}

/** Chinese and Japanese have no blanks, so a whole sentence is one word: what differs is compared by characters. */
function handleCJKChange(texts: Texts, difference: Difference): Difference {
  const deleted = difference.deleted.flatMap(word => charactersOfCJKWord(texts.oldText, word))
  const inserted = difference.inserted.flatMap(word => charactersOfCJKWord(texts.newText, word))
  if (deleted.length === difference.deleted.length && inserted.length === difference.inserted.length) return difference
  const byCharacters = performDiff(texts, deleted, inserted)
  return { ...byCharacters, pairs: [...difference.pairs, ...byCharacters.pairs] }
}

function charactersOfCJKWord(text: string, word: IndexRange): IndexRange[] {
  const value = textIn(text, word)
  if (!hasCJKChar(value)) return [word]
  // By code points: the two halves of an emoji stay together.
  return [...value.matchAll(/./gsu)].map(({ index, 0: character }) =>
    indexRange(word.start + index, word.start + index + character.length - 1),
  )
}

function mergeIntoRuns(text: string, words: readonly IndexRange[]): IndexRange[] {
  const runs: IndexRange[] = []
  for (const word of words) {
    const joined = runs.length > 0 && joinAcrossBlanks(text, runs.at(-1)!, word)
    if (joined) runs[runs.length - 1] = joined
    else runs.push(word)
  }
  return runs
}

/** A text that one slide cuts short with "..." grows out of its beginning on the other. */
function pairAcrossEllipsis({ oldText, newText }: Texts, difference: Difference): Difference {
  const [deleted, ...laterDeleted] = difference.deleted
  const [inserted, ...laterInserted] = difference.inserted
  if (!deleted || !inserted) return difference
  const [oldRun, newRun] = [textIn(oldText, deleted), textIn(newText, inserted)]
  const length = sharedLengthBeforeEllipsis(newRun, oldRun) || sharedLengthBeforeEllipsis(oldRun, newRun)
  if (length === 0) return difference
  const beginningOf = ({ start }: IndexRange) => indexRange(start, start + length - 1)
  const restOf = ({ start, end }: IndexRange) => (start + length <= end ? [indexRange(start + length, end)] : [])
  return {
    pairs: [...difference.pairs, { from: beginningOf(deleted), to: beginningOf(inserted) }],
    deleted: [...restOf(deleted), ...laterDeleted],
    inserted: [...restOf(inserted), ...laterInserted],
  }
}

function sharedLengthBeforeEllipsis(cutText: string, fullText: string): number {
  if (!cutText.endsWith('...')) return 0
  const beginning = cutText.replace('...', '')
  return fullText.startsWith(beginning) ? beginning.length : 0
}
