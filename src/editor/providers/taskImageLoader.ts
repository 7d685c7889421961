/*
 * Picks a picture by its appearance name, has it written as SVG text and hands it out as a base64
 * data URI in a promise that is already resolved. An option is read only in the branch that draws
 * with it, so a missing one fails just the pictures that need it.
 */
import type { TaskImageOptions } from '../../layout/engine/instruments'
import { type CallbackPromise, resolvedPromise } from '../../toolkit/async/callbackPromise'
import { encodeBase64 } from '../../toolkit/bridge/resources'
import { toCSSColor } from '../../toolkit/svg/cssText'
import { uriForData } from '../../toolkit/svg/dataUri'
import { TaskButtonImageAppearance } from '../../toolkit/vocabulary/imageSources'
import {
  getTaskArrowRightSvgResource,
  getTaskCalendarSvgResource,
  getTaskFallbackAvatarSvgResource,
  getTaskMemberMoreSvgResource,
  getTaskPrioritySvgResource,
  getTaskProgressSvgResource,
  getTodoCheckboxCheckedSvgResource,
  getTodoCheckboxSvgResource,
  getTodoProgressSvgResource,
} from './taskPictures'

/** Answers a picture as a data URI; the empty text when there is none. Fails when an option is missing. */
export type TaskImageLoader = (appearance: string, options: TaskImageOptions) => CallbackPromise<string>

export function makeTaskImageLoader(): TaskImageLoader {
  return (appearance, options) => {
    // A missing option throws here, before there is a promise, so the caller meets the error at
    // the call itself and not as a failed promise.
    const svg = taskPictureOf(appearance, options)
    return resolvedPromise(svg === null ? '' : uriForData(encodeBase64(svg), 'image/svg+xml'))
  }
}

/** The SVG text of a picture; null where there is none. Fails when an option is missing. */
export function taskPictureOf(appearance: string, options: TaskImageOptions): string | null {
  // Read on demand: the calendar, for one, is drawn without anyone having to give a backColor.
  const frontColor = () => colorTextOf(options, 'frontColor')
  const backColor = () => colorTextOf(options, 'backColor')
  switch (appearance) {
    case TaskButtonImageAppearance.TodoCheckboxChecked:
      return getTodoCheckboxCheckedSvgResource(frontColor(), backColor())
    case TaskButtonImageAppearance.TodoProgress:
      return getTodoProgressSvgResource(frontColor(), backColor(), numberOf(options, 'progress'))
    case TaskButtonImageAppearance.TaskProgress:
      return getTaskProgressSvgResource(frontColor(), backColor(), numberOf(options, 'progress'))
    case TaskButtonImageAppearance.TaskPriority:
      return getTaskPrioritySvgResource(numberOf(options, 'priority'))
    case TaskButtonImageAppearance.TaskCalendar:
      return getTaskCalendarSvgResource(frontColor())
    case TaskButtonImageAppearance.TaskArrowRight:
      return getTaskArrowRightSvgResource(frontColor())
    case TaskButtonImageAppearance.TaskFallbackAvatar:
      return getTaskFallbackAvatarSvgResource(frontColor())
    case TaskButtonImageAppearance.TaskMemberMore:
      return getTaskMemberMoreSvgResource(frontColor())
    // An unknown appearance also ends here, as the empty checkbox, and so still needs frontColor.
    default:
      return getTodoCheckboxSvgResource(frontColor())
  }
}

function colorTextOf(options: TaskImageOptions, name: 'frontColor' | 'backColor'): string {
  const color = requiredOption(options, name)
  return typeof color === 'string' ? color : toCSSColor(color)
}

function numberOf(options: TaskImageOptions, name: 'progress' | 'priority'): number {
  // Text such as "0.5" becomes the number 0.5. The pictures compare progress with 0 and 1 by ===,
  // which text would never match.
  return Number(requiredOption(options, name))
}

function requiredOption<Name extends keyof TaskImageOptions>(
  options: TaskImageOptions,
  name: Name,
): NonNullable<TaskImageOptions[Name]> {
  const value = options[name]
  // Compares with null and undefined instead of testing for truth, because 0 is a valid progress
  // and a valid priority.
  if (value === null || value === undefined) throw new Error(`A task picture needs the option ${name}.`)
  return value
}
