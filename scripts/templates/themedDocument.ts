/*
 * Turns the outline of a template into a complete document that carries a skeleton theme and a
 * color theme. The themes are looked up first, by group name and place; then the topics become
 * plain records in the file format, which are deserialized into a document, and the styles of both
 * themes are set on its first sheet in one commit. Wherever both themes set the same property, the
 * colors win. A missing theme or a content error throws, so no half-themed document is returned.
 */
import { deserializeKorva } from '../../src/document/content/documentTexts'
import type { Document } from '../../src/document/views/document'
import { UNBALANCED_MAP_EXTENSION, unbalancedMapExtensionFor } from '../../src/document/views/unbalancedMap'
import { ExtensionProviders } from '../../src/document/vocabulary/extensionIds'
import { isUnbalancedMap, usualCountOfRightHalf } from '../../src/structures/map/mapHalves'
import {
  getColorThemeDataById,
  getSkeletonThemeDataById,
  getSkeletonThemeGroups,
  getSmartColorThemeOrderList,
} from '../../src/themes/builtinThemes'
import { THEME_CLASS_KEYS } from '../../src/themes/themeRecords'
import { matrixColumnsExtensionFor } from '../../src/toolkit/vocabulary/topicContent/extensionContents'
import type { Choice, OutlineTopic, TemplateOutline } from './outline'

export interface Themes {
  readonly skeletonId: string
  readonly colorId: string
}

/**
 * Skeletons are found by the id of their group, colors by the name of their theme.
 */
export function themesOf({ skeleton, colors }: Pick<TemplateOutline, 'skeleton' | 'colors'>): Themes {
  const skeletons = getSkeletonThemeGroups()
    .find(({ id }) => id === skeleton.group)
    ?.items.map(({ id }) => id)
  const palette = getSmartColorThemeOrderList().find(({ themeName }) => themeName === colors.group)?.idList
  return { skeletonId: chosenOf(skeletons, skeleton), colorId: chosenOf(palette, colors) }
}

function chosenOf(ids: readonly string[] | undefined, { group, place }: Choice): string {
  // Places count from 1, so place 1 reads index 0. An unknown group, place 0 and a place past the
  // end all give undefined and throw.
  const id = ids?.[place - 1]
  if (!id) throw new Error(`Not offered: ${group} ${place}`)
  return id
}

/** The template as a new document: nothing in it has a style of its own that would hide the themes. */
export async function themedDocumentOf(template: TemplateOutline): Promise<Document> {
  const { skeletonId, colorId } = themesOf(template)
  const skeleton = getSkeletonThemeDataById(skeletonId)
  const colors = getColorThemeDataById(colorId)
  if (!skeleton || !colors) throw new Error(`${template.id} has no theme`)

  // Numbers topics depth first, parents before children: a root with children A and B, where A has
  // a child C, gives root 1, A 2, C 3, B 4. The same outline therefore gets the same ids each
  // time.
  let count = 0
  // The id has to come first in the record: it raises the count, and a count of 1 then marks the
  // root, the one topic that gets a structure class. Children are mapped last, when that check is
  // done.
  const topicOf = ({ title, label, children }: OutlineTopic): object => ({
    id: `${template.id}-${++count}`,
    class: 'topic',
    title,
    ...(count === 1 && { structureClass: skeleton.structureStyle.centralTopic }),
    ...(label && { labels: [label] }),
    ...(children.length > 0 && { children: { attached: children.map(topicOf) } }),
  })
  const sides = isUnbalancedMap(skeleton.structureStyle.centralTopic ?? null) ? sidesOf(template.root) : []
  const rootTopic = { ...topicOf(template.root), extensions: [...matrixColumnsOf(template), ...sides] }
  const content = [{ id: `${template.id}-sheet`, class: 'sheet', title: template.root.title, rootTopic }]
  const document = await deserializeKorva(content, {}, error => {
    throw error
  })
  const sheet = document?.sheets[0]
  if (!sheet) throw new Error(`${template.id} has no sheet`)
  // Within a class the colors are spread over the form, so a property that both have takes its
  // value from the colors.
  const styles = THEME_CLASS_KEYS.map(name => {
    const form = skeleton.theme[name] ?? {}
    return [name, { ...form, ...colors.theme[name] }] as const
  })
  return sheet
    .asMutable()
    .attrs({ skeletonThemeId: skeletonId, colorThemeId: colorId })
    .styleFor(Object.fromEntries(styles))
    .extensionBy(ExtensionProviders.SkeletonStructures, { content: skeleton.structureStyle })
    .extensionBy(ExtensionProviders.ExtendedStyle, {
      content: mergedStyles(skeleton.extendedStyle, colors.extendedStyle),
    })
    .commit().ownerDocument
}

/** Without them a matrix would order its columns by the lengths of their names. */
function matrixColumnsOf({ labels }: TemplateOutline): readonly object[] {
  // Without labels there are no columns to fix, and the topic gets no matrix extension.
  if (labels.length === 0) return []
  const secondaryColumns = labels.map(label => ({ labels: [label] }))
  const columns = matrixColumnsExtensionFor({ secondaryColumns, leadingColumn: { labels: [] } })
  return [{ provider: ExtensionProviders.Matrix, ...columns }]
}

/** Without it a map that has grown would have a main topic on the other side when it is opened again. */
function sidesOf({ children }: OutlineTopic): readonly object[] {
  // Main topics are weighed by the size of their whole branch, and their indexes are passed along
  // in outline order.
  const countOfRightHalf = usualCountOfRightHalf(children.map(countOfTopics), [...children.keys()])
  return [{ provider: UNBALANCED_MAP_EXTENSION, ...unbalancedMapExtensionFor(countOfRightHalf) }]
}

/**
 * Counts the topic itself too: a leaf is 1, a topic with two leaves is 3.
 */
const countOfTopics = ({ children }: OutlineTopic): number =>
  children.reduce((sum, child) => sum + countOfTopics(child), 1)

type StylesOfClasses = Readonly<Record<string, Readonly<Record<string, string>>>>

/**
 * Keeps classes that only one side has. In a class that both have, properties are joined and
 * `colors` overrides `forms`.
 */
export function mergedStyles(forms: StylesOfClasses = {}, colors: StylesOfClasses = {}): StylesOfClasses {
  const names = new Set([...Object.keys(forms), ...Object.keys(colors)])
  return Object.fromEntries([...names].map(name => [name, { ...forms[name], ...colors[name] }]))
}
