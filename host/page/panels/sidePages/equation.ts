import type { EquationPage } from '../../../../src/pages/equation/equationEditor'
import { hasSelectedTopics } from '../../actions'
import type { Host } from '../../host'
import { button, row } from '../../shell/elements'
import { guarded, say } from '../../shell/messages'
import { makePanel } from '../../shell/sidePanel'
import { makeSidePage, onOtherTopics } from './sidePage'

type EquationEvents = { readonly EquationContent: { readonly text: string } }

/** The equation of the selected topic. It goes into the map by a button, with a picture for apps that cannot typeset. */
export function offerEquation(host: Host): void {
  const { editor, document, menus } = host
  const page = makeSidePage<EquationEvents, EquationPage>('Equation', '/equation.html')
  let tex = ''
  const askForEquation = () => editor.send('ToggleEquation', { visible: true })
  const panel = makePanel(
    'Equation',
    guarded(async isShown => {
      if (!isShown) return editor.send('ToggleEquation', { visible: false })
      await page.open()
      askForEquation()
      // After the equation has been put in, which shows the field.
      queueMicrotask(() => page.frame.contentDocument?.querySelector('textarea')?.focus())
    }),
  )
  // For the empty text the editor removes the equation by itself, and sends no picture.
  const apply = () =>
    hasSelectedTopics(host) ? editor.send('FetchEquationFallback', { text: tex }) : say('Select a topic first.')
  panel.content.append(page.frame, row(button('Apply', apply, { className: 'primary' })))
  menus.Insert.add(panel.menuItem)

  onOtherTopics(host, () => panel.isShown() && askForEquation())
  editor.on('UpdateEquation', ({ text }) => {
    tex = text
    page.globals().resetEquation?.(text)
  })
  page.on('EquationContent', ({ text }) => {
    tex = text
  })
  editor.on('UpdateEquationFallback', async ({ text, fallbackPNG }) => {
    const picture = await (await fetch(`data:image/png;base64,${fallbackPNG}`)).blob()
    editor.send('SubmitEquation', { text, fallbackImageResourcePath: await document.addFile(picture, '.png') })
  })
}
