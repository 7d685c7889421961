/*
 * Turns paragraphs that stand for list items into nested lists, in place. `open` holds the lists
 * from the outermost to the innermost; each item cuts that path back, then joins its last list or
 * opens another.
 */
import { isNumberedOfficeItem, OfficeListSign, officeListLevelOf } from '../../../toolkit/copiedHTML/officeLists'

const MOST_LEVELS = 9

/** Makes lists of the paragraphs that stand for their items. */
export function makeListsOfOfficeItems(container: Element): void {
  /** Each stands in the last item of the one before. */
  let open: { readonly level: number; readonly list: Element }[] = []
  for (const paragraph of container.querySelectorAll('p')) {
    const level = officeListLevelOf(paragraph)
    if (level === null) continue
    const tag = isNumberedOfficeItem(paragraph) ? 'ol' : 'ul'
    // Earlier items have left their paragraphs, so the outermost list stands right before an item
    // that goes on with it.
    const isNext = paragraph.previousElementSibling === open[0]?.list
    // With levels 1, 2 and 3 open, an item of level 2 keeps 1 and 2, or only 1 if its tag differs.
    open = isNext
      ? open.filter(({ level: other, list }) => other < level || (other === level && list.localName === tag))
      : []
    const last = open.at(-1)
    let list = last?.list
    if (!last || !list || (last.level < level && open.length < MOST_LEVELS)) {
      list = container.ownerDocument.createElement(tag)
      // A list may go on behind a paragraph.
      const [number] = /\d+(?=\D*$)/.exec(paragraph.querySelector(OfficeListSign)?.textContent ?? '') ?? []
      // From "1.2." this is 2.
      if (number) list.setAttribute('start', number)
      if (last) last.list.lastElementChild?.append(list)
      else paragraph.before(list)
      open.push({ level, list })
    }
    for (const sign of paragraph.querySelectorAll(OfficeListSign)) sign.remove()
    const item = container.ownerDocument.createElement('li')
    item.append(...paragraph.childNodes)
    list.append(item)
    paragraph.remove()
  }
}
