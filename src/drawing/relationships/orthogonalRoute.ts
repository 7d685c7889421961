import { isPointNear, type Point, translate } from '../../basics/geometry/point'
import type { Vector } from '../../basics/geometry/vector'
import { isNearlyEqual } from '../../basics/numbers'
import {
  isHorizontalGrowthDirection,
  isVerticalGrowthDirection,
  oppositeGrowthDirection,
} from '../../layout/queries/growthDirections'
import type { LinearGrowthDirection } from '../../toolkit/vocabulary/growthDirection'

type Direction = LinearGrowthDirection

/** Of equally good routes, the one that arrives in the earlier direction is taken. */
const DIRECTIONS: readonly Direction[] = ['up', 'right', 'down', 'left']

/** What a turn costs, as a length. */
const TURN_COST = 1

/** How far a line steps aside before it runs back along itself. */
const SIDE_STEP = 50

const SIDE_STEPS: Readonly<Record<Direction, Vector>> = {
  up: { x: 0, y: -SIDE_STEP },
  right: { x: SIDE_STEP, y: 0 },
  down: { x: 0, y: SIDE_STEP },
  left: { x: -SIDE_STEP, y: 0 },
}

/** A way from one point to the next. */
interface Connection {
  readonly firstDirection: Direction
  readonly lastDirection: Direction
  /** The lengths of its legs and the price of its own turns. */
  readonly cost: number
  /** After the start, up to and including the end. */
  readonly points: readonly Point[]
}

/** The best route so far that reaches a point in a direction. */
interface Arrival {
  readonly direction: Direction
  readonly cost: number
  readonly points: readonly Point[]
  readonly previous: Arrival | null
}

/**
 * The shortest line of horizontal and vertical legs through the points in order, with few turns. It never turns back on
 * the spot: where it has to run back, it steps aside first. Null where that is impossible, as at a last point that lies
 * behind the one before it.
 */
export function searchOrthogonalRoute(points: readonly [Point, ...Point[]]): readonly Point[] | null {
  const [start] = points
  let arrivals: readonly Arrival[] = DIRECTIONS.map(direction => ({
    direction,
    cost: 0,
    points: [start],
    previous: null,
  }))
  for (let k = 1; k < points.length; k++) {
    const leg = { before: points[k - 2] ?? null, from: points[k - 1]!, to: points[k]!, after: points[k + 1] ?? null }
    arrivals = bestOfEachDirection(arrivalsAlong(leg, arrivals))
  }
  const [first, ...others] = arrivals
  if (!first) return null
  const best = others.reduce((least, each) => (each.cost < least.cost ? each : least), first)
  return pointsUpTo(best)
}

function pointsUpTo(arrival: Arrival): readonly Point[] {
  const pieces: (readonly Point[])[] = []
  for (let each: Arrival | null = arrival; each; each = each.previous) pieces.push(each.points)
  return pieces.reverse().flat()
}

function bestOfEachDirection(arrivals: readonly Arrival[]): readonly Arrival[] {
  return DIRECTIONS.flatMap(direction => {
    const candidates = arrivals.filter(arrival => arrival.direction === direction)
    return candidates.length === 0 ? [] : [candidates.reduce((least, each) => (each.cost < least.cost ? each : least))]
  })
}

/** Two points to connect, with the points next to them on the line. */
interface Leg {
  readonly before: Point | null
  readonly from: Point
  readonly to: Point
  readonly after: Point | null
}

function arrivalsAlong(leg: Leg, previousArrivals: readonly Arrival[]): readonly Arrival[] {
  if (isPointNear(leg.from, leg.to)) {
    return previousArrivals.flatMap(previous => arrivalsAtRepeatedPoint(leg, previous))
  }
  const connections = connectionsAlong(leg)
  return previousArrivals.flatMap(previous =>
    connections
      .filter(({ firstDirection }) => firstDirection !== oppositeGrowthDirection(previous.direction))
      .map(({ firstDirection, lastDirection, cost, points }) => ({
        direction: lastDirection,
        cost: previous.cost + cost + (firstDirection === previous.direction ? 0 : TURN_COST),
        points,
        previous,
      })),
  )
}

/** The line passes on, or turns back by way of a square loop. */
function arrivalsAtRepeatedPoint({ from, to, after }: Leg, previous: Arrival): readonly Arrival[] {
  const { direction } = previous
  const onwards = after && axisDirectionBetween(to, after)
  if (!onwards || onwards !== oppositeGrowthDirection(direction)) return [{ ...previous, points: [to], previous }]
  return sidesAcross(direction).map(side => {
    const corner = translate(from, SIDE_STEPS[side])
    return {
      direction: onwards,
      cost: previous.cost + 4 * (SIDE_STEP + TURN_COST),
      points: [corner, translate(corner, SIDE_STEPS[direction]), translate(from, SIDE_STEPS[direction]), to],
      previous,
    }
  })
}

function connectionsAlong({ before, from, to, after }: Leg): readonly Connection[] {
  const distance = Math.abs(to.x - from.x) + Math.abs(to.y - from.y)
  const direction = axisDirectionBetween(from, to)
  if (!direction) return slantedConnections(from, to, distance)

  const sidesteps = (sides: readonly Direction[]) =>
    sides.map(side => ({
      firstDirection: side,
      lastDirection: oppositeGrowthDirection(side),
      cost: distance + 2 * (SIDE_STEP + TURN_COST),
      points: [translate(from, SIDE_STEPS[side]), translate(to, SIDE_STEPS[side]), to],
    }))
  const back = oppositeGrowthDirection(direction)
  return [
    { firstDirection: direction, lastDirection: direction, cost: distance, points: [to] },
    // Back along the leg before: around the side that the line does not go on to.
    ...(before && after && axisDirectionBetween(before, from) === back
      ? sidesteps(sidesTowards(to, after, direction).map(oppositeGrowthDirection))
      : []),
    // The next leg runs back along this one, which therefore keeps away from where the line came from.
    ...(before && after && axisDirectionBetween(to, after) === back
      ? sidesteps(sidesTowards(before, from, direction))
      : []),
  ]
}

/** With one corner, or with two and a middle leg half-way. */
function slantedConnections(from: Point, to: Point, distance: number): readonly Connection[] {
  const across: Direction = to.x > from.x ? 'right' : 'left'
  const along: Direction = to.y > from.y ? 'down' : 'up'
  const middle = { x: (from.x + to.x) / 2, y: (from.y + to.y) / 2 }
  const oneTurn = distance + TURN_COST
  const twoTurns = distance + 2 * TURN_COST
  return [
    { firstDirection: across, lastDirection: along, cost: oneTurn, points: [{ x: to.x, y: from.y }, to] },
    { firstDirection: along, lastDirection: across, cost: oneTurn, points: [{ x: from.x, y: to.y }, to] },
    {
      firstDirection: across,
      lastDirection: across,
      cost: twoTurns,
      points: [{ x: middle.x, y: from.y }, { x: middle.x, y: to.y }, to],
    },
    {
      firstDirection: along,
      lastDirection: along,
      cost: twoTurns,
      points: [{ x: from.x, y: middle.y }, { x: to.x, y: middle.y }, to],
    },
  ]
}

/** Null for a slanted way, and for points that coincide. */
function axisDirectionBetween(from: Point, to: Point): Direction | null {
  if (isPointNear(from, to)) return null
  if (isNearlyEqual(from.x, to.x)) return to.y > from.y ? 'down' : 'up'
  if (isNearlyEqual(from.y, to.y)) return to.x > from.x ? 'right' : 'left'
  return null
}

/** The side on which one point lies from another, across a direction; both sides when they are level. */
function sidesTowards(from: Point, to: Point, direction: Direction): readonly Direction[] {
  const [low, high] = sidesAcross(direction)
  const offset = isVerticalGrowthDirection(direction) ? to.x - from.x : to.y - from.y
  if (offset === 0) return [low, high]
  return [offset > 0 ? high : low]
}

function sidesAcross(direction: Direction): readonly [Direction, Direction] {
  return isHorizontalGrowthDirection(direction) ? ['up', 'down'] : ['left', 'right']
}
