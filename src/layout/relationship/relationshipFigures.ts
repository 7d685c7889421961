/*
 * Takes relationships through a layout run in stages that build on each other through the store.
 * Model attributes come first, since the ids of both ends are read from them. Next the visible
 * ends are gathered and the relationships filtered by them. Figures are then made for the visible
 * ones, those that touch a zone in a later call of their own. Each figure is filled step by step,
 * from style to route to views and bounds.
 */
import { requireValue } from '../../basics/existence'
import { rectOf, unionOfRects } from '../../basics/geometry/rect'
import type { RelationshipContext } from '../figures/elementContexts'
import type {
  RelationshipEndFigure,
  RelationshipFigure,
  RelationshipModelAttributes,
} from '../figures/relationshipFigure'
import type { RunContext } from '../figures/runContext'
import { SHEET_KEY } from '../store/layoutRecords'
import type { ReusabilityHelper } from '../store/reusability'
import type { TopicStageContext } from '../topic/storedTopicFigure'
import { collectBranchRelationshipEnds } from '../topic/topicStages'
import { appendUnfoldedZone } from '../zone/zoneFigures'
import { computeRelationshipRoute, relationshipAnchorPoint } from './relationshipRoute'
import {
  computeRelationshipComputedStyle,
  computeRelationshipStyleCascade,
  computeRelationshipViewAttributes,
  relationshipModelAttributesFrom,
} from './relationshipStyle'
import { relationshipConnectionViews, relationshipTitleLayout } from './relationshipViews'

export function registerRelationshipModelAttributes(
  context: RunContext,
  relationshipId: string,
  store: ReusabilityHelper,
): void {
  store.set('relationshipModelAttributes', relationshipId, () =>
    relationshipModelAttributesFrom(context, relationshipId),
  )
}

/** A relationship is shown while both of its ends are. */
export function computeVisibleRelationships(context: TopicStageContext, store: ReusabilityHelper): void {
  const { sheetFigure } = context
  // Without relationships no ends are collected and no such record is set here. The early return
  // in the filter below relies on the same condition.
  if (sheetFigure.modelAttributes.relationships.length > 0) {
    store.set('visibleRelationshipEnds', SHEET_KEY, () => {
      const endIds: string[] = []
      // Both helpers append to the one list that is passed to them. Duplicates do no harm, because
      // the list is later read as a set.
      for (const id of sheetFigure.modelAttributes.rootTopics) collectBranchRelationshipEnds(sheetFigure, id, endIds)
      for (const id of sheetFigure.modelAttributes.zones) appendUnfoldedZone(store, id, endIds)
      return endIds
    })
  }
  store.set('sheetVisibleRelationships', SHEET_KEY, () => {
    const { relationships } = sheetFigure.modelAttributes
    // Must come before the read of the visible ends, which aren't set for a sheet without
    // relationships.
    if (relationships.length === 0) return relationships
    const visibleEnds = new Set(store.get('visibleRelationshipEnds', SHEET_KEY))
    return relationships.filter(id => endsOf(id, store).every(endId => visibleEnds.has(endId)))
  })
}

/**
 * Makes the relationships between topics and boundaries. Answers the others: a zone has its place, and so an end for
 * them, only when the relationships among its topics are there.
 */
export function registerSheetRelationshipFigures(context: RunContext, store: ReusabilityHelper): readonly string[] {
  // Goes through the visible relationships only, so a hidden one is neither registered nor
  // returned.
  const { visibleRelationships, modelAttributes } = context.sheetFigure
  const zones = new Set(modelAttributes.zones)
  const relationshipsToZones: string[] = []
  for (const id of visibleRelationships) {
    // One end in a zone is enough to put a relationship off. The ids returned have no figure yet;
    // the caller has to hand them to registerDeferredRelationshipFigures once the zones are
    // placed.
    if (endsOf(id, store).some(endId => zones.has(endId))) relationshipsToZones.push(id)
    else registerRelationshipFigure(context, id, store)
  }
  return relationshipsToZones
}

export function registerDeferredRelationshipFigures(
  context: RunContext,
  relationshipIds: readonly string[],
  store: ReusabilityHelper,
): void {
  for (const id of relationshipIds) registerRelationshipFigure(context, id, store)
}

function endsOf(relationshipId: string, store: ReusabilityHelper): readonly [sourceId: string, targetId: string] {
  return [
    store.getMember('relationshipModelAttributes', relationshipId, 'sourceId'),
    store.getMember('relationshipModelAttributes', relationshipId, 'targetId'),
  ]
}

function registerRelationshipFigure(context: RunContext, relationshipId: string, store: ReusabilityHelper): void {
  const modelAttributes = () => requireValue(store.get('relationshipModelAttributes', relationshipId))
  // Topics, boundaries and zones share one lookup by id, so nothing here depends on the kind of
  // end.
  const endFigure = (endId: string) =>
    requireValue(context.sheetFigure.relationshipEndFigureByRelationshipEndId.get(endId))
  store.set('relationshipFigure', relationshipId, () =>
    makeRelationshipFigure(
      context,
      relationshipId,
      modelAttributes(),
      () => endFigure(modelAttributes().sourceId),
      () => endFigure(modelAttributes().targetId),
    ),
  )
}

/**
 * Receives the ends as functions, so each step asks for an end figure when it needs one, and
 * writes nothing to the store itself.
 */
export function makeRelationshipFigure(
  context: RunContext,
  relationshipId: string,
  modelAttributes: RelationshipModelAttributes,
  sourceEndFigure: () => RelationshipEndFigure,
  targetEndFigure: () => RelationshipEndFigure,
): RelationshipFigure {
  // Each step sees the members that the steps before it have added.
  const figure = { relationshipId, modelAttributes } as {
    /**
     * The cast claims all members from the start, so the compiler won't notice a step that reads
     * one too early; it would get undefined.
     */
    -readonly [Member in keyof RelationshipFigure]: RelationshipFigure[Member]
  }
  // Holds the figure itself and not a copy, which is how members assigned below reach the later
  // steps.
  const relationshipContext: RelationshipContext = {
    ...context,
    relationshipId,
    relationshipFigure: figure,
    sourceEndFigure,
    targetEndFigure,
  }
  // The order matters: computed style reads the cascade, view attributes read the computed style,
  // and the route takes its arrow spacings from the view attributes.
  figure.styleCascade = computeRelationshipStyleCascade(relationshipContext)
  figure.computedStyle = computeRelationshipComputedStyle(relationshipContext)
  figure.viewAttributes = computeRelationshipViewAttributes(relationshipContext)
  figure.route = computeRelationshipRoute(relationshipContext)
  // Taken from the finished route: its preferred point if it has one, otherwise the middle of its
  // path.
  figure.anchorPoint = relationshipAnchorPoint(figure.route)
  figure.title = relationshipTitleLayout(relationshipContext)
  figure.connection = relationshipConnectionViews(relationshipContext)
  // Both views are measured from the anchor point, and so are the bounds. A line view at (-238,
  // -1) of 476 by 2 and a title at (-14, -11) of 28 by 22 give (-238, -11) and 476 by 22.
  figure.bounds = unionOfRects(rectOf(figure.connection.connectionView), rectOf(figure.title.titleView))
  return figure
}
