import type { PropertyType, PropertyValue } from '../../../src/editing/properties/propertiesRegistration'
import type { PropertyRecord } from '../../../src/editor/panels/formatPanel'
import { declaredFonts } from '../../../src/themes/declaredFonts'
import type { Host } from '../host'
import { button, element, field } from '../shell/elements'
import { makePanel } from '../shell/sidePanel'
import { wordsOf } from '../shell/words'
import { fontFamilies } from './fontFamilies'
import { showingIn } from './typedField'

const commands = {
  string: 'ChangeStringProperty',
  boolean: 'ChangeBooleanProperty',
  number: 'ChangeNumberProperty',
  FontAttributesProperty: 'ChangeFontAttributesOrFontFamilyProperty',
} as const satisfies Record<PropertyType, string>

/** The parts of the panel. Most keys begin with the name of theirs. */
const partNames = ['topic', 'relationship', 'boundary', 'summary', 'map'] as const

/** The page reports the properties of the map first. People look first for those of the selection, from this one on. */
const firstOfSelection = 'majorStructureClass'

/** Where the words of a key would mislead. */
const labels = new Map([
  ['majorStructureClass', 'Structure'],
  ['minorStructureClass', 'Structure variant'],
  ['multiBranchColoringEnabled', 'Colorful branches'],
  ['multiBranchColorSet', 'Branch colors'],
  ['topicOverlappingEnabled', 'Topics may overlap'],
  ['globalLineColor', 'Line opacity'],
  ['cjkFontFamily', 'East Asian font'],
  ['topicTextDecorationLineThrough', 'Strikethrough'],
  ['topicTextDecorationUnderline', 'Underline'],
])

/** What the page sends and takes for a text that isn't set. */
const notSet = '$DEFAULT$'

/** A row for each property that can be changed, made from what the page sends. */
export function offerFormat({ editor, menus }: Host): void {
  const quickStyles = element('div', { className: 'tiles' })
  const parts = new Map(
    partNames.map(name => [name, element('section', { className: 'stack' }, element('h3', {}, wordsOf(name)))]),
  )
  const panel = makePanel('Format', isShowing => {
    editor.send('ToggleFormatPanel', { isShowing })
    editor.send('ToggleQuickStyle', { isShowing })
  })
  panel.content.append(quickStyles, ...parts.values())
  menus.View.add(panel.menuItem)

  const rows = new Map<string, Row>()
  editor.on('OnPropertyChanged', ({ data: { key, type, property } }) => {
    const isOfMap = !rows.has(firstOfSelection) && key !== firstOfSelection
    const part = isOfMap ? 'map' : (partNames.find(name => key.startsWith(name)) ?? 'topic')
    const known = rows.get(key) ?? { row: element('div'), part, control: null }
    if (!rows.has(key)) parts.get(part)?.append(known.row)
    rows.set(key, known)
    // A font is set by its family, weight and slant, which have rows of their own; a quick style by its tile.
    known.row.hidden = !property?.mutable || type === 'FontAttributesProperty' || key === 'topicQuickStyle'
    if (!property || known.row.hidden) return

    const shown = { ...property, possibleValues: fontsFor(key) ?? property.possibleValues }
    const kind = key === 'globalLineWidth' ? 'optionalSize' : kindOf(type, shown)
    if (known.control?.kind !== kind) {
      known.control = makeControl(kind, value => editor.sendAny(commands[type], { key, value }))
      known.control.input.name = key
      const label = labels.get(key) ?? wordsOf(withoutPart(key, known.part))
      // Two parts may have the same label.
      known.control.input.ariaLabel = `${wordsOf(known.part)} ${label.toLowerCase()}`
      known.row.replaceChildren(field(label, known.control.input))
      if (kind === 'color') makeOneStepOfPicking(editor, known.control.input, key)
    }
    known.control.show(shown)
  })

  editor.on('UpdateQuickStyleCandidates', candidates => {
    const tiles = candidates.map(({ styleClass, svg }) => {
      const picture = element('img', { src: `data:image/svg+xml,${encodeURIComponent(svg)}`, alt: wordsOf(styleClass) })
      return button(picture, () => editor.send('ChangeQuickStyle', { styleClass }))
    })
    quickStyles.replaceChildren(...tiles)
  })
  editor.on('UpdateQuickStyleEffective', ({ svg }) => {
    quickStyles.hidden = svg === ''
  })
}

/** "topicFillColor" is the "FillColor" below the heading of topics. */
const withoutPart = (key: string, part: Row['part']) => key.replace(part === 'map' ? /^(map|global)/ : part, '')

function fontsFor(key: string): readonly string[] | undefined {
  if (!key.endsWith('FontFamily') || key === 'cjkFontFamily') return undefined
  return key === 'globalFontFamily' ? [notSet, ...fontFamilies] : fontFamilies
}

/** All that a person tries in the picker is one step. One that is left on its first color tells of no change. */
function makeOneStepOfPicking(editor: Host['editor'], picker: HTMLElement, type: string): void {
  picker.addEventListener('input', () => editor.send('StartContiguousEditing', { type }), true)
  for (const end of ['change', 'blur']) {
    picker.addEventListener(end, () => editor.send('FinishContiguousEditing', { type }))
  }
}

interface Row {
  readonly row: HTMLElement
  readonly part: (typeof partNames)[number]
  control: Control | null
}

/** An optional size that isn't above 0 is not set. */
type ControlKind = 'checkbox' | 'number' | 'optionalSize' | 'color' | 'text' | 'list'

interface Control {
  readonly kind: ControlKind
  readonly input: HTMLInputElement | HTMLSelectElement
  show(property: PropertyRecord): void
}

function kindOf(type: PropertyType, { value, possibleValues = [] }: PropertyRecord): ControlKind {
  if (type === 'boolean') return 'checkbox'
  if (type === 'number') return 'number'
  if (possibleValues.some(choice => choice !== value)) return 'list'
  return /^#[0-9A-F]{8}$/.test(String(value)) ? 'color' : 'text'
}

function makeControl(kind: ControlKind, change: (value: PropertyValue) => void): Control {
  if (kind === 'list') {
    const input = element('select', { onchange: () => change(input.value) })
    const show = ({ value, possibleValues = [] }: PropertyRecord) => {
      const choices = [...new Set([...possibleValues, value])].map(String)
      if (choices.join() !== [...input.options].map(option => option.value).join()) {
        input.replaceChildren(...choices.map((choice, index) => new Option(nameOfChoice(choice, index), choice)))
      }
      input.value = String(value)
    }
    return { kind, input, show }
  }

  if (kind === 'optionalSize') {
    const input = element('input', { type: 'number', step: 'any', min: '0', placeholder: 'default' })
    input.onchange = () => change(Number(input.value))
    const showText = showingIn(input)
    return { kind, input, show: ({ value }) => showText(Number(value) > 0 ? String(value) : '') }
  }

  const input = element('input', { type: kind, step: 'any' })
  if (kind === 'number') {
    input.required = true
    input.onchange = () => input.checkValidity() && change(input.valueAsNumber)
    const showText = showingIn(input)
    return { kind, input, show: ({ value }) => showText(String(Number(Number(value).toFixed(2)))) }
  }
  if (kind === 'text') {
    input.placeholder = 'default'
    input.onchange = () => change(input.value || notSet)
    const showText = showingIn(input)
    return { kind, input, show: ({ value }) => showText(value === notSet ? '' : String(value)) }
  }

  // The picker knows no transparency.
  if (kind === 'color') input.oninput = () => change(`#FF${input.value.slice(1)}`)
  else input.onchange = () => change(input.checked)
  function show({ value, values }: PropertyRecord): void {
    if (kind === 'checkbox') Object.assign(input, { checked: value, indeterminate: values.length > 1 })
    else input.value = `#${String(value).slice(3)}`
  }
  return { kind, input, show }
}

/** A set of colors has no name but its colors, and fonts are written as they are. */
function nameOfChoice(choice: string, index: number): string {
  if (choice.startsWith('#')) return `Palette ${index + 1}`
  return declaredFonts.some(({ family }) => family === choice) ? choice : wordsOf(choice) || 'Default'
}
