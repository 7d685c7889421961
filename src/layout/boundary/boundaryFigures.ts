/*
 * Computes the figure of a boundary in stages and keeps the results in a store under a kind and
 * the boundary's id. Model attributes come first, then the style, the layouts, and at last the
 * anchor point and the end for relationships. The stages share `boundaryFigureContext`, through
 * which they reach the figures of the boundary and its parent topic. `StoredBoundaryFigure` reads
 * the results back, so later stages see through it what earlier ones stored.
 */
import { requireValue } from '../../basics/existence'
import { translationOf } from '../../basics/geometry/affineTransform'
import { transformPath } from '../../basics/geometry/path'
import { translate } from '../../basics/geometry/point'
import { centerOf } from '../../basics/geometry/rect'
import type { BoundaryFigure, BoundaryLayout, BoundaryLayoutKind, LazyBoundaryFigure } from '../figures/boundaryFigure'
import type { BoundaryContext } from '../figures/elementContexts'
import type { RelationshipEndFigure } from '../figures/relationshipFigure'
import type { RunContext } from '../figures/runContext'
import { StoredRangeFigure } from '../ranges/storedRangeFigure'
import type { ReusabilityHelper } from '../store/reusability'
import type { TopicStageContext } from '../topic/storedTopicFigure'
import { computeBoundaryBody } from './boundaryBody'
import { computeBoundaryBounds } from './boundaryBounds'
import { computeBoundaryContent } from './boundaryContent'
import {
  boundaryModelAttributesFrom,
  computeBoundaryComputedStyle,
  computeBoundaryStyleCascade,
  computeBoundaryViewAttributes,
} from './boundaryStyle'
import { boundaryTitleLayout } from './boundaryTitle'

// The stages of a run for one boundary. The topic that it belongs to takes it along through its own.

export function registerBoundaryModelAttributes(
  context: RunContext,
  boundaryId: string,
  store: ReusabilityHelper,
): void {
  // Needs only the run context and the id. The later stages find the parent topic through the
  // attributes stored here.
  store.set('boundaryModelAttributes', boundaryId, () => boundaryModelAttributesFrom(context, boundaryId))
}

export function registerBoundaryStyleComputations(
  context: RunContext,
  boundaryId: string,
  store: ReusabilityHelper,
): void {
  const boundaryContext = boundaryFigureContext(context, boundaryId)
  store.set('boundaryStyleCascade', boundaryId, () => computeBoundaryStyleCascade(boundaryContext))
  store.set('boundaryComputedStyle', boundaryId, () => computeBoundaryComputedStyle(boundaryContext))
  // `isValidForLayout` looks for this entry, so a boundary counts as ready for layout only once
  // its view attributes are stored.
  store.set('boundaryViewAttributes', boundaryId, () => computeBoundaryViewAttributes(boundaryContext))
}

/** Before the covered topics are laid out: what the title and the frame need decides how far apart they are placed. */
export const registerInitializedBoundaryLayout = layoutStage('initializedBoundaryLayout')
/**
 * This stage and the two after it compute the layout in the same way, with valid content; they
 * differ in the key that keeps the result.
 */
export const registerEstimatedBoundaryLayout = layoutStage('estimatedBoundaryLayout')
export const registerCoordinatedBoundaryLayout = layoutStage('coordinatedBoundaryLayout')
export const registerValidatedBoundaryLayout = layoutStage('validatedBoundaryLayout')

function layoutStage(kind: BoundaryLayoutKind) {
  return (context: TopicStageContext, boundaryId: string, store: ReusabilityHelper): void => {
    const isContentValid = kind !== 'initializedBoundaryLayout'
    // The context is made inside the function, so the figure is looked up when the layout is
    // computed.
    store.set(kind, boundaryId, () => computeBoundaryLayout(boundaryFigureContext(context, boundaryId), isContentValid))
    // Moves the figure on to the layout just registered. Without this it would stay with the key
    // of an earlier stage.
    requireValue(context.sheetFigure.boundaryFigureByBoundaryId.get(boundaryId)).keyOfLayout = kind
  }
}

export function registerBoundarySupplementaries(
  context: RunContext,
  boundaryId: string,
  store: ReusabilityHelper,
): void {
  const { boundaryFigure, parentTopicFigure } = boundaryFigureContext(context, boundaryId)
  // A boundary has no anchor point of its own: its rectangles are relative to the parent topic, so
  // it shares the one of that topic. The end figure below reads it through the boundary's figure.
  store.set('boundaryAnchorPoint', boundaryId, () => parentTopicFigure().anchorPoint)
  store.set('relationshipEndFigure', boundaryId, () => boundaryEndFigure(boundaryFigure))
}

/** Fails for a boundary, or a parent topic, that has no figure. */
function boundaryFigureContext(context: RunContext, boundaryId: string): BoundaryContext {
  const { boundaryFigureByBoundaryId, topicFigureByTopicId } = context.sheetFigure
  const boundaryFigure = requireValue(boundaryFigureByBoundaryId.get(boundaryId))
  return {
    ...context,
    boundaryId,
    boundaryFigure,
    // A function, so that making a context requires neither the parent's figure nor the model
    // attributes that name it.
    parentTopicFigure: () => requireValue(topicFigureByTopicId.get(boundaryFigure.modelAttributes.parentTopicId)),
  }
}

/**
 * Each step needs the results before it: the body surrounds the content, the title is placed with
 * the body known, and the bounds unite body and title.
 */
function computeBoundaryLayout(context: BoundaryContext, isContentValid: boolean): BoundaryLayout {
  const content = computeBoundaryContent(context, isContentValid)
  const body = computeBoundaryBody({ ...context, content })
  const title = boundaryTitleLayout({ ...context, content, body })
  return { content, body, title, ...computeBoundaryBounds({ ...context, content, body, title }) }
}

/** Relationships aim at the middle of the body. */
export function boundaryEndFigure({
  boundaryId,
  anchorPoint,
  body: { bodyView, bodyShape },
  viewAttributes,
}: BoundaryFigure): RelationshipEndFigure {
  // A body of 100 by 40 at (0, 0) with its anchor point at (200, 300) gives an end at (250, 320).
  // The path is moved by (-50, -20), so that it lies around that point instead of starting there.
  return {
    endId: boundaryId,
    anchorPoint: translate(centerOf(bodyView), anchorPoint),
    boundingPath: transformPath(bodyShape.path, translationOf(-bodyView.width / 2, -bodyView.height / 2)),
    isOutOfScope: viewAttributes.isOutOfScope,
  }
}

export function makeLazyBoundaryFigure(boundaryId: string, store: ReusabilityHelper): LazyBoundaryFigure {
  return new StoredBoundaryFigure(boundaryId, store)
}

/**
 * Keeps no results itself: the getters ask the store on access, so one figure can show newer
 * values as a run goes on.
 */
class StoredBoundaryFigure extends StoredRangeFigure<BoundaryLayoutKind> implements LazyBoundaryFigure {
  constructor(
    readonly boundaryId: string,
    store: ReusabilityHelper,
  ) {
    // These are the four kinds that the layout stages register, beginning with the one before the
    // topics have places. A new kind needs both a stage and an entry here.
    super(boundaryId, store, 'boundaryModelAttributes', 'initializedBoundaryLayout', [
      'estimatedBoundaryLayout',
      'coordinatedBoundaryLayout',
      'validatedBoundaryLayout',
    ])
  }

  get isValidForLayout(): boolean {
    // True even before the first layout exists, as only the style has to be there.
    return this.store.has('boundaryViewAttributes', this.boundaryId)
  }

  get modelAttributes() {
    return this.read('boundaryModelAttributes')
  }
  get styleCascade() {
    return this.read('boundaryStyleCascade')
  }
  get computedStyle() {
    return this.read('boundaryComputedStyle')
  }
  get viewAttributes() {
    return this.read('boundaryViewAttributes')
  }
  get anchorPoint() {
    return this.read('boundaryAnchorPoint')
  }
  get content() {
    return this.readLayout('content')
  }
  get body() {
    return this.readLayout('body')
  }
  get title() {
    return this.readLayout('title')
  }
  get bounds() {
    return this.readLayout('bounds')
  }
  get outerPaddingsForChildrenTopics() {
    return this.readLayout('outerPaddingsForChildrenTopics')
  }
  get outerPaddingsForChildTopicById() {
    return this.readLayout('outerPaddingsForChildTopicById')
  }
}

/** The boundary as plain data, which knows nothing of the store. */
export function snapshotBoundaryFigure(figure: BoundaryFigure): BoundaryFigure {
  // Reads every value at once, so layout and anchor point must already be stored. The values
  // themselves are shared with the figure, not copied.
  return {
    boundaryId: figure.boundaryId,
    modelAttributes: figure.modelAttributes,
    styleCascade: figure.styleCascade,
    computedStyle: figure.computedStyle,
    viewAttributes: figure.viewAttributes,
    content: figure.content,
    body: figure.body,
    title: figure.title,
    bounds: figure.bounds,
    outerPaddingsForChildrenTopics: figure.outerPaddingsForChildrenTopics,
    outerPaddingsForChildTopicById: figure.outerPaddingsForChildTopicById,
    anchorPoint: figure.anchorPoint,
  }
}
