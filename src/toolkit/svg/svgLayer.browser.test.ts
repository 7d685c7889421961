/*
 * Runs the SVG layer and the preview maker in a real browser and checks the page that results.
 * Small factories build view records, a helper attaches a layer to the body, and the tests then
 * render one list after another into the same layer, since what matters most is how a new list
 * changes the elements of the former one. Patches, deferred jobs, fading and the number of DOM
 * changes are checked on that same path. Previews are instead written as XML and mostly parsed
 * again, because they have to survive outside of the page that made them.
 */
import { afterEach, describe, expect, it } from 'vitest'
import { seededRandom } from '../../../samples/generated'
import { pathForRect } from '../../basics/geometry/path'
import { rgba } from '../color/rgba'
import type { GroupView, ImageView, ShapeView, TextView, ViewRecord } from '../view/viewRecord'
import { emptyViewportMetrics } from '../viewport/viewportMetrics'
import { renderViewsIntoElement } from './rendering/viewRendering'
import { makePreviewSVG, makeSVGLayer, type SVGLayerOptions } from './svgLayer'

const square = pathForRect({ x: 0, y: 0, width: 10, height: 10 })
const red = rgba(255, 0, 0)

/**
 * The given fields are spread last, so they win over the defaults: a test can replace the fill or
 * path, or add a clip path, and name just what it is about.
 */
function shape(id: string, fields: Partial<ShapeView> = {}): ShapeView {
  return { id, type: 'shape', path: square, fillColor: red, ...fields }
}

function group(id: string, ...subviews: ViewRecord[]): GroupView {
  return { id, type: 'group', subviews }
}

function text(id: string, content: string, fields: Partial<TextView> = {}): TextView {
  return { id, type: 'text', content: [{ text: content }], width: 100, height: 20, ...fields }
}

/**
 * The layer has to be in the document, or computed styles would be empty. Its first g is the
 * content element, which the layer appends when it is made. By default shownIds reads the direct
 * children of that element; given the element of a group, it reads one level further down. A child
 * without a view id shows up as null, so stray elements make a comparison fail.
 */
function attachedLayer(options?: SVGLayerOptions) {
  const layer = makeSVGLayer(document, options)
  document.body.append(layer.element)
  const content = layer.element.querySelector('g')
  if (!content) throw new Error('The layer has no content element')
  const shownIds = (parent: Element = content) =>
    Array.from(parent.children, child => child.getAttribute('data-view-id'))
  const definitions = () => Array.from(layer.element.querySelectorAll('defs > *'), ({ id }) => id)
  return { ...layer, content, shownIds, definitions }
}

// Layers are not removed one by one. Emptying the body here keeps a layer of one test out of the
// queries of the next.
afterEach(() => document.body.replaceChildren())

describe('a full render', () => {
  it('keeps the elements of views that stay, in the order of the list', () => {
    const layer = attachedLayer()
    const [a, b, c, d] = [shape('a'), shape('b'), shape('c'), shape('d')]
    // The second list drops b, adds d and puts c before a. Comparing with toBe shows that a and c
    // are still the very same elements, moved and not made anew.
    layer.render([a, b, c])
    const before = new Map(['a', 'b', 'c'].map(id => [id, layer.getElementById(id)]))
    layer.render([c, d, a])
    expect(layer.shownIds()).toEqual(['c', 'd', 'a'])
    expect(layer.getElementById('a')).toBe(before.get('a'))
    expect(layer.getElementById('c')).toBe(before.get('c'))
    expect(layer.getElementById('b')).toBeNull()
    // An element that has left the page still counts as the layer's own, because includes asks
    // whether the layer created the node and not whether it is attached. The body contains the
    // layer without belonging to it.
    expect(layer.includes(before.get('b')!)).toBe(true)
    expect(layer.includes(document.body)).toBe(false)
  })

  it('moves a view between groups with its element, also out of a group that goes', () => {
    const layer = attachedLayer()
    const view = shape('moving')
    layer.render([group('from', view), group('to')])
    const element = layer.getElementById('moving')
    // The group "from" goes in the same render in which its child moves on. If its element were
    // torn down together with its children, the moving view would lose its element. The next
    // render wraps the target group itself, which must carry the child along.
    layer.render([group('to', view)])
    layer.render([group('other', group('to', view))])
    expect(layer.getElementById('moving')).toBe(element)
    expect(layer.shownIds(layer.getElementById('to')!)).toEqual(['moving'])
    expect(layer.getElementById('from')).toBeNull()
  })

  it('shows the tree of any list after any other', () => {
    // The seed fixes the sequence of lists, so a failing run can be repeated.
    const random = seededRandom(7)
    const layer = attachedLayer()
    const treeOf = (views: readonly ViewRecord[]): unknown[] =>
      views.map(view => (view.type === 'group' ? [view.id, treeOf(view.subviews)] : view.id))
    // Gives the same nested form as treeOf: an id for a leaf, a pair of id and children for a
    // group. A defs element is no view and is left out.
    const shownTree = (parent: Element): unknown[] =>
      Array.from(parent.children)
        .filter(child => child.tagName !== 'defs')
        .map(child => {
          const id = child.getAttribute('data-view-id')
          return child.tagName === 'g' ? [id, shownTree(child)] : id
        })
    let leaves: readonly ViewRecord[] = Array.from({ length: 12 }, (_, index) => shape(`v${index}`))
    for (let run = 0; run < 600; run++) {
      // Most runs rotate the leaves: a cut of 3 puts v3 to v11 first and v0 to v2 last. The others
      // replace the record at the cut by one with the same id and a new opacity, which must leave
      // the order alone.
      const cut = Math.floor(random() * 12)
      if (random() < 0.7) leaves = [...leaves.slice(cut), ...leaves.slice(0, cut)]
      else leaves = leaves.map((view, index) => (index === cut ? shape(view.id, { opacity: random() }) : view))
      // The window starts at 0 to 5 and holds 0 to 6 leaves, so empty lists occur too. With v2 to
      // v5 shown and grouped at 2, the list becomes v4, v5 and a group of v2 and v3. Between runs
      // leaves thus enter, leave and change their parent at once.
      const from = Math.floor(random() * 6)
      const to = from + Math.floor(random() * 7)
      const grouped = Math.floor(random() * 4)
      const shown = leaves.slice(from, to)
      const views = grouped ? [...shown.slice(grouped), group('g', ...shown.slice(0, grouped))] : shown
      layer.render(views)
      expect(shownTree(layer.content)).toEqual(treeOf(views))
    }
  })

  it('lets an outer and an inner group trade places', () => {
    const layer = attachedLayer()
    layer.render([group('a', group('b', shape('c')))])
    // The DOM refuses to put an element into its own descendant. As b still sits inside a, it has
    // to be taken out before a can go into it.
    layer.render([group('b', group('a', shape('c')))])
    expect(layer.shownIds()).toEqual(['b'])
    expect(layer.shownIds(layer.getElementById('b')!)).toEqual(['a'])
    expect(layer.shownIds(layer.getElementById('a')!)).toEqual(['c'])

    layer.render([group('1', group('2', group('3')))])
    // Here the outermost group becomes the innermost one and contains both of its new ancestors at
    // the start, so swapping a single pair would not be enough.
    layer.render([group('2', group('3', group('1', shape('4'))))])
    expect(layer.shownIds(layer.getElementById('2')!)).toEqual(['3'])
    expect(layer.shownIds(layer.getElementById('3')!)).toEqual(['1'])
  })

  it('writes transform, then offset, and nothing for the identity', () => {
    const layer = attachedLayer()
    const transform = { a: 2, b: 0, c: 0, d: 2, tx: 1, ty: 0 }
    layer.render([shape('a', { x: 5, y: 7, transform }), shape('b', { x: 0, y: 0 })])
    // The offset is added after the scaling: tx is 1 + 5 = 6 and ty is 0 + 7 = 7. Scaled along
    // with the shape, the offset would give 11 and 14.
    expect(layer.getElementById('a')?.getAttribute('transform')).toBe('matrix(2, 0, 0, 2, 6, 7)')
    expect(layer.getElementById('b')?.hasAttribute('transform')).toBe(false)
  })

  it('keeps clip paths and patterns as long as a view needs them', () => {
    // A fixed prefix makes the ids predictable. The colon of the view id turns into a hyphen in
    // them.
    const layer = attachedLayer({ idPrefix: 'p-' })
    const fillTile = { width: 4, height: 4, path: square, fillColor: red }
    const clipped = shape('topic:1', { clipPath: square, fillTile })
    layer.render([group('g', clipped), shape('other')])
    const element = layer.getElementById('topic:1')
    expect(layer.definitions()).toEqual(['p-clip-path-topic-1', 'p-fill-tile-topic-1'])
    expect(element?.getAttribute('clip-path')).toBe('url(#p-clip-path-topic-1)')
    expect(element?.getAttribute('fill')).toBe('url(#p-fill-tile-topic-1)')

    // A node that the layer did not make is put among its definitions. With it there would be
    // three, so a count of two shows that the next render clears it away while the two in use
    // stay.
    const stray = document.createElementNS('http://www.w3.org/2000/svg', 'clipPath')
    layer.element.querySelector('defs')?.append(stray)
    layer.render([group('g', clipped)])
    expect(layer.definitions()).toHaveLength(2)

    // An empty clip path counts as none. The view keeps its element, so the old reference has to
    // be removed from it and the fill has to return to the plain colour.
    layer.render([group('g', shape('topic:1', { clipPath: [] }))])
    expect(layer.definitions()).toEqual([])
    expect(element?.hasAttribute('clip-path')).toBe(false)
    expect(element?.getAttribute('fill')).toBe('rgba(255, 0, 0, 1)')

    // The view now goes together with the group around it. Its definitions live elsewhere in the
    // SVG and must be dropped for nested views too.
    layer.render([group('g', clipped)])
    layer.render([])
    expect(layer.definitions()).toEqual([])
  })

  it('gives a shadow a filter of its own, with room for the blur, for as long as it is there', () => {
    const layer = attachedLayer({ idPrefix: 'p-' })
    const size = { width: 10, height: 20 }
    layer.render([shape('a', { ...size, shadow: { offsetY: 2, blur: 4, color: red } })])
    expect(layer.getElementById('a')?.getAttribute('filter')).toBe('url(#p-shadow-a)')
    const filter = layer.element.querySelector('#p-shadow-a')
    // The filter region is a fraction of the view's size. Three times the blur is 12, and 12 / 10
    // gives 1.2 to the left; at the top the offset of 2 is added, and 14 / 20 gives 0.7.
    expect([filter?.getAttribute('x'), filter?.getAttribute('y')]).toEqual(['-1.2', '-0.7'])
    expect(filter?.querySelector('feDropShadow')?.getAttribute('stdDeviation')).toBe('4')
    const near = { blur: 1, color: red }
    layer.render([shape('a', { ...size, shadow: [near, { offsetY: 2, blur: 4, color: red }] })])
    const both = layer.element.querySelector('#p-shadow-a')
    // Both shadows share one filter with a child for each, and their blurs add up: 3 * (1 + 4) =
    // 15 gives 15 / 10 = 1.5, and with the offset 17 / 20 = 0.85.
    expect([both?.childElementCount, both?.getAttribute('x'), both?.getAttribute('y')]).toEqual([2, '-1.5', '-0.85'])
    layer.render([shape('a', size)])
    expect([layer.definitions(), layer.getElementById('a')?.hasAttribute('filter')]).toEqual([[], false])
  })

  // Blanks, quotes, brackets, backslashes and percent signs can end or change a url() reference.
  // The last id would even leave a valid fallback colour behind the bracket.
  it.each(['a b', 'a)b', '"a\'', 'a\\b', 'a%20b', 'ä', 'x) red'])(
    'refers to definitions of a view with the id %s',
    id => {
      const layer = attachedLayer()
      const fillTile = { width: 4, height: 4, path: square, fillColor: red }
      layer.render([shape(id, { clipPath: square, fillTile })])
      // The computed style tells what the browser understood, not what was written. A reference
      // that it could not parse would not come back as the id of the definition. The clip path is
      // defined before the tile, hence the order of the pair.
      const { clipPath, fill } = getComputedStyle(layer.getElementById(id)!)
      expect([clipPath, fill]).toEqual(layer.definitions().map(definition => `url("#${definition}")`))
    },
  )

  it('keeps definitions that it makes outside of any SVG', () => {
    // This root has no SVG around it to hold definitions, so they go into the root itself. The
    // second render must find the clip path there again instead of adding another.
    const root = document.createElementNS('http://www.w3.org/2000/svg', 'g')
    renderViewsIntoElement(root, [shape('a', { clipPath: square })])
    renderViewsIntoElement(root, [shape('a', { clipPath: square, x: 1 }), shape('b')])
    expect(root.querySelectorAll('defs clipPath')).toHaveLength(1)
  })

  it('stores an image once that a tile repeats at one size', () => {
    const layer = attachedLayer()
    const stamp = (id: string, width: number): ImageView => ({ id, type: 'image', src: 'data:,', width, height: 5 })
    // The first three stamps agree in source and size and share one stored image through three
    // references. The fourth is wider, occurs once and stays a plain image in the pattern.
    const views = [stamp('1', 5), stamp('2', 5), stamp('3', 5), stamp('4', 9)]
    layer.render([shape('a', { fillTile: { width: 50, height: 50, views } })])
    const pattern = layer.element.querySelector('pattern')
    expect(pattern?.querySelectorAll('defs > image')).toHaveLength(1)
    const references = Array.from(pattern?.querySelectorAll('use') ?? [], use => use.getAttribute('href'))
    expect(references).toEqual(Array(3).fill(`#${pattern?.id}-tile-image-0`))
    expect(pattern?.querySelectorAll(':scope > image')).toHaveLength(1)
  })

  it('restyles, rewrites and clamps a shown text in its element', () => {
    const layer = attachedLayer()
    layer.render([text('t', 'one\r\ntwo', { fontSize: 12, fontFamily: ['Ä "b"', 'serif'], textColor: red })])
    const container = layer.getElementById('t')?.firstElementChild as HTMLElement
    expect(container.textContent).toBe('one\ntwo')
    expect(container.style.fontFamily).toBe('"Ä \\"b\\"", serif')
    // The new record names no font, size or colour. As the element is reused, the old values have
    // to be cleared, or they would shine through. The clamped text takes its width from maxWidth,
    // 50, and not from the view's width of 100.
    layer.render([text('t', 'three', { clampedLines: 2, maxWidth: 50 })])
    expect(layer.getElementById('t')?.firstElementChild).toBe(container)
    expect(container.textContent).toBe('three')
    expect(container.style).toMatchObject({ fontSize: '', fontFamily: '', color: '', width: '50px' })
    expect(container.style.getPropertyValue('-webkit-line-clamp')).toBe('2')
  })
})

describe('patches', () => {
  it('change shown views until the next patches, through full renders', () => {
    const layer = attachedLayer()
    const view = shape('a', { opacity: 0.9 })
    const opacity = () => layer.getElementById('a')?.getAttribute('opacity')
    layer.render([group('g', view)])
    // The first and third patch add up for the same view. The second names another type than the
    // shown view has and is ignored, or the opacity would be 0.1.
    layer.renderPatches([
      { id: 'a', type: 'shape', opacity: 0.5 },
      { id: 'a', type: 'text', opacity: 0.1 },
      { id: 'a', type: 'shape', x: 3 },
    ])
    expect(opacity()).toBe('0.5')
    // Patch and record merge field by field: x stays at the patched 3 while y takes the new 4 from
    // the record.
    layer.render([group('g', { ...view, y: 4 })])
    expect(opacity()).toBe('0.5')
    expect(layer.getElementById('a')?.getAttribute('transform')).toBe('matrix(1, 0, 0, 1, 3, 4)')
    // Each list of patches replaces the former one, so an empty list brings back what the last
    // record says: opacity 0.9 and no x, but still y 4.
    layer.renderPatches([])
    expect(opacity()).toBe('0.9')
    expect(layer.getElementById('a')?.getAttribute('transform')).toBe('matrix(1, 0, 0, 1, 0, 4)')
  })

  it('leave links and patched subviews to the next full render', () => {
    const layer = attachedLayer({ rendersHyperlinks: true })
    const views = [text('t', 'link', { href: 'https://example.org' }), group('g', shape('a'))]
    layer.render(views)
    // Patches are applied without the hyperlink option. The full render that follows must show the
    // link as well as the patched child b, though its list still says a.
    layer.renderPatches([
      { id: 't', type: 'text', opacity: 0.5 },
      { id: 'g', type: 'group', subviews: [shape('b')] },
    ])
    layer.render(views)
    expect(layer.getElementById('t')?.querySelector('a')?.href).toBe('https://example.org/')
    expect(layer.shownIds(layer.getElementById('g')!)).toEqual(['b'])
  })
})

describe('a layer', () => {
  it('places its content as the viewport metrics say', () => {
    const layer = attachedLayer()
    // The corner of the content at (-10, 5) is moved to the origin, scaled by 2 and then pushed in
    // by the margins to (80, 60). The layer's width fits that: 80 + 2 * 40 + 80 = 240.
    layer.updateForMetricsChange({
      ...emptyViewportMetrics(),
      contentMargins: { left: 80, top: 60, right: 80, bottom: 60 },
      contentBounds: { x: -10, y: 5, width: 40, height: 30 },
      zoomScale: 2,
      layerSize: { width: 240, height: 180 },
    })
    expect(layer.element.getAttribute('width')).toBe('240')
    expect(layer.content.getAttribute('transform')).toBe('translate(80, 60) scale(2, 2) translate(10, -5)')
  })

  it('reads its input when a deferred job runs', () => {
    const jobs: (() => void)[] = []
    // The scheduler merely collects jobs. The list is exchanged after render was called and before
    // its job runs, so only an input evaluated inside the job yields "late".
    const layer = attachedLayer({ debouncerFactory: () => job => jobs.push(job) })
    let views = [shape('early')]
    layer.render(() => views)
    views = [shape('late')]
    for (const job of jobs) job()
    expect(layer.shownIds()).toEqual(['late'])
  })

  it('fades a view out before it removes it', async () => {
    const layer = attachedLayer()
    const fading = shape('a', { transitions: { opacity: { exit: { to: 0, duration: 50 } } } })
    layer.render([fading, shape('b')])
    // The leaving view stays behind the ones that are still listed while it fades. No further
    // render is asked for here; the layer has to remove the element by itself once the 50 ms are
    // over.
    layer.render([shape('b')])
    expect(layer.shownIds()).toEqual(['b', 'a'])
    await expect.poll(() => layer.shownIds()).toEqual(['b'])
  })

  it('redraws one of 10,000 views with a handful of changes, also after scrolling', async () => {
    const layer = attachedLayer()
    const views: ViewRecord[] = Array.from({ length: 10_000 }, (_, index) =>
      group(`g${index}`, shape(`s${index}`, { x: index, clipPath: index % 10 ? null : square })),
    )
    layer.render(views)
    let changes = 0
    // Observing starts after the first render, so building the drawing does not count. The loop
    // below never yields, therefore takeRecords fetches the changes of each round at once.
    const observer = new MutationObserver(records => {
      changes += records.length
    })
    observer.observe(layer.element, { subtree: true, childList: true, attributes: true })

    const durations: number[] = []
    for (let round = 0; round < 15; round++) {
      const changed = [...views]
      // Only one record is new in each round; the others are the same objects as before. Odd
      // rounds also leave out the first three groups, and even rounds bring them back.
      changed[5000] = group('g5000', shape('s5000', { x: round }))
      // Scrolling brings views in at one end and lets them go at the other.
      const scrolled = round % 2 ? changed.slice(3) : changed
      const start = performance.now()
      layer.render(scrolled)
      durations.push(performance.now() - start)
      changes += observer.takeRecords().length
    }
    // An average over the rounds. Touching each view just once per round would already exceed it a
    // thousandfold.
    expect(changes / 15).toBeLessThan(12)
    // The quickest round tells what the work takes; the others also wait for whatever else the machine does.
    expect(Math.min(...durations)).toBeLessThan(4)
  })
})

describe('a preview', () => {
  it('is well-formed XML that holds the style, without control characters', () => {
    // Form feed, U+0001 and U+FFFF are not allowed in XML 1.0 and would make the parser fail,
    // while U+0085 is allowed and has to stay. The markup characters must come back unchanged
    // after escaping.
    const view = group('g', text('t', 'a\f\u0085\u0001\uffffb <&', { href: 'https://example.org/?a=1&b=2\u0001' }))
    const svg = makePreviewSVG({ ...view, width: 30, height: 20 }, document, {
      rendersHyperlinks: true,
      style: '@font-face { font-family: x }',
    })
    const parsed = new DOMParser().parseFromString(new XMLSerializer().serializeToString(svg), 'image/svg+xml')
    expect(parsed.querySelector('parsererror')).toBeNull()
    expect(parsed.documentElement.getAttribute('viewBox')).toBe('0 0 30 20')
    expect(parsed.documentElement.firstElementChild?.textContent).toContain('@font-face')
    expect(parsed.querySelector('a')?.textContent).toBe('a\u0085b <&')
    expect(parsed.querySelector('a')?.getAttribute('rel')).toBe('noopener')
  })

  it('takes the language of the page along', () => {
    const { documentElement } = document
    const former = documentElement.lang
    documentElement.lang = 'zh-TW'
    const markup = new XMLSerializer().serializeToString(makePreviewSVG(text('t', 'x'), document))
    // The language is restored before the expectation, so that a failure does not leave the page
    // changed for later tests.
    documentElement.lang = former
    expect(markup).toContain('xml:lang="zh-TW"')
  })

  it('makes no link of a target that runs or carries content', () => {
    // Upper case, a leading blank, a line feed within the scheme and a control character in front
    // do not keep a browser from seeing the scheme. The text itself must still be drawn, just
    // without a link.
    const hrefs = ['javascript:alert(1)', ' JAVA\nscript:alert(1)', 'data:text/html,x', '\u0001blob:x', 'vbscript:x']
    for (const href of hrefs) {
      const svg = makePreviewSVG(text('t', 'x', { href }), document, { rendersHyperlinks: true })
      expect(svg.querySelector('a'), href).toBeNull()
      expect(svg.textContent).toBe('x')
    }
  })

  it('cannot be given foreign styles by font names', async () => {
    const family = 'x"; background: url(/fetched-by-font-name); content: "'
    // The font name closes its quotes and goes on with a background. It takes three ways into the
    // drawing: the view itself, a single span, and a text inside a fill tile.
    const hostile = text('t', 'x', { fontFamily: [family] })
    const spans = {
      ...text('u', 'x'),
      content: [{ text: 'y', fontFamily: [family, 'a\n}url(/fetched-by-font-name)'] }],
    }
    const tile = shape('s', { fillTile: { width: 9, height: 9, views: [hostile] } })
    const svg = makePreviewSVG(group('g', hostile, spans, tile), document)
    // This element loads its background on purpose. Once its request shows up, the browser has had
    // its chance to start the others too, and their absence means something.
    const control = '<i style="display: block; height: 1px; background: url(/fetched-by-control)"></i>'
    // Writing the SVG as markup and parsing it again makes the browser read the style attributes
    // anew, as it would with an exported file.
    document.body.innerHTML = new XMLSerializer().serializeToString(svg) + control
    const fetched = () =>
      performance.getEntriesByType('resource').flatMap(({ name }) => name.match(/fetched-by.*/) ?? [])
    await expect.poll(fetched).toContain('fetched-by-control')
    for (const element of document.body.querySelectorAll<HTMLElement>('div, span')) {
      expect(getComputedStyle(element).backgroundImage).toBe('none')
    }
    expect(fetched()).toEqual(['fetched-by-control'])
  })
})
