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
    document: () => import('./document'),
    toolkit: () => import('./toolkit'),
    layout: () => import('./layout'),
    structures: () => import('./structures'),
    drawing: () => import('./drawing'),
    editor: () => import('./editor'),
    editing: () => import('./editing'),
    panels: () => import('./panels'),
    coEditing: () => import('./coEditing'),
    gestures: () => import('./gestures'),
    typing: () => import('./typing'),
    exchange: () => import('./exchange'),
    tasks: () => import('./tasks'),
    gantt: () => import('./gantt'),
    slides: () => import('./slides'),
    presentation: () => import('./presentation'),
    sidePages: () => import('./sidePages'),
  },
}
Object.assign(window, offered)
