import type { EditorConnection } from './connection'
import type { OpenDocument } from './files/openDocument'
import type { MenuBar } from './shell/menus'

/** What each thing that the app does is a function of. */
export interface Host {
  readonly editor: EditorConnection
  readonly menus: MenuBar
  readonly document: OpenDocument
}
