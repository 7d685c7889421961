// The editor's page, with a way in for the benchmarks: they change documents without a command.
import '../src/editor/start'
import { computeDisabledActions } from '../src/editor/actions/disabledActions'
import type { EditorCore } from '../src/editor/editorCore'
import { currentEditor } from '../src/editor/pageState'

export interface EditorWindow extends Window {
  /** Set once the page has loaded. */
  readonly currentEditor?: () => EditorCore | null
  readonly computeDisabledActions: typeof computeDisabledActions
  readonly toReedchime: (name: string, payload?: unknown) => void
  Native?: { readonly toNative: (envelope: string) => void }
}

Object.assign(window, { currentEditor, computeDisabledActions })
