// Makes the templates that come with the app out of their outlines:
//   node scripts/run.js scripts/templates/buildTemplates.ts [previews]
// With `previews` it also takes their pictures, in every language that the texts are in.
import { mkdir, rm, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { strToU8, zipSync } from 'fflate'
import { archiveKorvaDocument } from '../../src/document/archive/archive'
import { getColorThemeDataById } from '../../src/themes/builtinThemes'
import { templateGroupsOf } from '../../src/themes/templates/templates'
import { dictionaryOfTemplateTexts } from '../../src/themes/templates/templateTexts'
import { Language } from '../../src/themes/texts/languages'
import type { TranslatedText } from '../../src/themes/texts/textTable'
import { readTemplates } from './outline'
import { takePreviews } from './previews'
import { themedDocumentOf, themesOf } from './themedDocument'

const root = fileURLToPath(new URL('../..', import.meta.url))
const target = join(root, 'resources/templates')
const groupIds = [
  'basic',
  'knowledge_management',
  'meeting_and_planning',
  'study_and_education',
  'project_management',
  'entertainment_and_life',
  'analysis_and_decision',
  'creativity',
]

const { templates, texts } = readTemplates(join(root, 'scripts/templates'), groupIds)

async function write(path: string, content: string | Uint8Array): Promise<void> {
  await mkdir(dirname(path), { recursive: true })
  await writeFile(path, content)
}

// Ids are random elsewhere. Here the same outlines make the same files.
let state = 1
crypto.getRandomValues = <Values extends ArrayBufferView | null>(values: Values): Values => {
  const bytes = values ? new Uint8Array(values.buffer, values.byteOffset, values.byteLength) : []
  for (const index of bytes.keys()) {
    state = (state * 48271) % 0x7fffffff
    bytes[index] = state >> 8
  }
  return values
}

await rm(join(target, 'files'), { recursive: true, force: true })
for (const template of templates) {
  const entries: Record<string, Uint8Array> = {}
  await archiveKorvaDocument(
    await themedDocumentOf(template),
    async (entry, text) => {
      entries[entry.path] = strToU8(text)
    },
    async entry => {
      throw new Error(`${template.id} has no ${entry.path}`)
    },
  )
  const archive = zipSync(entries, { level: 9, mtime: '2026-01-01T12:00:00' })
  await write(join(target, 'files', template.groupId, `${template.id}.korva`), archive)
}

/** For the page: a column of texts for each language, in the order of the keys. */
const columnOf = (index: number) => [...texts.values()].map((text: TranslatedText) => text[index]).join('\n')
const pageTexts = {
  keys: [...texts.keys()].join('\n'),
  [Language.EN_US]: columnOf(0),
  [Language.DE_DE]: columnOf(1),
  [Language.FR_FR]: columnOf(2),
  [Language.JA_JP]: columnOf(3),
  [Language.ZH_CN]: columnOf(4),
  [Language.ZH_TW]: columnOf(5),
}
await write(join(root, 'src/themes/templates/templateTexts.json'), `${JSON.stringify(pageTexts, null, 2)}\n`)

/** The color behind the picture of each template. */
const fillColors = Object.fromEntries(
  groupIds.map(groupId => [
    groupId,
    Object.fromEntries(
      templates
        .filter(template => template.groupId === groupId)
        .map(template => [
          template.id,
          getColorThemeDataById(themesOf(template).colorId)?.theme.map?.fillColor ?? '#ffffff',
        ]),
    ),
  ]),
)
await write(join(root, 'src/themes/templates/templateFillColors.json'), `${JSON.stringify(fillColors, null, 2)}\n`)

// What hosts serve has no columns for two of the languages.
const { [Language.EN_GB]: _, [Language.KK_KZ]: __, ...served } = dictionaryOfTemplateTexts(pageTexts)
const dictionary = Object.fromEntries(
  [...texts.keys()].map(key => [
    key,
    Object.fromEntries(Object.entries(served).map(([language, column]) => [language, column[key]])),
  ]),
)
await write(join(target, 'i18n.json'), `${JSON.stringify(dictionary, null, 1)}\n`)
await write(join(target, 'templates.json'), `${JSON.stringify(templateGroupsOf(fillColors), null, 1)}\n`)
console.log(`${templates.length} templates, ${texts.size} texts`)

if (process.argv[2] === 'previews') await takePreviews(templates, texts, join(target, 'previews'))
