import { type Point, pointOf, translate } from '../../../basics/geometry/point'
import { centerOf, isPointInside } from '../../../basics/geometry/rect'
import { vectorFor } from '../../../basics/geometry/vector'
import { MOST_NEW_TOPICS, type TopicBuilder } from '../../../document/commands/builders/topicBuilder'
import type { SheetView } from '../../../document/views/sheetView'
import { TopicType } from '../../../document/vocabulary/topicType'
import type { EditContext } from '../../../editing/context/editContext'
import { topicOf } from '../../../editing/context/sheetChanges'
import { addChildTopics, addTopicsToZone } from '../../../editing/topics/insertedTopics'
import type { SheetFigure } from '../../../layout/figures/sheetFigure'
import { absoluteContentBoundsOfFigure } from '../../../layout/queries/figureBounds'
import { countLines } from '../formats/outline'
import type { CreateTopics, PastedTopics, PasteOptions, PasteStrategy } from './pasteStrategy'

// Where pasted things go. Targets that no longer exist are passed over.

/** Answers how new topics get into the sheet, or null for a target that takes none. */
export type PlaceForTopics = (targetId: string, sheet: SheetView) => ((pasted: PastedTopics) => SheetView) | null

/** Without a place for new topics, none are made. */
export function applyPasteStrategyToTopics(
  start: EditContext,
  strategy: PasteStrategy,
  targetIds: readonly string[],
  placeFor?: PlaceForTopics,
): Promise<EditContext> {
  const { apply, mutate, create } = strategy
  return betweenFirstAndLastStep(start, strategy, async context => {
    if (apply) return apply(context, targetIds)
    if (!mutate) return create && placeFor ? addPastedTopics(context, targetIds, create, placeFor) : context
    let { sheet } = context
    for (const id of targetIds) {
      const target = topicOf(sheet, id)
      if (target) sheet = await mutate(target)
    }
    return sheet === context.sheet ? context : { ...context, sheet }
  })
}

async function betweenFirstAndLastStep(
  start: EditContext,
  { initialize, finalize }: PasteStrategy,
  paste: (context: EditContext) => Promise<EditContext>,
): Promise<EditContext> {
  const pasted = await paste((await initialize?.(start)) ?? start)
  return (await finalize?.(pasted)) ?? pasted
}

/** Pictures are changed, and nothing is added. */
export async function applyPasteStrategyToImages(
  context: EditContext,
  strategy: PasteStrategy,
  topicIds: readonly string[],
): Promise<EditContext> {
  const result = await applyPasteStrategyToTopics(context, strategy, topicIds)
  return strategy.apply ? result : { ...result, pointerTarget: null }
}

/**
 * Each target gets topics of its own. If they were too many for a page, only the first one does: to copy a whole map and
 * paste it into each of its topics would let it grow with the square of its size.
 */
export async function addPastedTopics(
  context: EditContext,
  targetIds: readonly string[],
  create: CreateTopics,
  placeFor: PlaceForTopics,
): Promise<EditContext> {
  let { sheet } = context
  const added: (readonly TopicBuilder[])[] = []
  for (const id of targetIds) {
    const add = placeFor(id, sheet)
    if (!add) continue
    const pasted = await create()
    if (pasted.topics.length === 0) continue
    sheet = add(pasted)
    added.push(pasted.topics)
    if (added.length > 1) continue
    const countOfLines = countLines(pasted.topics.map(({ patch }) => patch))
    if (countOfLines * targetIds.length > MOST_NEW_TOPICS) break
  }
  return withPastedTopics(context, sheet, added.flat())
}

/** Callouts take no children. Sheets that come with the topics join the workbook. */
export function placeAmongChildren(sheetFigure: SheetFigure | null | undefined): PlaceForTopics {
  return (id, sheet) => {
    const target = topicOf(sheet, id)
    if (!target || target.topicType === TopicType.Callout) return null
    return pasted => withSheetsOf(pasted, addChildTopics(target, pasted, sheetFigure))
  }
}

function withSheetsOf({ sheets = [] }: PastedTopics, sheet: SheetView): SheetView {
  if (sheets.length === 0) return sheet
  const document = sheet.ownerDocument.asMutable().addSheets(sheets).commit()
  return document.sheets.find(({ id }) => id === sheet.id) ?? sheet
}

/** How far apart topics without a position of their own land, to the right and down. */
const PastedTopicStagger = 20

/** The first topic lands on the point, and the others keep their distances from it. */
export function pasteAsFloatingTopicsAt(
  start: EditContext,
  strategy: PasteStrategy,
  point: Point,
): Promise<EditContext> {
  return betweenFirstAndLastStep(start, strategy, async context => {
    const pasted = await strategy.create?.()
    const first = pasted?.topics[0]
    if (!pasted || !first) return context
    const positionOf = (topic: TopicBuilder, index: number) =>
      topic.patch.position ?? { x: index * PastedTopicStagger, y: index * PastedTopicStagger }
    const offset = vectorFor(point, positionOf(first, 0))
    const sheet = addFloating(context.sheet, pasted, (topic, index) => translate(positionOf(topic, index), offset))
    return withPastedTopics(context, sheet, pasted.topics)
  })
}

/** New topics float in each zone: where the person pointed, if that is inside it, and else in its middle. */
export function applyPasteStrategyToZones(
  start: EditContext,
  strategy: PasteStrategy,
  zoneIds: readonly string[],
  { sheetFigure, location }: PasteOptions & { readonly sheetFigure: SheetFigure },
): Promise<EditContext> {
  const { apply, create } = strategy
  const pointedZoneId = start.pointerTarget?.kind === 'zone-body' ? start.pointerTarget.id : null
  const pointed = location && Number.isFinite(location.x) && Number.isFinite(location.y) ? location : null
  const placeFor: PlaceForTopics = (id, sheet) => {
    const figure = sheetFigure.zoneFigureByZoneId.get(id)
    if (!figure || !sheet.query({ id })) return null
    const bounds = absoluteContentBoundsOfFigure(figure)
    const point = pointed && (id === pointedZoneId || isPointInside(pointed, bounds)) ? pointed : centerOf(bounds)
    return pasted => {
      const topicIds = pasted.topics.map(topic => topic.id)
      const floating = addFloating(sheet, pasted, () => point)
      return addTopicsToZone(floating, id, topicIds, sheetFigure)
    }
  }
  return betweenFirstAndLastStep(start, strategy, async context => {
    if (apply) return apply(context, zoneIds)
    return create ? addPastedTopics(context, zoneIds, create, placeFor) : context
  })
}

/** Floating topics have no siblings to be numbered among. */
function addFloating(
  sheet: SheetView,
  pasted: PastedTopics,
  positionOf: (topic: TopicBuilder, index: number) => Point,
): SheetView {
  for (const [index, topic] of pasted.topics.entries()) {
    const position = pointOf(positionOf(topic, index))
    topic.attrs({ position, numberingPattern: null, numberingTiered: null, numberingFixedIndex: null })
  }
  return sheet.rootTopic.asMutable().addDetachedChildren(pasted).commit().ownerSheet
}

/** The new topics are selected. Without any, nothing has changed. */
export function withPastedTopics(context: EditContext, sheet: SheetView, added: readonly TopicBuilder[]): EditContext {
  if (added.length === 0) return context
  return { ...context, sheet, selection: { kind: 'topics', topics: added.map(({ id }) => id) }, pointerTarget: null }
}
