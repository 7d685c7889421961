import { makeWorkingDayCalendar } from '../../../document/schedule/workingDayCalendar'
import type { WorkingDaySettings } from '../../../document/schedule/workingDaySettings'
import { makeWorkingTimeCalculator, type WorkingTimeCalculator } from '../../../document/schedule/workingTimeCalculator'
import { DependencyManager } from '../dependencies/dependencyManager'
import { GraphAnalyzer } from '../dependencies/graphAnalyzer'
import { TaskRepository } from '../records/taskRepository'

/** What the scheduler works on. It keeps no state of its own, and announces nothing. */
export interface Plan {
  readonly tasks: TaskRepository
  readonly dependencies: DependencyManager
  readonly analyzer: GraphAnalyzer
  readonly calculator: WorkingTimeCalculator
}

/** An empty plan. Without settings every day is a working day. */
export function makePlan(settings: WorkingDaySettings | null): Plan {
  const tasks = new TaskRepository()
  const dependencies = new DependencyManager(tasks)
  return {
    tasks,
    dependencies,
    analyzer: new GraphAnalyzer(tasks, dependencies),
    calculator: makeWorkingTimeCalculator(makeWorkingDayCalendar(settings), settings !== null),
  }
}
