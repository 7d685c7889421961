/*
 * Checks the line and fill patterns merged into one set of extensions, in two ways. One lays out a
 * small sheet and reads from its figures which patterns are on offer for each kind of element. The
 * other calls the merged `connectionLine` handler directly with a hand-made context, so that
 * drawings can be compared without a layout. Hand-drawn results are tested by the position and
 * direction of their strokes, not by exact coordinates.
 */
import { describe, expect, it } from 'vitest'
import type { Path } from '../../basics/geometry/path'
import { walkPath } from '../../basics/geometry/pathWalk'
import { BoundaryBuilder } from '../../document/commands/builders/boundaryBuilder'
import { documentOf, relationship, sheet, summary, topic } from '../../document/commands/testDocument.fixture'
import { type LayoutExtensions, mergeLayoutExtensions } from '../../layout/extensions/layoutExtensions'
import type { ConnectionLineContext } from '../../layout/figures/topicContext'
import { makeTestLayout } from '../../layout/sheet/layoutOnce.fixture'
import type { LineDrawing } from '../../toolkit/view/viewRecord'
import { FillPattern, LinePattern } from '../../toolkit/vocabulary/patterns'
import {
  makeFillPatternForCrossing,
  makeFillPatternForCrossingThin,
  makeFillPatternForHachure,
  makeFillPatternForHachureLeftHand,
  makeFillPatternForHachureThin,
  makeFillPatternForNone,
  makeFillPatternForSolid,
  makeFillPatternForSolidHandDrawn,
} from './fillPatterns'
import {
  makeLinePatternForDash,
  makeLinePatternForDashDot,
  makeLinePatternForDashDotDot,
  makeLinePatternForDot,
  makeLinePatternForHandDrawnDash,
  makeLinePatternForHandDrawnSolid,
  makeLinePatternForNone,
  makeLinePatternForSolid,
} from './linePatterns'

const patterns = mergeLayoutExtensions([
  makeFillPatternForNone(),
  makeFillPatternForSolid(),
  makeFillPatternForSolidHandDrawn(),
  makeFillPatternForHachure(),
  makeFillPatternForHachureLeftHand(),
  makeFillPatternForHachureThin(),
  makeFillPatternForCrossing(),
  makeFillPatternForCrossingThin(),
  makeLinePatternForNone(),
  makeLinePatternForSolid(),
  makeLinePatternForDash(),
  makeLinePatternForDot(),
  makeLinePatternForDashDot(),
  makeLinePatternForDashDotDot(),
  makeLinePatternForHandDrawnSolid(),
  makeLinePatternForHandDrawnDash(),
])

const allFills = Object.values(FillPattern)
/**
 * `RoundDot` is left out as none of the patterns merged above is made for it.
 */
const allLines = Object.values(LinePattern).filter(pattern => pattern !== LinePattern.RoundDot)

/**
 * Lays out one sheet with the elements under test: topic `a` has a callout and a boundary, the
 * summary spans `a` and `b`, and a relationship joins them. The given extensions are put in front
 * of the patterns, so a test can add style rules of its own.
 */
function choicesWith(...extensions: LayoutExtensions[]) {
  const root = topic('root', topic('a').callout(topic('callout')), topic('b'))
    .boundaries([new BoundaryBuilder({ id: 'boundary', rangeStart: 0, rangeEnd: 0 })])
    .summaries([summary(topic('summary'), 0, 1)])
  const document = documentOf(sheet('sheet', root).relationships([relationship('relationship', 'a', 'b')]))
  const figure = makeTestLayout([...extensions, patterns]).layOut({ sheet: document.sheets[0] })
  const topicAttributes = (id: string) => figure.topicFigureByTopicId.get(id)!.viewAttributes
  return {
    node: topicAttributes('a').availableNodeBorderLinePatterns,
    connection: topicAttributes('a').availableConnectionLinePatterns,
    fill: topicAttributes('a').availableNodeFillPatterns,
    calloutFill: topicAttributes('callout').availableNodeFillPatterns,
    boundary: figure.boundaryFigureByBoundaryId.get('boundary')!.viewAttributes.availableBodyBorderLinePatterns,
    boundaryFill: figure.boundaryFigureByBoundaryId.get('boundary')!.viewAttributes.availableBodyBackgroundFillPatterns,
    summary: figure.summaryFigureBySummaryTopicId.get('summary')!.viewAttributes.availableBodyLinePatterns,
    relationship:
      figure.relationshipFigureByRelationshipId.get('relationship')!.viewAttributes.availableConnectionLinePatterns,
  }
}

describe('on offer', () => {
  it('is what suits the element, in the order of the panel', () => {
    // The patterns only filter the choices and never sort them, so the order doesn't come from the
    // merge above. The dotted patterns are missing for topics and the summary because their
    // options rule them out; the summary also loses both dashes.
    expect(choicesWith()).toEqual({
      node: ['none', 'solid', 'dash', 'handdrawn-solid', 'handdrawn-dash'],
      connection: [
        { id: 'none' },
        { id: 'solid' },
        { id: 'dash', taperedFallback: 'solid' },
        { id: 'handdrawn-solid' },
        { id: 'handdrawn-dash', taperedFallback: 'handdrawn-solid' },
      ],
      fill: allFills,
      calloutFill: ['none', 'solid', 'solid-hand-drawn'],
      boundary: allLines,
      boundaryFill: allFills,
      summary: ['none', 'solid', 'handdrawn-solid'],
      relationship: allLines.filter(pattern => pattern !== 'none'),
    })
  })

  it('is nothing where a structure sets the pattern', () => {
    // A `preUserValue` that isn't null makes `offering` drop the asking pattern, even `solid`
    // itself. As each merged pattern drops its own entry, the lists end up empty.
    const forced = { preUserValue: () => 'solid' }
    const choices = choicesWith({
      topicExtensions: { styleCascade: { borderLinePattern: forced, linePattern: forced, fillPattern: forced } },
      boundaryExtensions: { styleCascade: { linePattern: forced, fillPattern: forced } },
      summaryExtensions: { styleCascade: { linePattern: forced } },
      relationshipExtensions: { styleCascade: { linePattern: forced } },
    })
    expect(Object.values(choices).flat()).toEqual([])
  })
})

describe('a branch line', () => {
  const line: Path = [{ moveTo: { x: 0, y: 0 } }, { lineTo: { x: 90, y: 60 } }]
  // The band lies evenly around the line: the corners (4, -6) and (-4, 6) have the line's start
  // (0, 0) in the middle, the other two its end (90, 60). It narrows from about 14.4 to 7.2.
  const band: Path = [
    { moveTo: { x: 4, y: -6 } },
    { lineTo: { x: 92, y: 57 } },
    { lineTo: { x: 88, y: 63 } },
    { lineTo: { x: -4, y: 6 } },
    'close',
  ]

  function drawnWith(connectionLinePattern: string, fillPath: Path | null, path = line): LineDrawing | null {
    const viewAttributes = { connectionLineWidth: 3, connectionLineHandDrawnConfig: {} }
    // Holds just what the handlers read. The pattern sits in the context, where it goes before the
    // view attributes, which have none here.
    const context = {
      topicFigure: { viewAttributes },
      connectionPath: path,
      connectionFillPath: fillPath,
      connectionLinePattern,
    } as unknown as ConnectionLineContext
    // Reaching this `next` means that no pattern matched; the error tells that apart from the null
    // that `none` answers.
    return patterns.topicExtensions!.connectionLine!(context, () => {
      throw new Error('No pattern has answered')
    })
  }

  it.each<[string, LineDrawing | null, LineDrawing | null]>([
    ['none', null, null],
    ['solid', { kind: 'stroke', path: line, lineCap: 'butt' }, { kind: 'fill', path: band }],
    ...[
      { pattern: 'dash', dashArray: [9, 3] },
      { pattern: 'dot', dashArray: [3, 3] },
      { pattern: 'dash-dot', dashArray: [9, 3, 3, 3] },
      { pattern: 'dash-dot-dot', dashArray: [9, 3, 3, 3, 3, 3] },
    ].map(({ pattern, dashArray }): [string, LineDrawing, LineDrawing] => {
      // These patterns stroke the path whether or not there is a band, so both cases expect the
      // same drawing.
      const drawing: LineDrawing = { kind: 'stroke', path: line, lineCap: 'butt', dashArray }
      return [pattern, drawing, drawing]
    }),
  ])('in the pattern %s', (pattern, plain, tapered) => {
    expect(drawnWith(pattern, null)).toEqual(plain)
    expect(drawnWith(pattern, band)).toEqual(tapered)
  })

  it('drawn by hand keeps its pieces apart', () => {
    const twoLines: Path = [...line, { moveTo: { x: 200, y: 0 } }, { lineTo: { x: 300, y: 0 } }]
    const segments = walkPath(drawnWith('handdrawn-dash', null, twoLines)!.path, {
      cubic: (start, end) => [start, end],
    })
    // Every segment is drawn twice; a joint between the two lines would lie in the middle between them.
    expect(segments.map(([start]) => start!.x > 100)).toEqual([false, false, true, true])
  })

  it.each<[string, number]>([
    ['downwards', 1],
    ['upwards', -1],
  ])('that tapers and runs %s is hatched across by hand', (_name, sign) => {
    // A sign of -1 turns (90, 60) into (90, -60), and 1 keeps it. Curves would pass unchanged, but
    // line and band have none.
    const mirrored = (path: Path): Path =>
      path.map(command => {
        if (command === 'close') return command
        if ('moveTo' in command) return { moveTo: { x: command.moveTo.x, y: sign * command.moveTo.y } }
        return 'lineTo' in command ? { lineTo: { x: command.lineTo.x, y: sign * command.lineTo.y } } : command
      })
    const drawing = drawnWith('handdrawn-solid', mirrored(band), mirrored(line))!
    expect(drawing).toMatchObject({ kind: 'stroke', lineWidth: 3 })
    // `handDrawnBand` puts the border before the hatching, so the first segments are skipped. The
    // product is positive where x and y grow or shrink together, negative for the other diagonal.
    const hatching = walkPath(drawing.path, { cubic: (start, end) => (end.x - start.x) * (end.y - start.y) }).slice(4)
    expect(hatching.length).toBeGreaterThan(20)
    // A stroke across the line has a product of the opposite sign to the line's own, so times
    // `sign` it is negative. Fewer than a tenth may run the other way: of 30 strokes, at most 2.
    expect(hatching.filter(product => product * sign > 0).length).toBeLessThan(hatching.length / 10)
  })
})
