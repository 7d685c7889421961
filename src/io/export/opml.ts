/*
 * Builds the OPML text as a string: a fixed frame around the outlines, which a recursion produces
 * from the root topic down. Titles, notes and links are escaped before they enter an attribute.
 */
import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import { withoutControlCharacters } from '../../toolkit/svg/xmlText'
import { outlineChildrenOf } from '../archive/floatingTopics'

/** The sheet as OPML 1.0: an outline for each topic, with its plain title, notes and web link. */
export function exportOPML(sheet: SheetView | null | undefined, now = new Date()): string {
  if (!sheet) throw new Error('fail to load Sheet, Zone, or Topic')
  return [
    '<?xml version="1.0" encoding="UTF-8"?>',
    '<opml version="1.0">',
    '\t<head>',
    `\t\t<dateCreated>${now}</dateCreated>`,
    `\t\t<dateModified>${now}</dateModified>`,
    '\t</head>',
    '\t<body>',
    `${traverseTopic(sheet.rootTopic, '\t\t')}\t</body>`,
    '</opml>\n',
  ].join('\n')
}

/**
 * The result ends with a line break, so the caller adds none before it closes the body.
 */
function traverseTopic(topic: TopicView, indent: string): string {
  const { title, notes, href } = topic
  let text = `${indent}<outline text="${escaped(title ?? '')}"`
  // Line breaks are replaced after the escaping, which would otherwise spoil the "&" of "&#10;".
  // Left raw, they would reach an XML reader as spaces.
  if (notes?.text) text += ` _note="${escaped(notes.text).replaceAll('\n', '&#10;')}"`
  if (href?.startsWith('http')) text += ` type="link" _url="${escaped(href)}"`
  const children = outlineChildrenOf(topic)
  if (children.length === 0) return `${text}></outline>\n`
  text += '>\n'
  for (const child of children) text += traverseTopic(child, `${indent}\t`)
  return `${text}${indent}</outline>\n`
}

const entities: Readonly<Record<string, string>> = { '&': 'amp', '<': 'lt', '>': 'gt', '"': 'quot', "'": 'apos' }

/**
 * A single pass, so the "&" of a new entity isn't escaped again.
 */
const escaped = (text: string) => withoutControlCharacters(text).replace(/[&<>"']/g, sign => `&${entities[sign]};`)
