import type { Host } from '../host'
import type { MenuItem } from '../shell/menus'
import { isReadOnly } from './modes'
import { answerResourceImports } from './resourceImport'
import { followTitleEditing, titleInputOf } from './titleEditing'

interface ClipboardContent {
  readonly plainText: string
  readonly html: string
  readonly files: readonly File[]
}

/** Connects the page's clipboard with the system's. Answers the menu item that pastes. */
export function offerClipboard(host: Host): MenuItem {
  const { editor } = host
  const isEditingTitle = followTitleEditing(editor)
  let pastedFiles: readonly File[] = []
  /** While a copy is on its way to the system's clipboard, that still holds what was there before. */
  let countOfWrites = 0
  answerResourceImports(host, () => pastedFiles)

  editor.on('UpdateClipboard', async ({ plainText = '', html }) => {
    const texts = { 'text/plain': plainText, ...(html && { 'text/html': html }) }
    const blobs = Object.entries(texts).map(([type, text]) => [type, new Blob([text], { type })])
    countOfWrites++
    await navigator.clipboard.write([new ClipboardItem(Object.fromEntries(blobs))]).finally(() => countOfWrites--)
  })

  /** An edited title takes texts. A picture goes onto its topic. */
  const goesIntoTitle = ({ plainText, files }: ClipboardContent) =>
    isEditingTitle() && (plainText !== '' || files.length === 0)

  function paste({ plainText, html, files }: ClipboardContent): void {
    // Office programs add a picture of the text that they copy.
    pastedFiles = plainText && html ? [] : files
    if (countOfWrites === 0)
      editor.send('SyncClipboard', { plainText, html, hasExternalResources: pastedFiles.length > 0 })
    editor.send('Paste')
  }

  editor.beforeScripts(page =>
    page.addEventListener(
      'paste',
      event => {
        const data = event.clipboardData
        if (isReadOnly(host) || !data) return
        const [plainText, html] = [data.getData('text/plain'), data.getData('text/html')]
        const content = { plainText, html, files: [...data.files] }
        if (goesIntoTitle(content)) return
        event.preventDefault()
        paste(content)
      },
      true,
    ),
  )

  async function pasteByMenu(): Promise<void> {
    const content = await readClipboard()
    if (!goesIntoTitle(content)) return paste(content)
    // What the browser tells the title at Ctrl+V.
    const dataTransfer = new DataTransfer()
    dataTransfer.setData('text/plain', content.plainText)
    dataTransfer.setData('text/html', content.html)
    const options = { inputType: 'insertFromPaste', dataTransfer, bubbles: true, cancelable: true }
    titleInputOf(editor)?.dispatchEvent(new InputEvent('beforeinput', options))
  }

  // What the system's clipboard holds is only known once it is read.
  const isEnabled = () => !isReadOnly(host)
  return { label: 'Paste', keys: 'Ctrl+V', isEnabled, run: pasteByMenu }
}

async function readClipboard(): Promise<ClipboardContent> {
  const items = await navigator.clipboard.read()
  const read = async (type: string) => items.find(({ types }) => types.includes(type))?.getType(type)
  const [text, html, picture] = await Promise.all(['text/plain', 'text/html', 'image/png'].map(read))
  return {
    plainText: (await text?.text()) ?? '',
    html: (await html?.text()) ?? '',
    files: picture ? [new File([picture], 'image.png', { type: picture.type })] : [],
  }
}
