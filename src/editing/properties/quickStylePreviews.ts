/*
 * Draws one selected topic several times over: as it looks now, and once for each candidate class
 * or style. The composer picks the topic that stands for the selection, derives a changed model
 * for each picture, and passes it with a view decorator through the layout's own steps. Those
 * steps work on a copy of the figure; each stores its result there, where later steps find it, so
 * their order matters. The drawn node is then padded and widened to fill the preview box. Without
 * a suitable topic the composer returns null.
 */
import { filterNonNullable } from '../../basics/existence'
import { zeroInsets } from '../../basics/geometry/insets'
import { clamp } from '../../basics/numbers'
import type { LayoutInstruments } from '../../layout/engine/instruments'
import type { LayoutInput } from '../../layout/engine/layoutInput'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { RunContext } from '../../layout/figures/runContext'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import { topicFigureContext } from '../../layout/figures/topicContext'
import type { TopicFigure, TopicModelAttributes } from '../../layout/figures/topicFigure'
import type { TopicNodeContent } from '../../layout/figures/topicNode'
import type { TopicViewAttributes } from '../../layout/figures/topicViewAttributes'
import { growthConstraintsForTopic } from '../../layout/topic/passes/growthConstraints'
import { computeLayoutFactors, drawTopicNode, drawTopicNodeContent } from '../../layout/topic/passes/topicLayout'
import { computeTopicComputedStyle, computeTopicStyleCascade } from '../../layout/topic/styles/computedStyle'
import { computeTopicExtendedAttributes } from '../../layout/topic/styles/extendedAttributes'
import { computeTopicViewAttributes } from '../../layout/topic/viewAttributes/viewAttributes'
import type { StringTranslator } from '../../toolkit/async/translator'
import type { TextLineWrapRule } from '../../toolkit/text/textEnums'
import type { GroupView } from '../../toolkit/view/viewRecord'
import { TOPIC_STYLE_KEYS, type TopicStyleKey } from '../../toolkit/vocabulary/styleKeys'
import { TopicClass, TopicQuickStyleClass, TopicQuickStyleClassNames } from '../../toolkit/vocabulary/topicClass'
import type { Selection } from '../context/editContext'
import { plainTopicsOf } from '../context/selections'
import { acceptsQuickStyle } from '../styles/quickStyles'

// Small pictures of the selected topic: as it looks now, and as it would look in each quick style.

const ROUNDED_RECT = 'org.korva.topicShape.roundedRect'

/**
 * The composer spreads the chosen values over the defaults, so a key that is present wins even
 * when its value is null or undefined.
 */
export interface TopicQuickStylePreviewOptions {
  readonly topicTitleMinFontSize: number
  readonly topicTitleMaxFontSize: number
  /**
   * Null keeps the shape that the topic has by itself. Leaving the key out gives the default shape
   * instead.
   */
  readonly topicNodeShapeClass: string | null
  /**
   * Width and height are least sizes. A node that needs more room stays larger, and the finished
   * view reports that larger size.
   */
  readonly topicNodeWidth: number
  readonly topicNodeHeight: number
  readonly topicTitleLineHeight?: number
  readonly topicTitleLineWrap?: TextLineWrapRule
  /** For the candidates alone, like the size. */
  readonly topicTitleText?: string
  /**
   * Goes around the least and greatest font size: with a maximum of 20, a value of 24 still draws
   * at 24.
   */
  readonly topicTitleFontSize?: number
}

const DEFAULT_OPTIONS: TopicQuickStylePreviewOptions = {
  topicTitleMinFontSize: 8,
  topicTitleMaxFontSize: 20,
  topicNodeShapeClass: ROUNDED_RECT,
  topicNodeWidth: 180,
  topicNodeHeight: 36,
}

type TopicStyle = Partial<Record<TopicStyleKey, string | null>>

/** The class null is the topic's plain one. */
export type TopicQuickStyleApplication =
  | { readonly kind: 'class'; readonly appliedClassName: string | null }
  | { readonly kind: 'style'; readonly appliedStyle: TopicStyle }

/**
 * The preview-only style shows in the picture but is taken out of the application handed back with
 * it, so whoever applies the candidate doesn't see it.
 */
export type TopicQuickStyleCandidate = TopicQuickStyleApplication & { readonly previewOnlyStyle?: TopicStyle }

/**
 * The class name is the effective class of the changed model, so for a candidate it is the class
 * shown, not the one the topic has now.
 */
export interface TopicStylePreview {
  readonly className: string
  readonly view: GroupView
}

export interface QuickStyleComposition {
  readonly kind: 'topic'
  readonly effective: TopicStylePreview
  readonly candidates: readonly (TopicStylePreview & { readonly application: TopicQuickStyleApplication })[]
}

export interface QuickStyleInput {
  readonly selection: Selection | null
  readonly sheetFigure: SheetFigure
  readonly layoutInput: LayoutInput
  /** They must measure at once: nothing draws a preview a second time. */
  readonly layoutInstruments: LayoutInstruments
  readonly layoutExtensions: LayoutExtensions
}

/**
 * The plain class comes last, as null. All entries share one preview-only style object, so it must
 * be spread into a model and not written to.
 */
export function topicQuickStyleCandidates(): readonly TopicQuickStyleCandidate[] {
  const previewOnlyStyle = { borderLineWidth: '2', shapeClass: ROUNDED_RECT }
  return [...TopicQuickStyleClassNames, null].map(appliedClassName => ({
    kind: 'class',
    appliedClassName,
    previewOnlyStyle,
  }))
}

/** The topic whose previews stand for the selection; null unless all selected topics are of one class that has quick styles. */
export function topicWithQuickStyles(selection: Selection | null, sheetFigure: SheetFigure): TopicFigure | null {
  // A selection without plain topics becomes an empty list, which leaves the first figure
  // undefined and leads to null below.
  const figures = (plainTopicsOf(selection) ?? []).map(id => sheetFigure.topicFigureByTopicId.get(id))
  const [first] = figures
  const primaryClass = first?.modelAttributes.primaryClass
  if (!first || !acceptsQuickStyle(primaryClass)) return null
  // A later topic without a figure gives undefined here and fails the comparison, so one such
  // topic is enough to have no previews.
  return figures.every(figure => figure?.modelAttributes.primaryClass === primaryClass) ? first : null
}

/**
 * Options and candidates are settled once; the returned function takes the changing input and can
 * be called again for each selection or layout.
 */
export function makeTopicQuickStylePreviewsComposer(
  chosenOptions: Partial<TopicQuickStylePreviewOptions> = {},
  candidates = topicQuickStyleCandidates(),
): (input: QuickStyleInput) => QuickStyleComposition | null {
  const options = { ...DEFAULT_OPTIONS, ...chosenOptions }
  const { topicTitleText, topicTitleFontSize } = options
  const decorateView = (attributes: TopicViewAttributes) => asPreviewed(attributes, options)
  // The fixed font size is spread last because the shared decorator has already clamped the size
  // by then.
  const decorateCandidateView = (attributes: TopicViewAttributes) => ({
    ...decorateView(attributes),
    ...(topicTitleFontSize !== undefined && { titleTextFontSize: topicTitleFontSize }),
  })

  return ({ selection, sheetFigure, layoutInput, layoutInstruments, layoutExtensions }) => {
    const figure = topicWithQuickStyles(selection, sheetFigure)
    if (!figure) return null
    const { $T } = layoutInstruments
    const context: RunContext = {
      input: layoutInput,
      sheetFigure,
      instruments: layoutInstruments,
      extensions: layoutExtensions,
      outdatedSheetFigureRef: { current: sheetFigure },
    }

    // The order of the spreads decides what wins: first the topic's content and own styles are
    // cleared, then the class or style of the candidate goes on, and the preview-only style comes
    // last. A style candidate keeps the topic's class and, unless a text is given, its title.
    function modelOf(candidate: TopicQuickStyleCandidate, model: TopicModelAttributes): TopicModelAttributes {
      const plain = { ...model, ...NO_CONTENT, ...NO_STYLE }
      if (candidate.kind === 'style') {
        const styled = { ...plain, ...candidate.appliedStyle, ...candidate.previewOnlyStyle }
        return topicTitleText === undefined ? styled : titled(styled, topicTitleText)
      }
      const { appliedClassName, previewOnlyStyle } = candidate
      // Null falls back to the primary class, which inClass treats as plain, so the model ends up
      // with an empty class list. The title below reads the effective class from this result and
      // has to come after it.
      const styled = { ...inClass(plain, appliedClassName ?? model.primaryClass), ...previewOnlyStyle }
      return titled(
        styled,
        topicTitleText ?? (appliedClassName === null ? $T('Default') : quickStyleClassTitle(styled, $T)),
      )
    }

    // Only content is cleared here. The topic's own style values stay, since this picture shows
    // the present look, and the title names the class even when the options hold a text for the
    // candidates.
    const asItIs = (model: TopicModelAttributes) => titled({ ...model, ...NO_CONTENT }, quickStyleClassTitle(model, $T))
    return {
      kind: 'topic',
      effective: makeTopicStylePreviewView(context, figure, asItIs, decorateView, options),
      candidates: candidates.map(candidate => {
        // What remains is the bare application, either a class name or a style, together with its
        // kind.
        const { previewOnlyStyle: _, ...application } = candidate
        const decorateModel = (model: TopicModelAttributes) => modelOf(candidate, model)
        return {
          ...makeTopicStylePreviewView(context, figure, decorateModel, decorateCandidateView, options),
          application,
        }
      }),
    }
  }
}

/** Takes a copy of the topic through the layout's steps up to its node, and fills the box of a preview with it. */
export function makeTopicStylePreviewView(
  runContext: RunContext,
  original: TopicFigure,
  decorateModel: (attributes: TopicModelAttributes) => TopicModelAttributes,
  decorateView: (attributes: TopicViewAttributes) => TopicViewAttributes,
  { topicNodeWidth, topicNodeHeight }: Pick<TopicQuickStylePreviewOptions, 'topicNodeWidth' | 'topicNodeHeight'>,
): TopicStylePreview {
  const { topicId } = original
  // A shallow copy, so the assignments below fill this object and leave the figure on the map as
  // it was.
  const figure = { ...original, modelAttributes: decorateModel(original.modelAttributes), nodeJustification: {} }
  // The layout keeps what topics that look alike share by the sheet's figure: with a copy, it stays out of the map's.
  const ownRun = { ...runContext, sheetFigure: { ...runContext.sheetFigure } }
  // The context holds this very object and not a copy of it. That is how each field assigned below
  // reaches the next step without building the context anew.
  const context = { ...topicFigureContext(ownRun, topicId), topicFigure: figure }
  figure.extendedAttributes = computeTopicExtendedAttributes(context)
  figure.styleCascade = computeTopicStyleCascade(context)
  figure.computedStyle = computeTopicComputedStyle(context)
  figure.viewAttributes = withVisibleFill(decorateView(computeTopicViewAttributes(context)))
  // The least sizes stand after the computed factors to replace theirs. The constraints are passed
  // as a function, so they are worked out only if asked for.
  figure.layoutFactors = {
    ...computeLayoutFactors({ ...context, constraints: () => growthConstraintsForTopic(context) }),
    nodeMinWidth: topicNodeWidth,
    nodeMinHeight: topicNodeHeight,
  }
  // Drawn once and used for each drawing of the node below, as neither padding nor width changes
  // the content itself.
  const nodeContent = drawTopicNodeContent(context)
  let node = drawTopicNode({ ...context, nodeContent })

  // Half of the missing height goes above and half below. For a box of 36 and a node of 28, each
  // side gets 4 more. A node that is already tall enough gives zero or less and is left alone.
  const missingPadding = (topicNodeHeight - node.nodeView.height) / 2
  if (missingPadding > 0) {
    const paddings = figure.viewAttributes.nodeBasePaddings
    const nodeBasePaddings = {
      ...paddings,
      top: paddings.top + missingPadding,
      bottom: paddings.bottom + missingPadding,
    }
    // The new paddings must be on the figure before the node is drawn again, because the drawing
    // gets them through the context.
    figure.viewAttributes = { ...figure.viewAttributes, nodeBasePaddings }
    node = drawTopicNode({ ...context, nodeContent })
  }
  // Measured after the possible second drawing, so it goes by the latest node. A node 150 wide in
  // a box of 180 lacks 30; differences up to half a unit aren't worth another drawing.
  const missingWidth = topicNodeWidth - node.nodeView.width
  if (missingWidth > 0.5) node = drawTopicNode({ ...context, nodeContent: widened(nodeContent, missingWidth) })

  const { width, height } = node.nodeView
  // Background and node are both moved to the origin, since their places on the map mean nothing
  // inside the preview. The background may be missing; if present it comes first in the list.
  const subviews = filterNonNullable([node.nodeBackgroundView, node.nodeView]).map(view => ({ ...view, x: 0, y: 0 }))
  return {
    className: figure.modelAttributes.effectiveClass,
    view: { id: `topic-style-preview-view:${topicId}`, type: 'group', width, height, subviews },
  }
}

/**
 * A class without an entry here gets a title made from its depth.
 */
const CLASS_TITLES: ReadonlyMap<string, string> = new Map([
  [TopicClass.MainTopic, 'Main Topic'],
  [TopicClass.Subtopic, 'Subtopic'],
  [TopicClass.FloatingTopic, 'Floating Topic'],
  [TopicClass.SummaryTopic, 'Summary'],
  [TopicQuickStyleClass.VeryImportant, 'Very Important'],
  [TopicQuickStyleClass.Important, 'Important'],
  [TopicQuickStyleClass.CrossOut, 'Cross Out'],
])

/**
 * A topic at depth 3 whose class has no title of its own is asked for as a level topic with 3
 * filled in.
 */
export function quickStyleClassTitle(
  { effectiveClass, depthLevel }: TopicModelAttributes,
  $T: StringTranslator,
): string {
  // biome-ignore lint/suspicious/noTemplateCurlyInString: the translator fills it in
  return $T(CLASS_TITLES.get(effectiveClass) ?? 'Level ${depthLevel} Topic', { depthLevel })
}

/**
 * Sets each style key to null explicitly. Spread over a model, it wipes the topic's own values,
 * which merely leaving the keys out would not do.
 */
const NO_STYLE: TopicStyle = Object.fromEntries(TOPIC_STYLE_KEYS.map(key => [key, null]))

/**
 * What a node could show besides its title, and what hangs below it. The empty lists are shared by
 * all the models made from this, so nothing may add to them.
 */
const NO_CONTENT = {
  imageSource: null,
  imageWidth: null,
  imageHeight: null,
  notes: null,
  href: null,
  branchState: null,
  calloutId: null,
  equation: null,
  audioNotes: null,
  webVideo: null,
  linkPreviewInfo: null,
  countOfFirstHalfChildrenTopicsForUnbalancedMap: null,
  numberingPattern: null,
  taskPresentation: null,
  taskPriority: null,
  todoStatus: null,
  markers: [],
  labels: [],
  childrenTopics: [],
  boundaries: [],
  summaryTopics: [],
  allSubtopics: [],
} as const satisfies Partial<TopicModelAttributes>

/**
 * The primary class and the level class are implied by the topic, so they leave the list empty; a
 * quick style such as Important becomes its single entry.
 */
function inClass(model: TopicModelAttributes, effectiveClass: string): TopicModelAttributes {
  const isPlain = effectiveClass === model.primaryClass || effectiveClass === model.levelClass
  return { ...model, effectiveClass, classes: isPlain ? [] : [effectiveClass] }
}

/**
 * Both forms of the title change together. Otherwise one of them would still carry the topic's own
 * text.
 */
const titled = (model: TopicModelAttributes, title: string) => ({ ...model, title, attributedTitle: [{ text: title }] })

/**
 * Paddings start from zero so that the box alone decides how much is added later. With the default
 * range of 8 to 20, a title of 32 draws at 20 and one of 6 at 8.
 */
function asPreviewed(attributes: TopicViewAttributes, options: TopicQuickStylePreviewOptions): TopicViewAttributes {
  const { topicTitleMinFontSize: least, topicTitleMaxFontSize: most } = options
  return {
    ...attributes,
    nodeShapeClass: options.topicNodeShapeClass ?? attributes.nodeShapeClass,
    nodeBasePaddings: zeroInsets,
    titleTextAlign: 'center',
    titleTextLineHeight: options.topicTitleLineHeight ?? attributes.titleTextLineHeight,
    titleTextLineWrap: options.topicTitleLineWrap ?? 'nowrap-ellipsis',
    titleTextFontSize: clamp(attributes.titleTextFontSize, least, most),
    linkPreviewInfo: null,
    linkPreviewImageSource: null,
    isLinkPreviewImageLoading: false,
    hasLinkPreviewImageFailed: false,
    embedViewSource: null,
  }
}

/** A preview stands on the host's background, so it brings the one along that its title was chosen for. */
function withVisibleFill(attributes: TopicViewAttributes): TopicViewAttributes {
  const { nodeFillPattern, nodeFillColor, nodeBlendedFillColor } = attributes
  // This decides only about the pattern. The blended colour replaces the fill colour in either
  // case, so a partly transparent fill is replaced as well.
  const isInvisible = nodeFillPattern === 'none' || nodeFillColor.a === 0
  return {
    ...attributes,
    nodeFillPattern: isInvisible ? 'solid' : nodeFillPattern,
    nodeFillColor: nodeBlendedFillColor,
  }
}

/** The content in the middle of a wider group. */
function widened(content: TopicNodeContent, extraWidth: number): TopicNodeContent {
  // The original view stays inside under its own id, so the group around it needs a different one.
  // With 30 extra the content moves 15 to the right.
  const view = content.nodeContentView
  // The least width grows by the same amount as the width, or the node could be laid out as narrow
  // as before.
  const nodeContentMinimumWidth = content.nodeContentMinimumWidth + extraWidth
  return {
    ...content,
    nodeContentMinimumWidth,
    nodeContentView: {
      id: `${view.id}:sized`,
      type: 'group',
      width: view.width + extraWidth,
      height: view.height,
      minimumWidth: nodeContentMinimumWidth,
      subviews: [{ ...view, x: extraWidth / 2, y: 0 }],
    },
  }
}
