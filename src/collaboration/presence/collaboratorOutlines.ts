/*
 * Turns the colleagues' reported states into views laid over the shown sheet. Each exported maker
 * returns a composer built on `composerOfTargets`, which walks the colleagues in the order given,
 * looks up the bounds of each target in the sheet's figure, and lets a callback draw it or
 * decline. The name tags use the same walk with a callback of their own. Nothing is kept between
 * calls, so a composer's result follows from its input.
 */
import { insetsOf } from '../../basics/geometry/insets'
import { type Rect, rectOf } from '../../basics/geometry/rect'
import type { EditSession } from '../../editing/context/editContext'
import type { ComposerInput, SupportingViews } from '../../interaction/handling/supportingViews'
import { defaultOutlineViewConfiguration, makeOutlineViewFactory } from '../../interaction/supportingViews/outlines'
import { absoluteBoundsOfTopicNodeIfBeingResized } from '../../interaction/topics/topicResizing'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import {
  absoluteBoundsOfBoundary,
  absoluteBoundsOfTopicNode,
  absoluteTitleBoundsOf,
} from '../../layout/queries/figureBounds'
import { colorFromHexText, type Rgba, rgba, white } from '../../toolkit/color/rgba'
import type { ShapeView, ViewRecord, ViewShadow } from '../../toolkit/view/viewRecord'
import { scaleFactorForReversedZooming } from '../../toolkit/viewport/viewportMetrics'
import type { AwarenessTarget, CollaboratorStatus } from './collaborators'

// A line in each colleague's color around what he has selected; what he holds is veiled too.

export type PresenceInput = ComposerInput & { readonly collaborativeStatus?: readonly CollaboratorStatus[] }
export type PresenceComposer = (input: PresenceInput) => Partial<SupportingViews>

export const CollaborativeViewsDropShadow: ViewShadow = { offsetX: 0, offsetY: 4, blur: 24, color: rgba(0, 0, 0, 0.15) }

export const makeSupportingViewComposerForCollaborativeTopic = () => outlinesOf('topic')
export const makeSupportingViewComposerForCollaborativeBoundary = () => outlinesOf('boundary')
export const makeSupportingViewComposerForCollaborativeLegend = () => outlinesOf('legend')

/**
 * A relationship is marked along its route rather than around a box. The line is at least 8 wide:
 * a connection of width 2 gets 8, one of width 4 gets 12.
 */
export function makeSupportingViewComposerForCollaborativeRelationship(): PresenceComposer {
  return composerOfTargets((target, input) => {
    const { key, type, collaborator } = target
    const figure = type === 'relationship' && input.sheetFigure.relationshipFigureByRelationshipId.get(key)
    if (!figure) return []
    const line: ShapeView = {
      id: `relationship-collaborative-decorator:${key}`,
      type: 'shape',
      path: figure.route.path,
      fillColor: null,
      strokeColor: colorOf(collaborator),
      opacity: 0.75,
      lineWidth: Math.max(8, 3 * figure.viewAttributes.connectionLineWidth),
      lineCap: 'round',
    }
    // A held relationship also gets the veil over its title. The veil goes without a stroke, since
    // the line already carries the color.
    return collaborator.action === 'select' ? [line] : [line, { ...decoratorOf(target, input), strokeColor: null }]
  })
}

/** An object of the shown sheet that a colleague works on. */
export type ShownTarget = AwarenessTarget & {
  /** Its id, or its type where it has none. */
  readonly key: string
  readonly bounds: Rect
  readonly collaborator: CollaboratorStatus
}

type ShownInput = PresenceInput & { readonly sheetFigure: SheetFigure }

/** Of the colleagues at one object, the first for whom there is anything to draw is shown. */
export function composerOfTargets(
  viewsOf: (target: ShownTarget, input: ShownInput) => readonly ViewRecord[],
): PresenceComposer {
  return input => {
    const { sheetFigure, editSession, collaborativeStatus } = input
    // Without a laid out sheet or a list of colleagues the composer contributes no `views` at all,
    // not even an empty list.
    if (!sheetFigure || !collaborativeStatus) return {}
    const viewsByKey = new Map<string, readonly ViewRecord[]>()
    // The order of the list decides who is shown. `collaboratorsOf` puts those who edit first, so
    // if Ann selects a and b while Bob edits a, Bob is drawn at a and Ann at b.
    for (const collaborator of collaborativeStatus) {
      for (const target of collaborator.topics) {
        const key = target.type === 'legend' ? target.type : target.id
        // An empty list under the key doesn't count as taken: the next colleague at the object
        // still gets his chance. A target without an id, or one that the sheet doesn't show, is
        // passed over.
        const bounds = key && !viewsByKey.get(key)?.length && boundsOf(target, sheetFigure, editSession)
        if (bounds) viewsByKey.set(key, viewsOf({ ...target, key, bounds, collaborator }, { ...input, sheetFigure }))
      }
    }
    return { views: [...viewsByKey.values()].flat() }
  }
}

export function colorOf({ color }: CollaboratorStatus): Rgba | null {
  return color === null ? null : colorFromHexText(color, true)
}

/**
 * The empty list for other types matters: it draws nothing and leaves the object open.
 */
function outlinesOf(type: string): PresenceComposer {
  return composerOfTargets((target, input) => (target.type === type ? [decoratorOf(target, input)] : []))
}

function decoratorOf(
  { key, bounds, collaborator }: ShownTarget,
  { sheetFigure, zoomScale = 1 }: ShownInput,
): ShapeView {
  // Only the alpha is replaced, so the held object fades toward the map's own background, or
  // toward white where the map has none.
  const veil = { ...(sheetFigure.viewAttributes.mapBackgroundColor ?? white()), a: 0.65 }
  const configuration = { ...defaultOutlineViewConfiguration(), paddings: insetsOf(4), cornerRadius: 6, lineWidth: 3 }
  // The scale runs against the zoom: at zoom 2 it is 0.5.
  const makeOutline = makeOutlineViewFactory(configuration, scaleFactorForReversedZooming(zoomScale))
  // The outline's own colors are overridden after the spread. The id starts with "topic-" for
  // boundaries and legends too; the key tells them apart.
  return {
    ...makeOutline(`topic-collaborative-decorator:${key}`, bounds),
    strokeColor: colorOf(collaborator),
    fillColor: collaborator.action === 'select' ? null : veil,
    shadow: CollaborativeViewsDropShadow,
  }
}

/** Of a relationship, its title. Null for what the sheet doesn't show. */
function boundsOf(
  { type, id = '', sheetId }: AwarenessTarget,
  sheetFigure: SheetFigure,
  editSession: EditSession | null,
): Rect | null {
  const topic = type === 'topic' && sheetFigure.topicFigureByTopicId.get(id)
  // While the person resizes the topic himself, the bounds of the running session win, so that the
  // outline keeps up with the drag.
  if (topic) return absoluteBoundsOfTopicNodeIfBeingResized(topic, editSession) ?? absoluteBoundsOfTopicNode(topic)
  const relationship = type === 'relationship' && sheetFigure.relationshipFigureByRelationshipId.get(id)
  if (relationship) return absoluteTitleBoundsOf(relationship)
  const boundary = type === 'boundary' && sheetFigure.boundaryFigureByBoundaryId.get(id)
  if (boundary) return absoluteBoundsOfBoundary(boundary)
  // A legend is known by its sheet alone, so the sheet's id must match. The other objects are
  // looked up by id in the shown sheet, and need no such check.
  const legend = type === 'legend' && sheetId === sheetFigure.sheetId && sheetFigure.legendFigure
  return legend ? rectOf(legend.legendView) : null
}
