/*
 * Checks that a layout engine which keeps its results from one run to the next gives the same
 * figures as an engine that starts from nothing. Several tests drive one engine through a series
 * of edits, failures or late answers and compare each outcome with that of a fresh engine. Others
 * check object identity, since an unchanged part has to stay the very same object between two
 * figures. The rest covers waiting for fonts, the placement of root topics and the empty sheet.
 */
import { describe, expect, it } from 'vitest'
import { isStructurallyEqual } from '../../basics/equality'
import { doRectsIntersect } from '../../basics/geometry/rect'
import type { SheetPatch } from '../../document/repository/patches'
import { commitSheetPatch, commitTopicPatch } from '../../document/repository/patchTransactions'
import { createRepositoryFromPatch } from '../../document/repository/transaction'
import { linkPreviewInfoForKind } from '../../toolkit/vocabulary/topicContent/linkPreview'
import { makeLayoutEngine } from '../engine/layoutEngine'
import type { LayoutInput } from '../engine/layoutInput'
import type { LayoutExtensions } from '../extensions/layoutExtensions'
import type { SheetFigure } from '../figures/sheetFigure'
import { absoluteBoundsOfTopicNode } from '../queries/figureBounds'
import { makeReusabilityHelper } from '../store/reusability'
import { makeTestLayout, measureTogether, sheetOf } from './layoutOnce.fixture'
import { plainTopicExtensions } from './plainTopics.fixture'
import { makeRandomSheets } from './randomSheets.fixture'

/**
 * Each repository holds a single sheet with the fixed id 'sheet', which the patches in the tests
 * refer to.
 */
const repositoryOf = (sheet: Omit<SheetPatch, 'id'>) =>
  createRepositoryFromPatch({ sheets: [{ id: 'sheet', ...sheet }] })

/**
 * Compares by identity and not by content: a figure that was computed anew with equal values
 * counts as changed. New topics are listed too, removed ones are not.
 */
function changedTopics(former: SheetFigure, next: SheetFigure): readonly string[] {
  return [...next.topicFigureByTopicId].flatMap(([id, figure]) =>
    figure === former.topicFigureByTopicId.get(id) ? [] : [id],
  )
}

it('lays out edits step by step as a fresh engine lays out the last state', () => {
  for (let seed = 1; seed <= 10; seed++) {
    const sheets = makeRandomSheets(seed, { depth: 2 })
    // This engine lives through all steps of a seed and so carries its stored results along,
    // unlike the one made within each step.
    const { layOut } = makeTestLayout()
    let repository = sheets.first
    for (let step = 0; step < 20; step++) {
      const sheet = sheetOf(repository)
      const stepwise = layOut({ sheet })
      const fresh = makeTestLayout().layOut({ sheet })
      // Collects the names of the members that differ, so that a failure tells where to look
      // instead of printing two whole figures.
      const differing = Object.entries(fresh).flatMap(([name, value]) =>
        isStructurallyEqual(value, Reflect.get(stepwise, name)) ? [] : [name],
      )
      expect(differing, `seed ${seed}, step ${step}`).toEqual([])
      // Edited after the comparison, so step 0 covers the sheet as it was first made.
      repository = sheets.editAtRandom(repository)
    }
  }
})

it('lays out hundreds of topics under another theme as a fresh engine does, and then keeps what stays the same', () => {
  const children = Array.from({ length: 260 }, (_, index) => ({ id: `leaf ${index}`, title: 'leaf' }))
  // The leaves sit two levels below the root, which is where the level3 style of the theme
  // applies.
  const plain = repositoryOf({ rootTopic: { id: 'root', children: [{ id: 'main', children }] } })
  const themed = commitSheetPatch(plain, { id: 'sheet', themeStyles: { level3: { fontSize: '30' } } })
  const { layOut } = makeTestLayout()
  layOut({ sheet: sheetOf(plain) })
  const stepwise = layOut({ sheet: sheetOf(themed) })
  const fresh = makeTestLayout().layOut({ sheet: sheetOf(themed) })
  // Makes sure that the theme reaches the leaf at all; otherwise the comparison below would prove
  // little.
  expect(stepwise.topicFigureByTopicId.get('leaf 250')?.modelAttributes.effectiveClass).toBe('level3')
  expect(isStructurallyEqual(stepwise.topicFigureByTopicId, fresh.topicFigureByTopicId)).toBe(true)

  // The new title has as many letters as the old one, so the branch of the leaf has no reason to
  // become another object.
  const retitled = layOut({ sheet: sheetOf(commitTopicPatch(themed, { id: 'leaf 250', title: 'loaf' })) })
  const branchIn = (figure: SheetFigure) => figure.topicFigureByTopicId.get('leaf 250')?.branch
  expect(branchIn(retitled)).toBe(branchIn(stepwise))
})

describe('hundreds of titles in another font', () => {
  // 600 titles are above the 500 from which the layout is willing to wait for a font.
  const children = Array.from({ length: 600 }, (_, index) => ({ id: `leaf ${index}`, title: 'leaf' }))
  const former = repositoryOf({ rootTopic: { id: 'root', children } })
  const themed = commitSheetPatch(former, { id: 'sheet', themeStyles: { mainTopic: { fontFamily: 'New' } } })

  /** Tells of each figure how wide a leaf is, which is 20 units wider than its title, and how many tasks are pending. */
  async function changeFont() {
    const figures: (readonly number[])[] = []
    // The engine's timing is in the hands of the test: deferred work, delayed work and font
    // arrivals are queued here and run when a test says so.
    const deferred: (() => void)[] = []
    const later: (() => void)[] = []
    const arrivals: (() => void)[] = []
    let hasArrived = false
    const engine = makeLayoutEngine(
      ({ topicFigureByTopicId, pendingTasks }) => {
        // Each figure the engine shows is noted as a pair, such as 60 and 0 for a leaf 60 wide
        // with no task pending.
        figures.push([topicFigureByTopicId.get('leaf 9')?.node.nodeView.width ?? 0, pendingTasks])
      },
      {
        // A title is 50 wide only in the new font and only after its arrival, and 40 before. With
        // the 20 units around it, a leaf is 70 or 60 wide.
        measureText: view => callback =>
          callback({ width: view.fontFamily?.includes('New') && hasArrived ? 50 : 40, height: 10 }),
        loadFont: face => callback => {
          // The new font is held back until arrive is called. Other fonts are answered at once, so
          // nothing else keeps the engine waiting.
          if (face.family === 'New') arrivals.push(() => callback(null))
          else callback(null)
        },
        defer: callback => void deferred.push(callback),
        runLater: callback => void later.push(callback),
      },
      plainTopicExtensions,
      makeReusabilityHelper(),
    )
    const run = (callbacks: (() => void)[]) => {
      // Emptying the queue before its callbacks run leaves what they add for a later call. The
      // deferred work comes second because the callbacks may have asked for it.
      for (const callback of callbacks.splice(0)) callback()
      for (const callback of deferred.splice(0)) callback()
    }
    const arrive = () => {
      // Set before the callbacks run, since they can lead to measuring anew, which must find the
      // wider titles.
      hasArrived = true
      run(arrivals)
    }
    engine.layout({ sheet: sheetOf(former) })
    // The translator comes in a turn of its own.
    await new Promise(resolve => setTimeout(resolve))
    run([])
    // Takes the first figure out of the list, so the tests see only what comes after the change of
    // font.
    expect(figures.splice(0)).toEqual([[60, 0]])
    engine.layout({ sheet: sheetOf(themed) })
    run([])
    // The list is handed out itself and not as a copy: figures shown later still turn up in it.
    return { figures, arrive, losePatience: () => run(later), flush: engine.flush }
  }

  it('are laid out once, when it has come', async () => {
    const { figures, arrive } = await changeFont()
    // The deferred work has already run by now, so an empty list means that the engine is waiting
    // and not that it had no turn.
    expect(figures).toEqual([])
    arrive()
    expect(figures).toEqual([[70, 0]])
  })

  // Two ways out of the wait: the delayed callback runs, or the engine is flushed.
  it.each(['losePatience', 'flush'] as const)('do not wait for ever: %s', async wait => {
    const { figures, arrive, ...ends } = await changeFont()
    ends[wait]()
    // The figure shown meanwhile has the old width of 60 and still counts pending tasks, which
    // marks it as provisional.
    expect(figures).toEqual([[60, expect.any(Number)]])
    expect(figures[0]?.[1]).toBeGreaterThan(0)
    arrive()
    // The arrival of the font brings exactly one more figure, now with the final width.
    expect(figures.slice(1)).toEqual([[70, 0]])
  })
})

it('keeps what surrounds the topics of a former figure, also where nobody has looked at it before', () => {
  const showingChildren: LayoutExtensions = {
    topicExtensions: {
      supplementaries: {
        // The views of a topic are taken from the nodes of its children, so they depend on figures
        // other than its own.
        backgroundViews: ({ topicFigure, sheetFigure }) =>
          topicFigure.viewAttributes.visibleChildrenTopics.flatMap(id => {
            const child = sheetFigure.topicFigureByTopicId.get(id)
            return child ? [child.node.nodeView] : []
          }),
      },
    },
  }
  const repository = repositoryOf({ rootTopic: { id: 'root', children: [{ id: 'a', title: 'short' }] } })
  const retitled = commitTopicPatch(repository, { id: 'a', title: 'a longer title' })
  const viewsOf = (figure: SheetFigure) => figure.topicFigureByTopicId.get('root')?.supplementaries.backgroundViews
  // A separate engine for each state gives the expected views, with no former run that could have
  // an influence.
  const layOutAlone = (state: typeof repository) =>
    viewsOf(makeTestLayout([showingChildren]).layOut({ sheet: sheetOf(state) }))

  const { layOut } = makeTestLayout([showingChildren])
  const former = layOut({ sheet: sheetOf(repository) })
  const next = layOut({ sheet: sheetOf(retitled) })
  // The former views are read for the first time here, after the next layout has been made. To
  // read them earlier would take away what the test is about.
  expect(viewsOf(former)).toEqual(layOutAlone(repository))
  expect(viewsOf(next)).toEqual(layOutAlone(retitled))
  // Guards the two lines above: if both states had equal views, a mix-up would go unnoticed.
  expect(viewsOf(next)).not.toEqual(viewsOf(former))
})

it('lays out after failed runs as a fresh engine does', () => {
  for (const seed of [15, 18, 19]) {
    const sheets = makeRandomSheets(seed, { depth: 2, hasEveryElement: false })
    let countUntilFailure = 0
    const failing: LayoutExtensions = {
      topicExtensions: {
        branch(_context, next) {
          // Counts down before the test, so a start value of 2 lets two branches through and
          // breaks the third.
          countUntilFailure -= 1
          if (countUntilFailure < 0) throw new Error('broken branch')
          return next()
        },
      },
    }
    const { layOut } = makeTestLayout([failing])
    let repository = sheets.first
    for (let step = 0; step < 20; step++) {
      const sheet = sheetOf(repository)
      // Runs through 0, 2, 4, 1, 3 and starts again, so the runs break off at different depths.
      countUntilFailure = (step * 7) % 5
      // A run that needs fewer branches than the countdown allows succeeds, which is fine here:
      // either way the store goes on to the next step with what it has.
      try {
        layOut({ sheet })
      } catch {}
      // Compared at steps 2, 5, 8 and so on, which lets failed runs and edits pile up in between.
      if (step % 3 === 2) {
        // Infinity minus one is still infinity, so the same extension lets this run finish.
        countUntilFailure = Number.POSITIVE_INFINITY
        const fresh = makeTestLayout().layOut({ sheet })
        expect(isStructurallyEqual(layOut({ sheet }), fresh), `seed ${seed}, step ${step}`).toBe(true)
      }
      repository = sheets.editAtRandom(repository)
    }
  }
})

it('lays out texts that are measured together as it does texts that are measured one by one', () => {
  for (let seed = 1; seed <= 10; seed++) {
    const sheets = makeRandomSheets(seed, { depth: 2 })
    const measuring = measureTogether()
    const { layOut } = makeTestLayout([], measuring)
    let repository = sheets.first
    for (let step = 0; step < 10; step++) {
      const sheet = sheetOf(repository)
      let figure = layOut({ sheet })
      // With measurements outstanding, a figure is not final yet. Finishing them and laying out
      // the same sheet again is repeated until no task is left, and only that figure is compared.
      while (figure.pendingTasks > 0) {
        measuring.finishMeasuring()
        figure = layOut({ sheet })
      }
      expect(isStructurallyEqual(figure, makeTestLayout().layOut({ sheet })), `seed ${seed}, step ${step}`).toBe(true)
      repository = sheets.editAtRandom(repository)
    }
  }
})

// The test itself finishes no measuring, so the run has to do it before it answers.
it('has the sizes of all titles at the end of the first run', () => {
  const { layOut } = makeTestLayout([], measureTogether())
  const sheet = sheetOf(repositoryOf({ rootTopic: { id: 'root', title: 'root', children: [{ id: 'a', title: 'a' }] } }))
  expect(layOut({ sheet }).pendingTasks).toBe(0)
})

describe('between two figures', () => {
  // Only a1 has a marker, and a and b are separate branches, so each test can tell what an edit or
  // an answer reaches.
  const repository = repositoryOf({
    rootTopic: {
      id: 'root',
      children: [
        { id: 'a', title: 'left alone', children: [{ id: 'a1', markers: ['star'] }] },
        { id: 'b', title: 'edited', children: [{ id: 'b1' }, { id: 'b2' }] },
      ],
    },
  })

  it('nothing but what an edit concerns becomes another object', () => {
    const { layOut } = makeTestLayout()
    const former = layOut({ sheet: sheetOf(repository) })
    // For an unchanged sheet even the lookup as a whole is the same object, not just the figures
    // in it.
    expect(layOut({ sheet: sheetOf(repository) }).topicFigureByTopicId).toBe(former.topicFigureByTopicId)
    // A title of the same width moves nothing.
    const retitled = layOut({ sheet: sheetOf(commitTopicPatch(repository, { id: 'b', title: 'retold' })) })
    // The children b1 and b2 and the neighbouring branch keep their figures, although b itself
    // gets another.
    expect(changedTopics(former, retitled)).toEqual(['b'])
    expect(retitled.topicFigureByTopicId.get('b')?.branch).toBe(former.topicFigureByTopicId.get('b')?.branch)
  })

  it('a marker that arrives late changes only the topics that show it', () => {
    // Holds the loaded markers back, so that the first figure has to be made without them.
    const answers: (() => void)[] = []
    const { layOut } = makeTestLayout([], {
      loadMarkerAsset: id => callback => void answers.push(() => callback({ name: id, imageSource: `${id}.svg` })),
    })
    const input = { sheet: sheetOf(repository) }
    const former = layOut(input)
    // One task is pending, for the star of a1, and a marker without its asset is not yet listed as
    // used.
    expect([former.pendingTasks, former.stats.allUsedMarkers]).toEqual([1, []])
    for (const answer of answers) answer()
    // The input is the same object as before: what has changed is only the answer that the engine
    // has received.
    const next = layOut(input)
    expect(next.stats.allUsedMarkers).toEqual([{ id: 'star', name: 'star', imageSource: 'star.svg' }])
    expect(changedTopics(former, next)).toEqual(['a1'])
  })
  it('a link preview that arrives late concerns its own topic alone', () => {
    const readers: string[] = []
    const noteReaders: LayoutExtensions = {
      topicExtensions: {
        viewAttributes: {
          linkPreviewInfo({ topicId }, next) {
            // Notes for which topics the attribute is computed. A topic whose stored value is
            // reused does not appear.
            readers.push(topicId)
            return next()
          },
        },
      },
    }
    const { layOut } = makeTestLayout([noteReaders])
    const sheet = sheetOf(repository)
    const previewWith = (linkPreviews?: LayoutInput['linkPreviews']) => {
      // Emptied before each layout, so that the list tells of the latest one alone.
      readers.length = 0
      return layOut({ sheet, linkPreviews }).topicFigureByTopicId.get('a1')?.viewAttributes.linkPreviewInfo?.status
    }
    expect(previewWith()).toBeUndefined()
    const preview = linkPreviewInfoForKind({ url: 'https://a.example', kind: 'page' })
    // If no preview could be made, the map would be empty and the status undefined, so the
    // expectation would fail rather than pass by accident.
    expect(previewWith(new Map(preview && [['a1', { ...preview, status: 'loading' }]]))).toBe('loading')
    expect(readers).toEqual(['a1'])
    expect(previewWith()).toBeUndefined()
    // Taking the preview away again also costs no more than the one topic it belonged to.
    expect(readers).toEqual(['a1'])
  })
})

describe('root topics', () => {
  // The floating topics have equal titles, so they differ in nothing but id and position.
  const floatingAt = (id: string, x: number, y: number) => ({ id, title: 'floating', position: { x, y } })

  it.each([
    ['make room for each other', undefined, false],
    ['stay where they were put when they may overlap', 'overlap', true],
  ])('%s', (_name, topicOverlapping, overlap) => {
    // Topics a and b are put 2 units apart across and 3 down, far less than the size of a node, so
    // they overlap unless they are moved.
    const repository = repositoryOf({
      topicOverlapping,
      rootTopic: {
        id: 'root',
        title: 'central',
        detachedChildren: [floatingAt('a', 10, 5), floatingAt('b', 12, 8), floatingAt('c', 0, -30)],
      },
    })
    const { topicFigureByTopicId, offsetForRootTopicById } = makeTestLayout().layOut({ sheet: sheetOf(repository) })
    const nodes = Array.from(topicFigureByTopicId.values(), absoluteBoundsOfTopicNode)
    // Pairs each node with those after it: the central topic and three floating ones make 6 pairs,
    // and none is tested twice or against itself.
    const pairs = nodes.flatMap((a, index) => nodes.slice(index + 1).map(b => doRectsIntersect(a, b)))
    expect(pairs.includes(true)).toBe(overlap)
    // The position is checked only where topics may overlap; otherwise b may have been moved to
    // make room.
    if (overlap) expect(offsetForRootTopicById.get('b')).toEqual({ x: 12, y: 8 })
  })

  it('move so that the scope topic sits at the origin', () => {
    const repository = repositoryOf({
      rootTopic: { id: 'root', children: [{ id: 'a', children: [{ id: 'a1' }] }] },
    })
    // From the root to a and on to a1 the offsets add up to 150 and 30, so the sheet has to move
    // by -150 and -30 to bring a1 to the origin.
    const offsets: Readonly<Record<string, { x: number; y: number }>> = { a: { x: 100, y: 20 }, a1: { x: 50, y: 10 } }
    const fixedOffsets: LayoutExtensions = {
      topicExtensions: {
        // Keeps the rest of the computed branch and replaces just the child offsets, which makes
        // the sums independent of sizes and spacing.
        branch: ({ topicFigure }, next) => ({
          ...next(),
          offsetForChildTopicById: new Map(
            topicFigure.viewAttributes.visibleChildrenTopics.map(id => [id, offsets[id] ?? { x: 0, y: 0 }]),
          ),
        }),
      },
    }
    const { layOut } = makeTestLayout([fixedOffsets])
    const figure = layOut({ sheet: sheetOf(repository), scopeTopicId: 'a1' })
    expect(figure.scopeOffset).toEqual({ x: -150, y: -30 })
    expect(figure.topicFigureByTopicId.get('root')?.anchorPoint).toEqual({ x: -150, y: -30 })
    // The same engine is used again, so this also shows that the former shift is dropped when the
    // scope topic isn't found.
    expect(layOut({ sheet: sheetOf(repository), scopeTopicId: 'unknown' }).scopeOffset).toEqual({ x: 0, y: 0 })
  })
})

it('makes an empty figure without a sheet', () => {
  const figure = makeTestLayout().layOut({})
  expect(figure.topicFigureByTopicId.size).toBe(0)
  // With nothing to surround, the bounds fall back to a rectangle of zeros instead of being
  // absent.
  expect(figure.bounds).toEqual({ x: 0, y: 0, width: 0, height: 0 })
})
