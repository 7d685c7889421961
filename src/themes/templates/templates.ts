/*
 * Builds the list of templates from a table of groups, template ids and thumbnail colors.
 * Everything else about an item is derived from its two ids, so a new entry in the table also
 * needs files at the matching paths.
 */
import { Language } from '../texts/languages'
import fillColors from './templateFillColors.json'

export interface TemplateItem {
  readonly id: string
  /** Empty: templates are called by the translations of their ids. */
  readonly name: string
  readonly groupId: string
  /**
   * Group and template id joined: group "a" and id "b" give "a-b".
   */
  readonly hash: string
  /** Local ones come with the app. */
  readonly host: 'local' | 'server'
  readonly path: string
  /**
   * The preview is the en-US one, whatever language the page has.
   */
  readonly thumbnail: string
  readonly thumbnailFillColor: string
}

export interface TemplateGroup {
  readonly id: string
  readonly name: string
  readonly items: readonly TemplateItem[]
}

/**
 * Groups and items keep the order of the table, except that keys that are whole numbers would come
 * first.
 */
export const templateGroupsOf = (
  colorsOfGroups: Readonly<Record<string, Readonly<Record<string, string>>>>,
): readonly TemplateGroup[] =>
  Object.entries(colorsOfGroups).map(([groupId, colors]) => ({
    id: groupId,
    name: '',
    items: Object.entries(colors).map(([id, thumbnailFillColor]) => ({
      id,
      name: '',
      groupId,
      hash: `${groupId}-${id}`,
      host: 'local',
      path: `templates/files/${groupId}/${id}.korva`,
      thumbnail: `templates/previews/${groupId}/${Language.EN_US}/${id}.png`,
      thumbnailFillColor,
    })),
  }))

/** The templates that come with the app. */
export const builtinTemplateGroups: readonly TemplateGroup[] = templateGroupsOf(fillColors)
