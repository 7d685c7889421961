/*
 * Adds decoration to a slide whose content boxes are already laid out. Each shape template and
 * each brick is matched to the slide's aspect ratio, turned into a box and inserted in front of
 * the existing boxes, where the lowest ones lie. Shapes can hang on the title, the content group,
 * single subtopics or a decor group, so these must already be in slide.boxes with their absolute
 * bounds set. finishLayout assigns slide.boxes anew, so decoration placed before it would be lost.
 */
import { compactMap } from '../../basics/existence'
import type { Point } from '../../basics/geometry/point'
import { centerOf, type Rect } from '../../basics/geometry/rect'
import type { Size } from '../../basics/geometry/size'
import type { SlideContent } from '../content/slideContent'
import type { BackgroundColorBrickBox, BackgroundShapeBox, Box, GroupBox } from '../records/box'
import {
  backgroundColorBrickBoxId,
  backgroundShapeBoxId,
  contentGroupBoxId,
  indicatorBoxId,
  subtopicListGroupBoxId,
  titleBoxId,
} from '../records/boxIds'
import { findBox, findBoxById, mapBoxes, updateAbsoluteBounds, zeroBounds } from '../records/boxTree'
import type {
  BackgroundColorBrick,
  BackgroundColorBrickStyle,
  BackgroundShapeStyle,
  BackgroundShapeTemplate,
  StylesByRatio,
} from '../records/decoration'
import { presentFields } from '../records/presentFields'
import type { SlideDraft } from '../records/slideDraft'
import { resolveViewportLength, slideSizeKeyOf } from '../records/slideGeometry'
import { svgIntrinsicSize } from '../text/svgMarkup'
import { halfFirstLineHeight } from './titles/titleGroup'

/** Puts the theme's shapes and bricks beneath the content of a slide; the last one placed lies lowest. */
export function placeBackgroundShapes(
  slide: SlideDraft,
  { subtopics, mainBranchIndex = 0 }: Pick<SlideContent, 'subtopics' | 'mainBranchIndex'>,
  disablesAnimations: boolean,
): void {
  // With a group count, the main branches take turns: for a count of 3, branch 4 uses group 1. A
  // count of 0 or none leaves the index as it is, which avoids a remainder by zero. A style
  // without a groupIndex suits whichever group is current.
  const groupCount = slide.backgroundShapeGroupCount
  const groupIndex = groupCount ? mainBranchIndex % groupCount : mainBranchIndex
  for (const template of slide.backgroundShapeTemplates ?? []) {
    const style = styleForAspectRatio(slide, template.styles)
    if (!style || (style.groupIndex ?? groupIndex) !== groupIndex) continue
    // The topic id is a parameter because one template may be drawn for several subtopics, and the
    // id of each box is built from both template and topic.
    const make = (topicId: string, position: Point) =>
      makeBackgroundShapeBox(topicId, template, position, style, disablesAnimations)
    placeShape(slide, subtopics, style, make)
  }
  // Bricks come after the shapes on purpose: each is put in front of everything already in
  // slide.boxes, so they end up beneath the shapes placed there.
  for (const brick of slide.backgroundColorBricks ?? []) {
    const style = styleForAspectRatio(slide, brick.styles)
    if (style) putLowest(slide, makeBackgroundColorBrickBox(slide, brick, style))
  }
}

/**
 * A size without a key of its own counts as 16:9. A 3:4 slide without a 3:4 style tries 9:16 and
 * then 16:9; other sizes go straight to 16:9. The result is undefined if that is absent too, and
 * callers then skip the decoration.
 */
export function styleForAspectRatio<Style>(slide: Size, styles: StylesByRatio<Style>): Style | undefined {
  const key = slideSizeKeyOf(slide) ?? '16:9'
  return styles[key] ?? (key === '3:4' ? styles['9:16'] : undefined) ?? styles['16:9']
}

function placeShape(
  slide: SlideDraft,
  subtopics: SlideContent['subtopics'],
  style: BackgroundShapeStyle,
  make: (topicId: string, position: Point) => BackgroundShapeBox,
): void {
  const { topicId } = slide
  const { referenceBoxRole, relativeIndex } = style.relativePosition ?? {}
  const size = svgIntrinsicSize(style.content)
  // Set only when the style translates both x and y. For subtopics and the decor group it replaces
  // the computed spot, while for the title and content group the translation is an offset from the
  // anchor.
  const fixed = fixedPositionOf(slide, style)
  const beside = ({ bounds }: Box) => fixed ?? { x: bounds.x, y: bounds.y + (bounds.height - size.height) / 2 }

  switch (referenceBoxRole) {
    case 'title':
    case 'contentGroup': {
      const id = referenceBoxRole === 'title' ? titleBoxId(topicId) : contentGroupBoxId(topicId)
      const reference = findBoxById(slide.boxes, id, 'group')
      if (reference) putLowest(slide, make(topicId, anchoredPosition(slide, style, reference.absBounds, size)))
      return
    }
    case 'subtopic': {
      const list = findBoxById(slide.boxes, subtopicListGroupBoxId(topicId), 'group')
      if (!list || relativeIndex === undefined) return
      // The shape recurs once per round of groups: with relativeIndex 1 and step 3 it serves
      // subtopics 1, 4 and 7. Without a group count the step is the number of subtopics, so just
      // the one at relativeIndex is served.
      const step = slide.backgroundShapeGroupCount || subtopics.length
      const entries = new Map(list.children.map(child => [child.id, child]))
      const served = subtopics.filter((_, index) => index >= relativeIndex && (index - relativeIndex) % step === 0)
      const shapes = compactMap(served, ({ id }) => {
        const title = entries.get(titleBoxId(id))
        if (!title) return null
        // It stands at the line that leads to the subtopic, or else at the first line of the title.
        const indicator = entries.get(indicatorBoxId(id))
        // The shape is centred on this height: an indicator at y 100 with height 2 gives level
        // 101, so a shape 40 high starts at y 81. These bounds and the new shape both belong to
        // the list's children, so no conversion is needed.
        const level = indicator ? centerOf(indicator.bounds).y : title.bounds.y + halfFirstLineHeight(title)
        return make(id, fixed ?? { x: title.bounds.x, y: level - size.height / 2 })
      })
      // Reversed so that the first subtopic's shape lies above those of later ones, the same
      // stacking that repeated calls of putLowest would give.
      putLowestIn(slide, list, shapes.reverse())
      return
    }
    case 'topicSecondaryContentDecorGroup': {
      const decor = findBox(slide.boxes, box => box.roles.includes(referenceBoxRole))
      if (decor?.contentType === 'group') putLowestIn(slide, decor, [make(topicId, beside(decor))])
      return
    }
    case undefined:
      // With nothing to refer to, a shape needs both translations, or it is left out.
      if (!fixed) return
      // Background shapes are appended to a separate list and keep the order of the templates,
      // whereas putLowest reverses it.
      if (style.elevation !== 'background') putLowest(slide, make(topicId, fixed))
      else slide.backgroundBoxes = [...slide.backgroundBoxes, ...updateAbsoluteBounds([make(topicId, fixed)])]
  }
}

function putLowest(slide: SlideDraft, box: Box): void {
  slide.boxes = [...updateAbsoluteBounds([box]), ...slide.boxes]
}

/**
 * The group is recognised by identity, so it must be the very object now in slide.boxes; a copy
 * would match nothing and the new boxes would be dropped. Its absolute bounds are passed on
 * because the new children are positioned relative to it.
 */
function putLowestIn(slide: SlideDraft, group: GroupBox, boxes: readonly Box[]): void {
  const children = [...updateAbsoluteBounds(boxes, group.absBounds), ...group.children]
  slide.boxes = mapBoxes(slide.boxes, box => (box === group ? { ...group, children } : box))
}

/**
 * A translation of 0 counts as given; only a missing coordinate yields null.
 */
function fixedPositionOf(slide: Size, { translate: { x, y } = {} }: BackgroundShapeStyle): Point | null {
  if (x === undefined || y === undefined) return null
  return { x: resolveViewportLength(x, slide), y: resolveViewportLength(y, slide) }
}

/** A shape is centred on a middle; at an edge of the reference, its top left corner lies on that edge. */
export function anchoredPosition(slide: Size, style: BackgroundShapeStyle, reference: Rect, shape: Size): Point {
  // For a reference at x 100 that is 300 wide and a shape 50 wide, left gives x 100, center 225
  // and right 400, so a shape at the right starts where the reference ends. The translation is
  // added afterwards, a missing coordinate counting as 0.
  const { x = 'left', y = 'middle' } = style.relativePosition?.referenceAnchor ?? {}
  const dx = { left: 0, center: (reference.width - shape.width) / 2, right: reference.width }[x]
  const dy = { top: 0, middle: (reference.height - shape.height) / 2, bottom: reference.height }[y]
  return {
    x: reference.x + dx + resolveViewportLength(style.translate?.x ?? 0, slide),
    y: reference.y + dy + resolveViewportLength(style.translate?.y ?? 0, slide),
  }
}

/**
 * The bounds stay at the origin with the intrinsic size of the SVG, and the position is found in
 * the transform alone. Code that needs to know where the shape stands must not rely on the bounds.
 * Positions are worked out from the unscaled size.
 */
export function makeBackgroundShapeBox(
  topicId: string,
  template: BackgroundShapeTemplate,
  position: Point,
  style: BackgroundShapeStyle,
  disablesAnimations: boolean,
): BackgroundShapeBox {
  const { content, clipPath, relativePosition, opacity, fillColor, strokeColor, scale = 1, rotate = 0 } = style
  return presentFields<BackgroundShapeBox>({
    id: backgroundShapeBoxId(template.id, topicId),
    roles: ['backgroundShape'],
    contentType: 'background-shape',
    bounds: { x: 0, y: 0, ...svgIntrinsicSize(content) },
    absBounds: zeroBounds(),
    shapeId: template.id,
    content,
    clipPath,
    relativePosition,
    opacity,
    fillColor,
    strokeColor,
    privilegedAnimation: disablesAnimations ? undefined : style.privilegedAnimation,
    transform: [{ scale }, { rotate }, { translate: position }],
  })
}

/**
 * Offset and size are shares of the slide: on a slide of 1280 by 720, an offset of 0.5 and 0 with
 * a size of 0.5 and 1 covers the right half, from x 640. Without either, the brick fills the
 * slide.
 */
export function makeBackgroundColorBrickBox(
  { width, height }: Size,
  { id, relativePosition, elevation, transitionEasing }: BackgroundColorBrick,
  { offsetRatio: offset = { x: 0, y: 0 }, sizeRatio: size = { width: 1, height: 1 }, color }: BackgroundColorBrickStyle,
): BackgroundColorBrickBox {
  return presentFields<BackgroundColorBrickBox>({
    id: backgroundColorBrickBoxId(id),
    roles: ['backgroundColorBrick'],
    contentType: 'background-color-brick',
    bounds: { x: width * offset.x, y: height * offset.y, width: width * size.width, height: height * size.height },
    absBounds: zeroBounds(),
    color,
    relativePosition,
    elevation,
    transitionEasing,
  })
}
