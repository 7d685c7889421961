import { LinePattern } from '../../toolkit/vocabulary/patterns'

/** How the generator of hand-drawn strokes draws. What is absent is left to the generator. */
export interface HandDrawnOptions {
  /** The stroke width of a hatched fill; the generator itself does not read it. */
  readonly fillWidth?: number
  // The generator answers geometry alone: the colors only say that there is a stroke, and a fill.
  readonly stroke?: string
  readonly fill?: string
  readonly strokeWidth?: number
  readonly fillStyle?: 'zigzag' | 'solid' | 'hachure'
  /** The same path, options and seed always give the same drawing. */
  readonly seed?: number
  /** 0 counts as not given. */
  readonly roughness?: number
  /** Draws every segment once; otherwise it is drawn twice. */
  readonly disableMultiStroke?: boolean
  readonly disableMultiStrokeFill?: boolean
  readonly hachureGap?: number
  /** In degrees. */
  readonly hachureAngle?: number
  /** Keeps the ends of the segments where they are. */
  readonly preserveVertices?: boolean
  /** The strokes, by index, that don't begin where the stroke before them ends. */
  readonly skipedSealPoints?: readonly number[]
  /** Lets curves run smoothly into the joint at their end. */
  readonly smoothLinkPoint?: boolean
}

const FILL_WIDTH = 8

export const HAND_DRAWN_SEED = 10

export function handDrawnBaseOptions(): HandDrawnOptions {
  return {
    fillWidth: FILL_WIDTH,
    stroke: '#ffffff',
    strokeWidth: 8,
    fill: '#ffffff',
    fillStyle: 'zigzag',
    seed: HAND_DRAWN_SEED,
    roughness: 1,
    disableMultiStroke: true,
    disableMultiStrokeFill: true,
    hachureGap: FILL_WIDTH * 0.9,
  }
}

export function isHandDrawnLinePattern(linePattern: string): boolean {
  return linePattern === LinePattern.HandDrawnSolid || linePattern === LinePattern.HandDrawnDash
}

/** In commands or corners. A longer outline is drawn plain: it would take seconds, and overflow the generator's stack. */
export const LONGEST_SKETCHED_PATH = 4000
