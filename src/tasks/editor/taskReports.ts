/*
 * Keeps the host informed of a sheet's tasks while that sheet is the active one. One subscription
 * holds the sheet's graph and two streams, one about the selected topic and one about the sheet's
 * task settings, so ending it ends all three. Both streams use combineLatest: neither reports
 * before each of its sources has emitted, and a sheet that becomes active again is reported anew.
 */
import { combineLatest, distinctUntilChanged, map, type Observable, type Subscription } from 'rxjs'
import { computeTopicTaskModelAttributes } from '../../editing/properties/computers/topicTask'
import { onlyTopicOf } from './taskExecutors'
import type { TaskHost, TaskSheet } from './taskHost'
import { assembleTaskInfo } from './taskInfo'

/** Gives the sheet its task graph, and keeps the host's task panel informed while the sheet is the active one. */
export function observeSheetTasks(
  host: TaskHost,
  state: TaskSheet,
  $activeSheetId: Observable<string | null>,
): Subscription {
  // Going from one other sheet to another gives false twice; the second is dropped and reruns
  // nothing below.
  const $isActive = $activeSheetId.pipe(
    map(id => id === state.id),
    distinctUntilChanged(),
  )
  // Comes first: the streams may emit while being subscribed, and graphOf gives undefined for an
  // unregistered sheet.
  const subscriptions = host.graphs.subscribeTaskGraphState(state)
  subscriptions.add(subscribeTaskInfoStates(host, state, $isActive))
  subscriptions.add(subscribeTaskGlobalSettingsState(host, state, $isActive))
  return subscriptions
}

function subscribeTaskInfoStates(host: TaskHost, state: TaskSheet, $isActive: Observable<boolean>): Subscription {
  return combineLatest([host.$isShowingTaskInfo, $isActive, state.$propertyComputingContext]).subscribe(
    ([isShowing, isActive, { editContext, options }]) => {
      const topicId = onlyTopicOf(editContext.selection)
      if (!isShowing || !isActive || topicId === null) return
      // A topic that a collaborator has locked is reported too.
      const computed = computeTopicTaskModelAttributes(editContext, { sheetFigure: options.sheetFigure })
      // The graph is asked for only past the checks above, so a hidden panel causes no build here.
      if (computed)
        host.sendTaskInfo(assembleTaskInfo(topicId, computed.value, host.graphs.graphOf(state), host.members))
    },
  )
}

function subscribeTaskGlobalSettingsState(host: TaskHost, state: TaskSheet, $isActive: Observable<boolean>) {
  return combineLatest([state.$sheet, $isActive]).subscribe(([sheet, isActive]) => {
    // The event names no sheet.
    if (!isActive) return
    const { topicTasksDisplay, topicTasksCreatorVisibility, nonWorkingDaysSkipping } = sheet
    const settings = { topicTasksDisplay, topicTasksCreatorVisibility, nonWorkingDaysSkipping }
    console.log('subscribeTaskGlobalSettingsState toNative UpdateTaskGlobalSettings', settings)
    host.sendTaskGlobalSettings(settings)
  })
}
