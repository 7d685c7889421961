import type { PresentationCommands } from '../../../src/slideshow/page/hostCommands'
import type { PresentationWindow } from '../../../src/slideshow/page/pageGlobals'
import { connectTo } from '../connection'
import { folderOf } from '../server'

export type TalkWindow = PresentationWindow & typeof globalThis

/** The presentation page in a frame, as a native app has it in a web view. */
export interface TalkFrame {
  /** Loads the page anew; `prepare` puts the host's objects into it. */
  load(prepare: (page: TalkWindow) => void): Promise<void>
  page(): TalkWindow
  send<Name extends keyof PresentationCommands>(name: Name, argument?: PresentationCommands[Name]): void
}

export function connectToTalk(frame: HTMLIFrameElement, mapId: string): TalkFrame {
  const connection = connectTo(frame, { withToken: false })
  const page = () => frame.contentWindow as TalkWindow
  const send: TalkFrame['send'] = (name, argument) => page()?.dispatchToWebView?.(name, argument)
  let prepareNext: (page: TalkWindow) => void = () => {}
  connection.beforeScripts(() => {
    prepareNext(page())
    page().addEventListener('resize', () => send('checkPresentationSize'))
  })
  return {
    page,
    send,
    load(prepare) {
      prepareNext = prepare
      return connection.load(`${folderOf(mapId)}/presentation.html`)
    },
  }
}
