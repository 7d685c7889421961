import { type DeepWalk, runDeepWalk } from './deepWalk'

/** The JSON text of JSON data. The platform's own writer fails for trees that are deeper than its call stack. */
export function jsonTextOf(data: unknown): string {
  try {
    return JSON.stringify(data)
  } catch (error) {
    if (!(error instanceof RangeError)) throw error
    const pieces: string[] = []
    runDeepWalk(writeValue(data, pieces))
    return pieces.join('')
  }
}

function* writeValue(value: unknown, pieces: string[]): DeepWalk {
  if (typeof value !== 'object' || value === null) {
    pieces.push(JSON.stringify(value) ?? 'null')
    return
  }
  const isList = Array.isArray(value)
  let separator = isList ? '[' : '{'
  for (const [key, member] of Object.entries(value)) {
    if (!isList && member === undefined) continue
    pieces.push(isList ? separator : `${separator}${JSON.stringify(key)}:`)
    yield writeValue(member, pieces)
    separator = ','
  }
  if (separator !== ',') pieces.push(separator)
  pieces.push(isList ? ']' : '}')
}
