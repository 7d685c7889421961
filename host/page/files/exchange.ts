// Ways in and out: the Export menu, printing, and the files that the page converts.

import type { ExportKind } from '../../../src/editor/exchange/exportCommands'
import type { HostEvents } from '../../../src/editor/hostEvents'
import { openZip } from '../../../src/io/archive/zip'
import { detectArchiveEncryption, layoutOf, readSourceManifest } from '../../../src/io/legacy/manifest'
import { decodeBase64 } from '../../../src/toolkit/bridge/resources'
import type { Host } from '../host'
import { askDialog, download } from '../shell/dialogs'
import { say } from '../shell/messages'
import { type FileImporter, nameOfFile } from './fileMenu'
import { markdownOfNotes, textOfFile } from './textFiles'

/**
 * isText decides two things: whether the answer is written as it comes or decoded from base64, and
 * whether the server must have the pictures first.
 */
interface Format {
  readonly kind: ExportKind
  readonly label: string
  readonly extension: string
  readonly isText?: true
}

const formats: readonly Format[] = [
  { kind: 'Png', label: 'PNG', extension: 'png' },
  { kind: 'Jpeg', label: 'JPEG', extension: 'jpg' },
  { kind: 'Pdf', label: 'PDF', extension: 'pdf' },
  { kind: 'Markdown', label: 'Markdown', extension: 'md', isText: true },
  { kind: 'OPML', label: 'OPML', extension: 'opml', isText: true },
  { kind: 'Word', label: 'Word', extension: 'docx' },
  { kind: 'Excel', label: 'Excel', extension: 'xlsx' },
]

export function offerExports({ editor, menus, document }: Host): void {
  let withWatermark = false
  /** A failure doesn't say which export it belongs to, so there is one at a time. */
  let isExporting = false

  async function exportAs({ kind, label, extension, isText }: Format): Promise<void> {
    // Set before the first wait, so that the export entries are disabled while the last edits
    // still settle.
    isExporting = true
    const { name } = await document.settled({ keepsTyping: true })
    say(`Exporting as ${label}…`)
    // Resets the flag also when preparing fails, or the entries would stay disabled.
    const answer = await prepare(kind, !isText).finally(() => {
      isExporting = false
    })
    // A failed export arrives as an ordinary answer with "err" in it; throwing here keeps an empty
    // file from being downloaded.
    if ('err' in answer) throw new Error(answer.err)
    const { data = '' } = answer
    download(`${name}.${extension}`, new Blob([isText ? data : decodeBase64(data)]))
    say('')
  }

  /** A picture that the server hasn't got would be missing without a word. */
  async function prepare(kind: ExportKind, hasPictures: boolean): Promise<HostEvents['OnExportPrepared']> {
    if (hasPictures) await document.bringFiles()
    // Listens before it sends, so the answer cannot slip by. It takes the next event of that name,
    // whichever request caused it.
    const answered = editor.next('OnExportPrepared')
    editor.send('PrepareExport', { kind, withWatermark })
    return answered
  }

  // Ends when the command is sent; the printing itself goes on in the OnPrintPrepared listener
  // below.
  async function print(): Promise<void> {
    await document.settled({ keepsTyping: true })
    await document.bringFiles()
    editor.send('PreparePrinting', { kind: 'Pdf', withWatermark })
  }

  editor.on('OnPrintPrepareFailed', () => say('The map cannot be printed.'))
  editor.on('OnPrintPrepared', async ({ width, height }) => {
    const page = editor.frame.contentWindow
    if (!page) return
    // An app would choose the paper. WebKit always does: there the picture fits what it gets.
    const paper = page.document.createElement('style')
    // The sheet takes the size of the picture: a width of 800 and a height of 600 give "size:
    // 800px 600px".
    paper.textContent = `@page { size: ${width}px ${height}px }
      @media print { html, body { height: 100% } .printing { inset: 0 } .printing > svg { width: 100%; height: 100% } }`
    page.document.head.append(paper)
    const clear = () => {
      paper.remove()
      editor.send('ClearPrinting')
    }
    // Registered before print() is called, which may block until the dialog closes. It runs once,
    // since each printing adds its own style and removes it again.
    page.addEventListener('afterprint', clear, { once: true })
    // Waits for the pictures, which could otherwise be blank on paper. With allSettled, one that
    // cannot be decoded doesn't stop the printing.
    await Promise.allSettled(Array.from(page.document.querySelectorAll<SVGImageElement>('.printing image'), decoded))
    page.print()
  })

  menus.File.add({ label: 'Print…', run: print })
  menus.Export.add(
    ...formats.map(format => ({ label: format.label, run: () => exportAs(format), isEnabled: () => !isExporting })),
  )
  // Exports and printing read this same switch at the moment they send their command.
  menus.Export.add({ label: 'Watermark', run: () => (withWatermark = !withWatermark), isChecked: () => withWatermark })
}

/**
 * An SVG image has no decode() of its own, so an HTML image with the same address is decoded in
 * its place.
 */
const decoded = ({ ownerDocument, href }: SVGImageElement) =>
  Object.assign(ownerDocument.createElement('img'), { src: href.baseVal }).decode()

/** Keeps the files that an import brings, and tells of its failure. Answers the importers for "Open file". */
export function offerImports({ editor, document }: Host): readonly FileImporter[] {
  editor.on('WriteKorva8Resource', async ({ name, base64 }) => {
    // The map shows before the server has its files: the page is to wait for them.
    const key = `resources/${name}`
    // Starts as the bad outcome: if decoding or writing throws, the finally block still reports
    // "failed", and the page doesn't wait on "pending" for ever.
    let status = 'failed'
    editor.send('UpdateZuqUploadStatus', { key, status: 'pending' })
    try {
      await document.writeFile(key, new Blob([decodeBase64(base64)]))
      status = 'succeeded'
    } finally {
      editor.send('UpdateZuqUploadStatus', { key, status })
    }
  })
  editor.on('OnImportKorva8Failed', () =>
    document.giveUpOpening('This file cannot be imported: it is damaged, or the password is wrong.'),
  )
  // The order matters: the archive importer throws for whatever isn't a zip, so in first place it
  // would turn Markdown files away.
  return [openMarkdown, openLegacyArchive]
}

/**
 * Goes by the ending alone, in either case: "Plan.MD" is taken. Text from a .txt file is turned
 * into Markdown first.
 */
const openMarkdown: FileImporter = async ({ editor, document }, file) => {
  if (!/\.(md|markdown|txt)$/i.test(file.name)) return false
  const text = textOfFile(new Uint8Array(await file.arrayBuffer()))
  const markdown = /\.txt$/i.test(file.name) ? markdownOfNotes(text) : text
  await document.showNew(nameOfFile(file), () =>
    editor.send('ImportMarkdown', { markdown, themes: { skeleton: '', color: '' } }),
  )
  return true
}

const openLegacyArchive: FileImporter = async ({ editor, document }, file) => {
  const bytes = new Uint8Array(await file.arrayBuffer())
  // Zip archives begin with the letters "PK". A file shorter than two bytes fails the comparison
  // too.
  const isZip = String.fromCharCode(...bytes.subarray(0, 2)) === 'PK'
  if (!isZip) throw new Error(`${file.name} cannot be opened: only maps (.korva) and Markdown can.`)
  const zip = openZip(bytes)
  // Only the XML layout is converted here. False hands any other zip back to the caller, which
  // uploads it as a map.
  if (layoutOf(zip) !== 'xml') return false
  const { encrypted, passwordHint } = detectArchiveEncryption(readSourceManifest(zip))
  const question = `This map needs its password${passwordHint && ` (${passwordHint})`}`
  const password = encrypted ? await askDialog(question, '', 'password') : null
  // Cancelling the question counts as handled; false would make the caller upload the file after
  // all.
  if (encrypted && password === null) return true
  // The command carries only an address, from which the bytes of the file can be loaded.
  const url = URL.createObjectURL(file)
  await document.showNew(nameOfFile(file), () => editor.send('ImportKorva8', { url, password }))
  // Nothing here tells when the page has read the file, so the address stays valid for another
  // minute; revoked at once, it could be gone too early.
  setTimeout(() => URL.revokeObjectURL(url), 60_000)
  return true
}
