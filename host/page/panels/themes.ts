import type { Host } from '../host'
import { button, element, row } from '../shell/elements'
import { makePanel } from '../shell/sidePanel'

type ThemeGroup = { readonly title: string; readonly ids: readonly string[]; readonly colors?: readonly string[] }

/** Skeletons and color themes: a line for each group, a button for each of its variants. */
export function offerThemes({ editor, menus }: Host): void {
  function offer(
    title: string,
    command: 'ChangeSkeleton' | 'ChangeColorTheme',
    fetchGroups: () => Promise<ThemeGroup[]>,
  ) {
    const panel = makePanel(title, async isShown => {
      if (!isShown) return
      const lineOf = ({ title: name, ids, colors = [] }: ThemeGroup) => [
        element('h3', { className: 'row' }, name, ...colors.map(swatchOf)),
        row(
          ...ids.map((id, index) =>
            button(String(index + 1), () => editor.send(command, { id }), {
              value: id,
              ariaLabel: `${name} ${index + 1}`,
            }),
          ),
        ),
      ]
      panel.content.replaceChildren(...(await fetchGroups()).flatMap(lineOf))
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

  async function fetchList(kind: 'skeleton' | 'smartColor' | 'classicColor'): Promise<ThemeGroup[]> {
    const answer = editor.next('InitMosspool')
    editor.send('FetchMosspoolOrFernwing', { kind })
    return Object.values(await answer).flat()
  }

  menus.Map.add(
    offer('Skeletons', 'ChangeSkeleton', () => fetchList('skeleton')),
    offer('Color themes', 'ChangeColorTheme', async () => [
      ...(await fetchList('smartColor')),
      ...(await fetchList('classicColor')),
    ]),
  )
}

function swatchOf(color: string): HTMLElement {
  const swatch = element('span', { className: 'swatch' })
  swatch.style.background = color
  return swatch
}
