import { bottomOf, boundsOfRects, centerOf, type Rect, topOf } from '../../basics/geometry/rect'
import { DEFAULT_TOLERANCE } from '../../basics/numbers'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'
import type { LayoutIntent } from '../figures/topicContext'

/** A child branch in the frame in which its siblings follow one another downwards, with the room around it so far. */
export interface SiblingRect extends Rect {
  readonly topicIndex: number
  readonly topicId: string
  readonly rangeGrowthDirection: LinearGrowthDirection
  readonly passiveGrowthDirection: LinearGrowthDirection
  readonly marginTop: number
  readonly marginBottom: number
  /** By how much all margins before the branch push it down. */
  readonly accumulatedMarginTop: number
}

/** The branch of a summary topic in the same frame, with the range of siblings that the summary covers. */
export interface SummaryRect extends Rect {
  readonly rangeStart: number
  readonly rangeEnd: number
}

/**
 * Answers the siblings with the margins that keep the summary topics beside them clear of each other and of uncovered
 * siblings. Room is added bit by bit; when `maximumPasses` bits are not enough, everything stays where it was.
 *
 * Two of them that are nearer than `tolerance` count as overlapping.
 */
export function resolveSummaryOverlaps(
  layoutIntent: LayoutIntent | undefined,
  summaryRects: readonly SummaryRect[],
  siblingRects: readonly SiblingRect[],
  maximumPasses = 300,
  tolerance = 0,
  step = 4,
): readonly SiblingRect[] {
  const pile = pileOf(summaryRects, siblingRects, tolerance)
  let passesLeft = maximumPasses
  /** Makes room for one overlap after the other. Answers whether none is left. */
  const resolve = (findOverlap: (pile: Pile) => Overlap | null): boolean => {
    if (passesLeft === 0) return true
    while (passesLeft > 0) {
      passesLeft -= 1
      const overlap = findOverlap(pile)
      if (overlap === null) return true
      addMarginAbove(pile, overlap.pushed, step)
      if (overlap.pushedBelow) addMarginBelow(pile, overlap.pushedBelow, step)
    }
    return findOverlap(pile) === null
  }
  const areSummariesWithCommonSiblingsClear = resolve(findOverlapOfSummariesWithCommonSiblings)
  const areAllOthersClear = resolve(findOverlapWithoutCommonSiblings)
  if (!areSummariesWithCommonSiblingsClear || !areAllOthersClear) {
    for (const [index, sibling] of pile.siblings.entries()) Object.assign(sibling, siblingRects[index])
  }
  if (layoutIntent === undefined || layoutIntent === 'validate') makeRoomAtEnds(pile)
  return pile.siblings
}

type MovableSibling = { -readonly [Member in keyof SiblingRect]: SiblingRect[Member] }

/**
 * A summary with the siblings that it covers, or a sibling without one. The margins change hundreds of times, and with
 * them the positions of thousands of siblings: they are numbers that change in place.
 */
interface Stack {
  readonly covered: readonly MovableSibling[]
  readonly first: MovableSibling
  readonly last: MovableSibling
  /** Only what ends in the line in which another one begins can collide with it. */
  readonly firstLine: number
  readonly lastLine: number
  /** The summary topic and the middle of the covered siblings, before any margin. */
  readonly rect: Rect
  readonly middle: number
  /** What the siblings and the summary topic take now. */
  top: number
  bottom: number
}

interface Extent {
  readonly top: number
  readonly bottom: number
}

interface Pile {
  readonly siblings: readonly MovableSibling[]
  /** In the order of their first siblings. */
  readonly stacks: readonly Stack[]
  readonly countOfLines: number
  /** Two extents overlap unless one ends at least so far before the other begins. */
  readonly gap: number
}

interface Overlap {
  readonly pushed: MovableSibling
  readonly pushedBelow?: MovableSibling
}

function pileOf(summaryRects: readonly SummaryRect[], siblingRects: readonly SiblingRect[], tolerance: number): Pile {
  const siblings: readonly MovableSibling[] = siblingRects.map(rect => ({ ...rect }))
  const inOrder = [...siblings].sort((a, b) => a.topicIndex - b.topicIndex)
  const lines = new Map<string, number>()
  const lineOf = ({ passiveGrowthDirection, rangeGrowthDirection }: SiblingRect): number => {
    const name = `${passiveGrowthDirection} ${rangeGrowthDirection}`
    const line = lines.get(name) ?? lines.size
    lines.set(name, line)
    return line
  }
  const stacks: Stack[] = []
  const addStack = (rect: Rect, covered: readonly MovableSibling[]): void => {
    const first = covered[0]
    const last = covered.at(-1)
    const content = boundsOfRects(covered)
    if (!first || !last || !content) return
    const middle = centerOf(content).y
    stacks.push({
      covered,
      first,
      last,
      firstLine: lineOf(first),
      lastLine: lineOf(last),
      rect,
      middle,
      ...extentOf({ covered, rect, middle }),
    })
  }

  const uncovered = new Set(inOrder)
  for (const rect of summaryRects) {
    // A range may name children that are not shown.
    const covered = inOrder.filter(({ topicIndex }) => rect.rangeStart <= topicIndex && topicIndex <= rect.rangeEnd)
    for (const sibling of covered) uncovered.delete(sibling)
    addStack(rect, covered)
  }
  for (const sibling of uncovered) addStack(sibling, [sibling])
  stacks.sort((a, b) => a.first.topicIndex - b.first.topicIndex)
  // Positions are sums: a gap of just the tolerance may come out a trace smaller.
  return { siblings, stacks, countOfLines: lines.size, gap: tolerance - DEFAULT_TOLERANCE }
}

function contentExtentOf(covered: readonly SiblingRect[]): Extent {
  let top = Number.POSITIVE_INFINITY
  let bottom = Number.NEGATIVE_INFINITY
  for (const sibling of covered) {
    top = Math.min(top, topOf(sibling) + sibling.accumulatedMarginTop)
    bottom = Math.max(bottom, bottomOf(sibling) + sibling.accumulatedMarginTop)
  }
  return { top, bottom }
}

/** With the margins that other summaries have given the siblings already. */
function extentOf(stack: Pick<Stack, 'covered' | 'rect' | 'middle'>): Extent {
  const content = contentExtentOf(stack.covered)
  const branch = branchExtentOf(stack, content)
  return { top: Math.min(content.top, branch.top), bottom: Math.max(content.bottom, branch.bottom) }
}

/** The summary topic stays in the middle of what it covers. */
function branchExtentOf({ rect, middle }: Pick<Stack, 'rect' | 'middle'>, content: Extent): Extent {
  const shift = (content.top + content.bottom) / 2 - middle
  return { top: topOf(rect) + shift, bottom: bottomOf(rect) + shift }
}

function findOverlapOfSummariesWithCommonSiblings({ stacks, gap }: Pile): Overlap | null {
  for (const [index, upper] of stacks.entries()) {
    for (let next = index + 1; next < stacks.length; next++) {
      const lower = stacks[next]!
      if (lower.first.topicIndex > upper.last.topicIndex) break
      if (!areColliding(upper, lower, gap)) continue
      const common = lower.covered.filter(sibling => upper.covered.includes(sibling))
      const firstCommon = common[0]
      if (!firstCommon) continue
      const upperBranch = branchExtentOf(upper, contentExtentOf(upper.covered))
      const lowerBranch = branchExtentOf(lower, contentExtentOf(lower.covered))
      if (!areOverlapping(upperBranch, lowerBranch, gap)) break
      return { pushed: firstCommon, pushedBelow: common.at(-1) ?? firstCommon }
    }
  }
  return null
}

function findOverlapWithoutCommonSiblings(pile: Pile): Overlap | null {
  const { stacks, gap } = pile
  for (const index of indexesNearLaterStacks(pile)) {
    const upper = stacks[index]!
    for (let next = index + 1; next < stacks.length; next++) {
      const lower = stacks[next]!
      if (!areColliding(upper, lower, gap)) continue
      if (!lower.covered.some(sibling => upper.covered.includes(sibling))) return { pushed: lower.first }
    }
  }
  return null
}

function areColliding(upper: Stack, lower: Stack, gap: number): boolean {
  return upper.lastLine === lower.firstLine && areOverlapping(upper, lower, gap)
}

function areOverlapping(a: Extent, b: Extent, gap: number): boolean {
  return a.bottom + gap > b.top && b.bottom + gap > a.top
}

/**
 * The stacks that the extent of all later ones in their line reaches. Siblings mostly follow one another, so that this
 * saves comparing all of them in pairs.
 */
function indexesNearLaterStacks({ stacks, countOfLines, gap }: Pile): readonly number[] {
  const topOfLine = new Array<number>(countOfLines).fill(Number.POSITIVE_INFINITY)
  const bottomOfLine = new Array<number>(countOfLines).fill(Number.NEGATIVE_INFINITY)
  const indexes: number[] = []
  for (let index = stacks.length - 1; index >= 0; index--) {
    const { top, bottom, firstLine, lastLine } = stacks[index]!
    if (bottom + gap > topOfLine[lastLine]! && bottomOfLine[lastLine]! + gap > top) indexes.push(index)
    topOfLine[firstLine] = Math.min(topOfLine[firstLine]!, top)
    bottomOfLine[firstLine] = Math.max(bottomOfLine[firstLine]!, bottom)
  }
  return indexes.reverse()
}

function addMarginAbove(pile: Pile, target: MovableSibling, margin: number): void {
  target.marginTop += margin
  pushDown(pile, target, target.topicIndex, margin)
}

function addMarginBelow(pile: Pile, target: MovableSibling, margin: number): void {
  target.marginBottom += margin
  pushDown(pile, target, target.topicIndex + 1, margin)
}

/** Moves the siblings on the side of the target, from an index on. */
function pushDown(
  { siblings, stacks }: Pile,
  { passiveGrowthDirection: side }: SiblingRect,
  fromIndex: number,
  distance: number,
): void {
  for (const sibling of siblings) {
    if (sibling.topicIndex >= fromIndex && sibling.passiveGrowthDirection === side) {
      sibling.accumulatedMarginTop += distance
    }
  }
  for (const stack of stacks) {
    if (stack.last.topicIndex < fromIndex) continue
    if (stack.covered.length > 1) Object.assign(stack, extentOf(stack))
    else if (stack.first.passiveGrowthDirection === side) {
      stack.top += distance
      stack.bottom += distance
    }
  }
}

/** A summary topic that reaches beyond the first or last sibling of its side needs room there as well. */
function makeRoomAtEnds(pile: Pile): void {
  const firstBySide = new Map<LinearGrowthDirection, MovableSibling>()
  const lastBySide = new Map<LinearGrowthDirection, MovableSibling>()
  for (const sibling of pile.siblings) {
    const side = sibling.passiveGrowthDirection
    if (!firstBySide.has(side)) firstBySide.set(side, sibling)
    lastBySide.set(side, sibling)
  }
  for (const stack of pile.stacks) {
    const { first, last } = stack
    const { above } = overhangOf(stack)
    if (first === firstBySide.get(first.passiveGrowthDirection) && above > 0) addMarginAbove(pile, first, above)
    const { below } = overhangOf(stack)
    if (last === lastBySide.get(last.passiveGrowthDirection) && below > 0) addMarginBelow(pile, last, below)
  }
}

function overhangOf(stack: Stack): { readonly above: number; readonly below: number } {
  const content = contentExtentOf(stack.covered)
  const branch = branchExtentOf(stack, content)
  return { above: content.top - branch.top, below: branch.bottom - content.bottom }
}
