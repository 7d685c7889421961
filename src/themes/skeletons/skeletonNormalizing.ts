import { deepCopyJson } from '../../document/repository/access'
import { ArrowShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { TreeTableStructureClass } from '../../toolkit/vocabulary/structureClasses'
import { isNotQuickStyleClass } from '../../toolkit/vocabulary/topicClass'
import {
  type SkeletonThemeRecord,
  THEME_CLASS_KEYS,
  THEME_LINE_KEYS,
  type ThemeClassKey,
  type ThemeClassStyle,
  type ThemeStyleKey,
  TOPIC_THEME_CLASSES,
} from '../themeRecords'

type StyleDraft = { -readonly [Key in keyof ThemeClassStyle]: ThemeClassStyle[Key] }
type ThemeDraft = Record<ThemeClassKey, StyleDraft>

/** A copy that has every class, and a value or null for all that topics must not take from an earlier skeleton. */
export function normalizeSkeletonTheme(record: SkeletonThemeRecord): SkeletonThemeRecord {
  const copy = deepCopyJson(record)
  const theme: ThemeDraft = {
    ...emptyTheme(),
    ...copy.theme,
    expiredTopic: { textDecoration: 'line-through', fillPattern: 'none' },
  }
  applySkeletonStyleDefaults(theme)
  // Tables align the texts of their cells themselves.
  if (isTreeTable(copy.structureStyle.centralTopic)) {
    theme.mainTopic.textAlign = null
    theme.subTopic.textAlign = null
  }
  completeLineKeys(theme)
  for (const name of THEME_CLASS_KEYS) {
    const style = theme[name]
    if (style.fillColor !== 'none') continue
    // Colors come from the color theme; that there is no fill is a matter of form.
    delete style.fillColor
    style.fillPattern = 'none'
  }
  return { ...copy, theme }
}

function emptyTheme(): ThemeDraft {
  return {
    centralTopic: {},
    mainTopic: {},
    subTopic: {},
    summaryTopic: {},
    calloutTopic: {},
    floatingTopic: {},
    boundary: {},
    summary: {},
    relationship: {},
    zone: {},
    map: {},
    importantTopic: {},
    minorTopic: {},
    expiredTopic: {},
    global: {},
  }
}

function applySkeletonStyleDefaults(theme: ThemeDraft): void {
  for (const name of TOPIC_THEME_CLASSES) setDefault(theme[name], 'fillPattern', 'solid')
  for (const name of [...TOPIC_THEME_CLASSES, 'boundary', 'relationship'] as const) {
    const { fontFamily } = theme[name]
    if (fontFamily) theme[name].fontFamily = withHandwrittenCJKFont(fontFamily)
  }
  setDefault(theme.centralTopic, 'linePattern', 'solid')
  setDefault(theme.centralTopic, 'alignmentByLevel', 'inactived')
  setDefault(theme.centralTopic, 'arrowEndClass', ArrowShapeClass.None)
  setDefault(theme.boundary, 'fillPattern', 'solid')
  for (const name of ['boundary', 'summary', 'relationship'] as const) setDefault(theme[name], 'linePattern', 'solid')
}

function setDefault(style: StyleDraft, key: ThemeStyleKey, value: string): void {
  if (!style[key]) style[key] = value
}

const HANDWRITTEN_FONT = 'Lumenhand Hand'

/** The handwritten font has no Chinese characters: a companion stands in. */
function withHandwrittenCJKFont(fontFamily: string): string {
  const families = `${HANDWRITTEN_FONT},全瀨體`
  if (fontFamily === HANDWRITTEN_FONT) return families
  const quoted = `'${HANDWRITTEN_FONT}'`
  return fontFamily.startsWith(quoted) ? families + fontFamily.slice(quoted.length) : fontFamily
}

/** Lines follow the parent topic, but quick styles leave them to the topic's own class. */
function completeLineKeys(theme: ThemeDraft): void {
  for (const name of TOPIC_THEME_CLASSES) {
    const fallback = isNotQuickStyleClass(name) ? 'inherited' : null
    for (const key of THEME_LINE_KEYS) {
      const value = theme[name][key]
      if (!value || value === 'inherited') theme[name][key] = fallback
    }
  }
}

function isTreeTable(structureClass: string | undefined): boolean {
  return structureClass === TreeTableStructureClass.LeftTitle || structureClass === TreeTableStructureClass.TopTitle
}
