import { expect, it } from 'vitest'
import { TopicBuilder } from '../../document/commands/builders/topicBuilder'
import { documentOf, sheet, sheetOf } from '../../document/commands/testDocument'
import type { LayoutExtensions } from '../../layout/extensions/layoutExtensions'
import { styledTopicsOf } from '../../layout/topic/testTopics'
import { BranchConnectionClass, TopicShapeClass } from '../../toolkit/vocabulary/shapeIds'
import { makeHandDrawnRoughnessForBraceMap, makeHandDrawnRoughnessForMap } from './branchLineRoughness'
import { handDrawnBaseOptions } from './handDrawnOptions'
import { makeHandDrawnConfigRules, makeHandDrawnSealPointRules } from './handDrawnRules'

function stylingWith(style: Partial<TopicBuilder['patch']>, structureFamily: string) {
  const root = new TopicBuilder({ id: 'root', title: 'root', ...style })
  const family: LayoutExtensions = {
    registeredLinePatterns: ['solid', 'handdrawn-solid'],
    topicExtensions: { extendedAttributes: { structureFamily: () => structureFamily } },
  }
  const extensions = [
    family,
    makeHandDrawnSealPointRules(),
    makeHandDrawnRoughnessForMap(),
    makeHandDrawnRoughnessForBraceMap(),
    makeHandDrawnConfigRules(),
  ]
  return styledTopicsOf(sheetOf(documentOf(sheet('sheet', root))), { extensions }).topic('root').viewAttributes
}

it.each<[keyof typeof TopicShapeClass, object]>([
  ['RoundedRect', { disableMultiStroke: false, skipedSealPoints: [6], smoothLinkPoint: true }],
  ['DoubleQuote', { disableMultiStroke: true, skipedSealPoints: [], smoothLinkPoint: false }],
  ['Star', { disableMultiStroke: false, skipedSealPoints: [8, 11, 14], smoothLinkPoint: false }],
])('the border of the shape %s is drawn in its own way', (shape, ownOptions) => {
  const style = { shapeClass: TopicShapeClass[shape], borderLinePattern: 'handdrawn-solid' }
  expect(stylingWith(style, 'map').nodeBorderHandDrawnConfig).toEqual({ ...handDrawnBaseOptions(), ...ownOptions })
})

it.each<[family: string, lineClass: string, roughness: number]>([
  ['map', BranchConnectionClass.RoundedFold, 0.8],
  ['map', 'unknown', 1],
  ['brace-map', 'unknown', 0.5],
  ['timeline', BranchConnectionClass.RoundedFold, 1],
])('the lines of the family %s and the class %s have the roughness %d', (family, lineClass, roughness) => {
  const { connectionLineHandDrawnConfig } = stylingWith({ lineClass, linePattern: 'handdrawn-solid' }, family)
  expect(connectionLineHandDrawnConfig).toMatchObject({ roughness, disableMultiStroke: false, preserveVertices: true })
})

it('lines that are not hand-drawn need no options', () => {
  const { nodeBorderHandDrawnConfig, connectionLineHandDrawnConfig } = stylingWith({}, 'map')
  expect([nodeBorderHandDrawnConfig, connectionLineHandDrawnConfig]).toEqual([{}, {}])
})
