/*
 * Exports maps in several formats and checks the files with outside programs, with each other and
 * byte by byte. One page and one temporary folder serve all tests. `answerTo` pairs a command with
 * the event that answers it, and `exported` builds on it to give the file's bytes. The page's
 * canvases are limited for speed, which a test may lift if it restores the limit afterwards.
 * Printing is checked at the end with pictures that are prepared inside the editor page.
 */
import { execFileSync } from 'node:child_process'
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, afterEach, beforeAll, describe, expect, onTestFinished, test } from 'vitest'
import { needPrograms } from '../../scripts/outsidePrograms'
import { DefaultMetadata } from '../../src/document/content/documentTexts'
import { openZip } from '../../src/io/archive/zip'
import { numbered, topic } from '../../src/io/sheets.fixture'
import { type OpenHost, openHost } from '../openHost'

let host: OpenHost
const folder = mkdtempSync(join(tmpdir(), 'exports-'))
beforeAll(async () => {
  host = await openHost()
  await host.open('samples/plain')
  await limitCanvasesTo(SMALL_CANVAS)
})
// Runs after each test, so an error in the page fails a test even if its own expectations held.
afterEach(() => expect(host.errors).toEqual([]))
afterAll(async () => {
  await host.close()
  rmSync(folder, { recursive: true })
})

const SMALL_CANVAS = 1024 ** 2

/**
 * As on a device that has no canvases of more pixels, where the page draws its pictures smaller. At their full size the
 * samples have up to 40 million, which take long and show no more.
 */
const limitCanvasesTo = (pixels: number) =>
  host.editor().evaluate(limit => {
    const { prototype } = HTMLCanvasElement
    // The browser's own method is kept under a second name. A later call wraps that one again;
    // wrapping the wrapper would leave the smaller limit in force.
    const getContext = Reflect.get(prototype, 'unlimitedGetContext') ?? prototype.getContext
    Object.assign(prototype, {
      unlimitedGetContext: getContext,
      getContext(this: HTMLCanvasElement, ...request: unknown[]) {
        // 1024 by 1024 is still allowed, one more column is not. Null is what browsers answer when
        // they can't give a context.
        return this.width * this.height > limit ? null : getContext.apply(this, request)
      },
    })
  }, pixels)

/** In the page that is there, which keeps the writers that it has loaded. Not after `show`: the host would ask first. */
async function openSample(name: string): Promise<void> {
  await host.menu('File', 'Open…')
  await host.forgetEvents()
  await host.page.getByRole('button', { name, exact: true }).click()
  await host.shown()
}

async function answerTo(command: string, event: string, payload?: object) {
  // Without this an earlier answer of the same name could be taken for the new one.
  await host.forgetEvents()
  await host.send(command, payload)
  return host.event(event)
}

async function exported(kind: string): Promise<Buffer> {
  const { data, err } = await answerTo('PrepareExport', 'OnExportPrepared', { kind, withWatermark: true })
  // A failed export brings a reason instead of data, which becomes the error of the test.
  if (typeof data !== 'string') throw new Error(String(err))
  return Buffer.from(data, kind === 'OPML' ? 'utf8' : 'base64')
}

async function show(...sheets: readonly object[]): Promise<void> {
  await host.forgetEvents()
  await host.send('Init', { sheets, metadata: DefaultMetadata })
  await host.shown()
}

/**
 * Among them are markup with the end of a CDATA section, characters that XML forbids, half a
 * surrogate pair, a name that plain objects inherit, the look of a formula, and a right-to-left
 * script with a line break.
 */
const hostileTexts = [
  '<b>&amp; "q" ]]>',
  'a\0b\vc\ufffe',
  'half \ud83d',
  'constructor',
  '=1+1',
  'عربى 漢字 😀\nnext',
  '',
]
/**
 * The texts go into labels, links and notes as well as topics, since each format writes these in
 * its own way. The title has 46 characters and a slash, while Excel allows sheet names 31
 * characters and no slash.
 */
const hostileSheet = {
  id: 'hostile',
  title: `'<&>"/${'x'.repeat(40)}`,
  style: { properties: { 'svg:fill': '#ffffff00' } },
  rootTopic: topic(
    '__proto__',
    {},
    ...hostileTexts.map(text =>
      topic(text, {
        ...numbered(),
        labels: [text],
        href: `https://example.com/?${text}`,
        notes: {
          plain: { content: text },
          realHTML: { content: `<a href='https://example.com/?${text}'>${text}</a>` },
        },
      }),
    ),
  ),
}

/** The mean difference of two pictures' colors, from 0 to 255, when both are shrunk to one size and lie on white. */
const differenceOf = (first: Buffer, second: Buffer, { turnsSecond } = { turnsSecond: false }) =>
  host.page.evaluate(
    async ([files, turnsSecond]) => {
      const [width, height] = [84, 52]
      const pixels = files.map(async (file, index) => {
        const blob = await (await fetch(`data:image/png;base64,${file}`)).blob()
        const context = new OffscreenCanvas(width, height).getContext('2d')!
        // Transparent pixels would otherwise be compared as black.
        context.fillStyle = 'white'
        context.fillRect(0, 0, width, height)
        // Half a turn about the middle: the top left corner lands at 84, 52.
        if (turnsSecond && index === 1) context.setTransform(-1, 0, 0, -1, width, height)
        const size = { resizeWidth: width, resizeHeight: height, resizeQuality: 'high' } as const
        context.drawImage(await createImageBitmap(blob, size), 0, 0)
        return context.getImageData(0, 0, width, height).data
      })
      const [a, b] = await Promise.all(pixels)
      // Alpha counts in the mean but is 255 in both pictures: colors that are 40 apart give 30.
      return a!.reduce((sum, value, index) => sum + Math.abs(value - b![index]!), 0) / a!.length
    },
    [[first.toString('base64'), second.toString('base64')], turnsSecond] as const,
  )

/** Answers the widths of the PNG, in pixels, and of the PDF's page, in points. */
async function expectPdfLikePng(): Promise<{ pixels: number; points: number }> {
  const [png, pdf] = [await exported('Png'), join(folder, 'map.pdf')]
  writeFileSync(pdf, await exported('Pdf'))
  // A program that ends with an error code makes `execFileSync` throw, so this call is a check by
  // itself.
  execFileSync('qpdf', ['--check', pdf])
  execFileSync('pdftoppm', ['-png', '-singlefile', '-scale-to', '420', pdf, join(folder, 'page')])
  const page = readFileSync(join(folder, 'page.png'))
  // Most of a map's picture is background: upside down shows how far apart unlike ones are.
  const unlike = await differenceOf(png, page, { turnsSecond: true })
  expect(await differenceOf(png, page)).toBeLessThan(unlike / 3)
  // Takes the width, the first number after "Page size:". Without a match the points become NaN,
  // which equals no expected width.
  const [, points] = /Page size: +([\d.]+)/.exec(execFileSync('pdfinfo', [pdf], { encoding: 'utf8' })) ?? []
  // A PNG keeps its width at byte 16, after 8 bytes of signature and the length and name of its
  // first chunk, 4 bytes each.
  return { pixels: png.readUInt32BE(16), points: Number(points) }
}

test('the menu downloads a file', async () => {
  const [download] = await Promise.all([host.page.waitForEvent('download'), host.menu('Export', 'Markdown')])
  const { md } = await answerTo('PrepareMarkdown', 'OnMarkdownPrepared')
  expect([download.suggestedFilename(), readFileSync(await download.path(), 'utf8')]).toEqual(['plain.md', md])
})

test('a point of the page is two pixels; where no canvas is that large, the page keeps its size', async context => {
  needPrograms(context, 'qpdf', 'pdftoppm', 'pdfinfo')
  const small = await expectPdfLikePng()
  await limitCanvasesTo(Number.POSITIVE_INFINITY)
  // The page is shared, so the limit must return even when this test fails.
  onTestFinished(() => limitCanvasesTo(SMALL_CANVAS))
  const full = await expectPdfLikePng()
  expect(small.pixels).toBeLessThan(full.pixels)
  // If the full picture is 2000 pixels wide, both pages must be 1000 points wide, however small
  // the limited picture was.
  expect([small.points, full.points]).toEqual([full.pixels / 2, full.pixels / 2])
})

// The hostile map stands last because it is shown with `show`, after which `openSample` no longer
// works.
describe.each(['plain', 'travel', 'elements', 'plan', 'talk', 'hostile titles'])('the map "%s"', name => {
  beforeAll(() => (name === 'hostile titles' ? show(hostileSheet) : openSample(name)))

  test('is well-formed XML as OPML, Word and Excel', async context => {
    needPrograms(context, 'xmllint')
    const parts = [
      ['opml.xml', await exported('OPML')] as const,
      ...openZip(await exported('Word')),
      ...openZip(await exported('Excel')),
    ]
    const files = parts
      .filter(([path]) => /\.(xml|rels)$/.test(path))
      .map(([path, bytes], index) => {
        // The index keeps files apart that have the same path in the Word and the Excel archive;
        // slashes go because the folder is flat.
        const file = join(folder, `${index} ${path.replaceAll('/', ' ')}`)
        writeFileSync(file, bytes)
        return file
      })
    // Guards against a filter that finds nothing, which would leave little to check.
    expect(files.length).toBeGreaterThan(15)
    expect(() => execFileSync('xmllint', ['--noout', ...files])).not.toThrow()
  })

  test('is a sound PDF that looks like its PNG', async context => {
    needPrograms(context, 'qpdf', 'pdftoppm', 'pdfinfo')
    await expectPdfLikePng()
  })
})

test('pictures say that they have 144 dots an inch, and a JPEG lies on white', async () => {
  await show(hostileSheet)
  const [png, jpeg] = [await exported('Png'), await exported('Jpeg')]
  // The 33 bytes skipped are the signature, 8, and the header chunk, 25.
  expect(png.subarray(33, 54).toString('hex')).toBe('0000000970485973000016250000162501495224f0')
  expect(jpeg.subarray(0, 18).toString('hex')).toMatch(/^ffd8ffe0.{4}4a46494600.{4}0100900090$/)
  // The sheet's fill is fully transparent and a JPEG has no alpha, so a background turned black
  // would differ far more than this.
  expect(await differenceOf(png, jpeg)).toBeLessThan(10)
})

test('the menu says why it cannot export', async () => {
  await show({ id: 'sheet', rootTopic: topic('a', { image: { src: 'zuq:resources/gone.png' } }) })
  await host.menu('Export', 'Word')
  await host.page.getByText('Failed to export Word document: Failed to load image: 404').waitFor()
})

test.each([
  ['Korva', { kind: 'Korva', data: '' }],
  ['constructor', { kind: 'constructor' }],
])('the kind %s has no file', async (kind, answer) => {
  // `constructor` is inherited by plain objects, so looking up a writer by that name must not find
  // one.
  expect(await answerTo('PrepareExport', 'OnExportPrepared', { kind })).toEqual(answer)
})

test('a prepared page prints the picture alone, until that is cleared', async () => {
  await show({ id: 'first', rootTopic: topic('First') }, { id: 'second', rootTopic: topic('Second') })
  await host.send('SwitchSheet', { id: 'second' })
  // The host would print, and clear the page.
  await host.editor().evaluate(() => Object.assign(window, { print() {} }) && null)
  const pictures = host.editor().locator('.printing')
  // The size of this first preparation is what the pictures must still have further down, after
  // another kind was prepared.
  const size = await answerTo('PreparePrinting', 'OnPrintPrepared', { kind: 'Pdf' })
  const thumbnail = await answerTo('PreparePrinting', 'OnPrintPrepared', { kind: 'Korva' })
  expect(await pictures.allTextContents()).toEqual(['First', 'Second'])
  expect(Number(thumbnail.width) / Number(thumbnail.height)).toBeCloseTo(21 / 13, 1)

  // Two preparations were made, and after this first clearing the pictures of the "Pdf" one must
  // still be there; the second clearing takes them away.
  await host.send('ClearPrinting')
  await host.page.emulateMedia({ media: 'print' })
  expect(await host.editor().locator('#container').isVisible()).toBe(false)
  expect(await pictures.locator('svg').first().getAttribute('viewBox')).toBe(`0 0 ${size.width} ${size.height}`)
  const paper = await host.editor().evaluate(() => ({ width: innerWidth, height: innerHeight }))
  expect(await pictures.evaluate(picture => picture.getBoundingClientRect().toJSON())).toMatchObject({
    x: 0,
    y: 0,
    ...paper,
  })
  // Else browsers print white titles gray, on the map's dark background.
  const title = pictures.getByText('Second')
  expect(await title.evaluate(text => getComputedStyle(text).printColorAdjust)).toBe('exact')
  await host.page.emulateMedia({ media: null })
  await host.send('ClearPrinting')
  expect(await pictures.count()).toBe(0)

  // Without its watermark the preparation fails, and it must leave no half-made pictures behind.
  await host.page.route('**/watermarks/*', route => route.abort())
  await answerTo('PreparePrinting', 'OnPrintPrepareFailed', { withWatermark: true })
  expect(await pictures.count()).toBe(0)
})
