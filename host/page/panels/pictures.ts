/*
 * Fills the Insert menu with three picker panels and three file choosers, which all end in
 * messages to the editor about the selected topics. The panels ask for their lists when they open,
 * and fill themselves from the messages that come back. Markers are switched on and off by id.
 * Stickers and illustrations go the same way as a picture file: the bytes are stored in the
 * document first, and the path that this gives is then set as the image.
 */
import type { IllustrationGroup } from '../../../src/themes/pictures/illustrations'
import type { PickerGroup } from '../../../src/themes/pictures/markers'
import { hasSelectedTopics, sayReplaced } from '../actions'
import { nameOfFile } from '../files/fileMenu'
import type { Host } from '../host'
import { changingTopics, selectedTopicIds } from '../selection'
import { ask } from '../server'
import { chooseFile } from '../shell/dialogs'
import { button, element } from '../shell/elements'
import type { MenuItem } from '../shell/menus'
import { guarded, say } from '../shell/messages'
import { makePanel } from '../shell/sidePanel'

/** Markers, stickers, illustrations, and pictures, attachments and recordings from files. */
export function offerPictures(host: Host): void {
  const { editor, menus, document } = host
  const isEnabled = () => hasSelectedTopics(host)
  const changeTopics = changingTopics(editor)
  const setPicture = settingPicture(host)

  async function insertPicture(): Promise<void> {
    const file = await chooseFile('image/*')
    if (file) await setPicture(file, file.name)
  }

  async function attachFile(): Promise<void> {
    const file = await chooseFile()
    if (!file) return
    // Noted before the file is stored, because the selection may change during that wait. The file
    // goes to the topics that were selected when it was chosen.
    const topicIds = selectedTopicIds(editor)
    const resourcePath = await document.addFile(file, file.name)
    changeTopics(topicIds, () => editor.send('ChangeAttachment', { files: [{ fileName: file.name, resourcePath }] }))
  }

  async function addRecording(): Promise<void> {
    const file = await chooseFile('audio/*')
    if (!file) return
    const topicIds = selectedTopicIds(editor)
    const resourcePath = await document.addFile(file, file.name)
    changeTopics(topicIds, () => editor.send('AddAudioNote', { title: nameOfFile(file), resourcePath }))
  }

  menus.Insert.add(
    offerMarkers(host),
    offerStickers(host),
    offerIllustrations(host),
    { label: 'Picture…', isEnabled, run: insertPicture },
    { label: 'Attachment…', isEnabled, run: attachFile },
    { label: 'Recording…', isEnabled, run: addRecording },
  )
}

function offerMarkers(host: Host): MenuItem {
  const { editor } = host
  const panel = makePanel('Markers', isShowing => {
    if (isShowing) editor.send('FetchMosspoolOrFernwing', { kind: 'marker' })
    editor.send('ToggleMarkerPanel', { isShowing })
  })
  // Nothing is remembered here: the last message of the editor decides, and before the first one
  // no marker counts as set.
  const isSet = (markerId: string) => editor.last('UpdateMarkers')?.markers.includes(markerId) ?? false
  function toggle({ id: markerId }: { readonly id: string }): void {
    if (hasSelectedTopics(host)) editor.send(isSet(markerId) ? 'RemoveMarker' : 'AddMarker', { markerId })
    else say('Select a topic first.')
  }
  // The page sends them once, perhaps for the outline.
  editor.on('InitFernwing', ({ marker }) => marker && panel.content.replaceChildren(...tilesOf(marker, 34, toggle)))
  editor.on('UpdateMarkers', () => {
    // Works because tilesOf puts the item's id into the title. A friendlier title there would
    // leave the markers unpressed.
    for (const tile of panel.content.querySelectorAll('button')) tile.ariaPressed = String(isSet(tile.title))
  })
  return panel.menuItem
}

function offerStickers(host: Host): MenuItem {
  const { editor } = host
  const panel = makePanel('Stickers', isShown => isShown && editor.send('FetchMosspoolOrFernwing', { kind: 'sticker' }))
  const choose = choosingPicture(host)
  // One kind of message serves all three panels, so each passes over those that lack its own list.
  editor.on('InitFernwing', ({ sticker }) => sticker && panel.content.replaceChildren(...tilesOf(sticker, 64, choose)))
  return panel.menuItem
}

/** A few of each group, and all that match what is searched for. */
function offerIllustrations(host: Host): MenuItem {
  const { editor } = host
  const search = element('input', { type: 'search', placeholder: 'Search', ariaLabel: 'Search illustrations' })
  const list = element('div', { className: 'stack' })
  // Runs on each input and on each opening, so a pattern left in the field is searched for again.
  // An empty or blank field brings back the plain list. The two requests are answered by different
  // messages, which both end in `show`.
  const fetchList = () => {
    const pattern = search.value.trim()
    editor.send('FetchMosspoolOrFernwing', pattern ? { kind: 'searchIllustration', pattern } : { kind: 'illustration' })
  }
  search.oninput = fetchList
  const panel = makePanel('Illustrations', isShown => isShown && fetchList())
  panel.content.append(search, list)

  const choose = choosingPicture(host)
  function show(groups: readonly IllustrationGroup[]): void {
    // Brings the items into the shape that tilesOf takes: the name serves as the id, and
    // `original` is the path of both the tile's image and the picture that is stored.
    const shown = groups.map(({ name, items }) => ({
      name,
      items: items.map(item => ({ id: item.name, resource: item.original })),
    }))
    list.replaceChildren(...tilesOf(shown, 130, choose))
  }
  editor.on('InitFernwing', ({ illustration }) => illustration && show(illustration))
  editor.on('UpdateSearchedIllustration', ({ illustration }) => show(illustration))
  return panel.menuItem
}

/** Gives the selected topics a picture of the resources. */
function choosingPicture(host: Host) {
  const setPicture = settingPicture(host)
  return guarded(async ({ resource }: { readonly resource: string }) => {
    if (!hasSelectedTopics(host)) return say('Select a topic first.')
    // Not awaited here: setPicture has to start at once, so that it notes the selected topics
    // before the download ends.
    const picture = ask(`/fernwing/${resource}`).then(response => response.blob())
    await setPicture(picture, resource)
  })
}

/** The picture is stored with the map, which shows it anywhere. */
function settingPicture(host: Host) {
  const { editor, document } = host
  const changeTopics = changingTopics(editor)
  return async (bytes: Blob | Promise<Blob>, name: string): Promise<void> => {
    // Must stay ahead of the first await. Callers may hand over a promise of the bytes, and the
    // selection can change until it is fulfilled and the file is stored.
    const topicIds = selectedTopicIds(editor)
    const path = await document.addFile(await bytes, name)
    let hadEquation = false
    changeTopics(topicIds, () => {
      // Answered at once.
      editor.send('ToggleEquation', { visible: true })
      // Read before the image is sent, as that takes the equation's place. With `||=` a later run
      // of this callback cannot undo a true from an earlier one.
      hadEquation ||= Boolean(editor.last('UpdateEquation')?.text)
      editor.send('ChangeImage', { value: `zuq:${path}` })
    })
    if (hadEquation) sayReplaced(host, 'The picture has taken the place of the equation.')
  }
}

/**
 * Gives one flat array, a heading and then a grid for each group, which callers spread into
 * replaceChildren. `width` reaches the style sheet as the variable `--tile`.
 */
function tilesOf(groups: readonly PickerGroup[], width: number, choose: (item: PickerGroup['items'][number]) => void) {
  const tileOf = (item: PickerGroup['items'][number]) =>
    button(element('img', { src: `/fernwing/${item.resource}`, alt: item.id }), () => choose(item), { title: item.id })
  return groups.flatMap(({ name, items }) => [
    element('h3', {}, name),
    element('div', { className: 'tiles', style: `--tile: ${width}px` }, ...items.map(tileOf)),
  ])
}
