/*
 * Keeps a side panel's list of buttons in step with the outline messages of the editor. Each model
 * update turns the nodes into rows, patches the list and then marks the selected topics; a
 * selection message only marks. `rows` and `marked` carry the state from one message to the next,
 * and a row is reused as long as what it was made of stays the same.
 */
import type { OutlineNode } from '../../../src/editor/panels/outlineModel'
import type { Host } from '../host'
import { keepPlaceIn } from '../input/focusBesideMap'
import { selectedTopicIds } from '../selection'
import { button, element } from '../shell/elements'
import { makePanel } from '../shell/sidePanel'

/** A row, and the texts that it was made of. */
interface Row {
  readonly element: HTMLElement
  readonly made: string
}

/** The shown sheet as an indented list; a row selects its topic. */
export function offerOutline({ editor, menus }: Host): void {
  const list = element('div', { className: 'list' })
  const panel = makePanel('Outline', isShowing => editor.send('ToggleOutline', { isShowing }), { changesMap: false })
  panel.content.append(list)
  menus.View.add(panel.menuItem)
  let rows: ReadonlyMap<string, Row> = new Map()
  let marked: readonly HTMLElement[] = []

  function rowOf({ id, title, level, numberingText, isFolded, task }: OutlineNode): Row {
    const box = task.taskAppearance && (task.isCompleted ? '☑' : '☐')
    // Holds whatever the row displays, so comparing two strings tells whether the old element
    // still fits. A value that the row newly displays must go in here too, or a change of it would
    // leave the old row standing.
    const made = JSON.stringify([title, level, numberingText, isFolded, box])
    const known = rows.get(id)
    if (known?.made === made) return known
    // The indent stops growing at level 12: level 2 gives 9 + 32 = 41px, level 12 and deeper ones
    // 201px.
    const row = button('', () => editor.send('TapTopicInOutline', { id }), {
      style: `padding-left: ${9 + 16 * Math.min(level, 12)}px; font-weight: ${level === 0 ? 600 : 400}`,
    })
    // A title has its own direction, whatever stands around it.
    const parts = [box, numberingText, element('bdi', { textContent: title || '…' }), isFolded && '▸']
    row.append(...parts.flatMap(part => (part ? [' ', part] : [])).slice(1))
    return { element: row, made }
  }

  function markSelected(): void {
    for (const row of marked) row.ariaCurrent = null
    const ids = selectedTopicIds(editor)
    // A selected topic without a row is passed over.
    marked = ids.flatMap(id => rows.get(id)?.element ?? [])
    for (const row of marked) row.ariaCurrent = 'true'
  }

  editor.on('UpdateOutlineModel', ({ nodes }) => {
    // rowOf looks into the former map while the new one is built; the assignment comes only after
    // the last row.
    rows = new Map(nodes.flat().map(node => [node.id, rowOf(node)]))
    const elements = [...rows.values()].map(row => row.element)
    keepPlaceIn(list, () => showRows(list, elements))
    // A row that was made anew has no mark yet, even if its topic stayed selected.
    markSelected()
  })
  editor.on('UpdateSelectedTopics', markSelected)
}

/** Touches only the rows between the first and the last one that differ. */
function showRows(list: HTMLElement, rows: readonly HTMLElement[]): void {
  const shown = [...list.children]
  const shorter = Math.min(shown.length, rows.length)
  let before = 0
  while (before < shorter && shown[before] === rows[before]) before++
  let after = 0
  // The limit keeps a row from counting for both ends. From A B C D to A X C D, `before` is 1 and
  // `after` is 2: B goes, and X comes before C.
  while (after < shorter - before && shown.at(-1 - after) === rows.at(-1 - after)) after++
  for (const row of shown.slice(before, shown.length - after)) row.remove()
  // The first row of the unchanged end, which the removal has not touched. Without such an end it
  // is null, and insertBefore then appends.
  const next = shown[shown.length - after] ?? null
  for (const row of rows.slice(before, rows.length - after)) list.insertBefore(row, next)
}
