/*
 * Performs changes on elements in the page, directly, through transactions or through timelines,
 * and reads back the resulting styles. Playback is awaited in real time, so the durations are
 * short. The tests share the document body, which is emptied after each.
 */
import { afterEach, expect, it } from 'vitest'
import { makeElement, makeSvgElement } from '../elements'
import { AnimationTransaction } from './animationTransaction'
import { isTweening, setValues, Timeline } from './tweenEngine'

/**
 * Works detached from its class, because the static method never uses `this`.
 */
const { perform } = AnimationTransaction
const newElement = () => document.body.appendChild(makeElement('div'))
afterEach(() => document.body.replaceChildren())

it('changes at once outside a transaction, where a transform keeps the functions that it does not name', () => {
  const el = newElement()
  perform(el, { opacity: 0.5, transform: [{ scale: 2 }] })
  perform(el, { transform: [{ translate: { x: 10, y: 20 } }] })
  perform(el, { transform: 'none' })
  // The translation comes before the scale, so it stays 10, 20 and is not doubled.
  expect([el.style.opacity, getComputedStyle(el).transform]).toEqual(['0.5', 'matrix(2, 0, 0, 2, 10, 20)'])
})

it('collects changes for the innermost transaction until that plays', async () => {
  const [el, path] = [newElement(), makeSvgElement('path', { d: 'M0 0H200' })]
  document.body.append(makeSvgElement('svg', {}, path))
  const [outer, inner] = [new AnimationTransaction({ duration: 20 }), new AnimationTransaction({ duration: 20 })]
  outer.animate(() => {
    perform(el, { opacity: 0, width: 30 })
    inner.animate(() => perform(path, { strokeOffset: 0.5 }))
    // The inner `animate` has made the outer transaction current again, so this merges into its
    // entry: 0.25 replaces 0, and the width stays.
    perform(el, { opacity: 0.25 })
  })
  expect(el.style.cssText).toBe('')
  await outer.play()
  expect([el.style.opacity, el.style.width, path.style.strokeDashoffset]).toEqual(['0.25', '30px', ''])
  await inner.play()
  // Half of the path's length of 200.
  expect(Number.parseFloat(path.style.strokeDashoffset)).toBe(100)
})

it('lets a later tween or value take over, and still ends the earlier timeline', async () => {
  const el = newElement()
  const earlier = new Timeline({ duration: 150 }).add(el, { opacity: [1, 0], translateX: [0, 100] }).play()
  // Removes the translateX tween alone; the opacity tween is left to the next timeline.
  setValues(el, { translateX: 7 })
  await new Timeline({ duration: 20 }).add(el, { opacity: 0.6 }).play()
  await earlier
  expect([el.style.opacity, new DOMMatrix(el.style.transform).e, isTweening(el)]).toEqual(['0.6', 7, false])
})

it('follows named easings, and blends named colors', async () => {
  const el = newElement()
  const samples: { even: number; eased: number; color: string }[] = []
  const even = { scrollOffset: 0 }
  const sampler = {
    get scrollOffset() {
      return 0
    },
    set scrollOffset(eased: number) {
      // The linear tween's present value serves as the clock, so no frame times are needed.
      samples.push({ even: even.scrollOffset, eased, color: el.style.backgroundColor })
    },
  }
  await new Timeline({ duration: 500 })
    .add(even, { scrollOffset: 1 })
    .add(el, { backgroundColor: ['transparent', 'black'] })
    .add(sampler, { scrollOffset: 1 }, { easing: 'easeInQuart' })
    .play()
  for (const { even, eased, color } of samples) {
    expect(eased).toBeCloseTo(even ** 4, 2)
    // At full opacity the color reads as `rgb(0, 0, 0)` with no alpha to match, hence the 1.
    expect(Number(/rgba\(0, 0, 0, (.*)\)/.exec(color)?.[1] ?? 1)).toBeCloseTo(even, 1)
  }
  expect(el.style.backgroundColor).toBe('rgb(0, 0, 0)')
})
