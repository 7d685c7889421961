/*
 * Builds boxes, slides and transitions for tests from defaults that the last argument overrides
 * field by field, so a test names just what matters to it.
 */
import type { Box, BoxContentType, BoxOfType } from '../../slides/records/box'
import { updateAbsoluteBounds } from '../../slides/records/boxTree'
import type { Slide } from '../../slides/records/slide'
import type { Transition } from '../deck/transition'

export function boxOf<Type extends BoxContentType>(
  contentType: Type,
  id: string,
  [x, y, width, height]: readonly [number, number, number, number],
  more: Partial<BoxOfType<Type>> = {},
): BoxOfType<Type> {
  const bounds = { x, y, width, height }
  // The cast is needed because the defaults don't cover the fields that a content type may
  // require.
  return { contentType, id, roles: [], bounds, absBounds: bounds, ...more } as unknown as BoxOfType<Type>
}

export function slideOf(boxes: readonly Box[], more: Partial<Slide> = {}): Slide {
  // Boxes given in `more` replace the list computed here, so their absolute bounds are used as
  // they come.
  return {
    type: 'list',
    layout: 'bullet-list',
    topicId: 'topic',
    parentTopicId: null,
    subtopics: [],
    topicLevel: 'mainTopic',
    width: 1600,
    height: 900,
    boxes: updateAbsoluteBounds(boxes),
    backgroundBoxes: [],
    ...more,
  }
}

export function transitionOf(
  sourceSlide: Slide | null,
  targetSlide: Slide | null,
  more: Partial<Transition> = {},
): Transition {
  return { effect: 'none', duration: 0, baseDuration: 20, sourceSlide, targetSlide, ...more }
}
