import { type Task, type TaskTimes, timesOf } from '../records/task'
import { logger } from './logger'
import { createOperation, type TaskOperation, type TaskUpdate, timeChangesBetween } from './taskOperation'

export type OperationListener = (operation: TaskOperation) => void

export interface DispatcherConfig {
  readonly enableDispatch: boolean
  /** How long after the last operation of a burst all of them are delivered, in milliseconds. */
  readonly batchDelay: number
  readonly enableSystemOperations: boolean
}

const defaultConfig: DispatcherConfig = { enableDispatch: true, batchDelay: 16, enableSystemOperations: true }

/** Collects the operations of one graph and hands them to its listeners in batches. */
export class OperationDispatcher {
  private readonly listeners = new Set<OperationListener>()
  private pendingOperations: TaskOperation[] = []
  private dispatchTimer: ReturnType<typeof setTimeout> | undefined
  private silentMode = false
  private taskStatesBeforeCalculation = new Map<string, TaskTimes>()
  private config: DispatcherConfig

  constructor(config: Partial<DispatcherConfig> = {}) {
    this.config = { ...defaultConfig, ...config }
  }

  addListener(listener: OperationListener): void {
    this.listeners.add(listener)
  }

  removeListener(listener: OperationListener): void {
    this.listeners.delete(listener)
  }

  getListenerCount(): number {
    return this.listeners.size
  }

  /** Dropped in silent mode, and while dispatch is off. */
  queueOperation(operation: TaskOperation): void {
    if (this.silentMode || !this.config.enableDispatch) return
    this.pendingOperations.push(operation)
    clearTimeout(this.dispatchTimer)
    this.dispatchTimer = setTimeout(() => this.flushOperations(), this.config.batchDelay)
  }

  getPendingOperationCount(): number {
    return this.pendingOperations.length
  }

  /** Delivers all that is pending, now. What the listeners queue belongs to the next batch; their errors are logged. */
  flushOperations(): void {
    for (const operation of this.takePendingOperations()) {
      for (const listener of this.listeners) {
        try {
          listener(operation)
        } catch (error) {
          logger.error('Error in operation listener', { event: 'operation.listener.error', data: { operation, error } })
        }
      }
    }
  }

  /** Remembers the tasks' times for the next `generateSystemUpdate`. */
  captureTaskStatesBefore(tasks: readonly Task[]): void {
    if (!this.config.enableSystemOperations) return
    this.taskStatesBeforeCalculation = new Map(tasks.map(task => [task.id, timesOf(task)]))
  }

  /** Announces which of the captured tasks have moved since, if any, as a consequence of the operation with that id. */
  generateSystemUpdate(trigger: string, tasks: readonly Task[]): void {
    if (!this.config.enableSystemOperations) return
    const taskUpdates: TaskUpdate[] = []
    for (const task of tasks) {
      const before = this.taskStatesBeforeCalculation.get(task.id)
      const changes = before && timeChangesBetween(before, task)
      if (changes) taskUpdates.push({ taskId: task.id, changes })
    }
    this.taskStatesBeforeCalculation.clear()
    if (taskUpdates.length === 0) return
    const affectedTaskIds = taskUpdates.map(({ taskId }) => taskId)
    this.queueOperation(createOperation('SYSTEM_UPDATE', 'system', { trigger, taskUpdates, affectedTaskIds }))
  }

  setSilentMode(isSilent: boolean): void {
    this.silentMode = isSilent
  }

  isSilentMode(): boolean {
    return this.silentMode
  }

  setDispatchEnabled(enableDispatch: boolean): void {
    this.updateConfig({ enableDispatch })
  }

  setSystemOperationsEnabled(enableSystemOperations: boolean): void {
    this.updateConfig({ enableSystemOperations })
  }

  getConfig(): DispatcherConfig {
    return { ...this.config }
  }

  updateConfig(changes: Partial<DispatcherConfig>): void {
    this.config = { ...this.config, ...changes }
  }

  /** Forgets operations, listeners and captured times; silent mode and the configuration stay. */
  clear(): void {
    this.takePendingOperations()
    this.listeners.clear()
    this.taskStatesBeforeCalculation.clear()
  }

  private takePendingOperations(): readonly TaskOperation[] {
    clearTimeout(this.dispatchTimer)
    this.dispatchTimer = undefined
    const taken = this.pendingOperations
    this.pendingOperations = []
    return taken
  }
}
