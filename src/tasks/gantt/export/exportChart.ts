import type { GanttInputs } from '../state/inputs'
import { type MountGantt, mountCopy, type OffscreenCopy } from './offscreenCopy'
import { stylePropertiesInUse } from './styleProperties'
import { truncateTextToFit } from './truncateText'

const DEFAULT_SCALE = 2
const DEFAULT_QUALITY = 1
const MAX_SAFE_ASPECT_RATIO = 20
const MIN_SAFE_ASPECT_RATIO = 0.05

/** The inputs are those of the copy that is drawn. */
export interface ExportOptions extends Partial<GanttInputs> {
  /** Anything but "png" gives a JPEG. */
  readonly format?: string
  /** Pixels of the picture for one of the chart. */
  readonly scale?: number
  /** Of a JPEG, from 0 to 1. */
  readonly quality?: number
  /** Around the chart, in its pixels. */
  readonly padding?: number
  /** Answers the scale to use. Without it, a picture that is too large for the page's canvases fails. */
  readonly canvasScaleLimiter?: (width: number, height: number, scale: number) => Promise<number>
}

export interface ExportResult {
  readonly blob: Blob
  readonly mimeType: 'image/png' | 'image/jpeg'
  /** In pixels of the picture. */
  readonly width: number
  readonly height: number
  readonly scaledBy: number
  /** Absent when there is none. */
  readonly warnings?: readonly string[]
}

export async function exportChart(mount: MountGantt, options: ExportOptions): Promise<ExportResult> {
  const { format = 'jpeg', scale = DEFAULT_SCALE, quality = DEFAULT_QUALITY, padding = 0, ...rest } = options
  const { canvasScaleLimiter, ...inputs } = rest
  const copy = await mountCopy(mount, inputs, padding)
  try {
    const { scrollWidth: width, scrollHeight: height } = copy.container
    const warnings: string[] = []
    if (width / height > MAX_SAFE_ASPECT_RATIO || width / height < MIN_SAFE_ASPECT_RATIO) {
      warnings.push('Extreme aspect ratio may result in suboptimal layout')
    }
    const scaledBy = canvasScaleLimiter ? await canvasScaleLimiter(width, height, scale) : scale
    if (scaledBy < scale) warnings.push(`Scale adjusted from ${scale} to ${scaledBy} by canvasScaleLimiter`)

    const canvas = await rasterise(copy, width, height, scaledBy)
    const mimeType = format === 'png' ? 'image/png' : 'image/jpeg'
    const blob = await new Promise<Blob | null>(resolve => canvas.toBlob(resolve, mimeType, quality))
    if (!blob) throw new Error(`Failed to create ${format.toUpperCase()} blob`)
    return {
      blob,
      mimeType,
      width: canvas.width,
      height: canvas.height,
      scaledBy,
      ...(warnings.length > 0 && { warnings }),
    }
  } finally {
    copy.remove()
  }
}

async function rasterise({ container, root }: OffscreenCopy, width: number, height: number, scale: number) {
  const { domToCanvas } = await import('modern-screenshot')
  // Here and not on the rasteriser's own copy, which is never laid out.
  for (const text of root.querySelectorAll<HTMLElement>('.truncate, .gantt-task-text')) truncateTextToFit(text)
  for (const bar of root.querySelectorAll<HTMLElement>('.gantt-task-inner')) bar.style.boxShadow = 'none'
  // What a JPEG leaves uncovered is black. As an option of its own, the colour would cost a pass over every pixel.
  const { backgroundColor } = getComputedStyle(root)
  const includeStyleProperties = stylePropertiesInUse(container)
  return domToCanvas(container, { width, height, scale, style: { backgroundColor }, includeStyleProperties })
}
