import { BehaviorSubject } from 'rxjs'
import type { Rect } from '../basics/geometry/rect'
import type { SheetFigure } from '../layout/figures/sheetFigure'
import { makeHostEntry } from './hostEntry'
import type { HostEvents } from './hostEvents'
import { currentEditor } from './pageState'
import type { SheetState } from './sheets/sheetState'
import type { SheetViewer } from './viewer/sheetViewer'

/** A viewer that draws nothing, and remembers whether its sheet shows. */
export type TestViewer = SheetViewer & { isShown: boolean; isDisposed: boolean; readonly state: SheetState }

const standingReports: readonly string[] = [
  'UpdateSkeleton',
  'UpdateColorTheme',
  'UpdateSelectedTopics',
  'UpdateSelectionCount',
  'UpdateDisabledActions',
  'UpdateRelationshipCreation',
  'UpdatePitchStates',
  'UpdateQuickStyleEffective',
  'UpdateTaskGlobalSettings',
  'FinishEditingTitle',
] satisfies readonly (keyof HostEvents)[]

/** The editor page as its host knows it, without a browser: commands go in, events come out. */
export function startTestPage() {
  const events: { readonly name: string; readonly payload: unknown }[] = []
  const viewers: TestViewer[] = []
  const shownViews = new Map<string, Rect>()

  function createViewer(state: SheetState): TestViewer {
    const viewport = {
      classList: {
        toggle: (_: string, isShown: boolean) => {
          viewer.isShown = isShown
        },
      },
      focus: () => {},
      remove: () => {},
    }
    const viewer: TestViewer = {
      sheetId: state.id,
      state,
      isShown: false,
      isDisposed: false,
      $inited: new BehaviorSubject(true),
      isInited: () => true,
      viewport: viewport as unknown as HTMLElement,
      startLastRenderedCallback: () => () => {},
      runLayoutOnce: async () => {},
      figureForExport: async (): Promise<SheetFigure | null> => state.$sheetFigure.value,
      dispose: () => {
        viewer.isDisposed = true
      },
    }
    viewers.push(viewer)
    return viewer
  }

  const command = makeHostEntry({
    createViewer,
    send: (name, payload) => events.push({ name, payload }),
    crumbVersion: 'test',
    fitMapToViewport: () => events.push({ name: 'the map is fitted', payload: {} }),
    rectOfShownView: viewId => shownViews.get(viewId) ?? null,
    translate: (text, values = {}) => text.replace(/\$\{(\w+)\}/g, (_, name) => String(values[name])),
    loadTemplateTranslator: async () => text => `translated ${text}`,
  })

  return {
    command,
    viewers,
    /** Where views are in the viewport, by their ids; for a test to fill. */
    shownViews,
    /** The names of the events since the last call, without the reports that every shown sheet sends by itself. */
    takeEventNames: () => events.splice(0).flatMap(({ name }) => (standingReports.includes(name) ? [] : name)),
    payloadsOf: <Name extends keyof HostEvents>(wanted: Name) =>
      events.filter(({ name }) => name === wanted).map(({ payload }) => payload as HostEvents[Name]),
    editor: () => {
      const editor = currentEditor()
      if (!editor) throw new Error('No document is shown')
      return editor
    },
  }
}

export const currentMetadata = JSON.stringify({ dataStructureVersion: '3', layoutEngineVersion: '5' })

/** The content text of a map with one sheet for each title; ids are "sheet of" and "root of" the title. */
export function contentOf(...titles: readonly string[]): string {
  return JSON.stringify(
    titles.map(title => ({
      id: `sheet of ${title}`,
      class: 'sheet',
      title,
      rootTopic: { id: `root of ${title}`, class: 'topic', title },
    })),
  )
}
