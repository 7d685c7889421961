/*
 * Builds tiny maps of one sheet that show the registered shapes of topics, boundaries, summaries,
 * relationships and arrows, first in the plain look and then in the hand-drawn one. The shape
 * classes come from the layout extensions, so a newly registered one gets its map by itself. The
 * sample functions build a root topic with the help of topic and lineStyle, and mapOf wraps it
 * into a sheet with themes and turns that into the JSON text which the gallery reads.
 */
import { captionOf } from '../../host/page/shell/captions'
import { makeDefaultLayoutExtensions } from '../../src/plugins/defaultLayoutExtensions'
import { NEW_FILE_DEFAULT_COLOR_THEME_ID, NEW_FILE_DEFAULT_SKELETON_THEME_ID } from '../../src/themes/defaultThemes'
import { FillPattern, LinePattern } from '../../src/toolkit/vocabulary/patterns'
import { ArrowShapeClass, RelationshipShapeClass, TopicShapeClass } from '../../src/toolkit/vocabulary/shapeIds'
import { LogicChartStructureClass } from '../../src/toolkit/vocabulary/structureClasses'
import type { GalleryMap } from './page'
import { sheetInThemes } from './themeSamples'

interface Look {
  readonly colorThemeId: string
  readonly fillColor: string
  readonly lineColor: string
  readonly linePattern: LinePattern
  readonly fillPattern: FillPattern
}

const plainOnLight: Look = {
  colorThemeId: NEW_FILE_DEFAULT_COLOR_THEME_ID,
  fillColor: '#E3EDFF',
  lineColor: '#2F6FDE',
  linePattern: LinePattern.Solid,
  fillPattern: FillPattern.Solid,
}

const handDrawnOnDark: Look = {
  colorThemeId: 'Code-#2C2D30-MULTI_LINE_COLORS',
  fillColor: '#3D4B45',
  lineColor: '#8FE3B4',
  linePattern: LinePattern.HandDrawnSolid,
  fillPattern: FillPattern.SolidHandDrawn,
}

/**
 * A drawing of 300 by 200 takes 150 by 100 on the page.
 */
const SCALE = 0.5

/** A small map for every shape that topics, boundaries, summaries, relationships and arrows can have. */
export function mapsInAllShapes(): readonly GalleryMap[] {
  const extensions = makeDefaultLayoutExtensions()
  // A map is named after its shape class in both looks, so names don't tell the two apart. A kind
  // without registered classes adds nothing.
  return [plainOnLight, handDrawnOnDark].flatMap(look => [
    ...(extensions.registeredTopicNodeShapeClasses ?? []).map(shape => topicSample(shape, look)),
    ...(extensions.registeredBoundaryBodyShapeClasses ?? []).map(shape => boundarySample(shape, look)),
    ...(extensions.registeredSummaryBodyShapeClasses ?? []).map(shape => summarySample(shape, look)),
    ...(extensions.registeredRelationshipConnectionShapeClasses ?? []).map(shape =>
      relationshipSample(shape, { 'shape-class': shape, 'arrow-end-class': ArrowShapeClass.Triangle }, look),
    ),
    ...(extensions.registeredConnectionArrowShapeClasses ?? []).map(arrow =>
      relationshipSample(
        arrow,
        { 'shape-class': RelationshipShapeClass.Straight, 'arrow-begin-class': arrow, 'arrow-end-class': arrow },
        look,
      ),
    ),
  ])
}

function topicSample(shapeClass: string, look: Look): GalleryMap {
  // Built from the innermost topic outwards, as each one takes its finished children: Plans holds
  // the long text, which holds Tea. That shows the shape around one line, three lines and a very
  // short word.
  const last = topic('last', 'Tea', look, shapeClass)
  const long = topic('long', 'All that we want to see\nbefore the winter comes,\nand a little more', look, shapeClass, [
    last,
  ])
  return mapOf(shapeClass, look, topic('first', 'Plans', look, shapeClass, [long]))
}

function boundarySample(shapeClass: string, look: Look): GalleryMap {
  const boundary = {
    id: 'boundary',
    class: 'boundary',
    title: 'Today',
    range: 'master',
    ...lineStyle(look, shapeClass),
  }
  const breakfast = topic('breakfast', 'Breakfast', look, TopicShapeClass.RoundedRect, breakfastItems(look))
  return mapOf(
    shapeClass,
    look,
    topic('root', 'Meals', look, TopicShapeClass.RoundedRect, [{ ...breakfast, boundaries: [boundary] }]),
  )
}

function summarySample(shapeClass: string, look: Look): GalleryMap {
  // The range spans both breakfast items, indices 0 and 1, and topicId has to be the id of the
  // topic listed under children.summary.
  const summary = { id: 'summary', class: 'summary', range: '(0,1)', topicId: 'sum', ...lineStyle(look, shapeClass) }
  const summaryTopic = topic('sum', 'To buy', look, TopicShapeClass.RoundedRect)
  const rootTopic = topic('root', 'Breakfast', look, TopicShapeClass.RoundedRect, breakfastItems(look))
  // The attached children are spread into the new object, since replacing children alone would
  // drop bread and honey.
  return mapOf(shapeClass, look, {
    ...rootTopic,
    summaries: [summary],
    children: { ...rootTopic.children, summary: [summaryTopic] },
  })
}

function relationshipSample(id: string, properties: object, look: Look): GalleryMap {
  // The shape class given here is overwritten, as the properties of the caller are spread last.
  const { style } = lineStyle(look, '')
  const relationship = {
    id: 'relationship',
    class: 'relationship',
    title: 'with',
    end1Id: 'bread',
    end2Id: 'honey',
    style: { ...style, properties: { ...style.properties, ...properties } },
  }
  const honey = { ...topic('honey', 'Honey', look, TopicShapeClass.RoundedRect), position: { x: 260, y: 70 } }
  const bread = topic('bread', 'Bread', look, TopicShapeClass.RoundedRect)
  // The root is one end and the detached topic the other, and their ids have to match end1Id and
  // end2Id. The relationship itself goes to the sheet.
  return mapOf(id, look, { ...bread, children: { detached: [honey] } }, [relationship])
}

/**
 * Only a part of what topic returns, which is why that needs a cast.
 */
interface Topic {
  readonly id: string
  readonly children: { readonly attached: readonly object[] }
}

function topic(id: string, title: string, look: Look, shapeClass: string, attached: readonly object[] = []): Topic {
  const { style } = lineStyle(look, shapeClass)
  const properties = {
    ...style.properties,
    'svg:fill': look.fillColor,
    'fill-pattern': look.fillPattern,
    'border-line-width': '2',
    'border-line-color': look.lineColor,
    'border-line-pattern': look.linePattern,
  }
  return { id, class: 'topic', title, style: { ...style, properties }, children: { attached } } as Topic
}

function breakfastItems(look: Look): readonly object[] {
  return [
    topic('bread', 'Bread', look, TopicShapeClass.RoundedRect),
    topic('honey', 'Butter and honey', look, TopicShapeClass.RoundedRect),
  ]
}

/**
 * Wrapped in a style field, so that callers can spread it into an element, or take the style out
 * and add to it.
 */
function lineStyle({ lineColor, linePattern }: Look, shapeClass: string) {
  const properties = {
    'shape-class': shapeClass,
    'line-color': lineColor,
    'line-width': '2',
    'line-pattern': linePattern,
  }
  return { style: { id: 'style', properties } }
}

function mapOf(id: string, look: Look, rootTopic: object, relationships: readonly object[] = []): GalleryMap {
  const sheet = {
    id: 'sheet',
    class: 'sheet',
    title: id,
    rootTopic: { ...rootTopic, structureClass: LogicChartStructureClass.Right },
    relationships,
  }
  // With a single sheet in the list, drawMap uses the caption alone as the title.
  const content = [sheetInThemes(sheet, NEW_FILE_DEFAULT_SKELETON_THEME_ID, look.colorThemeId)]
  return { name: captionOf(id), content: JSON.stringify(content), metadata: '{}', folder: '', scale: SCALE }
}
