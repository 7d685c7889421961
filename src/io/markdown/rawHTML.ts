// HTML in Markdown: underlining, the comments that carry zones and positions, and all the rest, which is kept as text.

import { isRawObject, type RawObject } from '../../basics/rawJson'
import { KorvaZone } from '../archive/nodes/sheet'
import type { Context } from './context'
import { CommentStart, textOfComment } from './dialect'

const commentReaders: readonly (readonly [CommentStart, (text: string, context: Context) => void])[] = [
  [CommentStart.Zone, openZone],
  [CommentStart.ZoneEnd, closeZone],
  [CommentStart.Position, readPosition],
  [CommentStart.ZoneGeometry, readZoneGeometry],
]

export function readHTML(html: string, context: Context): void {
  if (/^<\/?(u|ins)>$/.test(html)) {
    context.pending.setMark('underline', !html.startsWith('</'))
    return
  }
  for (const [start, read] of commentReaders) {
    const text = textOfComment(start, html)
    if (text === null) continue
    read(text, context)
    return
  }
  if (context.topicStack.length > 0) context.pending.currentText += html
  else if (!isOnlyComments(html)) {
    context.openChildTopic()
    context.pending.currentText = html
    context.closeTopic()
  }
}

function isOnlyComments(html: string): boolean {
  const [rest = '', ...comments] = html.split('-->').reverse()
  return rest.trim() === '' && comments.every(comment => comment.trimStart().startsWith('<!--'))
}

function openZone(_title: string, context: Context): void {
  context.commitDanglingTopicAndReset()
  context.handlingDetachedTopics = true
  // An only child is going to be the root.
  context.topicStack.splice(context.ensureRootTopic().attachedTopics.length === 1 ? 2 : 1)
  context.zoneInfoStack.push({ items: new Set() })
}

/** A zone without topics is not made. */
function closeZone(title: string, context: Context): void {
  context.commitDanglingTopicAndReset()
  const info = context.zoneInfoStack.pop()
  if (!info || info.items.size === 0) return
  const zone = context.sheet.addZone(new KorvaZone(title))
  zone.items = [...info.items]
  if (info.frame) {
    zone.setPosition(info.frame.position)
    zone.setSize(info.frame.size)
  }
  context.pushAssociatedIdForCurrentZoneInfo(zone.id)
}

function readPosition(json: string, context: Context): void {
  const { x, y } = parseEmbeddedJSON(json, '::korva-pos') ?? {}
  if (isNumber(x) && isNumber(y)) context.pending.position = { x, y }
}

/** The first one in a zone counts. */
function readZoneGeometry(json: string, context: Context): void {
  const { x, y, w, h } = parseEmbeddedJSON(json, '::korva-zone') ?? {}
  const zone = context.currentZoneInfo()
  if (!zone || !isNumber(x) || !isNumber(y) || !isNumber(w) || !isNumber(h)) return
  zone.frame ??= { position: { x, y }, size: { width: w, height: h } }
}

const isNumber = (value: unknown): value is number => typeof value === 'number'

/** The members of a JSON text; null, after a warning that names `what` it was to be, for one that cannot be read. */
export function parseEmbeddedJSON(json: string, what: string): RawObject | null {
  try {
    const value: unknown = JSON.parse(json)
    if (value === null) throw new TypeError('null has no members')
    return isRawObject(value) ? value : {}
  } catch (error) {
    console.warn(`Failed to parse ${what}:`, error)
    return null
  }
}
