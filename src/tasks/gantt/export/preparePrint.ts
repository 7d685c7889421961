import type { Size } from '../../../basics/geometry/size'
import { clamp } from '../../../basics/numbers'
import type { GanttInputs } from '../state/inputs'
import { observable, type Stop, stopAll } from '../state/observable'
import { type MountGantt, mountCopy, type OffscreenCopy } from './offscreenCopy'
import { calculateSplit, type PageSplit, type ScaleMode } from './pageSplit'
import { type PaperName, pxToMm, resolvePaperSize } from './paper'
import { createPrintElement, createPrintStyles, renderPreviewPage } from './printPages'

const BLEED_LINE_PADDING = 36

/** The inputs are those of the copy that is printed. */
export interface PrintOptions extends Partial<GanttInputs> {
  /** A name, or millimetres. Every mode but "fullPage" needs it, and the orientation. */
  readonly pageSize?: PaperName | Size
  readonly orientation?: 'portrait' | 'landscape'
  /** By default "actual". */
  readonly scaleMode?: ScaleMode
  readonly customColumns?: number
  readonly customRows?: number
  /** Around the chart, in its pixels. */
  readonly padding?: number
  /** Shows one page at a time. It needs a size of its own. */
  readonly previewContainer?: HTMLElement
}

/** Put `printElement` into the body, print the page, and call `cleanup`. Sizes are in CSS pixels. */
export interface PrintJob {
  readonly totalPages: number
  readonly layout: PageSplit & { readonly pageWidth: number; readonly pageHeight: number }
  readonly paperDimensions: Size
  readonly printElement: HTMLElement
  /** The previewed page, from 0 on; null without a preview, like `goToPage`. */
  readonly currentPage: { readonly value: number } | null
  readonly goToPage: ((index: number) => void) | null
  readonly cleanup: () => void
}

export async function preparePrint(mount: MountGantt, options: PrintOptions): Promise<PrintJob> {
  const copy = await mountCopy(mount, options, options.padding ?? BLEED_LINE_PADDING)
  try {
    return makeJob(copy, options)
  } catch (error) {
    copy.remove()
    throw error
  }
}

function makeJob({ root, remove }: OffscreenCopy, options: PrintOptions): PrintJob {
  const { scaleMode, customColumns, customRows, previewContainer } = options
  const content = { width: root.offsetWidth, height: root.offsetHeight }
  const isFullPage = scaleMode === 'fullPage'
  const paper = isFullPage ? content : paperOf(options)
  const split = calculateSplit(content, paper, isFullPage ? 'fit' : scaleMode, customColumns, customRows)
  const printElement = createPrintElement(root, content, split, paper)
  const preview = previewContainer && showPreview(previewContainer, printElement, paper)
  // A sheet that is a hair smaller than the chart would be followed by a second one.
  const toMm = (length: number) => pxToMm(length, isFullPage ? Math.ceil : Math.round)
  const styles = createPrintStyles(paper, { width: toMm(paper.width), height: toMm(paper.height) })
  document.head.append(styles)

  return {
    totalPages: split.rows * split.columns,
    layout: { ...split, pageWidth: paper.width, pageHeight: paper.height },
    paperDimensions: paper,
    printElement,
    currentPage: preview?.currentPage ?? null,
    goToPage: preview?.goToPage ?? null,
    cleanup() {
      preview?.stop()
      remove()
      styles.remove()
      printElement.remove()
    },
  }
}

function paperOf({ pageSize, orientation }: PrintOptions): Size {
  if (!pageSize || !orientation) {
    throw new Error('pageSize and orientation are required when scaleMode is not fullPage')
  }
  const { width, height } = resolvePaperSize(pageSize)
  return orientation === 'landscape' ? { width: height, height: width } : { width, height }
}

function showPreview(container: HTMLElement, printElement: HTMLElement, paper: Size) {
  const currentPage = observable({ value: 0 })
  const draw = () => renderPreviewPage(container, printElement, currentPage.value, paper)
  const sizeOfContainer = () => `${container.clientWidth} ${container.clientHeight}`
  draw()
  let seenSize = sizeOfContainer()
  const observer = new ResizeObserver(() => {
    if (sizeOfContainer() === seenSize) return
    seenSize = sizeOfContainer()
    draw()
  })
  observer.observe(container)
  const stop: Stop = stopAll(
    () => observer.disconnect(),
    () => container.replaceChildren(),
  )
  return {
    currentPage,
    stop,
    goToPage(index: number): void {
      currentPage.value = clamp(Math.trunc(index) || 0, 0, printElement.childElementCount - 1)
      draw()
    },
  }
}
