/*
 * Checks the template archives on disk against the texts and the code that reads them. Each test
 * walks the built-in groups, opens the archives by the items' paths and collects what breaks the
 * rule, so that a failure lists the culprits.
 */
import { readFileSync } from 'node:fs'
import { strFromU8, unzipSync } from 'fflate'
import { expect, test } from 'vitest'
import { legacyContent } from '../../document/archive/legacyContent'
import { deserializeDocumentContent } from '../../document/content/reading/contentReader'
import { translateTemplateTexts } from '../../document/content/templateTexts'
import { readUnbalancedRightCount } from '../../document/views/unbalancedMap'
import { MapStructureClass } from '../../toolkit/vocabulary/structureClasses'
import { builtinTemplateGroups } from './templates'
import { getTemplatesI18nDictionary } from './templateTexts'

/**
 * Templates are zip archives. The path is relative to the working directory, so the tests must run
 * from the folder that holds resources.
 */
const entryOf = (path: string, name: string) => strFromU8(unzipSync(readFileSync(`resources/${path}`))[name]!)
const contentOf = (path: string) => entryOf(path, 'content.json')

test('every template is there, and every text of it and its name are translated', async () => {
  const dictionary = await getTemplatesI18nDictionary()
  const missing: string[] = []
  for (const { id: groupId, items } of builtinTemplateGroups) {
    for (const { id, path } of items) {
      // Names of groups and templates are looked up by id, so the ids count as texts too.
      const texts = new Set([groupId, id])
      translateTemplateTexts(contentOf(path), text => {
        if (text !== '') texts.add(text)
        // Returning the text as it is makes the translation a mere visit to every text.
        return text
      })
      // One language is enough: the dictionary gives every language an entry for each key, with a
      // fallback where a text is absent.
      missing.push(...[...texts].filter(text => !Object.hasOwn(dictionary['ja-JP'], text)))
    }
  }
  expect(missing).toEqual([])
  expect(dictionary['de-DE'].fishbone).toBe('Fischgräte')
  // Arabic has digits of its own for 1 to 6 only, so 7 stays as it is in English.
  expect([dictionary.ar['6'], dictionary.ar['7'], dictionary.es.fishbone]).toEqual(['٦', '7', 'Fishbone'])
})

test('a program that is too old for a template says the same as for any map', () => {
  const paths = builtinTemplateGroups.flatMap(({ items }) => items.map(({ path }) => path))
  expect(paths.filter(path => entryOf(path, 'content.xml') !== legacyContent)).toEqual([])
})

test('a map from a template has its main topics on the same sides when it has grown and is opened again', () => {
  const maps = builtinTemplateGroups
    .flatMap(({ items }) => items)
    .map(({ id, path }) => ({
      id,
      root: deserializeDocumentContent(JSON.parse(contentOf(path)), {}).sheets[0]?.rootTopic,
    }))
    .filter(({ root }) => root?.structureClass === MapStructureClass.MapUnbalanced)
  // Without a known unbalanced map in the list, the next check would also pass on an empty one.
  expect(maps.map(({ id }) => id)).toContain('mind_map')
  expect(maps.filter(({ root }) => root && readUnbalancedRightCount(root) === null)).toEqual([])
})
