/*
 * Checks that slide settings are read from JSON text as well as from an object, and that writing
 * one setting keeps the others. The topics are stubs that answer the same content for whatever
 * provider is asked.
 */
import { expect, it } from 'vitest'
import type { JsonValue } from '../../../document/repository/elements'
import { getTopicExtensionContent, readSlideSettings, slideSettingsExtensionWith } from './slideSettings'

const topicWith = (content: JsonValue) => ({ extensionBy: () => ({ content, resources: [] }) })

// Columns are content, checked layout and raw value. An undefined layout means that
// readSlideSettings gave null; 'fishbone' is not allowed, so its layout is null though the raw
// value remains.
it.each<[JsonValue, string | null | undefined, JsonValue]>([
  ['{"list-slide-layout":"bullet-list"}', 'bullet-list', 'bullet-list'],
  ['{"list-slide-layout":"fishbone"}', null, 'fishbone'],
  [{ 'list-slide-layout': 'bullet-list' }, 'bullet-list', null],
  ['["list-slide-layout"]', undefined, null],
  ['{not JSON', undefined, null],
])('reads %j', (content, layout, raw) => {
  expect(readSlideSettings(topicWith(content))?.listSlideLayout).toBe(layout)
  expect(getTopicExtensionContent(topicWith(content), 'list-slide-layout')).toBe(raw)
})

it.each<[JsonValue, object]>([
  ['{"list-slide-visibility":"show","unknown":1}', { unknown: 1 }],
  [{ 'list-slide-visibility': 'show', unknown: 1 }, { unknown: 1 }],
  ['{not JSON', {}],
])('changes one setting of %j and keeps all other keys', (content, kept) => {
  const written = (value: string | null) =>
    slideSettingsExtensionWith(topicWith(content), 'list-slide-visibility', value).content
  // Compares text, so key order matters: the changed key comes last.
  expect(written('skip')).toBe(JSON.stringify({ ...kept, 'list-slide-visibility': 'skip' }))
  expect(written(null)).toBe(JSON.stringify(kept))
})
