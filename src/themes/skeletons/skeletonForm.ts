import { FillPattern, LinePattern } from '../../toolkit/vocabulary/patterns'
import {
  ArrowShapeClass,
  BoundaryShapeClass,
  type BranchConnectionClass,
  RelationshipShapeClass,
  SummaryShapeClass,
  TopicShapeClass,
} from '../../toolkit/vocabulary/shapeIds'
import type { SkeletonThemeRecord, ThemeClassStyle, ThemeClassStyles, ThemeExtendedStyles } from '../themeRecords'

/** The traits of a skeleton theme. The styles of all classes follow from them. */
export interface SkeletonForm {
  readonly id: string
  readonly structure: string
  /** Of main topics, where it isn't the one that the whole map brings with it. */
  readonly mainStructure?: string
  readonly manner: Manner
  readonly font: string
  readonly branches: BranchForm
  readonly central: TopicForm
  readonly main: TopicForm
  readonly sub: TopicForm
  /** How grids and matrices divide and draw their cells. */
  readonly cells?: ThemeExtendedStyles
}

interface BranchForm {
  readonly line: BranchConnectionClass
  /** From the central topic to main topics, and from there on. */
  readonly widths: readonly [number, number]
  readonly pattern?: LinePattern
  readonly arrow?: ArrowShapeClass
  /** The lines from the central topic get thinner on their way. */
  readonly tapered?: true
}

/** The hand in which a map is drawn: it shows in corners, boundaries, summaries and relationships. */
export interface Manner {
  readonly corners: TopicShapeClass
  readonly boundary: BoundaryShapeClass
  readonly summary: SummaryShapeClass
  readonly relationship: RelationshipShapeClass
  readonly line: LinePattern
  readonly dash: LinePattern
  readonly fill: FillPattern
}

export const soft: Manner = {
  corners: TopicShapeClass.RoundedRect,
  boundary: BoundaryShapeClass.RoundedRect,
  summary: SummaryShapeClass.Round,
  relationship: RelationshipShapeClass.Curved,
  line: LinePattern.Solid,
  dash: LinePattern.Dash,
  fill: FillPattern.Solid,
}

export const sharp: Manner = {
  ...soft,
  corners: TopicShapeClass.Rect,
  boundary: BoundaryShapeClass.Rect,
  summary: SummaryShapeClass.Square,
  relationship: RelationshipShapeClass.Zigzag,
}

export const handDrawn: Manner = {
  ...soft,
  summary: SummaryShapeClass.Curly,
  line: LinePattern.HandDrawnSolid,
  dash: LinePattern.HandDrawnDash,
  fill: FillPattern.SolidHandDrawn,
}

type TopicForm = ThemeClassStyle
type TextForm = Pick<ThemeClassStyle, 'fontSize' | 'fontWeight' | 'fontStyle' | 'textTransform'>

const textOfWeight =
  (fontWeight: string) =>
  (size: number): TextForm => ({ fontSize: points(size), fontWeight })

export const light = textOfWeight('300')
export const regular = textOfWeight('400')
export const medium = textOfWeight('500')
export const semibold = textOfWeight('600')
export const bold = textOfWeight('700')
export const heavy = textOfWeight('900')
export const italic = (text: TextForm): TextForm => ({ ...text, fontStyle: 'italic' })
export const uppercase = (text: TextForm): TextForm => ({ ...text, textTransform: 'uppercase' })

/** A title and nothing around it. */
export const bare = (text: TextForm): TopicForm => ({ ...text, fillPattern: FillPattern.None, textAlign: 'left' })

export const centered = (topic: TopicForm): TopicForm => ({ ...topic, textAlign: 'center' })

export const filled = (shapeClass: TopicShapeClass, text: TextForm): TopicForm => ({ ...text, shapeClass })

/** Nothing but the border, whose width is in points. Underlines and brackets are borders too. */
export const outlined = (shapeClass: TopicShapeClass, text: TextForm, border: number): TopicForm => ({
  ...filled(shapeClass, text),
  fillPattern: FillPattern.None,
  borderLineWidth: points(border),
})

function points(value: number): string {
  return `${value}pt`
}

/** Every class gets a value for every trait, so that nothing stays of the skeleton that a sheet had before. */
export function makeSkeletonTheme(form: SkeletonForm): SkeletonThemeRecord {
  const { manner, font, branches } = form
  const topic = (style: TopicForm): ThemeClassStyle => ({
    shapeClass: manner.corners,
    lineClass: branches.line,
    fontFamily: font,
    fontStyle: 'normal',
    textTransform: 'manual',
    textAlign: 'center',
    fillPattern: manner.fill,
    borderLineWidth: points(0),
    borderLinePattern: manner.line,
    ...style,
  })
  const { fontSize } = form.sub
  const note: ThemeClassStyle = { fontFamily: font, fontSize, fontWeight: '400', fontStyle: 'normal' }
  const main = topic({ ...form.main, lineWidth: points(branches.widths[1]) })
  const aside = topic({ fontSize, fontWeight: '500' })
  const line: ThemeClassStyle = { lineWidth: points(1.5), linePattern: manner.line }
  const theme: ThemeClassStyles = {
    centralTopic: {
      ...topic(form.central),
      lineWidth: points(branches.widths[0]),
      linePattern: branches.pattern ?? manner.line,
      arrowEndClass: branches.arrow ?? ArrowShapeClass.None,
    },
    mainTopic: main,
    subTopic: topic(form.sub),
    floatingTopic: main,
    summaryTopic: aside,
    calloutTopic: aside,
    importantTopic: { fillPattern: manner.fill, fontWeight: '700' },
    minorTopic: { fillPattern: manner.fill },
    boundary: { ...note, ...line, shapeClass: manner.boundary, fillPattern: manner.fill, linePattern: manner.dash },
    summary: { ...line, shapeClass: manner.summary },
    relationship: {
      ...note,
      ...line,
      shapeClass: manner.relationship,
      linePattern: manner.dash,
      arrowBeginClass: ArrowShapeClass.None,
      arrowEndClass: ArrowShapeClass.Triangle,
    },
    zone: { ...note, fillPattern: manner.fill, borderLinePattern: manner.line, borderLineWidth: points(1) },
    map: { lineTapered: branches.tapered ? 'tapered' : 'none' },
  }
  const structures = form.mainStructure ? { mainTopic: form.mainStructure } : {}
  return {
    id: form.id,
    theme,
    structureStyle: { centralTopic: form.structure, ...structures },
    ...(form.cells && { extendedStyle: form.cells }),
  }
}
