import { isStructurallyEqual } from '../../basics/equality'
import type { ContentEdit } from '../binding/contentEdit'
import { listAt, type SharedElement } from '../binding/elements'
import type { MainDocument } from '../binding/mainDocument'
import { rangeText, readRange } from '../binding/repairs'
import { isSharedMap } from '../binding/sharedJson'

// A boundary or summary names the topics that it spans by their places in the list. Whoever takes topics away or brings
// them back knows nothing of the ranges that others have drawn since: theirs would come to stand around other topics.

/** What each boundary and summary spans, by its id. */
export type Spans = ReadonlyMap<string, { readonly range: unknown; readonly topics: readonly unknown[] }>

export function readSpans(main: MainDocument): Spans {
  const ranged = main.elements().filter(({ slot }) => slot === 'boundaries' || slot === 'summaries')
  return new Map(
    ranged.map(element => [element.id, { range: element.node.get('range'), topics: topicsUnder(main, element) }]),
  )
}

/** What the ranges must become that the edit since then has not written. */
export function rangesAfterEdit(main: MainDocument, spans: Spans): ContentEdit['values'] {
  return [...spans].flatMap(([id, { range, topics }]) => {
    const element = main.index().get(id)
    if (!element || element.node.get('range') !== range) return []
    if (isStructurallyEqual(topicsUnder(main, element), topics)) return []
    const children = childrenBeside(main, element)
    const places = topics.map(topic => children.indexOf(topic)).filter(place => place >= 0)
    if (places.length === 0) return []
    return [{ id, path: ['range'], before: range, after: rangeText(Math.min(...places), Math.max(...places)) }]
  })
}

/** None for a boundary around its parent itself. */
function topicsUnder(main: MainDocument, element: SharedElement): readonly unknown[] {
  const range = readRange(element.node.get('range'))
  return range ? childrenBeside(main, element).slice(Math.min(...range), Math.max(...range) + 1) : []
}

function childrenBeside({ shared }: MainDocument, { parent }: SharedElement): readonly unknown[] {
  const children = listAt(shared, { parent, slot: 'attached' })?.toArray() ?? []
  return children.map(child => (isSharedMap(child) ? child.get('id') : null))
}
