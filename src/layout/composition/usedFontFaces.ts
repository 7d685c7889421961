/*
 * Collects the family, weight and slant of the texts in a computed sheet figure.
 * fontFacesOfSheetFigure makes one collection and hands it to topics, relationships, zones,
 * watermark and legend in turn; its map drops repeats, so callers add without checking. Each
 * family of a fallback list becomes a face of its own, because which of them draws a letter isn't
 * decided here. Nothing is loaded, and the figures must have been computed before.
 */
import { FONT_FALLBACK_FAMILIES } from '../../toolkit/svg/fontFaces'
import { FontWeight } from '../../toolkit/text/textEnums'
import type { TextAttributes } from '../../toolkit/text/textSpan'
import type { ViewRecord } from '../../toolkit/view/viewRecord'
import { walkViewTree } from '../../toolkit/view/viewTree'
import { NotesDisplay } from '../../toolkit/vocabulary/topicContent/infoItems'
import type { FontFace } from '../engine/instruments'
import type { SheetFigure } from '../figures/sheetFigure'
import type { TitleTextAttributes } from '../figures/titleText'
import type { TopicFigure } from '../figures/topicFigure'
import { allTopicFiguresIn } from '../queries/topicFigures'
import { resolveWatermarkSettings } from './watermark'

/** The faces that a drawn sheet needs, each once: an exported picture brings them along. */
export function fontFacesOfSheetFigure(sheetFigure: SheetFigure): readonly FontFace[] {
  const collection = makeFaceCollection()
  for (const figure of allTopicFiguresIn(sheetFigure)) collectFromTopic(collection, figure, sheetFigure)
  // Hidden relationships add no face. An id without a figure is skipped.
  for (const id of sheetFigure.visibleRelationships) {
    const figure = sheetFigure.relationshipFigureByRelationshipId.get(id)
    if (figure) collection.addTitle(figure.viewAttributes)
  }
  for (const id of sheetFigure.visibleZones) {
    const figure = sheetFigure.zoneFigureByZoneId.get(id)
    if (figure) collection.addTitle(figure.viewAttributes)
  }
  collectFromWatermark(collection, sheetFigure)
  // Without a legend figure this part adds nothing. With one, the style for an empty legend is
  // added even if the legend has items.
  const legend = sheetFigure.legendFigure?.viewAttributes
  if (legend) {
    collection.add(legend.titleTextFontFamily, legend.titleTextFontWeight, legend.titleTextFontItalic)
    collection.add(legend.itemTextFontFamily, legend.itemTextFontWeight, legend.itemTextFontItalic)
    collection.add(
      legend.emptyContentDescriptionFontFamily,
      legend.emptyContentDescriptionFontWeight,
      legend.emptyContentDescriptionFontItalic,
    )
  }
  return collection.faces()
}

interface FaceCollection {
  readonly faces: () => readonly FontFace[]
  /**
   * Left out, the weight is regular and the text upright.
   */
  readonly add: (families: readonly string[], weight?: number, italic?: boolean) => void
  /** A title with the words in it that are written in another way. */
  readonly addTitle: (title: DrawnTitle) => void
  readonly addTextsOf: (view: ViewRecord | null) => void
}

/**
 * The three members are required here because spans that lack them fall back on them.
 */
type DrawnTitle = Required<
  Pick<TitleTextAttributes, 'titleTextFontFamily' | 'titleTextFontWeight' | 'titleTextFontItalic'>
> & {
  readonly transformedAttributedTitleText: readonly TitleTextAttributes[]
}

function makeFaceCollection(): FaceCollection {
  const faceByKey = new Map<string, FontFace>()

  // add(['A', 'B'], 700) stores two faces, under 'A::700::' and 'B::700::'. The same call again
  // changes nothing, and an empty list adds nothing.
  const add: FaceCollection['add'] = (families, weight = FontWeight.Regular, italic = false) => {
    for (const family of families) {
      const key = `${family}::${weight}::${italic ? 'italic' : ''}`
      if (!faceByKey.has(key)) faceByKey.set(key, { family, weight, italic })
    }
  }
  return {
    faces: () => [...faceByKey.values()],
    add,
    addTitle({ titleTextFontFamily, titleTextFontWeight, titleTextFontItalic, transformedAttributedTitleText }) {
      add(titleTextFontFamily, titleTextFontWeight, titleTextFontItalic)
      // Each member is inherited on its own: in a title of family A and weight 400, a span that
      // sets just weight 700 adds A at 700 in the slant of the title.
      for (const span of transformedAttributedTitleText) {
        add(
          span.titleTextFontFamily ?? titleTextFontFamily,
          span.titleTextFontWeight ?? titleTextFontWeight,
          span.titleTextFontItalic ?? titleTextFontItalic,
        )
      }
    },
    addTextsOf(root) {
      if (!root) return
      walkViewTree(root, view => {
        if (view.type !== 'text') return
        // The view goes first, so its own face is added even if its spans all override it.
        const texts: readonly Pick<TextAttributes, 'fontFamily' | 'fontWeight' | 'fontItalic'>[] = [
          view,
          ...view.content,
        ]
        for (const { fontFamily, fontWeight, fontItalic } of texts) {
          // If neither span nor view names a family, the empty list adds no face.
          add(fontFamily ?? view.fontFamily ?? [], fontWeight ?? view.fontWeight, fontItalic ?? view.fontItalic)
        }
      })
    },
  }
}

function collectFromTopic(
  collection: FaceCollection,
  { modelAttributes, viewAttributes, nodeContent }: TopicFigure,
  { boundaryFigureByBoundaryId }: SheetFigure,
): void {
  const { taskPresentation, taskPriority, notes, notesDisplay, imageIsMathJaxImage } = modelAttributes
  // A planned task with block notes calls this twice, which the map makes harmless.
  const addSubContent = () =>
    collection.add(viewAttributes.subContentTextFontFamily, viewAttributes.subContentTextFontWeight)

  collection.addTitle(viewAttributes)
  collection.addTextsOf(nodeContent.linkPreviewView)
  collection.addTextsOf(nodeContent.embedExportView)
  collection.add(viewAttributes.labelTextFontFamily)
  collection.add(viewAttributes.infoButtonFontFamily, viewAttributes.infoButtonFontWeight)
  if (taskPresentation) collection.add(viewAttributes.taskButtonFontFamily, viewAttributes.taskButtonFontWeight)
  // Compared with null, so that a priority of 0 would count, too.
  if (taskPriority !== null) {
    collection.add(viewAttributes.taskPriorityFontFamily, viewAttributes.taskPriorityFontWeight)
  }
  if (taskPresentation === 'planned-task') addSubContent()
  if (notes && notesDisplay === NotesDisplay.Block) addSubContent()
  if (imageIsMathJaxImage && viewAttributes.hasImageLoadingFailed) collection.add(FONT_FALLBACK_FAMILIES)
  // Boundaries are listed by their topic, but their figures are kept by the sheet.
  for (const id of viewAttributes.visibleBoundaries) {
    const boundary = boundaryFigureByBoundaryId.get(id)
    if (boundary) collection.addTitle(boundary.viewAttributes)
  }
}

function collectFromWatermark(
  collection: FaceCollection,
  { modelAttributes: { watermark }, viewAttributes }: SheetFigure,
): void {
  // Resolved with the background and family of the sheet, so that a watermark without a family of
  // its own yields the global one.
  const { kind, text, fontFamily, fontWeight } = resolveWatermarkSettings(watermark, {
    backgroundColor: viewAttributes.mapBackgroundColor,
    fontFamily: viewAttributes.globalFontFamily,
  }).resolved
  // textStamp draws nothing for blank text, so no face is needed then.
  if (kind === 'text' && text.trim() !== '') collection.add([fontFamily], fontWeight)
}
