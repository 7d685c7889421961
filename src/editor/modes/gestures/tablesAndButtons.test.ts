/*
 * Exercises matrices, grids, the parts inside a topic and the buttons that are drawn beside a
 * selection. Places to click are measured from the figure that the hand has laid out, by the same
 * queries that give the bounds of cells, labels and node parts. Results are read from the stored
 * topics, the selection, the views shown or the calls made to a callback. The last group also asks
 * a composer of its own for views, because its buttons have to be switched on by options.
 */
import { describe, expect, test, vi } from 'vitest'
import { requireValue } from '../../../basics/existence'
import { type Point, translate } from '../../../basics/geometry/point'
import {
  bottomMiddleOf,
  centerOf,
  doRectsIntersect,
  isRect,
  leftMiddleOf,
  rectOf,
  zeroRect,
} from '../../../basics/geometry/rect'
import { ExtensionProviders } from '../../../document/vocabulary/extensionIds'
import type { EditContext } from '../../../editing/context/editContext'
import { updateTopicsExtension } from '../../../editing/context/sheetChanges'
import { contextOf, run } from '../../../editing/context/sketch.fixture'
import {
  type MatrixLine,
  type MatrixPlacement,
  makeExecutorForInsertingMatrixRowsOrColumns,
} from '../../../editing/matrix/matrixEditing'
import { labelsOfHead } from '../../../editing/matrix/shownMatrix'
import { makeDefaultSupportingViewComposerForMobileClient } from '../../../interaction/compositions/defaultComposers'
import { makeDefaultRequestHandlerForMultiSelectMode } from '../../../interaction/compositions/multiSelectHandler'
import { boundsOfSelectableCard } from '../../../interaction/contents/linkCards'
import { absoluteBoundsOfNodePart } from '../../../interaction/contents/nodeParts'
import { absoluteFoldButtonHitAreaOf } from '../../../interaction/topics/foldButtons'
import { absoluteBoundsOfTopicLabel } from '../../../layout/queries/figureBounds'
import { absoluteGridCellBoundsOfTopic } from '../../../structures/grid/gridTopics'
import { matrixCellBoundsOf, matrixSupplementariesFrom } from '../../../structures/matrix/matrixSupplementaries'
import { $pendingTopicTask } from '../../pageState'
import type { EditRequestHandlerOptions } from '../chainOptions'
import { makeCollaborativeEditorRequestHandler } from '../editingChain'
import { centerOfView, type Hand, handOn, viewIdsOf } from './hand.fixture'

describe('a matrix', () => {
  const labelled = (...labels: string[]) => ({ labels })
  // The rows are the main topics a and b, and the columns come from the labels of their children.
  // Row a fills all three columns and row b none, which leaves empty cells to work with.
  const start = contextOf('r(a(a1 a2 a3) b)', {
    r: { structureClass: 'org.korva.ui.spreadsheet' },
    a1: labelled('Label 1'),
    a2: labelled('Label 3'),
    a3: labelled('Label 9'),
  })
  const matrixOf = (hand: Hand) => requireValue(matrixSupplementariesFrom(hand.topic('r')))
  // The heads of the columns are ids, so their labels are looked up to make the order readable.
  // The matrix is derived from the figure again on each call, as a gesture may have changed it.
  const columnsOf = (hand: Hand) => matrixOf(hand).secondaryHeads.map(id => labelsOfHead(matrixOf(hand), id).join())
  const cellOf = (hand: Hand, id = '') => requireValue(matrixCellBoundsOf(hand.figure(), 'r', [id])[0]).cellBounds
  const headOf = (hand: Hand, index: number) => cellOf(hand, matrixOf(hand).secondaryHeads[index])

  test('has its columns dragged into another order', () => {
    const hand = handOn(start)
    hand.click(centerOf(headOf(hand, 1)))
    // Control adds the third column to the second, so that the drag of one carries both.
    hand.click(centerOf(headOf(hand, 2)), { ctrl: true })
    // Two inside the left edge of the first column means before it, so 1, 3, 9 becomes 3, 9, 1.
    hand.drag(centerOf(headOf(hand, 1)), translate(leftMiddleOf(headOf(hand, 0)), 2, 0))
    expect(columnsOf(hand)).toEqual(['Label 3', 'Label 9', 'Label 1'])
    // The selection has to follow the columns to their new places, which are now the first two.
    expect(hand.context().selection).toMatchObject({ secondaryHeads: matrixOf(hand).secondaryHeads.slice(0, 2) })
  })

  test('gets rows and columns from its plus buttons', () => {
    const hand = handOn(start)
    hand.click('r')
    hand.click(centerOfView(hand, 'matrix-plus-button:column:r'))
    // After a column is added the button for rows is gone while the one for columns stays, so a
    // second column can follow at once. Rows need another click on the root.
    expect(viewIdsOf(hand)).not.toContain('matrix-plus-button:row:r')
    hand.click(centerOfView(hand, 'matrix-plus-button:column:r'))
    // New labels take the lowest number that is free: with 1, 3 and 9 in use that is 2, and then
    // 4. The columns go to the end whatever their number.
    expect(columnsOf(hand)).toEqual(['Label 1', 'Label 3', 'Label 9', 'Label 2', 'Label 4'])
    hand.click('r')
    hand.click(centerOfView(hand, 'matrix-plus-button:row:r'))
    // The two new columns have left no trace here, since a column by itself adds no topic. The new
    // row is a main topic, and it is selected.
    expect(hand.sketch()).toBe('r(a(a1 a2 a3) b Main_Topic_3*)')
  })

  test('gets a row and a column beside a selected topic', () => {
    // The topic a2 stands in row a and in the column Label 3. A row after it therefore goes
    // between a and b, and a column before it between Label 1 and Label 3.
    const selected: EditContext = { ...start, selection: { kind: 'topics', topics: ['a2'] } }
    const inserted = (line: MatrixLine, placement: MatrixPlacement) =>
      handOn(requireValue(run(makeExecutorForInsertingMatrixRowsOrColumns(line, placement), selected)))
    expect(inserted('row', 'after').sketch()).toBe('r(a(a1 a2 a3) Main_Topic_3* b)')
    expect(columnsOf(inserted('column', 'before'))).toEqual(['Label 1', 'Label 2', 'Label 3', 'Label 9'])
  })

  test('gets a topic in an empty cell by a double click, and a selection box by a drag', () => {
    const hand = handOn(start)
    const { contentCellsForHeadById, secondaryHeads } = matrixOf(hand)
    // Index 2 is the column Label 9 and index 1 is row b, a cell without a topic.
    const cell = centerOf(cellOf(hand, contentCellsForHeadById.get(secondaryHeads[2] ?? '')?.[1]))
    // With no topic under the press there is nothing to move, so the drag draws a box, which takes
    // a3 among others.
    hand.drag(cell, 'a3')
    expect(hand.context().selection).toMatchObject({ topics: expect.arrayContaining(['a3']) })
    hand.act(['reach', 'tap', 'doubleTap'], cell)
    // The new topic becomes a child of b and gets the label of the column, without which it would
    // not belong to the cell that was tapped.
    expect(hand.stored('b').children.map(({ title, labels }) => [title, labels])).toEqual([['Subtopic 1', ['Label 9']]])
  })
})

test('a cell of a grid is selected beside its topic', () => {
  const hand = handOn(contextOf('r(a b(b1 b2 b3))', { r: { structureClass: 'org.korva.ui.grid' } }))
  // Two above the lower edge is still within the cell but clear of the topic, so the cell is
  // selected and not the topic.
  hand.click(translate(bottomMiddleOf(absoluteGridCellBoundsOfTopic(hand.topic('a'), hand.figure())), 0, -2))
  expect([hand.context().selection, viewIdsOf(hand)]).toEqual([
    { kind: 'grid-cells', topics: ['a'] },
    ['grid-cell-outline:a'],
  ])
})

describe('inside a topic', () => {
  // Returns a function from context to context, so that a test can put a task on any sketch that
  // has a topic a. The content given replaces whatever the extension held.
  const task = (content: object) => (context: EditContext) => ({
    ...context,
    sheet: updateTopicsExtension(context.sheet, ['a'], ExtensionProviders.Task, () => ({ content })),
  })
  // Reads href, which is declared further down, so it may be called only after that line has run.
  // The fields come last and can therefore override the link.
  const linked = (provider: string, content: object, fields = {}): EditContext => {
    const context = contextOf('r(a)', { a: { href, ...fields } })
    return { ...context, sheet: updateTopicsExtension(context.sheet, ['a'], provider, () => ({ content })) }
  }
  const href = 'https://example.com'
  const webVideo = { url: href, thumbnail: 'zuq:resources/poster.png', embedUrl: `${href}/player` }
  // Measures the part in the current figure and throws if the topic does not have it, so a test
  // cannot click beside a missing button unnoticed.
  const partOf = (hand: Hand, name: 'taskButtonView' | 'taskView' | 'infoButtonView' | 'webVideoPlayButtonView') =>
    centerOf(absoluteBoundsOfNodePart(hand.topic('a'), requireValue(hand.topic('a').nodeContent[name])))

  test('a tap ticks a to-do, and the next one takes the tick away', () => {
    const hand = handOn(task({ status: 'todo' })(contextOf('r(a)')))
    hand.click(partOf(hand, 'taskButtonView'))
    // Besides the stored status, the tick is put in the page state together with its topic.
    expect([hand.stored('a').todoStatus, $pendingTopicTask.value]).toEqual(['done', { topicId: 'a', checked: true }])
    hand.click(partOf(hand, 'taskButtonView'))
    expect(hand.stored('a').todoStatus).toBe('todo')
  })

  // The last column holds the arguments that the callback must get. For the label that is an empty
  // list, meaning a call without arguments.
  test.each<[keyof EditRequestHandlerOptions, EditContext, (hand: Hand) => Point, readonly unknown[]]>([
    [
      'onStartEditingTopicTask',
      task({ progress: 0 })(contextOf('r(a)')),
      hand => partOf(hand, 'taskView'),
      [{ topicId: 'a' }],
    ],
    [
      'onOpenTopicInfo',
      contextOf('r(a)', { a: { href: 'https://example.com' } }),
      hand => partOf(hand, 'infoButtonView'),
      [{ topicId: 'a', infoItemType: 'web-link' }],
    ],
    [
      'onOpenTopicWebVideo',
      linked(ExtensionProviders.WebVideo, webVideo, { imageSource: webVideo.thumbnail }),
      hand => partOf(hand, 'webVideoPlayButtonView'),
      [{ topicId: 'a', webVideo }],
    ],
    [
      'onStartEditingTopicLabel',
      contextOf('r(a)', { a: { labels: ['x'] } }),
      hand => centerOf(requireValue(absoluteBoundsOfTopicLabel(hand.topic('a'), 'x'))),
      [],
    ],
  ])('%s is called for a tap, unless the topic is locked', (option, context, placeOf, values) => {
    const callback = vi.fn()
    const handler = makeCollaborativeEditorRequestHandler({ [option]: callback })
    // The first round has no lock and the second locks the topic, with one callback for both.
    // Exactly one recorded call thus shows that the locked round made none.
    for (const lockedObjects of [[], [{ kind: 'topic', id: 'a' } as const]]) {
      const hand = handOn(context, { handler, lockedObjects })
      hand.click(placeOf(hand))
      // Compares by identity: the tap must hand back the very same sheet, not an equal copy.
      expect(hand.context().sheet).toBe(context.sheet)
    }
    expect(callback.mock.calls).toEqual([values])
  })

  test('a card is pointed at only once its topic is selected', () => {
    const handler = makeDefaultRequestHandlerForMultiSelectMode()
    const hand = handOn(linked(ExtensionProviders.LinkPreview, { mode: 'preview', title: 'Card' }), { handler })
    const card = centerOf(requireValue(boundsOfSelectableCard(hand.topic('a'))))
    // The first click lands on the card but selects the topic around it, and no outline of the
    // card appears. Aiming at the same point afterwards does outline the card.
    hand.click(card)
    expect(viewIdsOf(hand)).toEqual(['topic-outline:a'])
    hand.act(['aim'], card)
    expect(centerOfView(hand, 'link-preview-outline:a')).toEqual(card)
  })
})

describe('buttons that the editor page leaves off', () => {
  const button = { width: 20, height: 20, src: 'plus.svg' }
  // Both buttons are passed in here, since the composer is given its buttons through these
  // options.
  const compose = makeDefaultSupportingViewComposerForMobileClient({
    addTopicButton: button,
    boundaryAddingTitleButton: button,
  })
  const shown = (hand: Hand, id: string) => compose(hand.composerInput()).views?.find(view => view.id === id)
  // A missing button becomes the zero rectangle instead of an error, so tests must also check
  // something that such a rectangle fails, like a width or a side.
  const rectOfShown = (hand: Hand, id: string) => {
    const view = shown(hand, id)
    return isRect(view) ? rectOf(view) : zeroRect
  }

  // The sign of x tells the side: with two main topics the button is on the right, with eight on
  // the left. A missing button would give 0 and match neither. The root has no siblings and so
  // gets no button for one.
  test.each([
    ['r*(a b)', 1],
    ['r*(a b c d e f g h)', -1],
  ])('%s: the child button of a map goes to the side with room', (sketch, side) => {
    const hand = handOn(contextOf(sketch, { r: { structureClass: 'org.korva.ui.map.clockwise' } }))
    expect(Math.sign(rectOfShown(hand, 'add-topic-child-button:r').x)).toBe(side)
    expect(shown(hand, 'add-topic-sibling-button:r')).toBeUndefined()
  })

  test.each(['logic.right', 'org-chart.down', 'tree.right'])(
    '%s: the buttons are clear of each other and of the fold button',
    name => {
      const hand = handOn(contextOf('r(a*(a1) b)', { r: { structureClass: `org.korva.ui.${name}` } }), { zoomScale: 2 })
      const child = rectOfShown(hand, 'add-topic-child-button:a')
      const sibling = rectOfShown(hand, 'add-topic-sibling-button:a')
      const fold = requireValue(absoluteFoldButtonHitAreaOf(hand.topic('a')))
      // Checked before the overlaps, because two missing buttons would not overlap either and the
      // test would pass for nothing.
      expect([child.width, sibling.width]).toEqual([16, 16])
      expect([
        doRectsIntersect(child, sibling),
        doRectsIntersect(child, fold),
        doRectsIntersect(sibling, fold),
      ]).toEqual([false, false, false])
      expect(shown(hand, 'compact-fold-button:a')).toBeDefined()
    },
  )

  test('a boundary without a title offers to start one, but not at a small zoom', () => {
    // The composer draws the button and the handler reacts to the click, so both need the option.
    // With the handler alone there would be no place to click.
    const handler = makeCollaborativeEditorRequestHandler({ boundaryAddingTitleButton: button })
    const id = 'boundary-adding-title-button: r[0-0]'
    expect(shown(handOn('r(a [0-0]*)', { zoomScale: 0.5 }), id)).toBeUndefined()
    const hand = handOn('r(a [0-0]*)', { handler })
    hand.click(centerOf(rectOfShown(hand, id)))
    expect(hand.context().editSession).toMatchObject({ source: 'boundary-title', boundaryId: 'r[0-0]', text: '' })
  })

  test('fading one topic leaves the others alone, and fading the map does not', () => {
    const input = handOn('r(a b) a>b').composerInput()
    // The input stays the same and just the opacities vary, so differences between the patches
    // come from them.
    const fadedIds = (opacities: object) => compose({ ...input, ...opacities }).patches?.map(({ id }) => id)
    // The equality is exact: neither b nor the line that starts at a may be patched.
    expect(fadedIds({ viewOpacityForTopicById: new Map([['a', 0.5]]) })).toEqual(['topic-node:a'])
    expect(fadedIds({ globalOpacity: 0.5 })).toEqual(
      expect.arrayContaining(['topic-node:b', 'relationship-connection:a>b']),
    )
  })
})
