/*
 * Checks in a real page how a slide view turns records into elements: which box views survive an
 * update, how states are laid over and taken away, what glides, and how text, markup, shapes and
 * scrolled groups come out. Each test builds a slide from the fixtures, has `show` put it into the
 * page, and reads computed styles, rectangles or markup. Later updates go through the same view,
 * since what is kept between them is part of what is tested.
 */
import { afterEach, expect, it } from 'vitest'
import type { Box } from '../../slides/records/box'
import { AnimationTransaction } from './animation/animationTransaction'
import { isTweening } from './animation/tweenEngine'
import type { GroupBoxView } from './boxes/groupBoxView'
import { boxOf, slideOf } from './slide.fixture'
import { SlideView } from './slideView'

function show(boxes: readonly Box[], view = new SlideView()): SlideView {
  // Goes into the page before the update, because layout and computed styles exist only there. A
  // view passed in again is not moved.
  if (!view.el.isConnected) document.body.append(view.el)
  view.slide = slideOf(boxes)
  view.update()
  return view
}
// Without this, elements of an earlier test could be found by id in a later one.
afterEach(() => document.body.replaceChildren())

const text = (id: string) => boxOf('text', id, [0, 0, 100, 20], { text: id })

it('keeps the views of boxes that stay, in the new order', () => {
  const view = show([...'ABC'].map(text))
  view.connect()
  const [a, b, c] = view.boxViews
  show([...'CDA'].map(text), view)
  expect(view.contentEl.textContent).toBe('CDA')
  // D is new but already connected, because the view was connected when D came in; B has left and
  // is disconnected.
  expect([view.boxViews[0] === c, view.boxViews[2] === a, view.boxViews[1]?.connected, b?.connected]).toEqual([
    true,
    true,
    true,
    false,
  ])
})

it('lays a state over the boxes and takes it away again', () => {
  // The text holds two breaks, as "\r\n" counts once. The state's opacity of 0 checks that a falsy
  // value still wins over the 0.5 of the box.
  const view = show([boxOf('text', 'A', [0, 0, 100, 20], { text: 'a\r\nb\nc', opacity: 0.5, textColor: 'red' })])
  const look = () => [view.boxViews[0]!.el.style.opacity, getComputedStyle(view.el.querySelector('br')!).color]
  view.slideState = { boxes: [{ id: 'A', opacity: 0, textColor: 'blue' }] }
  view.update()
  expect([look(), view.el.querySelectorAll('br').length]).toEqual([['0', 'rgb(0, 0, 255)'], 2])
  view.slideState = {}
  view.update()
  expect(look()).toEqual(['0.5', 'rgb(255, 0, 0)'])
})

it('glides only what changes, and back to the own transform of a box when its state goes', async () => {
  const leaf = boxOf('background-shape', 'leaf', [0, 0, 9, 9], { content: '<svg xmlns="http://www.w3.org/2000/svg"/>' })
  const view = show([boxOf('text', 'A', [0, 0, 100, 20], { transform: [{ skew: { ax: 20, ay: 0 } }] }), leaf])
  const own = getComputedStyle(view.boxViews[0]!.el).transform
  const lit = { boxes: [{ id: 'A', transform: [{ scale: 2 }] }] }
  const moved: string[][] = []
  // The clone is equal by value but a different object, so the second round shows that states are
  // compared by content: nothing may move. The empty state then takes A back to its skew.
  for (const slideState of [lit, structuredClone(lit), {}]) {
    view.slideState = slideState
    const gliding = new AnimationTransaction({ duration: 20 }).animate(() => view.update()).play()
    moved.push(view.boxViews.filter(({ el }) => isTweening(el)).map(({ box }) => box.id))
    // Each glide must end before the next round, or its tween would be counted there too.
    await gliding
  }
  expect(moved).toEqual([['A'], [], ['A']])
  expect(getComputedStyle(view.boxViews[0]!.el).transform).toBe(own)
})

it('writes each line in the order of its own letters, and leaves the room for markers at its left', () => {
  const boxes = [
    boxOf('text', 'title', [0, 0, 800, 60], { text: 'Up\nשלום one.', textIndent: '90px', textAlignment: 'leading' }),
  ]
  // The text node after the break is the second line alone, so "Up" has no part in the measuring.
  const text = show(boxes).el.querySelector('br')!.nextSibling!
  const placeOf = (letter: string) => {
    const range = document.createRange()
    range.setStart(text, text.nodeValue!.indexOf(letter))
    range.setEnd(text, range.startOffset + 1)
    return range.getBoundingClientRect().left
  }
  const order = [...'.one'].map(placeOf)
  // The copy matters, as sorting works in place and would make the comparison hold for any order.
  // The full stop has to lie left of "one", which happens only when the line as a whole runs from
  // right to left.
  expect(order).toEqual([...order].sort((a, b) => a - b))
  expect(placeOf('ש')).toBeGreaterThan(placeOf('e'))
})

it("keeps the dots of a centred note's list beside its texts", () => {
  const html = '<div>One long line over the list</div><ul><li>a</li></ul>'
  const { el } = show([boxOf('text', 'note', [0, 0, 800, 90], { html, textAlignment: 'center' })])
  const text = document.createRange()
  text.selectNodeContents(el.querySelector('li')!)
  const { left, right } = text.getBoundingClientRect()
  expect(left - el.querySelector('ul')!.getBoundingClientRect().left).toBe(40)
  // The 40 pixels for the dots count as part of the centred block. With a text from 415 to 425 in
  // a box of 800, the block runs from 375 to 425, and its middle is 400.
  expect((left - 40 + right) / 2).toBeCloseTo(el.getBoundingClientRect().left + 400, 0)
})

it('shows no markup that could run, and no link that a key could follow', () => {
  const evil = '<image href="x" onerror="alert(1)"/><script>alert(1)</script><style>*{color:red}</style>'
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" onload="alert(1)"><path d="M0 0"/>${evil}</svg>`
  const { el } = show([
    boxOf('text', 'note', [0, 0, 9, 9], { html: `<a href="/"><b>kept</b></a>${evil}` }),
    boxOf('svg-template', 'icon', [0, 0, 9, 9], { svg }),
    boxOf('background-shape', 'shape', [0, 0, 9, 9], { content: svg }),
  ])
  expect(el.innerHTML).not.toMatch(/alert|<style/)
  // One `b` from the note and one `path` from each of the other two boxes: the wanted markup has
  // to survive.
  expect(el.querySelectorAll('b, path')).toHaveLength(3)
  expect(el.querySelector('a[href]')).toBeNull()
})

it('clips a shape whatever its id is, and sketches it the same every time', () => {
  const shape = boxOf('shape', 'topic:arrow:a (b)', [0, 0, 50, 50], {
    shapePath: 'M0 0H50V50Z',
    clipPath: 'M0 0H9V9Z',
    rough: true,
  })
  const [first, second] = [show([shape]).el.querySelector('g')!, show([shape]).el.querySelector('g')!]
  const clipId = /#(.*)"/.exec(getComputedStyle(second).clipPath)?.[1]
  // Both views are in the page with the same box id. If they shared a clip id, the lookup would
  // return the element of the first view, and the parents would differ.
  expect(document.getElementById(clipId!)?.parentNode).toBe(second.parentNode)
  expect(second.innerHTML).toBe(first.innerHTML)
})

it.each([
  [0, 'rgba(0,0,0,1) 0px, black 50px, black 350px, rgba(0,0,0,0) 400px'],
  [25.4, 'rgba(0,0,0,0.3) 0px, black 50px, black 350px, rgba(0,0,0,0) 400px'],
  [600, 'rgba(0,0,0,0) 0px, black 50px, black 350px, rgba(0,0,0,1) 400px'],
])('scrolls a group to %d, also in a clone, and fades the edges that hide more', (scrollOffset, stops) => {
  // The content is 600 taller than the group, so the offsets stand for the start, a point near it
  // and the very end. The fade covers 50 at each edge, hence the stops at 50 and 350 of 400.
  const more = { children: [text('A')], contentWidth: 500, contentHeight: 1000, scrollFaderSize: 50 }
  const view = show([boxOf('group', 'list', [0, 0, 100, 400], { ...more, overflow: 'scroll' })])
  view.slideState = { boxes: [{ id: 'list', scrollOffset }] }
  view.update()
  const clone = view.clone()
  document.body.append(clone.el)
  // `clone` updates before its element is in the page, so the scrolling has to be applied again
  // here.
  clone.didEnterDocument()
  for (const each of [view, clone]) {
    const top = each.getBoxViewById('A')!.el.getBoundingClientRect().top - each.el.getBoundingClientRect().top
    // 25.4 is expected to move the text by 25 whole pixels. Closeness is tested because the
    // negated 0 would fail an exact comparison with 0.
    expect(top).toBeCloseTo(-Math.round(scrollOffset))
    expect((each.boxViews[0] as GroupBoxView).computeMaskImage()).toBe(`linear-gradient(to bottom, ${stops})`)
  }
})

it('fades no edge of a group whose text is a fraction wider than itself', () => {
  // The content exceeds the width by 0.2, which must not count as something hidden.
  const more = { children: [], contentWidth: 610, contentHeight: 100, scrollFaderSize: 50 }
  const [group] = show([boxOf('group', 'column', [0, 0, 609.8, 100], more)]).boxViews
  expect((group as GroupBoxView).computeMaskImage()).toBe('')
})
