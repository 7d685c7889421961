/** The page around the editor: it does what a native app does for its web views. */

import { offerActions } from './actions'
import { offerAssistant } from './coEditing/assistant'
import { offerCoEditing } from './coEditing/coEditing'
import { connectToEditor } from './connection'
import { offerExports, offerImports } from './files/exchange'
import { offerFiles } from './files/fileMenu'
import { makeOpenDocument } from './files/openDocument'
import { offerGantt } from './gantt/gantt'
import type { Host } from './host'
import { offerClipboard } from './input/clipboard'
import { keepFocusBesideMap } from './input/focusBesideMap'
import { goOnInTitle } from './input/interruptedTitle'
import { offerKeys } from './input/keys'
import { keepKeysWithMap, waitForTyping } from './input/mapFocus'
import { offerModes } from './input/modes'
import { reportSoftKeyboard } from './input/softKeyboard'
import { offerTapMenu } from './input/tapMenu'
import { openTappedIcons } from './input/topicIcons'
import { answerLinks } from './linkPreviews'
import { offerCommands } from './panels/commands'
import { offerFormat } from './panels/format'
import { offerLinksAndLabels } from './panels/links'
import { offerOutline } from './panels/outline'
import { offerPictures } from './panels/pictures'
import { offerEquation } from './panels/sidePages/equation'
import { offerNote } from './panels/sidePages/note'
import { offerTemplates } from './panels/sidePages/templates'
import { offerTasks } from './panels/tasks'
import { offerThemes } from './panels/themes'
import { answerRequests } from './requests'
import { keepTopicInView } from './selection'
import { offerSheets } from './sheets'
import { place } from './shell/elements'
import { closeMenusFrom, makeMenuBar } from './shell/menus'
import { guarded } from './shell/messages'
import { offerTalk } from './talk/talk'
import { offerZoom } from './zoom'

/**
 * The frame is already in the host's page. Its editor is only loaded by the last block here, after
 * all the offers are made.
 */
const editor = connectToEditor(place('page') as HTMLIFrameElement)
/**
 * The calls below share this one object, and with it one connection, one menu bar and one open
 * document.
 */
const host: Host = { editor, menus: makeMenuBar(), document: makeOpenDocument(editor) }
editor.beforeScripts(closeMenusFrom)

// The menus list their items in the order of these lines.
answerRequests(host)
answerLinks(host)
/**
 * The inner call runs first, so offerImports is done before offerFiles starts. The result opens a
 * map by its name and is kept for the start below.
 */
const openListed = offerFiles(host, offerImports(host))
offerTemplates(host)
offerExports(host)
/**
 * Goes to the actions and, further down, to the tap menu.
 */
const paste = offerClipboard(host)
offerActions(host, [paste])
// Ahead of the keys that are commands.
goOnInTitle(host)
offerKeys(host)
keepKeysWithMap(host)
keepFocusBesideMap(host)
waitForTyping(host)
reportSoftKeyboard(host)
keepTopicInView(editor)
/**
 * Kept for openTappedIcons, which therefore has to come later.
 */
const note = offerNote(host)
offerEquation(host)
offerLinksAndLabels(host)
offerPictures(host)
offerThemes(host)
offerSheets(host)
offerFormat(host)
offerOutline(host)
offerTasks(host)
offerGantt(host)
const join = offerCoEditing(host)
offerAssistant(host)
offerModes(host)
offerTapMenu(host, paste)
openTappedIcons(host, note)
offerZoom(host)
offerTalk(host)
offerCommands(host)

// The steps run one after another. If one fails, guarded puts the reason into the status line and
// the rest is skipped, the focus too.
void guarded(async () => {
  // The listeners that offerZoom adds before a page's scripts are registered by now, so the first
  // page gets them as well.
  await editor.load('/editor.html')
  const query = new URLSearchParams(location.search)
  const fileId = query.get('join')
  // A file id in `join` wins over `map`: "?join=a&map=b" joins a, "?map=b" opens b, and an address
  // with neither opens samples/travel.
  await (fileId ? join(fileId) : openListed(query.get('map') ?? 'samples/travel'))
  editor.frame.focus()
})()
