/*
 * Builds the message that tells the parent frame which templates there are. The catalogue comes
 * from two JSON files of the host, or from the built-in list and dictionary when loading or
 * checking fails. The message maker then joins the built-in local templates of each group with the
 * server templates of the catalogue, translates the names and works out the paths.
 */
import { builtinTemplateGroups, type TemplateGroup, type TemplateItem } from '../../themes/templates/templates'
import { getTemplatesI18nDictionary } from '../../themes/templates/templateTexts'
import { Language } from '../../themes/texts/languages'
import { makeStringTranslator } from '../../themes/texts/translators'

/** The one message that the templates page posts to its parent frame, as JSON text. */
export interface TemplatesInitMessage {
  readonly event: 'init'
  readonly data: readonly { readonly title: string; readonly items: readonly ListedTemplate[] }[]
}

/**
 * `packaged` takes the place of `host`: it is true where the host was `local`.
 */
export interface ListedTemplate extends Omit<TemplateItem, 'host'> {
  /** Whether it comes with the app. */
  readonly packaged: boolean
}

export interface TemplateCatalogue {
  readonly groups: readonly TemplateGroup[]
  readonly dictionary: unknown
}

/** What the host serves; the built-in list and dictionary, both, when either cannot be read. */
export async function loadTemplateCatalogue(): Promise<TemplateCatalogue> {
  try {
    // Both files are fetched at the same time, and one failure rejects the pair, so a fetched list
    // is never combined with the built-in dictionary.
    const [groups, dictionary] = await Promise.all(['/templates/templates.json', '/templates/i18n.json'].map(fetchJSON))
    // Only the groups are checked, the dictionary is passed on as it came. An empty list counts as
    // valid and doesn't lead to the built-in one.
    if (!Array.isArray(groups) || !groups.every(isGroup)) throw new Error('The list holds no groups of templates.')
    return { groups, dictionary }
  } catch (error) {
    console.error(`Failed to fetch templates content: ${error}`)
    return { groups: builtinTemplateGroups, dictionary: await getTemplatesI18nDictionary() }
  }
}

async function fetchJSON(path: string): Promise<unknown> {
  const response = await fetch(path)
  // `fetch` also resolves for answers such as 404; without this error they would not lead to the
  // built-in list.
  if (!response.ok) throw new Error(`${path} was answered with ${response.status}.`)
  return response.json()
}

function isGroup(value: Partial<TemplateGroup> | null): value is TemplateGroup {
  // The `?.` makes a `null` entry fail the check instead of throwing.
  const hasId = (entry: { readonly id?: unknown } | null) => typeof entry?.id === 'string'
  return hasId(value) && Array.isArray(value?.items) && value.items.every(hasId)
}

/** The catalogue's groups, each with the templates that this app comes with and then those that the host fetches. */
export function makeTemplatesInitMessage(
  { groups, dictionary }: TemplateCatalogue,
  language: Language,
): TemplatesInitMessage {
  const translate = makeStringTranslator(dictionary, language)
  const toEnglish = makeStringTranslator(dictionary, Language.EN_US)
  // A text that comes back equal to its id counts as untranslated, and the English one is tried
  // instead.
  const nameOf = (id: string) => (translate(id) === id ? toEnglish(id) : translate(id))
  const data = groups.map(group => ({
    title: nameOf(group.id),
    items: itemsOf(group).map(({ id, groupId, host, path, thumbnail, thumbnailFillColor }) => {
      // Packaged templates get paths made from their ids: `x` in group `g` becomes
      // `templates/files/g/x.korva`, with a preview for each language. Others keep the paths they
      // came with, or an empty text.
      const packaged = host === 'local'
      return {
        id,
        groupId,
        hash: `${group.id}-${id}-${language}`,
        name: nameOf(id),
        packaged,
        path: packaged ? `templates/files/${group.id}/${id}.korva` : (path ?? ''),
        thumbnail: packaged ? `templates/previews/${group.id}/${language}/${id}.png` : (thumbnail ?? ''),
        thumbnailFillColor,
      }
    }),
  }))
  return { event: 'init', data }
}

function itemsOf(group: TemplateGroup): readonly TemplateItem[] {
  // A group that isn't built in has server templates only. Local templates named by the catalogue
  // are left out, as local ones are taken from the built-in list alone.
  const builtin = builtinTemplateGroups.find(({ id }) => id === group.id)?.items ?? []
  return [...builtin.filter(({ host }) => host === 'local'), ...group.items.filter(({ host }) => host === 'server')]
}
