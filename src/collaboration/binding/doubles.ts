import { type ElementIndex, insertElement, ownJsonOf, removeElement, type SharedElement, sheetOf } from './elements'
import type { MainDocument } from './mainDocument'
import { isSharedMap, type SharedMap } from './sharedJson'

/**
 * Two people who move one element at the same time make two copies of it. The first stays, and gets what only the others
 * hold. Every page that sees them does the same. Answers the copies that went.
 */
export function removeDoubles(main: MainDocument): readonly SharedElement[] {
  if (main.index().size === main.elements().length) return []
  const kept: ElementIndex<SharedMap> = new Map()
  const doubles: SharedElement[] = []
  const going = new Set<SharedElement>()
  for (const element of main.elements()) {
    const { id, parent, slot } = element
    const first = kept.get(id)
    const goesWithParent = parent !== null && going.has(parent)
    const isDouble = first && !goesWithParent && slot !== 'rootTopic' && areCopies(first, element)
    if (isDouble) doubles.push(element)
    if (isDouble || goesWithParent) going.add(element)
    else if (!first) kept.set(id, element)
  }
  for (const { id, parent, slot, node } of going) {
    const keptParent = parent && kept.get(parent.id)
    if (keptParent && !kept.has(id))
      insertElement(main.shared, kept, { parent: keptParent, slot }, ownJsonOf(main.jsonOf(node)))
  }
  for (const double of doubles) removeElement(main.shared, double)
  return doubles
}

/** Others with one id are stored so, as the topics of a sheet that was copied with their ids: all of them stay. */
function areCopies(one: SharedElement, other: SharedElement): boolean {
  const [sheet, otherSheet] = [sheetOf(one), sheetOf(other)]
  const isSameSheet = sheet.id === otherSheet.id && rootIdOf(sheet) === rootIdOf(otherSheet)
  return isSameSheet && authorOf(one.node) !== authorOf(other.node)
}

const authorOf = (node: SharedMap) => node._item?.id.client

function rootIdOf({ node }: SharedElement): unknown {
  const root = node.get('rootTopic')
  return isSharedMap(root) ? root.get('id') : null
}
