/*
 * Runs the styling computations on a sheet by hand, without a store or layout passes, and keeps
 * the results in a map of partly filled figures. One walk reads the model attributes and stats of
 * all topics, then the sheet's own style is computed, and a second walk styles the visible topics
 * from the roots down. The order matters because each step reads what earlier ones have put on the
 * shared figures.
 */
import type { SheetView } from '../../document/views/sheetView'
import type { LayoutInstruments } from '../engine/instruments'
import type { LayoutInput } from '../engine/layoutInput'
import { type LayoutExtensions, mergeLayoutExtensions } from '../extensions/layoutExtensions'
import type { RunContext } from '../figures/runContext'
import { topicFigureContext } from '../figures/topicContext'
import type { TopicFigure } from '../figures/topicFigure'
import { computeSheetModelAttributes } from '../sheet/sheetModelAttributes'
import { computeSheetComputedStyle, computeSheetStyleCascade } from '../sheet/sheetStyle'
import { computeSheetViewAttributes } from '../sheet/sheetViewAttributes'
import { topicModelAttributesFromPlaceholder, topicModelAttributesFromTopic } from './model/modelAttributes'
import { computeTopicStats } from './model/topicStats'
import { computeTopicComputedStyle, computeTopicStyleCascade } from './styles/computedStyle'
import { computeTopicExtendedAttributes } from './styles/extendedAttributes'
import { computeTopicViewAttributes } from './viewAttributes/viewAttributes'

export interface StylingOptions {
  readonly input?: LayoutInput
  readonly instruments?: Partial<LayoutInstruments>
  readonly extensions?: readonly LayoutExtensions[]
}

type StyledTopic = Pick<
  TopicFigure,
  'modelAttributes' | 'stats' | 'extendedAttributes' | 'styleCascade' | 'computedStyle' | 'viewAttributes'
>

export interface StyledTopics {
  readonly context: RunContext
  readonly topic: (topicId: string) => StyledTopic
}

/** For tests: the topics of a sheet up to their view attributes, with nothing laid out. */
export function styledTopicsOf(
  sheet: SheetView,
  { input, instruments, extensions = [] }: StylingOptions = {},
): StyledTopics {
  const figures = new Map<string, { -readonly [Member in keyof StyledTopic]?: StyledTopic[Member] }>()
  // Answers an object for every id, even an unknown one, whose `modelAttributes` is then
  // undefined.
  const rangeOf = (id: string) => ({ modelAttributes: sheet.ownerDocument.query({ id })?.asBoundary() })
  const summaryOf = (id: string) => ({ modelAttributes: sheet.ownerDocument.query({ id })?.asSummary() })
  // The context below holds this very object, so members assigned to it later are seen by all
  // computations that follow.
  const sheetFigure: Record<string, unknown> = {
    topicFigureByTopicId: figures,
    boundaryFigureByBoundaryId: { get: rangeOf },
    summaryFigureBySummaryTopicId: { get: summaryOf },
  }
  // Only as much of a run as styling reads.
  const context = {
    input: { ...input, sheet },
    sheetFigure,
    extensions: mergeLayoutExtensions(extensions),
    instruments: {
      sourceForImage: (source: string) => source,
      sourceForMathJaxImage: (text: string) => text,
      assetForMarker: () => null,
      assetForInfoButton: () => null,
      compareMarkers: () => 0,
      numberingTextTranslator: () => null,
      ...instruments,
    },
    outdatedSheetFigureRef: { current: null },
  } as unknown as RunContext
  // Has to come first: the root topics and the theme styles are read from here.
  sheetFigure.modelAttributes = computeSheetModelAttributes(context)

  const readTopic = (topicId: string): void => {
    const figure: { -readonly [Member in keyof StyledTopic]?: StyledTopic[Member] } = {}
    // Entered in the map while still empty, so that contexts made for this topic find the same
    // object that is filled step by step.
    figures.set(topicId, figure)
    const isPlaceholder = input?.placeholderTopics?.some(({ id }) => id === topicId)
    const read = isPlaceholder ? topicModelAttributesFromPlaceholder : topicModelAttributesFromTopic
    figure.modelAttributes = read({ ...context, topicId })
    figure.modelAttributes.allSubtopics.forEach(readTopic)
    figure.modelAttributes.allPlaceholderSubtopics.forEach(readTopic)
    // Comes after the calls for the subtopics, so the stats of everything below are there already.
    figure.stats = computeTopicStats(topicFigureContext(context, topicId))
  }
  const styleTopic = (topicId: string): void => {
    const figure = figures.get(topicId) ?? {}
    const topicContext = topicFigureContext(context, topicId)
    figure.extendedAttributes = computeTopicExtendedAttributes(topicContext)
    figure.styleCascade = computeTopicStyleCascade(topicContext)
    figure.computedStyle = computeTopicComputedStyle(topicContext)
    figure.viewAttributes = computeTopicViewAttributes(topicContext)
    // Goes down only after the topic itself is complete, since a child's backdrop color is read
    // from its parent's computed style. Hidden topics are never reached and keep just their model
    // attributes and stats.
    figure.viewAttributes.allVisibleSubtopics.forEach(styleTopic)
  }
  const { rootTopics } = context.sheetFigure.modelAttributes
  rootTopics.forEach(readTopic)
  // Sits between the two walks: topics without a parent take their backdrop from the sheet's
  // computed style.
  sheetFigure.styleCascade = computeSheetStyleCascade(context)
  sheetFigure.computedStyle = computeSheetComputedStyle(context)
  sheetFigure.viewAttributes = computeSheetViewAttributes(context)
  rootTopics.forEach(styleTopic)

  return {
    context,
    // The cast hides two cases: an unknown id answers undefined, and a hidden topic lacks the
    // members of the second walk.
    topic: topicId => figures.get(topicId) as StyledTopic,
  }
}
