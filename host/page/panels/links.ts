import { splitTopicLabels } from '../../../src/document/vocabulary/labels'
import { topicsOf } from '../../../src/editing/context/sheetChanges'
import type { LinkableNode } from '../../../src/editor/panels/topicContent/topicLinkPanel'
import { topicLinkFor } from '../../../src/toolkit/vocabulary/topicContent/links'
import { hasSelectedTopics, sayReplaced } from '../actions'
import { fileNameOf } from '../files/fileMenu'
import { readShownSheet } from '../files/shownSheet'
import type { Host } from '../host'
import { asOneStep, changingTopics, selectedTopicIds } from '../selection'
import { askDialog, confirmDialog, download } from '../shell/dialogs'
import { element, field } from '../shell/elements'
import { say } from '../shell/messages'

/** Web links, links between topics and labels, each in a dialog; and the files that people want to see. */
export function offerLinksAndLabels(host: Host): void {
  const { editor, menus, document } = host
  const isEnabled = () => hasSelectedTopics(host)
  const changeTopics = changingTopics(editor)

  /** Of the first selected topic. */
  function selectedLink() {
    editor.send('ToggleHyperlink', { value: true })
    editor.send('ToggleHyperlink', { value: false })
    return editor.last('UpdateHyperlinkState')?.data
  }

  async function editWebLink(): Promise<void> {
    const { href = '', displayMode = 'icon' } = selectedLink() ?? {}
    const address = element('input', { value: href, placeholder: 'https://' })
    const modes = { icon: 'Icon', preview: 'Card', embed: 'Embedded page' } as const
    const options = Object.entries(modes).map(([mode, name]) => new Option(name, mode, false, mode === displayMode))
    const shownAs = element('select', {}, ...options)
    const isConfirmed = await confirmDialog('Web link', 'OK', field('Address', address), field('Shown as', shownAs))
    if (!isConfirmed) return
    const typed = address.value.trim()
    const link = { href: typed && typed !== href ? hrefOf(typed) : typed, displayMode: shownAs.value }
    if (link.href !== href) await changeLinks(() => editor.sendAny('ChangeHyperlink', link.href ? link : null), href)
    // An address that stays empty must not take a link to a topic away.
    else if (href && link.displayMode !== displayMode) await changeLinks(() => showLinksAs(link.displayMode), href)
  }

  /** The page gives all selected topics the same link, but each is to keep its own address. */
  function showLinksAs(displayMode: string): void {
    asOneStep(editor, () => {
      for (const id of selectedTopicIds(editor)) {
        changeTopics([id], () => {
          const link = selectedLink()
          if (link) editor.sendAny('ChangeHyperlink', { href: link.href, displayMode })
        })
      }
    })
  }

  /** The page leaves some topics as they are, and doesn't say why. */
  async function changeLinks(change: () => void, shown: string): Promise<void> {
    const isChanged = await changeAll(selectedTopicIds(editor), [shown], change)
    if (!isChanged) say('No link was set: the topic holds a file, is gone, or somebody else is editing it.')
  }

  /** The topics get the same, also those that had something else than the dialog has `shown`. */
  async function changeAll(
    topicIds: readonly string[],
    shown: readonly string[],
    change: () => void,
  ): Promise<boolean> {
    const before = document.current()
    change()
    const after = await document.settled({ keepsTyping: true })
    const textsIn = async (map: typeof before) => {
      const sheet = await readShownSheet(editor, map)
      const topics = sheet ? topicsOf(sheet, topicIds) : []
      // Files may hold several labels in one text, which the dialog shows as several.
      return topics.flatMap(({ href, labels }) => [href, ...labels.flatMap(splitTopicLabels)])
    }
    const [former, latest] = [await textsIn(before), await textsIn(after)]
    const isOtherGone = former.some(text => text && !shown.includes(text) && !latest.includes(text))
    if (isOtherGone) sayReplaced(host, 'This has taken another link or other labels away.')
    return after.content !== before.content
  }

  async function editTopicLink(): Promise<void> {
    editor.send('ToggleTopicLinkPanel', { isShowing: true })
    const { contents = [], linkedTopicId } = editor.last('UpdateTopicLink') ?? {}
    const groups = contents.map(({ title, children }) => element('optgroup', { label: title }, ...optionsOf(children)))
    const target = element('select', { ariaLabel: 'Topic' }, new Option('No link', ''), ...groups)
    target.value = linkedTopicId ?? ''
    const isConfirmed = await confirmDialog('Link to a topic', 'OK', target)
    editor.send('ToggleTopicLinkPanel', { isShowing: false })
    if (!isConfirmed || target.value === (linkedTopicId ?? '')) return
    const change = () => editor.send('ChangeTopicLink', { topicId: target.value || null })
    await changeLinks(change, linkedTopicId ? topicLinkFor(linkedTopicId) : '')
  }

  async function editLabels({
    topicIds,
    labels = '',
  }: {
    topicIds: readonly string[]
    labels?: string
  }): Promise<void> {
    const typed = await askDialog('Labels, separated by commas', labels)
    editor.send('ToggleLabelEditor', { value: false })
    // Of several topics the first one's are shown, and all would get them.
    if (typed === null || typed === labels) return
    const change = () => editor.send('ChangeLabel', { topicIds, labels: typed, shouldAutoSort: false })
    await changeAll(topicIds, splitTopicLabels(labels), change)
  }

  editor.on('UpdateLabelState', editLabels)
  editor.on('StartEditingLabel', editLabels)
  editor.on('OnTopicLinkDeleted', () => say('The topic that this link led to is gone.'))
  editor.on('ShowPreview', async ({ res, title }) => {
    if (res.endsWith('.korva')) editor.send('OpenAttachment')
    else download(fileNameOf(title, res), await document.readFile(`resources/${res}`))
  })
  editor.on('OnPlayAudioNote', async ({ resourcePath }) => {
    const recording = new Audio(URL.createObjectURL(await document.readFile(resourcePath)))
    recording.onended = () => URL.revokeObjectURL(recording.src)
    await recording.play()
  })
  menus.Insert.add(
    { label: 'Web link…', isEnabled, run: editWebLink },
    { label: 'Link to a topic…', isEnabled, run: editTopicLink },
    { label: 'Labels…', isEnabled, run: () => editor.send('ToggleLabelEditor', { value: true }) },
  )
}

/** People leave out how an address begins. "anna@example.org" is one for mails: as a web address it leads elsewhere. */
function hrefOf(typed: string): string {
  // "localhost:8080" names a port, "tel:112" doesn't.
  if (/^((tel|sms):|[a-z][\w+.-]*:(?!\d{1,5}([/?#]|$)))/i.test(typed)) return typed
  return /^[^\s/@]+@[^\s/@]+$/.test(typed) ? `mailto:${typed}` : `https://${typed}`
}

function optionsOf(nodes: readonly LinkableNode[], level = 0): HTMLOptionElement[] {
  return nodes.flatMap(({ id, title, children }) => [
    new Option(`${'\u2003'.repeat(level)}${title}`, id),
    ...optionsOf(children, level + 1),
  ])
}
