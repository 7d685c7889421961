/*
 * Lets the person choose paper, orientation and scale for a print of the chart, with a preview.
 * Each change of a setting, and the closing of the dialog, queues another preparation. That one
 * cleans up the job before it and, while the dialog is open, makes a new one from the settings as
 * they are by then.
 */
import type { Gantt } from '../../../src/tasks/gantt/createGantt'
import { PAPER_SIZES_MM, type PaperName } from '../../../src/tasks/gantt/export/paper'
import type { PrintJob } from '../../../src/tasks/gantt/export/preparePrint'
import type { GanttConfig } from '../../../src/tasks/gantt/state/config'
import { showDialog } from '../shell/dialogs'
import { button, element, field, row } from '../shell/elements'

/** Paper and scale, with a preview of each page. */
export function showPrintDialog(gantt: Gantt, initialConfig: Partial<GanttConfig>): void {
  const papers = Object.keys(PAPER_SIZES_MM) as PaperName[]
  const paper = choice(
    papers.map(name => [name, name] as const),
    'A4',
  )
  const orientation = choice(
    [
      ['landscape', 'Landscape'],
      ['portrait', 'Portrait'],
    ],
    'landscape',
  )
  const scale = choice(
    [
      ['fit', 'Fit on one sheet'],
      ['actual', 'Actual size'],
      ['custom', 'Sheets across'],
      ['fullPage', 'One sheet of its size'],
    ],
    'fit',
  )
  const across = element('input', { type: 'number', min: '1', value: '2' })
  const previewContainer = element('div', { className: 'preview' })
  const note = element('output')
  const print = button('Print', () => window.print(), { className: 'primary' })
  const turn = (pages: number) => () => {
    // Pages count from 0 in the job, and from 1 in the note.
    job?.goToPage?.((job.currentPage?.value ?? 0) + pages)
    showPageNumber()
  }
  // The fields' change events bubble up to here, so one listener serves them all.
  const settings = element(
    'div',
    { className: 'stack', onchange: prepareNext },
    field('Paper', paper.select),
    field('Orientation', orientation.select),
    field('Scale', scale.select),
    field('Sheets across', across),
  )
  const pager = element(
    'div',
    { className: 'pager' },
    button('‹', turn(-1), { ariaLabel: 'Previous page' }),
    note,
    button('›', turn(1), { ariaLabel: 'Next page' }),
  )
  const buttons = row(
    print,
    button('Close', () => dialog.close()),
  )
  // However the dialog is closed, the preparation queued by it finds it no longer open, cleans up
  // the last job and removes the dialog from the page.
  const dialog = element('dialog', { id: 'gantt-print', onclose: prepareNext })
  dialog.append(element('div', { className: 'stack' }, settings, previewContainer, pager, buttons))

  let job: PrintJob | null = null
  // One at a time: the jobs share the preview, and the print styles of two would both apply.
  let preparing = Promise.resolve()
  function prepareNext(): void {
    // The catch keeps the chain going: after a rejection no later preparation would run, not even
    // the one that cleans up on closing.
    preparing = preparing.then(prepare).catch(error => {
      note.value = error instanceof Error ? error.message : String(error)
    })
  }

  async function prepare(): Promise<void> {
    job?.cleanup()
    job = null
    if (!dialog.open) return dialog.remove()
    // Stays disabled after a failure, until a later preparation succeeds.
    print.disabled = true
    across.disabled = scale.chosen() !== 'custom'
    job = await gantt.preparePrint({
      pageSize: paper.chosen(),
      orientation: orientation.chosen(),
      scaleMode: scale.chosen(),
      customColumns: across.valueAsNumber,
      previewContainer,
      initialConfig,
      dark: false,
    })
    document.body.append(job.printElement)
    print.disabled = false
    showPageNumber()
  }

  function showPageNumber(): void {
    if (job?.currentPage) note.value = `Page ${job.currentPage.value + 1} of ${job.totalPages}`
  }

  showDialog(dialog)
  prepareNext()
}

/**
 * `NoInfer` leaves the values' type to the options alone, so a `first` that is not among them
 * doesn't compile.
 */
function choice<const Value extends string>(options: readonly (readonly [Value, string])[], first: NoInfer<Value>) {
  const select = element(
    'select',
    {},
    ...options.map(([value, label]) => new Option(label, value, false, value === first)),
  )
  // Looked up by position, as the select's own value would be a mere string without the narrow
  // type.
  return { select, chosen: () => options[select.selectedIndex]?.[0] }
}
