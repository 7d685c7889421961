/*
 * Works out the extra room that the children and summary topics of one topic need, judging from
 * the figures of the previous pass. The summaries are first ordered from inner to outer, which
 * gives them a nesting level and the distance from content to brace. That distance yields the
 * margins of the summary topics; then overlaps are resolved level by level, which yields margins
 * before and after the children. The result is joined with the margins of the previous pass,
 * because the measured positions already contain those.
 */
import { concatInsets, type Insets, zeroInsets } from '../../basics/geometry/insets'
import { translate, zeroPoint } from '../../basics/geometry/point'
import { leftOf, rectOf, unionOfRects } from '../../basics/geometry/rect'
import type { InsetsByTopicId } from '../figures/branch'
import type { SummaryFigure } from '../figures/summaryFigure'
import type { TopicContext } from '../figures/topicContext'
import type { TopicFigure } from '../figures/topicFigure'
import { transposerForGrowthDirection, transposerForSide } from '../queries/growthDirections'
import { isRangeWithin } from '../ranges/childRanges'
import { directionsOfChild } from './summaryLayout'
import { resolveSummaryOverlaps, type SiblingRect, type SummaryRect } from './summaryOverlaps'

/**
 * Counts for one level of summaries, not for the whole topic.
 */
const MOST_CORRECTIONS = 1000
/**
 * Room added in one pass: a lack of 10 between two neighbours without common children takes three
 * passes and ends as 12.
 */
const CORRECTION = 4

/** A summary of one topic, among the others of that topic. */
interface NestedSummary {
  readonly figure: SummaryFigure
  readonly topicFigure: TopicFigure
  /** How many summaries are nested within it, one in the other. */
  level: number
  /** From the near edge of the content to the brace. */
  distance: number
}

/**
 * The room that the summaries of a topic need, from where the previous pass has put them: for each summary topic
 * between the covered children and the brace, for each child before and after it.
 */
export function computeSummaryMargins(
  context: Pick<TopicContext, 'sheetFigure' | 'topicFigure' | 'layoutIntent'>,
): InsetsByTopicId {
  const margins = new Map<string, Insets>()
  const { topicFigure, layoutIntent } = context
  // An estimate gets an empty map, without even the margins of the previous pass.
  if (layoutIntent === 'estimate') return margins
  const add = (id: string, insets: Insets): void => {
    const known = margins.get(id)
    if (!known) margins.set(id, insets)
    else if (insets !== zeroInsets) margins.set(id, concatInsets(known, insets))
  }

  const summaries = nestedSummariesOf(context)
  for (const { figure, distance } of summaries) {
    const { content, body, summaryTopicId } = figure
    const side = transposerForSide(content.contentGrowthDirection)
    const gap = leftOf(side.tRect(rectOf(body.bodyView))) - leftOf(side.tRect(content.contentBounds))
    // Negative when the brace stands further out than needed. With a distance of 180 and a gap of
    // 150 the margin grows by 30; if the next pass measures 180, this adds 0 and the earlier 30
    // stays.
    add(summaryTopicId, side.rInsets({ ...zeroInsets, left: distance - Math.abs(gap) }))
  }

  let siblings = siblingRectsOf(context)
  // Each level starts from the siblings as the level before left them, so outer summaries see the
  // room that inner ones have already claimed. Summaries nested in one another are never in the
  // same call, as they stand side by side and need no room between them here.
  for (const summariesOfLevel of byLevel(summaries)) {
    siblings = resolveSummaryOverlaps(
      layoutIntent,
      summaryRectsOf(summariesOfLevel, siblings),
      siblings,
      MOST_CORRECTIONS,
      topicFigure.branch.minorSpacing,
      CORRECTION,
    )
  }
  for (const { topicId, rangeGrowthDirection, marginTop, marginBottom } of siblings) {
    // Children that need nothing still get an entry, with the shared `zeroInsets`, which `add`
    // recognises by identity and does not join to a known value.
    const isMoved = marginTop !== 0 || marginBottom !== 0
    const frame = transposerForGrowthDirection(rangeGrowthDirection)
    add(topicId, isMoved ? frame.rInsets({ ...zeroInsets, top: marginTop, bottom: marginBottom }) : zeroInsets)
  }

  // The previous pass was laid out with its margins in place: these only add to them.
  for (const [id, insets] of topicFigure.marginsForChildTopicById) add(id, insets)
  return margins
}

/** Inner summaries first, each with its distance: an outer brace stands outside of the inner summary topics. */
function nestedSummariesOf({
  sheetFigure,
  topicFigure,
}: Pick<TopicContext, 'sheetFigure' | 'topicFigure'>): readonly NestedSummary[] {
  const summaries: NestedSummary[] = []
  for (const id of topicFigure.viewAttributes.visibleSummaryTopics) {
    const figure = sheetFigure.summaryFigureBySummaryTopicId.get(id)
    const summaryTopicFigure = sheetFigure.topicFigureByTopicId.get(id)
    if (figure && summaryTopicFigure) {
      summaries.push({ figure, topicFigure: summaryTopicFigure, level: 0, distance: 0 })
    }
  }
  const lengthOf = ({ figure: { modelAttributes: range } }: NestedSummary) => range.rangeEnd - range.rangeStart
  // Shorter ranges come first, so whatever contains a summary with a longer range stands after it,
  // where the loop below looks for it.
  summaries.sort((a, b) => lengthOf(a) - lengthOf(b))

  // Only earlier entries write to later ones, so distance and level of `inner` are final once its
  // turn comes.
  for (const [index, inner] of summaries.entries()) {
    const { content, body, summaryTopicOffset, modelAttributes } = inner.figure
    const side = transposerForSide(content.contentGrowthDirection)
    const contentRect = side.tRect(content.contentBounds)
    const summaryTopicRect = translate(inner.topicFigure.branch.bounds, summaryTopicOffset)
    const { width } = side.tRect(unionOfRects(rectOf(body.bodyView), summaryTopicRect))
    // Still 0 when no other summary is nested within this one: then the brace only has to clear
    // its own content.
    inner.distance ||= contentRect.width
    for (const outer of summaries.slice(index + 1)) {
      // Ranges that merely overlap are not nested and do not push each other's brace outwards.
      if (!isRangeWithin(modelAttributes, outer.figure.modelAttributes)) continue
      const outerContent = outer.figure.content
      const outerRect = transposerForSide(outerContent.contentGrowthDirection).tRect(outerContent.contentBounds)
      // How much further out the inner content begins than the outer one. With an inner distance
      // of 100, a brace and topic 60 wide and an indent of 20, the outer brace needs 180, even if
      // its own content is only 150 wide.
      const indent = leftOf(contentRect) - leftOf(outerRect)
      outer.distance = Math.max(outer.distance, outerRect.width, inner.distance + width + indent)
      outer.level = Math.max(outer.level, inner.level + 1)
    }
  }
  return summaries
}

function byLevel(summaries: readonly NestedSummary[]): readonly (readonly NestedSummary[])[] {
  // Has no holes: a summary reaches a level above 0 only through an inner one of the level just
  // below, which comes earlier in the list.
  const levels: NestedSummary[][] = []
  for (const summary of summaries) {
    const ofLevel = levels[summary.level]
    if (ofLevel) ofLevel.push(summary)
    else levels[summary.level] = [summary]
  }
  return levels
}

function siblingRectsOf({
  sheetFigure,
  topicFigure,
}: Pick<TopicContext, 'sheetFigure' | 'topicFigure'>): readonly SiblingRect[] {
  const siblings: SiblingRect[] = []
  const { layoutFactors, branch } = topicFigure
  for (const topicId of topicFigure.viewAttributes.visibleChildrenTopics) {
    const child = sheetFigure.topicFigureByTopicId.get(topicId)
    if (!child) continue
    const { contentGrowthDirection, rangeGrowthDirection } = directionsOfChild(layoutFactors, topicId)
    const offset = branch.offsetForChildTopicById.get(topicId) ?? zeroPoint
    const frame = transposerForGrowthDirection(rangeGrowthDirection)
    const { x, y, width, height } = frame.tRect(translate(child.branch.bounds, offset))
    // The margins start at 0 although the offsets include those of the previous pass, so what is
    // found here is only the addition to them.
    siblings.push({
      x,
      y,
      width,
      height,
      topicIndex: child.modelAttributes.topicIndex,
      topicId,
      rangeGrowthDirection,
      passiveGrowthDirection: contentGrowthDirection,
      marginTop: 0,
      marginBottom: 0,
      accumulatedMarginTop: 0,
    })
  }
  return siblings
}

function summaryRectsOf(summaries: readonly NestedSummary[], siblings: readonly SiblingRect[]): readonly SummaryRect[] {
  const siblingByIndex = new Map(siblings.map(sibling => [sibling.topicIndex, sibling]))
  const rects: SummaryRect[] = []
  for (const { figure, topicFigure } of summaries) {
    const { contentGrowthDirection, rangeGrowthDirection } = figure.content
    const { rangeStart, rangeEnd } = figure.modelAttributes
    const first = siblingByIndex.get(rangeStart)
    // A summary whose directions differ from those of its first covered child would be measured in
    // another frame than that child, so it is left out. If the first child is not shown, there is
    // nothing to compare and the summary stays.
    const isFirstElsewhere =
      first !== undefined &&
      (first.passiveGrowthDirection !== contentGrowthDirection || first.rangeGrowthDirection !== rangeGrowthDirection)
    if (isFirstElsewhere) continue
    const branch = translate(rectOf(topicFigure.branch.bounds), figure.summaryTopicOffset)
    rects.push({
      ...transposerForGrowthDirection(rangeGrowthDirection).tRect(branch),
      rangeStart,
      rangeEnd,
    })
  }
  return rects
}
