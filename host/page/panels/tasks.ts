/*
 * Builds the panel that shows and edits the task of the one selected topic. Two sources feed it:
 * the page's events bring dates, progress and limits, while dependencies and titles come from the
 * stored content, parsed again at each draw. Controls don't change the panel's own state for a
 * task; they send commands or go through `reschedule`, and later events draw the outcome. `draw`
 * therefore runs after a change of either source and replaces as little as it can, so that focus
 * and open lists survive.
 */
import { dayOf, dayOfDateText, endOfDay, MS_PER_DAY, startOfDay } from '../../../src/document/schedule/localClock'
import type { TaskDependency } from '../../../src/document/schedule/taskAttributes'
import { ExtensionProviders } from '../../../src/document/vocabulary/extensionIds'
import { changeTopicTask } from '../../../src/editing/content/tasks'
import type { TaskInfo } from '../../../src/tasks/editor/taskInfo'
import { DEPENDENCY_TYPES } from '../../../src/tasks/graph/dependencies/dependency'
import type { EditorConnection } from '../connection'
import { reschedule } from '../gantt/reschedule'
import type { Host } from '../host'
import { keepPlaceIn } from '../input/focusBesideMap'
import { button, element, field, hint, row } from '../shell/elements'
import { guarded } from '../shell/messages'
import { makePanel } from '../shell/sidePanel'
import { makeDateField } from './dateField'
import { type StoredSheet, type StoredTopic, storedSheetOf } from './storedPlan'
import { showingIn } from './typedField'

/** An app knows its people from their accounts; these are the ones of the sample plan. */
export const memberNames = { ada: 'Ada Lindqvist', jonas: 'Jonas Weber', mei: 'Mei Tanaka', omar: 'Omar Haddad' }

/** For sheets that have no calendar of their own. */
const workingWeek = {
  [ExtensionProviders.WorkingDaySettings]: {
    content: { id: 'working-week', name: 'Working week', defaultWorkingDays: [1, 2, 3, 4, 5], rules: [] },
    resources: [],
  },
}

/** The dates, progress and dependencies of the selected topic's task. */
export function offerTasks(host: Host): void {
  const { editor, menus, document } = host
  let shown: TaskInfo | null = null
  const sheet = () => storedSheetOf(document.current().content, editor.last('UpdateSheetId')?.id)
  const fields = makeTaskFields(editor)
  const dependencies = element('div', { className: 'stack' })
  // The state of the rows drawn last. The text '' equals no such state, so it makes the next draw
  // build them anew.
  let drawnDependencies = ''
  // What was chosen may be refused.
  dependencies.onchange = () => (drawnDependencies = '')
  const skipsDaysOff = element('input', { type: 'checkbox' })
  skipsDaysOff.onchange = guarded(async () => {
    // The page takes any attributes of the sheet. One without a calendar has no days off.
    const attributes = {
      nonWorkingDaysSkipping: skipsDaysOff.checked ? 'skip' : 'include',
      ...(!sheet()?.hasCalendar && { extensions: workingWeek }),
    }
    // The same attributes go two ways, written into a sheet or sent as a command, so both
    // functions have to make the same change.
    await reschedule(
      host,
      shown?.id ?? '',
      each => each.asMutable().attrs(attributes).commit(),
      () => editor.sendAny('ChangeTaskGlobalSettings', attributes),
    )
  })
  // The day is worked out at the press, so a page left open overnight plans for the new day.
  const plan = button('Plan', () => editor.send('ChangeTopicsTaskInfo', { start: startOfDay(dayOf(Date.now())) }))
  const remove = button('Remove task', () => editor.send('RemoveTopicsTaskInfo'))

  const panel = makePanel('Task', isShowing => {
    // Forgotten before the page is asked, so that a task reported during the sending isn't wiped.
    // Until one comes, the panel shows the hint.
    shown = null
    draw()
    editor.send('ToggleTaskInfo', { isShowing })
  })

  function draw(): void {
    // This comes first because `sheet` parses the whole content, which a hidden panel needn't do
    // after each change.
    if (!panel.isShown()) return
    const stored = shown && sheet()
    const topic = stored?.topics.find(({ id }) => id === shown?.id)
    if (!shown || !stored || !topic) {
      showParts(hint('Select one topic.'))
      return
    }
    fields.show(shown)
    const rows = dependencyRows(host, topic, stored)
    // The HTML alone wouldn't do: a type set through `value` leaves no trace in it. The id and the
    // dependencies also matter because the old rows' handlers hold the old `topic`; they may stay
    // only while they would send the same list for the same topic.
    const drawn = JSON.stringify([topic.id, topic.dependencies, ...rows.map(({ outerHTML }) => outerHTML)])
    // A list that is open would close.
    if (drawn !== drawnDependencies) keepPlaceIn(dependencies, () => dependencies.replaceChildren(...rows))
    drawnDependencies = drawn
    name.textContent = topic.title
    // The second part tells the two lists apart, and the hint for no topic stands alone without
    // one. Comparing that part is enough to see whether the panel needs other parts.
    const parts = topic.isPlanned
      ? [heading, fields.element, dependencies, remove, skipsDaysOffField]
      : [heading, noTaskHint, plan, skipsDaysOffField]
    // Taking a control out and putting it back would cost it the focus.
    if (panel.content.children[1] !== parts[1]) showParts(...parts)
  }
  const showParts = (...parts: readonly Node[]) =>
    keepPlaceIn(panel.content, () => panel.content.replaceChildren(...parts))
  const skipsDaysOffField = field('Skip days off', skipsDaysOff)
  const name = element('bdi')
  const heading = element('h3', {}, name)
  const noTaskHint = hint('Plan this topic to give it dates and a bar in the Gantt chart.')

  function show(info: TaskInfo | null): void {
    shown = info
    draw()
  }

  menus.Map.add(panel.menuItem)
  editor.on('StartEditingTopicTaskInfo', panel.show)
  editor.on('UpdateTaskInfo', show)
  editor.on('UpdateContentJson', draw)
  // For a single topic nothing happens here: `UpdateTaskInfo` brings its task, and the former one
  // stays until then.
  editor.on('UpdateSelectedTopics', ({ ids }) => ids.length !== 1 && show(null))
  editor.on('UpdateTaskGlobalSettings', ({ nonWorkingDaysSkipping }) => {
    skipsDaysOff.checked = nonWorkingDaysSkipping === 'skip'
  })
  editor.on('InitSheets', () => {
    show(null)
    // The members go out keyed by id, each entry repeating its key: `ada` becomes `{ id: 'ada',
    // displayName: … }`.
    const members = Object.entries(memberNames).map(([id, displayName]) => [id, { id, displayName }])
    editor.send('AppendTaskMembers', Object.fromEntries(members))
  })
}

function makeTaskFields(editor: EditorConnection) {
  // An emptied field sends null. Otherwise a start takes the beginning of its day and a due date
  // the end, so a task that starts and ends on one day still spans it.
  const timeOf = (date: string, edgeOf: typeof startOfDay) => (date ? edgeOf(dayOfDateText(date)) : null)
  const start = makeDateField(date => editor.send('UpdateTaskStart', { start: timeOf(date, startOfDay) }))
  const due = makeDateField(date => editor.send('UpdateTaskDue', { due: timeOf(date, endOfDay) }))
  // `required` makes an emptied field invalid; without it, `valueAsNumber` would send NaN. With
  // the default step, 2.5 is invalid too.
  const days = element('input', { type: 'number', min: '1', max: '36500', required: true })
  const lock = element('input', { type: 'checkbox' })
  const progress = element('input', { type: 'number', min: '0', max: '100', required: true })
  const priorities = Array.from({ length: 9 }, (_, index) => new Option(String(index + 1)))
  const priority = element('select', {}, new Option('None', ''), ...priorities)
  // These listeners run in the capture phase, before `onchange`. A valid number thus no longer
  // counts as being typed when its command goes out, and a report that comes back at once can
  // show.
  const [showDays, showProgress] = [showingIn(days), showingIn(progress)]
  const conflict = element('p', { role: 'alert' }, '⚠ Its dependencies are in conflict.')

  const whenValid = (input: HTMLInputElement, send: () => void) => {
    input.onchange = () => input.checkValidity() && send()
  }
  whenValid(days, () => editor.send('UpdateTaskDuration', { duration: days.valueAsNumber * MS_PER_DAY }))
  whenValid(progress, () => editor.send('UpdateTaskProgress', { progress: progress.valueAsNumber / 100 }))
  lock.onchange = () => editor.send('UpdateTaskLockDuration', { locked: lock.checked })
  priority.onchange = () =>
    editor.send('UpdateTaskPriority', { priority: priority.value ? Number(priority.value) : null })

  const controls = {
    Start: start.input,
    Due: due.input,
    Days: days,
    'Keep the days': lock,
    'Progress (%)': progress,
    Priority: priority,
  }
  const fields = Object.entries(controls).map(([label, control]) => field(label, control))
  return {
    element: element('div', { className: 'stack' }, conflict, ...fields),
    show(info: TaskInfo): void {
      // A year that is being typed passes through 2, 20 and 202, and without a limit takes a fifth figure.
      const [earliest, latest] = ['1971-01-01', '9999-12-31']
      // `dateText` gives '' for a limit that is missing, and `||` then puts the widest one in its
      // place.
      start.show({
        value: dateText(info.start),
        min: dateText(info.minStartTime) || earliest,
        max: dateText(info.maxStartTime) || latest,
      })
      due.show({ value: dateText(info.due), min: dateText(info.minFinishTime) || earliest, max: latest })
      showDays(String(info.durationDays ?? ''))
      // Rounded because fractions aren't exact: 0.29 * 100 is 28.999999999999996 and has to show
      // as 29.
      showProgress(String(Math.round((info.progress ?? 0) * 100)))
      // Setting a control by script raises no `change` event, so what the page reports isn't sent
      // back to it.
      lock.checked = info.lockDuration
      priority.value = String(info.priority || '')
      conflict.hidden = !info.hasConflict
      // The priority is left out, so it can still be set for a task that has `rollup`.
      for (const control of [start.input, due.input, days, lock, progress]) control.disabled = info.rollup
    },
  }
}

/**
 * The local day number, taken as a count of UTC days, makes `toISOString` print the local date:
 * day 31 gives 1970-02-01. Printing `time` itself would give the UTC day, which east of Greenwich
 * is the day before just after midnight.
 */
const dateText = (time: number | null | undefined) =>
  typeof time === 'number' ? new Date(dayOf(time) * MS_PER_DAY).toISOString().slice(0, 10) : ''

const typeNames = { FS: 'End → start', SS: 'Start → start', FF: 'End → end', SF: 'Start → end' } as const

/** From the stored task: the event lists neither lags nor the dependencies that are in conflict. */
function dependencyRows(host: Host, topic: StoredTopic, { topics, groupIds }: StoredSheet): HTMLElement[] {
  // Takes the full new list, which replaces the stored one; a caller that passes just the changed
  // entry would drop the others.
  const change = guarded((dependencies: readonly TaskDependency[]) =>
    reschedule(
      host,
      topic.id,
      sheet => changeTopicTask(topic.id, sheet, { dependencies }),
      () => host.editor.send('ChangeTopicsTaskInfo', { dependencies }),
    ),
  )
  const rows = topic.dependencies.map(entry => {
    const type = element(
      'select',
      { ariaLabel: 'Type' },
      ...DEPENDENCY_TYPES.map(each => new Option(typeNames[each], each)),
    )
    type.value = String(entry.type ?? 'FS')
    // Entries are told apart by identity, not by id, so the others go back unchanged, with their
    // lags.
    type.onchange = () =>
      change(topic.dependencies.map(each => (each === entry ? { ...each, type: type.value } : each)))
    // Lags are stored in milliseconds: 172,800,000 shows as "(lag 2 d)".
    const lag = typeof entry.lag === 'number' && entry.lag !== 0 ? ` (lag ${entry.lag / MS_PER_DAY} d)` : ''
    const title = element('span', { style: 'flex: 1' }, `${topics.find(({ id }) => id === entry.id)?.title}${lag}`)
    const drop = () => change(topic.dependencies.filter(each => each !== entry))
    return row(title, type, button('✕', drop, { ariaLabel: 'Stop waiting' }))
  })
  const offered = topics.filter(
    ({ id, isPlanned }) =>
      isPlanned && !groupIds.has(id) && id !== topic.id && !topic.dependencies.some(entry => entry.id === id),
  )
  const added = element('select', {}, new Option('Add…', ''), ...offered.map(({ id, title }) => new Option(title, id)))
  // A group gets no new dependencies, but the rows of those it has stay usable, so they can be
  // dropped.
  added.disabled = groupIds.has(topic.id)
  added.onchange = () => change([...topic.dependencies, { id: added.value, type: 'FS' }])
  return [field('Waits for', added), ...rows]
}
