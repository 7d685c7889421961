import { type Point, zeroPoint } from '../../basics/geometry/point'
import type { Rect } from '../../basics/geometry/rect'
import type { Box, BoxContentType, BoxId, BoxOfType } from './box'

// A tree is a list of boxes, and the children of a group are its subtree.

/** Depth first, a group before its children. A visit that answers true ends the walk, which then answers true. */
export function walkBoxes(boxes: readonly Box[], visit: (box: Box) => unknown): boolean {
  return boxes.some(box => visit(box) === true || (box.contentType === 'group' && walkBoxes(box.children, visit)))
}

export function findBox<Found extends Box>(boxes: readonly Box[], test: (box: Box) => box is Found): Found | null
export function findBox(boxes: readonly Box[], test: (box: Box) => boolean): Box | null
export function findBox(boxes: readonly Box[], test: (box: Box) => boolean): Box | null {
  let found: Box | null = null
  walkBoxes(boxes, box => {
    if (test(box)) found = box
    return found !== null
  })
  return found
}

export function filterBoxes<Found extends Box>(boxes: readonly Box[], test: (box: Box) => box is Found): Found[]
export function filterBoxes(boxes: readonly Box[], test: (box: Box) => boolean): Box[]
export function filterBoxes(boxes: readonly Box[], test: (box: Box) => boolean): Box[] {
  const found: Box[] = []
  walkBoxes(boxes, box => test(box) && found.push(box))
  return found
}

/** Null also when the box has another content type than the one asked for. */
export function findBoxById<Type extends BoxContentType>(
  boxes: readonly Box[],
  id: BoxId,
  type: Type,
): BoxOfType<Type> | null
export function findBoxById(boxes: readonly Box[], id: BoxId): Box | null
export function findBoxById(boxes: readonly Box[], id: BoxId, type?: BoxContentType): Box | null {
  const box = findBox(boxes, candidate => candidate.id === id)
  return type === undefined || box?.contentType === type ? box : null
}

export function requireBox<Found extends Box>(box: Found | null | undefined): Found {
  if (!box) throw new Error('Box is null or undefined')
  return box
}

/** Children first: `transform` sees a group with its new children. What doesn't change is shared with the old tree. */
export function mapBoxes(boxes: readonly Box[], transform: (box: Box) => Box): readonly Box[] {
  const mapped = boxes.map(box => {
    if (box.contentType !== 'group') return transform(box)
    const children = mapBoxes(box.children, transform)
    return transform(children === box.children ? box : { ...box, children })
  })
  return mapped.every((box, index) => box === boxes[index]) ? boxes : mapped
}

/** The tree with every box's `absBounds` worked out from its `bounds`. */
export function updateAbsoluteBounds(boxes: readonly Box[], origin: Point = zeroPoint): Box[] {
  return boxes.map(box => {
    const absBounds = { ...box.bounds, x: box.bounds.x + origin.x, y: box.bounds.y + origin.y }
    return box.contentType === 'group'
      ? { ...box, absBounds, children: updateAbsoluteBounds(box.children, absBounds) }
      : { ...box, absBounds }
  })
}

export function zeroBounds(): Rect {
  return { x: 0, y: 0, width: 0, height: 0 }
}
