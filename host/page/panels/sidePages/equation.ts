import type { EquationPage } from '../../../../src/pages/equation/equationEditor'
import type { Host } from '../../host'
import { changingTopics, selectedTopicIds, selectTopic } from '../../selection'
import { button, row } from '../../shell/elements'
import { guarded, say } from '../../shell/messages'
import { makePanel } from '../../shell/sidePanel'
import { makeSidePage, onOtherTopics } from './sidePage'

interface EquationEvents {
  readonly EquationContent: { readonly text: string }
}

const topicIsGone = 'The topic of this equation is gone. Select another one for it.'

/** The equation of the selected topic. It goes into the map by a button, with a picture for apps that cannot typeset. */
export function offerEquation(host: Host): void {
  const { editor, document, menus } = host
  const focusText = () => page.frame.contentDocument?.querySelector('textarea')?.focus()
  const page = makeSidePage<EquationEvents, EquationPage>(host, 'Equation', '/equation.html', focusText)
  const changeTopics = changingTopics(editor)
  let typed = ''
  let shown = ''
  /** The equations whose pictures are being made, the newest first. A topic that a colleague holds gets none. */
  const awaited: { readonly text: string; readonly topicIds: readonly string[] }[] = []
  const selectedIds = () => selectedTopicIds(editor)
  const askForEquation = () => editor.send('ToggleEquation', { visible: true })
  const panel = makePanel(
    'Equation',
    guarded(async isShown => {
      if (!isShown) {
        if (typed !== shown) offerToApply(typed, selectedIds())
        return editor.send('ToggleEquation', { visible: false })
      }
      const show = () => {
        shown = typed = ''
        askForEquation()
      }
      await page.open(show, text => offerToApply(text, selectedIds()))
    }),
    { focusText },
  )

  function apply(text: string, topicIds: readonly string[]): void {
    if (topicIds.length === 0) {
      say('Select a topic first.')
      return
    }
    shown = text
    awaited.unshift({ text, topicIds })
    // For the empty text the editor removes the equation by itself, and sends no picture.
    editor.send('FetchEquationFallback', { text })
  }

  /** In the line below the map. Without topics it goes to those that are selected by the time. */
  function offerToApply(text: string, topicIds: readonly string[], reason = 'The equation was not applied.'): void {
    function run(): void {
      const ids = topicIds.length > 0 ? topicIds : selectedIds()
      say('')
      if (ids.length === 0) offerToApply(text, [], 'Select a topic first.')
      else if (ids.join() === selectedIds().join() || ids.some(id => selectTopic(editor, id))) apply(text, ids)
      else offerToApply(text, [], topicIsGone)
    }
    say(reason, { label: 'Apply', run })
  }
  panel.content.append(page.frame, row(button('Apply', () => apply(typed, selectedIds()), { className: 'primary' })))
  menus.Insert.add(panel.menuItem)
  window.addEventListener('beforeunload', event => {
    if (panel.isShown() && typed !== shown) event.preventDefault()
  })

  onOtherTopics(host, () => panel.isShown() && askForEquation())
  editor.on('UpdateEquation', ({ text }) => {
    // What was typed and not applied stays, for the topic that is selected now.
    if (typed !== shown) return
    shown = typed = text
    page.globals().resetEquation?.(text)
  })
  page.on('EquationContent', ({ text }) => {
    typed = text
  })
  editor.on('UpdateEquationFallback', async ({ text, fallbackPNG }) => {
    const applied = awaited.find(each => each.text === text)
    if (!applied) return
    awaited.splice(awaited.indexOf(applied), 1)
    const picture = await (await fetch(`data:image/png;base64,${fallbackPNG}`)).blob()
    const equation = { text, fallbackImageResourcePath: await document.addFile(picture, 'equation.png') }
    const isThere = changeTopics(applied.topicIds, () => editor.send('SubmitEquation', equation))
    if (!isThere) offerToApply(text, [], topicIsGone)
  })
}
