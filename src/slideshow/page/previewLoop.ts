/*
 * Repeats the preview of one topic and lets settings change in between. Every request and every
 * change goes through `restartAround`, which aborts the running round, waits for the change and
 * starts again with the remembered request. Each run owns an abort signal, so at most the latest
 * one goes on.
 */
import type { SlideType } from '../../slides/records/requests'
import { areTopicSlidesSkipped, previewTopicSlides } from '../deck/preview'
import { sleep } from '../deck/waiting'
import type { PresentationGlobals } from './pageGlobals'

/**
 * Without a topic id the running loop stops and no new one starts.
 */
export interface PreviewRequest {
  readonly topicId?: string | null
  readonly slideType?: SlideType | null
}

/** Plays the slides of one topic over and over, from the first request until the next. */
export interface PreviewLoop {
  show(request: PreviewRequest): Promise<void>
  /** Stops the loop for a change and starts it again after that. Without a topic there is only the change. */
  restartAround(change: () => Promise<unknown>): Promise<void>
}

type PreviewPage = Pick<PresentationGlobals, 'slideshow' | 'setSlideSkippedLayer'>

export function makePreviewLoop(page: PreviewPage): PreviewLoop {
  let request: PreviewRequest = {}
  let running = new AbortController()

  // With a topic, the promise settles only when a later call ends the loop, so don't wait for it
  // to learn that the change is done.
  async function restartAround(change: () => Promise<unknown>): Promise<void> {
    running.abort()
    page.slideshow?.cancelPendingTransitions()
    running = new AbortController()
    // Taken before the wait: if another call comes during `change`, this signal is aborted and the
    // loop below ends before its first round.
    const { signal } = running
    await change()
    await runPreviewLoop(page, request, signal)
  }
  return {
    restartAround,
    show({ topicId, slideType }) {
      request = { topicId, slideType }
      return restartAround(async () => {})
    },
  }
}

const PAUSE = 1500
const PAUSE_WITHOUT_ANSWER = 500

async function runPreviewLoop(page: PreviewPage, { topicId, slideType }: PreviewRequest, signal: AbortSignal) {
  while (topicId && !signal.aborted) {
    const { slideshow } = page
    // Null means that there is no answer yet, for instance without a slideshow. The layer then
    // stays as it is, and the next try comes after 500 ms instead of 1500.
    const areSkipped = slideshow ? areTopicSlidesSkipped(slideshow, topicId) : null
    if (areSkipped !== null) page.setSlideSkippedLayer?.(!areSkipped)
    if (slideshow && areSkipped === false) {
      const options = { signal, skipDissolve: true, ignoresComputedVisibility: true }
      await previewTopicSlides(slideshow, topicId, slideType ?? undefined, options).catch(console.error)
    }
    await sleep(areSkipped === null ? PAUSE_WITHOUT_ANSWER : PAUSE, signal)
  }
}
