/*
 * Lays a chart out as blocks the size of a sheet, writes the rules that make the browser print
 * just these blocks, and shows one of them in a preview. The split decides how many blocks there
 * are and how far each shifts its copy of the chart. The rules find the blocks by their class
 * names, so both have to change together. The preview works on a clone and leaves the printed
 * blocks as they are.
 */
import type { Size } from '../../../basics/geometry/size'
import { px } from '../styles/classNames'
import { chartSlicer } from './chartSlices'
import type { PageSplit } from './pageSplit'

/** In all pages together. Some 2,000 pages of a usual plan have as many. */
const MAX_ELEMENTS = 100_000

/** The pages, column by column. Each holds a copy of its own slice of the chart. */
export function createPrintElement(chart: HTMLElement, content: Size, split: PageSplit, paper: Size): HTMLElement {
  const { rows, columns, scale } = split
  const isSinglePage = rows === 1 && columns === 1
  // A chart of 1588 by 500 at scale 0.5 is 250 high, so on a single A4 sheet it begins at (1123 -
  // 250) / 2 = 436.5. Several pages get no offset, because a gap would part slices that belong
  // together.
  const centring = (side: keyof Size) => px(isSinglePage ? (paper[side] - content[side] * scale) / 2 : 0)
  const sheet = { width: px(paper.width), height: px(paper.height), overflow: 'hidden' }

  const copySlice = chartSlicer(chart)
  // In the chart's own pixels: at scale 0.5 an A4 sheet covers 1588 by 2246 of them.
  const slice = { width: paper.width / scale, height: paper.height / scale }

  const container = block('print-pages-container', {})
  let elementCount = 0
  // Page `column * rows + row` of the result: with two rows, index 2 is the top of the second
  // column.
  for (let column = 0; column < columns; column++) {
    for (let row = 0; row < rows; row++) {
      const [x, y] = [column * slice.width, row * slice.height]
      const copy = copySlice({ ...slice, x, y })
      // The translation applies first, in unscaled pixels, and brings the slice's corner to the
      // origin; the scale then enlarges from there.
      Object.assign(copy.style, {
        transform: `scale(${scale}) translate(${px(-x)}, ${px(-y)})`,
        transformOrigin: '0 0',
      })
      // As large as the sheet, it cuts off what the copy holds beyond its slice.
      const clip = block('', { ...sheet, position: 'absolute', left: centring('width'), top: centring('height') })
      const page = block('print-page', { ...sheet, ...pageStyle })
      container.appendChild(page).appendChild(clip).append(copy)
      // Counted page by page, so that a chart that is too large fails before all its pages are
      // built.
      elementCount += page.querySelectorAll('*').length
      if (elementCount > MAX_ELEMENTS) throw new Error(`The chart is too large to print on ${rows * columns} pages`)
    }
  }
  return container
}

/**
 * These are inline, so the print rules need `!important` to lift the break after the last page,
 * which could add an empty sheet.
 */
const pageStyle = {
  position: 'relative',
  breakAfter: 'page',
  background: 'none',
  boxSizing: 'border-box',
  pointerEvents: 'none',
}

/** While these rules are in the page, it prints the chart's pages and nothing else. */
export function createPrintStyles(paper: Size, millimetres: Size): HTMLStyleElement {
  const style = document.createElement('style')
  style.id = 'gantt-print-styles'
  // The container may be a child of the body or lie deeper: the `:has` rule keeps the body's child
  // around it displayed. The sheet has no margin because each block already has the full size of
  // the paper.
  style.textContent = `@media print {
    * { -webkit-print-color-adjust: exact !important; print-color-adjust: exact !important; }
    html, body {
      display: block !important; width: auto !important; height: auto !important; min-height: 0 !important;
      margin: 0 !important; padding: 0 !important; overflow: visible !important; background: transparent !important;
      color-scheme: light !important;
    }
    body > * { display: none !important; }
    body > .print-pages-container { display: block !important; background: transparent !important; }
    body > :has(.print-pages-container) { display: block !important; background: transparent !important; }
    .print-pages-container {
      display: block !important; position: static !important; width: auto !important; height: auto !important;
    }
    .print-page {
      width: ${px(paper.width)} !important; height: ${px(paper.height)} !important; box-sizing: border-box !important;
      margin: 0 !important; padding: 0 !important; box-shadow: none !important; contain: strict;
      break-after: page; break-inside: avoid;
    }
    .print-page:last-child { break-after: auto !important; }
    .gantt-task-inner { box-shadow: none !important; }
    @page { size: ${millimetres.width}mm ${millimetres.height}mm; margin: 0; }
  }`
  return style
}

/** Shows one page in the container, as large as fits and in its middle. */
export function renderPreviewPage(container: HTMLElement, printElement: HTMLElement, index: number, paper: Size): void {
  const page = printElement.children[index]
  // An index without a page leaves the container as it was.
  if (!(page instanceof HTMLElement)) return
  const { paddingLeft, paddingRight, paddingTop, paddingBottom } = getComputedStyle(container)
  // `clientWidth` includes the padding, which the page must not cover.
  const width = container.clientWidth - Number.parseFloat(paddingLeft) - Number.parseFloat(paddingRight)
  const height = container.clientHeight - Number.parseFloat(paddingTop) - Number.parseFloat(paddingBottom)
  // A4 in a space of 397 by 1000 gets 0.5, the smaller ratio, and then a top margin of (1000 -
  // 561.5) / 2 = 219.25.
  const scale = Math.min(width / paper.width, height / paper.height)
  container.replaceChildren(
    styledCopy(page, {
      transform: `scale(${scale})`,
      transformOrigin: '0 0',
      marginLeft: px((width - paper.width * scale) / 2),
      marginTop: px((height - paper.height * scale) / 2),
    }),
  )
}

function block(className: string, style: Partial<CSSStyleDeclaration>): HTMLElement {
  const element = Object.assign(document.createElement('div'), { className })
  Object.assign(element.style, style)
  return element
}

/**
 * Appending the original itself would take it out of the pages to print.
 */
function styledCopy(original: HTMLElement, style: Partial<CSSStyleDeclaration>): HTMLElement {
  const copy = document.importNode(original, true)
  Object.assign(copy.style, style)
  return copy
}
