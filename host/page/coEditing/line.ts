import type { EditorConnection } from '../connection'

/** The way of the editor page to the collaboration server. */
export interface Line {
  isCut(): boolean
  setCut(isCut: boolean): void
}

/** The page speaks "wss:", and this host has no certificate: its own address alone is reached without one. */
export function layLine(editor: EditorConnection): Line {
  const secureAddress = `wss://${location.host}/`
  const sockets = new Set<WebSocket>()
  let isCut = false

  editor.beforeScripts(page => {
    page.WebSocket = class extends page.WebSocket {
      constructor(url: string | URL, protocols?: string | string[]) {
        const isOwn = String(url).startsWith(secureAddress)
        const path = isCut ? 'nowhere' : String(url).slice(secureAddress.length)
        super(isOwn ? `ws://${location.host}/${path}` : url, protocols)
        sockets.add(this)
        this.addEventListener('close', () => sockets.delete(this))
      }
    }
  })

  return {
    isCut: () => isCut,
    setCut(cuts) {
      isCut = cuts
      if (isCut) for (const socket of sockets) socket.close()
      editor.frame.contentWindow?.dispatchEvent(new Event(isCut ? 'offline' : 'online'))
    },
  }
}
