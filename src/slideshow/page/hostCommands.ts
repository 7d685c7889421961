import { SLIDE_SIZES } from '../../slides/records/slideGeometry'
import {
  type SlideAppearanceId,
  sanitySlideAppearanceId,
  sanitySlideSizeId,
} from '../../toolkit/vocabulary/topicContent/slideSettings'
import type { Slideshow } from '../deck/slideshow'
import type { PresentationGlobals } from './pageGlobals'
import { makePreviewLoop, type PreviewRequest } from './previewLoop'
import type { ThemeFonts } from './themeFonts'
import { keepWantedSettings, type WantedSettings } from './wantedSettings'

/** What `dispatchToWebView` takes, with the argument of each command. */
export interface PresentationCommands {
  /** One step on: a scroll within the slide, or the next slide. */
  forward: undefined
  backward: undefined
  /** Past the current topic and all below it. */
  fastForward: undefined
  /** Back to where the current topic was entered. */
  fastBackward: undefined
  /** "16:9", "4:3", "9:16" or "3:4". */
  notifyAspectRatio: string
  /** One of `slideAppearanceIds`. */
  notifySlideAppearance: string
  /** "true" for on, like `notifyWatermark`. */
  notifyAnimation: string
  notifyWatermark: string
  /** Plays a topic's slides in a loop, from the slide of the given type. */
  preview: PreviewRequest
  /** Shows a fresh preview view. */
  start: undefined
  /** To be sent when the web view has another size. */
  checkPresentationSize: undefined
  /** Shows the speaker all that a tap acts on. */
  onTwoFingersTap: undefined
}

type CommandTable = { readonly [Name in keyof PresentationCommands]: (argument: PresentationCommands[Name]) => unknown }

export interface CommandSources {
  readonly page: Omit<PresentationGlobals, 'slideActions' | 'dispatchToWebView'>
  readonly fonts: Pick<ThemeFonts, 'loadForAppearance'>
  readonly showPreviewView: (slideshow: Slideshow) => void
}

/** Nothing that the host sends throws: a failure is logged. */
export function makeDispatcher(sources: CommandSources): PresentationGlobals['dispatchToWebView'] {
  const commands = new Map(Object.entries(makeCommands(sources))) as ReadonlyMap<string, (argument: unknown) => unknown>
  const run = async (name: string, argument: unknown) => {
    const command = commands.get(name)
    if (!command) throw new Error('There is no such command')
    await command(argument)
  }
  return (name, argument) => void run(name, argument).catch(error => console.error(`Exec ${name} with error: ${error}`))
}

function makeCommands({ page, fonts, showPreviewView }: CommandSources): CommandTable {
  const previewLoop = makePreviewLoop(page)
  let sendSettings: ReturnType<typeof keepWantedSettings> | undefined
  let lastAppearance: SlideAppearanceId | undefined

  function slideshow(): Slideshow {
    if (!page.slideshow) throw new Error('The page has no slideshow')
    return page.slideshow
  }
  function change(settings: WantedSettings): Promise<unknown> {
    sendSettings ??= keepWantedSettings(slideshow())
    return sendSettings(settings)
  }

  return {
    forward: () => slideshow().forward(),
    backward: () => slideshow().backward(),
    fastForward: () => slideshow().fastForward(),
    fastBackward: () => slideshow().fastBackward(),
    notifyAspectRatio(value) {
      console.info(`notifyAspectRatio with ${value}`)
      const ratio = sanitySlideSizeId(value)
      if (!ratio) return console.error(`failed to notifyAspectRatio with ${value}`)
      return previewLoop.restartAround(() => change({ slideSize: SLIDE_SIZES[ratio] }))
    },
    notifySlideAppearance(value) {
      console.info(`notifySlideAppearance with ${value}`)
      const slideAppearanceId = checkedAppearanceId(value)
      if (!slideAppearanceId) return
      lastAppearance = slideAppearanceId
      return previewLoop.restartAround(async () => {
        await fonts.loadForAppearance(slideAppearanceId)
        // The fonts of a later choice may have come sooner.
        if (slideAppearanceId === lastAppearance) await change({ slideAppearanceId })
      })
    },
    notifyAnimation(value) {
      console.info(`notifyAnimation with ${value}`)
      slideshow().disablesAnimations = value !== 'true'
    },
    notifyWatermark(value) {
      console.info(`notifyWatermark with ${value}`)
      return previewLoop.restartAround(() => change({ disablesWatermark: value !== 'true' }))
    },
    preview(request) {
      console.info(`preview with ${JSON.stringify(request)}`)
      return previewLoop.show(request)
    },
    start() {
      console.info('restart')
      showPreviewView(slideshow())
    },
    checkPresentationSize() {
      console.info('checkPresentationSize')
      page.checkPresentationSize?.()
      return page.slideshow?.forceUpdateSlideContent()
    },
    onTwoFingersTap() {
      console.info('onTwoFingersTap')
      page.presentationView?.onTwoFingerTap()
    },
  }
}

/** Logs an id that names no appearance. */
export function checkedAppearanceId(value: string): SlideAppearanceId | null {
  const appearanceId = sanitySlideAppearanceId(value)
  if (!appearanceId) console.error(`failed to setAppearanceId with ${value}`)
  return appearanceId
}
