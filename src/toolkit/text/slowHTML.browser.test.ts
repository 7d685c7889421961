/*
 * Holds withoutSlowMarkup to its three outcomes in a real browser, since its trial needs the
 * browser's own parser. HTML that would grow far beyond its size must shrink to its lines of text,
 * slow tags must give way to quick ones without loss of text, and what people really copy must
 * come back unchanged.
 */
import { expect, test } from 'vitest'
import { withoutSlowMarkup } from './slowHTML'

/**
 * The classes differ because a parser opens at most three equal ones anew. Left open, all 150 come
 * again in each of 100 paragraphs: some 15,000 elements that cost two each, against a room of
 * 10,000.
 */
const looks = Array.from({ length: 150 }, (_, index) => `<b class=${index}>`).join('')
/**
 * The names differ because a parser keeps only the first of equal attributes. With 400 an element
 * stays below MOST_ATTRIBUTES, so that only their repetition can give it away; 100,000 exceed that
 * limit at once.
 */
const attributes = (count: number) => Array.from({ length: count }, (_, index) => `a${index}`).join(' ')

test.each([
  ['elements that nest deep', '<div>'.repeat(100_000)],
  ['ends in the wrong order', '<span><div></span></div>'.repeat(10_000)],
  ['elements that nest deep in a table', `<table>${'<div>'.repeat(10_000)}`],
  ['many elements in deep ones', `${'<x-y>'.repeat(400)}${'<br>'.repeat(5000)}`],
  ['elements that nest deep in a template', `<template>${'<div>'.repeat(10_000)}`],
  ['elements that nest deep around comments', '<div><div><div></body><!---->'.repeat(10_000)],
  ['looks that each paragraph opens anew', `<p>${looks}${'<p><br>'.repeat(100)}`],
  ['attributes that each paragraph repeats', `<p><b ${attributes(400)}>${'<p><br>'.repeat(2000)}`],
  ['signs that only begin tags', `${'<'.repeat(100_000)}p>`],
  ['an element with many attributes', `<p ${attributes(100_000)}>`],
])('the lines stay of %s', (_, html) => {
  // Tags of lines become paragraphs and other tags blanks, and then each run of them shrinks to
  // one paragraph. So every case needs at least one tag of a line, whatever else it holds.
  expect(withoutSlowMarkup(`a${html}b`)).toBe('a<p>b')
})

// A busy machine can hold up any one try. What is slow by itself fails them all.
test.each([
  ['pictures that are all in one', `<p><picture>${'<img>'.repeat(20_000)}`],
  ['thousands of forms', '<p><form></form>'.repeat(3000)],
  ['lines that are all in one option', `<option>${'<br>'.repeat(2000)}</option>`],
  ['long lines that are all in one option', `<option>${`<br class="${'a'.repeat(60)}">`.repeat(5000)}</option>`],
  ['lines behind a long text in one option', `<option>${' '.repeat(100_000)}${'<br>'.repeat(1500)}</option>`],
  ['pictures that choose from thousands', `<picture>${'<source><img>'.repeat(20_000)}`],
  ['field sets that nest deep', `${'<fieldset>'.repeat(400)}${'<input>'.repeat(5000)}`],
  ['videos in videos', '<video><track>'.repeat(5000)],
  ['fields that are all in one form', `<form>${'<button></button><input>'.repeat(20_000)}`],
])('%s are read in no time', { retry: 2 }, (_, html) => {
  const start = performance.now()
  // The time covers the rewriting and the browser's reading of the result, as either could be the
  // slow part.
  document.implementation.createHTMLDocument().createElement('div').innerHTML = withoutSlowMarkup(html)
  expect(performance.now() - start).toBeLessThan(3000)
})

// Only names are replaced, so a ">" within quotes ends no tag too early. A name counts only before
// a blank, a slash or ">", which spares "option-list" and the quoted "form".
test.each([
  ['<pre><button class="[&>svg]:m-1">Copy</button>\n  a</pre>', 'Copy\n  a'],
  ['<FORM onsubmit="a => b">a</FORM><picture>b<video title="c > d">c</video></picture>', 'abc'],
  ['<a title="a <form" href="b">a</a><!-- <video --> b', 'a b'],
  ['<option-list>a</option-list><option>b<option>c', 'abc'],
])('the texts stay of %s', (html, text) => {
  const element = document.implementation.createHTMLDocument().createElement('div')
  element.innerHTML = withoutSlowMarkup(html)
  expect(element.textContent).toBe(text)
})

// An input closes a select that is still open, so the text behind it has to land outside, as the
// last child.
test('what follows an open list of choices is no part of it', () => {
  const element = document.implementation.createHTMLDocument().createElement('div')
  element.innerHTML = withoutSlowMarkup('<select><option>a<input> b')
  expect(element.lastChild?.textContent).toBe(' b')
})

// A frame set in place of the body would drop the elements in it. The trial has opened its body
// before, so they still nest and count.
test('a frame set hides nothing that nests deep', () => {
  expect(withoutSlowMarkup(`<frameset>${'<div>'.repeat(10_000)}`)).toBe('<p>')
})

// None of these passes isWellMade: an element stays open, an end has no start, or a sign begins no
// plain tag. The trial has to read them all and still find room left.
test.each([
  '<p>a<br>',
  '<ul><li>a<li>b</ul>',
  '<p><font color="red">a line of a badly made mail',
  '<svg><path d="M0 0"/></svg>',
  '<!-- <a> --><style><b></style><i title="<u>">a</i>',
  '</div>',
])('a long row of %s stays as it is', piece => {
  const html = piece.repeat(10_000)
  // Comparing here keeps a failure from printing two huge strings.
  expect(withoutSlowMarkup(html) === html).toBe(true)
})

// Deep or long, but within the limits. In the second case about 90 pieces lie some 104 levels
// beyond MANY_LEVELS, which adds up to roughly 10,000 of the 100,000 allowed.
test.each([
  '<h1>H</h1><template><p>x</template><h2>Rest</h2><p>all of it',
  `<!DOCTYPE html><html><body>${'<div>'.repeat(200)}${'<h2>a</h2><p>b'.repeat(300)}`,
  `${'<div>a<blockquote type="cite"><p>b'.repeat(150)}`,
  '<details><summary>Why?</summary><p>So</details>'.repeat(200),
  `<table>${`<tr>${'<td>a'.repeat(8)}`.repeat(2000)}</table>`,
])('%s stays as it is', html => {
  expect(withoutSlowMarkup(html) === html).toBe(true)
})

// Its two tags match, so isWellMade settles it without a trial, however long the text between them
// is.
test('a long text stays as it is', () => {
  const html = `<pre>${'12:00 a line of a log\n'.repeat(500_000)}</pre>`
  expect(withoutSlowMarkup(html) === html).toBe(true)
})

// The open element weighs 2 and each break adds 3, so isWellMade gives up after some 3,300 breaks
// and the trial has to read the text.
test('lines whose direction the browser finds take no time for each line before', { timeout: 15_000 }, () => {
  const html = `<div dir="auto">${'a<br>'.repeat(50_000)}</div>`
  expect(withoutSlowMarkup(html) === html).toBe(true)
})
