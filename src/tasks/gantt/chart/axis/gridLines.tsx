import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import { rememberingLast } from '../../../../toolkit/basics/remembering'
import type { GanttInputs } from '../../state/inputs'
import { useGanttConfig, useGanttStore } from '../../state/lookups'
import { cellWidthOf } from '../../state/sizes'
import { px } from '../../styles/classNames'
import { finestCellsOf } from './dayLayers'
import { toBottomGridCellURL, toRightGridCellURL, toTopLeftGridCellURL } from './gridImages'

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
    const readColor = () =>
      setColor(known => getComputedStyle(element).getPropertyValue('--color-divider-on-surface').trim() || known)
    readColor()
    const observer = new MutationObserver(readColor)
    observer.observe(element.closest('.gantt-root') ?? element, { attributeFilter: ['data-theme'] })
    return () => observer.disconnect()
  }, [])

  const Lines = gridRenderMode === 'canvas' ? GridCellCanvas : GridCellSvg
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

/** Three areas of repeated pictures, which leave the outer right and bottom edges without a line. */
function GridCellCanvas({ color }: LinesProps) {
  const { config } = useGanttConfig()
  const areas = areasOf(cellWidthOf(config, useGanttStore()), config.rowHeight, color)
  return (
    <>
      {Object.entries(areas).map(([name, style]) => (
        <div key={name} class="gantt-layer" style={style} />
      ))}
    </>
  )
}

/** The header and the body ask for the same pictures, and drawing them is much of a zoom step. */
const areasOf = rememberingLast(drawAreas)

function drawAreas(cellWidth: number, rowHeight: number, color: string) {
  const [column, row] = [px(cellWidth), px(rowHeight)]
  const tiles = (imageOf: typeof toTopLeftGridCellURL) => ({
    backgroundImage: `url("${imageOf(cellWidth, rowHeight, color)}")`,
    backgroundSize: `${column} ${row}`,
  })
  return {
    inner: { inset: `0 ${column} ${row} 0`, ...tiles(toTopLeftGridCellURL) },
    lastRow: { inset: `auto ${column} 0 0`, height: row, ...tiles(toBottomGridCellURL) },
    lastColumn: { inset: `0 0 ${row} auto`, width: column, ...tiles(toRightGridCellURL) },
  }
}

function GridCellSvg({ color, height }: LinesProps) {
  const { rowHeight } = useGanttConfig().config
  const store = useGanttStore()
  const width = store.chartFullWidth
  const verticals = finestCellsOf(store).map(cell => `M${cell.left + cell.width - 0.5} 0V${height}`)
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
