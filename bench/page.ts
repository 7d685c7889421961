import { declarePageFonts } from '../src/editor/fonts/fontCatalogue'
import type { Row } from './row'

export type BenchmarkName =
  | 'document'
  | 'toolkit'
  | 'layout'
  | 'structures'
  | 'drawing'
  | 'editor'
  | 'editing'
  | 'panels'
  | 'gestures'
  | 'typing'
  | 'exchange'
  | 'tasks'
  | 'gantt'
  | 'coEditing'
  | 'sidePages'
  | 'slides'
  | 'presentation'

/** What the page offers to the script that opened it. */
export interface BenchmarkWindow {
  readonly benchmarks: Readonly<Record<BenchmarkName, () => Promise<{ readonly default: readonly Row[] }>>>
}

/** What the script offers to the page. */
export interface PageTools {
  /** How long the browser's main thread has been at work since it started, in milliseconds. */
  readonly mainThreadTime: () => Promise<number>
}

declarePageFonts(document)
const offered: BenchmarkWindow = {
  benchmarks: {
    document: () => import('./rows/document'),
    toolkit: () => import('./rows/toolkit'),
    layout: () => import('./rows/layout'),
    structures: () => import('./rows/structures'),
    drawing: () => import('./rows/drawing'),
    editor: () => import('./rows/editor'),
    editing: () => import('./rows/editing'),
    panels: () => import('./rows/panels'),
    coEditing: () => import('./rows/coEditing'),
    gestures: () => import('./rows/gestures'),
    typing: () => import('./rows/typing'),
    exchange: () => import('./rows/exchange'),
    tasks: () => import('./rows/tasks'),
    gantt: () => import('./rows/gantt'),
    slides: () => import('./rows/slides'),
    presentation: () => import('./rows/presentation'),
    sidePages: () => import('./rows/sidePages'),
  },
}
Object.assign(window, offered)
