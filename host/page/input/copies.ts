import type { Host } from '../host'

interface Copy {
  readonly content: string
  readonly items: string
  /** By their paths; null for one that could not be read. */
  readonly files: ReadonlyMap<string, Blob | null>
}

/**
 * Gives what is copied to the host's other windows: the system's clipboard has only its texts. Answers the function that
 * finds a file of the last copy.
 */
export function shareCopies({ editor, document }: Host): (path: string) => Promise<Blob | null> {
  const windows = new BroadcastChannel('copies')
  let last: Promise<Copy> | null = null
  const tell = async () => last && windows.postMessage(await last)

  /** At once: the map may be closed by the time they are pasted. */
  async function readFiles(paths: readonly string[]): Promise<Copy['files']> {
    const { id } = document.current()
    if (paths.length > 0) await document.bringFiles().catch(() => {})
    return new Map(await Promise.all(paths.map(async path => [path, await readResource(path, id)] as const)))
  }

  editor.on('UpdateClipboard', ({ content, items, resources }) => {
    last = readFiles(resources).then(files => ({ content, items, files }))
    return tell()
  })
  windows.onmessage = ({ data: copy }: MessageEvent<Copy | null>) => {
    if (!copy) return tell()
    last = Promise.resolve(copy)
    editor.send('ImportSharedPastePayload', { content: copy.content, items: copy.items })
  }
  // A new window asks the others, once its page takes the answer.
  void editor.next('InitSheets').then(() => windows.postMessage(null))
  return async path => (await last)?.files.get(path) ?? null
}

async function readResource(path: string, mapId: string): Promise<Blob | null> {
  const address = `/zuq/${path.split('/').map(encodeURIComponent).join('/')}`
  // Another window's map may have a file of the same name.
  const response = await fetch(address, { referrer: `/?mapId=${mapId}` }).catch(() => null)
  return response?.ok ? response.blob() : null
}
