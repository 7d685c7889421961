import { placeBackgroundShapes } from '../../boxes/backgroundShapes'
import type { SlideContent } from '../../content/slideContent'
import type { BackgroundShapeBox, Box, BoxId } from '../../records/box'
import { backgroundShapeBoxId, subtopicListGroupBoxId, titleBoxId } from '../../records/boxIds'
import { filterBoxes, findBoxById, requireBox } from '../../records/boxTree'
import type { RelativePosition } from '../../records/decoration'
import type { Slide } from '../../records/slide'
import type { LayoutOptions } from '../../records/slideAlias'
import { addMultistepBox, type BoxChange, changeBoxes, markBoxPending, type SlideDraft } from '../../records/slideDraft'
import type { PresentationalStep } from '../layoutEntry'
import { canScroll, type OffsetRule, scrollGroupToBox } from './scrolling'

/** Gives the id of one of a topic's boxes. */
export type BoxIdOf = (topicId: string) => BoxId

/** How a variant shows the progress of a talk through its list. The steps run in the order of the fields. */
export interface ListPresentation {
  /** The boxes of a subtopic, which are pending until the talk reaches it. */
  readonly subtopicBoxIds: readonly BoxIdOf[]
  readonly emphasize?: ListStep
  readonly scrolling?: {
    readonly offsetRule: OffsetRule
    /** The subtopic to scroll to; the current one by default. */
    readonly anchorOf?: (current: number) => number
    /** Never scrolls through its subtopics on one slide. */
    readonly isSingleStep?: boolean
  }
  /** Runs when the theme's shapes are placed. */
  readonly updateBackgroundShapes?: ListStep
  readonly addAnimations: ListStep
}

export type ListStep = (slide: SlideDraft, content: SlideContent, progress: ListProgress) => void

export interface ListProgress {
  /** The index of the last subtopic that shows; the number of subtopics once all have been revealed. */
  readonly visible: number
  /** The index of the subtopic being presented. */
  readonly current: number
  /** The subtopic that this slide is the first to show. */
  readonly revealedId: string | null
}

export function listProgressOf({ subtopics }: SlideContent, options: LayoutOptions = {}): ListProgress {
  const { numberOfVisibleTopics: visible = 0, numberOfVisitedTopics = 0 } = options
  const revealedId = subtopics[visible]?.id ?? null
  return { visible, current: revealedId === null ? numberOfVisitedTopics : visible, revealedId }
}

export function listPresenter(presentation: ListPresentation): PresentationalStep {
  const { subtopicBoxIds, emphasize, scrolling, updateBackgroundShapes, addAnimations } = presentation
  return (slide, content, disablesAnimations, options) => {
    const progress = listProgressOf(content, options)
    const pending = content.subtopics.slice(progress.visible + 1)
    markBoxPending(slide, ...pending.flatMap(({ id }) => subtopicBoxIds.map(idOf => idOf(id))))
    emphasize?.(slide, content, progress)
    if (scrolling) {
      const list = requireBox(findBoxById(slide.boxes, subtopicListGroupBoxId(slide.topicId), 'group'))
      if (options?.inSlideScroll && !scrolling.isSingleStep && canScroll(list)) addMultistepBox(slide, list.id)
      const anchor = content.subtopics[scrolling.anchorOf?.(progress.current) ?? progress.current]
      if (anchor) scrollGroupToBox(slide, list.id, titleBoxId(anchor.id), scrolling.offsetRule)
    }
    placeBackgroundShapes(slide, content, disablesAnimations)
    updateBackgroundShapes?.(slide, content, progress)
    addAnimations(slide, content, progress)
  }
}

/** Which boxes take the colours of the theme's shapes, and in which of their two paints. */
export interface Tinting {
  /** Take the colour of the shape at the title. */
  readonly strokesOfTitle?: readonly BoxId[]
  readonly fillsOfTitle?: readonly BoxId[]
  /** Takes the colour of its subtopic's shape, else of the shape at the title. */
  readonly strokeOfSubtopic?: BoxIdOf
  readonly fillOfSubtopic?: BoxIdOf
}

/** Shows the subtopics' shapes up to an index, hides the later ones, and colours the lines that belong to them. */
export function updateListBackgroundShapes(
  slide: SlideDraft,
  { subtopics }: SlideContent,
  lastShown: number,
  { strokesOfTitle = [], fillsOfTitle = [], strokeOfSubtopic, fillOfSubtopic }: Tinting = {},
): void {
  const changes: [BoxId, BoxChange][] = []
  const titleColor = shapesAnchoredTo('title', slide)[0]?.fillColor
  if (titleColor) {
    for (const id of strokesOfTitle) changes.push([id, { strokeColor: titleColor }])
    for (const id of fillsOfTitle) changes.push([id, { fillColor: titleColor }])
  }
  const shapesById = subtopicShapesOf(slide)
  for (const [index, { id }] of subtopics.entries()) {
    const shapes = shapesById.get(id) ?? []
    for (const shape of shapes) changes.push([shape.id, { opacity: index <= lastShown ? 1 : 0 }])
    const color = shapes[0]?.fillColor ?? titleColor
    if (color && strokeOfSubtopic) changes.push([strokeOfSubtopic(id), { strokeColor: color }])
    if (color && fillOfSubtopic) changes.push([fillOfSubtopic(id), { fillColor: color }])
  }
  changeBoxes(slide, changes)
}

/** For lists without lines to colour. */
export const updateSubtopicBackgroundShapes: ListStep = (slide, content, { current }) =>
  updateListBackgroundShapes(slide, content, current)

function shapesAnchoredTo(role: RelativePosition['referenceBoxRole'], slide: Slide): BackgroundShapeBox[] {
  return filterBoxes(
    slide.boxes,
    (box): box is BackgroundShapeBox =>
      box.contentType === 'background-shape' && box.relativePosition?.referenceBoxRole === role,
  )
}

/** By the whole id of their subtopic. */
function subtopicShapesOf(slide: Slide): Map<string, BackgroundShapeBox[]> {
  const shapesById = new Map<string, BackgroundShapeBox[]>()
  for (const shape of shapesAnchoredTo('subtopic', slide)) {
    const topicId = shape.id.slice(backgroundShapeBoxId(shape.shapeId, '').length)
    shapesById.set(topicId, [...(shapesById.get(topicId) ?? []), shape])
  }
  return shapesById
}

/** The boxes of the subtopic that a slide reveals. */
export interface RevealedSubtopic {
  readonly title: Box
  readonly shape: Box | undefined
  find(idOf: BoxIdOf): Box | null
}

export function revealedSubtopicOf(slide: Slide, { revealedId }: ListProgress): RevealedSubtopic | null {
  if (revealedId === null) return null
  const find = (idOf: BoxIdOf) => findBoxById(slide.boxes, idOf(revealedId))
  return { title: requireBox(find(titleBoxId)), shape: subtopicShapesOf(slide).get(revealedId)?.[0], find }
}
