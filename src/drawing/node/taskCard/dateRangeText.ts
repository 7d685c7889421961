/** Languages that need their region, so that every browser writes their dates in the same way. */
const LOCALES: ReadonlyMap<string, string> = new Map([
  ['ar', 'ar-SA'],
  ['es', 'es-ES'],
  ['id', 'id-ID'],
  ['ko', 'ko-KR'],
  ['th', 'th-TH'],
  ['vi', 'vi-VN'],
  ['kk', 'kk-KZ'],
])

/** Where the usual calendar or digits differ from those of all other dates in the map. */
const CALENDARS: ReadonlyMap<string, string> = new Map([
  ['ar', '-u-ca-gregory-nu-latn'],
  ['th', '-u-ca-gregory'],
])

const DEFAULT_LANGUAGE = 'en-US'

/**
 * Both days in the long form of the language, such as "May 4, 2026 - May 8, 2026". Null unless both are given; a day
 * that can't be written is left out.
 */
export function taskDateRangeText(start: number | null, due: number | null, language?: string): string | null {
  if (start === null || due === null) return null
  const writeDate = dateWriterFor(language || DEFAULT_LANGUAGE)
  const startText = writeDate(start)
  const dueText = writeDate(due)
  return startText !== null && dueText !== null ? `${startText} - ${dueText}` : startText
}

type DateWriter = (time: number) => string | null

/** Making a format takes far longer than using it. */
const writers = new Map<string, DateWriter>()

function dateWriterFor(language: string): DateWriter {
  let writer = writers.get(language)
  if (!writer) {
    writer = makeDateWriter(language)
    writers.set(language, writer)
  }
  return writer
}

function makeDateWriter(language: string): DateWriter {
  const locale = LOCALES.get(language) ?? language
  const mainLanguage = locale.split('-')[0]?.toLowerCase() ?? ''
  const format = formatOrNull(
    () =>
      // The long form of Thai dates names the era.
      new Intl.DateTimeFormat(
        `${locale}${CALENDARS.get(mainLanguage) ?? ''}`,
        mainLanguage === 'th' ? { year: 'numeric', month: 'long', day: 'numeric' } : { dateStyle: 'long' },
      ),
  )
  return time => formatOrNull(() => format?.format(time) ?? null)
}

/** Unknown languages and times that are no date make the browser throw. */
function formatOrNull<Result>(action: () => Result): Result | null {
  try {
    return action()
  } catch {
    return null
  }
}
