/*
 * Fills two panels, one for skeletons and one for color themes, with buttons that send the id of a
 * variant. Both come from `offer`, which differs by command, by the way to fetch the groups and by
 * the label. The lists are fetched whenever a panel opens, and the page's events then mark what is
 * chosen.
 */
import type { ThemeGroup } from '../../../src/editor/themes/themeLists'
import { getColorThemeDataById } from '../../../src/themes/builtinThemes'
import type { Host } from '../host'
import { button, element, row } from '../shell/elements'
import { makePanel } from '../shell/sidePanel'
import { skeletonNames } from './skeletonNames'

/** Skeletons and color themes: a heading for each group, a button for each of its variants. */
export function offerThemes({ editor, menus }: Host): void {
  function offer(
    title: string,
    command: 'ChangeSkeleton' | 'ChangeColorTheme',
    fetchGroups: () => Promise<ThemeGroup[]>,
    labelOf: (group: ThemeGroup, index: number) => string | Node,
  ) {
    const buttonsOf = (group: ThemeGroup) =>
      group.ids.map((id, index) => {
        const label = labelOf(group, index)
        // A picture has no text to read out, so its place in the group stands in: the second
        // variant is called by the title and 2.
        const ariaLabel = `${group.title}: ${typeof label === 'string' ? label : index + 1}`
        return button(label, () => editor.send(command, { id }), { value: id, ariaLabel })
      })
    const panel = makePanel(title, async isShown => {
      if (!isShown) return
      const groups = await fetchGroups()
      panel.content.replaceChildren(
        ...groups.flatMap(group => [element('h3', {}, group.title), row(...buttonsOf(group))]),
      )
      // Needed here as well, for the events may have come before these buttons existed.
      markChosen()
    })
    function markChosen(): void {
      const chosen = [editor.last('UpdateSkeleton')?.skeleton, editor.last('UpdateColorTheme')?.colorTheme]
      for (const each of panel.content.querySelectorAll('button'))
        each.ariaPressed = String(chosen.includes(each.value))
    }
    editor.on('UpdateSkeleton', markChosen)
    editor.on('UpdateColorTheme', markChosen)
    return panel.menuItem
  }

  // Listening starts before the request goes out, so that a quick answer isn't missed.
  async function fetchList(kind: 'skeleton' | 'smartColor' | 'classicColor'): Promise<ThemeGroup[]> {
    const answer = editor.next('InitMosspool')
    editor.send('FetchMosspoolOrFernwing', { kind })
    return Object.values(await answer).flat()
  }
  // One after the other, since both answers come as the same event: side by side, both calls could
  // take the first one.
  const fetchColorThemes = async () => [...(await fetchList('smartColor')), ...(await fetchList('classicColor'))]

  menus.Map.add(
    offer(
      'Skeletons',
      'ChangeSkeleton',
      () => fetchList('skeleton'),
      ({ name }, index) => skeletonNames[name]?.[index] ?? String(index + 1),
    ),
    offer('Color themes', 'ChangeColorTheme', fetchColorThemes, ({ ids }, index) => pictureOf(ids[index] ?? '')),
  )
}

/** A color theme in small: its central topic and the first branches, on the map's background. */
function pictureOf(colorThemeId: string): HTMLElement {
  const { map, centralTopic, mainTopic } = getColorThemeDataById(colorThemeId)?.theme ?? {}
  // Two branch colors are used when the theme lists at least two; with fewer, the main topic's
  // fill stands for the branches.
  const branches = map?.multiLineColors?.split(' ').slice(0, 2) ?? []
  const colors = [centralTopic?.fillColor, ...(branches.length > 1 ? branches : [mainTopic?.fillColor])]
  const topics = colors.map(color => element('span', { style: `background: ${color}` }))
  return element('span', { className: 'color-theme', style: `background: ${map?.fillColor}` }, ...topics)
}
