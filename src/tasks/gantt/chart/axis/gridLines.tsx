/*
 * Draws the lines of the chart's grid in one of two ways, chosen by gridRenderMode: as repeated
 * CSS gradients or as a single SVG path. GridCell reads the line colour from a CSS property on its
 * own element, reads it again when the theme attribute changes, and hands it to whichever way is
 * in use.
 */
import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import type { GanttInputs } from '../../state/inputs'
import { useGanttConfig, useGanttStore } from '../../state/lookups'
import { cellWidthOf } from '../../state/sizes'
import { px } from '../../styles/classNames'
import { finestCellsOf } from './dayLayers'

const FALLBACK_COLOR = '#e4e7eb'

interface GridCellProps extends Pick<GanttInputs, 'gridRenderMode'> {
  readonly height: number
}

/** The lines between the cells, in the colour of this chart's theme. */
export function GridCell({ gridRenderMode, height }: GridCellProps) {
  const layer = useRef<HTMLDivElement>(null)
  const [color, setColor] = useState(FALLBACK_COLOR)
  useLayoutEffect(() => {
    const element = layer.current!
    // An empty value, as for a property that isn't set, keeps the last known colour.
    const readColor = () =>
      setColor(known => getComputedStyle(element).getPropertyValue('--color-divider-on-surface').trim() || known)
    readColor()
    const observer = new MutationObserver(readColor)
    observer.observe(element.closest('.gantt-root') ?? element, { attributeFilter: ['data-theme'] })
    return () => observer.disconnect()
  }, [])

  const Lines = gridRenderMode === 'canvas' ? GridCellTiles : GridCellSvg
  return (
    <div ref={layer} class="gantt-layer">
      <Lines color={color} height={height} />
    </div>
  )
}

interface LinesProps {
  readonly color: string
  readonly height: number
}

/**
 * Repeated backgrounds, which leave the outer right and bottom edges without a line. They are gradients, since
 * pictures would have to be drawn and loaded anew at each step of a zoom.
 */
function GridCellTiles({ color }: LinesProps) {
  const { config } = useGanttConfig()
  const [column, row] = [px(cellWidthOf(config, useGanttStore())), px(config.rowHeight)]
  // With a column of 40px the gradient is transparent up to 39px and coloured from there: the stop
  // at 0 is moved up to the one before it, which makes a hard edge.
  const linesAt = (edge: 'right' | 'bottom') => ({
    [edge]: edge === 'right' ? column : row,
    backgroundImage: `linear-gradient(to ${edge}, transparent calc(100% - 1px), ${color} 0)`,
    backgroundSize: `${column} ${row}`,
  })
  return (
    <>
      <div class="gantt-layer" style={linesAt('right')} />
      <div class="gantt-layer" style={linesAt('bottom')} />
    </>
  )
}

function GridCellSvg({ color, height }: LinesProps) {
  const { rowHeight } = useGanttConfig().config
  const store = useGanttStore()
  const width = store.chartFullWidth
  // A stroke is centred on its path, so half a pixel inward it fills the cell's last pixel: left
  // 80 and width 40 give 119.5, covering 119 to 120.
  const verticals = finestCellsOf(store).map(cell => `M${cell.left + cell.width - 0.5} 0V${height}`)
  // Rounded up to count a row cut short: height 100 with rows of 40 gives 3 lines.
  const horizontals = Array.from(
    { length: Math.ceil(height / rowHeight) },
    (_, row) => `M0 ${(row + 1) * rowHeight - 0.5}H${width}`,
  )
  return (
    <svg class="gantt-layer" width={width} height={height} aria-hidden="true">
      <path d={[...verticals, ...horizontals].join('')} stroke={color} stroke-width="1" fill="none" />
    </svg>
  )
}
