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
    const read = async (path: string) => [path, await document.readFile(path).catch(() => null)] as const
    return new Map(await Promise.all(paths.map(read)))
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
