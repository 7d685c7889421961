/*
 * Pins the major spacing of a subtopic as its level, the compact flag, the arrow and the options
 * vary. Each row overrides a few attributes of one plain sketch, so a changed number points to a
 * single term of the sum.
 */
import { expect, it } from 'vitest'
import type { TopicFigure } from '../../layout/figures/topicFigure'
import { type SpacingOptions, spacingsForTopic } from './branchSpacing'
import { sketchedContext } from './sketchedBranch.fixture'

/**
 * Length 6 and a Thin padding of 8 add 14, which turns 52 into 66.
 */
const ARROW = { connectionArrowLength: 6, connectionArrowPaddingLevel: 'Thin' } as const

// A level other than Thin doubles the base: 2 × 26 = 52, or 2 × 22 = 44 in a compact sheet. In the
// last row just the tree-like level is raised, so 52 shows that this level is the one read.
it.each<[string, boolean, Partial<TopicFigure['viewAttributes']>, SpacingOptions, number]>([
  ['plain', false, {}, {}, 26],
  ['wide', false, { majorSpacingLevel: 'Medium' }, {}, 52],
  ['wide in a compact sheet', true, { majorSpacingLevel: 'Medium' }, {}, 44],
  ['wide with an arrow', false, { majorSpacingLevel: 'Medium', ...ARROW }, {}, 66],
  ['with an arrow that finds room elsewhere', false, ARROW, { excludesArrowSpacingFromMajorSpacing: true }, 26],
  ['tree-like', false, { treeLikeMajorSpacingLevel: 'Medium' }, { isTreeLikeStructure: true }, 52],
])(
  'the children of a subtopic with lines that are %s',
  (_name, isCompactLayoutEnabled, viewAttributes, options, spacing) => {
    const { topicFigure, sheetFigure } = sketchedContext({
      size: [40, 20],
      direction: 'right',
      children: [],
      viewAttributes: {
        majorSpacingLevel: 'Thin',
        treeLikeMajorSpacingLevel: 'Thin',
        connectionArrowLength: 0,
        connectionArrowPaddingLevel: 'None',
        ...viewAttributes,
      },
    })
    const context = {
      topicFigure,
      sheetFigure: { ...sheetFigure, viewAttributes: { ...sheetFigure.viewAttributes, isCompactLayoutEnabled } },
    }
    expect(spacingsForTopic(context, options).majorSpacing).toBe(spacing)
  },
)
