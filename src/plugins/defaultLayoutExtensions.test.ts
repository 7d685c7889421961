/*
 * Runs the whole default set of extensions through the test layout and checks what must hold for
 * complete maps. Many tests keep one `layOut` function over several edits and compare its result
 * with that of a newly made one, so that anything wrongly reused from an earlier layout shows.
 * Others put a small recording extension in front of the defaults; it notes the topic it is asked
 * about and goes on with `next()`, which makes the number and order of the calls visible.
 */
import { expect, it } from 'vitest'
import { isStructurallyEqual } from '../basics/equality'
import { requireValue } from '../basics/existence'
import type { Repository } from '../document/repository/elements'
import type { SheetPatch, TopicPatch } from '../document/repository/patches'
import { commitSheetPatch, commitTopicPatch } from '../document/repository/patchTransactions'
import { createRepositoryFromPatch } from '../document/repository/transaction'
import type { LayoutExtensions } from '../layout/extensions/layoutExtensions'
import { makeTestLayout, measureTogether, measureWrapped, sheetOf } from '../layout/sheet/layoutOnce.fixture'
import { makeRandomSheets } from '../layout/sheet/randomSheets.fixture'
import * as structureRecords from '../toolkit/vocabulary/structureClasses'
import { makeDefaultLayoutExtensions } from './defaultLayoutExtensions'

const { GridStructureClass, LogicChartStructureClass, OrgChartStructureClass, TreeTableStructureClass } =
  structureRecords
const extensions = makeDefaultLayoutExtensions()
// Boards are never offered: they come with a theme.
const structureClasses = [
  ...(extensions.registeredTopicStructureClasses ?? []),
  GridStructureClass.TopTitleBrainstorming,
]

it('has a structure for every class that a document can name', () => {
  // The values of `StructureFamily` are not asked for. The list may hold more classes than the
  // named ones, but none of the named may be missing.
  const { StructureFamily: _, ...records } = structureRecords
  const named = Object.values(records).flatMap(record => Object.values(record))
  expect(structureClasses).toEqual(expect.arrayContaining(named))
})

it('lays out edits in every structure step by step as a fresh engine lays out the last state', () => {
  // As long as something is still to come, maps don't keep their main topics on the sides where they have put them.
  const sources = { loadMarkerAsset: () => () => {} }
  // The seeds make the sheets and edits repeatable; the message of a failing check names the seed
  // and the step to run again.
  for (let seed = 1; seed <= 6; seed++) {
    const sheets = makeRandomSheets(seed, { depth: 2, hasEveryElement: false })
    const { layOut } = makeTestLayout([extensions], sources)
    const rootId = sheetOf(sheets.first).rootTopic.id
    // The marker makes the layout ask for an asset whose loader does nothing and so never reports
    // that it is there.
    let repository = commitTopicPatch(sheets.first, { id: rootId, markers: ['never loaded'] })
    for (let step = 0; step < 10; step++) {
      const sheet = sheetOf(repository)
      const stepwise = layOut({ sheet })
      const fresh = makeTestLayout([extensions], sources).layOut({ sheet })
      // Compares field by field, so that a failure lists the names of the parts that differ and
      // not just that something does.
      const differing = Object.entries(fresh).flatMap(([name, value]) =>
        isStructurallyEqual(value, Reflect.get(stepwise, name)) ? [] : [name],
      )
      expect(differing, `seed ${seed}, step ${step}`).toEqual([])

      const { rootTopic } = sheet
      const topics = [rootTopic, ...rootTopic.children]
      // Goes round the root topic and its main topics: with two main topics, steps 0, 1, 2 and 3
      // take the root, the first, the second and the root again.
      const { id } = topics[step % topics.length] ?? rootTopic
      // Each seed tries ten classes in a row, and the next seed goes on from there: seed 1 takes
      // the indexes 10 to 19, seed 2 those from 20 to 29. The remainder wraps them round the list.
      const structureClass = structureClasses[(seed * 10 + step) % structureClasses.length]
      // Two changes, the new structure and a random edit, come between one layout and the next, so
      // the kept function has to take in both at once.
      repository = sheets.editAtRandom(commitTopicPatch(repository, { id, structureClass }))
    }
  }
})

it('draws the topics of a new map once, with the true sizes of their titles', () => {
  const drawn: string[] = []
  const notesDrawings: LayoutExtensions = {
    topicExtensions: {
      nodeContent({ topicId, layoutIntent }, next) {
        // Other intents are not recorded. A topic estimated twice would stand in the list twice
        // and fail the comparison below.
        if (layoutIntent === 'estimate') drawn.push(topicId)
        return next()
      },
    },
  }
  // Covers a title of one line, a missing title and a title of two lines.
  const children = [{ id: 'a', title: 'a title' }, { id: 'untitled' }, { id: 'wide', title: 'two\nlines' }]
  const rootTopic = { id: 'root', title: 'root', children }
  const sheet = sheetOf(createRepositoryFromPatch({ sheets: [{ id: 'sheet', rootTopic }] }))
  // The recorder has to stand before the defaults: a record wraps those after it, and further back
  // it might not be asked at all.
  makeTestLayout([notesDrawings, extensions], measureTogether()).layOut({ sheet })
  // Checks the order as well: the root topic is asked about before its children, and these in
  // their own order.
  expect(drawn).toEqual(['root', 'a', 'untitled', 'wide'])
})

it('lays a plain branch out once, and again only while something in it needs the later passes', () => {
  const laidOut: string[] = []
  const notesBranches: LayoutExtensions = {
    topicExtensions: {
      branch({ topicId, layoutIntent }, next) {
        // Only the later, validating pass is recorded, so the list shows which branches were not
        // settled by the first one.
        if (layoutIntent === 'validate') laidOut.push(topicId)
        return next()
      },
    },
  }
  const { layOut } = makeTestLayout([notesBranches, extensions])
  const validatedIn = (repository: Repository) => {
    layOut({ sheet: sheetOf(repository) })
    // `splice(0)` hands over the recorded ids and empties the list, so each call reports its own
    // layout alone.
    return laidOut.splice(0)
  }
  const children = [{ id: 'a', children: [{ id: 'a1', children: [{ id: 'a11' }] }, { id: 'a2' }] }]
  const plain = createRepositoryFromPatch({ sheets: [{ id: 'sheet', rootTopic: { id: 'root', children } }] })
  const boundary = { id: 'boundary', rangeStart: 0, rangeEnd: 0 }
  // Where nothing needs the later passes, the root topic alone is gone through again.
  expect(validatedIn(plain)).toEqual(['root'])
  // The boundary lies around `a11`, the only child of `a1`. So `a1` and all topics above it are
  // laid out again, from the inside out, while `a11` and `a2` are left alone.
  expect(validatedIn(commitTopicPatch(plain, { id: 'a1', additionalBoundaries: [boundary] }))).toEqual([
    'a1',
    'a',
    'root',
  ])
  // The same function has just laid out the boundary; once that is gone, the branch must count as
  // settled again.
  expect(validatedIn(plain)).toEqual(['root'])
})

it('leaves the other branches of a tree table alone when a row grows higher', () => {
  const asked: string[] = []
  const notesFactors: LayoutExtensions = {
    topicExtensions: {
      validatedLayoutFactors({ topicId }, next) {
        asked.push(topicId)
        return next()
      },
    },
  }
  // The second row holds the longer title, so a single big letter in the first row can make that
  // row higher while the second still sets the width.
  const branch = (id: string) => ({ id, children: [{ id: `${id}1` }, { id: `${id}2`, title: 'the widest title' }] })
  const rootTopic = { id: 'root', structureClass: TreeTableStructureClass.LeftTitle, children: ['a', 'b'].map(branch) }
  const first = createRepositoryFromPatch({ sheets: [{ id: 'sheet', rootTopic }] })
  const { layOut } = makeTestLayout([notesFactors, extensions])
  layOut({ sheet: sheetOf(first) })
  // Forgets what the first layout asked, so that the check at the end sees the second one only.
  asked.length = 0
  const sheet = sheetOf(commitTopicPatch(first, { id: 'a1', title: 'a', fontSize: '40pt' }))
  // Asking less must not change the outcome, so the figure is compared with a fresh one. The call
  // of `layOut` in here is also the one that fills `asked` for the next check.
  expect(isStructurallyEqual(layOut({ sheet }), makeTestLayout([extensions]).layOut({ sheet }))).toBe(true)
  // `b` itself is asked about, but not `b1` and `b2`: the growth in `a1` doesn't reach into the
  // other branch.
  expect(asked).toEqual(['root', 'a', 'a1', 'a2', 'b'])
})

it('turns a branch round, whose topics have not changed, when it comes to the other side of a map', () => {
  const mainTopic = (id: string) => ({ id, children: [{ id: `${id}1`, children: [{ id: `${id}11` }] }] })
  const rootTopic = { id: 'root', children: ['a', 'b', 'c', 'd'].map(mainTopic) }
  const four = createRepositoryFromPatch({ sheets: [{ id: 'sheet', rootTopic }] })
  // Two more main topics shift `c` to the other side of the map, though nothing within `c` has
  // changed.
  const six = commitTopicPatch(four, { id: 'root', additionalChildren: [{ topics: ['e', 'f'].map(mainTopic) }] })
  const { layOut } = makeTestLayout([extensions])
  const directionsIn = (repository: Repository) => {
    const { topicFigureByTopicId } = layOut({ sheet: sheetOf(repository) })
    const { layoutFactors, supplementaries } = requireValue(topicFigureByTopicId.get('c1'))
    // The side is read twice, from the growth direction and from the end point of the fold button,
    // where a negative `x` counts as left. A branch turned only in part would give two different
    // answers.
    const { x } = requireValue(supplementaries.foldButtonGroup).foldButtonConnectionEndPoint
    return [layoutFactors.primaryGrowthDirection, x < 0 ? 'left' : 'right']
  }
  // Of four main topics `c` is on the left, of six on the right. The second `six` checks a layout
  // without any change, the last `four` the way back. Each side is doubled since `directionsIn`
  // returns two readings.
  expect([four, six, six, four].map(directionsIn)).toEqual(['left', 'right', 'right', 'left'].map(side => [side, side]))
})

it('forgets how a branch was laid out below a root topic that is gone', () => {
  // Both sheets have the same topic ids below the root; only the id of the root topic and the
  // boundaries of `e` differ.
  const sheetWith = (rootId: string, boundaries: TopicPatch['boundaries']) => {
    const e = { id: 'e', children: [{ id: 'd' }, { id: 'd2' }], boundaries }
    const x = { id: 'x', children: [{ id: 'c', children: [e, { id: 'c2' }] }, { id: 'x2' }] }
    const rootTopic = { id: rootId, structureClass: LogicChartStructureClass.Right, children: [x] }
    return sheetOf(createRepositoryFromPatch({ sheets: [{ id: 'sheet', rootTopic }] }))
  }
  const { layOut } = makeTestLayout([extensions])
  // Lays `e` out with a boundary around `d` first, so that there is something to forget.
  layOut({ sheet: sheetWith('first', [{ id: 'boundary', rangeStart: 0, rangeEnd: 0 }]) })
  const sheet = sheetWith('second', [])
  // If the layout of `e` were taken over by its id, the room for the boundary would still be in
  // it, and the figure would differ from the fresh one.
  expect(isStructurallyEqual(layOut({ sheet }), makeTestLayout([extensions]).layOut({ sheet }))).toBe(true)
})

it('goes on when the floating topic that the view is limited to moves into a folded branch', () => {
  // The view is limited to `f` in both inputs, while `f` itself moves from the floating topics
  // into the folded branch `a`.
  const inputWith = (inBranch: readonly TopicPatch[], detachedChildren: readonly TopicPatch[]) => {
    const folded: TopicPatch = { id: 'a', branchState: 'folded', children: [{ id: 'b' }, ...inBranch] }
    const rootTopic = { id: 'root', children: [folded], detachedChildren }
    return { sheet: sheetOf(createRepositoryFromPatch({ sheets: [{ id: 'sheet', rootTopic }] })), scopeTopicId: 'f' }
  }
  const { layOut } = makeTestLayout([extensions])
  layOut(inputWith([], [{ id: 'f', position: { x: 300, y: 0 } }]))
  // Folding hides `b` and `f`, so neither has a figure. The layout must neither throw nor come out
  // empty, but show the root topic and `a`.
  expect([...layOut(inputWith([{ id: 'f' }], [])).topicFigureByTopicId.keys()]).toEqual(['root', 'a'])
})

it('lets each main topic grow away from the middle, also where a summary makes it higher than expected', () => {
  const withLeaves = (id: string, count: number): TopicPatch => ({
    id,
    children: Array.from({ length: count }, (_, index) => ({ id: `${id}.${index}` })),
  })
  // The range covers index 1 alone, which is `b1`. That topic has no children, but the topic of
  // its summary has five and so needs much more height than `b1` does.
  const summaries = [{ id: 'summary', rangeStart: 1, rangeEnd: 1, topic: withLeaves('s', 5) }]
  const branch = {
    id: 'branch',
    children: [3, 0, 0, 1].map((count, index) => withLeaves(`b${index}`, count)),
    summaries,
  }
  const rootTopic = { id: 'root', children: [{ id: 'leaf' }, branch] }
  const { layOut } = makeTestLayout([extensions])
  const { topicFigureByTopicId: figures } = layOut({
    sheet: sheetOf(createRepositoryFromPatch({ sheets: [{ id: 'sheet', rootTopic }] })),
  })
  const [root, main, subtopic] = ['root', 'branch', 'b1'].map(id => requireValue(figures.get(id)).anchorPoint.x)
  // Equal signs mean that both steps go the same way: with the root at 0 and the main topic at
  // -100, the subtopic has to lie further left than -100.
  expect(Math.sign(subtopic! - main!)).toBe(Math.sign(main! - root!))
})

// Each entry is a name, which fills `%s` in the title of the test, and the sheet to open.
it.each<[string, SheetPatch]>([
  [
    'a summary of main topics that were first expected on the other side',
    {
      id: 'sheet',
      rootTopic: {
        id: 'root',
        children: [
          { id: 'a' },
          { id: 'b' },
          {
            id: 'c',
            children: [{ id: 'c1', title: 'a wide branch'.repeat(4) }, { id: 'c2' }],
            boundaries: [{ id: 'inner', rangeStart: 0, rangeEnd: 1 }],
          },
          { id: 'd', title: 'a main topic with a long title' },
        ],
        boundaries: [{ id: 'outer', rangeStart: 0, rangeEnd: 3 }],
        summaries: [{ id: 'summary', rangeStart: 3, rangeEnd: 3, topic: { id: 's' } }],
      },
    },
  ],
  [
    'a long boundary title within the cell of a table',
    {
      id: 'sheet',
      rootTopic: {
        id: 'root',
        structureClass: TreeTableStructureClass.LeftTitle,
        children: [
          {
            id: 'chart',
            structureClass: OrgChartStructureClass.Down,
            children: ['one two three', 'four five six', 'seven'].map(title => ({ id: title, title })),
            boundaries: [{ id: 'boundary', title: 'wide '.repeat(30), rangeStart: 0, rangeEnd: 1 }],
          },
        ],
      },
    },
  ],
])('opens a map as it draws it after an edit and another back: %s', (_name, patch) => {
  // One function does all three layouts, since the question is whether the one in between leaves
  // traces in the last.
  const { layOut } = makeTestLayout([extensions], { measureText: measureWrapped })
  const opened = createRepositoryFromPatch({ sheets: [patch] })
  // Other font sizes for the central topic and the boundaries change measures all over the map, so
  // the layout in between can't just repeat the first.
  const otherTheme = { id: 'sheet', themeStyles: { centralTopic: { fontSize: '50' }, boundary: { fontSize: '30' } } }
  const first = layOut({ sheet: sheetOf(opened) })
  layOut({ sheet: sheetOf(commitSheetPatch(opened, otherTheme)) })
  // The first layout had nothing to build on, the last one has two before it. Equal bounds show
  // that the outcome depends on the sheet and not on what was laid out earlier.
  expect(layOut({ sheet: sheetOf(opened) }).bounds).toEqual(first.bounds)
})
