/*
 * Moves what one selected element has of its own up to its class. Each command reads that look
 * first and gives null when there is nothing to move; then it resets the members and merges the
 * look into the class. The look has to be read before, because the selected element is reset along
 * with the others. A topic brings an extended style and a structure besides its style fields, and
 * the style of a summary if it stands for one. Whatever would still hide the class, such as level
 * styles or automatic colors, is put aside in the same change.
 */
import { compactMap } from '../../basics/existence'
import type { JsonObject, StyleFields } from '../../document/repository/elements'
import type { SheetView } from '../../document/views/sheetView'
import { ExtensionProviders } from '../../document/vocabulary/extensionIds'
import type { SheetFigure } from '../../layout/figures/sheetFigure'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { globalStyleSwitchFor } from '../../layout/style/globalStyleSwitches'
import { ElementKind } from '../../toolkit/vocabulary/elementKind'
import { GlobalStyleClass, TopicClass } from '../../toolkit/vocabulary/topicClass'
import { recordContentOf } from '../../toolkit/vocabulary/topicContent/extensionContents'
import type { ExecutorFactory } from '../context/executor'
import { topicOf } from '../context/sheetChanges'
import { changingSheet } from '../titles/inPlaceEditing'
import { memberIdsOf } from './classMembers'
import { changeExtendedClassStyles, classStyleOf, isLevelClass, mergeSheetClassStyles } from './classStyles'
import { isEmpty, ownStyleOf, type StyledKind } from './styledElements'
import { singleStyledOf } from './styledFigures'
import { resetElements } from './styleResets'
import { extendedStyleOf } from './topicExtendedStyle'

// What one element has of its own becomes the style of its class, and all members of the class lose theirs.

/** For the class of the one selected thing: its quick style if it has one, else that of its place in the map. */
export const makeExecutorForUpdatingStyle: ExecutorFactory = (context, options) => {
  const { sheetFigure } = options
  const selected = sheetFigure && !context.editSession ? singleStyledOf(context, sheetFigure) : null
  if (!sheetFigure || !selected) return null
  const { kind, id, figure } = selected
  // The first quick style wins over the place in the map, so an update under a quick style leaves
  // the class of the place alone.
  const className = figure.modelAttributes.classes[0] ?? figure.modelAttributes.primaryClass

  if (kind === 'topic') {
    // The figure was just found in this same map under this id, so it can't be missing.
    const topicFigure = sheetFigure.topicFigureByTopicId.get(id)!
    const look = ownLookOf(context.sheet, id)
    // The same id asks for the summary that the topic may stand for; for any other topic the
    // result is empty.
    const summaryStyle = ownStyleOf(context.sheet, 'summary', id)
    const isCentral = figure.modelAttributes.primaryClass === TopicClass.CentralTopic
    if (isCentral || (isPlain(look) && isEmpty(summaryStyle))) return null
    return changingSheet(context, options, before => {
      const sheet = updateTopicClass(before, sheetFigure, topicFigure, className, look)
      if (isEmpty(summaryStyle)) return sheet
      // Summaries are a class of their own, so their style goes there and not into the class of
      // the topic.
      const cleared = resetMembers(sheet, sheetFigure, 'summary', ElementKind.Summary)
      return mergeSheetClassStyles(cleared, { [ElementKind.Summary]: summaryStyle })
    })
  }

  const style = ownStyleOf(context.sheet, kind, id)
  if (isEmpty(style)) return null
  return changingSheet(context, options, before => {
    // The automatic color would hide that of the class.
    const stopsAutoColor = kind === 'relationship' && style.lineColor
    const sheet = stopsAutoColor ? before.asMutable().attrs({ relationshipAutoColor: null }).commit() : before
    return addToClassStyle(resetMembers(sheet, sheetFigure, kind, className), className, style)
  })
}

/** For the subtopics at the depth of the one selected. */
export const makeExecutorForUpdatingStyleToSameLevel: ExecutorFactory = (context, options) => {
  const { sheetFigure } = options
  const selected = sheetFigure && !context.editSession ? singleStyledOf(context, sheetFigure) : null
  if (!sheetFigure || selected?.kind !== 'topic') return null
  // A quick style or a place without a level class, such as that of a main topic, rules the
  // command out.
  const { classes, levelClass } = sheetFigure.topicFigureByTopicId.get(selected.id)!.modelAttributes
  const look = ownLookOf(context.sheet, selected.id)
  if (classes.length > 0 || !levelClass || isPlain(look)) return null
  return changingSheet(context, options, before => {
    const members = memberIdsOf(before, sheetFigure, 'topic', [levelClass])
    const cleared = resetElements(before, 'topic', members, 'style', 'extendedStyle')
    // Only the selected topic gives up its own structure. The others on the level keep theirs,
    // which go on hiding that of the class.
    return addLookToClass(resetElements(cleared, 'topic', [selected.id], 'structureClass'), levelClass, look)
  })
}

interface TopicLook {
  readonly style: StyleFields
  readonly extendedStyle: JsonObject
  readonly structureClass: string | null
}

function ownLookOf(sheet: SheetView, id: string): TopicLook {
  const topic = topicOf(sheet, id)
  return {
    style: ownStyleOf(sheet, 'topic', id),
    extendedStyle: topic ? extendedStyleOf(topic) : {},
    structureClass: topic?.structureClass ?? null,
  }
}

function isPlain({ style, extendedStyle, structureClass }: TopicLook): boolean {
  return isEmpty(style) && isEmpty(extendedStyle) && !structureClass
}

function updateTopicClass(
  before: SheetView,
  sheetFigure: SheetFigure,
  figure: TopicFigure,
  className: string,
  look: TopicLook,
): SheetView {
  // This has to come first: it may put the style of the level into the subtopic class, and the
  // look added at the end must go over it.
  let sheet = className === TopicClass.Subtopic ? dissolveLevels(before, sheetFigure, figure) : before
  // A color for each branch would hide the line color of the class.
  if (
    className === TopicClass.MainTopic &&
    look.style.lineColor &&
    sheetFigure.viewAttributes.multiBranchColors.length > 0
  ) {
    sheet = sheet.asMutable().attrs({ multiLineColors: 'none' }).commit()
  }
  const members = memberIdsOf(sheet, sheetFigure, 'topic', [className])
  sheet = resetElements(sheet, 'topic', members, 'style')
  // The members lose their extended style and structure only where the look brings a replacement.
  // Their style fields go in any case.
  if (!isEmpty(look.extendedStyle)) sheet = resetElements(sheet, 'topic', members, 'extendedStyle')
  if (look.structureClass) sheet = resetElements(sheet, 'topic', members, 'structureClass')
  return addLookToClass(sheet, className, look)
}

/** The styles of single levels would hide that of all subtopics: the topic's own level joins it, the others go. */
function dissolveLevels(before: SheetView, sheetFigure: SheetFigure, figure: TopicFigure): SheetView {
  const { levelClass, effectiveClass } = figure.modelAttributes
  // When the level is the class in effect, its style is part of what the topic looks like, and all
  // subtopics get it. With a level 3 font size of 9pt, the subtopic class has 9pt afterwards.
  const levelStyle = effectiveClass === levelClass ? classStyleOf(before, effectiveClass) : {}
  const mutation = mergeSheetClassStyles(before, { [TopicClass.Subtopic]: levelStyle }).asMutable()
  // Null removes the class style. The names come from the sheet before, so levels other than the
  // topic's own go as well.
  for (const name of before.styleClassNames.filter(isLevelClass)) mutation.styleFor(name, null)
  if (levelClass && sheetFigure.modelAttributes.skeletonStructures.has(levelClass)) {
    // Entries for classes that aren't levels, such as main topics, are kept. All levels lose
    // theirs, not just the level of the topic.
    const kept = Object.entries(structuresOf(before)).filter(([name]) => !isLevelClass(name))
    mutation.extensionBy(ExtensionProviders.SkeletonStructures, { content: Object.fromEntries(kept) })
  }
  return mutation.commit()
}

function addLookToClass(before: SheetView, className: string, look: TopicLook): SheetView {
  let sheet = addToClassStyle(before, className, look.style)
  if (!isEmpty(look.extendedStyle)) {
    // The function may be asked about other classes too, and has to hand those back as they are.
    // Empty values are left out on both sides, so a null in the look can't wipe out a value of the
    // class: {a: '5'} with {a: null} stays {a: '5'}.
    sheet = changeExtendedClassStyles(sheet, [className], (former, name) =>
      name === className ? { ...withoutEmptyValues(former), ...withoutEmptyValues(look.extendedStyle) } : former,
    )
  }
  if (!look.structureClass) return sheet
  // Read from the sheet as it is now, so that level entries removed earlier in the change don't
  // come back.
  const content = { ...structuresOf(sheet), [className]: look.structureClass }
  return sheet.asMutable().extensionBy(ExtensionProviders.SkeletonStructures, { content }).commit()
}

/** Where the whole sheet has a value for the same key, the class stops following it. */
function addToClassStyle(sheet: SheetView, className: string, style: StyleFields): SheetView {
  const global = classStyleOf(sheet, GlobalStyleClass)
  // With a line width of 1pt for the whole sheet and an own style of line width and fill color,
  // only the line width gets a switch. Keys without a switch give null and drop out.
  const switches = compactMap(Object.keys(style), key => (key in global ? globalStyleSwitchFor(key) : null))
  const flags = Object.fromEntries(switches.map(name => [name, true]))
  return mergeSheetClassStyles(sheet, { [className]: { ...style, ...flags } })
}

function resetMembers(sheet: SheetView, sheetFigure: SheetFigure, kind: StyledKind, className: string): SheetView {
  return resetElements(sheet, kind, memberIdsOf(sheet, sheetFigure, kind, [className]), 'style')
}

/**
 * Without the extension or a readable content the result is an empty object, so callers can spread
 * it or list its entries.
 */
function structuresOf(sheet: SheetView): JsonObject {
  return recordContentOf(sheet.extensionBy(ExtensionProviders.SkeletonStructures)) ?? {}
}

/**
 * Only null and the empty string count as empty; 0 and false are kept.
 */
function withoutEmptyValues(record: JsonObject): JsonObject {
  return Object.fromEntries(Object.entries(record).filter(([, value]) => value !== null && value !== ''))
}
