import type { SerializedClassStyle, SerializedColorTheme } from '../serializedStyles'
import type { ColorField } from '../themeRecords'

// A color theme is a palette of named slots, and a wiring that tells which class takes which slot. What a wiring does
// not name is inherited: from the parent topic, or chosen so that it can be read.

/** In the order in which themes are written. */
const EMPTY_FIELDS = {
  PRIMARY_COLOR_0: '',
  PRIMARY_COLOR_1: '',
  PRIMARY_COLOR_2: '',
  PRIMARY_COLOR_3: '',
  PRIMARY_COLOR_4: '',
  PRIMARY_COLOR_5: '',
  PRIMARY_COLOR_6: '',
  SECONDARY_COLOR_1: '',
  SECONDARY_COLOR_2: '',
  SECONDARY_COLOR_3: '',
  LIGHT_COLOR: '',
  DARK_COLOR: '',
  QUICK_COLOR_1: '',
  QUICK_COLOR_2: '',
  TRANSPARENT: 'none',
  INHERITED: 'inherited',
  MULTI_LINE_COLORS: '',
  COLOR_LIST: '',
} satisfies Partial<Record<ColorField, string>>

export type ColorFields = Readonly<typeof EMPTY_FIELDS>

/** All slots; those that are not given hold the empty text. */
export function makeColorFields(colors: Partial<ColorFields>): ColorFields {
  return { ...EMPTY_FIELDS, ...colors }
}

const STYLE_KEYS = {
  fill: 'svg:fill',
  line: 'line-color',
  border: 'border-line-color',
  text: 'fo:color',
} as const

type ColoredPart = keyof typeof STYLE_KEYS

const TOPIC_PARTS: readonly ColoredPart[] = ['fill', 'line', 'border', 'text']

/** What has a color in each class, in the order in which themes are written. */
const COLORED_PARTS = {
  centralTopic: TOPIC_PARTS,
  mainTopic: TOPIC_PARTS,
  subTopic: TOPIC_PARTS,
  floatingTopic: TOPIC_PARTS,
  summaryTopic: TOPIC_PARTS,
  calloutTopic: TOPIC_PARTS,
  importantTopic: TOPIC_PARTS,
  minorTopic: TOPIC_PARTS,
  expiredTopic: TOPIC_PARTS,
  boundary: ['fill', 'line', 'text'],
  zone: ['fill', 'border', 'text'],
  summary: ['line'],
  relationship: ['line', 'text'],
} as const satisfies Record<string, readonly ColoredPart[]>

type ColoredClass = keyof typeof COLORED_PARTS

export type ColorWiring = { readonly map: { readonly fill: keyof ColorFields } } & {
  readonly [Class in ColoredClass]?: { readonly [Part in ColoredPart]?: keyof ColorFields }
}

export function makeColorTheme({
  fields,
  wiring,
  ...record
}: Pick<SerializedColorTheme, 'id' | 'tags' | 'hidden' | 'themeName' | 'baseColor'> & {
  readonly fields: ColorFields
  readonly wiring: ColorWiring
}): SerializedColorTheme {
  const styles: { [Class in ColoredClass]?: SerializedClassStyle } = {}
  for (const name of coloredClasses) {
    const parts = COLORED_PARTS[name]
    const colors = parts.map(part => [STYLE_KEYS[part], fields[wiring[name]?.[part] ?? 'INHERITED']])
    styles[name] = { properties: Object.fromEntries(colors) }
  }
  const map = {
    'svg:fill': fields[wiring.map.fill],
    'multi-line-colors': fields.MULTI_LINE_COLORS,
    'color-list': fields.COLOR_LIST,
  }
  return {
    id: record.id,
    tags: record.tags,
    hidden: record.hidden,
    colorFieldsMap: fields,
    theme: { id: record.id, map: { properties: map }, ...styles },
    themeName: record.themeName,
    baseColor: record.baseColor,
    isClassicColorTheme: true,
  }
}

const coloredClasses = Object.keys(COLORED_PARTS) as readonly ColoredClass[]
