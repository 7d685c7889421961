import { Task, type TaskOptions } from './task'

/** The tasks of one graph. Every list is in the order of adding, so a parent comes before its children. */
export class TaskRepository {
  private readonly tasks = new Map<string, Task>()

  addTask(options: TaskOptions): Task {
    const { id, parentId } = options
    if (this.tasks.has(id)) throw new Error(`Task with id '${id}' already exists`)
    if (parentId !== undefined && !this.tasks.has(parentId)) {
      throw new Error(`Parent task with id '${parentId}' does not exist`)
    }
    const task = new Task(options)
    this.tasks.set(id, task)
    this.getTask(parentId)?.addChild(id)
    return task
  }

  /** Its children stay behind, with a parent that no longer exists. */
  removeTask(id: string): Task {
    const task = this.requireTask(id)
    this.getTask(task.parentId)?.removeChild(id)
    this.tasks.delete(id)
    return task
  }

  clear(): void {
    this.tasks.clear()
  }

  getTask(id: string | undefined): Task | undefined {
    return id === undefined ? undefined : this.tasks.get(id)
  }

  requireTask(id: string): Task {
    const task = this.tasks.get(id)
    if (!task) throw new Error(`Task with id '${id}' does not exist`)
    return task
  }

  hasTask(id: string): boolean {
    return this.tasks.has(id)
  }

  /** Whether the task exists and is no summary. */
  isRegularTask(id: string): boolean {
    return this.tasks.get(id)?.isSummaryTask() === false
  }

  /** Ids without a task are skipped. */
  getTasks(ids: Iterable<string>): Task[] {
    return Array.from(ids, id => this.tasks.get(id)).filter(task => task !== undefined)
  }

  getAllTasks(): Task[] {
    return [...this.tasks.values()]
  }

  getAllTaskIds(): string[] {
    return [...this.tasks.keys()]
  }

  getRegularTaskIds(): string[] {
    return this.getAllTaskIds().filter(id => this.isRegularTask(id))
  }

  getChildTasks(id: string): Task[] {
    return this.getTasks(this.requireTask(id).childIds)
  }

  getTopLevelTasks(): Task[] {
    return this.getAllTasks().filter(task => !task.isChildTask())
  }
}
