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
  /** Does nothing until the slides are there: the page can't take commands yet, and will ask for the settings. */
  send<Name extends keyof PresentationCommands>(name: Name, argument?: PresentationCommands[Name]): void
}

export function connectToTalk(frame: HTMLIFrameElement, mapId: string): TalkFrame {
  const connection = connectTo(frame, { withToken: false })
  const page = () => frame.contentWindow as TalkWindow
  let prepareNext: (page: TalkWindow) => void = () => {}
  connection.beforeScripts(() => {
    prepareNext(page())
    page().addEventListener('resize', () => page().dispatchToWebView?.('checkPresentationSize'))
  })
  return {
    page,
    send(name, argument) {
      if (page()?.slideshow) page().dispatchToWebView(name, argument)
    },
    load(prepare) {
      prepareNext = prepare
      return connection.load(`${folderOf(mapId)}/presentation.html`)
    },
  }
}
