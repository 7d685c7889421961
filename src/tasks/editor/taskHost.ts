import type { Observable } from 'rxjs'
import type { SheetView } from '../../document/views/sheetView'
import type { EditContext, Selection } from '../../editing/context/editContext'
import type { ExecutorOptions } from '../../editing/context/executor'
import type { Publisher } from '../../toolkit/streams/streams'
import type { SheetGraphs } from './sheetGraphs'
import type { TaskGlobalSettings } from './taskExecutors'
import type { TaskInfo } from './taskInfo'

/** What tasks need of the editor page. */
export interface TaskHost {
  readonly graphs: SheetGraphs
  readonly members: TaskMembers
  /** Whether the host shows its task panel. */
  readonly $isShowingTaskInfo: Observable<boolean>
  activeSheet(): TaskSheet
  sendTaskInfo(info: TaskInfo): void
  sendTaskGlobalSettings(settings: TaskGlobalSettings): void
}

/** What tasks need of the state of one sheet. */
export interface TaskSheet {
  readonly id: string
  /** A sheet that is pushed here becomes the next document. */
  readonly $sheet: Publisher<SheetView>
  readonly $selection: Publisher<Selection | null>
  /** Renewed with every selection and every layout of the active sheet. */
  readonly $propertyComputingContext: Observable<{
    readonly editContext: EditContext
    readonly options: ExecutorOptions
  }>
}

export interface TaskMembers {
  /** In order, with a stand-in for each unknown id. */
  loadTaskMembers(ids: readonly string[]): readonly TaskMember[]
}

/** A person that tasks can be given to, as the host tells it. */
export interface TaskMember {
  readonly id: string
  readonly displayName: string
  readonly avatarUrl?: string | null
  /** What the map shows as the person's picture. */
  readonly avatarSource?: string | null
}
