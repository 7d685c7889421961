/** The module that a page loads to embed the chart: `gantt/gantt.js`, with `gantt/gantt.css` beside it. */
import 'overlayscrollbars/overlayscrollbars.css'
import './styles/theme.css'
import './styles/grid.css'
import './styles/chart.css'
import './styles/bars.css'
import './styles/datePicker.css'
import './styles/noTask.css'

export { TaskGraph } from '../graph/taskGraph'
export { createGantt, mountGantt } from './createGantt'
export { formatWorkingDayRule } from './time/ruleTexts'
