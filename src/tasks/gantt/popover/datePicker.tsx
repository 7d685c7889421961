import { useLayoutEffect, useRef } from 'preact/hooks'
import type { Stop } from '../state/observable'
import type { CalendarOptions } from './calendar'

/** The style sheet makes it this high, with or without the time. */
export const DATE_PICKER_HEIGHT = 296

export interface DatePickerProps extends CalendarOptions {
  readonly platform: string
}

/** A month to pick a day from. It keeps the inputs that it was opened with. */
export function DatePicker(props: DatePickerProps) {
  const place = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    let isGone = false
    let stop: Stop | undefined
    void import('./calendar').then(({ showCalendar }) => {
      if (!isGone) stop = showCalendar(place.current!, props)
    })
    return () => {
      isGone = true
      stop?.()
    }
  }, [])

  return (
    <div
      ref={place}
      class="calendar-root mcs is-inline"
      data-theme={props.dark ? 'dark' : 'light'}
      data-platform={props.platform}
    />
  )
}
