import type { OutlineNode } from '../../../src/editor/panels/outlineModel'
import type { Host } from '../host'
import { button, element } from '../shell/elements'
import { makePanel } from '../shell/sidePanel'

/** The shown sheet as an indented list; a row selects its topic. */
export function offerOutline({ editor, menus }: Host): void {
  const list = element('div', { className: 'list' })
  const panel = makePanel('Outline', isShowing => editor.send('ToggleOutline', { isShowing }), { changesMap: false })
  panel.content.append(list)
  menus.View.add(panel.menuItem)

  function rowOf({ id, title, level, numberingText, isFolded, task }: OutlineNode): HTMLElement {
    const box = task.taskAppearance && (task.isCompleted ? '☑' : '☐')
    const row = button('', () => editor.send('TapTopicInOutline', { id }), {
      value: id,
      style: `padding-left: ${9 + 16 * Math.min(level, 12)}px; font-weight: ${level === 0 ? 600 : 400}`,
    })
    // A title has its own direction, whatever stands around it.
    const parts = [box, numberingText, element('bdi', { textContent: title || '…' }), isFolded && '▸']
    row.append(...parts.flatMap(part => (part ? [' ', part] : [])).slice(1))
    return row
  }

  function markSelected(): void {
    const selected = new Set(editor.last('UpdateSelectedTopics')?.ids)
    for (const row of list.querySelectorAll('button')) row.ariaCurrent = String(selected.has(row.value))
  }

  editor.on('UpdateOutlineModel', ({ nodes }) => {
    list.replaceChildren(...nodes.flat().map(rowOf))
    markSelected()
  })
  editor.on('UpdateSelectedTopics', markSelected)
}
