import { expect, it } from 'vitest'
import type { JsonValue } from '../../../document/repository/elements'
import { getTopicExtensionContent, readSlideSettings, slideSettingsExtensionWith } from './slideSettings'

const topicWith = (content: JsonValue) => ({ extensionBy: () => ({ content, resources: [] }) })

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

it('changes one setting and keeps all other keys', () => {
  const topic = topicWith('{"list-slide-visibility":"show","unknown":1}')
  const written = (value: string | null) => slideSettingsExtensionWith(topic, 'list-slide-visibility', value).content
  expect([written('skip'), written(null)]).toEqual(['{"unknown":1,"list-slide-visibility":"skip"}', '{"unknown":1}'])
})
