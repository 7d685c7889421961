/*
 * Checks the font provider and the catalogue behind it without a browser. Embedding runs against
 * stubs of `fetch` and `FileReader`, so that the requested addresses can be compared. The other
 * tests hold the catalogue's paths against the resources folder and the generated rules against
 * known file names.
 */
import { existsSync } from 'node:fs'
import { afterEach, describe, expect, it, vi } from 'vitest'
import { declaredFontFaceRules, iterateFontsInfo } from './fontCatalogue'
import { makeBuiltinFontProvider } from './fontProvider'
import { getInformationIconFontFace, INFORMATION_ICON_FONT_FAMILY } from './informationIconFont'

afterEach(() => void vi.unstubAllGlobals())

describe('the fonts of the page', () => {
  const provider = makeBuiltinFontProvider(path => `/fernwing/${path}`)

  it('go into exported pictures, the nearest face for each request', async () => {
    const fetched: string[] = []
    vi.stubGlobal('fetch', async (url: string) => {
      fetched.push(url)
      return new Response('font')
    })
    // Answers in a microtask, so that a handler assigned after `readAsDataURL` is called still
    // runs.
    vi.stubGlobal(
      'FileReader',
      class {
        result = 'data:,font'
        onload = () => {}
        readAsDataURL() {
          queueMicrotask(() => this.onload())
        }
      },
    )
    const rules = await provider.embedFonts([
      { family: INFORMATION_ICON_FONT_FAMILY, weight: 400, italic: false },
      { family: 'Unheard Of', weight: 400, italic: false },
      { family: 'Arvo', weight: 350, italic: true },
    ])
    // The icon font carries its own data and the unknown family has no face, so Arvo alone is
    // fetched: weight 350 in italics finds the regular italic.
    expect(fetched).toEqual(['/fernwing/fonts/files/Arvo-Italic.ttf'])
    // Rules are joined by `\r\n`, while the icon rule has bare `\n` inside and therefore stays
    // whole.
    const [icons, arvo, ...others] = rules.split('\r\n')
    expect(icons).toBe(getInformationIconFontFace())
    expect(arvo).toContain('src: url("data:,font");')
    expect(others).toEqual([])
  })

  it('come with the app, and their licenses with them', () => {
    const paths: string[] = []
    iterateFontsInfo((family, faces) => {
      // The interface font consists of Lumenhand faces, so without its ` UI` it leads to the same
      // license.
      paths.push(`fonts/licenses/${family.replace(' UI', '')}.txt`, ...faces.map(({ src }) => src))
    })
    // The path is relative to the working directory, so this must run from the folder that holds
    // `resources`.
    expect(paths.filter(path => !existsSync(`resources/fernwing/${path}`))).toEqual([])
  })

  it.each([
    ['"Montserrat"', 'Montserrat-SemiBoldItalic.ttf', 600, 'italic'],
    ['"Lumenhand Condense"', 'LumenhandCondensed-Extrabold.ttf', 800, 'normal'],
    ['"Lumenhand Mono"', 'LumenhandMono-Bolditalic.ttf', 700, 'italic'],
    ['"Lumenhand"', 'Lumenhand-RegularItalic.ttf', 400, 'italic'],
    ['"Modak"', 'Modak-Bold.otf', 700, 'normal'],
    ['"全瀨體"', 'allseto.ttf', 400, 'normal'],
  ])('are declared with the files that the host has: %s', (family, file, weight, style) => {
    // Each rule is one line and must match in full, including the quotes around the family.
    expect(declaredFontFaceRules().split('\n')).toContain(
      `@font-face { font-family: ${family}; src: url(/fernwing/fonts/files/${file}) format("truetype"); ` +
        `font-weight: ${weight}; font-style: ${style}; }`,
    )
  })
})
