import { randomId } from '../../basics/randomId'

const uuidMap = new Map<string, string>()

/** A random id: a UUID, or 26 hexadecimal digits. The same key gives the same id for the life of the page. */
export function UUID(key = '', short = false): string {
  const id = uuidMap.get(key) ?? (short ? shortId() : randomId())
  if (key) uuidMap.set(key, id)
  return id
}

function shortId(): string {
  return 'xxxyxxxxxxxyxxxxxxxxxyxxxx'.replace(/./g, place =>
    (place === 'x' ? Math.floor(Math.random() * 16) : 8 + Math.floor(Math.random() * 4)).toString(16),
  )
}
