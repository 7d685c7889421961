// The only file that knows the animation library, and so the only one that knows its traps.
import { createTimeline, createTimer, engine, remove, set, spring } from 'animejs'
import { parseHexColor } from '../../../toolkit/color/colorMath'
import { blendPathData } from './pathData'

/** What can be set and tweened. Lengths are pixels, angles degrees. */
export interface AnimatedValues {
  readonly opacity?: number
  /** The transform functions are independent of each other, and always apply in this order. */
  readonly translateX?: number
  readonly translateY?: number
  readonly rotate?: number
  readonly scale?: number
  readonly scaleX?: number
  readonly scaleY?: number
  readonly skewX?: number
  readonly skewY?: number
  readonly width?: number
  readonly height?: number
  readonly outlineWidth?: number
  readonly color?: string
  readonly backgroundColor?: string
  readonly fill?: string
  readonly stroke?: string
  readonly strokeDashoffset?: number
  readonly clipPath?: string
  readonly filter?: string
  /** Of an `svg` element; for tweens alone. */
  readonly viewBox?: string
  /** Of a `Scroller`. */
  readonly scrollOffset?: number
}

export type DrawnElement = HTMLElement | SVGElement
export interface Scroller {
  scrollOffset: number
}
export type TweenTarget = DrawnElement | Scroller

/** A single value is reached from the present one. */
export type TweenValues = {
  readonly [Name in keyof AnimatedValues]?:
    | AnimatedValues[Name]
    | readonly [from: NonNullable<AnimatedValues[Name]>, to: NonNullable<AnimatedValues[Name]>]
}

export interface Timing {
  /** In milliseconds, like `delay`. */
  readonly duration?: number
  readonly delay?: number
  /** "linear", a name like "easeInOutQuart", or "spring(mass, stiffness, damping, velocity)". */
  readonly easing?: string
  /** Plays backwards after playing forwards, which takes twice the duration. */
  readonly returns?: boolean
}

type Name = keyof AnimatedValues
type Value = number | string

/** Shows the values at once. Tweens of the same values on the target end there. */
export function setValues(target: TweenTarget, values: AnimatedValues): void {
  const transform: Record<string, Value> = {}
  for (const [name, value] of entriesOf<Value>(values)) {
    if (isTweening(target)) remove(target, undefined, name)
    // The library would read the computed style first, which costs a page of many boxes dearly.
    if (transformUnits.has(name)) transform[name] = withUnit(name, value)
    else if ('style' in target) Object.assign(target.style, { [name]: withUnit(name, value) })
    else Object.assign(target, { [name]: value })
  }
  if (Object.keys(transform).length > 0) set(target, transform)
}

/** Whether a timeline that is playing now has a tween for the target. */
export function isTweening(target: TweenTarget): boolean {
  for (const targets of playingTargets) if (targets.has(target)) return true
  return false
}

/** Gives the path a single dash of its whole length and answers that length: an offset of as much hides the stroke. */
export function prepareStrokeDash(path: SVGGeometryElement): number {
  const length = path.getTotalLength()
  path.setAttribute('stroke-dasharray', String(length))
  return length
}

/** Tweens that start together. It is filled first and then played once. */
export class Timeline {
  // Composing makes the library render all earlier tweens for each new one.
  private readonly timeline = createTimeline({ autoplay: false, composition: false })
  private readonly targets = new Set<object>()
  private length = 0
  private end: (() => void) | null = null

  constructor(private readonly defaults: Timing & { readonly duration: number }) {}

  /** Start values show from now on, also those of a tween that begins later. */
  add(target: TweenTarget, values: TweenValues, timing: Timing = {}): this {
    const properties: Record<string, Value | Value[]> = {}
    const startValues: Record<string, Value> = {}
    for (const [name, value] of entriesOf<Value | readonly [Value, Value]>(values)) {
      // Where a drawn element has such an attribute the library tweens that, while the style is what shows.
      if ((name === 'fill' || name === 'stroke') && 'style' in target) target.removeAttribute(name)
      if (typeof value !== 'object') {
        properties[name] = blendable(name, value)
        continue
      }
      properties[name] = value.map(each => blendable(name, each))
      if (!isAttribute(target, name)) startValues[name] = value[0]
    }
    setValues(target, startValues)
    return Object.keys(properties).length > 0 ? this.addTween(target, properties, timing) : this
  }

  /** Turns the outline of a path into another. */
  addPathMorph(path: Element, to: string, timing: Timing = {}): this {
    const from = path.getAttribute('d') ?? ''
    if (from === to) return this
    const pathDataAt = blendPathData(from, to)
    const morph = {
      set progress(progress: number) {
        path.setAttribute('d', pathDataAt(progress))
      },
    }
    return this.addTween(morph, { progress: [0, 1] }, timing)
  }

  /** Resolves when the last tween has had its time, or on `stop`; at once when there is none. */
  play(): Promise<void> {
    if (this.targets.size === 0) return Promise.resolve()
    return new Promise(resolve => {
      this.timeline.play()
      // The library's own promise never settles when a later tween replaces one of these.
      const timer = createTimer({
        duration: Math.max(this.length, 1),
        onUpdate: noteFrame,
        onComplete: () => this.end?.(),
      })
      this.end = () => {
        this.end = null
        timer.cancel()
        this.timeline.cancel()
        noteEnd(this.targets)
        resolve()
      }
      noteStart(this.targets)
    })
  }

  /** Leaves everything where it is now. */
  stop(): void {
    this.end?.()
  }

  private addTween(target: object, properties: Record<string, Value | Value[]>, timing: Timing): this {
    const { duration = this.defaults.duration, delay = 0, easing = this.defaults.easing, returns = false } = timing
    const repetition = { loop: returns ? 1 : 0, alternate: returns }
    this.timeline.add(target, { ...properties, ...repetition, duration, ease: easeOf(easing) }, delay)
    this.targets.add(target)
    this.length = Math.max(this.length, delay + duration * (returns ? 2 : 1))
    return this
  }
}

// A hidden page has no animation frames, and a talk must go on there too: a timer stands in while something plays.
const FRAME_PATIENCE = 50
const playingTargets = new Set<ReadonlySet<object>>()
let frameWatch: ReturnType<typeof setInterval> | undefined
let hadFrame = false

function noteFrame(): void {
  hadFrame = true
}

function noteStart(targets: ReadonlySet<object>): void {
  playingTargets.add(targets)
  if (playingTargets.size > 1) return
  engine.pauseOnDocumentHidden = false
  frameWatch = setInterval(() => {
    if (!hadFrame) engine.update()
    hadFrame = false
  }, FRAME_PATIENCE)
}

function noteEnd(targets: ReadonlySet<object>): void {
  playingTargets.delete(targets)
  if (playingTargets.size === 0) clearInterval(frameWatch)
}

function easeOf(easing = 'linear'): string | ((progress: number) => number) {
  const springNumbers = /^spring\((.*)\)$/.exec(easing)?.[1]
  // The library plays "easeInQuart" as linear without a word: it says "inQuart".
  if (springNumbers === undefined) return easing.replace(/^ease([IO])/, (_, first: string) => first.toLowerCase())
  const [mass = 1, stiffness = 100, damping = 10, velocity = 0] = springNumbers.split(',').map(Number)
  // Its springs weigh at least 1, and the spring itself in place of its curve would set the duration.
  return spring({ mass: 1, stiffness: stiffness / mass, damping: damping / mass, velocity }).ease
}

const transformUnits: ReadonlyMap<Name, string> = new Map([
  ['translateX', 'px'],
  ['translateY', 'px'],
  ['rotate', 'deg'],
  ['scale', ''],
  ['scaleX', ''],
  ['scaleY', ''],
  ['skewX', 'deg'],
  ['skewY', 'deg'],
])
const lengthNames: ReadonlySet<Name> = new Set(['width', 'height', 'outlineWidth'])
const colorNames: ReadonlySet<Name> = new Set(['color', 'backgroundColor', 'fill', 'stroke'])

function entriesOf<T>(values: TweenValues): [Name, T][] {
  return Object.entries(values).filter(([, value]) => value !== undefined) as [Name, T][]
}

/** The library tweens these as attributes of a drawing; a style of the same name would hide the tween. */
function isAttribute(target: TweenTarget, name: Name): boolean {
  return target instanceof SVGElement && (name === 'viewBox' || name === 'width' || name === 'height')
}

function withUnit(name: Name, value: Value): Value {
  const unit = lengthNames.has(name) ? 'px' : transformUnits.get(name)
  return unit ? `${value}${unit}` : value
}

function blendable(name: Name, value: Value): Value {
  return colorNames.has(name) ? rgbaTextOf(String(value)) : withUnit(name, value)
}

let colorReader: CanvasRenderingContext2D | null = null

/** The library blends no named colors. What is no color at all, such as "none", counts as transparent. */
function rgbaTextOf(color: string): string {
  colorReader ??= document.createElement('canvas').getContext('2d')
  if (!colorReader) return color
  colorReader.fillStyle = 'transparent'
  colorReader.fillStyle = color
  const opaque = parseHexColor(colorReader.fillStyle)
  return opaque ? `rgba(${opaque.r},${opaque.g},${opaque.b},1)` : colorReader.fillStyle
}
