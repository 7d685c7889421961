/*
 * Tests the instruments that resolveLayoutInstruments builds over a store: cached loading, text
 * measurement, translation and the count of pending tasks. Most loaders here put their callbacks
 * into arrays, so that a test decides when an answer comes, while others answer at once.
 * makeInstruments joins a store, instruments and a reader whose recomputations are counted. Tests
 * about sharing put two sets of instruments over one store instead.
 */
import { describe, expect, it, vi } from 'vitest'
import type { Size } from '../../basics/geometry/size'
import type { TextView } from '../../toolkit/view/viewRecord'
import { makeReusabilityHelper } from '../store/reusability'
import { type InstrumentSources, LOADING_INDICATOR_IMAGE, resolveLayoutInstruments } from './instruments'

/**
 * Has no weight or slant, so font loading takes 400 and upright: one family and one plain span
 * make a single face.
 */
const TEXT: TextView = { id: 'text', type: 'text', content: [{ text: 'Korva' }], fontFamily: ['Arial'] }

function makeInstruments(sources: Partial<InstrumentSources>) {
  const store = makeReusabilityHelper<{ readonly value: unknown }>()
  const onTaskDone = vi.fn()
  // The default measurer answers at once, so it leaves no task pending; a test overrides it
  // through sources.
  const instruments = resolveLayoutInstruments(
    { measureText: () => callback => callback({ width: 1, height: 1 }), ...sources },
    store,
    onTaskDone,
  )
  let countOfComputations = 0
  /** One run over one computation, which keeps its value until what it asked for has changed. */
  const read = (compute: () => unknown): unknown => {
    const value = store.set('value', '$', () => {
      countOfComputations += 1
      return compute()
    })
    store.flush()
    return value
  }
  return { store, instruments, onTaskDone, read, countOfComputations: () => countOfComputations }
}

describe('cached loaders', () => {
  it('load once, answer the placeholder meanwhile, and have the reader computed again', () => {
    const answers: ((source: string | null) => void)[] = []
    const loadImage = vi.fn(() => (callback: (source: string | null) => void) => void answers.push(callback))
    const { instruments, read, onTaskDone, countOfComputations } = makeInstruments({ loadImage })
    // Two requests for one key within a single computation must share one load.
    const readTwice = () => [instruments.sourceForImage('a.png'), instruments.sourceForImage('a.png')]
    expect(read(readTwice)).toEqual([LOADING_INDICATOR_IMAGE, LOADING_INDICATOR_IMAGE])
    expect(instruments.pendingTasks()).toBe(1)
    // This answer comes after the loader has returned, so it invalidates the entry and the next
    // read computes again.
    answers[0]?.('blob:a')
    expect([instruments.pendingTasks(), onTaskDone.mock.calls.length]).toEqual([0, 1])
    expect(read(readTwice)).toEqual(['blob:a', 'blob:a'])
    // Nothing has changed since the last read, so the count of computations stays at 2.
    read(readTwice)
    expect([loadImage.mock.calls.length, countOfComputations()]).toEqual([1, 2])
  })

  it('let go of what was replaced, and of nothing that is in use', () => {
    // Answers before the loader returns, so the first request already gets the result and no
    // reader has to be invalidated.
    const loadMathJaxImage = vi.fn((text: string) => (callback: (source: string) => void) => callback(text))
    const { store, instruments, read } = makeInstruments({ loadMathJaxImage })
    // Many rounds, because unused entries are forgotten sooner or later and not at a fixed moment.
    for (let edit = 0; edit < 1000; edit++) {
      store.set('value', 'equation', `x^${edit}`)
      // Reading the equation through the store ties the computation to it, so each edit above
      // makes it run again. 'kept' is asked for in every round and must survive.
      read(() => ['kept', String(store.get('value', 'equation'))].map(text => instruments.sourceForMathJaxImage(text)))
    }
    // One load for each of the 1000 equations and a single one for 'kept'.
    expect(loadMathJaxImage).toHaveBeenCalledTimes(1001)
    // No computation asks for the first equation any more. A further load shows that its entry is
    // gone.
    instruments.sourceForMathJaxImage('x^0')
    expect(loadMathJaxImage).toHaveBeenCalledTimes(1002)
  })

  it('try again after a loader that threw, and count no task for it', () => {
    let fails = true
    const { instruments } = makeInstruments({
      loadMarkerAsset: id => callback => {
        // Thrown when the callback is handed over, not when the loader is called; the cache has to
        // catch both.
        if (fails) throw new Error('offline')
        callback({ name: id, imageSource: 'x' })
      },
    })
    expect(() => instruments.assetForMarker('star')).toThrow('offline')
    expect(instruments.pendingTasks()).toBe(0)
    fails = false
    // The failed request emptied its entry, so this one runs the loader again.
    expect(instruments.assetForMarker('star')).toEqual({ name: 'star', imageSource: 'x' })
  })
})

it('waits for what others of its store are loading, and measures for itself once a font has come', () => {
  const store = makeReusabilityHelper()
  const answers: (() => void)[] = []
  // Makes a loader that ignores its request and queues the given answer until the test runs it.
  const answerLater =
    <Answer>(answer: Answer) =>
    () =>
    (callback: (answer: Answer) => void) =>
      void answers.push(() => callback(answer))
  const sources: InstrumentSources = {
    measureText: answerLater({ width: 1, height: 1 }),
    loadFont: answerLater(null),
    loadImage: answerLater('blob:a'),
  }
  // Both sets share the store, but each counts its own tasks.
  const [tools, layout] = [sources, sources].map(each => resolveLayoutInstruments(each, store, () => {}))
  const pendingTasks = () => [tools?.pendingTasks(), layout?.pendingTasks()]
  for (const instruments of [tools, layout]) {
    instruments?.measureText(TEXT)
    instruments?.sourceForImage('a.png')
  }
  // The first set starts three tasks: font, measurement and image. The second finds both entries
  // and waits once for the text, whose font and measurement are one group, and once for the image.
  expect(pendingTasks()).toEqual([3, 2])
  // Emptying the queue first keeps old answers apart from those that are queued later.
  for (const answer of answers.splice(0)) answer()
  expect(pendingTasks()).toEqual([0, 0])
  // The late font made the shared size outdated, so the second set measures anew. It starts one
  // task, as the font isn't requested again, and the first set isn't involved.
  layout?.measureText(TEXT)
  expect(pendingTasks()).toEqual([0, 1])
})

it('shares the sizes of its store, and never one of another style', () => {
  const store = makeReusabilityHelper()
  // The size equals the font size, so a mix-up of styles would show in the width.
  const measureText = vi.fn(({ fontSize = 0 }: TextView) => (callback: (size: Size) => void) => {
    callback({ width: fontSize, height: fontSize })
  })
  const [tools, layout] = [1, 2].map(() => resolveLayoutInstruments({ measureText }, store, () => {}))
  const widthsOf = (measurer: typeof tools, fontSizes: readonly number[]) =>
    fontSizes.map(fontSize => measurer?.measureText({ ...TEXT, fontSize }).width)
  expect(widthsOf(tools, [14, 20])).toEqual([14, 20])
  // The other order matters: if each set numbered its styles itself, 20 would be number 0 here,
  // which is 14 in the first set, and the wrong size would be found.
  expect(widthsOf(layout, [20, 14, 30])).toEqual([20, 14, 30])
  // 14 and 20 are measured by the first set, and just 30 by the second.
  expect(measureText).toHaveBeenCalledTimes(3)
})

describe('text measurement', () => {
  it('measures again when a font arrives late', () => {
    let isFontLoaded = false
    const fontAnswers: (() => void)[] = []
    const { instruments, read } = makeInstruments({
      measureText: () => callback => callback({ width: isFontLoaded ? 50 : 40, height: 10 }),
      loadFont: () => callback => void fontAnswers.push(() => callback(null)),
    })
    const measure = () => instruments.measureText(TEXT)
    expect(read(measure)).toEqual({ width: 40, height: 10 })
    isFontLoaded = true
    // The flag alone changes nothing: the value is kept until the font callback invalidates it.
    expect(read(measure)).toEqual({ width: 40, height: 10 })
    for (const answer of fontAnswers) answer()
    expect(read(measure)).toEqual({ width: 50, height: 10 })
    // The second measurement doesn't request the font again, hence one answer.
    expect([fontAnswers.length, instruments.pendingTasks()]).toEqual([1, 0])
  })

  it('loads the faces of single words in the family of their title', () => {
    const faces: unknown[] = []
    const { instruments } = makeInstruments({
      // Never answers, as only the requested faces matter here.
      measureText: () => () => {},
      loadFont: face => () => void faces.push(face),
    })
    const content = [
      { text: 'very', fontWeight: 700 },
      { text: ' rich', fontItalic: true },
    ]
    instruments.measureText({ ...TEXT, fontFamily: ['Kalam'], content })
    // The face of the view itself comes first, then one for each span, with family and missing
    // members taken from the view.
    expect(faces).toEqual([
      { family: 'Kalam', weight: 400, italic: false },
      { family: 'Kalam', weight: 700, italic: false },
      { family: 'Kalam', weight: 400, italic: true },
    ])
  })

  it('answers the estimate until the first measurement, and keeps wrapped and unwrapped texts apart', () => {
    // Answers are queued in the order of the requests: first the wrapped text, then the unwrapped
    // one.
    const answers: ((size: Size) => void)[] = []
    const { instruments } = makeInstruments({ measureText: () => callback => void answers.push(callback) })
    expect(instruments.measureText(TEXT)).toEqual({ width: 84, height: 20 })
    // lineWrap is part of the key, so this is a separate entry with its own estimate.
    expect(instruments.measureText({ ...TEXT, lineWrap: 'nowrap' }, { width: 5, height: 5 })).toEqual({
      width: 5,
      height: 5,
    })
    answers[0]?.({ width: 30, height: 40 })
    answers[1]?.({ width: 60, height: 20 })
    expect(instruments.measureText(TEXT)).toEqual({ width: 30, height: 40 })
    // Without an estimate this time: the measured size is known and the default of 84 by 20 must
    // not come back.
    expect(instruments.measureText({ ...TEXT, lineWrap: 'nowrap' })).toEqual({ width: 60, height: 20 })
  })
})

it('translates texts that were read before the translator came, and drops the answer for a language that changed', async () => {
  const { instruments, read } = makeInstruments({
    stringTranslatorFactory:
      async ({ language }) =>
      text =>
        `${language}:${text}`,
  })
  const translate = () => instruments.$T('Legend')
  // The factory is asynchronous, so the first read gets the text untranslated.
  expect(read(translate)).toBe('Legend')
  instruments.refresh({})
  await vi.waitFor(() => expect(instruments.pendingTasks()).toBe(0))
  expect(read(translate)).toBe('en-US:Legend')
  instruments.refresh({ language: 'de-DE' })
  // Follows without waiting, so the German translator is still on its way when the language
  // changes back. Its answer must not replace the English one.
  instruments.refresh({ language: 'en-US' })
  await vi.waitFor(() => expect(instruments.pendingTasks()).toBe(0))
  expect(read(translate)).toBe('en-US:Legend')
})
