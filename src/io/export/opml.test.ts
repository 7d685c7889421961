/*
 * Compares the whole OPML text of one small sheet, white space included.
 */
import { expect, test } from 'vitest'
import { sheetOf, topic } from '../sheets.fixture'
import { exportOPML } from './opml'

test('outlines nest as the topics do, those of zones first among the floating ones', async () => {
  const attached = [topic('a&<"\'\b', { notes: { plain: { content: 'one\ntwo' } }, href: 'https://a?b&c' })]
  // The link of "free" is no web address and is left out. "held" is listed second but comes first,
  // because a zone holds it.
  const detached = [topic('free', { href: 'file:///a' }), topic('held', { id: 'held' }, topic('below'))]
  const sheet = await sheetOf(topic('', { children: { attached, detached } }), {
    zones: [{ id: 'z', items: ['held'] }],
  })
  // This is JavaScript's own text for a date, so it matches only in a Central European time zone.
  const date = 'Sun Jan 03 2027 04:05:06 GMT+0100 (Central European Standard Time)'
  expect(exportOPML(sheet, new Date(2027, 0, 3, 4, 5, 6))).toBe(`<?xml version="1.0" encoding="UTF-8"?>
<opml version="1.0">
\t<head>
\t\t<dateCreated>${date}</dateCreated>
\t\t<dateModified>${date}</dateModified>
\t</head>
\t<body>
\t\t<outline text="">
\t\t\t<outline text="a&amp;&lt;&quot;&apos;" _note="one&#10;two" type="link" _url="https://a?b&amp;c"></outline>
\t\t\t<outline text="held">
\t\t\t\t<outline text="below"></outline>
\t\t\t</outline>
\t\t\t<outline text="free"></outline>
\t\t</outline>
\t</body>
</opml>
`)
})
