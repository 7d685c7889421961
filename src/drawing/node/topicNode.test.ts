/*
 * Checks the node of a topic by running the layout on small samples and reading widths, views and
 * anchor points from the figures that come out, looked up by ids such as 'main' and 'placeholder'.
 * Extensions change single steps of the layout, and some serve as probes: they count drawings or
 * call a function in the middle of a pass, then go on with next() so that the result stays as it
 * was.
 */
import { describe, expect, it } from 'vitest'
import type { TopicPatch } from '../../document/repository/patches'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { TextView } from '../../toolkit/view/viewRecord'
import { relativeRectOfSubview } from '../../toolkit/view/viewTree'
import { figuresWith, mainTopicWith, outlineOf, type TopicSample } from './drawnTopics.fixture'
import { computeTopicNodeContentWhileEditing, type EditedNodeContent } from './nodeContent'
import { absoluteBoundsOfTopicTaskButton } from './prefix/taskViews'

/**
 * Calls next() first and overrides one value, so that the other layout factors keep their usual
 * values.
 */
const withMinimumWidth = (nodeMinWidth: number): LayoutExtensions => ({
  topicExtensions: { layoutFactors: (_context, next) => ({ ...next(), nodeMinWidth }) },
})

describe('the width of a node', () => {
  // Each row expects the width, its source and whether it is a hard limit. A custom width of 0
  // counts as none, 4000 is cut to 3000, and a structure that asks for 150 wins over the user's
  // 300, which also turns the source back to 'layout'.
  it.each<[string, Partial<TopicPatch>, LayoutExtensions[], [number | null, string, boolean]]>([
    ['is free by default', {}, [], [null, 'layout', false]],
    ['is free with a custom width of 0', { customWidth: 0 }, [], [null, 'layout', false]],
    ['is what the user sets, within limits', { customWidth: 4000 }, [], [3000, 'custom', true]],
    ['is what the structure asks for', { customWidth: 300 }, [withMinimumWidth(150)], [150, 'layout', true]],
  ])('%s', (_name, attributes, extensions, expected) => {
    const { nodeContent } = mainTopicWith({ title: 'river', ...attributes }, ...extensions)
    const { nodePreferredWidth, nodePreferredWidthSource, isNodePreferredWidthHardLimit } = nodeContent
    expect([nodePreferredWidth, nodePreferredWidthSource, isNodePreferredWidthHardLimit]).toEqual(expected)
  })

  it.each(['org.korva.topicShape.roundedRect', 'org.korva.topicShape.ellipse', 'org.korva.topicShape.unheardOf'])(
    'is as asked for with the shape %s',
    shapeClass => {
      const { node } = mainTopicWith({ title: 'paper bridge over the river', customWidth: 200, shapeClass })
      // The width is compared with a tolerance: anything strictly between 198 and 202 passes.
      expect(Math.abs(node.nodeView.width - 200)).toBeLessThan(2)
    },
  )

  it('is found within one run, though texts are measured together', () => {
    // Holds the measurements asked for until finishMeasuring runs them together. The layout thus
    // can't count on an answer right after its request.
    const waiting: (() => void)[] = []
    // Counts the requests of all three topics. Staying under 15, with two spent on the others,
    // leaves at most 12 to the search for the width.
    let countOfMeasurements = 0
    const figures = figuresWith({
      attributes: {
        title: 'paper bridge over the river',
        customWidth: 200,
        shapeClass: 'org.korva.topicShape.ellipse',
      },
      sources: {
        measureText:
          ({ maxWidth }) =>
          callback => {
            countOfMeasurements++
            // Acts like a text 400 long: 200 wide it takes 2 lines and a height of 40, 150 wide it
            // takes 3 lines and 60. Height thus depends on the width being tried.
            const width = maxWidth ?? 400
            waiting.push(() => callback({ width, height: 20 * Math.ceil(400 / width) }))
          },
        finishMeasuring: () => {
          // splice(0) empties the queue before the callbacks run, so a request made by a callback
          // waits for the next call instead of joining this loop.
          for (const measure of waiting.splice(0)) measure()
        },
      },
    })
    expect(Math.abs(figures.get('main')!.node.nodeView.width - 200)).toBeLessThan(2.01)
    // The other two topics take one each.
    expect(countOfMeasurements).toBeLessThan(15)
  })

  it('is shared by the topics of a level, except those that keep their own', () => {
    const aligned: LayoutExtensions = {
      topicExtensions: { viewAttributes: { requiresNodeWidthJustification: () => true } },
    }
    const widthWith = (placeholder: TopicSample['placeholder']) => {
      const figures = figuresWith({ attributes: { title: 'paper bridge' }, extensions: [aligned], placeholder })
      return ['main', 'other', 'placeholder'].map(id => figures.get(id)!.node.nodeView.width)
    }
    // The title 'a' is far shorter than 'paper bridge', so equal widths can only come from the
    // alignment. With ignoresJustification the same title ends up narrower than 'main'.
    const [main, other, placeholder] = widthWith({ title: 'a' })
    expect([other, placeholder]).toEqual([main, main])
    expect(widthWith({ title: 'a', ignoresJustification: true })[2]).toBeLessThan(main!)
  })
})

describe('the views of a node', () => {
  it('hold the topic in a fixed order', () => {
    const { node, nodeContent } = mainTopicWith({
      title: 'river',
      numberingPattern: 'numeral-roman',
      markers: ['star', 'flag'],
      extensions: { 'org.korva.ui.task': { content: { status: 'done' }, resources: [] } },
    })
    // The markers are given as star, flag but expected as flag, star: their order doesn't follow
    // the input. The prefix group with number, task and markers comes before the title.
    expect(outlineOf(node.nodeView)).toBe(
      'node(node-background node-border content(main-group-view(' +
        'main-node-prefix-group-view(numbering task-button(task-button-image) ' +
        'marker-group(marker:flag(marker-border:flag marker-image:flag) marker:star(marker-border:star marker-image:star))) ' +
        'main-node-central-group-view(title))))',
    )
    expect(nodeContent.taskButtonView).toMatchObject({ subviews: [{ src: 'image of todo-checkbox-checked' }] })
  })

  it('put the middle of the content at the anchor point', () => {
    const { node, nodeContent } = mainTopicWith({ title: 'river', shapeClass: 'org.korva.topicShape.card' })
    const content = relativeRectOfSubview(nodeContent.nodeContentView.id, node.nodeView)
    // Node positions count from the anchor point, content positions from the node's corner.
    // Content 60 wide that starts 8 inside the node thus needs a node x of -38, since -38 + 8 + 30
    // = 0.
    expect(node.nodeView.x + content.x + content.width / 2).toBeCloseTo(0)
    expect(node.nodeView.y + content.y + content.height / 2).toBeCloseTo(0)
  })

  it('put an underline at the anchor point, and lines at its ends', () => {
    const { node } = mainTopicWith({
      title: 'river',
      shapeClass: 'org.korva.topicShape.underline',
      borderLineWidth: '2',
    })
    expect(node.nodeView.y + node.nodeView.height).toBe(1)
    const { nodeConnectiveAnchorPoint: anchor, nodePreferredConnectionPoints: points } = node
    // Connection points are offsets from the anchor, so the two have to be added before they
    // compare with the node's edges.
    expect(anchor.y + points!.right!.y).toBe(0)
    expect(anchor.x + points!.right!.x).toBe(node.nodeView.x + node.nodeView.width)
  })

  it('leave out the border that a pattern does not draw', () => {
    // Returns null without calling next(), which drops the border while background and content
    // remain.
    const { node } = mainTopicWith({ title: 'river' }, { topicExtensions: { nodeBorder: () => null } })
    expect(outlineOf(node.nodeView)).toMatch(/^node\(node-background content/)
  })

  it('draw a background apart where the structure asks for it', () => {
    const { node } = mainTopicWith(
      { title: 'river' },
      { topicExtensions: { viewAttributes: { isNodeBackgroundViewIsolated: () => true } } },
    )
    expect(outlineOf(node.nodeView)).toMatch(/^node\(node-border content/)
    // Outside the node's group, the background no longer takes its place from the group, so it has
    // to carry the node's x and y itself.
    expect(node.nodeBackgroundView).toMatchObject({ x: node.nodeView.x, y: node.nodeView.y })
  })

  it('are translucent for a topic that a drag will create', () => {
    const figures = figuresWith({ placeholder: { title: 'new', nodeOpacity: 0.5 } })
    expect(figures.get('placeholder')!.node.nodeView.opacity).toBe(0.5)
    // Other topics have no opacity at all, rather than an opacity of 1.
    expect(figures.get('main')!.node.nodeView.opacity).toBeUndefined()
  })
})

describe('an empty title', () => {
  it('keeps the room of a line, unless the topic shows something else', () => {
    const alone = mainTopicWith({ title: '' }).nodeContent
    // 20 is the height of one line: an empty title on its own is still laid out, so the node
    // doesn't collapse.
    expect([alone.shouldHideTextView, alone.nodeContentView.height]).toEqual([false, 20])
    const besideMarker = mainTopicWith({ title: '', markers: ['star'] }).nodeContent
    expect([besideMarker.shouldHideTextView, besideMarker.isTitleTextViewExcluded]).toEqual([true, true])
    // The content is exactly as wide as the prefix group, so the excluded title leaves no gap
    // behind.
    expect(besideMarker.nodeContentView.width).toBe(besideMarker.prefixGroupView!.width)
  })
})

it('a title that is being edited takes its own room, also when it is empty', () => {
  // Filled from inside the layout, as the function needs the context of a running pass. If the
  // hook runs more than once, the last result counts; if it never ran for 'main', the null would
  // fail the match below.
  let edited: EditedNodeContent | null = null
  const editing: LayoutExtensions = {
    topicExtensions: {
      node(context, next) {
        const view: TextView = { id: 'editing', type: 'text', content: [] }
        const measuredTitleTextEditingView = { ...view, width: 70, height: 30 }
        const content = { ...context.nodeContent, titleTextEditingView: view, measuredTitleTextEditingView }
        if (context.topicId === 'main') edited = computeTopicNodeContentWhileEditing(context, content)
        return next()
      },
    },
  }
  const { nodeContent } = mainTopicWith({ title: '', markers: ['star'] }, editing)
  expect(edited).toMatchObject({
    titleTextView: { id: 'editing' },
    prefixGroupView: nodeContent.prefixGroupView,
    nodeContentView: { width: nodeContent.prefixGroupView!.width + 10 + 70, height: 30 },
  })
})

it('a task button is found on the sheet', () => {
  const figure = mainTopicWith({
    title: 'river',
    extensions: { 'org.korva.ui.task': { content: { status: 'todo' }, resources: [] } },
  })
  const bounds = absoluteBoundsOfTopicTaskButton(figure)
  expect(bounds.width).toBe(figure.nodeContent.taskButtonView!.width)
  // Anchor point, node offset and left padding add up to the button's place because the button
  // comes first in the content, with nothing before it.
  expect(bounds.x).toBe(figure.anchorPoint.x + figure.node.nodeView.x + figure.node.nodeShape.paddings.left)
  // A topic without a task gives a rect of zeros, not null.
  expect(absoluteBoundsOfTopicTaskButton(mainTopicWith({ title: 'river' }))).toEqual({
    x: 0,
    y: 0,
    width: 0,
    height: 0,
  })
})

describe('a topic is drawn', () => {
  const countDrawings = (attributes: Partial<TopicPatch>, ...extensions: LayoutExtensions[]): number => {
    let count = 0
    const counting: LayoutExtensions = {
      topicExtensions: {
        // Counts by way of the background, which is computed once each time a node is put
        // together.
        nodeBackground({ topicId }, next) {
          if (topicId === 'main') count += 1
          return next()
        },
      },
    }
    mainTopicWith({ title: 'river', ...attributes }, ...extensions, counting)
    return count
  }

  it('once for all passes', () => {
    expect(countDrawings({ customWidth: 100 })).toBe(1)
  })

  it('again when a pass makes room for it', () => {
    // The estimate leaves the height free and both later passes ask for 80. The node is drawn for
    // the first pass and again for the second, while the third finds nothing changed: 2 drawings,
    // not 3.
    const heightByPass = { estimate: undefined, coordinate: 80, validate: 80 }
    const growing: LayoutExtensions = {
      topicExtensions: {
        // A pass without an intent is treated as the estimate.
        layoutFactors: ({ layoutIntent }, next) => ({
          ...next(),
          nodeMinHeight: heightByPass[layoutIntent ?? 'estimate'],
        }),
      },
    }
    expect(countDrawings({}, growing)).toBe(2)
    expect(mainTopicWith({ title: 'river' }, growing).node.nodeView.height).toBe(80)
  })
})
