/*
 * Lays out a small sheet whose topics carry link previews, and checks which overlay items come
 * out, with what state and geometry, and where they can be hit. The tests get their items through
 * one helper, which gives the chosen topics the same link and preview info, so a case differs only
 * in the fields it passes.
 */
import { expect, test } from 'vitest'
import { requireValue } from '../../../basics/existence'
import { centerOf } from '../../../basics/geometry/rect'
import { updateTopics } from '../../../editing/context/sheetChanges'
import { contextOf } from '../../../editing/context/sketch.fixture'
import { makeTestLayout } from '../../../layout/sheet/layoutOnce.fixture'
import { makeDefaultLayoutExtensions } from '../../../plugins/defaultLayoutExtensions'
import type { LinkPreviewInfo } from '../../../toolkit/vocabulary/topicContent/linkPreview'
import { HREF, infoWith } from '../links.fixture'
import { computeOverlayItems, hitsItem } from './overlayItems'

const extensions = makeDefaultLayoutExtensions()
const { sheet: plain } = contextOf('root(a(a1 !note) b {0-1}sum ~float(f1))')

function itemsOf(ids: readonly string[], fields: Partial<LinkPreviewInfo>, sheet = plain) {
  const linkPreviews = new Map(ids.map(id => [id, infoWith(fields)]))
  const figure = makeTestLayout([extensions]).layOut({ sheet: updateTopics(sheet, ids, { href: HREF }), linkPreviews })
  return computeOverlayItems(figure, 'https://app.example')
}

test.each([
  ['HTTPS://site.example/a', 'https://site.example/a'],
  ['https:editor.html', 'https://editor.html/'],
  ['http://site.example', null],
  ['javascript:alert(1)', null],
  ['/editor.html', null],
  ['https://APP.example:443/editor.html', null],
  [null, null],
])('the embed address %s is framed as %s', (given, embedUrl) => {
  // A ready embed whose address is refused counts as still loading, so it gets a cover and no
  // frame.
  const status = embedUrl ? 'ready' : 'loading'
  expect(itemsOf(['a1'], { mode: 'embed', embedUrl: given })).toMatchObject([{ embedUrl, status }])
})

// An empty list means no item at all, since the match also compares lengths. A blank failure
// message becomes null, which lets the cover use its default text, and a failed embed loses its
// address even if it has a valid one.
test.each<[Partial<LinkPreviewInfo>, object[]]>([
  [{ title: 'Ready' }, []],
  [{ status: 'loading' }, [{ status: 'loading', contentRect: { x: 0, y: 0 } }]],
  [{ status: 'failed', failureMessage: ' ' }, [{ status: 'failed', failureMessage: null }]],
  [{ kind: 'map', status: 'loading' }, []],
  [{ kind: 'map', status: 'failed' }, [{ status: 'failed' }]],
  [
    { mode: 'embed', status: 'failed', embedUrl: HREF, embedMediaKind: 'video' },
    [{ embedUrl: null, media: 'video', contentRect: { x: 8, y: 8, width: 464, height: 255 } }],
  ],
])('the items of %o', (fields, items) => {
  expect(itemsOf(['b'], fields)).toMatchObject(items)
})

test('topics of every type have items, in the order of the sheet', () => {
  const ids = ['root', 'a1', 'note', 'sum', 'f1']
  // Each topic also goes alone, because the walk skips branches without items: it must still reach
  // a topic whose ancestors have none.
  for (const wanted of [ids, ...ids.map(id => [id])]) {
    expect(itemsOf(wanted, { status: 'loading' }).map(({ topicId }) => topicId)).toEqual(wanted)
  }
})

test('an embed is not hit where a floating topic lies over it', () => {
  const free = requireValue(itemsOf(['b'], { mode: 'embed' })[0])
  const middle = centerOf(free.bounds)
  const overlapping = plain.asMutable().attrs({ topicOverlapping: 'overlap' }).commit()
  const covered = requireValue(
    itemsOf(['b'], { mode: 'embed' }, updateTopics(overlapping, ['float'], { position: middle }))[0],
  )
  // The bounds serve as a point here, their top left corner, which the floating topic over the
  // middle leaves free.
  expect([hitsItem(free, middle), hitsItem(covered, middle), hitsItem(covered, covered.bounds)]).toEqual([
    true,
    false,
    true,
  ])
})
