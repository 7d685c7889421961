/** A displacement in view units. Points and vectors are interchangeable wherever both are accepted. */
export interface Vector {
  readonly x: number
  readonly y: number
}

export const zeroVector: Vector = Object.freeze({ x: 0, y: 0 })

export function horizontalVectorOf(length = 1): Vector {
  return { x: length, y: 0 }
}

export function addVector(a: Vector, b: Vector): Vector {
  return { x: a.x + b.x, y: a.y + b.y }
}

/** The vector that leads from one point (the origin by default) to p. */
export function vectorFor(p: Vector, from: Vector = zeroVector): Vector {
  return { x: p.x - from.x, y: p.y - from.y }
}

export function dotProduct(a: Vector, b: Vector): number {
  return a.x * b.x + a.y * b.y
}

export function crossProduct(a: Vector, b: Vector): number {
  return a.x * b.y - a.y * b.x
}

export function lengthOfVector(v: Vector): number {
  return Math.sqrt(v.x * v.x + v.y * v.y)
}

/** The vector stretched to a length, or to what a function makes of its present length; a zero vector stays itself. */
export function vectorWithLength(v: Vector, length: number | ((current: number) => number)): Vector {
  const current = lengthOfVector(v)
  if (current === 0) return v
  const scale = (typeof length === 'number' ? length : length(current)) / current
  return { x: v.x * scale, y: v.y * scale }
}

/** The signed angle that turns a onto b, in (−π, π]; positive is clockwise on screen. */
export function angleBetweenVectors(a: Vector, b: Vector): number {
  // Plus 0, because a cross product of -0 would make a half turn of -π.
  return Math.atan2(crossProduct(a, b) + 0, dotProduct(a, b))
}

export function rotateVector(v: Vector, angle: number): Vector {
  const cos = Math.cos(angle)
  const sin = Math.sin(angle)
  return { x: v.x * cos - v.y * sin, y: v.x * sin + v.y * cos }
}

export function invertVector<T extends Vector>(v: T): T & Vector {
  return { ...v, x: -v.x, y: -v.y }
}

export function scaleVector<T extends Vector>(v: T, sx: number, sy = sx): T & Vector {
  return { ...v, x: v.x * sx, y: v.y * sy }
}

export function radiansFromDegrees(degrees: number): number {
  return (Math.PI * degrees) / 180
}
