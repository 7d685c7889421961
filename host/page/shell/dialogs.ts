import { focusedBesideMap, resumeWork } from '../input/focusBesideMap'
import { button, element, row } from './elements'

/** When it closes, what had the keys before gets them again: a browser does that only outside of frames. */
export function showDialog(dialog: HTMLDialogElement): void {
  const focused = focusedBesideMap()
  document.body.append(dialog)
  dialog.showModal()
  dialog.addEventListener('close', () => resumeWork(focused))
}

/** Shows a question with its controls; answers whether it was confirmed. */
export function confirmDialog(question: string, confirmLabel = 'OK', ...controls: readonly Node[]): Promise<boolean> {
  const dialog = element('dialog')
  const buttons = row(
    element('button', { className: 'primary', value: 'confirmed' }, confirmLabel),
    button('Cancel', () => dialog.close()),
  )
  dialog.append(
    element('form', { method: 'dialog', className: 'stack' }, element('p', {}, question), ...controls, buttons),
  )
  showDialog(dialog)
  dialog.querySelector('input')?.select()
  return new Promise(resolve => {
    dialog.onclose = () => {
      dialog.remove()
      resolve(dialog.returnValue === 'confirmed')
    }
  })
}

/** Asks for one line of text; null when the person cancels. */
export async function askDialog(question: string, value = '', type: 'text' | 'password' = 'text') {
  const input = element('input', { type, value, ariaLabel: question, autocomplete: 'off' })
  return (await confirmDialog(question, 'OK', input)) ? input.value : null
}

/** Lets the person choose a file; null when the browser says that none was chosen. */
export function chooseFile(accept = ''): Promise<File | null> {
  return new Promise(resolve => {
    const input = element('input', { type: 'file', accept })
    input.onchange = () => resolve(input.files?.[0] ?? null)
    input.oncancel = () => resolve(null)
    input.click()
  })
}

/** Hands a file to the person. */
export function download(name: string, content: Blob): void {
  const href = URL.createObjectURL(content)
  element('a', { href, download: name }).click()
  setTimeout(() => URL.revokeObjectURL(href), 60_000)
}
