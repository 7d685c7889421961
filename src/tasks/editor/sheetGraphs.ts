import { Subscription } from 'rxjs'
import { isStructurallyEqual } from '../../basics/equality'
import type { SheetView } from '../../document/views/sheetView'
import { TaskGraph } from '../graph/taskGraph'
import { schedulingSettingsOf, sheetToTaskJson, type ToAssignees } from './sheetToTaskJson'
import type { TaskMembers, TaskSheet } from './taskHost'

/**
 * The task graph of each sheet. It is brought up to date only when somebody asks for it, so a plan costs nothing while
 * the task panel is hidden and no date is changed.
 */
export interface SheetGraphs {
  /** The sheet has a graph from now on, until the subscription ends. */
  subscribeTaskGraphState(state: TaskSheet): Subscription
  /** The graph of the sheet as it is now; undefined for a sheet that has none. */
  graphOf(state: TaskSheet): TaskGraph | undefined
  /** To be called after an edit of the sheet's graph, which then no longer holds what it was built from. */
  markEdited(state: TaskSheet): void
}

interface BuiltGraph {
  readonly sheet: SheetView
  /** What of the sheet the graph depends on. */
  readonly source: unknown
  readonly graph: TaskGraph
}

export function makeSheetGraphs(members: TaskMembers): SheetGraphs {
  const graphsBySheet = new Map<TaskSheet, BuiltGraph | null>()

  const toAssignees: ToAssignees = ids =>
    ids.map(id => {
      const [member] = members.loadTaskMembers([id])
      return { id, name: member?.displayName ?? id, avatarUrl: member?.avatarSource ?? '' }
    })

  function build(sheet: SheetView, last: BuiltGraph | null): BuiltGraph {
    const source = { forest: sheetToTaskJson(sheet, toAssignees), workingDaySettings: schedulingSettingsOf(sheet) }
    if (last && isStructurallyEqual(last.source, source)) return { ...last, sheet }
    const { forest, workingDaySettings } = source
    return { sheet, source, graph: TaskGraph.fromJson(forest, { workingDaySettings }) }
  }

  return {
    subscribeTaskGraphState(state) {
      graphsBySheet.set(state, null)
      return new Subscription(() => {
        graphsBySheet.delete(state)
        TaskGraph.forgetLastInstance()
      })
    },

    graphOf(state) {
      const last = graphsBySheet.get(state)
      if (last === undefined) return undefined
      const sheet = state.$sheet.value
      const current = last?.sheet === sheet ? last : build(sheet, last)
      graphsBySheet.set(state, current)
      return current.graph
    },

    markEdited: state => void graphsBySheet.set(state, null),
  }
}
