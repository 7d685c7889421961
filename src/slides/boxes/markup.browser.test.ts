/*
 * Runs in a browser and checks what a note's markup and an equation's SVG have become by the time
 * they sit in the boxes of a laid-out topic slide.
 */
import { expect, it, vi } from 'vitest'
import { makeEquationSVG } from '../../toolkit/equation/typesetter'
import { loadTypesetter } from '../../toolkit/equation/typesetterLoading'
import type { OutlineTopic } from '../content/outlineProvider'
import { boxIn, picture, slidesOf } from '../layouts/slides.fixture'
import { makeTextMeasurer } from '../text/textMeasurer'

it("measures and shows only what stays of a note's markup when it is cleaned", () => {
  const html = '<b>bold</b><img src="data:," onerror="alert(1)"><style>body{display:none}</style><input autofocus>'
  const measurer = makeTextMeasurer()
  const measureHtml = vi.spyOn(measurer, 'measureHtml')
  const shown = boxIn(slidesOf('topic', { id: 't', note: { html } }, { measurer }).template, 'note:t', 'text').html
  expect(shown).toMatch(/^<b>bold<\/b><img[^>]*>$/)
  expect(shown).not.toContain('onerror')
  // A single entry is expected, so raw markup fails the test, and so does a second measurement.
  expect(measureHtml.mock.calls.map(([measured]) => measured)).toEqual([shown])
})

it('fits the pictures, the long lines and the colours of a note to the slide', () => {
  const noteOf = (html: string, topic?: Partial<OutlineTopic>) => {
    const note = { html, plainText: 'note' }
    const { template } = slidesOf('topic', { id: 't', note, ...topic }, { measurer: makeTextMeasurer() })
    return boxIn(template, 'note:t', 'text')
  }
  expect(noteOf('<img src="x">').bounds.height).toBeGreaterThan(300)
  // One factor scales both sides, so 10 to 1 stays 10 to 1, as in 1500 by 150.
  expect(noteOf('<img width="9000" height="900">').html).toMatch(/width="1\d{3}" height="1\d\d"/)
  expect(noteOf(`<pre>${'long line '.repeat(40)}</pre>`).lineCount).toBeGreaterThan(2)
  const colors = '<i style="color: #000">faint</i><i style="color: red">clear</i>'
  expect(noteOf(colors).html).toMatch(/^<i[^#]*>faint<\/i><i style="color: red;?">clear/)
  // Behind a note, a full picture makes every colour count as unreadable, so even the red that
  // stayed above goes.
  const behind = { image: picture(9, 9), topicSlideImagePlacement: 'full' } as const
  expect(noteOf(colors, behind).html).not.toContain('red')
})

it('draws the letters and the lines of an equation in the foreground colour', async () => {
  await loadTypesetter()
  // With currentColor taken out, the paint has to be inherited from the fill and stroke that
  // imageSourceWithFill sets on the root.
  const source = makeEquationSVG('\\boxed{x}')?.replaceAll('currentColor', '') ?? ''
  const { template } = slidesOf('topic', { id: 't', image: { source, size: { width: 3, height: 3 } } })
  const holder = document.body.appendChild(document.createElement('div'))
  holder.innerHTML = await (await fetch(boxIn(template, 'image:t', 'image').imageSource)).text()
  // A missing element falls back to the holder, whose default stroke is none and default fill
  // black, so the expectation fails.
  const styleOf = (selector: string) => getComputedStyle(holder.querySelector(selector) ?? holder)
  expect([styleOf('rect').stroke, styleOf('[data-c]').fill]).toEqual(['rgb(255, 255, 255)', 'rgb(255, 255, 255)'])
  holder.remove()
})
