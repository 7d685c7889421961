/*
 * Times the slide show: opening a talk, stepping forward, drawing its frames and computing a magic
 * move. `openTalk` loads the presentation page into a frame, plays its host from memory and wraps
 * `requestAnimationFrame`, so that the length of each callback ends up in `frameTimes`. That array
 * is shared with the running page and keeps growing; `timesOfSteps` watches it to see when a step
 * has drawn something, and takes the longest frame from it.
 */
import { type ContentTopic, generateContent } from '../../samples/generated'
import { DefaultMetadata } from '../../src/document/content/documentTexts'
import { computeMagicMove } from '../../src/slideshow/effects/magicMove/magicMoveData'
import type { PresentationGlobals, SlideActions } from '../../src/slideshow/page/pageGlobals'
import { boxOf, slideOf, transitionOf } from '../../src/slideshow/views/slide.fixture'
import { SlideView } from '../../src/slideshow/views/slideView'
import { openFrame, painted, pause } from '../frames'
import { medianTime, type Row } from '../row'

type TalkWindow = Window & Required<PresentationGlobals>
interface OpenTalk {
  /**
   * The globals are declared optional, and `Required` lets the rows use `slideshow` without a
   * check. That holds only once the page has reported that it is prepared.
   */
  readonly page: TalkWindow
  readonly frameTimes: number[]
}

/** Resolves when the first slide is in the page. The host's texts come from memory, its pictures from the server. */
async function openTalk(content: string, appearance = 'default'): Promise<OpenTalk> {
  const entries = new Map([
    ['manifest.json', '{"file-entries":{"content.json":{},"metadata.json":{}}}'],
    ['metadata.json', DefaultMetadata],
    ['content.json', content],
  ])
  const html = await (await fetch('./talk/presentation.html')).text()
  const frame = await openFrame('about:blank')
  const frameTimes: number[] = []
  // The promise's own resolver is handed to the page as a host action, so the wait ends when the
  // page calls it.
  await new Promise<void>(onPresenterPrepared => {
    const slideActions: SlideActions = {
      presenterType: () => 'presenter',
      currentSheetId: () => '',
      currentTopic: () => null,
      getSlideAspectRatio: () => '16:9',
      getSlideAppearance: () => appearance,
      isShowAnimation: () => 'true',
      isShowWatermark: () => 'true',
      getSlidesHiddenHint: () => '',
      onPresenterPrepared,
      onPresentingEnd() {},
      onTransitionEnd() {},
    }
    const prepare = (page: Window) => {
      // Bound before it is replaced: the wrapper needs the original, and the browser's function
      // must be called on its own window.
      const requestFrame = page.requestAnimationFrame.bind(page)
      page.requestAnimationFrame = callback =>
        requestFrame(time => {
          const start = performance.now()
          callback(time)
          frameTimes.push(performance.now() - start)
        })
      // `/document_cache/content.json` is looked up as `content.json`. A path without an entry
      // gets a successful response with an empty body, not an error.
      page.fetch = async path => new Response(entries.get(String(path).replace('/document_cache/', '')))
      Object.assign(page, { slideActions })
    }
    // Has to come before `srcdoc` is set, because the injected script calls `prepare` through
    // `frameElement`. That script is put first in the head, so the page's own scripts already find
    // the replaced functions. The `base` makes their relative paths lead into `talk`.
    Object.assign(frame, { prepare })
    frame.srcdoc = html.replace('<head>', '<head><base href="./talk/"><script>frameElement.prepare(window)</script>')
  })
  const page = frame.contentWindow as TalkWindow
  await painted(page)
  return { page, frameTimes }
}

/** From `forward` until a frame with a tween is drawn, for the steps that lead through the root's first subtopics. */
async function timesOfSteps(content: string, appearance?: string) {
  const { page, frameTimes } = await openTalk(content, appearance)
  await page.slideshow.present()
  // Emptied in place, since the page goes on pushing to this very array. The frames of the opening
  // are thereby left out of the longest one.
  frameTimes.length = 0
  const delays: number[] = []
  for (let step = 0; step < 5; step++) {
    await pause(300)
    const [start, frameCount] = [performance.now(), frameTimes.length]
    const playing = page.slideshow.forward()
    // A callback is counted only when it has finished, so the delay runs up to the end of the
    // first frame's script, plus at most one short pause.
    while (frameTimes.length === frameCount) await pause(1)
    delays.push(performance.now() - start)
    // Lets the transition end before the next step, so that no step meets the animation of the one
    // before.
    await playing
  }
  return { longestDelay: Math.max(...delays), longestFrame: Math.max(...frameTimes) }
}

function contentWith(count: number, extrasOf: (index: number) => object = () => ({})): string {
  const attached = Array.from(
    { length: count },
    (_, index): ContentTopic => ({
      id: `child-${index}`,
      class: 'topic',
      title: `Subtopic ${index}`,
      ...extrasOf(index),
    }),
  )
  return JSON.stringify(
    generateContent(1).map(sheet => ({ ...sheet, rootTopic: { ...sheet.rootTopic, children: { attached } } })),
  )
}

function timeOfMagicMove(): Promise<number> {
  const viewOf = (firstWord: number, width: number) => {
    // The 400 words run w100, w107, w114 and so on, and repeat after 300. The target starts 40
    // further on, at w140, which is the source's word at index 220. The texts thus share their
    // words in shifted places, and the different widths break their lines differently as well.
    const text = Array.from({ length: 400 }, (_, index) => `w${100 + ((firstWord + index * 7) % 300)}`).join(' ')
    const slide = slideOf([
      boxOf('text', 'title', [50, 50, width, 800], { text, fontSize: '24px', lineHeight: '1.5em' }),
    ])
    return Object.assign(new SlideView(), { slide })
  }
  // Built once and used by all runs, so that only the computation is timed.
  const [source, target] = [viewOf(0, 1500), viewOf(40, 1300)]
  const transition = transitionOf(source.slide, target.slide, { effect: 'magicMove', duration: 1000 })
  return medianTime(
    () => null,
    () => computeMagicMove(transition, source, target),
  )
}

const generated = (count: number) => JSON.stringify(generateContent(count))
const pictured = () => contentWith(200, index => ({ image: { src: `zuq:resources/${index}.svg` } }))
const timeOfOpening = (content: string) => medianTime(() => content, openTalk, { runs: 5, warmUps: 1 })

export default [
  { name: 'a fresh page to its first slide, 1,000 topics', goal: 300, measure: () => timeOfOpening(generated(1000)) },
  { name: 'the same, 5,000 topics', goal: 400, measure: () => timeOfOpening(generated(5000)) },
  { name: 'the same, 200 pictures', goal: 600, measure: () => timeOfOpening(pictured()) },
  {
    name: 'from forward to the first moved frame, the slowest of five steps',
    goal: 50,
    measure: async () => (await timesOfSteps(generated(1000))).longestDelay,
  },
  {
    name: 'the same, among 500 siblings',
    goal: 300,
    measure: async () => (await timesOfSteps(contentWith(500))).longestDelay,
  },
  { name: 'computing a magic move between two slides of 2,000 characters', goal: 120, measure: timeOfMagicMove },
  {
    name: 'the longest script of a frame, in a theme with shapes',
    goal: 16,
    measure: async () => (await timesOfSteps(generated(1000), 'innocence')).longestFrame,
  },
] satisfies readonly Row[]
