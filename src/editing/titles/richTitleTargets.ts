/*
 * Describes to the title steps how topics, boundaries, relationships and zones are found, opened
 * and written. Opening goes through `openingOf`, which makes the text and its runs agree, and
 * writing through `titleAttributesOf`, which turns the session back into attributes. Boundaries,
 * relationships and zones share `writeTitle`, while a topic has further things to update along
 * with its title. The model is read from the sheet anew at the commit, so an object deleted in the
 * meantime is not written.
 */
import type { TitleSpan } from '../../document/repository/elements'
import type { BoundaryView } from '../../document/views/boundaryView'
import type { RelationshipView } from '../../document/views/relationshipView'
import type { TopicView } from '../../document/views/topicView'
import type { ZoneView } from '../../document/views/zoneView'
import { TopicType } from '../../document/vocabulary/topicType'
import { plainTextOf } from '../../toolkit/text/textSpan'
import type { EditContext } from '../context/editContext'
import { isBoundaryLocked, isRelationshipLocked, isTopicLocked, isZoneLocked } from '../context/lockedObjects'
import { selectedBoundariesOf, selectedRelationshipsOf } from '../context/selections'
import type { TextEditSession } from '../context/textEditSession'
import { mergeTopicsExtendedStyle } from '../styles/topicExtendedStyle'
import type { TitleEditTarget } from './titleEditTarget'

// Titles with styled runs: those of topics, boundaries, relationships and zones.

/** A topic needs no figure to be opened: one that was just inserted has none yet. */
export const topicTitleEditTarget: TitleEditTarget<string, TopicView> = {
  editSessionSource: 'topic-title',
  // A selected topic is resized at its sides, but a double click opens it there too.
  getTargetIdFromEditTarget: target =>
    target.kind === 'topic' ? target.id : target.kind === 'topic-resize-handle' ? target.topicId : null,
  getTargetIdFromEditSession: session => (session.source === 'topic-title' ? session.topicId : null),
  getSelectionTargets: selection => (selection.kind === 'topics' ? selection.topics : []),
  getTargetModel: (id, { sheet }) => sheet.query({ id })?.asTopic() ?? null,
  getTitleTextView: (id, figure) => figure.topicFigureByTopicId.get(id)?.nodeContent.titleTextView ?? null,
  checkEditPermission: (id, _, lockedObjects) => !isTopicLocked(id, lockedObjects),
  // A placeholder's stored title is not offered for editing: the session starts with the text ""
  // and one empty run.
  createStartingInPlaceEditingEditSession: topic => ({
    ...openingOf(topic.titleUnedited ? { title: '', attributedTitle: [] } : topic),
    source: 'topic-title',
    topicId: topic.id,
    edited: false,
  }),
  createEditSelection: ({ id }) => ({ kind: 'topics', topics: [id] }),
  checkTargetEdited: wasEdited,
  updateTargetModel(topic, session, context, { titleTextFolding }) {
    const attributes = titleAttributesOf(session)
    // Clears `titleUnedited` in the same change as the title, so the topic stops being a
    // placeholder once something is written. `topic` itself is still the view from before, which
    // is why the condition below can ask whether this was the first title.
    let sheet = topic
      .asMutable()
      .attrs({ ...attributes, titleUnedited: null })
      .commit().ownerSheet
    // The first title that the central topic is given names the sheet too.
    if (topic.topicType === TopicType.Root && topic.titleUnedited) {
      // Starts from the sheet that already has the new topic title; starting from `context.sheet`
      // would lose it. The sheet gets only the plain text, without runs or style.
      sheet = sheet.asMutable().attrs({ title: attributes.title }).commit()
    }
    // Unfolds just this topic, on top of the changes made so far.
    if (titleTextFolding) sheet = mergeTopicsExtendedStyle([topic.id], { 'topic-title-folding': 'unfolded' }, sheet)
    return { ...context, sheet }
  },
}

export const boundaryTitleEditTarget: TitleEditTarget<string, BoundaryView> = {
  editSessionSource: 'boundary-title',
  getTargetIdFromEditTarget: target => (target.kind === 'boundary' ? target.id : null),
  getTargetIdFromEditSession: session => (session.source === 'boundary-title' ? session.boundaryId : null),
  getSelectionTargets: selectedBoundariesOf,
  getTargetModel: (id, { sheet }) => sheet.query({ id })?.asBoundary() ?? null,
  getTitleTextView: (id, figure) => figure.boundaryFigureByBoundaryId.get(id)?.title.titleTextView ?? null,
  // The figure decides whether a boundary's title can be edited, so a boundary that isn't drawn
  // can't be opened. This is asked when an edit starts, not when it is committed.
  checkEditPermission: (id, figure, lockedObjects) =>
    !!figure.boundaryFigureByBoundaryId.get(id)?.viewAttributes.titleTextEditable &&
    !isBoundaryLocked(id, lockedObjects),
  createStartingInPlaceEditingEditSession: boundary => ({
    ...openingOf(boundary),
    source: 'boundary-title',
    boundaryId: boundary.id,
  }),
  createEditSelection: ({ id }) => ({ kind: 'boundaries', boundaries: [id] }),
  checkTargetEdited: wasEdited,
  updateTargetModel: writeTitle,
}

export const relationshipTitleEditTarget: TitleEditTarget<string, RelationshipView> = {
  editSessionSource: 'relationship-title',
  getTargetIdFromEditTarget: target => (target.kind === 'relationship' ? target.id : null),
  getTargetIdFromEditSession: session => (session.source === 'relationship-title' ? session.relationshipId : null),
  getSelectionTargets: selectedRelationshipsOf,
  getTargetModel: (id, { sheet }) => sheet.query({ id })?.asRelationship() ?? null,
  getTitleTextView: (id, figure) => figure.relationshipFigureByRelationshipId.get(id)?.title.titleTextView ?? null,
  // Unlike for a boundary or a zone, the figure isn't consulted: only a lock keeps a
  // relationship's title from opening.
  checkEditPermission: (id, _, lockedObjects) => !isRelationshipLocked(id, lockedObjects),
  createStartingInPlaceEditingEditSession: relationship => ({
    ...openingOf(relationship),
    source: 'relationship-title',
    relationshipId: relationship.id,
  }),
  createEditSelection: ({ id }) => ({ kind: 'relationships', relationships: [id] }),
  checkTargetEdited: wasEdited,
  updateTargetModel: writeTitle,
}

export const zoneTitleEditTarget: TitleEditTarget<string, ZoneView> = {
  editSessionSource: 'zone-title',
  // Only a hit on the title opens it, not one on the zone as a whole.
  getTargetIdFromEditTarget: target => (target.kind === 'zone-title' ? target.id : null),
  getTargetIdFromEditSession: session => (session.source === 'zone-title' ? session.zoneId : null),
  getSelectionTargets: selection => (selection.kind === 'zones' ? selection.zones : []),
  getTargetModel: (id, { sheet }) => sheet.query({ id })?.asZone() ?? null,
  getTitleTextView: (id, figure) => figure.zoneFigureByZoneId.get(id)?.nodeContent.measuredTitleTextView ?? null,
  // A zone without a figure can't be opened, even when it isn't locked.
  checkEditPermission: (id, figure, lockedObjects) =>
    figure.zoneFigureByZoneId.has(id) && !isZoneLocked(id, lockedObjects),
  createStartingInPlaceEditingEditSession: zone => ({ ...openingOf(zone), source: 'zone-title', zoneId: zone.id }),
  createEditSelection: ({ id }) => ({ kind: 'zones', zones: [id] }),
  checkTargetEdited: wasEdited,
  updateTargetModel: writeTitle,
}

/** Runs that spell something else than the title are left over from an older one. */
function openingOf(titled: { readonly title: string | null; readonly attributedTitle: readonly TitleSpan[] }) {
  // A title of null opens as an empty text, which the comparison below then treats like any other.
  const text = titled.title ?? ''
  const runs = titled.attributedTitle
  // With the title "new" and runs that spell "old", the result is the single run "new". The same
  // happens when there are no runs, so a session always starts with at least one.
  const attributedText = runs.length > 0 && plainTextOf(runs) === text ? runs : [{ text }]
  return { kind: 'text-edit', text, attributedText } as const
}

/**
 * Relies on the flag, not on the text: a change may touch only the runs or the typing style and
 * leave the text the same. Sessions that open without the flag count as unedited.
 */
function wasEdited(_: unknown, session: TextEditSession): boolean {
  return session.edited === true
}

function writeTitle(
  titled: BoundaryView | RelationshipView | ZoneView,
  session: TextEditSession,
  context: EditContext,
): EditContext {
  // Committing yields the changed object, and the new sheet is reached through its `ownerSheet`.
  return { ...context, sheet: titled.asMutable().attrs(titleAttributesOf(session)).commit().ownerSheet }
}

/**
 * The title is spelled from the runs when there are any, so the two can't disagree in the sheet;
 * `text` counts only without them, and then the stored runs are cleared with null. The typing
 * style is spread first, so that it can't replace the title or its runs, and it becomes attributes
 * of the object itself.
 */
function titleAttributesOf({ text, attributedText, defaultAttributes }: TextEditSession) {
  return { ...defaultAttributes, title: plainTextOf(attributedText ?? text), attributedTitle: attributedText ?? null }
}
