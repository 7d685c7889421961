/*
 * Drives whole talks through a slideshow built from small outlines and compares the short names
 * that nameOf gives, so that a run of stops reads as one string. A bare id such as R is a topic's
 * own slide, R4 the list slide at index 4 of R, "end" the closing slide and "-" no slide at all.
 * Commands are awaited one by one, except where the queue itself is tested. Pointer calls return
 * nothing to await, so those tests read the state at once or wait for an event. Presenters that
 * log or fail come from watchTransitions.
 */
import { describe, expect, it } from 'vitest'
import type { OutlineTopic } from '../../slides/content/outlineProvider'
import { imageBoxId, titleBoxId } from '../../slides/records/boxIds'
import { filterBoxes } from '../../slides/records/boxTree'
import { slideAliasKey } from '../../slides/records/slideAlias'
import { SLIDE_SIZES } from '../../slides/records/slideGeometry'
import { aliasOf } from './order/outline'
import { slidesAlong } from './order/slideLinks'
import type { PointerInteraction, Presenter } from './presenter'
import type { Slideshow } from './slideshow'
import { nameOf, slideshowOf, topic, watchTransitions } from './talk.fixture'

const leaves = (...ids: string[]) => ids.map(id => topic(id))
/**
 * Two subtopics with a summary S that spans both, from index 0 to 1. Its label gives S something
 * to tell. The expected strings below depend on this shape, so a change here shifts nearly all of
 * them.
 */
const summarized = topic('R', leaves('A', 'B'), {
  summaries: [{ topicId: 'S', startIndex: 0, endIndex: 1 }],
  summaryTopics: [topic('S', [], { labels: ['more'] })],
})

/** Where the deck rests after each request, until it rests nowhere new. It must have foretold each stop. */
async function stopsOf(slideshow: Slideshow, move: 'forward' | 'backward'): Promise<string> {
  const stops: string[] = []
  // The slide before the move is kept to tell a stop from standing still. It is null on the first
  // round of a new slideshow, which is why only the slide after the move ends the loop.
  for (let before = slideshow.currentSlide; ; before = slideshow.currentSlide) {
    // Asked before the move, since the answer depends on the current slide and its state. At an
    // end of the deck it must be null, which reads "-": going back from the first slide stays
    // there, and going on from "end" shows nothing.
    const foretold = slideshow.computeNextStoppedSlide({ kind: move })
    await slideshow[move]()
    expect(nameOf(foretold)).toBe(slideshow.currentSlide === before ? '-' : nameOf(slideshow.currentSlide))
    if (!slideshow.currentSlide || slideshow.currentSlide === before) return stops.join(' ')
    stops.push(nameOf(slideshow.currentSlide))
  }
}

/**
 * The slideshow never reads which presenter reports the interaction, so an empty object is enough.
 */
const point = (slideshow: Slideshow, interaction: PointerInteraction) =>
  slideshow.presenterDidReceivePointerInteraction({} as Presenter, interaction)
/**
 * The listener may be added after the tap that causes the event: both events come only after at
 * least one await inside the slideshow, even when no presenter is attached.
 */
const nextEvent = (slideshow: Slideshow, type: 'transitionEnd' | 'modalClosed') =>
  new Promise(resolve => slideshow.on(type, resolve))

describe('the deck', () => {
  it('links the outlines of a topic, its subtopics and their summary both ways, with one slide under all aliases', () => {
    const deck = slideshowOf(summarized)
    const first = deck.getStartingSlide()!
    const slides = [first, ...slidesAlong(deck, first, 'nextSlide')]
    expect(slides.map(nameOf).join(' ')).toBe('R R0 R1 A R2 R3 B R4 (S) S (S) R5 end')
    // slidesAlong leaves out the slide it starts from. Walking back from "end" must therefore give
    // the twelve other slides in reverse order, as the very same objects.
    expect([...slidesAlong(deck, slides.at(-1)!, 'previousSlide')]).toEqual(slides.slice(0, -1).reverse())
    // The slide at index 7 is R4. It is a list slide of R, closes B and leads into the summary, so
    // three aliases must name this one slide.
    expect(slides[7]?.aliases?.map(slideAliasKey)).toEqual([
      'listOfTopic:4:R',
      'outroOfTopic:x:B',
      'introOfSummary:x:S',
    ])
    // Looking up an alias must give back the linked slide itself, not an equal copy, because code
    // elsewhere compares slides by identity.
    for (const slide of slides) for (const alias of slide.aliases!) expect(deck.getSlideByAlias(alias)).toBe(slide)
  })

  const withNote = (id: string) => topic(id, [], { note: { plainText: 'More to tell' } })
  // Puts the topic under test between R and a sibling Z. R's own list is switched off, so the
  // stops between R and Z belong to the tested topic alone, and Z shows where the deck leaves it.
  const below = (main: OutlineTopic) => topic('R', [main, topic('Z')], { listSlides: 'skip' })
  it.each<[string, OutlineTopic, string]>([
    ['main topics and a summary', summarized, 'R R1 A R3 B R4 (S) S R5 end'],
    ['subtopics that add nothing to their list', below(topic('M', leaves('a', 'b'))), 'R M M1 M3 Z end'],
    ['a subtopic that adds a note', below(topic('M', [withNote('a'), topic('b')])), 'R M M1 a M3 Z end'],
    [
      'a topic slide that is asked for',
      below(topic('M', [topic('a', [], { topicSlide: 'show' }), topic('b')])),
      'R M M1 a M3 Z end',
    ],
    [
      'a topic slide that is switched off',
      below(topic('M', leaves('a', 'b'), { topicSlide: 'skip' })),
      'R M1 M3 Z end',
    ],
    [
      'one by one',
      below(topic('M', [withNote('a'), topic('b')], { listSlideDelivery: 'one-by-one' })),
      'R M M0 M1 a M5 Z end',
    ],
    ['all at once', below(topic('M', leaves('a', 'b'), { listSlideDelivery: 'all-at-once' })), 'R M M0 Z end'],
    ['a chain of only children', topic('A', [topic('B', [topic('C', leaves('D'))])]), 'A B C D end'],
  ])('rests at the right slides: %s', async (_, root, stops) => {
    // In the first row the deck links R0, R2 and a second (S) as well, but they are missing from
    // the stops because the deck moves on from them by itself.
    expect(await stopsOf(slideshowOf(root), 'forward')).toBe(stops)
  })

  it('goes on through floating topics, and back to the first slide', async () => {
    const slideshow = slideshowOf(topic('R'), {}, { floating: leaves('F', 'G') })
    expect(await stopsOf(slideshow, 'forward')).toBe('R F G end')
    // The forward run ended with no current slide, so the way back needs a new place to start. G
    // is not among the backward stops because the deck already stands there.
    await slideshow.present('G')
    expect(await stopsOf(slideshow, 'backward')).toBe('F R')
  })

  it.each([
    ['the slide after a summary', 'R', '(S)', aliasOf('outroOfTopic', 'S')],
    ['the closing slide of a deck that started below the root', 'B', 'end', aliasOf('outroOfTopic', 'R')],
  ])('finds %s without having walked there', (_, startId, name, alias) => {
    // No command runs first. The alias has to be resolved on a fresh deck, in the second case even
    // for the root topic above the starting topic B.
    const deck = slideshowOf(summarized, { getStartingTopicId: () => startId })
    expect(nameOf(deck.getSlideByAlias(alias))).toBe(name)
  })
})

describe('requests', () => {
  it('run one at a time, keep one waiting and drop the rest', async () => {
    const slideshow = slideshowOf(summarized)
    // All three calls are made before anything is awaited: present starts at once, the first
    // forward waits, and the second forward finds the waiting place taken.
    expect(await Promise.all([slideshow.present(), slideshow.forward(), slideshow.forward()])).toEqual([
      {},
      {},
      { ignored: true },
    ])
    // The deck rests at R1 here. The first forward is already running and goes on to A, while the
    // second is still waiting when it is cancelled and answers as ignored.
    const results = Promise.all([slideshow.forward(), slideshow.forward()])
    slideshow.cancelPendingTransitions()
    expect(await results).toEqual([{}, { ignored: true }])
    expect(nameOf(slideshow.currentSlide)).toBe('A')
  })

  it('go on after one that fails, which still ends', async () => {
    const slideshow = slideshowOf(summarized)
    const failures = [new Error('broken')]
    watchTransitions(slideshow, 0, {
      // Only the first transition fails, since pop empties the list. The current slide is then
      // still null, so the forward that follows opens the talk at R instead of moving past it.
      performTransition: async () => void (failures.length && (await Promise.reject(failures.pop()))),
    })
    const ended: string[] = []
    slideshow.on('transitionEnd', ({ request }) => ended.push(request.kind))
    const [first, second] = [slideshow.present(), slideshow.forward()]
    await expect(first).rejects.toThrow('broken')
    await second
    expect([ended, nameOf(slideshow.currentSlide), slideshow.isPerformingTransition]).toEqual([
      ['present', 'forward'],
      'R',
      false,
    ])
  })

  it('choose effects by the slides and the direction', async () => {
    const slideshow = slideshowOf(summarized)
    const transitions = watchTransitions(slideshow)
    // Seven moves make nine transitions, because two pass a slide without resting: the second
    // forward goes by R0 to R1, and the backward goes by R0 to R. With a base of 400, the
    // durations 600 and 1000 are 1.5 and 2.5 times that.
    for (const move of ['forward', 'forward', 'forward', 'fastBackward', 'backward', 'fastForward', 'forward'] as const)
      await slideshow[move]()
    expect(
      transitions.map(({ effect, duration, targetSlide }) => `${nameOf(targetSlide)} ${effect} ${duration}`),
    ).toEqual([
      'R dissolve 600',
      'R0 magicMove 1000',
      'R1 animateInSlide 600',
      'A magicMove 1000',
      'R1 magicMove 1000',
      'R0 none 0',
      'R none 0',
      'end magicMove 1000',
      '- dissolve 400',
    ])
  })

  it('scroll through a slide that overflows before they leave it', async () => {
    const slideshow = slideshowOf(topic('R', [], { note: { plainText: 'line\n'.repeat(40) } }))
    await slideshow.present()
    const offsets: number[] = []
    while (nameOf(slideshow.currentSlide) === 'R') {
      offsets.push(slideshow.slideState.boxes?.[0]?.scrollOffset ?? 0)
      await slideshow.forward()
    }
    expect(offsets.length).toBeGreaterThan(2)
    // Comparing with the sorted set of the same offsets fails both on an offset that repeats and
    // on one that goes back.
    expect(offsets).toEqual([...new Set(offsets)].sort((a, b) => a - b))
    // Leaving the slide clears the state, so that the old scroll offset doesn't lie over the next
    // slide.
    expect(slideshow.slideState).toEqual({})
  })

  it('remake the slide that shows when a setting changes, and only then', async () => {
    const slideshow = slideshowOf(summarized)
    await slideshow.present('S')
    await slideshow.forward()
    await slideshow.backward()
    // Watching starts only now, so the moves that led here are not in the list. The second change
    // to "light" finds the setting unchanged and adds no transition, which leaves two.
    const transitions = watchTransitions(slideshow)
    for (const appearance of ['light', 'light'] as const) await slideshow.changeSlideTheme(appearance)
    slideshow.disablesAnimations = true
    await slideshow.changeSlideSize(SLIDE_SIZES['9:16'])
    expect(
      transitions.map(({ effect, duration, targetSlide }) => [
        `${nameOf(targetSlide)} ${effect} ${duration}`,
        targetSlide?.width,
      ]),
    ).toEqual([
      ['(S) dissolve 400', 1600],
      ['(S) dissolve 0', 900],
    ])
  })
})

describe('the ending screen', () => {
  it('follows the closing slide, gives it back, and finishes the talk when it is left', async () => {
    const content = { svgString: '<svg/>', width: 4, height: 3 }
    const slideshow = slideshowOf(topic('R'), { getEndingScreenContent: async () => content })
    const log: string[] = []
    watchTransitions(slideshow, 0, {
      presentEndingScreen: async (_content, _size, epilogue, _color, { duration }) =>
        void log.push(`present ${epilogue?.type} ${duration}`),
      dismissEndingScreen: async ({ animated }) => void log.push(`dismiss ${animated}`),
    })
    slideshow.on('finish', () => log.push('finish'))
    for (const move of ['forward', 'forward', 'forward', 'backward'] as const) await slideshow[move]()
    expect(nameOf(slideshow.currentSlide)).toBe('end')
    // The fastForward leaves no entry in the log: while the ending screen shows, only forward and
    // backward move the deck. The last forward dismisses the screen, and with nothing left to show
    // the talk finishes.
    for (const move of ['forward', 'fastForward', 'forward'] as const) await slideshow[move]()
    expect(log).toEqual(['present epilogue 1000', 'dismiss false', 'present epilogue 1000', 'dismiss true', 'finish'])
  })
})

describe('the pointer', () => {
  it('goes into the subtopic that is tapped, and on where nothing is', async () => {
    const slideshow = slideshowOf(summarized)
    await slideshow.present('R', 'list')
    point(slideshow, { kind: 'enter', boxId: titleBoxId('B') })
    // This can be checked without waiting, because the state is replaced before the slideshow
    // first awaits its presenters.
    expect(slideshow.slideState.boxes?.[0]).toMatchObject({
      id: titleBoxId('B'),
      transform: [{ scale: { x: 1.02, y: 1.02 } }],
    })
    point(slideshow, { kind: 'hit', boxId: titleBoxId('B') })
    // This second tap arrives while the first one's request is being handled and is dropped. Were
    // it queued, the deck would go on past B.
    point(slideshow, { kind: 'hit' })
    await nextEvent(slideshow, 'transitionEnd')
    expect(nameOf(slideshow.currentSlide)).toBe('B')
    point(slideshow, { kind: 'hit' })
    await nextEvent(slideshow, 'transitionEnd')
    expect(nameOf(slideshow.currentSlide)).toBe('R4')
  })

  it('tells of a video and a link that are tapped, and stays on their slide', async () => {
    const slideshow = slideshowOf(
      topic('R', leaves('A'), {
        image: { source: 'still.png', size: { width: 400, height: 300 } },
        video: { videoSource: 'film.mp4' },
        hyperlink: { href: 'https://example.org', type: 'webpage' },
      }),
    )
    const told: unknown[] = []
    await slideshow.present()
    // transitionStart is listened to as well, so a tap that also moved the deck would show up as
    // an extra entry.
    for (const type of ['playWebVideo', 'reveal', 'transitionStart'] as const)
      slideshow.on(type, ({ request }) => told.push(request))
    const [link] = filterBoxes(slideshow.currentSlide!.boxes, ({ requestForHit }) => 'href' in (requestForHit ?? {}))
    point(slideshow, { kind: 'hit', boxId: imageBoxId('R'), isPlayVideo: true })
    point(slideshow, { kind: 'hit', boxId: link!.id })
    expect(told).toMatchObject([{ videoSource: 'film.mp4' }, { href: 'https://example.org', topicId: 'R' }])
  })

  it('holds the talk while a picture is zoomed', async () => {
    const slideshow = slideshowOf(summarized)
    point(slideshow, { kind: 'hit', boxId: 'picture', modal: { toggle: 'show', contentType: 'image' } })
    // While an image is zoomed a request is turned away before it reaches the queue, so it doesn't
    // run later when the zoom closes.
    expect(await slideshow.present()).toEqual({ ignored: true })
    point(slideshow, { kind: 'hit', modal: { toggle: 'close', contentType: 'image' } })
    await nextEvent(slideshow, 'modalClosed')
    expect(await slideshow.present()).toEqual({})
  })
})
