import { type Path, svgPathDataOf } from '../../basics/geometry/path'
import type { HandDrawnOptions } from './handDrawnOptions'

type Sketch = (path: Path, options: HandDrawnOptions) => Path

/** How many path commands are kept at least; at most it is twice as many. A hand-drawn topic takes about 100. */
const KEPT_COMMANDS = 100_000

/**
 * Sketching takes far longer than finding the sketch again, and a change to one topic asks anew for all lines of its
 * parent. So the sketches that were asked for lately are kept, and the same path with the same options gets the very
 * same answer.
 */
export function rememberSketches(sketch: Sketch): Sketch {
  let recent = new Map<string, Path>()
  let older: ReadonlyMap<string, Path> = new Map()
  let recentCommands = 0
  return (path, options) => {
    const key = path.map(svgPathDataOf).join('') + JSON.stringify(options)
    const known = recent.get(key)
    if (known) return known
    const answer = older.get(key) ?? sketch(path, options)
    if (recentCommands >= KEPT_COMMANDS) {
      older = recent
      recent = new Map()
      recentCommands = 0
    }
    recent.set(key, answer)
    recentCommands += answer.length
    return answer
  }
}
