import { MathJaxMhchemFontExtension } from '@mathjax/mathjax-mhchem-font-extension/js/svg.js'
import { MathJaxTexFont } from '@mathjax/mathjax-tex-font/js/svg.js'
import { SvgFontData } from '@mathjax/src/js/output/svg/FontData.js'
import { beforeAll, describe, expect, it } from 'vitest'
import { rgba } from '../color/rgba'
import { makeEquationImageLoader } from './imageLoader'
import { initEquationTypesetter } from './mathjaxTypesetter'
import { makeEquationSVG } from './typesetter'
import { loadTypesetter } from './typesetterLoading'

/** The markup without the style sheet that each equation carries. */
function drawnMarkupOf(tex: string): string {
  const markup = makeEquationSVG(tex)
  if (markup === null) throw new Error(`Not typeset: ${tex}`)
  return markup.replace(/<style.*<\/style>/s, '')
}

describe('before the typesetter is there', () => {
  it('gives no markup, and the image loader waits instead of answering', async () => {
    expect(makeEquationSVG('x')).toBeNull()
    const load = makeEquationImageLoader(globalThis)
    const image = await new Promise<string | null>(load('\\text{é}'))
    const [type, data = ''] = image?.split(',') ?? []
    expect(type).toBe('data:image/svg+xml;base64')
    expect(Buffer.from(data, 'base64').toString()).toMatch(/^<svg .*é/)
  })
})

describe('an equation', () => {
  beforeAll(loadTypesetter)

  it.each<[string, boolean]>([
    ['\\begin{alignat}{99999999}a\\end{alignat}', false],
    ['\\newcommand{\\wide}[1]{\\begin{alignedat}{#1#1}}\\wide{9999}a\\end{alignedat}', false],
    ['\\begin{array}{*{99999999}{c}}a\\end{array}', false],
    ['\\begin{array}{*{40}{*{40}{c}}}a\\end{array}', false],
    ['\\let\\wide\\imat \\mqty(\\wide{99999})', false],
    ['\\mqty(\\xmat{x}{900}{900})', false],
    [`\\def\\wide{${'a'.repeat(3000)}}${'\\wide '.repeat(10)}`, false],
    ['\\mqty(\\imat{20})', true],
    ['\\begin{array}{*{3}{c}}a\\end{array}', true],
    ['\\begin{alignat}{2}a&=b\\end{alignat}', true],
    ['a'.repeat(10_001), false],
  ])('that asks for too much is invalid (%#)', (tex, isValid) => {
    expect(makeEquationSVG(tex) !== null).toBe(isValid)
  })

  it('grows by as much with each pair of brackets around it', () => {
    const lengthOf = (depth: number) => drawnMarkupOf('\\left('.repeat(depth) + '\\right)'.repeat(depth)).length
    expect(lengthOf(120) - lengthOf(80)).toBeLessThan(1.2 * (lengthOf(80) - lengthOf(40)))
  })

  it.each(['a=b', 'a=b \\tag{1}'])('has a size in whole pixels as a picture of a map: %s', async tex => {
    const [, width = ''] = /^<svg [^>]*? width="([\d.]+)ex"/.exec(makeEquationSVG(tex) ?? '') ?? []
    const image = await new Promise<string | null>(makeEquationImageLoader(globalThis)(tex, { baseFontSize: 20 }))
    const markup = Buffer.from(image?.split(',')[1] ?? '', 'base64').toString()
    expect(markup).toMatch(new RegExp(`^<svg [^>]* width="${Math.round(Number(width) * 9.18)}px" height="\\d+px"`))
    expect(markup).not.toMatch(/min-width: ?[\d.]+ex/)
  })

  it('carries size, colors and glyphs, and no styles that nobody asked for', () => {
    const markup = makeEquationSVG('x^2', {
      baseFontSize: 18,
      textColor: rgba(1, 2, 3),
      backgroundColor: rgba(4, 5, 6, 0.5),
    })
    const [svg = ''] = markup?.match(/<svg [^>]*>/) ?? []
    expect(svg).toMatch(/ width="[\d.]+ex" height="[\d.]+ex"/)
    expect(svg).toContain('font-size: 18px; color: rgba(1, 2, 3, 1); background-color: rgba(4, 5, 6, 0.5);')
    expect(markup).toContain('<path id=')
    expect(makeEquationSVG('x^2')?.match(/<svg [^>]*>/)?.[0]).not.toMatch(/font-size|color/)
  })

  it.each(['\\frac', 'a^b^c', '\\begin{matrix}', '\\left('])('that cannot be read gives null: %s', tex => {
    expect(makeEquationSVG(tex)).toBeNull()
  })

  it('may hold the word by which errors are marked', () => {
    expect(makeEquationSVG('\\text{merror}')).not.toBeNull()
  })

  it.each([
    ['full-width letters upright', '\uff21', '<text data-variant="normal"'],
    ['the division sign', '6 \\div 3', 'data-c="F7"'],
    ['plain signs in texts', '\\text{a_b^c & #1 50%}', 'data-c="25"'],
    ['macros of math mode in texts', '\\text{a \\alpha}', 'data-c="1D6FC"'],
    ['chemistry', '\\ce{H2O -> H+ + OH-}', 'data-c="E429"'],
    ['tooltips and toggles in their first state', '\\mathtip{a}{b}\\toggle{c}{d}\\endtoggle', 'data-c="1D44E"'],
  ])('reads %s', (_what, tex, expected) => {
    expect(drawnMarkupOf(tex)).toContain(expected)
  })

  it.each([
    ['\\def\\foo{x}\\foo', '\\foo'],
    ['\\newcommand{\\foo}{x}\\foo', '\\foo'],
    ['\\let\\alpha\\beta \\alpha', '\\alpha'],
    ['\\renewcommand{\\sin}{x}\\sin', '\\sin'],
    ['\\newenvironment{foo}{x}{y}\\begin{foo}\\end{foo}', '\\begin{foo}\\end{foo}'],
    ['\\definecolor{mine}{rgb}{1,0,0}\\color{mine}x', '\\color{mine}x'],
    ['\\DeclareMathOperator{\\foo}{foo}\\foo', '\\foo'],
    ['\\DeclarePairedDelimiter{\\foo}{(}{)}\\foo{x}', '\\foo{x}'],
    ['\\label{a}x', '\\label{a}x'],
    ['\\setOptions[noundefined]{color=green}\\undefined', '\\undefined'],
    ['\\setOptions[physics]{italicdiff=true}\\dd x', '\\dd x'],
  ])('leaves nothing behind for the next: %s', (defining, using) => {
    const markupOf = (tex: string) => makeEquationSVG(tex)?.replace(/MJX-\d+/g, 'MJX') ?? null
    const before = markupOf(using)
    markupOf(defining)
    expect(markupOf(using)).toBe(before)
  })

  it.each([
    '\\href{javascript:alert(1)}{x}',
    '\\href{ JavaScript:alert(1)}{x}',
    '\\href{data:text/html,alert}{x}',
    '\\mmlToken{mi}[href="javascript:alert(1)"]{x}',
    '\\style{background: url(https://evil.test/a)}{x}',
    '\\style{background: u\\72l(https://evil.test/a)}{x}',
    '\\style{fill: red; background: image-set("https://evil.test/a" 1x)}{x}',
    '\\bbox[border: 1px solid red; background: url(https://evil.test/a)]{x}',
    '\\fcolorbox{url(https://evil.test/a)}{url(https://evil.test/b)}{x}',
    '\\color{url(https://evil.test/a)}{x}',
    '\\unicode[x"url(https://evil.test/a)]{65}',
    '\\data{x="><script>alert(1)</script>}{x}',
    '\\text{<script>alert(1)</script>}',
    '\\texttip{x}{</svg><script>alert(1)</script>}',
    '\\mmlToken{mglyph}[src="https://evil.test/a"]{}',
    '\\cssId{evil}{x}',
    '\\class{"onload="alert(1)}{x}',
  ])('brings neither script nor requests into a page: %s', tex => {
    const markup = drawnMarkupOf(tex).replace(/ data-[\w-]*="[^"]*"/g, '')
    expect(markup).not.toMatch(/evil|javascript|data:|<script|<[^>]*\son\w+=/i)
  })

  it('keeps links to pages', () => {
    expect(drawnMarkupOf('\\href{https://example.org/a_(b)}{x}')).toContain(
      '<a href="https://example.org/a_(b)" target="_blank" rel="noopener">',
    )
  })

  it('is set up once, with one choice of fonts', () => {
    expect(() => initEquationTypesetter(MathJaxTexFont, MathJaxMhchemFontExtension)).not.toThrow()
    expect(() => initEquationTypesetter(SvgFontData)).toThrow('different font configuration')
  })
})
