/*
 * Exports small maps to real Word files in a browser, unzips them and compares what their XML says
 * with what the map should give. The helper exported runs the document builder with a real image
 * resolver and boils the result down to lines, styles, list numbers, picture sizes and media
 * files. Tests with stored pictures replace window.fetch, so they decide which bytes the resolver
 * gets. The last test asks the resolver directly, without a document.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { resolvedPromise } from '../../../toolkit/async/callbackPromise'
import { FORMULA_PLACEHOLDER_SOURCE } from '../../archive/formulas'
import { openZip, textOf } from '../../archive/zip'
import { numbered, sheetOf, topic } from '../../sheets.fixture'
import { exportDocxV2AsBlob } from './documentBuilder'
import { makeWordImageResolver } from './imageResolver'

// Without this, a replaced fetch would stay in place for the tests that follow.
afterEach(() => void vi.restoreAllMocks())

/**
 * Builds a sheet from the root topic, exports it and reads the parts of the file that the tests
 * compare.
 */
async function exported(root: object) {
  const getImageInfo = makeWordImageResolver({
    provideMarker: () => resolvedPromise(null),
    // The resolver uses this answer as the address just for sources that end in .svg. Others are
    // fetched by their own source, whatever is answered here.
    provideResource: () => resolvedPromise('placeholder-of-a-failed-upload.svg'),
  })
  const file = await exportDocxV2AsBlob(await sheetOf(root), getImageInfo)
  const zip = openZip(new Uint8Array(await file.arrayBuffer()))
  const [body, numbering] = ['document', 'numbering'].map(name =>
    new DOMParser().parseFromString(textOf(zip.get(`word/${name}.xml`)!), 'application/xml'),
  )
  // Selectors match names without their prefix, but getAttribute needs the prefix spelled out.
  const valueIn = (parent: ParentNode | null | undefined, name: string) =>
    parent?.querySelector(name)?.getAttribute('w:val')
  // Follows the references of the format: the paragraph names a num, that names an abstractNum,
  // and its lvl for the paragraph's ilvl holds the label. A paragraph outside lists finds nothing
  // on the way and gets undefined, which the lines filter out.
  function labelOf(paragraph: Element) {
    const list = numbering!.querySelector(`num[*|numId="${valueIn(paragraph, 'numId')}"]`)
    const definition = `abstractNum[*|abstractNumId="${valueIn(list, 'abstractNumId')}"]`
    return valueIn(numbering!.querySelector(`${definition} lvl[*|ilvl="${valueIn(paragraph, 'ilvl')}"]`), 'lvlText')
  }
  // Bold text is put in asterisks and linked text in brackets. Bold is asked first, so a bold link
  // would show asterisks only.
  const textOfRun = (run: Element) =>
    run.querySelector('b')
      ? `*${run.textContent}*`
      : run.closest('hyperlink')
        ? `[${run.textContent}]`
        : run.textContent
  const paragraphs = [...body!.querySelectorAll('p')]
  return {
    styles: paragraphs.map(paragraph => valueIn(paragraph, 'pStyle')),
    lists: paragraphs.map(paragraph => valueIn(paragraph, 'numId')),
    lines: paragraphs.map(paragraph =>
      [labelOf(paragraph), [...paragraph.querySelectorAll('r')].map(textOfRun).join('')].filter(Boolean).join(' '),
    ),
    /** In pixels. */
    pictureSizes: [...body!.querySelectorAll('extent')].map(extent =>
      ['cx', 'cy'].map(side => Math.round(Number(extent.getAttribute(side)) / 9525)),
    ),
    /** The texts that are told to read from right to left, for each paragraph that is. */
    fromRight: paragraphs
      .filter(paragraph => paragraph.querySelector('bidi'))
      .map(paragraph =>
        [...paragraph.querySelectorAll('r')].flatMap(run => (run.querySelector('rtl') ? run.textContent : [])),
      ),
    /** Room for the labels of titles, in twentieths of a point. */
    labelWidths: [...numbering!.querySelectorAll('abstractNum')]
      .slice(3)
      .map(list => Number(list.querySelector('ind')?.getAttribute('w:hanging'))),
    media: [...zip].filter(([path]) => path.includes('media/')),
  }
}

test('levels are headings and then bullets, however deep; numbers show as in the map', async () => {
  // Wraps from the inside out: k holds l, j holds k, and so on up to d.
  const deep = [...'defghijk'].reduceRight((child, title) => topic(title, {}, child), topic('l'))
  // The control character in the title must not reach the document, where XML doesn't allow it.
  const second = topic('c\b', { ...numbered({ tiered: true }), labels: ['x', 'y'] }, deep)
  const { lines, styles } = await exported(topic('a', {}, topic('b', numbered(), second)))
  // The root is at level 0, so d is the last heading at level 3, and e at level 4 is the first
  // with a bullet.
  expect(lines).toEqual(['a', '1. b', '1.1. c', 'x, y', 'd', ...[...'efghijkl'].map(title => `• ${title}`)])
  expect(styles.slice(0, 5)).toEqual(['Title', 'Heading1', 'Heading2', 'componentStyle', 'Heading3'])
})

test('a long number has room before its title', async () => {
  const third = topic('c', numbered({ tiered: true }))
  // Three numbered titles, one below the other, register the labels 1., 1.1. and 1.1.1. in this
  // order.
  const { labelWidths, lines } = await exported(
    topic('a', {}, topic('b', numbered(), topic('b', numbered({ tiered: true }), third))),
  )
  // Room grows with the label: 726 twentieths are 36.3 points for 1.1.1., against about 18 for a
  // plain 1.
  expect([lines.at(-1), labelWidths]).toEqual(['1.1.1. c', [363, 544, 726]])
})

test('each paragraph takes its own direction', async () => {
  const notes = { realHTML: { content: '<div>plain</div><div>עולם <b>Word</b>.</div>' } }
  const { fromRight } = await exported(topic('שלום, Word 12!', { notes }, topic('See שלום')))
  // The title and the second block of the notes run from right to left, and within them Word 12
  // and the bold Word keep their own direction. The block plain and the title that begins with See
  // are not listed, though that title holds a Hebrew word.
  expect(fromRight).toEqual([
    ['שלום, ', '!'],
    ['עולם ', '.'],
  ])
})

// Labels of numbered lists show as %2, the format's sign for the count of the second level, since
// the notes belong to a topic at level 1. An empty link shows its address, an empty block stays as
// a blank line, and a script address leaves mere text.
test.each([
  ['loose &amp; <b>bold</b><div>block</div>after', ['loose & *bold*', 'block', 'after']],
  [
    '<div>see <a href="https://a.b">this</a> <a href="https://c.d"></a></div>\n<div></div>',
    ['see [this] [https://c.d]', ''],
  ],
  ['<a href="javascript:run()">text</a><style>p {}</style>', ['text']],
  ['<ol><li>a<ul><li><div>b</div></li></ul></li><li>c</li></ol>', ['%2 a', '• b', '%2 c']],
])('the notes %s', async (content, expected) => {
  const { lines } = await exported(topic('a', {}, topic('b', { notes: { realHTML: { content } } })))
  // The first two lines are the titles of the two topics.
  expect(lines.slice(2)).toEqual(expected)
})

test('each numbered list in notes counts by itself', async () => {
  const content = '<ol><li>x</li><li>y</li></ol><ol><li>z</li></ol>'
  // Skips the title. Items of one list share a numId, and the second list has to get another so
  // that it starts again from one.
  const [, x, y, z] = (await exported(topic('a', { notes: { realHTML: { content } } }))).lists
  expect([x === y, y === z]).toEqual([true, false])
})

/**
 * A blank picture in the given format, as a data URL.
 */
function pictureOf(type: string, width = 8, height = 8): string {
  return Object.assign(document.createElement('canvas'), { width, height }).toDataURL(type)
}
/**
 * Declared as plain text, so only its content can tell that it is an SVG.
 */
const svg = 'data:text/plain,<svg xmlns="http://www.w3.org/2000/svg" width="8" height="8"/>'

// Each result is the file extension and the width in real pixels. The JPEG keeps its 8 pixels,
// while redrawn pictures get twice the stored width of 30. The last one begins like a GIF but
// cannot be decoded, so it is left out.
test.each([
  ['a JPEG as it is', pictureOf('image/jpeg'), [['jpg', 8]]],
  ['a WebP as a PNG of twice its size', pictureOf('image/webp'), [['png', 60]]],
  ['an SVG likewise', svg, [['png', 60]]],
  ['nothing of what is no picture', 'data:text/plain,GIF8 or not', []],
])('embeds %s, whatever its name says', async (_, address, expected) => {
  // Has to come before the spy, which would otherwise answer this call too.
  const file = await fetch(address)
  const fetched = vi.spyOn(window, 'fetch').mockResolvedValue(file)
  const { media } = await exported(topic('a', { image: { src: 'zuq:resources/a.png', width: 30, height: 20 } }))
  // The resolver turns the zuq: prefix into a folder.
  expect(fetched.mock.calls[0]).toEqual(['zuq/resources/a.png'])
  const found = media.map(async ([path, bytes]) => [
    path.split('.')[1],
    (await createImageBitmap(new Blob([bytes.slice()]))).width,
  ])
  expect(await Promise.all(found)).toEqual(expected)
})

// With one side stored, the other follows the proportions of 2 to 1. With both stored, they hold
// even if they distort the picture.
test.each([
  [{}, [200, 100]],
  [{ width: 60 }, [60, 30]],
  [{ height: 60 }, [120, 60]],
  [{ width: 60, height: 60 }, [60, 60]],
  // As wide as the page has room.
  [{ width: 1200 }, [583, 291]],
])('a picture of 400 by 200 with the stored size %j is as large as in the map, if it can', async (size, expected) => {
  // A PNG is embedded as it is and a WebP is redrawn at twice the size, yet both must be shown
  // equally large.
  for (const type of ['image/png', 'image/webp']) {
    const file = await fetch(pictureOf(type, 400, 200))
    vi.spyOn(window, 'fetch').mockResolvedValue(file)
    const { pictureSizes } = await exported(topic('a', { image: { src: 'zuq:resources/a', ...size } }))
    expect(pictureSizes).toEqual([expected])
    // Gives the real fetch back, which the next round needs to read its data URL.
    vi.restoreAllMocks()
  }
})

test('a photo is turned as its camera was', async () => {
  const photo = await (await fetch(pictureOf('image/jpeg', 60, 20))).arrayBuffer()
  // One entry, in a small TIFF file: turn it by 90 degrees.
  const directory = [0, 1, 0x01, 0x12, 0, 3, 0, 0, 0, 1, 0, 6, 0, 0, 0, 0, 0, 0]
  const exif = [0xff, 0xe1, 0, 34, ...new TextEncoder().encode('Exif\0\0MM\0*'), 0, 0, 0, 8, ...directory]
  // The added segment goes right behind the two bytes that open a JPEG file.
  const turned = new Blob([photo.slice(0, 2), new Uint8Array(exif), photo.slice(2)])
  vi.spyOn(window, 'fetch').mockResolvedValue(new Response(turned))
  const { pictureSizes, media } = await exported(topic('a', { image: { src: 'zuq:resources/a.jpg' } }))
  // A PNG has its pixels where they are seen.
  const [[path, bytes] = ['', new Uint8Array()]] = media
  const { width, height } = await createImageBitmap(new Blob([bytes.slice()]))
  // The photo of 60 by 20 is shown upright as 20 by 60, and its redrawn PNG has twice as many
  // pixels on each side.
  expect([pictureSizes, path.split('.')[1], width, height]).toEqual([[[20, 60]], 'png', 40, 120])
})

test('a picture that cannot be fetched fails the export; an unknown marker does not', async () => {
  vi.spyOn(window, 'fetch').mockResolvedValue(new Response('', { status: 404 }))
  await expect(exported(topic('a', { image: { src: 'zuq:resources/a.png' } }))).rejects.toThrow(
    'Failed to load image: 404',
  )
  // The resolver answers a marker it cannot find with a fallback picture, which is stretched to
  // the size of the marker.
  expect((await exported(topic('a', { markers: [{ markerId: 'unknown' }] }))).pictureSizes).toEqual([[22, 22]])
})

test('a formula that came without a picture is typeset, at its own size', async () => {
  const formula = (content: string) => ({
    image: { src: FORMULA_PLACEHOLDER_SOURCE, isMathJaxImage: true },
    extensions: [{ provider: 'org.korva.ui.mathJax', content: { content } }],
  })
  // Neither formula has a stored size. If both fell back to a default size, they would be equally
  // wide.
  const { pictureSizes } = await exported(topic('a', formula('x'), topic('b', formula('x + y + z + 1'))))
  const [short, long] = pictureSizes.map(([width = 0]) => width)
  expect(long).toBeGreaterThan(5 * short!)
})

test.each(['zuq:../../secret.png', 'zuq/../../x.svg'])(
  'a picture outside the archive is not asked for: %s',
  async source => {
    // Replaces nothing and just records calls.
    const fetching = vi.spyOn(window, 'fetch')
    const getImageInfo = makeWordImageResolver({
      provideMarker: () => resolvedPromise(null),
      provideResource: () => resolvedPromise(null),
    })
    expect(await getImageInfo('zuq', source, null, null)).toBeNull()
    expect(fetching).not.toHaveBeenCalled()
  },
)
