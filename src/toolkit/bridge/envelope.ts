import { jsonTextOf } from '../../basics/jsonText'
import { randomId } from '../../basics/randomId'

/** The long text that was joined last, and each of its pieces as it stands in an envelope. */
let joined: {
  readonly text: string
  readonly pieces: readonly string[]
  readonly escapedByPiece: ReadonlyMap<string, string>
} | null = null

/** What the host is handed for an event: JSON, in which the payload is JSON text again. */
export function envelopeOf(name: string, payload: object, token: string): string {
  const wrap = (content: object) => JSON.stringify({ name, param: jsonTextOf(content), ...(token && { token }) })
  if (!joined || !('content' in payload) || payload.content !== joined.text) return wrap(payload)
  const { pieces, escapedByPiece } = joined
  const gap = randomId()
  const [before, after] = wrap({ ...payload, content: gap }).split(gap)
  return [before, ...pieces.map(piece => escapedByPiece.get(piece)), after].join('')
}

/**
 * Joins a long text that will be sent as the `content` of an event, again and again with little changed. Escaping it
 * twice takes as long as writing it: the envelope is spared that for the pieces that the last such text had too.
 */
export function joinForHost(pieces: readonly string[]): string {
  const known = joined?.escapedByPiece
  const escapedByPiece = new Map(pieces.map(piece => [piece, known?.get(piece) ?? escaped(escaped(piece))]))
  joined = { text: pieces.join(''), pieces, escapedByPiece }
  return joined.text
}

const escaped = (text: string) => JSON.stringify(text).slice(1, -1)
