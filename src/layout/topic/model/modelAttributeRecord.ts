/*
 * Assembles the complete attribute record of a topic from three sources: the values stored on it,
 * its task entry if it has one, and what the caller has derived from its surroundings. The key
 * types split the record among these sources, so that a member which is neither stored nor taken
 * from the task must be handed over as derived. Derived values pass through unchanged, while gaps
 * in the other two are filled with defaults, so readers meet null, an empty list or a fixed value
 * rather than undefined.
 */
import { NONE } from '../../../basics/lists'
import type { TaskIndex } from '../../../document/schedule/taskIndex'
import type { TopicStyleKey } from '../../../toolkit/vocabulary/styleKeys'
import type { TopicModelAttributes } from '../../figures/topicFigure'

/**
 * Members named here are read from the topic itself and drop out of DerivedAttributes. Moving a
 * key in or out therefore changes what callers have to supply, and the matching line in
 * makeModelAttributes must change its source too. The style keys join through TopicStyleKey, so a
 * key added there counts as stored as well.
 */
type StoredKey =
  | 'title'
  | 'titleUnedited'
  | 'structureClass'
  | 'position'
  | 'imageSource'
  | 'imageWidth'
  | 'imageHeight'
  | 'imageLockRatio'
  | 'imagePlacement'
  | 'imageBorderLineColor'
  | 'imageBorderLineWidth'
  | 'imageShadowVisible'
  | 'imageOpacity'
  | 'imageIsMathJaxImage'
  | 'labels'
  | 'markers'
  | 'notes'
  | 'href'
  | 'numberingPattern'
  | 'numberingTiered'
  | 'numberingFixedIndex'
  | 'branchState'
  | 'customWidth'
  | TopicStyleKey

/**
 * The names that the record and the task index have in common. Predecessors are taken out, which
 * leaves them in DerivedAttributes: the caller looks them up apart from the task and must pass
 * them even for a topic without one.
 */
type TaskKey = Exclude<Extract<keyof TopicModelAttributes, keyof TaskIndex>, 'taskPredecessors'>

/** What a topic of the document and one of the layout input store alike. */
export type StoredAttributes = { readonly [Key in StoredKey]?: TopicModelAttributes[Key] }

/** What is found out about a topic, apart from its own record and its task. */
export type DerivedAttributes = Omit<TopicModelAttributes, StoredKey | TaskKey>

/**
 * The whole record, absent values replaced. It is one long literal, because thousands of records with so many members
 * are slow to make, and to read, when they are put together from parts.
 */
export function makeModelAttributes(
  stored: StoredAttributes,
  task: TaskIndex | null,
  derived: DerivedAttributes,
): TopicModelAttributes {
  // Members are picked by name, so a caller may pass a whole document element as stored without
  // its other fields leaking into the record. The ?? operator replaces only null and undefined: an
  // imageOpacity of 0, an empty title or a false flag stays as stored. Not every default is null.
  // Lists fall back to the shared NONE, the title to an empty string, and taskLockDuration to
  // true, also when there is no task at all; a stored false for it is kept.
  return {
    parentTopicId: derived.parentTopicId,
    parentZoneId: derived.parentZoneId,
    ancestorZoneId: derived.ancestorZoneId,
    topicType: derived.topicType,
    topicIndex: derived.topicIndex,
    depthLevel: derived.depthLevel,
    primaryClass: derived.primaryClass,
    levelClass: derived.levelClass,
    classes: derived.classes,
    effectiveClass: derived.effectiveClass,
    attributedTitle: derived.attributedTitle,
    notesDisplay: derived.notesDisplay,
    numberingIndex: derived.numberingIndex,
    childrenTopics: derived.childrenTopics,
    boundaries: derived.boundaries,
    summaryTopics: derived.summaryTopics,
    calloutId: derived.calloutId,
    placeholderChildrenTopics: derived.placeholderChildrenTopics,
    allSubtopics: derived.allSubtopics,
    allPlaceholderSubtopics: derived.allPlaceholderSubtopics,
    equation: derived.equation,
    audioNotes: derived.audioNotes,
    webVideo: derived.webVideo,
    linkPreviewInfo: derived.linkPreviewInfo,
    countOfFirstHalfChildrenTopicsForUnbalancedMap: derived.countOfFirstHalfChildrenTopicsForUnbalancedMap,
    matrixData: derived.matrixData,
    isFoldedInZone: derived.isFoldedInZone,
    taskPredecessors: derived.taskPredecessors,
    title: stored.title ?? '',
    titleUnedited: stored.titleUnedited ?? false,
    structureClass: stored.structureClass ?? null,
    position: stored.position ?? null,
    imageSource: stored.imageSource ?? null,
    imageWidth: stored.imageWidth ?? null,
    imageHeight: stored.imageHeight ?? null,
    imageLockRatio: stored.imageLockRatio ?? null,
    imagePlacement: stored.imagePlacement ?? null,
    imageBorderLineColor: stored.imageBorderLineColor ?? null,
    imageBorderLineWidth: stored.imageBorderLineWidth ?? null,
    imageShadowVisible: stored.imageShadowVisible ?? null,
    imageOpacity: stored.imageOpacity ?? null,
    imageIsMathJaxImage: stored.imageIsMathJaxImage ?? false,
    labels: stored.labels ?? NONE,
    markers: stored.markers ?? NONE,
    notes: stored.notes ?? null,
    href: stored.href ?? null,
    numberingPattern: stored.numberingPattern ?? null,
    numberingTiered: stored.numberingTiered ?? null,
    numberingFixedIndex: stored.numberingFixedIndex ?? null,
    branchState: stored.branchState ?? null,
    customWidth: stored.customWidth ?? null,
    shapeClass: stored.shapeClass ?? null,
    fillColor: stored.fillColor ?? null,
    lineWidth: stored.lineWidth ?? null,
    linePattern: stored.linePattern ?? null,
    lineClass: stored.lineClass ?? null,
    borderLineColor: stored.borderLineColor ?? null,
    borderLineWidth: stored.borderLineWidth ?? null,
    borderLinePattern: stored.borderLinePattern ?? null,
    lineColor: stored.lineColor ?? null,
    fillPattern: stored.fillPattern ?? null,
    arrowEndClass: stored.arrowEndClass ?? null,
    fontFamily: stored.fontFamily ?? null,
    fontSize: stored.fontSize ?? null,
    fontWeight: stored.fontWeight ?? null,
    fontStyle: stored.fontStyle ?? null,
    textTransform: stored.textTransform ?? null,
    textDecoration: stored.textDecoration ?? null,
    textAlign: stored.textAlign ?? null,
    textColor: stored.textColor ?? null,
    textBackgroundColor: stored.textBackgroundColor ?? null,
    alignmentByLevel: stored.alignmentByLevel ?? null,
    todoStatus: task?.todoStatus ?? null,
    taskPresentation: task?.taskPresentation ?? null,
    taskPriority: task?.taskPriority ?? null,
    taskLockDuration: task?.taskLockDuration ?? true,
    todoProgress: task?.todoProgress ?? null,
    todoRollupProgress: task?.todoRollupProgress ?? null,
    taskProgress: task?.taskProgress ?? null,
    taskRollupProgress: task?.taskRollupProgress ?? null,
    taskStartDate: task?.taskStartDate ?? null,
    taskRollupStartDate: task?.taskRollupStartDate ?? null,
    taskDueDate: task?.taskDueDate ?? null,
    taskRollupDueDate: task?.taskRollupDueDate ?? null,
    taskDurationDays: task?.taskDurationDays ?? null,
    taskRollupDurationDays: task?.taskRollupDurationDays ?? null,
    taskCreator: task?.taskCreator ?? null,
    taskAssignees: task?.taskAssignees ?? NONE,
  }
}
