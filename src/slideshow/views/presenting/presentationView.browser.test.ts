/*
 * Runs the presentation view in a real page and checks what can be seen there: places on the
 * screen, opacities, leftover elements, and the interactions that its delegate is told of. Each
 * test builds its view through present(), which sizes the element, connects the view and collects
 * the reports. Places are mostly read in slide units, relative to the view's content element, so
 * that they can be compared with the bounds given to the boxes. Tests that leave the presenter's
 * perspective on disconnect the view at the end, which stops its countdown.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import type { Slide } from '../../../slides/records/slide'
import type { PointerInteraction } from '../../deck/presenter'
import { setStyles } from '../elements'
import { boxOf, slideOf, transitionOf } from '../slide.fixture'
import { PresentationView } from './presentationView'

const PICTURE = `data:image/svg+xml,${encodeURIComponent('<svg xmlns="http://www.w3.org/2000/svg"/>')}`

/** At half the size of the slide. */
function present(initialSlide: Slide) {
  const view = new PresentationView({ initialSlide })
  const reported: PointerInteraction[] = []
  view.delegate = {
    disablesAnimations: false,
    baseDuration: 20,
    emitEvent() {},
    presenterDidReceivePointerInteraction: (_, interaction) => reported.push(interaction),
  }
  view.allowsActivatingPresenterPerspectiveMode = true
  // Size and page come before connect(), because connecting lays the slide out from clientWidth
  // and clientHeight, and these are 0 for an element outside the page.
  setStyles(view.el, { width: '800px', height: '500px' })
  document.body.append(view.el)
  view.connect()
  const placeOf = (element: Element) => {
    const [{ x, y, width, height }, origin] = [element.getBoundingClientRect(), view.contentEl.getBoundingClientRect()]
    // Doubling undoes the scale of 0.5, which gives slide units. Adding 0 turns a rounded -0 into
    // 0, as toEqual tells the two apart.
    return [x - origin.x, y - origin.y, width, height].map(length => Math.round(2 * length) + 0)
  }
  return { view, reported, placeOf, elementOf: (id: string) => view.slideView.getBoxViewById(id)!.el }
}
afterEach(() => {
  // Done here and not in the test, so that a failing test doesn't leave its fake timers to the
  // next one.
  vi.useRealTimers()
  document.body.replaceChildren()
})

it('centres the slide between bars, and again at another size', () => {
  const { view } = present(slideOf([]))
  const layout = () => [view.contentEl.style.transform, view.contentEl.style.left, view.contentEl.style.top]
  // A slide of 1600 by 900 in 800 by 500 takes the smaller of 0.5 and 0.556. It is then 450 high,
  // which leaves 25 above and below.
  expect(layout()).toEqual(['scale(0.5)', '0px', '25px'])
  setStyles(view.el, { width: '1000px', height: '225px' })
  view.didResize()
  // Now the height decides: 225 / 900 is 0.25, the slide is 400 wide, and (1000 - 400) / 2 leaves
  // 300 on the left.
  expect(layout()).toEqual(['scale(0.25)', '300px', '0px'])
})

describe('a transition', () => {
  const title = (bounds: [number, number, number, number], text: string, fontSize: string) =>
    boxOf('text', 'title', bounds, { text, fontSize, lineHeight: '1.5em' })
  // Measures one word with a Range over the first text node that contains it. The element itself
  // is added to the search because querySelectorAll yields only its descendants. The result is in
  // screen pixels, not slide units.
  const wordPlace = (element: Element, word: string) => {
    const range = document.createRange()
    const node = [...element.querySelectorAll('*'), element]
      .flatMap(each => [...each.childNodes])
      .find(each => each.nodeValue?.includes(word))!
    range.setStart(node, node.nodeValue!.indexOf(word))
    range.setEnd(node, range.startOffset + word.length)
    const { x, y, width } = range.getBoundingClientRect()
    return [x, y, width]
  }
  // A precision of -0.5 allows a difference below 10^0.5 / 2, about 1.58 pixels.
  const near = (values: number[]) => values.map(value => expect.closeTo(value, -0.5))

  // The word is measured behind a character that takes two UTF-16 units, beside right-to-left
  // text, and in texts with an unpaired directional isolate, where offsets and visual order easily
  // part.
  it.each([
    ['Tides move 😀 the sea', 'Moons move 😀 the sea', 'sea'],
    ['שלום move 😀 the sea.', 'להתראות move 😀 the sea.', 'sea'],
    ['Tides move the sea\n\u2068', '\u2069\nMoons move the sea', 'sea'],
  ])('hands words and pictures to stand-ins that leave from and arrive at their very places: %s', async (...texts) => {
    const [oldText, newText, word] = texts
    const source = slideOf([
      title([100, 100, 900, 60], oldText, '30px'),
      boxOf('image', 'photo', [0, 0, 40, 30], { imageSource: PICTURE }),
    ])
    const target = slideOf([
      title([600, 400, 400, 400], newText, '80px'),
      boxOf('image', 'photo', [900, 50, 400, 300], { imageSource: PICTURE }),
    ])
    const { view, elementOf, placeOf } = present(source)
    const transition = transitionOf(source, target, { effect: 'magicMove', duration: 400 })
    // Taken before preloading, so that the count also shows whether the measuring copies have gone
    // again.
    const [start, elementCount] = [wordPlace(elementOf('title'), word), document.querySelectorAll('*').length]
    await view.preloadTransition(transition)
    // Observed only after preloading, which itself adds and removes children of contentEl. The
    // first change seen is then the one that the transition makes.
    const staged = new Promise(resolve => new MutationObserver(resolve).observe(view.contentEl, { childList: true }))
    const playing = view.performTransition(transition)
    await staged
    const overlay = view.contentEl.lastElementChild as HTMLElement
    const [leaving, arriving] = [...overlay.querySelectorAll('span')].filter(span => span.textContent?.includes(word))
    expect(getComputedStyle(elementOf('title')).visibility).toBe('hidden')
    await playing

    expect(document.querySelectorAll('*')).toHaveLength(elementCount)
    view.contentEl.append(overlay)
    expect(wordPlace(arriving!, word)).toEqual(near(wordPlace(elementOf('title'), word)))
    expect([leaving!.style.opacity, arriving!.style.opacity]).toEqual(['0', '1'])
    expect(placeOf(overlay.querySelector('img')!)).toEqual([900, 50, 400, 300])
    leaving!.style.transform = ''
    expect(wordPlace(leaving!, word)).toEqual(near(start))
  })

  it('draws no flower when it is to take no time', async () => {
    const flower = boxOf('background-shape', 'flower', [0, 0, 9, 9], { shapeId: 'flower-shape', content: '<svg/>' })
    const slide = slideOf([flower], { backgroundShapeLaunchEffect: 'stroke-offset' })
    const { view } = present(slideOf([]))
    const start = performance.now()
    await view.performTransition(transitionOf(null, slide, { effect: 'dissolve' }))
    expect(performance.now() - start).toBeLessThan(1000)
  })

  it('plays the animations of a slide by stages and groups', async () => {
    const slide = slideOf([...'abc'].map(id => boxOf('text', id, [0, 0, 9, 9], { text: id })))
    const { view } = present(slideOf([]))
    const show = (id: string) => ({ effect: 'mutate', finalState: { boxes: [{ id, opacity: 1 }] } }) as const
    // A Set keeps the order of first insertion, so later mutations that find the same box visible
    // again change nothing.
    const order = new Set<string | null>()
    const observer = new MutationObserver(() => {
      for (const el of view.el.querySelectorAll<HTMLElement>('.muffin-view-text-view'))
        if (el.style.opacity === '1') order.add(el.textContent)
    })
    observer.observe(view.el, { attributes: true, subtree: true })
    // All three boxes enter at opacity 0. c appears during the transition and b after it; a waits
    // for the group 'first', which holds both, and so comes last.
    await view.performTransition(
      transitionOf(null, slide, {
        targetSlideEnteringState: { boxes: [...'abc'].map(id => ({ id, opacity: 0 })) },
        targetSlideAnimations: [
          { ...show('a'), after: 'first' },
          { ...show('b'), on: 'postTransition', groups: ['first'], delayMultiplier: 2 },
          { ...show('c'), on: 'transition', groups: ['first'] },
        ],
      }),
    )
    observer.disconnect()
    expect([...order]).toEqual(['c', 'b', 'a'])
  })
})

describe("the presenter's perspective", () => {
  const requestForHit = { kind: 'forward' } as const
  const entry = (id: string, y: number, opacity?: number) =>
    boxOf('text', id, [0, y, 300, 100], { requestForHit, opacity })
  const children = [entry('above', 0), entry('cut', 150), entry('pending', 300, 0)]
  const slide = slideOf(
    [
      boxOf('group', 'list', [5, 100, 300, 250], {
        children,
        contentWidth: 300,
        contentHeight: 900,
        overflow: 'scroll',
        scrollOffset: 200,
      }),
      boxOf('image', 'photo', [100, 200, 400, 300], { imageSource: PICTURE, zoomable: true }),
    ],
    {
      hitRegionHPadding: 10,
      presenterPerspectiveStates: { boxes: [{ id: 'pending', opacity: 0.5 }] },
      revertedPresenterPerspectiveStates: { boxes: [{ id: 'pending', opacity: 0 }] },
    },
  )
  // A mouseenter doesn't bubble here, but the other types do, so a click or a move fired on a box
  // can reach the listeners on view.el.
  const fire = (element: Element, type: string, clientX = 0) =>
    element.dispatchEvent(new PointerEvent(type, { clientX, pointerType: 'mouse', bubbles: type !== 'mouseenter' }))

  it('begins when the pointer has travelled, and ends when it rests on no box', () => {
    // Faked before the view exists, so that the countdowns it starts run on the fake clock.
    vi.useFakeTimers()
    const { view, elementOf } = present(slide)
    // The event can't be cancelled, so dispatchEvent returns true and the mode is read right after
    // each move. A travel of 100 isn't enough yet; 101 is.
    const modesAfterMoves = [0, 100, 101].map(x => fire(view.el, 'pointermove', x) && view.mode)
    expect(modesAfterMoves).toEqual(['presentation', 'presentation', 'presenterPerspective'])
    fire(elementOf('cut'), 'mouseenter')
    fire(view.el, 'pointermove')
    // Even a minute doesn't end the perspective while the pointer rests on a box.
    vi.advanceTimersByTime(60_000)
    expect(elementOf('pending').style.opacity).toBe('0.5')
    fire(elementOf('cut'), 'mouseleave')
    fire(view.el, 'pointermove')
    vi.advanceTimersByTime(5000)
    expect([view.mode, elementOf('pending').style.opacity, view.el.style.cursor]).toEqual(['presentation', '0', 'none'])
  })

  it('lets a click hit a title to come, which counts as one on the slide while nobody sees it', () => {
    const { view, reported, elementOf } = present({ ...slide, boxes: [entry('pending', 300, 0)] })
    const clickOnPending = () => {
      const { x, y } = elementOf('pending').getBoundingClientRect()
      // The click goes to whatever lies on top at that point, as one from a real pointer would.
      fire(document.elementFromPoint(x + 1, y + 1)!, 'click')
    }
    clickOnPending()
    view.onTwoFingerTap()
    clickOnPending()
    expect(reported).toEqual([{ kind: 'hit' }, { kind: 'hit', boxId: 'pending' }])
    // Stops the countdown, which would otherwise outlive the test.
    view.disconnect()
  })

  it('marks what is in sight after a two-finger tap, except while a group is scrolled by hand', async () => {
    const { view, reported, elementOf, placeOf } = present(slide)
    view.onTwoFingerTap()
    // The list starts at y 100 and is scrolled by 200. 'above' is out of sight; 'cut' runs from
    // -50 to 50 within the list, so 50 of it remain; 'pending' lies at 100 to 200 and is whole.
    // Sideways, 5 to 305 is padded by 10 and cut at the slide's edge, giving 0 to 315.
    expect(view.slideView.hitRegionEls.map(placeOf)).toEqual([
      [0, 100, 315, 50],
      [0, 200, 315, 100],
    ])
    elementOf('list').firstElementChild!.scrollTop = 240
    // The browser sends scroll events some time after scrollTop is set, hence the polling.
    await expect.poll(() => reported).not.toEqual([])
    expect([reported[0], view.slideView.hitRegionEls]).toEqual([
      { kind: 'scroll', boxId: 'list', scrollOffset: 240 },
      [],
    ])
    view.disconnect()
  })

  it('presses a box and its region in about their centres, also when the region has moved since the last press', async () => {
    const slideAt = (y: number) => slideOf([boxOf('text', 'only', [100, y, 400, 200], { requestForHit })])
    const { view, elementOf, placeOf } = present(slideAt(0))
    const { slideView } = view
    const places = () => [...slideView.hitRegionEls, elementOf('only')].map(placeOf)
    for (const y of [100, 200]) {
      slideView.slide = slideAt(y)
      view.onTwoFingerTap()
      await slideView.enterHitRegionActiveEffect(slideView.boxViews[0]!, 1)
      // Both shrink to 0.97 about their centre: 400 by 200 becomes 388 by 194, moved in by 6 and
      // 3. The second round would show a region that still shrinks about its former centre.
      expect(places()).toEqual(Array(2).fill([106, y + 3, 388, 194]))
      await slideView.cancelHitRegionActiveEffect(slideView.boxViews[0]!, 1)
      expect(places()).toEqual(Array(2).fill([100, y, 400, 200]))
    }
    view.disconnect()
  })

  it('offers to play a video in place of zooming its picture', () => {
    const video = boxOf('image', 'film', [0, 0, 400, 300], {
      imageSource: PICTURE,
      zoomable: true,
      videoSource: 'film',
    })
    const { view, reported, elementOf } = present(slideOf([video]))
    view.onTwoFingerTap()
    // Clicks each button that is displayed, so a zoom button beside the play button would add a
    // second report.
    for (const button of elementOf('film').querySelectorAll('img + img[style*="block"]')) fire(button, 'click')
    expect(reported).toEqual([{ kind: 'hit', boxId: 'film', isPlayVideo: true }])
    view.disconnect()
  })

  it('zooms a picture by its button, and reports a click beside it', async () => {
    const { view, reported, elementOf, placeOf } = present(slide)
    view.onTwoFingerTap()
    fire(elementOf('photo').querySelector('img + img[style*="block"]')!, 'click')
    // The click on the button only reports; opening the modal is the host's part, played here by
    // the test.
    view.presentImageZoomDisplay(0, 'photo')
    // The picture of 400 by 300 grows by 900 / 300 = 3, since the width would allow (1600 - 144) /
    // 400 = 3.64. At 1200 by 900 it leaves 200 on the left.
    expect(placeOf(view.modalView!.el.firstElementChild!)).toEqual([200, 0, 1200, 900])
    fire(view.modalView!.el, 'click')
    expect(reported.map(each => each.kind === 'hit' && each.modal?.toggle)).toEqual(['show', 'close'])
    // The click beside the picture has only been reported, so the modal is still open. The
    // transition is what removes it, and it resets the mode too.
    await view.performTransition(transitionOf(slide, slide))
    expect([view.modalView, view.mode, view.el.querySelector('.muffin-view-modal')]).toEqual([
      null,
      'presentation',
      null,
    ])
  })
})

it('fits the ending screen into the slide, with the closing slide in its corner', async () => {
  const epilogue = slideOf([], { type: 'epilogue' })
  const { view, placeOf } = present(epilogue)
  const content = { svgString: '<svg viewBox="0 0 8 6"></svg>', width: 800, height: 600 }
  await view.presentEndingScreen(content, epilogue, epilogue, '#fff', { duration: 20 })
  const picture = view.el.querySelector('svg')!
  // 800 by 600 grows by 1.5 to the full height of 900, centred at (1600 - 1200) / 2 = 200.
  expect(placeOf(picture)).toEqual([200, 0, 1200, 900])
  // The closing slide is drawn at a fifth of its size: 1600 by 900 becomes 320 by 180.
  expect(placeOf(picture.nextElementSibling!.firstElementChild!)).toEqual([1251, 31, 320, 180])
  await view.dismissEndingScreen({ duration: 20 })
  expect(picture.isConnected).toBe(false)
})
