import { drawnTextOf } from '../../src/toolkit/text/drawnText'
import type { Host } from './host'
import { askDialog } from './shell/dialogs'
import { element, place } from './shell/elements'

/** The list of sheets below the map, and what can be done with the shown one. */
export function offerSheets({ editor, menus, document }: Host): void {
  let sheets: readonly { readonly id: string; readonly title: string }[] = []
  /** The page shows a new sheet before it sends the list that has it. */
  let id = ''
  const list = element('select', { id: 'sheets', ariaLabel: 'Sheet' })
  place('sheet-tools').append(list)

  function show(next = sheets): void {
    sheets = next
    list.replaceChildren(
      ...sheets.map(sheet => new Option(drawnTextOf(sheet.title, 100), sheet.id, false, sheet.id === id)),
    )
  }
  editor.on('InitSheets', show)
  editor.on('UpdateContentJson', pushed => show(pushed.sheets))
  editor.on('UpdateSheetId', shown => {
    id = shown.id
    show()
  })
  list.onchange = () => {
    editor.sendAny('FinishEditingTitle')
    editor.send('SwitchSheet', { id: list.value })
    editor.frame.focus()
  }

  /** Its central topic is selected: what is typed first becomes its title. */
  async function create(): Promise<void> {
    editor.send('CreateSheet', { title: `Map ${sheets.length + 1}` })
    const created: { readonly rootTopic: { readonly id: string } } = JSON.parse((await document.settled()).content).at(
      -1,
    )
    editor.send('SelectTopic', { id: created.rootTopic.id })
    editor.frame.focus()
  }

  async function rename(): Promise<void> {
    const title = await askDialog('Name of the sheet', sheets.find(sheet => sheet.id === id)?.title)
    if (title) editor.send('RenameSheet', { id, title })
  }
  const previous = () => sheets[sheets.findIndex(sheet => sheet.id === id) - 1]
  menus.Map.add(
    { label: 'New sheet', run: create },
    { label: 'Rename sheet…', run: rename },
    { label: 'Duplicate sheet', run: () => editor.send('DuplicateSheet', { id }) },
    {
      label: 'Move sheet up',
      isEnabled: () => previous() !== undefined,
      run: () => editor.sendAny('MoveSheet', { id, before: previous()?.id }),
    },
    { label: 'Delete sheet', isEnabled: () => sheets.length > 1, run: () => editor.send('DeleteSheet', { id }) },
  )
}
