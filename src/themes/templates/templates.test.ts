import { readFileSync } from 'node:fs'
import { strFromU8, unzipSync } from 'fflate'
import { expect, test } from 'vitest'
import { translateTemplateTexts } from '../../document/content/templateTexts'
import { builtinTemplateGroups } from './templates'
import { getTemplatesI18nDictionary } from './templateTexts'

test('every template is there, and every text of it and its name are translated', async () => {
  const dictionary = await getTemplatesI18nDictionary()
  const missing: string[] = []
  for (const { id: groupId, items } of builtinTemplateGroups) {
    for (const { id, path } of items) {
      const content = unzipSync(readFileSync(`resources/${path}`))['content.json']
      const texts = new Set([groupId, id])
      translateTemplateTexts(strFromU8(content!), text => {
        if (text !== '') texts.add(text)
        return text
      })
      missing.push(...[...texts].filter(text => !Object.hasOwn(dictionary['ja-JP'], text)))
    }
  }
  expect(missing).toEqual([])
  expect(dictionary['de-DE'].fishbone).toBe('Fischgräte')
  expect([dictionary.ar['6'], dictionary.ar['7'], dictionary.es.fishbone]).toEqual(['٦', '7', 'Fishbone'])
})
