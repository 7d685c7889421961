/*
 * Answers the page's requests to import resources with one entry per file, in the order of the
 * files. The source of a request chooses the way: copied bytes are written back under their path,
 * files of the clipboard are stored, and all else is read as data text.
 */
import type { HostEvents } from '../../../src/editor/hostEvents'
import type { ImportedFile } from '../../../src/interaction/drops/nativeFileParser'
import type { Host } from '../host'
import { say } from '../shell/messages'
import { shareCopies } from './copies'

/** Stores what is dropped and pasted with the open map. `pastedFiles` are those on the system's clipboard. */
export function answerResourceImports(host: Host, pastedFiles: () => readonly File[]): void {
  const { editor, document } = host
  const copiedFile = shareCopies(host)

  async function store(file: File): Promise<ImportedFile> {
    if (file.size === 0) throw new Error(`"${file.name}" is empty.`)
    return { resourcePath: await document.addFile(file, file.name), name: file.name, mimeType: file.type }
  }

  // The file keeps the path it was copied with, so there is no new one to answer. Without bytes
  // nothing is written.
  async function bringAlong(path: string): Promise<null> {
    const bytes = await copiedFile(path)
    if (bytes) await document.writeFile(path, bytes)
    return null
  }

  function importsOf({ source, identifiers }: HostEvents['ImportResources']): Promise<ImportedFile | null>[] {
    if (source === 'LOCAL_PASTE') return identifiers.map(bringAlong)
    if (source === 'EXTERNAL_PASTE') return pastedFiles().map(store)
    return identifiers.map(async identifier => store(await fileOfDataText(identifier)))
  }

  // The page waits for the answer without a time-out, so there always is one.
  editor.on('ImportResources', async request => {
    // Each import has its own catch, since Promise.all would reject at the first failure and leave
    // the request unanswered. With an empty second file of three, the details are file, null,
    // file.
    const details = await Promise.all(importsOf(request).map(running => running.catch(refuse)))
    editor.send('ImportResourcesFinished', { id: request.id, details })
  })
}

function refuse(error: unknown): null {
  say(`A file was not taken: ${error instanceof Error ? error.message : error}`)
  return null
}

/** From "data:<type>;<extension>;<name>;base64,<bytes>". */
async function fileOfDataText(text: string): Promise<File> {
  // In "data:image/png;png;a%20b.png;base64,AAAA" the header runs to the comma, the type is
  // "image/png", and the name becomes "a b.png".
  const [header, type, name] = /^data:([^,]*);[^;,]*;([^;,]*);base64,/.exec(text) ?? []
  if (!header) throw new Error('Only files can be dropped here.')
  const bytes = await (await fetch(`data:;base64,${text.slice(header.length)}`)).blob()
  return new File([bytes], decodeURIComponent(name ?? ''), { type })
}
