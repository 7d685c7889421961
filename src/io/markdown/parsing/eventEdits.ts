import { EditMap } from 'micromark-util-edit-map'

/**
 * Whenever a nested list or a quote ends, the parser edits the end of the list of all that it has read. Its own way
 * copies the whole list each time, which takes many seconds for an outline of some thousand items. This one leaves what
 * stands before the first edit where it is, and has the same result.
 *
 * The parser has no option for it, so its own class gets the method. The package must be the very copy that the parser
 * uses: with another one such outlines are slow again.
 */
export function editInPlace(): void {
  EditMap.prototype.consume = function (events) {
    const edits = this.map.sort(([a], [b]) => a - b)
    const [first] = edits
    if (!first) return
    const tail = events.splice(first[0])
    let next = 0
    for (const [at, removed, added] of edits) {
      for (const event of tail.slice(next, at - first[0])) events.push(event)
      for (const event of added) events.push(event)
      next = at - first[0] + removed
    }
    for (const event of tail.slice(next)) events.push(event)
    this.map.length = 0
    this.index.clear()
  }
}
