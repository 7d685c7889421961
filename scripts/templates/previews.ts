/*
 * Draws every template in each of the six languages on a gallery page in Chromium and saves each
 * drawing as a PNG. A Vite server serves the page from the repository; each template becomes a
 * themed document once, and its serialized content is then translated for each language and handed
 * to the page. One page serves for all pictures, so each round clears it, draws, resizes the frame
 * and takes the shot before the next begins.
 */
import { mkdir, rm } from 'node:fs/promises'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { chromium } from 'playwright-core'
import { createServer } from 'vite'
import { serializeDocument } from '../../src/document/content/documentTexts'
import { translateTemplateTexts } from '../../src/document/content/templateTexts'
import { Language } from '../../src/themes/texts/languages'
import type { TranslatedText } from '../../src/themes/texts/textTable'
import { findChromium } from '../chromium'
import type { GalleryInput, GalleryWindow } from '../gallery/page'
import type { TemplateOutline } from './outline'
import { themedDocumentOf } from './themedDocument'

const root = fileURLToPath(new URL('../..', import.meta.url))
const largest = { width: 400, height: 300 }

/** The columns of the texts. Hosts show the English pictures to everyone else. */
const languages = [Language.EN_US, Language.DE_DE, Language.FR_FR, Language.JA_JP, Language.ZH_CN, Language.ZH_TW]

export async function takePreviews(
  templates: readonly TemplateOutline[],
  texts: ReadonlyMap<string, TranslatedText>,
  folder: string,
): Promise<void> {
  // Port 0 lets the system pick a free port, so the address is read from `resolvedUrls` once the
  // server listens.
  const vite = await createServer({
    root,
    configFile: false,
    publicDir: join(root, 'resources'),
    cacheDir: join(root, 'node_modules/.vite/previews'),
    optimizeDeps: { entries: ['scripts/gallery/page.html'] },
    server: { host: '127.0.0.1', port: 0, watch: null },
    logLevel: 'error',
  })
  await vite.listen()
  const browser = await chromium.launch({ executablePath: findChromium(), args: ['--lang=en-US'] })
  try {
    const page = await browser.newPage({ viewport: { width: 1800, height: 1000 } })
    page.on('pageerror', error => console.error(error.stack ?? error))
    await page.goto(new URL('scripts/gallery/page.html', vite.resolvedUrls?.local[0]).href)
    await page.waitForFunction(() => 'drawMaps' in window)
    // Old pictures go only now, so a server, browser or page that fails to start leaves them in
    // place.
    await rm(folder, { recursive: true, force: true })
    for (const template of templates) {
      const { content, metadata } = await serializeDocument(await themedDocumentOf(template))
      for (const [column, language] of languages.entries()) {
        // The column is the language's index in `languages`, which has to keep the order of the
        // translated texts. A text without an entry stays as it is.
        const translated = translateTemplateTexts(JSON.stringify(content), text => texts.get(text)?.[column] ?? text)
        const input: GalleryInput = {
          maps: [{ name: template.id, content: translated, metadata: JSON.stringify(metadata), folder: '' }],
        }
        await page.evaluate(given => {
          // The locator below must match a single frame: Playwright refuses to evaluate on
          // several.
          document.querySelector('main')?.replaceChildren()
          return (window as unknown as GalleryWindow).drawMaps(given)
        }, input)
        const picture = page.locator('figure > div')
        await picture.evaluate((frame: HTMLElement, { width, height }) => {
          // The tighter side decides: 1000 × 500 is scaled by 0.4 to 400 × 200. Smaller frames
          // grow.
          const scale = Math.min(width / frame.offsetWidth, height / frame.offsetHeight)
          // Both sides are measured before either is set, since a new width could change the
          // height.
          const size = [frame.offsetWidth * scale, frame.offsetHeight * scale] as const
          frame.style.width = `${Math.round(size[0])}px`
          frame.style.height = `${Math.round(size[1])}px`
        }, largest)
        const path = join(folder, template.groupId, language, `${template.id}.png`)
        await mkdir(join(path, '..'), { recursive: true })
        await picture.screenshot({ path })
      }
    }
    console.log(`${folder}: pictures of ${templates.length} templates in ${languages.length} languages`)
  } finally {
    await browser.close()
    await vite.close()
  }
}
