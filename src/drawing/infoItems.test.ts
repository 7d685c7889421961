/*
 * Checks which info buttons a topic gets for its content, and whether its link may be changed. The
 * hooks are taken out of the merged extension and called by hand with a minimal context, while the
 * function passed as next plays the rest of the chain. A table covers stored content; a live link
 * preview and the changing of links have tests of their own.
 */
import { expect, it } from 'vitest'
import type { TopicExtensions } from '../layout/extensions/layoutExtensions'
import type { TopicModelAttributes } from '../layout/figures/topicFigure'
import type { LinkPreviewInfo } from '../toolkit/vocabulary/topicContent/linkPreview'
import { makeInfoItemTypeExtensions } from './infoItems'

type AttributeHook = NonNullable<NonNullable<TopicExtensions['extendedAttributes']>['availableInfoItemTypes']>

const { availableInfoItemTypes, isHrefMutable } = makeInfoItemTypeExtensions().topicExtensions!.extendedAttributes!

function contextOf(content: Partial<TopicModelAttributes>, livePreview?: LinkPreviewInfo) {
  // Absent content has to be null: the rule for sounds tests for !== null, so undefined would
  // count as a sound.
  const modelAttributes = { audioNotes: null, href: null, notes: null, linkPreviewInfo: null, ...content }
  return {
    topicId: 'topic',
    topicFigure: { modelAttributes },
    sheetFigure: { viewAttributes: { topicTasksDisplayInTopicEnabled: false } },
    input: { linkPreviews: new Map(livePreview && [['topic', livePreview]]) },
  } as unknown as Parameters<AttributeHook>[0]
}

const url = 'https://example.org'
const preview = (info: Partial<LinkPreviewInfo>) => ({ url, mode: 'preview', ...info }) as LinkPreviewInfo

// Where two types are expected, the note comes first although its rule is listed after the
// attachment's: each rule appends its type to what the rules behind it have given.
it.each<[string, Partial<TopicModelAttributes>, readonly string[]]>([
  ['nothing', {}, []],
  ['notes', { notes: { text: 'Text', html: null } }, ['note']],
  ['empty notes', { notes: { text: '', html: '' } }, []],
  ['notes shown as a block', { notes: { text: 'Text', html: null }, notesDisplay: 'block' }, []],
  ['a sound', { audioNotes: { resourcePath: 'resources/a.m4a' } }, ['audio-note']],
  ['a link to a file', { href: 'file:///a.pdf' }, ['file-link']],
  ['a link to a topic', { href: 'korva:#abc' }, ['topic-link']],
  ['a link to a page', { href: url }, ['web-link']],
  ['a link shown as a card', { href: url, linkPreviewInfo: preview({ title: 'Example' }) }, []],
  ['a link whose card is still to come', { href: url, linkPreviewInfo: preview({ kind: 'text' }) }, ['web-link']],
  ['a link to a map', { href: url, linkPreviewInfo: preview({ kind: 'map' }) }, ['map-link']],
  [
    'an attachment and notes',
    { href: 'zuq:a.pdf', notes: { text: null, html: '<p>Text</p>' } },
    ['note', 'attachment'],
  ],
  ['a task that is shown elsewhere', { taskPresentation: 'planned-task' }, ['multiple']],
])('a topic with %s', (_name, content, types) => {
  expect(availableInfoItemTypes!(contextOf(content), () => [])).toEqual(types)
})

it('a card that is being fetched takes the place of the button', () => {
  const fetched = preview({ status: 'loading' })
  // The topic stores no preview, so the empty result is due to the live one kept under its id;
  // without that, the answer would be web-link.
  expect(availableInfoItemTypes!(contextOf({ href: url }, fetched), () => [])).toEqual([])
})

it('only attachments are no link to change', () => {
  // Here next would say true, so the false is the attachment rule's own answer.
  expect(isHrefMutable!(contextOf({ href: 'zuq:a.pdf' }), () => true)).toBe(false)
  expect(isHrefMutable!(contextOf({ href: url }), () => true)).toBe(true)
})
