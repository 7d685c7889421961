/*
 * Checks that normalizing fills every theme class, so that values of an earlier skeleton can't
 * shine through. One test follows a sparse theme through the defaults, the other covers tables,
 * which drop some alignments.
 */
import { expect, test } from 'vitest'
import { THEME_CLASS_KEYS } from '../themeRecords'
import { normalizeSkeletonTheme } from './skeletonNormalizing'

/**
 * The companion font follows the comma without a space, and the comparison is exact.
 */
const HAND = 'Lumenhand Hand,全瀨體'

test('a skeleton leaves nothing of an earlier one', () => {
  // The handwritten font gets its companion only at the start of a list, so the Serif list stays
  // as it is. The empty arrowEndClass counts as missing.
  const { theme } = normalizeSkeletonTheme({
    id: 'a',
    structureStyle: { centralTopic: 'org.korva.ui.map' },
    theme: {
      centralTopic: { fontFamily: 'Lumenhand Hand', lineWidth: '3', arrowEndClass: '' },
      mainTopic: { fontFamily: "'Lumenhand Hand', sans-serif", textAlign: 'right', fillColor: 'none' },
      subTopic: { fontFamily: 'Serif, Lumenhand Hand', fillPattern: 'hachure' },
      minorTopic: { lineWidth: 'inherited', borderLineWidth: '2' },
      expiredTopic: { fillColor: '#ffffff', fontFamily: 'Serif', lineWidth: '2' },
    },
  })
  const inherited = {
    lineWidth: 'inherited',
    borderLineWidth: 'inherited',
    linePattern: 'inherited',
    arrowEndClass: 'inherited',
    borderLinePattern: 'inherited',
  }
  // Quick styles get null where other topics get 'inherited'; even the 'inherited' lineWidth of
  // minorTopic turns into null.
  const open = {
    lineWidth: null,
    borderLineWidth: null,
    linePattern: null,
    arrowEndClass: null,
    borderLinePattern: null,
  }
  expect(Object.keys(theme).sort()).toEqual([...THEME_CLASS_KEYS].sort())
  expect(theme).toMatchObject({
    centralTopic: {
      ...inherited,
      fontFamily: HAND,
      fillPattern: 'solid',
      lineWidth: '3',
      linePattern: 'solid',
      arrowEndClass: 'org.korva.arrowShape.none',
      alignmentByLevel: 'inactived',
    },
    mainTopic: { ...inherited, fontFamily: `${HAND}, sans-serif`, textAlign: 'right', fillPattern: 'none' },
    subTopic: { ...inherited, fontFamily: 'Serif, Lumenhand Hand', fillPattern: 'hachure' },
    minorTopic: { ...open, fillPattern: 'solid', borderLineWidth: '2' },
    boundary: { fillPattern: 'solid', linePattern: 'solid' },
    summary: { linePattern: 'solid' },
  })
  // A fillColor of 'none' moves into fillPattern, replacing the 'solid' that the defaults had set
  // before.
  expect(theme.mainTopic).not.toHaveProperty('fillColor')
  // The given expiredTopic is discarded whole, not merged.
  expect(theme.expiredTopic).toEqual({ ...open, textDecoration: 'line-through', fillPattern: 'none' })
})

test.each(['org.korva.ui.treetable', 'org.korva.ui.treetable.toptitle'])('%s aligns its texts itself', centralTopic => {
  const theme = { mainTopic: { textAlign: 'right' }, centralTopic: { textAlign: 'right' } }
  const normalized = normalizeSkeletonTheme({ id: 'a', structureStyle: { centralTopic }, theme }).theme
  // Only main topics and subtopics lose their alignment; the central topic keeps 'right'.
  expect([normalized.mainTopic?.textAlign, normalized.centralTopic?.textAlign]).toEqual([null, 'right'])
})
