import type { PickerGroup } from '../../../src/themes/pictures/markers'
import { hasSelectedTopics } from '../actions'
import type { Host } from '../host'
import { chooseFile } from '../shell/dialogs'
import { button, element } from '../shell/elements'
import type { MenuItem } from '../shell/menus'
import { guarded, say } from '../shell/messages'
import { makePanel } from '../shell/sidePanel'

/** Markers, stickers, and pictures and attachments from files. */
export function offerPictures(host: Host): void {
  const { editor, menus, document } = host
  const isEnabled = () => hasSelectedTopics(host)

  async function insertPicture(): Promise<void> {
    const file = await chooseFile('image/*')
    if (file) await setPicture(host, file, file.name)
  }

  async function attachFile(): Promise<void> {
    const file = await chooseFile()
    if (!file) return
    const resourcePath = await document.addFile(file, extensionOf(file.name))
    editor.send('ChangeAttachment', { files: [{ fileName: file.name, resourcePath }] })
  }

  menus.Insert.add(
    offerMarkers(host),
    offerStickers(host),
    { label: 'Picture…', isEnabled, run: insertPicture },
    { label: 'Attachment…', isEnabled, run: attachFile },
  )
}

function offerMarkers(host: Host): MenuItem {
  const { editor } = host
  const panel = makePanel('Markers', isShowing => {
    if (isShowing) editor.send('FetchMosspoolOrFernwing', { kind: 'marker' })
    editor.send('ToggleMarkerPanel', { isShowing })
  })
  const isSet = (markerId: string) => editor.last('UpdateMarkers')?.markers.includes(markerId) ?? false
  function toggle({ id: markerId }: { readonly id: string }): void {
    if (hasSelectedTopics(host)) editor.send(isSet(markerId) ? 'RemoveMarker' : 'AddMarker', { markerId })
    else say('Select a topic first.')
  }
  // The page sends them once, perhaps for the outline.
  editor.on('InitFernwing', ({ marker }) => marker && panel.content.replaceChildren(...tilesOf(marker, 34, toggle)))
  editor.on('UpdateMarkers', () => {
    for (const tile of panel.content.querySelectorAll('button')) tile.ariaPressed = String(isSet(tile.title))
  })
  return panel.menuItem
}

function offerStickers(host: Host): MenuItem {
  const { editor } = host
  const choose = guarded(async ({ resource }: { readonly resource: string }) => {
    if (!hasSelectedTopics(host)) return say('Select a topic first.')
    await setPicture(host, await (await fetch(`/fernwing/${resource}`)).blob(), resource)
  })
  const panel = makePanel('Stickers', isShown => isShown && editor.send('FetchMosspoolOrFernwing', { kind: 'sticker' }))
  editor.on('InitFernwing', ({ sticker }) => sticker && panel.content.replaceChildren(...tilesOf(sticker, 64, choose)))
  return panel.menuItem
}

/** The picture is stored with the map, which shows it anywhere. */
async function setPicture({ editor, document }: Host, bytes: Blob, name: string): Promise<void> {
  editor.send('ChangeImage', { value: `zuq:${await document.addFile(bytes, extensionOf(name))}` })
}

const extensionOf = (name: string) => /\.[a-z0-9]{1,10}$/i.exec(name)?.[0].toLowerCase() ?? ''

function tilesOf(groups: readonly PickerGroup[], width: number, choose: (item: PickerGroup['items'][number]) => void) {
  const tileOf = (item: PickerGroup['items'][number]) =>
    button(element('img', { src: `/fernwing/${item.resource}`, alt: item.id }), () => choose(item), { title: item.id })
  return groups.flatMap(({ name, items }) => [
    element('h3', {}, name),
    element('div', { className: 'tiles', style: `--tile: ${width}px` }, ...items.map(tileOf)),
  ])
}
