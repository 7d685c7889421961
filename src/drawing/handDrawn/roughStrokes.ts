import type { Path, PathCommand } from '../../basics/geometry/path'
import { combinePoints, type Point, zeroPoint } from '../../basics/geometry/point'
import { pathCommandOf, roughPathOps } from './generator'
import { type HandDrawnOptions, LONGEST_SKETCHED_PATH } from './handDrawnOptions'
import { rememberSketches } from './sketchMemory'

/** Hand-drawn strokes along a path; none for an empty or absent path. The path is one line or one outline. */
export function roughStrokePath(path: Path | null | undefined, options: HandDrawnOptions): Path {
  if (!path || path.length === 0) return []
  return path.length > LONGEST_SKETCHED_PATH ? path : rememberedStrokes(path, options)
}

const rememberedStrokes = /* @__PURE__ */ rememberSketches((path, options) =>
  sealStrokes(roughPathOps(path, options).map(pathCommandOf), path.includes('close'), options),
)

/** A run of commands, both indexes included; the first one is a move. */
interface Stroke {
  readonly first: number
  readonly last: number
}

/**
 * The generator draws every segment on its own, so that the strokes don't meet at the corners. Here each stroke is made
 * to begin where the one before it ends: in the middle between the two loose ends.
 */
function sealStrokes(commands: readonly PathCommand[], isClosed: boolean, options: HandDrawnOptions): Path {
  const { disableMultiStroke = false, skipedSealPoints = [], smoothLinkPoint = false } = options
  const sealed = [...commands]
  const strokes = strokesOf(commands)
  const rounds = disableMultiStroke
    ? [strokes]
    : [strokes.filter((_, index) => index % 2 === 0), strokes.filter((_, index) => index % 2 === 1)]
  for (const round of rounds) {
    round.forEach((stroke, index) => {
      const previous = index > 0 || isClosed ? round.at(index - 1) : undefined
      if (!previous || skipedSealPoints.includes(index)) return
      const joint = combinePoints(
        endOf(commands[previous.last]!),
        endOf(commands[stroke.first]!),
        (a, b) => (a + b) / 2,
      )
      sealed[previous.last] = endingAt(commands[previous.last]!, joint, smoothLinkPoint)
      sealed[stroke.first] = { moveTo: joint }
    })
  }
  return sealed
}

function strokesOf(commands: readonly PathCommand[]): readonly Stroke[] {
  const starts = commands.flatMap((command, index) => (isMove(command) ? [index] : []))
  return starts
    .map((first, index) => ({ first, last: (starts[index + 1] ?? commands.length) - 1 }))
    .filter(({ first, last }) => last > first)
}

function isMove(command: PathCommand): boolean {
  return command !== 'close' && 'moveTo' in command
}

function endOf(command: PathCommand): Point {
  if (command === 'close') return zeroPoint
  if ('moveTo' in command) return command.moveTo
  if ('lineTo' in command) return command.lineTo
  return 'cubicTo' in command ? command.cubicTo : command.quadTo
}

function endingAt(command: PathCommand, end: Point, isSmooth: boolean): PathCommand {
  if (command === 'close' || !('cubicTo' in command)) return { lineTo: end }
  return { cubicTo: end, cp1: command.cp1, cp2: isSmooth ? end : command.cp2 }
}
