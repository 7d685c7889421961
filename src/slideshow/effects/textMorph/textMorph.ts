/*
 * Measures two texts and splits them into units that travel or fade. Characters are paired one to
 * one if both sides show the same part of the same text, and by pairTexts otherwise. The pairs are
 * then cut wherever either side has a break, and each piece is turned into a state for either
 * side. Everything works on the measured infos, so the elements are needed only at the start.
 */
import { unique } from '../../../basics/lists'
import { contains, type IndexRange, indexRange, lengthOf, shifted, textIn } from './indexRange'
import { measureTextLayout, type TextEndpoint, type TextLayoutInfo } from './textLayoutInfo'
import { pairTexts, type RangePair, withoutBlankEnds } from './textPairing'
import { computeUnitStates, type MorphUnitState } from './unitStates'

/** A piece of text that travels, or fades where it has one side only. */
export interface MorphUnitPair {
  readonly from?: MorphUnitState
  readonly to?: MorphUnitState
}

/** How one text turns into another. It is plain data, and can be kept and played later. */
export interface TextMorph {
  readonly fromInfo: TextLayoutInfo
  readonly toInfo: TextLayoutInfo
  readonly units: readonly MorphUnitPair[]
}

/** Both texts must be laid out in the page during the call. */
export function makeTextMorph(source: TextEndpoint, target: TextEndpoint): TextMorph {
  const [fromInfo, toInfo] = [measureTextLayout(source), measureTextLayout(target)]
  // Equal content is not enough: scrolled differently, the two sides show different characters.
  const isIdentical =
    fromInfo.content === toInfo.content &&
    fromInfo.visibleRange?.start === toInfo.visibleRange?.start &&
    fromInfo.visibleRange?.end === toInfo.visibleRange?.end
  const pairs = (isIdentical ? createUnitIdentical : createUnit)(fromInfo, toInfo)
  // A span drops the blanks at its ends, so its place is that of its first letter.
  const statesOf = (info: TextLayoutInfo, side: keyof RangePair) =>
    computeUnitStates(
      info,
      pairs.map(({ [side]: range }) => (range && withoutBlankEnds(info.content, range)) ?? undefined),
    )
  const [fromStates, toStates] = [statesOf(fromInfo, 'from'), statesOf(toInfo, 'to')]
  // States are matched by index, so both lists must keep the order and length of the pairs. A unit
  // with no state on either side is dropped.
  const units = fromStates.map((from, i) => ({ from, to: toStates[i] })).filter(({ from, to }) => from ?? to)
  return { fromInfo, toInfo, units }
}

function createUnit(fromInfo: TextLayoutInfo, toInfo: TextLayoutInfo): RangePair[] {
  const visibleTextOf = ({ content, visibleRange }: TextLayoutInfo) =>
    visibleRange ? textIn(content, visibleRange) : ''
  // Pairing sees only the visible excerpt and counts from its start. If that is 10, a range of 2
  // to 4 becomes 12 to 14.
  const inContent = (range: IndexRange | undefined, { visibleRange }: TextLayoutInfo) =>
    range && shifted(range, visibleRange?.start ?? 0)
  const pairs: RangePair[] = [
    ...pairTexts(visibleTextOf(fromInfo), visibleTextOf(toInfo)).map(({ from, to }) => ({
      from: inContent(from, fromInfo),
      to: inContent(to, toInfo),
    })),
    ...fromInfo.clippedRanges.map(from => ({ from })),
    ...toInfo.clippedRanges.map(to => ({ to })),
  ]
  return pairs.flatMap(pair => cutAtUnitBreaks(pair, fromInfo, toInfo)).sort(compareUnits)
}

/**
 * Orders by the source where both have one, else by the target. Units without a common side count
 * as equal.
 */
function compareUnits(a: RangePair, b: RangePair): number {
  if (a.from && b.from) return a.from.start - b.from.start
  return a.to && b.to ? a.to.start - b.to.start : 0
}

function createUnitIdentical(fromInfo: TextLayoutInfo, toInfo: TextLayoutInfo): RangePair[] {
  // The range from 0 to -1 would throw.
  if (fromInfo.content === '') return []
  const whole = indexRange(0, fromInfo.content.length - 1)
  return cutAtUnitBreaks({ from: whole, to: whole }, fromInfo, toInfo).flatMap(({ from, to }): RangePair[] => {
    // A piece travels only if it shows whole on both sides. Otherwise each side that shows at all
    // fades by itself, and a piece hidden on both yields nothing.
    const [before, after] = [getVisibleState(fromInfo, from), getVisibleState(toInfo, to)]
    if (before === 'whole' && after === 'whole') return [{ from, to }]
    return [...(before === 'hidden' ? [] : [{ from }]), ...(after === 'hidden' ? [] : [{ to }])]
  })
}

function getVisibleState({ visibleRange, clippedRanges }: TextLayoutInfo, range: IndexRange | undefined) {
  // The first character can speak for the piece, because units are cut where visible, clipped and
  // hidden ranges end.
  const holdsStart = (candidate: IndexRange | null) => candidate && range && contains(candidate, range.start)
  if (holdsStart(visibleRange)) return 'whole'
  return clippedRanges.some(holdsStart) ? 'clipped' : 'hidden'
}

/** A break on either side cuts both sides at the same place. */
function cutAtUnitBreaks({ from, to }: RangePair, fromInfo: TextLayoutInfo, toInfo: TextLayoutInfo): RangePair[] {
  const cutsOf = (range: IndexRange | undefined, { unitBreakIndices }: TextLayoutInfo) => {
    if (!range) return []
    // A break at the very start is left out, as it would make an empty piece.
    const inside = [...unitBreakIndices].filter(index => index > range.start && index <= range.end)
    return [...inside.map(index => index - range.start), lengthOf(range)]
  }
  // Cuts are offsets that serve both sides, so paired ranges must be equally long. Duplicates have
  // to go, or a piece between equal cuts would be empty and throw.
  const cuts = unique([...cutsOf(from, fromInfo), ...cutsOf(to, toInfo)]).sort((a, b) => a - b)
  return cuts.map((cut, i) => {
    // A range of 10 to 19 with a break at 14 has the cuts 4 and 10, hence the pieces 0 to 3 and 4
    // to 9, which become 10 to 13 and 14 to 19.
    const piece = indexRange(cuts[i - 1] ?? 0, cut - 1)
    return { from: from && shifted(piece, from.start), to: to && shifted(piece, to.start) }
  })
}
