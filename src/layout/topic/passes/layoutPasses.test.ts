/*
 * Lays out small documents with the real passes and checks the topic figures that come out: where
 * they are placed, which are left out, which are reused and how wide the nodes of a level become.
 * The last part edits a document at random and compares a layout that is kept from step to step
 * with one made from nothing. Tests of reuse depend on calling the same layout function again,
 * since that is what carries the former results.
 */
import { describe, expect, it } from 'vitest'
import { seededRandom } from '../../../../samples/generated'
import { isRectInside } from '../../../basics/geometry/rect'
import { documentOf, sheet, sheetOf, topic } from '../../../document/commands/testDocument.fixture'
import type { Document } from '../../../document/views/document'
import type { TopicView } from '../../../document/views/topicView'
import type { LayoutExtensions } from '../../extensions/layoutExtensions'
import type { SheetFigure } from '../../figures/sheetFigure'
import { absoluteBoundsOfTopicNode, absoluteBranchBoundsOf } from '../../queries/figureBounds'
import { makeTestLayout } from '../../sheet/layoutOnce.fixture'

function topicOf(document: Document, id: string): TopicView {
  const found = document.query({ id })?.asTopic()
  if (!found) throw new Error(`No topic ${id}`)
  return found
}

/**
 * Answers a new document and leaves the given one as it was, so tests can go back to it.
 */
const changed = (document: Document, id: string, attributes: object): Document =>
  topicOf(document, id).asMutable().attrs(attributes).commit().ownerDocument

/** root: a (a1, a2), b (b1), c; x floats, with x1 below. */
function sampleDocument(): Document {
  const root = topic('root', topic('a', topic('a1'), topic('a2')), topic('b', topic('b1')), topic('c'))
  const floating = topic('x', topic('x1')).attrs({ position: { x: 0, y: 400 } })
  return documentOf(sheet('sheet', root.detachedChildren([floating])))
}

/**
 * The function that comes back keeps one layout for all its calls; calling makeLayout again starts
 * without any former results.
 */
function makeLayout(...extensions: LayoutExtensions[]): (document: Document) => SheetFigure['topicFigureByTopicId'] {
  const { layOut } = makeTestLayout(extensions)
  return document => layOut({ sheet: sheetOf(document) }).topicFigureByTopicId
}

describe('the layout passes', () => {
  it('place every visible topic within the branches above it', () => {
    const figures = makeLayout()(sampleDocument())
    expect([...figures.keys()]).toEqual(['root', 'a', 'a1', 'a2', 'b', 'b1', 'c', 'x', 'x1'])
    expect(figures.get('root')?.anchorPoint).toEqual({ x: 0, y: 0 })
    expect(figures.get('x')?.anchorPoint).toEqual({ x: 0, y: 400 })
    for (const figure of figures.values()) {
      const parent = figures.get(figure.modelAttributes.parentTopicId ?? '')
      // The floating topic has a position of its own, so it needn't lie within the root's branch.
      if (!parent || figure.topicId === 'x') continue
      const bounds = absoluteBranchBoundsOf(figure)
      expect(isRectInside(absoluteBranchBoundsOf(parent), bounds), figure.topicId).toBe(true)
      expect(isRectInside(bounds, absoluteBoundsOfTopicNode(figure)), figure.topicId).toBe(true)
      // Every branch of the sample grows to the right, so it starts beyond its parent's anchor
      // point.
      expect(bounds.x, figure.topicId).toBeGreaterThan(parent.anchorPoint.x)
    }
  })

  it('leave out what is folded away, though it still counts', () => {
    const layOut = makeLayout()
    const document = sampleDocument()
    layOut(document)
    const figures = layOut(changed(document, 'a', { branchState: 'folded' }))
    expect([...figures.keys()]).toEqual(['root', 'a', 'b', 'b1', 'c', 'x', 'x1'])
    // The topic itself and its two hidden children: 1 + 1 + 1.
    expect(figures.get('a')?.stats.aggregatedCountOfTopics).toBe(3)
    // Going back to the unfolded document with the same layout brings a1 and a2 back.
    expect(layOut(document).size).toBe(9)
  })

  it('touch only what depends on a changed title', () => {
    const layOut = makeLayout()
    const document = sampleDocument()
    const former = layOut(document)
    const sameSize = layOut(changed(document, 'a', { title: 'A' }))
    // Compares by identity: a figure counts as unchanged only if it is the same object as before.
    const unchangedIn = (figures: typeof former) =>
      [...figures].filter(([id, figure]) => figure === former.get(id)).map(([id]) => id)
    // The new title is as long as the old one, so only the figure of a itself is replaced.
    expect(unchangedIn(sameSize)).toEqual(['root', 'a1', 'a2', 'b', 'b1', 'c', 'x', 'x1'])
    const wider = layOut(changed(document, 'a', { title: 'a longer title' }))
    // A wider node moves a1 and a2 and changes the root's branch, while the siblings keep their
    // figures.
    expect(unchangedIn(wider)).toEqual(['b', 'b1', 'c', 'x', 'x1'])
    // What moves keeps everything but its place.
    expect(wider.get('a1')?.anchorPoint).not.toEqual(former.get('a1')?.anchorPoint)
    expect(wider.get('a1')?.supplementaries).toBe(former.get('a1')?.supplementaries)
  })

  it('give the nodes of one level the width of the widest, or of the widest that the user has set', () => {
    const widthFromTitle: LayoutExtensions = {
      topicExtensions: {
        nodeContent({ topicFigure }, next) {
          const { titleText, nodeCustomWidth } = topicFigure.viewAttributes
          const content = next()
          // Ten units for each character make the expected widths easy to work out; a custom width
          // takes precedence.
          const width = nodeCustomWidth ?? 10 * titleText.length
          return {
            ...content,
            nodeContentView: { ...content.nodeContentView, width },
            isNodePreferredWidthHardLimit: nodeCustomWidth !== null,
          }
        },
      },
    }
    const layOut = makeLayout(widthFromTitle)
    const widthsOf = (document: Document) =>
      Array.from(layOut(document), ([id, figure]) => `${id} ${figure.nodeJustification.justifiedNodeWidth}`).join(', ')
    const aligned = changed(sampleDocument(), 'root', { alignmentByLevel: 'actived' })
    // Six characters give 60 of content and a node of 80, which a and c then share, though their
    // own titles need only 30.
    const longer = changed(aligned, 'b', { title: 'longer' })
    // The plain node is 20 wider than its content.
    expect(widthsOf(longer)).toBe('root 60, a 80, a1 40, a2 40, b 80, b1 40, c 80, x null, x1 null')
    // The custom 30 gives a node of 50, and that binds the level even though b would need 80.
    expect(widthsOf(changed(longer, 'c', { customWidth: 30 }))).toContain('a 50, a1 40, a2 40, b 50, b1 40, c 50')
    // Without the alignment no topic gets a shared width, so each entry ends in null.
    expect(widthsOf(sampleDocument())).not.toMatch(/\d+,/)
  })
})

describe('random edits', () => {
  /** A generator of numbers below a limit that answers the same for the same seed. */
  function makeRandom(seed: number): (limit: number) => number {
    const random = seededRandom(seed)
    return limit => Math.floor(random() * limit)
  }

  function edited(document: Document, random: (limit: number) => number, step: number): Document {
    const all: TopicView[] = []
    // Walks the document and not the layout, so folded and floating topics can be picked as well.
    const collect = (view: TopicView): void => {
      all.push(view)
      for (const child of [...view.children, ...view.detachedChildren]) collect(child)
    }
    collect(sheetOf(document).rootTopic)
    const target = all[random(all.length)]!
    switch (random(7)) {
      case 0:
        // Lengths run from 0 to 11, so an empty title occurs too.
        return changed(document, target.id, { title: 'x'.repeat(random(12)) })
      case 1:
        return changed(document, target.id, { branchState: random(2) ? 'folded' : null })
      case 2:
      case 3: {
        // The step number keeps the new ids distinct within one run.
        const topics = [topic(`n${step}`, topic(`m${step}`))]
        // One more than there are children, so that the new topic can also come last.
        const at = random(target.children.length + 1)
        return target.asMutable().addChildren({ topics }, { at }).commit().ownerDocument
      }
      case 4:
        // A topic that can't be removed leaves the document as it is, and the step then checks a
        // repeated layout.
        return target.asRemovable()?.remove().ownerDocument ?? document
      case 5: {
        // Drawn from all topics, so it may be the target itself or one below it; without a
        // possible move nothing changes.
        const parent = { id: all[random(all.length)]!.id }
        return target.asMovable({ parent, at: 0 })?.move().ownerDocument ?? document
      }
      default:
        return changed(document, 'root', { alignmentByLevel: random(2) ? 'actived' : null })
    }
  }

  it.each([1, 2, 3, 4])('laid out step by step give what a fresh layout gives (seed %i)', seed => {
    const random = makeRandom(seed)
    // Made once for all steps, so that each layout builds on what the earlier ones left behind.
    const layOut = makeLayout()
    let document = sampleDocument()
    for (let step = 0; step < 40; step++) {
      document = edited(document, random, step)
      // The fresh layout has nothing to reuse, so any difference means that the kept one held on
      // to an outdated result.
      expect(layOut(document), `after step ${step}`).toEqual(makeLayout()(document))
    }
  })
})
